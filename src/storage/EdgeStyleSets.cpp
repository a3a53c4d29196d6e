#include "storage/EdgeStyleSets.h"

#include "model/entities/EdgeStyleSetEntity.h"
#include "storage/Entities.h"
#include "storage/Request.h"

namespace vardel::edgeStyleSets {

Response<EdgeStyleSetEntity> get(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("EdgeStyleSet.Get"); !valid)
        return valid;
    return entities::get<EdgeStyleSetEntity>(store, id);
}

Response<std::vector<EdgeStyleSetEntity>> query(const Store &store)
{
    return queryShared(store, store.user->company ? store.user->company->id : QUuid());
}

Response<std::vector<EdgeStyleSetEntity>> queryShared(const Store &store, QUuid containerId)
{
    if (const auto valid = checkRequest("EdgeStyleSet.Query"); !valid)
        return valid;
    return entities::list<EdgeStyleSetEntity>(
        store, {.parentId = containerId, .types = {EntityType::EdgeStyleSet}, .isDeep = true});
}

} // namespace vardel::edgeStyleSets
