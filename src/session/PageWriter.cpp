#include "session/PageWriter.h"

#include "model/entities/DrawingEntity.h"
#include "storage/Database.h"
#include "storage/Drawings.h"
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

QFuture<Response<>> storePage(const Store &store, DrawingEntity page, std::stop_token isSuperseded)
{
    return QtConcurrent::run(&writer(), [store, page = std::move(page), isSuperseded]() mutable {
        return isSuperseded.stop_requested() ? Response<>() : drawings::update(store, page);
    });
}

void flushSoon(const Store &store)
{
    writer().start([store] { (void)store.db.flush(); }); // a failure is logged there
}

void waitForStoredPages()
{
    writer().waitForDone();
}

} // namespace vardel
