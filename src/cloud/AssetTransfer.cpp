/*
 * Moves the files of photos between the local store and the cloud, and tells whether all have
 * arrived. synchronizePhotos() queues a job's unsent images and synchronizes the rows;
 * transferPhotos() takes its answer, sends the queued files, fetches the missing ones and checks
 * that nothing is left to send. The queue is the table "asset", which SyncRun works off: a row
 * leaves it only when its file has been transferred. The functions in "assets" each deal with the
 * files themselves.
 */
#include "cloud/AssetTransfer.h"

#include "cloud/Cloud.h"
#include "cloud/SyncRun.h"
#include "model/entities/AssetEntity.h"
#include "storage/Entities.h"
#include "storage/EntityColumns.h"
#include "storage/Jobs.h"
#include "storage/Request.h"

#include <QFile>

namespace vardel {

namespace assets {

namespace {

QString cloudPath(const AssetEntity &asset)
{
    return QStringLiteral("api/client2/entity/%1/asset").arg(asset.id.toString(QUuid::WithoutBraces));
}

// The cloud's status goes into the message only; callers see Unavailable whatever it was.
Response<> failed(const char *what, const CloudResponse &response)
{
    return {
        RequestResult::Unavailable,
        QStringLiteral("%1: %2, %3").arg(QLatin1String(what), statusName(response.status), response.reason)};
}

} // namespace

Response<> upload(Cloud &cloud, const Store &store, const AssetEntity &asset, std::stop_token stop)
{
    if (const auto valid = checkRequest("Asset.Upload", {notEmpty("Asset", asset.id)}); !valid)
        return valid;
    QFile file(store.files.path(asset));
    // An asset can have no path at all, which counts like a missing file.
    if (file.fileName().isEmpty() || !file.open(QFile::ReadOnly))
        return {RequestResult::Unavailable, "asset file not found"};
    const CloudResponse response
        = cloud.postStream(cloudPath(asset) + QLatin1Char('/') + asset.fileExtension, file, stop);
    // Any 2xx will do: 201 and 204 both give 2, while 304 gives 3 and is a failure.
    return response.status / 100 == 2 ? Response<>() : failed("asset upload cloud request", response);
}

Response<> download(
    Cloud &cloud, const Store &store, const AssetEntity &asset, std::stop_token stop,
    const SyncProgress &progress)
{
    if (const auto valid = checkRequest("Asset.Download", {notEmpty("Asset", asset.id)}); !valid)
        return valid;
    const CloudResponse response = cloud.get(cloudPath(asset), {}, stop);
    Response<> result;
    // An empty answer is a failure even with a good status. Saved, it would be a file that
    // syncLocal() finds and does not fetch again.
    if (!response.isOk() || response.bytes.isEmpty())
        result = failed("asset download cloud request", response);
    else if (!store.files.save(asset, response.bytes))
        result = {RequestResult::Unavailable, "the asset file could not be written"};
    // Progress hears from here only of a failure, with its message and no numbers.
    if (!result && progress)
        progress(result.message, 0, 0);
    return result;
}

Response<> syncLocal(
    Cloud &cloud, const Store &store, QUuid rootId, const QList<EntityType> &types, std::stop_token stop)
{
    if (const auto valid = checkRequest(
            "Asset.SyncLocal", {notEmpty("RootEntityId", rootId), notEmpty("AssetTypeIds", types)});
        !valid)
        return valid;
    // Deep, because the images lie below the root's children and not only directly under it.
    const auto found = entities::list<AssetEntity>(
        store, {.parentId = rootId, .types = types, .statuses = {EntityStatus::Active}, .isDeep = true});
    if (!found)
        return found;
    // Keeps the latest failure, and a later success does not clear it. If the second of three
    // files fails, the third is still fetched, but the answer is the failure of the second.
    Response<> result;
    for (const AssetEntity &asset : *found) {
        // This lets a run that was broken off go on where it ended.
        if (store.files.exists(asset))
            continue;
        if (const Response<> loaded = download(cloud, store, asset, stop); !loaded)
            result = loaded;
        if (!result && (stop.stop_requested() || !cloud.isConnected()))
            break; // else one file that the cloud does not have would keep the others back
    }
    return result;
}

IsInCloud askingCloud(Cloud &cloud, const Store &store, std::stop_token stop, QDeadlineTimer time)
{
    // Cloud and store are held by reference and have to outlive the returned function. Its false
    // means only that the file was not proved to be in the cloud: being offline, stopped, out of
    // time or without a local file all give it.
    return [&cloud, store, stop, time](const AssetEntity &asset) {
        constexpr qint64 kBeginning = 4096; // cameras begin all their pictures alike
        QFile file(store.files.path(asset));
        if (stop.stop_requested() || time.hasExpired() || !cloud.isConnected() || !file.open(QFile::ReadOnly))
            return false;
        const QByteArray beginning = file.read(kBeginning);
        const CloudResponse response = cloud.getBeginning(cloudPath(asset), kBeginning, stop);
        // A file the cloud lacks is sent at once, but the answer for it is still false, as 404 is
        // not a good response.
        if (response.status == 404)
            (void)upload(cloud, store, asset, stop); // it is asked again next time
        // left() keeps the comparison right if more than the beginning is sent. A local file of
        // 3000 bytes matches only if the answer has just these 3000, since both sides are cut at
        // 4096.
        return response.isOk() && !beginning.isEmpty() && response.bytes.left(kBeginning) == beginning;
    };
}

} // namespace assets

static SyncRequest photosOf(QUuid jobId)
{
    SyncRequest request;
    request.rootEntityId = jobId;
    request.typeIds = syncTypes::Photos;
    return request;
}

static Response<> fetchFiles(
    Cloud &cloud, const Store &store, QUuid jobId, std::stop_token stop, AssetSyncType fetched,
    const std::function<void()> &thumbnailsArrived)
{
    // True means that nothing wanted is missing. A kind that is not wanted therefore counts as
    // there, but without a connection even that is false.
    const auto fetch = [&](AssetSyncType files, EntityType type) {
        const bool isWanted = int(fetched) & int(files);
        return cloud.isConnected() && (!isWanted || assets::syncLocal(cloud, store, jobId, {type}, stop));
    };
    // Thumbnails come first, so that the caller can show them while the large originals are on
    // their way. It is told also if some have failed.
    const bool haveThumbnails = fetch(AssetSyncType::Thumbnails, EntityType::AssetJpgThumbnail);
    if (thumbnailsArrived)
        thumbnailsArrived();
    // The originals are fetched before haveThumbnails is looked at, so missing thumbnails do not
    // keep them back.
    if (fetch(AssetSyncType::Originals, EntityType::AssetJpgOriginal) && haveThumbnails)
        return {};
    Response<> failure(RequestResult::Unavailable, "Photos_NotArrived");
    nameLocalCause(failure, cloud, store);
    return failure;
}

static Response<entities::Condition> imagesOf(const Store &store, QUuid jobId)
{
    // queueImages() and checkAllSent() share this condition, so that what is queued and what is
    // checked are the same images.
    return entities::condition(
        store,
        {.parentId = jobId,
         .types = {EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail},
         .statuses = {EntityStatus::Active},
         .isDeep = true});
}

// Who has pressed "Sync" is told after the next start of those that are still here, also when the cloud has
// never answered. Whether all have gone up, checkAllSent() tells, also if this fails.
static void queueImages(const Store &store, QUuid jobId)
{
    const auto images = imagesOf(store, jobId);
    if (!images)
        return;
    // Named on both sides of the insert, so the order of columns in the two tables does not
    // matter.
    const QString columns = EntityColumns().joined();
    QVariantMap args = images->args;
    // An empty revision marks a row the cloud has not taken yet. Images that are already queued
    // are ignored by the insert and keep their place.
    args["@None"] = QUuid();
    (void)store.db.execute(
        "insert or ignore into asset (" + columns + ") select " + columns + " from entity where "
            + images->where + " and revision = @None order by rowid",
        args);
}

// Also those that were taken since: who has pressed "Sync" believes that all are there.
static Response<> checkAllSent(const Store &store, QUuid jobId)
{
    const auto images = imagesOf(store, jobId);
    if (!images)
        return images;
    QVariantMap args = images->args;
    args["@None"] = QUuid();
    // An image is unsent while the cloud lacks its row, or while its file waits in the queue for
    // upload. Queued downloads have a revision and are not counted.
    const auto unsent = store.db.value(
        "select count(*) from entity where " + images->where
            + " and (revision = @None or id in (select id from asset where revision = @None))",
        args);
    // If the count itself fails, nothing is known, and that must not pass for "all sent".
    if (!unsent || unsent->toInt() > 0)
        return {RequestResult::Unavailable, "Photos_NotSent"};
    return {};
}

static std::vector<ChangedPhoto> groupByPhoto(std::vector<HeldBackRow> rows)
{
    std::vector<ChangedPhoto> photos;
    for (HeldBackRow &row : rows) {
        const bool isPhoto = row.cloud.typeId == EntityType::Photo;
        // A photo's own row names the photo by its id, any other row by the parent in its path.
        // Both so end in the same group.
        const QUuid id = isPhoto ? row.cloud.id : parentIdOfPath(row.cloud.path);
        auto photo = std::ranges::find(photos, id, &ChangedPhoto::id);
        // Groups keep the order in which their first row came. The photo's own row may come after
        // the others or not at all; "photo" is then empty.
        if (photo == photos.end())
            photo = photos.insert(photo, {id, {}, {}});
        // Before the row is moved away below.
        if (isPhoto)
            photo->photo.emplace().assign(row.cloud);
        photo->rows.push_back(std::move(row));
    }
    return photos;
}

SynchronizedPhotos synchronizePhotos(Cloud &cloud, const Store &store, QUuid jobId, std::stop_token stop)
{
    queueImages(store, jobId);
    SyncResult rows = synchronizeRows(cloud, store, photosOf(jobId), std::move(stop));
    (void)jobs::updateSummary(store, jobId); // which tells of conflicts
    SynchronizedPhotos done(rows.result, rows.message);
    // Refused jobs turn an otherwise good answer into a failure. If the rows have failed already,
    // their own message stays.
    if (rows && !rows.refusedJobs.isEmpty())
        done = {RequestResult::Unavailable, "Photos_Refused"};
    // Only now, since the assignment above replaces the whole of "done" and would lose the photos.
    done.changed = groupByPhoto(std::move(rows.heldBack));
    // Conflicts of photos that no longer exist here are left out. If the count fails, 0 is told.
    const auto conflicts = store.db.value(
        "select count(*) from conflict where instr(path, @Job) and type_id = @Photo "
        "and id in (select id from entity)",
        {{"@Job", formatCanonical(jobId)}, {"@Photo", int(EntityType::Photo)}});
    done.conflicts = conflicts ? conflicts->toInt() : 0;
    return done;
}

Response<> transferPhotos(
    Cloud &cloud, const Store &store, QUuid jobId, const Response<> &synchronized, std::stop_token stop,
    AssetSyncType fetched, const std::function<void()> &thumbnailsArrived)
{
    // Without a login no file would pass either. Other failures of the rows do not keep the files
    // back.
    if (synchronized.result == RequestResult::Unauthorized)
        return synchronized;
    const Response<> uploaded = transferFiles(cloud, store, photosOf(jobId), stop);
    const Response<> arrived = stop.stop_requested()
        ? Response<>()
        : fetchFiles(cloud, store, jobId, stop, fetched, thumbnailsArrived);
    // After a stop, what has not arrived is no failure; it matters only whether everything has
    // gone up.
    if (stop.stop_requested())
        return checkAllSent(store, jobId);
    // The first failure is told, in this order, so a cause comes before its effect: a failed
    // upload run is named rather than the images left unsent by it. What has not arrived comes
    // last.
    for (const Response<> &each : {synchronized, uploaded, checkAllSent(store, jobId)})
        if (!each)
            return each;
    return arrived;
}

// What cannot be transferred now stays in the queue for the next run, behind all others. On a dead line each
// file would wait for its end anew.
void SyncRun::transferAssets(const EntityTypes &types, const char *condition, const AssetTransfer &transfer)
{
    _databaseError = "DB error reading the queue of assets";
    // The list is read once, before the first transfer. Rows that are moved to the end below are
    // therefore not met again in this run, and the loop ends even if every file fails.
    const auto queue = _store.db.list<AssetEntity>(
        QStringLiteral("select * from asset where instr(path, @Root) and type_id in %1 and %2 order by rowid")
            .arg(typeSet(types), QLatin1String(condition)),
        {{"@Root", formatCanonical(_request.rootEntityId)}, {"@EmptyGuid", QUuid()}});
    if (!queue)
        throw std::runtime_error(_databaseError);
    for (const AssetEntity &asset : *queue) {
        // Asked anew before each file. The rows that are left keep their order for the next run.
        if (!_cloud.isConnected() || _cloud.isRefused())
            return;
        const bool isDone(transfer(asset));
        // Before the queue is changed: a file that was cut off by the stop keeps its place and is
        // not put behind the others.
        endIfStopped();
        // A failed row gets the highest number plus one: of 3, 5 and 9, the 3 becomes 10.
        execute(
            isDone ? "delete from asset where id = @Id"
                   : "update asset set rowid = (select max(rowid) from asset) + 1 where id = @Id",
            {{"@Id", asset.id}});
    }
}

// A single file that fails does not end this, as transferAssets() only moves its row to the end.
// Whoever needs to know whether all files went up has to ask the queue, as checkAllSent() does.
Response<> SyncRun::transferFiles()
{
    const bool hasFiles = std::ranges::any_of(syncTypes::Assets, [this](auto type) { return hasType(type); });
    const EntityTypes wanted = _request.downloadAssetTypeIds.value_or(EntityTypes());
    // Before the lock, so that a run without files does not wait for another one's.
    if (!hasFiles && wanted.empty())
        return {};
    return attempt([&] {
        constexpr std::chrono::milliseconds kPatience{20};
        std::unique_lock oneAtATime(_cloud.fileTransfer, std::defer_lock);
        // Waiting in steps of 20 ms lets a stop be noticed while the other run holds the lock.
        while (!oneAtATime.try_lock_for(kPatience)) // the other run may take many minutes
            endIfStopped();
        // The cloud takes no file before its row.
        transferAssets(
            _request.typeIds,
            "revision = @EmptyGuid and local_revision <> @EmptyGuid and not exists (select 1 from entity "
            "where entity.id = asset.id and entity.revision = @EmptyGuid)",
            [this](const AssetEntity &asset) { return assets::upload(_cloud, _store, asset, _stop); });
        // The revisions tell the direction: here the cloud has the file's row and this computer
        // has no revision of its own. For uploads above it is the reverse.
        transferAssets(
            wanted, "revision <> @EmptyGuid and local_revision = @EmptyGuid",
            [this](const AssetEntity &asset) {
                return assets::download(_cloud, _store, asset, _stop, _progress);
            });
    });
}

} // namespace vardel
