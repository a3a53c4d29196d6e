// Pages that come from files
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/OpenedFiles.h"
#include "exchange/PageCopies.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/WorkSign.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QFileInfo>
#include <QPointer>

namespace vardel {

namespace {

using Page = TemplatingPageModel;

QCoro::Task<> addPagesFrom(QPointer<Page> page, QStringList files)
{
    const std::weak_ptr<SessionContext> opened = page->session();
    const WorkSign sign(page->session());
    const EdgeStyles styles = page->session()->job->edgeStyleSet;
    const Units units = page->session()->units();
    const DxfChoices choices = co_await onWorker(&proposeChoices, files, styles, units);
    QUuid first;
    for (const QString &file : files) {
        Response<std::vector<DrawingEntity>> read = co_await onWorker(&readPages, file, styles, choices);
        if (!page || page->session() != opened.lock())
            co_return;
        if (!read) {
            page->toasts()->error(textOf("Import_Title"), read.message);
            continue;
        }
        const auto count = read->size();
        const Response<DrawingList> added = co_await addPagesToJob(opened, std::move(*read));
        if (first.isNull() && !added->empty())
            first = added->front()->entity.id;
        if (isJobFile(kindOfFile(file)))
            logEvent(
                "Template.Job", {{"Import", {}}},
                {{"fileName", QFileInfo(file).fileName()}, {"drawingCount", QString::number(count)}});
        if (!page || page->session() != opened.lock())
            co_return;
        if (!added)
            page->toasts()->error(textOf("Import_Title"), added.message);
    }
    if (!page || first.isNull())
        co_return;
    if (const auto drawing = page->session()->job->findDrawing(first))
        page->showNew(drawing);
    emit page->session()->events.jobChanged();
}

void insertFrom(Page &page, FileQuestion::Kind kind, const QStringList &suffixes)
{
    start("insert pages", [page = QPointer(&page), kind, suffixes]() -> QCoro::Task<> {
        const QStringList files = co_await askForFiles(page->shell().dialogs, kind, suffixes);
        if (page)
            page->importFiles(files);
    });
}

void insertFromDxf(Page &page)
{
    insertFrom(page, FileQuestion::OpenFiles, {"dxf"});
}

void insertFromFile(Page &page)
{
    insertFrom(page, FileQuestion::OpenFile, {"trovic", "trovip", "kvdc", "kvd"});
}

} // namespace

void TemplatingPageModel::importFiles(QStringList files)
{
    if (files.isEmpty() || !takesFiles())
        return;
    if (files.size() == 1 && isJobFile(kindOfFile(files.front())))
        return insertFromJob(files.front());
    sortFiles(files);
    start("import files", [page = QPointer(this), files]() -> QCoro::Task<> {
        co_await addPagesFrom(page, files);
    });
}

void TemplatingPageModel::importOpenedFiles()
{
    // A job among them has a dialog of its own, which waits for the one that is open.
    const QStringList files = isStaying() && !shell().dialogs.isOpen() ? shell().takeFiles() : QStringList();
    if (files.isEmpty())
        return;
    const bool isOneJob = files.size() == 1 && isJobFile(kindOfFile(files.front()));
    if (isOneJob || services().store.user->access.canCreateJob())
        importFiles(files);
    else
        toasts()->warning(textOf("Import_Title"), textOf("Import_NoRight"));
}

std::vector<ActionCode> importActions()
{
    return {
        {"insertFromDxf", insertFromDxf, &Page::canTemplate},
        {"insertFromFile", insertFromFile, &Page::canTemplate},
    };
}

} // namespace vardel
