#pragma once

#include "cloud/AssetTransfer.h"

#include <QObject>
#include <QThreadPool>
#include <memory>
#include <stop_token>

namespace vardel {

class SessionContext;
class Shell;

// Photos that travel since "Sync" was pressed on the page of their job, which may be left meanwhile. What is
// left when the user signs out or the line is lost goes with the next "Sync" there.
class PhotoSync : public QObject
{
    Q_OBJECT
public:
    explicit PhotoSync(Shell &shell);
    ~PhotoSync() override;

    void begin(const std::shared_ptr<SessionContext> &session); // unless those of its job travel already
    bool isRunning() const { return !_jobs.isEmpty(); }
    bool isRunning(QUuid job) const { return _jobs.contains(job); }
    QList<QUuid> jobs() const { return _jobs; } // whose photos travel

signals:
    void changed(QUuid job); // its photos begin to travel, or have ended
    void rowsArrived(QUuid job, int conflicts); // and were taken over; files follow
    void thumbnailsArrived(QUuid job); // from a worker; large pictures follow

private:
    void takeOver(const Store &store, QUuid job, ChangedPhoto &changed);
    void stop();

    Shell &_shell;
    QList<QUuid> _jobs;
    std::stop_source _stop;
    QThreadPool _files; // one job's after the other's, which may take long
};

} // namespace vardel
