/*
 * Creates, changes, deletes and lists rows that hold others, and lists what is shared with the
 * active company through relations. The container functions check their arguments and leave the
 * work to entities, whose failures they pass on. The relation query checks the right to read by
 * itself, since it selects by a condition of its own instead of by a parent.
 */
#include "storage/Containers.h"

#include "storage/Entities.h"
#include "storage/Request.h"

namespace vardel {

namespace containers {

namespace {

// Shared by query() and queryCount(), so that the number always fits the list.
entities::Below activeOnes(QUuid containerId, EntityType type)
{
    return {.parentId = containerId, .types = {type}, .statuses = {EntityStatus::Active}};
}

} // namespace

Response<Entity> create(
    const Store &store, EntityType type, QUuid parentId, const QString &name, const QString &description)
{
    // A type that was not set is reported through notEmpty() with an empty id, which gives it the
    // same kind of message as the other checks.
    if (const auto valid = checkRequest(
            "Container.Create",
            {type == EntityType() ? notEmpty("ContainerType", QUuid()) : QString(),
             notEmpty("ParentId", parentId), notEmpty("Name", name)});
        !valid)
        return valid;
    // The whole parent is read because entities::create() takes the row, not its id. A parent that
    // cannot be read ends the call before anything is written.
    const Response<Entity> parent = entities::get<Entity>(store, parentId);
    if (!parent)
        return parent;
    Entity container(type);
    container.name = name;
    container.description = description;
    // Starts as an empty JSON object, so that readers of the attributes find valid JSON and not an
    // empty text.
    container.setAttributes("{}");
    if (const Response<> made = entities::create(store, *parent, container); !made)
        return made;
    return container;
}

Response<> update(const Store &store, Entity &container)
{
    if (const auto valid = checkRequest("Container.Update", {notEmpty("Container.Name", container.name)});
        !valid)
        return valid;
    return entities::update(store, container);
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Container.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    // The rows stay in the table with another status, so whoever lists them has to filter by
    // status, as activeOnes() does.
    return entities::setPathStatus(store, id, EntityStatus::Deleted);
}

Response<std::vector<Entity>> query(const Store &store, QUuid containerId, EntityType type)
{
    if (const auto valid = checkRequest("Container.Query", {notEmpty("ContainerId", containerId)}); !valid)
        return valid;
    entities::Below rows = activeOnes(containerId, type);
    rows.order = "order by updated_at desc";
    return entities::list<Entity>(store, rows);
}

Response<int> queryCount(const Store &store, QUuid containerId, EntityType type)
{
    if (const auto valid = checkRequest("Container.QueryCount", {notEmpty("ContainerId", containerId)});
        !valid)
        return valid;
    return entities::count(store, activeOnes(containerId, type));
}

} // namespace containers

namespace relations {

Response<std::vector<Entity>> queryEntities(const Store &store, EntityType type)
{
    checkRequest("Relation.QueryEntities");
    // Without an active company the empty id is passed on, and canRead() decides about it.
    const QUuid companyId = store.user->company ? store.user->company->id : QUuid();
    if (!store.user->access.canRead(companyId))
        return entities::unauthorized();
    // The relation leads from the company to the shared row, and the type is compared with the one
    // noted in the relation. Unlike in activeOnes(), all rows count that are not deleted, whatever
    // other status they have.
    return entities::list<Entity>(
        store,
        entities::Condition{
            "id in (select with_entity_id from relation where entity_id = @Id and with_type_id = @Type) "
            "and status <> @Deleted",
            {{"@Id", companyId}, {"@Type", int(type)}, {"@Deleted", int(EntityStatus::Deleted)}}});
}

} // namespace relations
} // namespace vardel
