// What the user does with the jobs of the list, and which of them it shows
#include "core/FailureText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/UserState.h"
#include "ui/JobName.h"
#include "ui/Shell.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/SlabQuestion.h"
#include "ui/home/HomePage.h"

#include <QPointer>
#include <QScopeGuard>

namespace vardel {

using namespace std::chrono_literals;

namespace {

constexpr const char *kExport = "saveJobZip";

// Runs on the worker. Deleting needs two consents: the flag of the job's row, handed in as
// canDelete, and the access of the user.
QStringList rightsOn(const Store &store, QUuid id, bool canDelete)
{
    const Access &access = store.user->access;
    QStringList rights;
    if (access.canUpdate(id))
        rights << "edit";
    if (access.canCreateJob())
        rights << "duplicate";
    if (canDelete && access.canDelete(id))
        rights << "delete";
    return rights;
}

// Answers what could not be put into the file.
Response<QStringList> saveZip(const Store &store, const ExportOptions &options, QUuid id, const QString &path)
try {
    Response<LoadedJob> loaded = SessionContext::loadJob(store, id);
    if (!loaded)
        return loaded;
    return saveExport(*findExport(kExport), ExportJob(std::move(*loaded), store, options), {}, path);
} catch (const std::exception &error) {
    // An exception becomes a failed answer, so exportJob() has one way to tell of any failure
    // here.
    logException("InternalError", kExport, error);
    return {RequestResult::Unavailable, failureText(error)};
}

// Builds the same export as saveZip(), but writes nothing: the user can be asked about changes
// before he chooses a file. Empty means that there is nothing to ask, which includes a job that
// cannot be loaded; saveZip() loads it again and reports that.
QString changesInZip(const Store &store, const ExportOptions &options, QUuid id)
try {
    Response<LoadedJob> loaded = SessionContext::loadJob(store, id);
    if (!loaded)
        return {};
    return slabProblems(*findExport(kExport), ExportJob(std::move(*loaded), store, options), {});
} catch (const std::exception &) {
    return {}; // saveZip() tells
}

// Names of those that the filter hides
QStringList hiddenOf(const Store &store, JobFilter filter, const std::vector<JobEntity> &jobs)
{
    QStringList names;
    for (const JobEntity &job : jobs) {
        // Puts one job at a time into the list's own query, next to the other conditions: an empty
        // page then means that these exclude it. A query that fails does not count as hidden.
        filter.id = job.id;
        if (const auto found = jobs::list(store, filter, {.limit = 1}); found && found->rows.empty())
            names << nameOf(job);
    }
    return names;
}

} // namespace

bool HomePage::canExport() const
{
    using enum FeatureType;
    const Access &access = _services.store.user->access;
    return access.hasFeature(ShareDxf) || access.hasFeature(SharePdf) || access.hasFeature(ShareExchange);
}

// Clears the rights at once, so that those of the job before are not offered for this one while
// the worker is busy. _rightsOf keeps the latest job asked for: if the user goes from job A to job
// B before the answer for A is back, that answer is dropped.
void HomePage::askRights(const QString &text)
{
    const QUuid id(text);
    const JobSummary *job = _jobs.find(id);
    _rightsOf = id;
    _rights.clear();
    emit rightsChanged();
    // canDelete is copied now, because the row may be gone when the worker answers.
    start("ask for rights", [this, id, canDelete = job && job->canDelete]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        const QStringList rights = co_await onWorker(&rightsOn, store, id, canDelete);
        if (!self || _rightsOf != id)
            co_return;
        _rights = rights;
        emit rightsChanged();
    });
}

void HomePage::deleteJob(const QString &text)
{
    start("delete job", [this, id = QUuid(text)]() -> QCoro::Task<> {
        const QPointer self(this);
        // Looked up among the rows read so far. A job that has left the list, or may not be
        // deleted, ends this without a question.
        const JobSummary *job = _jobs.find(id);
        if (!job || !job->canDelete)
            co_return;
        // Copied before the question is shown: a reload while it is open can invalidate the row.
        const QString name = nameOf(*job);
        PromptText question(
            textOf("DeleteProject_Title"), textOf("DeleteProject_Message").arg(name),
            textOf("Button_Delete"));
        question.canBeCancelled = question.isDangerous = true;
        const PopupResult answer = co_await _shell.dialogs.prompt(question, this);
        if (!self || answer != PopupResult::Primary)
            co_return;
        const Store store = _services.store;
        const Response<> removed = co_await onWorker(&jobs::remove, store, id);
        // Told before self is tested and without using a member: the page may be gone by now, but
        // the user still has to learn that his job was not deleted.
        if (!removed)
            emit Shell::instance()->warned(textOf("Home_NotDeleted").arg(name), removed.message);
        if (!self || !removed)
            co_return;
        logEvent("Dashboard.Job", {{"Delete", {}}});
        reload();
        synchronize();
    });
}

// Reads the job, asks about changes to slabs, asks for a file and then writes it. If the page goes
// away during the first three, the export ends there; once the writing has been started, its
// failure or missing parts are told even without the page.
void HomePage::exportJob(const QString &text)
{
    if (text.isEmpty())
        return _toasts.info(textOf("Home_Menu_ExportJob"), textOf("Home_ChooseToExport"));
    start("export job", [this, id = QUuid(text)]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        const ExportOptions options = _shell.exportOptions();
        const Response<JobEntity> job = co_await onWorker(&jobs::get, store, id);
        if (!self)
            co_return;
        const JobSummary *row = _jobs.find(id);
        // The failure message needs a name even when the job could not be read: the row's serves
        // then, and an empty one if there is no row.
        const QString name = job ? nameOf(*job) : row ? nameOf(*row) : QString();
        if (!job)
            co_return emit _shell.warned(textOf("Home_NotExported").arg(name), job.message);
        const QString changes = co_await onWorker(&changesInZip, store, options, id);
        if (!self)
            co_return;
        if (!changes.isEmpty()) {
            const PromptText question = slabQuestion(changes);
            // Any answer but the primary one gives up the export before a file is chosen.
            const PopupResult answer = co_await _shell.dialogs.prompt(question, this);
            if (!self || answer != PopupResult::Primary)
                co_return;
        }
        const QString suggestion = suggestedFileName(*findExport(kExport), *job, options.fileNameFormat);
        const QStringList zip{"zip"};
        const QStringList target
            = co_await askForFiles(_shell.dialogs, FileQuestion::SaveFile, zip, suggestion);
        if (!self || target.isEmpty())
            co_return;
        // Stays up until it is closed by its number, which happens below whether the writing
        // succeeds or not.
        const int sign
            = _toasts.show({Toasts::Information, textOf("Home_Exporting").arg(name)}, Toasts::untilClosed);
        const QString path = target.front();
        const Response<QStringList> saved = co_await onWorker(&saveZip, store, options, id, path);
        // From here on the page may be gone, so members are used only behind this test. A plain
        // success is not told in that case.
        if (self)
            _toasts.close(sign);
        if (!saved) // which is told on any page
            emit Shell::instance()->warned(textOf("Home_NotExported").arg(name), saved.message);
        else if (!saved->isEmpty())
            emit Shell::instance()->warned(
                textOf("Saved_saveJobZip"), textOf("Save_Missing").arg(saved->join(", ")));
        else if (self)
            _toasts.fileSaved(textOf("Saved_saveJobZip"), path);
    });
}

void HomePage::editFilters()
{
    logEvent("App.Action", {{"Show", "JobFiltersDialog"}});
    // Comes before the dialog, which is handed the same object and shows what has been set up in
    // it.
    _filters.open();
    start("edit filters", [this]() -> QCoro::Task<> {
        co_await _shell.dialogs.showDialog("JobFiltersDialog", _filters, this);
    });
}

void HomePage::showAllJobs()
{
    logEvent("App.Action", {{"View", "AllJobs"}});
    _filters.showPeople({});
}

void HomePage::showMyJobs()
{
    logEvent("App.Action", {{"View", "MyJobs"}});
    _filters.showPeople({_services.store.user->user.id});
}

// Names those of the given jobs that the user will not find in the list because of its filter or
// search. The store is asked and not the rows: a job can also be missing there because its page
// has not been read yet, or because the reload is still going on.
void HomePage::showNewJobs(std::vector<JobEntity> jobs)
{
    reload();
    synchronize();
    start("look for new jobs", [this, jobs]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        const JobFilter filter = _jobs.filter();
        const QStringList hidden = co_await onWorker(&hiddenOf, store, filter, jobs);
        if (self && !hidden.isEmpty())
            _toasts.show(
                {Toasts::Information, textOf("Home_HiddenTitle"), hidden.join('\n'), textOf("Home_Hidden")},
                8s);
    });
}

} // namespace vardel
