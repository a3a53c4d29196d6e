#pragma once

#include "model/entities/Entity.h"
#include "storage/Response.h"

#include <QList>
#include <QUuid>
#include <vector>

namespace vardel {

class Database;
class PhotoEntity;
struct Store;

// A photo or one of its images as the cloud has it, which a synchronisation could not store: its job was
// open.
struct HeldBackRow {
    Entity cloud;
    QUuid localRevision; // of the stored row that it may replace
};

namespace photos {

Response<PhotoEntity> get(const Store &store, QUuid id);
// With its two images, both JPEG. When this fails, nothing of the photo is left.
Response<> create(
    const Store &store, QUuid parentId, PhotoEntity &photo, const QByteArray &original,
    const QByteArray &thumbnail);
Response<> update(const Store &store, PhotoEntity &photo);
Response<> remove(const Store &store, QUuid id); // marks it and its images as deleted
// Stores them, by whoever has or had the job open. None, when one of the stored rows has changed since.
Response<> takeOver(const Store &store, const std::vector<HeldBackRow> &rows);
// A photo's images are deleted with it. When it is still there, since somebody else worked on it, it gets
// them back: one photo, or all below a row.
bool bringBackImages(Database &db, QUuid id);
// With their images; answers the ids of the copies, in this order.
Response<QList<QUuid>> copy(
    const Store &store, QUuid sourceJobId, QUuid targetJobId, const QList<QUuid> &ids,
    bool removeFromSource = false);
Response<std::vector<PhotoEntity>> query(
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses = {EntityStatus::Active});
Response<int> queryCount(
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses = {EntityStatus::Active});

} // namespace photos
} // namespace vardel
