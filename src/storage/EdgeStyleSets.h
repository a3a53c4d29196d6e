#pragma once

#include "storage/Response.h"

#include <QUuid>
#include <vector>

namespace vardel {

class EdgeStyleSetEntity;
struct Store;

namespace edgeStyleSets {

Response<EdgeStyleSetEntity> get(const Store &store, QUuid id);
Response<std::vector<EdgeStyleSetEntity>> query(
    const Store &store); // of the active company, whatever their status
Response<std::vector<EdgeStyleSetEntity>> queryShared(const Store &store, QUuid containerId);

} // namespace edgeStyleSets
} // namespace vardel
