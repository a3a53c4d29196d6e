/*
 * Brings together the rows of assets and their files on disk. Reading takes the row first and then
 * its file; creating writes the file before the row, and removing marks the row before the file
 * goes, so that an active row is not left without its file when a step fails. Cleaning up and
 * counting start from the files instead and find the row by the file's base name, which is the
 * asset's id. There, a null revision means that the cloud doesn't have the asset yet.
 */
#include "storage/Assets.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/entities/AssetEntity.h"
#include "storage/Entities.h"
#include "storage/Jobs.h"
#include "storage/Request.h"

#include <QDir>
#include <QSet>

namespace vardel::assets {

namespace {

Response<> readContent(const Store &store, AssetEntity &asset)
{
    auto content = store.files.read(asset);
    if (!content)
        return {RequestResult::Invalid, "Its file isn't on this computer."};
    asset.content = std::move(*content);
    return {};
}

} // namespace

Response<AssetEntity> get(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Asset.Get", {notEmpty("Id", id)}); !valid)
        return valid;
    Response<AssetEntity> asset = entities::get<AssetEntity>(store, id);
    if (!asset)
        return asset;
    if (const Response<> read = readContent(store, *asset); !read)
        return read;
    return asset;
}

Response<std::vector<AssetEntity>> query(const Store &store, QUuid parentId, const QList<EntityType> &types)
{
    if (const auto valid = checkRequest("Asset.Query", {notEmpty("ParentId", parentId)}); !valid)
        return valid;
    // No types means no assets, not assets of every type.
    if (types.isEmpty())
        return std::vector<AssetEntity>();
    auto assets = entities::list<AssetEntity>(
        store, {.parentId = parentId, .types = types, .statuses = {EntityStatus::Active}});
    if (!assets)
        return assets;
    // One file that can't be read fails the whole query; no partial list is returned.
    for (AssetEntity &asset : *assets)
        if (const Response<> read = readContent(store, asset); !read)
            return read;
    return assets;
}

Response<> create(const Store &store, QUuid parentId, AssetEntity &asset)
{
    if (const auto valid = checkRequest(
            "Asset.Create", {notEmpty("ParentId", parentId), notEmpty("ContentStream", asset.content)});
        !valid)
        return valid;
    // Logs why the asset wasn't saved and passes the reason on, so each refusal below is one
    // return.
    const auto refused = [&asset](const Response<> &reason) {
        logError(
            "Service.FileStore",
            QStringLiteral("saving asset %1 type %2: %3")
                .arg(asset.name, QString::number(int(asset.typeId)), reason.message));
        return reason;
    };
    const Response<Entity> parent = entities::get<Entity>(store, parentId);
    if (!parent)
        return refused(parent);
    // Work is done on a copy: the caller's asset keeps its old id and path unless everything
    // succeeds.
    AssetEntity made = asset;
    // The id and the path must be set before the file is saved, because its place is derived from
    // them.
    made.id = QUuid::createUuid();
    made.path = formatChildPath(*parent);
    made.checksum = checksumOf(made.content);
    NewAssetFiles files(store.files);
    // The row is imported only once the file is written. If the import fails, leaving the function
    // removes the file again.
    const Response<> stored
        = files.save(made, made.content) ? entities::import(store, &*parent, made) : entities::notWritten();
    if (!stored)
        return refused(stored);
    // From here on the row refers to the file, so it must outlast this function.
    files.keep();
    asset = std::move(made);
    return {};
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Asset.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    // The row is needed for the path of the file, so it is read before it is marked.
    const Response<AssetEntity> asset = entities::get<AssetEntity>(store, id);
    if (!asset)
        return asset;
    if (const Response<> marked = entities::setStatus(store, id, EntityStatus::Deleted); !marked)
        return marked;
    // The row stays marked even if the file can't be removed. The file then has no active row, so
    // isNeeded won't hold it back in a later clean-up.
    return store.files.remove(*asset)
        ? Response<>()
        : Response<>(RequestResult::Unavailable, "Its file couldn't be removed");
}

namespace {

using Ids = std::optional<QSet<QString>>; // as the files are named

Ids idsOf(const std::optional<std::vector<Entity>> &rows)
{
    // A failed query must stay distinct from an empty result: taken for "nothing unsent", it would
    // clear files for removal that exist only here.
    if (!rows)
        return {};
    QSet<QString> ids;
    for (const Entity &row : *rows)
        ids << row.id.toString(QUuid::WithoutBraces);
    return ids;
}

// What the cloud does not have yet.
Ids unsentFiles(const Store &store)
{
    // Two sources count as unsent: rows of the asset table, and originals and thumbnails in the
    // entity table, each without a revision. The union drops ids that are in both.
    return idsOf(store.db.list<Entity>(
        "select id from asset where revision = @None union select id from entity where type_id in "
        "(@Original, @Thumbnail) and revision = @None",
        {{"@None", QUuid()},
         {"@Original", int(EntityType::AssetJpgOriginal)},
         {"@Thumbnail", int(EntityType::AssetJpgThumbnail)}}));
}

QFileInfoList companyFolders(const Store &store)
{
    return QDir(store.files.folder()).entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot);
}

// A file without a row belongs to nothing that could be shown.
bool isNeeded(const Store &store, const QFileInfo &file, const IsInCloud &isInCloud)
{
    const auto rows = store.db.list<AssetEntity>(
        "select * from entity where id = @Id and status = @Active",
        {{"@Id", file.completeBaseName()}, {"@Active", int(EntityStatus::Active)}});
    // If the query fails, the file counts as needed and is kept. Without an active row it isn't
    // needed, and the cloud is not asked.
    return !rows || (!rows->empty() && !isInCloud(rows->front()));
}

Response<> removeFilesBefore(const Store &store, const QDateTime &limit, const IsInCloud &isInCloud)
{
    // Read once before the loop. If it can't be read, nothing is removed.
    const Ids unsent = unsentFiles(store);
    if (!unsent)
        return entities::notRead();
    bool isDone = true;
    int kept = 0;
    // New files and those known to be unsent are skipped without being counted. The cloud is asked
    // only about the rest, and kept counts those it doesn't confirm. A removal that fails is
    // remembered but doesn't stop the others.
    for (const QFileInfo &folder : companyFolders(store)) {
        for (const QFileInfo &file : QDir(folder.filePath()).entryInfoList(QDir::Files))
            if (file.lastModified() >= limit || unsent->contains(file.completeBaseName()))
                continue;
            else if (isNeeded(store, file, isInCloud))
                ++kept;
            else
                isDone &= QFile::remove(file.filePath());
        // rmdir fails on a folder that still has files, so those that were kept are not at risk.
        QDir().rmdir(folder.filePath()); // when nothing is left in it
    }
    // Takes precedence over removals that failed, which are not reported in this case.
    if (kept > 0)
        return {
            RequestResult::Unavailable,
            QStringLiteral("Some may not be in the cloud yet, so they were kept: %1").arg(kept)};
    return isDone ? Response<>() : Response<>(RequestResult::Unavailable, "Some files couldn't be removed");
}

} // namespace

Response<> removeOldFiles(const Store &store, int days, const IsInCloud &isInCloud)
{
    // Zero turns the clean-up off rather than removing everything. With 30, files changed within
    // the last 30 days stay.
    return days == 0 ? Response<>()
                     : removeFilesBefore(store, QDateTime::currentDateTime().addDays(-days), isInCloud);
}

Response<> removeLocalPhotos(const Store &store, const IsInCloud &isInCloud)
{
    // With the present moment as the limit, age protects no file but those written while this
    // runs.
    return removeFilesBefore(store, QDateTime::currentDateTime(), isInCloud);
}

Response<LocalPhotos> countLocalPhotos(const Store &store)
{
    const Ids unsent = unsentFiles(store);
    const Ids photos = idsOf(store.db.list<Entity>(
        "select id from entity where type_id = @Original",
        {{"@Original", int(EntityType::AssetJpgOriginal)}}));
    if (!unsent || !photos)
        return entities::notRead();
    LocalPhotos local;
    for (const QFileInfo &folder : companyFolders(store)) {
        for (const QFileInfo &file : QDir(folder.filePath()).entryInfoList(QDir::Files)) {
            // Only originals count as photos, but the bytes are those of all files. An unsent
            // original of 3 MB with a thumbnail of 1 MB gives one photo, one unsent and 4 MB.
            const bool isPhoto = photos->contains(file.completeBaseName());
            local.count += isPhoto;
            local.unsent += isPhoto && unsent->contains(file.completeBaseName());
            local.bytes += file.size();
        }
    }
    return local;
}

Response<std::vector<JobSummary>> queryUnsentJobs(const Store &store)
{
    // Without a company the id is null, and the check below refuses the request.
    const QUuid companyId = store.user->company ? store.user->company->id : QUuid();
    if (const auto valid = checkRequest("Asset.QueryUnsentJobs", {notEmpty("CompanyId", companyId)}); !valid)
        return valid;
    QVariantMap args{
        {"@None", QUuid()}, {"@Active", int(EntityStatus::Active)}, {"@Company", formatCanonical(companyId)}};
    // Images that wait to be sent; the company is found by its id within the path.
    const auto queue = store.db.list<AssetEntity>(
        "select asset.* from asset join entity using (id) where asset.revision = @None "
        "and entity.status = @Active and instr(asset.path, @Company)",
        args);
    args["@Photo"] = int(EntityType::Photo);
    args["@LastWeek"] = ticksOf(QDateTime::currentDateTime().addDays(-7));
    // Photos with a local change. One that has a revision counts at any age, one without only if
    // it was updated in the last seven days: after eight days it no longer makes its job appear
    // here.
    const auto changed = store.db.list<Entity>(
        "select path from entity where type_id = @Photo and status = @Active and local_revision <> @None "
        "and (revision <> @None or updated_at > @LastWeek) and instr(path, @Company)",
        args);
    if (!queue || !changed)
        return entities::notRead();
    // A set, so that a job with ten such photos is listed once. The order of the result is not
    // defined.
    QSet<QUuid> ids;
    for (const Entity &photo : *changed)
        ids << parentIdOfPath(photo.path);
    // An image lies one level deeper than a photo. From "x.job.photo" the last part is cut, and
    // the parent of "x.job" is the job, as it is for the photo itself. Images whose file is gone
    // from this computer are left out.
    for (const AssetEntity &image : *queue)
        if (store.files.exists(image))
            ids << parentIdOfPath(image.path.section(u'.', 0, -2));
    std::vector<JobSummary> found;
    // Ids for which there is no summary are dropped without failing the query.
    for (const QUuid id : ids)
        if (auto job = jobs::summary(store, id))
            found.push_back(std::move(*job));
    return found;
}

} // namespace vardel::assets
