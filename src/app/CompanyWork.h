#pragma once

#include "storage/Response.h"

#include <QCoroTask>
#include <QObject>
#include <QUuid>
#include <functional>
#include <stop_token>

namespace vardel {

class Shell;
struct Services;

// Work on the program's task queue: making a company the active one, and keeping its jobs in step with the
// cloud.
class CompanyWork : public QObject
{
    Q_OBJECT
public:
    using Done = std::function<void(const Response<> &)>;

    explicit CompanyWork(Shell &shell);

    // forceSync: asks the cloud for the company's record even when one is stored here.
    void activate(QUuid companyId, bool forceSync, Done done);
    void switchTo(QUuid companyId); // what waits for the company before is dropped
    void syncJobs();

private:
    QCoro::Task<> runActivate(QUuid companyId, bool forceSync, Done done, std::stop_token stop);
    QCoro::Task<> runSyncJobs(QUuid companyId, qint64 lastSyncTime, std::stop_token stop);

    Shell &_shell;
    Services &_services;
};

} // namespace vardel
