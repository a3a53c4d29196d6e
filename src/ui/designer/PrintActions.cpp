// Labels for the pieces of the open job
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/PrintDialog.h"

#include <QPointer>

namespace vardel {

namespace {

using Page = DesignerPageModel;

struct Pieces {
    PrintDialog::Job job;
    std::vector<std::shared_ptr<SlabShapeElement>> shapes;
};

Response<Pieces> readPieces(Store store, QUuid jobId, ExportOptions options, PrintSlabLabelSize size)
{
    Response<LoadedJob> loaded = SessionContext::loadJob(store, jobId);
    if (!loaded)
        return loaded;
    const auto job = std::make_shared<const ExportJob>(std::move(*loaded), store, std::move(options));
    return Pieces{job, piecesForLabels(*job, size)};
}

bool areOnOnePage(const Pieces &pieces)
{
    return std::ranges::all_of(pieces.shapes, [&pieces](const auto &shape) {
        return shape->jobDrawingUuid == pieces.shapes.front()->jobDrawingUuid;
    });
}

void printLabels(Page &page, PrintSlabLabelSize size)
{
    start("labels of a job", [page = QPointer(&page), size]() -> QCoro::Task<> {
        const Store store = page->services().store;
        const QUuid job = page->session()->job->entity.id;
        const ExportOptions options = Shell::create(nullptr, nullptr)->exportOptions();
        Response<Pieces> read(RequestResult::Invalid);
        try {
            read = co_await onWorker(&readPieces, store, job, options, size);
        } catch (const std::exception &failure) {
            read.message = QString::fromUtf8(failure.what());
        }
        if (!page)
            co_return;
        if (!read) {
            page->toasts()->error(textOf("Print_FailedToPrint_Title"), read.message);
            co_return;
        }
        if (!areOnOnePage(*read)) {
            const DrawingSelectArgs choice(
                DrawingSelectMode::Multiple, textOf("Print_PickPages"), textOf("Print_PickHint"), true);
            const DrawingList picked = co_await page->session()->designer().selectDrawings(choice);
            if (!page)
                co_return;
            if (picked.empty()) {
                logPrinting(size, 0);
                co_return;
            }
            std::erase_if(read->shapes, [&picked](const auto &shape) {
                return std::ranges::none_of(picked, [&shape](const auto &drawing) {
                    return drawing->entity.id == shape->jobDrawingUuid;
                });
            });
        }
        const PrintLabels labels = drawingShapeLabels(*read->job, read->shapes, size);
        co_await showPrintDialog(*page, read->job, labels, size);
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
