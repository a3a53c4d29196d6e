#include "storage/Assets.h"

#include "core/Logger.h"
#include "model/entities/AssetEntity.h"
#include "storage/Entities.h"
#include "storage/Request.h"

#include <QDir>
#include <QSet>

namespace vardel::assets {

namespace {

Response<> readContent(const Store &store, AssetEntity &asset)
{
    auto content = store.files.read(asset);
    if (!content)
        return {RequestResult::Invalid, "Its file is not on this device"};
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
    auto assets = entities::list<AssetEntity>(
        store, {.parentId = parentId, .types = types, .statuses = {EntityStatus::Active}});
    if (!assets)
        return assets;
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
    const Response<Entity> parent = entities::get<Entity>(store, parentId);
    if (!parent)
        return parent;
    AssetEntity made = asset;
    made.id = QUuid::createUuid();
    made.path = formatChildPath(*parent);
    made.checksum = checksumOf(made.content);
    NewAssetFiles files(store.files);
    const Response<> stored
        = files.save(made, made.content) ? entities::import(store, &*parent, made) : entities::notWritten();
    if (!stored) {
        logError(
            "Service.FileStore",
            QStringLiteral("saving asset %1 type %2: %3")
                .arg(asset.name)
                .arg(int(asset.typeId))
                .arg(stored.message));
        return stored;
    }
    files.keep();
    asset = std::move(made);
    return {};
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Asset.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    const Response<AssetEntity> asset = entities::get<AssetEntity>(store, id);
    if (!asset)
        return asset;
    if (const Response<> marked = entities::setStatus(store, id, EntityStatus::Deleted); !marked)
        return marked;
    return store.files.remove(*asset)
        ? Response<>()
        : Response<>(RequestResult::Unavailable, "Its file could not be removed");
}

Response<> removeOldFiles(const Store &store, int days)
{
    if (days == 0)
        return {};
    const auto rows = store.db.list<Entity>(
        "select id from asset where revision = @None union select id from entity where type_id in "
        "(@Original, @Thumbnail) and revision = @None",
        {{"@None", QUuid()},
         {"@Original", int(EntityType::AssetJpgOriginal)},
         {"@Thumbnail", int(EntityType::AssetJpgThumbnail)}});
    if (!rows)
        return entities::notRead();
    QSet<QString> unsent;
    for (const Entity &row : *rows)
        unsent << row.id.toString(QUuid::WithoutBraces);
    const QDateTime limit = QDateTime::currentDateTime().addDays(-days);
    for (const QFileInfo &folder :
         QDir(store.files.folder()).entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        for (const QFileInfo &file : QDir(folder.filePath()).entryInfoList(QDir::Files))
            if (file.lastModified() < limit && !unsent.contains(file.completeBaseName()))
                QFile::remove(file.filePath());
        QDir().rmdir(folder.filePath()); // when nothing is left in it
    }
    return {};
}

} // namespace vardel::assets
