#include "storage/UserState.h"

#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

std::vector<std::shared_ptr<const EdgeStyleSetEntity>> UserState::activeEdgeStyleSets() const
{
    std::vector<std::shared_ptr<const EdgeStyleSetEntity>> active;
    for (const auto &set : edgeStyleSets) {
        if (!set->isDeleted() && !set->isInactive())
            active.push_back(set);
    }
    return active;
}

std::shared_ptr<const EdgeStyleSetEntity> UserState::firstOrDefaultEdgeStyleSet() const
{
    for (const auto &set : activeEdgeStyleSets())
        if (set->isReadable())
            return set;
    return std::make_shared<const EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
}

} // namespace vardel
