#pragma once

#include "model/entities/Entity.h"
#include "storage/Response.h"

#include <QList>
#include <vector>

namespace vardel {

struct Store;

namespace layouts {

// The newest first, as plain rows.
Response<std::vector<Entity>> query(
    const Store &store, QUuid jobId, const QList<EntityStatus> &statuses = {EntityStatus::Active});

} // namespace layouts
} // namespace vardel
