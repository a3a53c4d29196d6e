#pragma once

#include "model/entities/Entity.h"
#include "storage/Response.h"

#include <QList>
#include <functional>
#include <vector>

namespace vardel {

struct Store;

namespace entities {

// Copies rows with all that belongs to them, below `parent`. Where one of them is the parent of another or
// names it in its attributes, their copies do so, too. The images of photos come along; they must be here.
// Answers the copies of `rows`, in this order. With `removeSources` the rows are moved: marked as deleted.
// `change` sees each copy before anything is stored, while the database is free for others, and may refuse.
using CopyChange = std::function<Response<>(Entity &)>;
Response<std::vector<Entity>> copy(
    const Store &store, const Entity &parent, std::vector<Entity> rows, bool removeSources = false,
    const CopyChange &change = {});

// The same for children of one job that have this type, to another job.
Response<QList<QUuid>> copyToJob(
    const Store &store, EntityType type, QUuid sourceJobId, QUuid targetJobId, const QList<QUuid> &ids,
    bool removeFromSource, const CopyChange &change = {});

bool hasItsImages(const Store &store, const Entity &photo); // on this device

} // namespace entities
} // namespace vardel
