// What waits for the user on the home page: the files that he opened, and news of the program
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/Importer.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Bootstrap.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/home/HomePage.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QPointer>
#include <QScopeGuard>

namespace vardel {

using namespace std::chrono_literals;

void HomePage::importOpenedFiles()
{
    if (isShown())
        _files += _shell.takeFiles();
    if (_files.isEmpty() || _isImporting)
        return;
    if (!_services.store.user->access.canCreateJob()) {
        _files.clear();
        _toasts.show(
            {Toasts::Warning, textOf("ErrorNoPermissionTitle"), textOf("ErrorNoImportJobMessage")}, 5s);
        return;
    }
    _isImporting = true;
    QTimer::singleShot(400ms, this, [this] { // most are read before
        if (_isImporting)
            _importSign = _toasts.show({Toasts::Information, textOf("Import_Running")}, Toasts::untilClosed);
    });
    start("import opened files", [this] { return importFiles(); });
}

static void logImport(const QStringList &files, const Response<JobEntity> &job)
{
    QStringList names;
    for (const QString &file : files)
        names << QFileInfo(file).fileName();
    logEvent(
        "Dashboard.Job", {{"Import Job", job ? "Success" : "Failure"}},
        {{"fileName", names.join(' ')},
         job ? std::pair("jobName", job->name) : std::pair("error", job.message)});
}

// Drawings become the pages of one new job, which opens; whole jobs come into the list.
QCoro::Task<> HomePage::importFiles()
{
    const QPointer self(this);
    const auto end = qScopeGuard([self] {
        if (!self)
            return;
        self->_isImporting = false;
        self->_toasts.close(std::exchange(self->_importSign, 0));
        self->goOn();
    });
    const auto tell = [this](const QString &reason) { emit _shell.warned(textOf("Import_Title"), reason); };
    bool hasNewJobs = false;
    while (!_files.isEmpty()) {
        const QStringList files = std::exchange(_files, {});
        const Store store = _services.store;
        QStringList drawings;
        for (const QString &file : files) {
            if (!isJobFile(kindOfFile(file))) {
                drawings << file;
                continue;
            }
            const Response<JobEntity> job = co_await onWorker(&importJobFile, store, file);
            if (!self)
                co_return;
            logImport({file}, job);
            job ? void(hasNewJobs = true) : tell(job.message);
        }
        if (drawings.isEmpty())
            continue;
        const Units units = _services.settings.units();
        const NewJob made = co_await onWorker(&importPages, store, drawings, units);
        if (!self)
            co_return;
        logImport(drawings, made.job);
        for (const QString &reason : made.unread)
            tell(reason);
        if (made.job) {
            hasNewJobs = true;
            if (isShown()) // else the user went another way; it is in the list
                _newJob = *made.job;
        } else if (!made.job.message.isEmpty()) {
            tell(made.job.message);
        }
    }
    if (!hasNewJobs)
        co_return;
    _jobs.reload();
    synchronize();
}

// One thing after the other, and none over a dialog or a job
void HomePage::goOn()
{
    if (!_isFree || !isShown() || _isOpening || _isImporting || _isGreeting)
        return;
    if (const auto job = std::exchange(_newJob, {})) {
        if (_services.store.user->access.canUpdate(*job)) // its name and so on are still to be told
            _services.settings.designer.set("uxJobProperties", true);
        return enterJob(job->id, job->name);
    }
    if (_greetings.isEmpty())
        return;
    const QString next = _greetings.takeFirst();
    const bool isWelcome = next == kWelcome;
    const bool isWanted = isWelcome ? !_services.settings.general.get<bool>("ShowNotWelcomeMessage")
                                    : _shell.isCloudConnected()
            && !bootstrap::availableReleases(_services.store, QCoreApplication::applicationVersion()).empty();
    if (isWanted) {
        logEvent("App.Action", {{"Show", next}});
        return start("greet", [this, next] { return greet(next); });
    }
    if (isWelcome)
        _toasts.show(
            {Toasts::Information, textOf("HomeEarlyAdoptersReminderTitle"),
             textOf("HomeEarlyAdoptersReminderMessage")},
            8s);
    goOn();
}

QCoro::Task<> HomePage::greet(QString dialog)
{
    const QPointer self(this);
    _isGreeting = true;
    const bool isShown = co_await _shell.dialogs.show(dialog);
    if (!self)
        co_return;
    _isGreeting = false;
    if (!isShown) // the user went to a job before
        _greetings.prepend(dialog);
    goOn();
}

} // namespace vardel
