#pragma once

#include "storage/Response.h"

#include <QFuture>
#include <QFutureWatcher>
#include <functional>
#include <memory>
#include <stop_token>

namespace vardel {

class Entity;
class JobContext;
class SessionContext;

// Keeps one record of the open job stored: after each change its latest state goes to the disk in its turn.
// What could not be stored is tried again with the next save of the job that goes well, and every few
// seconds. The user is told of it once.
class RecordSaver
{
public:
    // Stores the record as it is now, unless a newer state comes before its turn.
    using Store = std::function<QFuture<Response<>>(std::stop_token isSuperseded)>;

    RecordSaver(JobContext &job, const Entity &record, Store store, std::function<QString()> name = {});

    void save(); // returns at once; does nothing for a deleted record
    void resume(); // after a deletion that failed: stores what was to be saved meanwhile
    bool isBusy() const; // the latest save has not ended
    bool isUnsaved() const; // it could not be stored; also while that is tried again
    Response<> result(); // of the latest save that has ended

private:
    void noteEnd();
    void tryLater();

    JobContext &_job;
    const Entity &_record;
    const Store _store;
    const std::function<QString()> _name;
    std::weak_ptr<SessionContext> _session;
    QFuture<Response<>> _stored; // of the latest save
    QFutureWatcher<Response<>> _watcher;
    std::stop_source _isSuperseded;
    Response<> _result;
    bool _isNoted = true; // its end
    bool _isWaiting = false; // for the next try
    bool _isOwed = false; // a save that came while the record was being deleted
};

} // namespace vardel
