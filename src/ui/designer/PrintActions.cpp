// Labels for the pieces of the open job
#include "core/TextOf.h"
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

struct Labels {
    PrintDialog::Job job;
    PrintLabels labels;
};

Response<Labels> readLabels(Store store, QUuid jobId, ExportOptions options, PrintSlabLabelSize size)
{
    Response<LoadedJob> loaded = SessionContext::loadJob(store, jobId);
    if (!loaded)
        return loaded;
    const auto job = std::make_shared<const ExportJob>(std::move(*loaded), store, std::move(options));
    return Labels{job, drawingShapeLabels(*job, piecesForLabels(*job, size), size)};
}

void printLabels(Page &page, PrintSlabLabelSize size)
{
    start("labels of a job", [page = QPointer(&page), size]() -> QCoro::Task<> {
        const Store store = page->services().store;
        const QUuid job = page->session()->job->entity.id;
        const ExportOptions options = Shell::create(nullptr, nullptr)->exportOptions();
        Response<Labels> read(RequestResult::Invalid);
        try {
            read = co_await onWorker(&readLabels, store, job, options, size);
        } catch (const std::exception &failure) {
            read.message = QString::fromUtf8(failure.what());
        }
        if (!page)
            co_return;
        if (read)
            co_await showPrintDialog(*page, read->job, read->labels, size);
        else
            page->toasts()->error(textOf("Print_FailedToPrint_Title"), read.message);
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
