#pragma once

#include "cloud/Synchronize.h"
#include "model/entities/Event.h"
#include "storage/Response.h"

#include <QCoroTask>
#include <QObject>
#include <QSet>
#include <QUuid>
#include <chrono>
#include <functional>
#include <stop_token>

namespace vardel {

class Shell;
struct CloudConfiguration;
struct Services;
struct Store;

// Work on the program's task queue: making a company the active one, and keeping its records in step with the
// cloud.
class CompanyWork : public QObject
{
    Q_OBJECT
public:
    using Done = std::function<void(const Response<> &)>;
    static constexpr std::chrono::seconds Patience{8}; // with news of what is stored here already

    CompanyWork(Shell &shell, const CloudConfiguration &configuration);

    // forceSync: asks the cloud for the company's record even when one is stored here.
    void activate(QUuid companyId, bool forceSync, Done done);
    void switchTo(QUuid companyId); // what waits for the company before is dropped
    void tellUnsent(const Store &left); // which jobs of the company in it wait until it is opened again
    void synchronize(); // jobs first, then drop-ins, notices and the log of events
    void syncDropins();
    void sendEvents();
    void reset(); // the user wants all data anew: what is not sent yet goes up first
    void resync(); // jobs, whatever the last synchronisation has brought, and drop-ins
    void refresh(); // what is done once after signing in: what companies share, old photos

signals:
    void resetNeeded(int unsent); // see StartUp::offerReset()
    void resetPutOff(); // without the cloud there would be nothing to work with

private:
    void syncJobs(qint64 lastSyncTime);
    QCoro::Task<> runActivate(QUuid companyId, bool forceSync, Done done, std::stop_token stop);
    QCoro::Task<> refreshUser();
    QCoro::Task<bool> runSync(SyncRequest request, EventType event, std::stop_token stop);
    QCoro::Task<> runSyncDropins(QUuid companyId, std::stop_token stop);
    QCoro::Task<> runTellUnsentPhotos(std::stop_token stop);
    QCoro::Task<> runTidyUp(std::stop_token stop);
    QCoro::Task<> runCheckNotices(std::stop_token stop);
    bool canJobsTravel(QUuid companyId, bool hasCompanyArrived);
    QCoro::Task<> runSyncJobs(QUuid companyId, qint64 lastSyncTime, std::stop_token stop);
    void warn(const char *title, const QString &message, bool stays = false);

    Shell &_shell;
    Services &_services;
    const CloudConfiguration &_configuration;
    QStringList _refusedJobs; // of which the user has been told
    QStringList _toldInJob; // since it was opened
    QSet<QUuid> _failedCompanies; // whose records did not arrive last time, though the cloud answered
    QSet<QUuid> _haveDropins; // companies whose drop-ins have all been asked for since signing in
    QSet<QUuid> _toldPhotos; // those of whose unsent photos the user has been told
    bool _isTidy = false; // old photos were removed since signing in
};

} // namespace vardel
