#pragma once

#include "core/Json.h"
#include "model/entities/Entity.h"
#include "storage/Access.h"
#include "storage/Database.h"
#include "storage/Response.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QList>
#include <vector>

// What the operations of each kind (jobs::, drawings:: ...) are made of: reading and writing rows of any kind
// with the user's rights. `Kind` is Entity or one of its kinds.
namespace vardel::entities {

// Rows below a parent; the user must have the right to read it.
struct Below {
    QUuid parentId;
    QList<EntityType> types = {}; // empty: any
    QList<EntityStatus> statuses = {}; // empty: any
    bool isDeep = false; // not only the direct children
    const char *order = ""; // "order by ..."
};
struct Condition {
    QString where;
    QVariantMap args;
};
Response<Condition> condition(const Store &store, const Below &rows);

Response<> create(const Store &store, const Entity &parent, Entity &entity); // gives it a new id
Response<> import(const Store &store, const Entity *parent, Entity &entity); // keeps its id
Response<> update(
    const Store &store, Entity &entity); // refused when it is no longer what was read: see HeldJob
Response<> setStatus(const Store &store, QUuid id, EntityStatus status);
Response<> setPathStatus(const Store &store, QUuid id, EntityStatus status); // and everything below it
Response<> remove(const Store &store, QUuid id); // the row and everything below it, for good
Response<int> count(const Store &store, const Below &rows);
Response<QString> nameOf(const Store &store, QUuid id);
Response<Entity> getParent(const Store &store, const Entity &entity);
Response<Entity> getContainer(const Store &store, QUuid parentId, EntityType type); // the only one there is

Json contentOf(const Entity &row); // apart from who changed it and when; null when it cannot be read
// Whether the local version says the same as the other. A job that only lost some pages and took in new ones
// does: whoever opens it finds those that its list lacks.
bool isSameButForPages(const Entity &local, const Entity &other, const std::vector<Json> &deletedPages);

Response<> unauthorized();
Response<> notFound();
Response<> notRead(); // the database failed
Response<> notUnderstood(); // its text is damaged, or holds more than this program knows
Response<> notWritten();

template <class Kind> Response<Kind> get(const Store &store, QUuid id)
{
    auto rows = store.db.list<Kind>(QStringLiteral("select * from entity where id = @Id"), {{"@Id", id}});
    if (!rows)
        return notRead();
    if (rows->empty())
        return notFound();
    if (!store.user->access.canRead(rows->front()))
        return unauthorized();
    if (!rows->front().isReadable())
        return notUnderstood();
    return std::move(rows->front());
}

// Rows that cannot be read are in the list, too: see Entity::isReadable.
template <class Kind> Response<std::vector<Kind>> list(const Store &store, const Condition &rows)
{
    auto found = store.db.list<Kind>(QStringLiteral("select * from entity where ") + rows.where, rows.args);
    if (!found)
        return notRead();
    return std::move(*found);
}

template <class Kind> Response<std::vector<Kind>> list(const Store &store, const Below &rows)
{
    const Response<Condition> below = condition(store, rows);
    return below ? list<Kind>(store, *below) : Response<std::vector<Kind>>(below);
}

} // namespace vardel::entities
