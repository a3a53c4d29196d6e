/*
 * Hands a record's state to a store function and follows the outcome. Each save() supersedes the
 * one before; its end reaches noteEnd() by the watcher, by save() itself or by result(), whichever
 * is first. A success lets the job save again what had failed, a failure starts the wait for
 * another try.
 */
#include "session/RecordSaver.h"

#include "model/entities/Entity.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

#include <QTimer>

namespace vardel {

RecordSaver::RecordSaver(JobContext &job, const Entity &record, Store store, std::function<QString()> name)
    : _job(job)
    , _record(record)
    , _store(std::move(store))
    , _name(name ? std::move(name) : [this] { return _record.name; })
{
    QObject::connect(&_watcher, &QFutureWatcherBase::finished, &_watcher, [this] { noteEnd(); });
}

void RecordSaver::save()
{
    _isOwed = _record.isDeleted();
    if (_job.isMemoryOnly || _job.entity.isDeleted() || _record.isDeleted())
        return;
    _session = _job.session.weak_from_this();
    // A stopped source cannot be reset, so each save gets a new one.
    _isSuperseded.request_stop();
    _isSuperseded = std::stop_source();
    _isNoted = false;
    _stored = _store(_isSuperseded.get_token());
    _watcher.setFuture(_stored);
    noteEnd(); // small ones are stored at once
}

void RecordSaver::resume()
{
    if (_isOwed)
        save();
}

bool RecordSaver::isBusy() const
{
    return _stored.isValid() && !_stored.isFinished();
}

bool RecordSaver::isUnsaved() const
{
    return !_result && !_record.isDeleted() && !_job.entity.isDeleted();
}

Response<> RecordSaver::result()
{
    // The future may have ended before the watcher's signal is delivered.
    noteEnd();
    return isUnsaved() ? _result : Response<>();
}

void RecordSaver::noteEnd()
{
    if (_isNoted || isBusy() || _session.expired())
        return;
    // Set before anything is emitted, so that a handler asking for result() does not handle the
    // same end twice.
    _isNoted = true;
    // Read before _result is replaced: the user is told only when the previous save had not failed
    // already.
    const bool isKnown = isUnsaved();
    _result = _stored.result();
    emit _job.session.events.recordSaved(&_record, bool(_result));
    if (_result)
        return _job.saveAgain();
    if (!isKnown)
        _job.notifyNotSaved(_name(), _result);
    tryLater();
}

void RecordSaver::tryLater()
{
    if (std::exchange(_isWaiting, true))
        return;
    constexpr std::chrono::seconds kPause(10);
    QTimer::singleShot(kPause, &_watcher, [this] {
        // Cleared first, so that another failure can start the timer again.
        _isWaiting = false;
        if (isUnsaved() && !isBusy() && !_job.session.isLeft())
            save();
    });
}

} // namespace vardel
