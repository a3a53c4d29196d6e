/*
 * Checks requests about edge style sets and hands them to the general entity functions, which deal
 * with rights and SQL. Writing needs an entity of the right type with at least one style. The
 * lists search all levels below a container, while the count stays with its direct children.
 */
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

namespace {

// Answers an empty text when the set may be stored. A wrong type is reported before missing
// styles; for those, notEmpty gets a null id just to word the fault.
QString validSet(const EdgeStyleSetEntity &set)
{
    const QString fault = ofType("EdgeStyleSet", set, EntityType::EdgeStyleSet);
    return fault.isEmpty() && set.styles().empty() ? notEmpty("EdgeStyleSet.Styles", QUuid()) : fault;
}

} // namespace

Response<> create(const Store &store, const Entity &parent, EdgeStyleSetEntity &set)
{
    if (const auto valid = checkRequest("EdgeStyleSet.Create", {validSet(set)}); !valid)
        return valid;
    return entities::create(store, parent, set);
}

Response<> update(const Store &store, EdgeStyleSetEntity &set)
{
    if (const auto valid = checkRequest("EdgeStyleSet.Update", {validSet(set)}); !valid)
        return valid;
    return entities::update(store, set);
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("EdgeStyleSet.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::setStatus(store, id, EntityStatus::Deleted);
}

Response<int> queryCount(const Store &store, QUuid containerId)
{
    if (const auto valid = checkRequest("EdgeStyleSet.QueryCount", {notEmpty("ContainerId", containerId)});
        !valid)
        return valid;
    // Neither deep nor of any status, so this number can be smaller than the size of the list that
    // queryShared gives for the same container.
    return entities::count(
        store,
        {.parentId = containerId, .types = {EntityType::EdgeStyleSet}, .statuses = {EntityStatus::Active}});
}

Response<std::vector<EdgeStyleSetEntity>> query(const Store &store)
{
    // Without a company the id is null, and the search for the parent row then decides the answer.
    return queryShared(store, store.user->company ? store.user->company->id : QUuid());
}

Response<std::vector<EdgeStyleSetEntity>> queryShared(const Store &store, QUuid containerId)
{
    if (const auto valid = checkRequest("EdgeStyleSet.Query"); !valid)
        return valid;
    // Needs the right to read the container. Deleted sets are included, as no status is named.
    return entities::list<EdgeStyleSetEntity>(
        store, {.parentId = containerId, .types = {EntityType::EdgeStyleSet}, .isDeep = true});
}

} // namespace vardel::edgeStyleSets
