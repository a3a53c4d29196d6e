#pragma once

#include "storage/Response.h"

#include <QUuid>
#include <vector>

namespace vardel {

class EdgeStyleSetEntity;
class Entity;
struct Store;

namespace edgeStyleSets {

Response<EdgeStyleSetEntity> get(const Store &store, QUuid id);
Response<> create(const Store &store, const Entity &parent, EdgeStyleSetEntity &set);
Response<> update(const Store &store, EdgeStyleSetEntity &set);
Response<> remove(const Store &store, QUuid id); // marks it as deleted
Response<int> queryCount(const Store &store, QUuid containerId); // directly in it, without deleted ones
Response<std::vector<EdgeStyleSetEntity>> query(
    const Store &store); // of the active company, whatever their status
Response<std::vector<EdgeStyleSetEntity>> queryShared(const Store &store, QUuid containerId);

} // namespace edgeStyleSets
} // namespace vardel
