/*
 * Connects the job list, its filters and the dialogs of the home page with the shell, and decides
 * when jobs are read, synchronized and opened. arrive() runs at each change of page and, on coming
 * home, reads the jobs, imports waiting files and goes on with what else waits. A change of the
 * filters leads to reload(), which sets the filter and reads the list. openJob() goes through the
 * conflict dialog, through prepareJob() or straight to enterJob(), and _isOpening holds off
 * further taps meanwhile. The page also lives on while a job is open, so many handlers ask
 * isShown() first.
 */
#include "ui/home/HomePage.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "hardware/HardwareManager.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/JobEntity.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/Drawings.h"
#include "storage/UserState.h"
#include "ui/JobName.h"
#include "ui/Shell.h"

#include <QPointer>

namespace vardel {

static constexpr std::chrono::seconds kAfterSleep{5}; // until the network is back

// A job is never opened without a page.
static Response<> prepare(const Store &store, QUuid jobId)
{
    const auto job = jobs::get(store, jobId);
    if (!job)
        return job;
    if (job->isDeleted())
        return {RequestResult::Unavailable, textOf("Home_JobDeleted")};
    const auto count = drawings::queryCount(store, jobId);
    if (!count)
        return count;
    // The count comes from the store, not from the list: if the list says 0 and the store has 3
    // pages, none is created and only the summary is put right.
    if (*count == 0) {
        DrawingEntity page;
        if (const auto created = drawings::create(store, *job, page); !created)
            return created;
    }
    return jobs::updateSummary(store, jobId); // the list was wrong or is so now
}

HomePage::HomePage(QObject *parent)
    : QObject(parent)
    , _shell(*Shell::instance())
    , _services(_shell.services)
    , _jobs(_services)
    , _dialog(_services)
    , _conflicts(_services)
{
    connect(&_shell, &Shell::pageChanged, this, &HomePage::arrive);
    connect(&_shell, &Shell::userChanged, this, &HomePage::refresh);
    connect(&_shell, &Shell::cloudChanged, this, &HomePage::onCloudChanged);
    connect(&_shell, &Shell::filesOpened, this, &HomePage::importOpenedFiles);
    connect(this, &HomePage::freeChanged, this, &HomePage::goOn);
    connect(&_shell, &Shell::jobsChanged, this, [this] {
        // Nothing is lost while another page is shown, since arrive() reads the jobs anyway.
        if (isShown())
            emit _filters.changed(); // statuses and people may be others; reads the jobs
    });
    connect(&_filters, &JobFilters::changed, this, &HomePage::reload);
    connect(&_jobs, &JobListModel::filterChanged, this, [this] { _shell.listedJobs = _jobs.filter(); });
    _toasts.follow(_shell);
    connect(&_shell, &Shell::warned, this, [this](const QString &title, const QString &message) {
        if (isShown())
            _toasts.warning(title, message);
    });
    const HardwareManager &hardware = _services.hardware;
    connect(&hardware, &HardwareManager::notification, this, [this](Device *, const Notification &notice) {
        if (isShown())
            _toasts.show(notice, "laser");
    });
    connect(&_jobs, &JobListModel::failed, this, [this](const QString &reason) {
        _toasts.error(textOf("Home_NotRead"), reason);
    });
    connect(&_dialog, &JobDialog::created, this, [this](const JobEntity &job) {
        logEvent("Dashboard.Job", {{"Add", {}}});
        enterJob(job.id, job.name);
    });
    connect(&_dialog, &JobDialog::duplicated, this, [this](const JobEntity &copy, int missingPhotos) {
        logEvent("Dashboard.Job", {{"Duplicate", {}}});
        if (missingPhotos)
            _toasts.warning(copy.name, textOf("Home_MissingPhotos").arg(missingPhotos));
        showNewJobs({copy});
    });
    connect(&_dialog, &JobDialog::changed, this, [this] {
        logEvent("Dashboard.Job", {{"Edit", {}}});
        reload();
        synchronize();
    });
    connect(&_dialog, &JobDialog::notOpened, this, [this](QUuid id, const QString &reason) {
        // A job that is new or not in the list has no summary to take a name from.
        const JobSummary *job = _jobs.find(id);
        _toasts.error(textOf("Home_NotEdited").arg(job ? nameOf(*job) : textOf("Home_NewJob")), reason);
    });
    connect(&_conflicts, &ConflictDialog::opened, this, [this] {
        start("show conflicts", [this]() -> QCoro::Task<> {
            const QPointer self(this);
            const bool isShown = co_await _shell.dialogs.showDialog("ConflictDialog", _conflicts);
            // If the dialog could not be shown, nobody would answer it, so the conflict is
            // cancelled.
            if (self && !isShown)
                _conflicts.cancel();
        });
    });
    connect(&_conflicts, &ConflictDialog::notOpened, this, [this](const QString &reason) {
        // openJob() set this before it asked for the conflicts; if it stayed set, no job could be
        // opened any more.
        _isOpening = false;
        _toasts.error(textOf("Conflicts_NotRead"), reason);
    });
    connect(&_conflicts, &ConflictDialog::closed, this, [this](ConflictDialogResult result) {
        _isOpening = false;
        if (result == ConflictDialogResult::Update)
            reload();
        // A deleted job is not opened, whatever the result. Otherwise Update reloads the list and
        // opens the job, and Cancel alone leaves the user here. prepareJob() is used because the
        // merge may have left the job without pages.
        if (_conflicts.isJobDeleted())
            synchronize(); // what was left open is asked again
        else if (result != ConflictDialogResult::Cancel)
            prepareJob(_conflicts.jobId(), _conflicts.jobName());
    });
    // Also while a job is open: who nests and saws has one open for long.
    _autoSync.setInterval(std::chrono::minutes(30));
    connect(&_autoSync, &QTimer::timeout, this, &HomePage::synchronize);
    connect(&_shell, &Shell::resuming, this, [this] { // the timer stood still meanwhile
        QTimer::singleShot(kAfterSleep, this, &HomePage::synchronize);
    });
    // No signal tells of a connection that was missing from the start, so the user is told from
    // here.
    if (!_shell.isCloudConnected())
        onCloudChanged();
    // For the case that the home page is already shown; arrive() notes this in _isHere, so a
    // signal that follows does not do the work twice.
    arrive();
}

bool HomePage::isShown() const
{
    return _shell.page() == QLatin1String("home");
}

void HomePage::arrive()
{
    const bool wasHere = std::exchange(_isHere, isShown());
    if (!_isHere)
        _newJob.reset(); // the user went another way; it is in the list
    if (wasHere || !_isHere) // the signal that made this page reaches it, too
        return;
    // enterJob() started it for users with the laser feature.
    _services.hardware.stopDiscovery();
    // True means that refresh() has already read the jobs and synchronized for a new company.
    if (!refresh()) {
        reload();
        synchronize();
    }
    logEvent("App.Navigate", {{"Dashboard", {}}});
    _shell.tellUnknownFiles();
    // Comes before goOn(): an import that starts sets _isImporting, and greetings then wait until
    // it is over.
    importOpenedFiles();
    goOn();
}

bool HomePage::refresh()
{
    emit companyChanged();
    const auto &company = _services.store.user->company;
    // _companyId is left alone while another page is shown, so a company changed there is noticed
    // by the next arrive().
    if (!isShown() || !company || company->id == _companyId)
        return false;
    _companyId = company->id;
    _jobs.restart({});
    emit _filters.changed(); // each company has its own; reads its jobs
    synchronize();
    return true;
}

void HomePage::reload()
{
    _jobs.setFilter(_filters.current()); // "today" may be another day by now
    _jobs.reload();
}

void HomePage::synchronize()
{
    // Starts the interval anew: after a synchronization at minute 20, the timer fires at minute
    // 50, not at 30.
    _autoSync.start();
    if (_shell.isCloudConnected()) // else as soon as it is
        emit _shell.sync();
}

void HomePage::onCloudChanged()
{
    if (_shell.isCloudConnected())
        emit _shell.sync();
    else if (isShown())
        _toasts.warning(textOf("Home_Offline"), textOf("Home_OfflineHelp"));
}

bool HomePage::canTemplate() const
{
    return _services.store.user->access.hasFeature(FeatureType::Templating);
}

QVariantList HomePage::companies() const
{
    QVariantList list;
    // The system company is left out, so an index into this list is not one into the user's
    // companies.
    for (const UserCompany &company : _services.store.user->user.companies)
        if (company.id != CompanyBootstrap::SystemId)
            list << QVariantMap{{"id", company.id}, {"name", company.name}};
    return list;
}

// Counts in the list of companies(): with the system company, A and B, and B active, this is 1. It
// is -1 without an active company or if that is not listed.
int HomePage::companyIndex() const
{
    const auto &active = _services.store.user->company;
    const QVariantList list = companies();
    const auto isActive = [&](const QVariant &company) {
        return active && company.toMap().value("id").toUuid() == active->id;
    };
    const auto found = std::find_if(list.begin(), list.end(), isActive);
    return found == list.end() ? -1 : int(found - list.begin());
}

void HomePage::chooseCompany(int index)
{
    // Choosing the active company again does nothing; the index refers to the same filtered list.
    if (index != companyIndex())
        emit _shell.activateCompany(companies().value(index).toMap().value("id").toUuid());
}

void HomePage::createJob(const QString &from)
{
    logEvent("Dashboard.Action", {{from, "NewJob"}});
    // If the list has a total of 12 jobs, the dialog is given 13.
    if (_shell.checkConfigured())
        _dialog.create(_jobs.total() + 1);
}

void HomePage::synchronizeAll()
{
    logEvent("Dashboard.Action", {{"Sync", {}}});
    emit _shell.sync();
}

void HomePage::synchronizeFromMenu(const QString &entry)
{
    const bool isDropIns = entry == "DropIns";
    // As all statistics spell them
    logEvent(
        "App.Action",
        {{"Sync",
          isDropIns            ? "SyncDropIns"
              : entry == "All" ? "SuncAllNow"
                               : "ReSyncAll"}});
    // "All" and any other entry do the same and differ only in the log; "DropIns" synchronizes
    // drop-ins alone.
    isDropIns ? emit _shell.syncDropins() : emit _shell.sync();
}

void HomePage::openJob(const QString &text)
{
    const QUuid id(text);
    const JobSummary *job = _jobs.find(id);
    if (!job || _isOpening || !_shell.checkConfigured())
        return;
    // Copied, so that what follows does not depend on the summary in the list.
    const QString name = job->name;
    // Asked first, as a job with a pending merge must not be entered even if it has pages.
    if (job->isPendingMerge) {
        _isOpening = true;
        _conflicts.open(id);
    } else if (job->drawingCount > 0) {
        enterJob(id, name);
    } else {
        prepareJob(id, name);
    }
}

void HomePage::prepareJob(QUuid id, const QString &name)
{
    _isOpening = true;
    start("prepare job", [this, id, name]() -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        const Response<> ready = co_await onWorker(&prepare, store, id);
        if (!self)
            co_return;
        // Cleared on failure, too, so that the user can try again. If he has left the page
        // meanwhile, the job is prepared but not entered.
        _isOpening = false;
        if (!ready)
            _toasts.error(textOf("Home_NotOpened"), ready.message);
        else if (isShown())
            enterJob(id, name);
    });
}

void HomePage::enterJob(QUuid id, const QString &name)
{
    const QString text = id.toString(QUuid::WithoutBraces);
    _shell.openJob(text);
    // Runs until arrive() stops it on the way back home.
    if (_services.store.user->access.hasFeature(FeatureType::Laser))
        _services.hardware.startDiscovery();
    logEvent("Dashboard.Job", {{"Open", {}}}, {{"jobId", text}, {"jobName", name}});
}

} // namespace vardel
