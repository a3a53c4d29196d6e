// Labels for the pieces of the open job
#include "core/FailureText.h"
#include "core/TextOf.h"
#include "session/BusySession.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/PagePicker.h"
#include "ui/designer/PrintDialog.h"
#include "ui/designer/UnstoredRecords.h"

#include <QPointer>

namespace vardel {

namespace {

using Page = DesignerPageModel;

struct Pieces {
    PrintDialog::Job job;
    std::vector<std::shared_ptr<SlabShapeElement>> shapes;
};

Response<Pieces> readPieces(
    Store store, QUuid jobId, UnstoredRecords unstored, ExportOptions options, PrintSlabLabelSize size)
{
    Response<LoadedJob> loaded = SessionContext::loadJob(store, jobId);
    if (!loaded)
        return loaded;
    unstored.putInto(*loaded);
    const auto job = std::make_shared<const ExportJob>(std::move(*loaded), store, std::move(options));
    return Pieces{job, piecesForLabels(*job, size)};
}

DrawingList pagesOf(const Pieces &pieces, const JobContext &job)
{
    DrawingList pages = job.drawings();
    std::erase_if(pages, [&pieces](const auto &page) {
        return std::ranges::none_of(
            pieces.shapes, [&page](const auto &shape) { return shape->jobDrawingUuid == page->entity.id; });
    });
    return pages;
}

void printLabels(Page &page, PrintSlabLabelSize size)
{
    start("labels of a job", [page = QPointer(&page), size]() -> QCoro::Task<> {
        const Store store = page->services().store;
        const QUuid job = page->session()->job->entity.id;
        const ExportOptions options = Shell::instance()->exportOptions();
        Response<Pieces> read(RequestResult::Invalid);
        try {
            const BusySession busy(*page->session());
            const UnstoredRecords unstored = co_await unstoredRecords(page->session());
            read = co_await onWorker(&readPieces, store, job, unstored, options, size);
        } catch (const std::exception &failure) {
            read.message = failureText(failure);
        }
        if (!page)
            co_return;
        if (!read) {
            page->toasts()->error(textOf("Print_FailedToPrint_Title"), read.message);
            co_return;
        }
        if (const DrawingList pages = pagesOf(*read, *page->session()->job); pages.size() > 1) {
            PagePicker choice(pages, true);
            choice.title = textOf("Print_PickPages");
            choice.message = textOf("Print_PickHint");
            co_await page->showDialog("PickPicturesDialog", choice);
            if (!page)
                co_return;
            if (!choice.isConfirmed) {
                logPrinting(size, {});
                co_return;
            }
            const DrawingList picked = choice.picked();
            std::erase_if(read->shapes, [&picked](const auto &shape) {
                return std::ranges::none_of(picked, [&shape](const auto &drawing) {
                    return drawing->entity.id == shape->jobDrawingUuid;
                });
            });
        }
        const PrintLabels labels = drawingShapeLabels(*read->job, read->shapes, size);
        const int printed = co_await showPrintDialog(*page, read->job, labels, size);
        logPrinting(size, printed ? LogProperties{{"drawings", QString::number(printed)}} : LogProperties());
    });
}

void printCountertopLabels(Page &page)
{
    printLabels(page, PrintSlabLabelSize::Size4x6);
}

void printBacksplashLabels(Page &page)
{
    printLabels(page, PrintSlabLabelSize::Size3x4);
}

} // namespace

std::vector<ActionCode> printActions()
{
    return {
        {"printCountertopLabels", printCountertopLabels, &Page::isOpen},
        {"printBacksplashLabels", printBacksplashLabels, &Page::isOpen},
    };
}

} // namespace vardel
