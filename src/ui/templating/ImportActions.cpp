// Pages that come from files
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/PageCopies.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/UserState.h"
#include "ui/JobName.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/WorkSign.h"
#include "ui/import/ImportAssistant.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QPointer>

namespace vardel {

namespace {

using Page = TemplatingPageModel;

// Pages come behind those of the job; whole jobs become new ones.
QCoro::Task<> import(QPointer<Page> page, QStringList files)
{
    // Held weakly, so this variable does not keep a session alive while the assistant is open. It
    // serves to tell whether the page still belongs to the session the import began with.
    const std::weak_ptr<SessionContext> opened = page->session();
    const Store store = page->services().store;
    const Units units = page->session()->units();
    const EdgeStyles styles = page->session()->job->edgeStyleSet;
    ImportAssistant assistant(store, units, styles, files);
    const bool isWanted = co_await assistant.run(page->shell().dialogs);
    // Asked again after waits, since the page may have closed or turned to another session by
    // then.
    const auto isHere = [&] { return page && page->session() == opened.lock(); };
    if (!isHere() || !isWanted)
        co_return;
    const WorkSign sign(page->session());
    ImportedFiles made = std::move(assistant.made);
    // Pages and jobs are written one after the other with no test of isHere() between them: once
    // the user has agreed, leaving the page does not stop the jobs from being stored.
    const Response<DrawingList> added = co_await addPagesToJob(opened, std::move(made.pages));
    const StoredJobs jobs = co_await onWorker(&storeJobs, store, std::move(made.jobs));
    if (!isHere())
        co_return;
    Toasts &toasts = *page->toasts();
    if (!added)
        toasts.error(textOf("Import_Title"), added.message);
    // Each job that failed and each that was stored gets its own message, so a partly successful
    // import shows both kinds.
    for (const QString &reason : jobs.errors)
        toasts.error(textOf("Import_Title"), reason);
    for (const JobEntity &job : jobs.jobs)
        toasts.success(textOf("Import_NewJob"), nameOf(job));
    // Files that held only whole jobs add no page, and the view stays where it is.
    if (added->empty())
        co_return;
    page->showNew(added->front());
    emit page->session()->events.jobChanged();
}

// The lambda copies suffixes, because the callers pass a temporary list that is gone before the
// file dialog closes.
void insertFrom(Page &page, FileQuestion::Kind kind, const QStringList &suffixes)
{
    start("insert pages", [page = QPointer(&page), kind, suffixes]() -> QCoro::Task<> {
        const QStringList files = co_await askForFiles(page->shell().dialogs, kind, suffixes);
        // A cancelled question needs no test here, as importFiles() ignores an empty list.
        if (page)
            page->importFiles(files);
    });
}

void insertFromDxf(Page &page)
{
    insertFrom(page, FileQuestion::OpenFiles, {"dxf"});
}

// Asks for a single file, unlike the DXF import, so a job file picked here takes the way through
// insertFromJob().
void insertFromFile(Page &page)
{
    insertFrom(page, FileQuestion::OpenFile, {"trovic", "trovip", "kvdc", "kvd"});
}

} // namespace

void TemplatingPageModel::importFiles(QStringList files)
{
    if (files.isEmpty() || !takesFiles())
        return;
    // Only a job file on its own is opened to insert from it. Two job files, or one beside a DXF
    // file, go through the assistant, which can make new jobs of them.
    if (files.size() == 1 && isJobFile(kindOfFile(files.front())))
        return insertFromJob(files.front());
    start(
        "import files", [page = QPointer(this), files]() -> QCoro::Task<> { co_await import(page, files); });
}

void TemplatingPageModel::importOpenedFiles()
{
    const QStringList files = shell().takeFiles();
    const bool isOneJob = files.size() == 1 && isJobFile(kindOfFile(files.front()));
    // A single job file needs no right to create jobs, since it leads to insertFromJob(). Any
    // other selection does, even a single DXF file.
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
