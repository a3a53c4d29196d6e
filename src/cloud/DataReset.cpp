/*
 * Finds out whether the local data has to give way, sends what still waits, and moves database and
 * files aside. countUnsent() and sendAll() answer with the same count, and nothing here stops
 * setAside() from running while it is above 0: the caller has to look at it first.
 */
#include "cloud/DataReset.h"

#include "cloud/Cloud.h"
#include "cloud/EventUpload.h"
#include "cloud/Synchronize.h"
#include "storage/Database.h"
#include "storage/Events.h"
#include "storage/HeldJob.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <nlohmann/json.hpp>

namespace vardel::dataReset {

// With 2 changed entities and 1 asset that was never uploaded the query gives 3, and an open job
// adds to it. A failed query counts as 1, so that it never looks as if nothing were left.
static int countWaiting(const Store &store)
{
    const auto count = store.db.value(
        "select (select count(*) from entity where local_revision <> @None) + "
        "(select count(*) from asset where revision = @None and local_revision <> @None)",
        {{"@None", QUuid()}});
    return count ? count->toInt() + HeldJob::isAny(store.db) : 1;
}

Response<std::optional<int>> countUnsent(Cloud &cloud, const Store &store)
{
    const Response<bool> isRequired = isDatabaseResetRequired(cloud, store);
    if (!isRequired)
        return isRequired;
    return *isRequired ? std::optional(countWaiting(store)) : std::nullopt;
}

int sendAll(Cloud &cloud, const Store &store, std::stop_token stop)
{
    SyncRequest request;
    for (const EntityTypes *types : {&syncTypes::Work, &syncTypes::Dropins, &syncTypes::Photos})
        request.typeIds.insert(request.typeIds.end(), types->begin(), types->end());
    request.days = 1; // what others changed comes with the new data
    for (const UserCompany &company : store.user->user.companies) {
        request.rootEntityId = company.id;
        synchronize(cloud, store, request, stop);
        // Without a connection the other companies would fail as well; their rows stay counted.
        if (!cloud.isConnected())
            break;
    }
    return store.db.isDamaged() ? 0 : countWaiting(store); // see setAside()
}

QString setAside(Cloud &cloud, const Store &store)
{
    events::log(store, EventType::ClientDatabaseReset, Json::object());
    uploadEvents(cloud, store);
    // Taken only now, since uploadEvents() locks the first of these mutexes itself and would wait
    // forever. Together they keep rows and files still during the move.
    const std::scoped_lock noSynchronization(cloud.synchronization, cloud.fileTransfer);
    // Asked before the move, as it also decides about the files: they stay where they are when the
    // database was damaged or could not be moved.
    const bool isDamaged = store.db.isDamaged();
    const QString path = store.db.setAside(isDamaged);
    if (!path.isEmpty() && !isDamaged)
        store.files.setAside();
    return path;
}

} // namespace vardel::dataReset
