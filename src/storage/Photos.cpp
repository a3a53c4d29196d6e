/*
 * Stores photos, each as a row with two child rows for its JPEG images, whose bytes go to files.
 * The plain calls check their arguments and pass on to entities, while create, takeOver and
 * bringBackImages have steps of their own. Those rely on paths: a child's path is the path of its
 * parent followed by the parent's id, so images are found below their photo and photos below their
 * job. takeOver runs bringBackImages inside its own transaction, so both are committed together.
 */
#include "storage/Photos.h"

#include "core/Logger.h"
#include "model/entities/AssetEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Copies.h"
#include "storage/Entities.h"
#include "storage/EntityColumns.h"
#include "storage/Request.h"

namespace vardel::photos {

Response<PhotoEntity> get(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Photo.Get", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::get<PhotoEntity>(store, id);
}

namespace {

// The path is built from the photo's own path and id, so both must be set before this is called.
AssetEntity imageOf(const PhotoEntity &photo, EntityType type, const QByteArray &jpeg)
{
    AssetEntity image(type);
    image.id = QUuid::createUuid();
    image.path = formatChildPath(photo);
    image.fileExtension = QStringLiteral("jpg");
    image.checksum = checksumOf(jpeg);
    return image;
}

} // namespace

Response<> create(
    const Store &store, QUuid parentId, PhotoEntity &photo, const QByteArray &original,
    const QByteArray &thumbnail)
{
    if (const auto valid = checkRequest(
            "Photo.Create",
            {notEmpty("ParentId", parentId), notEmpty("Name", photo.name),
             notEmpty("OriginalStream", original), notEmpty("ThumbnailStream", thumbnail)});
        !valid)
        return valid;
    // Read as a plain Entity, so the parent's type is not checked here. On failure its result and
    // message are handed on without a value.
    const Response<Entity> parent = entities::get<Entity>(store, parentId);
    if (!parent) {
        logError("InternalError", "photo: parent " + parentId.toString(QUuid::WithoutBraces) + " not found");
        return parent;
    }
    // Works on a copy: the caller's photo gets its new id and path only after everything is
    // stored, and stays as it was on failure.
    PhotoEntity made = photo;
    made.id = QUuid::createUuid();
    made.path = formatChildPath(*parent);
    AssetEntity image = imageOf(made, EntityType::AssetJpgOriginal, original);
    AssetEntity small = imageOf(made, EntityType::AssetJpgThumbnail, thumbnail);

    // The files are written before the rows, so that no committed row names an image that was not
    // saved. keep() must come after the commit: each earlier return leaves the files unkept.
    NewAssetFiles files(store.files);
    if (!files.save(image, original) || !files.save(small, thumbnail))
        return entities::notWritten();
    Database::Transaction transaction(store.db);
    // The photo goes in first, since it is the parent that both images are imported under.
    if (const Response<> stored = entities::import(store, &*parent, made); !stored)
        return stored;
    for (AssetEntity *asset : {&image, &small})
        if (const Response<> stored = entities::import(store, &made, *asset); !stored)
            return stored;
    if (!transaction.commit())
        return entities::notWritten();
    files.keep();
    photo = std::move(made);
    return {};
}

Response<> update(const Store &store, PhotoEntity &photo)
{
    if (const auto valid = checkRequest("Photo.Update", {ofType("Photo", photo, EntityType::Photo)}); !valid)
        return valid;
    return entities::update(store, photo);
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Photo.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    Response<> removed = entities::setPathStatus(store, id, EntityStatus::Deleted);
    if (!removed) {
        // Adds the id to the message, so that the caller gets the same text as the log.
        removed.message = QStringLiteral("photo entity %1 to be deleted: %2")
                              .arg(id.toString(QUuid::WithoutBraces), removed.message);
        logError("InternalError", removed.message);
    }
    return removed;
}

Response<> takeOver(const Store &store, const std::vector<HeldBackRow> &rows)
{
    static const EntityColumns columns;
    // The revision in the condition is the guard: a row that was changed here since it was held
    // back no longer matches, and is not overwritten.
    static const QString sql = "update entity set " + columns.joined("%1 = @%1")
        + " where id = @id and local_revision = @LocalRevision";
    Database::Transaction transaction(store.db);
    for (const auto &[cloud, localRevision] : rows) {
        QVariantMap args = columns.args(cloud);
        args["@LocalRevision"] = localRevision;
        const auto stored = store.db.execute(sql, args);
        if (!stored || !store.db.execute("delete from conflict where id = @Id", {{"@Id", cloud.id}}))
            return entities::notWritten();
        // No row matched: the id is gone or its revision is another. Returning before the commit
        // gives up the rows already updated in this loop too, along with their deleted conflicts.
        if (!*stored)
            return entities::notFound();
    }
    // The first row decides where images are brought back: for a photo directly below a job that
    // is the whole job, for an image only its photo. An empty list has nothing to bring back and
    // succeeds.
    const bool isWhole = rows.empty() || bringBackImages(store.db, parentIdOfPath(rows.front().cloud.path));
    return isWhole && transaction.commit() ? Response<>() : entities::notWritten();
}

bool bringBackImages(Database &db, QUuid id)
{
    // By path: the UI thread waits for it, and a company has many thousand images.
    const std::optional<int> images = db.execute(
        R"(with root(path) as (select coalesce(max(path) || '.', '') || @Root from entity
               where id = @Id and type_id in (@Job, @Photo))
           update entity set status = @Active, local_revision = @NewGuid where id in (
               select image.id from entity image join entity photo on photo.id = parent_id(image.path)
               where image.path >= (select path from root) and image.path < (select path || '/' from root)
                   and +image.type_id in (@Original, @Thumbnail) and photo.status = @Active
                   and not exists (select 1 from entity other where other.path = image.path
                       and +other.type_id in (@Original, @Thumbnail) and other.status = @Active)))",
        {{"@Active", int(EntityStatus::Active)},
         {"@NewGuid", QUuid::createUuid()},
         {"@Id", id},
         {"@Root", formatCanonical(id)},
         {"@Job", int(EntityType::Job)},
         {"@Photo", int(EntityType::Photo)},
         {"@Original", int(EntityType::AssetJpgOriginal)},
         {"@Thumbnail", int(EntityType::AssetJpgThumbnail)}});
    // Changing no row is a success as well; only a failed statement gives false.
    return images.has_value();
}

Response<QList<QUuid>> copy(
    const Store &store, QUuid sourceJobId, QUuid targetJobId, const QList<QUuid> &ids, bool removeFromSource)
{
    if (const auto valid = checkRequest(
            "Photo.Copy",
            {notEmpty("SourceJobId", sourceJobId), notEmpty("TargetJobId", targetJobId),
             notEmpty("PhotoIds", ids)});
        !valid)
        return valid;
    // The same copying serves other types of entity, so the type is passed along.
    return entities::copyToJob(store, EntityType::Photo, sourceJobId, targetJobId, ids, removeFromSource);
}

Response<std::vector<PhotoEntity>> query(const Store &store, QUuid jobId, const QList<EntityStatus> &statuses)
{
    if (const auto valid = checkRequest("Photo.Query", {notEmpty("JobId", jobId)}); !valid)
        return valid;
    return entities::list<PhotoEntity>(
        store, {.parentId = jobId, .types = {EntityType::Photo}, .statuses = statuses});
}

Response<int> queryCount(const Store &store, QUuid jobId, const QList<EntityStatus> &statuses)
{
    if (const auto valid = checkRequest("Photo.QueryCount", {notEmpty("JobId", jobId)}); !valid)
        return valid;
    return entities::count(store, {.parentId = jobId, .types = {EntityType::Photo}, .statuses = statuses});
}

} // namespace vardel::photos
