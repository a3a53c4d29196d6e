/*
 * Queues writes on a pool with a single thread, so they run in the order in which they were handed
 * over. The functions that return a future come back at once. Only storeAtOnce() writes on the
 * calling thread and leaves just the flush to the queue.
 */
#include "session/PageWriter.h"

#include "model/entities/DrawingEntity.h"
#include "model/entities/LayoutEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Database.h"
#include "storage/Drawings.h"
#include "storage/Entities.h"
#include "storage/Layouts.h"
#include "storage/Photos.h"
#include "storage/Store.h"

#include <QThreadPool>
#include <QtConcurrentRun>

namespace vardel {

static QThreadPool &writer()
{
    static QThreadPool pool;
    pool.setMaxThreadCount(1); // keeps the order
    return pool;
}

// The job owns its record and update() may change it, hence mutable. The stop is looked at once,
// when the turn comes, not during the write; a superseded save then ends like a successful one.
template <class Kind>
static QFuture<Response<>> storeNext(
    const Store &store, Kind entity, std::stop_token isSuperseded,
    Response<> (*update)(const Store &, Kind &))
{
    return QtConcurrent::run(&writer(), [=, entity = std::move(entity)]() mutable {
        return isSuperseded.stop_requested() ? Response<>() : update(store, entity);
    });
}

QFuture<Response<>> storePage(
    const Store &store, std::shared_ptr<const DrawingEntity> page, std::stop_token isSuperseded)
{
    // Only the pointer is captured. The page is copied on the writer, and not at all when it was
    // superseded.
    return QtConcurrent::run(&writer(), [=] {
        if (isSuperseded.stop_requested())
            return Response<>();
        DrawingEntity stored = *page; // which notes who has changed it, and when
        return drawings::update(store, stored);
    });
}

QFuture<Response<>> storeLayout(const Store &store, LayoutEntity layout, std::stop_token isSuperseded)
{
    return storeNext(store, std::move(layout), isSuperseded, &layouts::update);
}

QFuture<Response<>> storePhoto(const Store &store, PhotoEntity photo, std::stop_token isSuperseded)
{
    return storeNext(store, std::move(photo), isSuperseded, &photos::update);
}

QFuture<Response<>> storeInTurn(std::function<Response<>()> change)
{
    return QtConcurrent::run(&writer(), std::move(change));
}

Response<> storeAtOnce(const Store &store, const std::function<Response<>()> &change)
{
    Database::Transaction transaction(store.db, Database::Flush::Later);
    const Response<> stored = change();
    if (!stored)
        return stored;
    if (!transaction.commit())
        return entities::notWritten();
    writer().start([store] { (void)store.db.flush(); }); // a failure is logged there
    return {};
}

// Must not be called from a job on this pool, which would wait for its own end.
void waitForStoredPages()
{
    writer().waitForDone();
}

} // namespace vardel
