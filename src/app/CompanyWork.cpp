#include "app/CompanyWork.h"

#include "app/CloudConfiguration.h"
#include "cloud/AssetTransfer.h"
#include "cloud/Cloud.h"
#include "cloud/DataReset.h"
#include "cloud/EventUpload.h"
#include "core/Installation.h"
#include "core/JsonText.h"
#include "core/TextOf.h"
#include "session/Services.h"
#include "session/TaskQueue.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Assets.h"
#include "storage/Bootstrap.h"
#include "storage/Events.h"
#include "storage/Jobs.h"
#include "storage/UserState.h"
#include "ui/JobName.h"
#include "ui/Shell.h"
#include "ui/photos/PhotoSync.h"

#include <QPointer>
#include <QTimer>
#include <nlohmann/json.hpp>

namespace vardel {

// Shows a running synchronisation, however it ends.
class Syncing
{
public:
    explicit Syncing(Shell &shell)
        : _shell(&shell)
    {
        shell.setSyncing(true);
    }
    ~Syncing()
    {
        if (_shell)
            _shell->setSyncing(false);
    }

private:
    QPointer<Shell> _shell;
};

namespace {

constexpr std::chrono::seconds kTidyUp{10};

// Tells the event log how it ended, too.
SyncResult synchronizeAndLog(
    Cloud &cloud, const Store &store, const SyncRequest &request, EventType event, std::stop_token stop,
    const SyncProgress &progress)
{
    SyncResult result = synchronize(cloud, store, request, std::move(stop), progress);
    logSynchronization(store, event, result);
    return result;
}

Response<std::shared_ptr<const UserState>> activateAndLog(
    const Store &store, std::shared_ptr<const CompanyBootstrap> company)
{
    auto user = bootstrap::activateCompany(store, std::move(company));
    if (user)
        events::log(
            Store(store.db, *user, store.system), EventType::ClientSession,
            {{"appClientId", jsonOf(Installation::here().clientId)}});
    return user;
}

Response<int> countUnsent(const Store &store)
{
    const QUuid company = store.user->company->id;
    (void)jobs::updateSummaries(store, company); // a run that was broken off has not done it
    return jobs::queryUnsentCount(store.db, company);
}

// What jobs refer to: the company's own records, and the edge styles that others share with it. Either may
// bring those of a job when the other fails.
SyncResult synchronizeCompanyAndStyles(
    Cloud &cloud, const Store &store, QUuid companyId, std::stop_token stop)
{
    SyncResult own = synchronizeCompany(cloud, store, companyId, stop);
    if (!own && !cloud.isConnected())
        return own;
    SyncRequest request;
    request.rootEntityId = companyId;
    request.typeIds = syncTypes::SharedStyles;
    request.relations.emplace();
    SyncResult shared = synchronize(cloud, store, request, std::move(stop));
    return own ? shared : own;
}

// With the notices to the users of this program.
Response<std::shared_ptr<const SystemBootstrap>> refreshSystem(
    Cloud &cloud, const Store &store, std::stop_token stop)
{
    synchronizeSystem(cloud, store, std::move(stop));
    return bootstrap::loadSystem(store.db);
}

} // namespace

CompanyWork::CompanyWork(Shell &shell, const CloudConfiguration &configuration)
    : _shell(shell)
    , _services(shell.services)
    , _configuration(configuration)
{
    // Who sends photos wants to hear of those that he forgets next. Who never does hears of them once.
    connect(shell.photoSync.get(), &PhotoSync::changed, this, [this] { _toldPhotos.clear(); });
    connect(&shell, &Shell::pageChanged, this, [this] {
        if (_shell.jobId().isEmpty())
            _toldInJob.clear();
    });
    connect(&shell, &Shell::suspending, this, [this] { _toldInJob.clear(); }); // toasts go, too
}

void CompanyWork::activate(QUuid companyId, bool forceSync, Done done)
{
    _services.work.add(
        QStringLiteral("activate company %1").arg(companyId.toString()),
        [=, this](std::stop_token stop) { return runActivate(companyId, forceSync, done, stop); });
}

void CompanyWork::switchTo(QUuid companyId)
{
    _services.work.clear();
    activate(companyId, false, [=, this, left = _services.store](const Response<> &result) {
        if (!result) // the next start would ask for it in vain
            return emit _shell.warned(textOf("Company_NotOpened"), textOf(result.message));
        _services.userSettings.setActiveCompany(companyId);
        tellUnsent(left);
    });
}

void CompanyWork::tellUnsent(const Store &left)
{
    const auto company = left.user->company;
    if (!company)
        return;
    // What was sending them may still have to end.
    const auto tell = [this, left, company](std::stop_token) -> QCoro::Task<> {
        const QPointer self(this);
        const auto unsent = co_await onWorker(&countUnsent, left);
        if (self && unsent && *unsent > 0)
            emit _shell.warned(
                textOf("Company_Unsent").arg(company->name), textOf("Company_UnsentHelp").arg(*unsent));
    };
    _services.work.add("count unsent jobs of " + company->name, tell, TaskQueue::Turn::Next);
}

QCoro::Task<> CompanyWork::runActivate(QUuid companyId, bool forceSync, Done done, std::stop_token stop)
{
    const QPointer self(this);
    const Store store = _services.store;
    Cloud &cloud = _services.cloud;
    const auto isOver = [&] { return !self || stop.stop_requested() || store.user != _services.store.user; };

    auto company = co_await onWorker(&bootstrap::queryCompany, std::ref(store.db), companyId);
    if (isOver())
        co_return;
    if (cloud.isConnected() && (forceSync || !company)) {
        const Syncing syncing(_shell);
        const SyncProgress silent;
        std::stop_source late;
        const std::stop_callback whenStopped(stop, [&late] { late.request_stop(); });
        if (company)
            QTimer::singleShot(Patience, this, [late]() mutable { late.request_stop(); });
        const std::stop_token end = late.get_token();
        co_await onWorker(&synchronizeCompany, std::ref(cloud), store, companyId, end, silent);
        if (isOver())
            co_return;
        company = co_await onWorker(&bootstrap::queryCompany, std::ref(store.db), companyId);
        if (isOver())
            co_return;
    }
    if (!company)
        co_return done(company);
    const auto user = co_await onWorker(&activateAndLog, store, *company);
    if (isOver())
        co_return;
    if (user) {
        const qint64 lastSync = _services.userSettings.cloudLastSyncAt(companyId);
        _shell.setUser(*user);
        _shell.setLastSync(lastSync ? timeOf(lastSync) : QDateTime());
    }
    done(user);
}

void CompanyWork::synchronize()
{
    const auto &company = _services.store.user->company;
    if (!company)
        return;
    syncJobs(_services.userSettings.cloudLastSyncAt(company->id));
    _services.work.add(
        "look for unsent photos", [this](std::stop_token stop) { return runTellUnsentPhotos(stop); });
    syncDropins();
    _services.work.add("check notices", [this](std::stop_token stop) { return runCheckNotices(stop); });
    sendEvents();
    if (!_isTidy)
        _services.work.add("remove old files", [this](std::stop_token stop) { return runTidyUp(stop); });
}

void CompanyWork::resync()
{
    if (!_services.store.user->company)
        return;
    _services.work.add("tell of the new synchronisation", [this](std::stop_token stop) -> QCoro::Task<> {
        const Store store = _services.store;
        Cloud &cloud = _services.cloud;
        const Json nothing = Json::object();
        co_await onWorker(&events::log, store, EventType::ClientDatabaseResync, nothing);
        co_await onWorker(&uploadEvents, std::ref(cloud), store, stop);
    });
    _toldInJob.clear(); // who asks for it wants to know
    syncJobs(0);
    syncDropins();
}

void CompanyWork::reset()
{
    _services.work.add("send all before a reset", [this](std::stop_token stop) -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        const int unsent = co_await onWorker(&dataReset::sendAll, std::ref(_services.cloud), store, stop);
        if (!self || stop.stop_requested())
            co_return;
        const bool isConnected
            = co_await onWorker(&Cloud::checkConnection, &_services.cloud, Cloud::Patience);
        if (!self || stop.stop_requested())
            co_return;
        if (isConnected)
            co_return emit resetNeeded(unsent);
        emit resetPutOff();
        emit _shell.warned(textOf("Sync_Failed"), textOf("Sync_NoCloud"));
    });
}

void CompanyWork::syncDropins()
{
    if (const auto &company = _services.store.user->company)
        _services.work.add("synchronize drop-ins", [this, id = company->id](std::stop_token stop) {
            return runSyncDropins(id, std::move(stop));
        });
}

void CompanyWork::sendEvents()
{
    _services.work.add("send events", [this](std::stop_token stop) -> QCoro::Task<> {
        const Store store = _services.store;
        if (_services.cloud.isConnected())
            co_await onWorker(&uploadEvents, std::ref(_services.cloud), store, stop);
    });
}

void CompanyWork::refresh()
{
    _failedCompanies.clear();
    _haveDropins.clear();
    _toldPhotos.clear();
    _isTidy = false;
    _services.work.add("look for unsent jobs", [this](std::stop_token) -> QCoro::Task<> {
        const QPointer self(this);
        const Store store = _services.store;
        // The program may have been killed while it had a job open.
        co_await onWorker(&jobs::updateSummaries, store, store.user->company->id);
        if (self)
            emit _shell.jobsChanged();
    });
    SyncRequest shared;
    shared.rootEntityId = _services.store.user->company->id;
    shared.typeIds = syncTypes::Shared;
    shared.relations.emplace();
    _services.work.add("synchronize what is shared", [this, shared](std::stop_token stop) -> QCoro::Task<> {
        const QPointer self(this);
        if (!co_await runSync(shared, EventType::ClientDatabaseSyncCompany, std::move(stop)) || !self)
            co_return;
        co_await refreshUser(); // only now is known what other companies share with this one
    });
}

QCoro::Task<> CompanyWork::runTidyUp(std::stop_token stop)
{
    _isTidy = true;
    const int days = _services.settings.cloud.get<int>("daysToSynchronize");
    const Store store = _services.store;
    const QDeadlineTimer time(kTidyUp); // the rest goes next time: other work waits behind this
    const assets::IsInCloud isInCloud = assets::askingCloud(_services.cloud, store, stop, time);
    co_await onWorker(&assets::removeOldFiles, store, days, isInCloud);
}

// The user may have forgotten "Sync" on their page, or closed the program while they travelled. In a job he
// may still think of it, and who quits would not see it: he is told at the next start.
QCoro::Task<> CompanyWork::runTellUnsentPhotos(std::stop_token stop)
{
    const QPointer self(this);
    const Store store = _services.store;
    const auto &company = store.user->company;
    if (!company || _toldPhotos.contains(company->id))
        co_return;
    const QList<QUuid> travelling = _shell.photoSync->jobs(); // they may arrive meanwhile
    const auto unsent = co_await onWorker(&assets::queryUnsentJobs, store);
    if (!self || stop.stop_requested() || !unsent || _shell.page() != "home" || _shell.isQuitting())
        co_return;
    QStringList names;
    for (const JobSummary &job : *unsent)
        if (!travelling.contains(job.id))
            names << nameOf(job);
    if (names.isEmpty())
        co_return;
    _toldPhotos << company->id;
    names.sort(); // all in one word: many would cover the list of jobs
    emit _shell.warned(textOf("Photos_Unsent"), textOf("Photos_UnsentHelp").arg(names.join(", ")));
}

QCoro::Task<> CompanyWork::runSyncDropins(QUuid companyId, std::stop_token stop)
{
    const QPointer self(this);
    SyncRequest request;
    request.rootEntityId = companyId;
    request.typeIds = syncTypes::Dropins;
    if (_haveDropins.contains(companyId)) // else all, however old
        request.days = _services.settings.cloud.get<int>("daysToSynchronize");
    const bool isDone
        = co_await runSync(request, EventType::ClientDatabaseSyncInfrastructure, std::move(stop));
    if (self && isDone)
        _haveDropins.insert(companyId);
}

QCoro::Task<> CompanyWork::refreshUser()
{
    const QPointer self(this);
    const Store store = _services.store;
    const auto user = co_await onWorker(&bootstrap::refreshUser, store);
    if (self && user && store.user == _services.store.user)
        _shell.setUser(*user);
}

QCoro::Task<bool> CompanyWork::runSync(SyncRequest request, EventType event, std::stop_token stop)
{
    const Store store = _services.store;
    Cloud &cloud = _services.cloud;
    if (!cloud.isConnected())
        co_return false;
    const Syncing syncing(_shell);
    const SyncProgress silent;
    const SyncResult result
        = co_await onWorker(&synchronizeAndLog, std::ref(cloud), store, request, event, stop, silent);
    co_return bool(result);
}

QCoro::Task<> CompanyWork::runCheckNotices(std::stop_token stop)
{
    const QPointer self(this);
    const Store store = _services.store;
    Cloud &cloud = _services.cloud;
    if (!cloud.isConnected())
        co_return;
    if (_configuration.isDatabaseResettable) {
        const auto answer = co_await onWorker(&dataReset::countUnsent, std::ref(cloud), store);
        if (!self || !answer)
            co_return; // the next run asks again
        std::optional<int> unsent = *answer;
        if (unsent.value_or(0) > 0)
            unsent = co_await onWorker(&dataReset::sendAll, std::ref(cloud), store, stop);
        if (!self || stop.stop_requested())
            co_return;
        if (unsent) // the system's record keeps its old fingerprint until then
            co_return emit resetNeeded(*unsent);
    }
    const auto system = co_await onWorker(&refreshSystem, std::ref(cloud), store, stop);
    if (!self || !system)
        co_return;
    _services.store.system = *system;
    emit _shell.noticesChanged();
}

void CompanyWork::syncJobs(qint64 lastSyncTime)
{
    const QUuid id = _services.store.user->company->id;
    _services.work.add(
        QStringLiteral("synchronize %1 jobs %2").arg(lastSyncTime ? "new" : "all", id.toString()),
        [this, id, lastSyncTime](std::stop_token stop) {
            return runSyncJobs(id, lastSyncTime, std::move(stop));
        });
}

// No job comes before its edge styles: whoever opened it would give it others, for everybody. But what the
// cloud cannot hand out of a company holds up a day's work only once: this also notes each failure.
bool CompanyWork::canJobsTravel(QUuid companyId, bool hasCompanyArrived)
{
    const bool isAnswering = _services.cloud.isConnected();
    const bool hasFailedBefore = _failedCompanies.contains(companyId);
    if (hasCompanyArrived)
        _failedCompanies.remove(companyId);
    else if (isAnswering)
        _failedCompanies.insert(companyId);
    return hasCompanyArrived || (isAnswering && hasFailedBefore);
}

QCoro::Task<> CompanyWork::runSyncJobs(QUuid companyId, qint64 lastSyncTime, std::stop_token stop)
{
    const QPointer self(this);
    Cloud &cloud = _services.cloud;
    if (!cloud.isConnected()) {
        const bool isConnected = co_await onWorker(&Cloud::checkConnection, &cloud, Cloud::Patience);
        if (!self || stop.stop_requested())
            co_return;
        if (isConnected) // the home page, too, wants them now: together they are one run
            syncJobs(lastSyncTime);
        else
            warn("Sync_Failed", textOf("Sync_NoCloud"));
        co_return;
    }

    const Syncing syncing(_shell);
    const Store before = _services.store;
    SyncResult result
        = co_await onWorker(&synchronizeCompanyAndStyles, std::ref(cloud), before, companyId, stop);
    if (self)
        co_await refreshUser();
    if (!self || stop.stop_requested())
        co_return;
    const bool canTravel = canJobsTravel(companyId, bool(result));
    const Store store = _services.store;
    const SyncProgress progress = [shell = &_shell](const QString &, int current, int total) {
        QMetaObject::invokeMethod(
            shell, [=] { shell->setSyncing(true, total ? double(current) / total : 0); });
    };
    SyncRequest request;
    request.rootEntityId = companyId;
    request.typeIds = syncTypes::Work;
    request.parentTypeId = int(EntityType::Job);
    constexpr EventType event = EventType::ClientDatabaseSyncWork;

    // When the list is empty, the latest jobs come first, however old: none is on this device yet, or an old
    // one is looked for.
    const JobFilter listed = _shell.listedJobs;
    const JobPage first{.limit = 20};
    const auto found = co_await onWorker(&jobs::list, store, listed, first);
    if (!self)
        co_return;
    // Those in question are in the list whatever their dates, statuses and users.
    if (canTravel && found && std::ranges::all_of(found->rows, &JobSummary::isPendingMerge)) {
        request.limit = SyncRequest::InitialLimit;
        co_await onWorker(&synchronizeAndLog, std::ref(cloud), store, request, event, stop, progress);
        if (!self)
            co_return;
        emit _shell.jobsChanged();
    }
    request.limit = 0;
    request.lastSyncTime = lastSyncTime;
    request.days = _services.settings.cloud.get<int>("daysToSynchronize");
    if (canTravel)
        result
            = co_await onWorker(&synchronizeAndLog, std::ref(cloud), store, request, event, stop, progress);
    else
        co_await onWorker(&jobs::updateSummaries, store, companyId); // the list tells of what is unsent
    if (!self)
        co_return;
    if (result && result.lastSyncTime) {
        _services.userSettings.setCloudLastSyncAt(companyId, *result.lastSyncTime);
        if (const auto &active = _services.store.user->company; active && active->id == companyId)
            _shell.setLastSync(timeOf(*result.lastSyncTime));
    }
    emit _shell.jobsChanged();
    if (result.newerRows.contains(QUuid(_shell.jobId())))
        warn("Job_Newer", textOf("Job_NewerHelp"), true); // its user may stand at the saw
    if (!result && result.result != RequestResult::Canceled && cloud.isConnected()) { // else the page tells
        logError("Service.Sync", result.message);
        warn(cloud.isRefused() ? "Cloud_SignInNeeded" : "Sync_Failed", _shell.whyNotSynced(result));
    }
    const QStringList known = std::exchange(_refusedJobs, result ? result.refusedJobs : _refusedJobs);
    if (!_refusedJobs.isEmpty() && _refusedJobs != known)
        warn("Sync_Refused", textOf("Sync_RefusedHelp").arg(_refusedJobs.join(", ")), true);
}

// While a job is open, each synchronisation would tell the same: there it is told once.
void CompanyWork::warn(const char *title, const QString &message, bool stays)
{
    if (_toldInJob.contains(message))
        return;
    if (!_shell.jobId().isEmpty())
        _toldInJob << message;
    emit _shell.warned(textOf(title), message, stays);
}

} // namespace vardel
