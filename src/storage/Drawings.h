#pragma once

#include "model/entities/EntityType.h"
#include "storage/Copies.h"
#include "storage/Response.h"

#include <QList>
#include <QUuid>
#include <vector>

namespace vardel {

class DrawingEntity;
class JobEntity;
struct Store;

namespace drawings {

Response<DrawingEntity> get(const Store &store, QUuid id);
Response<> create(const Store &store, const JobEntity &job, DrawingEntity &drawing);
Response<> update(const Store &store, DrawingEntity &drawing);
Response<> remove(const Store &store, QUuid id); // marks it as deleted
// Answers the ids of the copies, in this order.
Response<QList<QUuid>> copy(
    const Store &store, QUuid sourceJobId, QUuid targetJobId, const QList<QUuid> &ids,
    bool removeFromSource = false, const entities::CopyChange &change = {});
Response<std::vector<DrawingEntity>> query(
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses = {EntityStatus::Active});
// The pages that a job shows, in its order and numbered, without what is on them.
Response<std::vector<DrawingEntity>> queryNames(const Store &store, const JobEntity &job);
Response<int> queryCount(
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses = {EntityStatus::Active});

} // namespace drawings
} // namespace vardel
