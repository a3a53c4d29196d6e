#pragma once

#include "model/entities/EntityType.h"
#include "storage/Response.h"

#include <QList>
#include <QUuid>
#include <vector>

namespace vardel {

class JobEntity;
class LayoutEntity;
struct Store;

namespace layouts {

Response<LayoutEntity> get(const Store &store, QUuid id);
Response<> create(const Store &store, const JobEntity &job, LayoutEntity &layout); // keeps an id that it has
Response<> update(const Store &store, LayoutEntity &layout);
Response<> remove(const Store &store, QUuid id); // marks it as deleted
Response<std::vector<LayoutEntity>> query( // the newest first
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses = {EntityStatus::Active});
Response<int> queryCount(
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses = {EntityStatus::Active});

} // namespace layouts
} // namespace vardel
