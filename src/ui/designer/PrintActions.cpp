// Labels for the pieces of the open job
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/PagePicker.h"
#include "ui/designer/PrintDialog.h"

#include <QPointer>

namespace vardel {

namespace {

using Page = DesignerPageModel;

// What the worker hands back: the job as loaded, and the pieces in it that get labels.
struct Pieces {
    PrintDialog::Job job;
    std::vector<std::shared_ptr<SlabShapeElement>> shapes;
};

// Keeps the pages that have at least one of the pieces, in the order of the job. The pieces come
// from the job as loaded again and the pages from the open one, so they are matched by id.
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
        // Shared with the reader, which fills it on the worker; it is read here only after that
        // has ended.
        const auto read = std::make_shared<Pieces>();
        const JobReader reader
            = [read, size](PrintDialog::Job job, QUuid) { *read = {job, piecesForLabels(*job, size)}; };
        // If the page still exists, readOpenJob() has already told the user what failed.
        if (!co_await readOpenJob(*page, reader))
            co_return;
        // With a single page there is nothing to choose, and the print dialog follows at once.
        if (const DrawingList pages = pagesOf(*read, *page->session()->job); pages.size() > 1) {
            PagePicker choice(pages);
            choice.pick(withOwnPieces(pages));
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
            // Pieces of pages that were not picked go before the labels are made, so the dialog
            // counts and previews just the rest.
            std::erase_if(read->shapes, [&picked](const auto &shape) {
                return std::ranges::none_of(picked, [&shape](const auto &drawing) {
                    return drawing->entity.id == shape->jobDrawingUuid;
                });
            });
        }
        const PrintLabels labels = drawingShapeLabels(*read->job, read->shapes, size);
        const int printed = co_await showPrintDialog(*page, read->job, labels, size);
        // An answer of 0 pages becomes empty properties, which logPrinting() records as cancelled.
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
