// Files that come in as jobs or as a drop-in
#include "core/TextOf.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/designer/FileQuestion.h"
#include "ui/dropins/SaveDropIn.h"
#include "ui/home/HomePage.h"
#include "ui/import/ImportAssistant.h"

#include <QPointer>
#include <QScopeGuard>

namespace vardel {

using namespace std::chrono_literals;

bool HomePage::mayImportJobs()
{
    // The refusal is told here, so callers just stop.
    const bool mayCreate = _services.store.user->access.canCreateJob();
    if (!mayCreate)
        _toasts.show(
            {Toasts::Warning, textOf("ErrorNoPermissionTitle"), textOf("ErrorNoImportJobMessage")}, 5s);
    return mayCreate;
}

void HomePage::importJobs()
{
    if (!mayImportJobs())
        return;
    start("import jobs", [this]() -> QCoro::Task<> {
        // The page may be gone when the file dialog closes, so it is checked before its members
        // are used.
        const QPointer self(this);
        const QStringList suffixes{"trovic", "kvdc"};
        const QStringList files = co_await askForFiles(_shell.dialogs, FileQuestion::OpenFiles, suffixes);
        if (self)
            importFiles(files);
    });
}

void HomePage::importOpenedFiles()
{
    if (!isShown() || !_shell.hasFiles())
        return;
    // The files are taken before permission is asked: a user without it is warned once, and not
    // again for the same files at each arrival. While another page is shown, they stay with the
    // shell.
    const QStringList files = _shell.takeFiles();
    if (mayImportJobs())
        importFiles(files);
}

void HomePage::importFiles(const QStringList &files)
{
    _files += files;
    // An empty list returns before the flag is set. If an import is running, the files just wait
    // in _files: with a.trovic in work, b.trovic is taken in the next round of its loop.
    if (_files.isEmpty() || std::exchange(_isImporting, true))
        return;
    start("import files", [this] { return importWaitingFiles(); });
}

// As one new job, if there are any
static StoredJobs storePages(const Store &store, std::vector<DrawingEntity> pages, const QStringList &files)
{
    if (pages.empty())
        return {};
    Response<LoadedJob> job = newJobFor(store, files, std::move(pages));
    // A failure here becomes an error without jobs, which the caller reports like those of
    // storeJobs().
    if (!job)
        return {{}, {job.message}};
    std::vector<LoadedJob> jobs;
    jobs.push_back(std::move(*job));
    return storeJobs(store, std::move(jobs));
}

// Whole jobs come into the list, and that of drawings opens, too.
QCoro::Task<> HomePage::importWaitingFiles()
{
    const QPointer self(this);
    // Runs on each way out, so the flag cannot stay set. goOn() comes after it is cleared, as it
    // does nothing during an import.
    const auto end = qScopeGuard([self] {
        if (!self)
            return;
        self->_isImporting = false;
        self->goOn();
    });
    while (!_files.isEmpty()) {
        QStringList files = std::exchange(_files, {});
        const Store store = _services.store;
        const Units units = _services.settings.units();
        ImportAssistant assistant(store, units, store.user->firstOrDefaultEdgeStyleSet(), files);
        const bool isWanted = co_await assistant.run(_shell.dialogs);
        if (!self)
            co_return;
        if (!isWanted)
            continue;
        ImportedFiles made = std::move(assistant.made);
        // Keeps the files that gave pages: if a and c of a, b and c did, the new job is made for a
        // and c.
        files.removeIf([&made](const QString &file) { return !made.pageFiles.contains(file); });
        const StoredJobs ofPages = co_await onWorker(&storePages, store, std::move(made.pages), files);
        const StoredJobs others = co_await onWorker(&storeJobs, store, std::move(made.jobs));
        // Checked only after both calls, so the whole jobs are stored even if the page goes
        // meanwhile.
        if (!self)
            co_return;
        for (const QString &reason : ofPages.errors + others.errors)
            emit _shell.warned(textOf("Import_Title"), reason);
        // Only noted here; goOn() enters the job after the last round, and a later round with
        // drawings replaces it.
        if (!ofPages.jobs.empty() && isShown()) // else the user went another way; it is in the list
            _newJob = ofPages.jobs.front();
        showNewJobs(others.jobs);
    }
}

void HomePage::importDropIn()
{
    start("import a drop-in", [this]() -> QCoro::Task<> {
        const QPointer self(this);
        const QStringList suffixes{"dxf"};
        const QStringList files = co_await askForFiles(_shell.dialogs, FileQuestion::OpenFile, suffixes);
        if (!self || files.isEmpty())
            co_return;
        const Store store = _services.store;
        const Units units = _services.settings.units();
        ImportAssistant assistant(
            store, units, store.user->firstOrDefaultEdgeStyleSet(), files, ImportAssistant::DropIn);
        const bool isWanted = co_await assistant.run(_shell.dialogs);
        if (!self || !isWanted)
            co_return;
        // Lives in the coroutine until the dialog is closed.
        SaveDropIn dialog(store, _services.settings, _toasts, *std::move(assistant.made.dropIn));
        co_await _shell.dialogs.showDialog("SaveDropInDialog", dialog);
    });
}

} // namespace vardel
