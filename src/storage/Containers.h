#pragma once

#include "model/entities/Entity.h"
#include "storage/Response.h"

#include <vector>

namespace vardel {

struct Store;

// Plain rows that hold others: of work, settings, configuration.
namespace containers {

Response<Entity> create(
    const Store &store, EntityType type, QUuid parentId, const QString &name,
    const QString &description = {});
Response<> update(const Store &store, Entity &container);
Response<> remove(const Store &store, QUuid id); // marks it and all that it holds as deleted
Response<std::vector<Entity>> query( // the newest first
    const Store &store, QUuid containerId, EntityType type);
Response<int> queryCount(const Store &store, QUuid containerId, EntityType type);

} // namespace containers

namespace relations {

// What other companies share with the active one.
Response<std::vector<Entity>> queryEntities(const Store &store, EntityType type);

} // namespace relations
} // namespace vardel
