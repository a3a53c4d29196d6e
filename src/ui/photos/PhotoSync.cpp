/*
 * Exchanges photos with the cloud in one coroutine per job, which outlives the page it was started
 * from. It waits for pending saves, exchanges the rows on a worker, takes the changed ones over
 * one by one and then moves the files on a pool with a single thread, where jobs queue up. A job's
 * id stays in _jobs for the whole run, which keeps begin() from starting it twice.
 */
#include "ui/photos/PhotoSync.h"

#include "cloud/Cloud.h"
#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/UserState.h"
#include "ui/JobName.h"
#include "ui/Shell.h"

#include <QCoroTimer>
#include <QPointer>
#include <QScopeGuard>

namespace vardel {

PhotoSync::PhotoSync(Shell &shell)
    : _shell(shell)
{
    _files.setMaxThreadCount(1);
    connect(&shell, &Shell::userChanged, this, [this] {
        if (_shell.services.store.user->user.id.isNull())
            stop(); // before somebody else signs in: nothing goes up under another name
    });
}

PhotoSync::~PhotoSync()
{
    // The pool's destructor waits for its running task, so that one is asked to end first.
    stop();
}

void PhotoSync::stop()
{
    // The old source stops the runs so far; a fresh one takes its place, so that later runs don't
    // start out stopped.
    std::exchange(_stop, {}).request_stop();
}

void PhotoSync::begin(const std::shared_ptr<SessionContext> &session)
{
    const JobEntity &job = session->job->entity;
    if (isRunning(job.id))
        return;
    _jobs << job.id;
    emit changed(job.id);
    start(
        "synchronize photos",
        [self = QPointer(this), open = std::weak_ptr(session), id = job.id, name = nameOf(job),
         store = session->store, stop = _stop.get_token()]() -> QCoro::Task<> {
            // Runs at every exit of the coroutine, so that the job doesn't stay listed as running.
            const auto end = qScopeGuard([=] {
                if (self && self->_jobs.removeOne(id))
                    emit self->changed(id);
            });
            Cloud &cloud = self->_shell.services.cloud;
            const Response<> saved
                = co_await SessionContext::whenSaved(open); // else the latest changes would not go up
            if (!self)
                co_return;
            SynchronizedPhotos photos
                = co_await onWorker(&synchronizePhotos, std::ref(cloud), store, id, stop);
            for (ChangedPhoto &changed : photos.changed) {
                // Even a pause of zero returns to the event loop, so the window can respond
                // between photos.
                co_await QCoro::sleepFor(std::chrono::milliseconds(0)); // each may hold thousands of strokes
                if (!self)
                    co_return;
                self->takeOver(store, id, changed);
            }
            if (!self)
                co_return;
            emit self->rowsArrived(id, photos.conflicts);
            const Response<> rows = photos;
            discard(std::move(photos));

            const auto fetched = self->_shell.services.settings.photo.get<AssetSyncType>("AssetSyncType");
            const auto tell = [sync = self.data(), id] { emit sync->thumbnailsArrived(id); };
            const QFuture<Response<>> files = QtConcurrent::run(&self->_files, [=, &cloud] {
                return transferPhotos(cloud, store, id, rows, stop, fetched, tell);
            });
            co_await files;
            if (!self)
                co_return;
            // If saving had failed, its message is shown in place of the transfer's; a lost
            // connection gets a text of its own.
            if (const Response<> done = files.result(); !done)
                emit self->_shell.warned(
                    textOf("Photos_NotSynced").arg(name),
                    !saved                    ? saved.message
                        : cloud.isConnected() ? self->_shell.whyNotSynced(done)
                                              : textOf("Photos_NoCloud"));
        });
}

// The user may have left the job meanwhile, or have opened it anew.
void PhotoSync::takeOver(const Store &store, QUuid job, ChangedPhoto &changed)
{
    // An open job has its photos in memory, so they take the change; otherwise the rows go
    // straight to the store.
    if (const auto &session = _shell.session; session && session->job->entity.id == job)
        session->job->photos.takeOver(changed);
    else
        (void)storeAtOnce(store, [&] { return photos::takeOver(store, changed.rows); });
}

} // namespace vardel
