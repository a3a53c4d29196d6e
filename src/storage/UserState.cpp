/*
 * Picks edge style sets from a user's loaded list, leaving the list itself as it is.
 */
#include "storage/UserState.h"

#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

std::vector<std::shared_ptr<const EdgeStyleSetEntity>> UserState::activeEdgeStyleSets() const
{
    std::vector<std::shared_ptr<const EdgeStyleSetEntity>> active;
    for (const auto &set : edgeStyleSets) {
        if (!set->isDeleted() && !set->isInactive() && set->isReadable())
            active.push_back(set);
    }
    return active;
}

// Tries the first active set, then the first of the list even if deleted, inactive or unreadable,
// then the built-in one, so the result is never null.
std::shared_ptr<const EdgeStyleSetEntity> UserState::firstOrDefaultEdgeStyleSet() const
{
    if (const auto active = activeEdgeStyleSets(); !active.empty())
        return active.front();
    if (!edgeStyleSets.empty())
        return edgeStyleSets.front();
    return std::make_shared<const EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
}

} // namespace vardel
