/*
 * Turns requests about drop-ins and their folders into calls of the general entity functions,
 * which check the user's rights and run the SQL. Requests that need an id or write an entity pass
 * through checkRequest first, and a fault goes back to the caller before the database is touched.
 * Plain lists and counts look at the direct children of one parent, whereas favorites and search
 * share inCompany and cover everything below the user's company. Removing only changes the status,
 * so the rows stay in the table.
 */
#include "storage/Dropins.h"

#include "model/entities/DropinEntity.h"
#include "storage/Entities.h"
#include "storage/Request.h"

namespace vardel {

namespace {

// Has to end the SQL text, as no further "and" may follow it. That is why inCompany adds it
// itself, after its own condition.
constexpr const char *kByName = "order by name";

// The type is checked before the name, so a wrong type is the fault that gets reported. The
// property only words the message: "Parent" becomes "Parent.Name" when the name is at fault.
QString validFolder(const char *property, const DropinFolderEntity &folder)
{
    return DropinFolderEntity::isFolder(folder.typeId)
        ? notEmpty((QByteArray(property) + ".Name").constData(), folder.name)
        : QStringLiteral("'%1' must be a folder of drop-ins.").arg(QLatin1String(property));
}

QString validDropin(const DropinEntity &dropin)
{
    const QString fault = ofType("Dropin", dropin, EntityType::Dropin);
    // The element is looked at only once the type is right. It is no id, so notEmpty gets a null
    // one here just to word the fault.
    return fault.isEmpty() && !dropin.dropInElement ? notEmpty("Dropin.DropInElement", QUuid()) : fault;
}

} // namespace

namespace dropins {

Response<DropinEntity> get(const Store &store, QUuid id)
{
    checkRequest("Dropin.Get");
    return entities::get<DropinEntity>(store, id);
}

Response<> create(const Store &store, const DropinFolderEntity &folder, DropinEntity &dropin)
{
    if (const auto valid
        = checkRequest("Dropin.Create", {validDropin(dropin), validFolder("Folder", folder)});
        !valid)
        return valid;
    return entities::create(store, folder, dropin);
}

Response<> update(const Store &store, DropinEntity &dropin)
{
    if (const auto valid = checkRequest("Dropin.Update", {validDropin(dropin)}); !valid)
        return valid;
    return entities::update(store, dropin);
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("Dropin.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    return entities::setStatus(store, id, EntityStatus::Deleted);
}

Response<std::vector<DropinEntity>> query(const Store &store, QUuid folderId)
{
    if (const auto valid = checkRequest("Dropin.Query", {notEmpty("Folder", folderId)}); !valid)
        return valid;
    // No status is given, so deleted drop-ins are listed, while queryCount takes active ones
    // alone: two active and one deleted give a list of three but a count of two.
    return entities::list<DropinEntity>(
        store, {.parentId = folderId, .types = {EntityType::Dropin}, .order = kByName});
}

Response<int> queryCount(const Store &store, QUuid folderId)
{
    if (const auto valid = checkRequest("Dropin.QueryCount", {notEmpty("ContainerId", folderId)}); !valid)
        return valid;
    return entities::count(
        store, {.parentId = folderId, .types = {EntityType::Dropin}, .statuses = {EntityStatus::Active}});
}

namespace {

// The condition goes into the SQL as it stands, so it must be fixed text; what a user typed
// belongs in the args, which are bound.
Response<std::vector<DropinEntity>> inCompany(
    const Store &store, const QList<EntityType> &types, const QString &where, const QVariantMap &args = {})
{
    const QUuid companyId = store.user->company ? store.user->company->id : QUuid();
    // The order stays empty here, because the condition is still to be extended below. This call
    // also checks the right to read the company.
    auto rows = entities::condition(store, {.parentId = companyId, .types = types, .isDeep = true});
    if (!rows)
        return rows;
    rows->where += QStringLiteral(" and %1 %2").arg(where, QLatin1String(kByName));
    rows->args.insert(args);
    return entities::list<DropinEntity>(store, *rows);
}

} // namespace

Response<std::vector<DropinEntity>> queryFavorites(const Store &store)
{
    checkRequest("Dropin.QueryFavorites");
    // json_extract raises an error on malformed JSON, which would fail the whole query. The case
    // leaves such rows null instead, and null does not satisfy the condition, just as a missing
    // favorite does not.
    return inCompany(
        store, {EntityType::Dropin},
        "case when json_valid(attributes) then json_extract(attributes, '$.favorite') end");
}

Response<std::vector<DropinEntity>> querySearch(const Store &store, const QString &text)
{
    checkRequest("Dropin.QuerySearch");
    return inCompany(
        store,
        {EntityType::Dropin, EntityType::ContainerDropins, EntityType::ContainerLocalDropins,
         EntityType::ContainerSharedDropins},
        "has_text(name, @Text)", {{"@Text", text}});
}

} // namespace dropins

namespace dropinFolders {

Response<> create(const Store &store, const DropinFolderEntity &parent, DropinFolderEntity &folder)
{
    if (const auto valid
        = checkRequest("DropinFolder.Create", {validFolder("Folder", folder), validFolder("Parent", parent)});
        !valid)
        return valid;
    return entities::create(store, parent, folder);
}

Response<> update(const Store &store, DropinFolderEntity &folder)
{
    if (const auto valid = checkRequest("DropinFolder.Update", {validFolder("Folder", folder)}); !valid)
        return valid;
    return entities::update(store, folder);
}

Response<> remove(const Store &store, QUuid id)
{
    if (const auto valid = checkRequest("DropinFolder.Delete", {notEmpty("Id", id)}); !valid)
        return valid;
    // Unlike a drop-in, a folder takes everything below it along.
    return entities::setPathStatus(store, id, EntityStatus::Deleted);
}

Response<std::vector<DropinFolderEntity>> query(const Store &store, QUuid parentId)
{
    if (const auto valid = checkRequest("DropinFolder.Query", {notEmpty("Parent", parentId)}); !valid)
        return valid;
    return entities::list<DropinFolderEntity>(
        store, {.parentId = parentId, .types = {EntityType::ContainerDropins}, .order = kByName});
}

Response<std::vector<DropinFolderEntity>> queryRoot(
    const Store &store, QUuid companyId, const QList<EntityType> &types)
{
    if (const auto valid = checkRequest("DropinFolder.QueryRoot", {notEmpty("CompanyId", companyId)}); !valid)
        return valid;
    // To the entity functions an empty list of types means any type, so without this the caller
    // would get all children of the company.
    if (types.isEmpty())
        return std::vector<DropinFolderEntity>();
    return entities::list<DropinFolderEntity>(
        store, {.parentId = companyId, .types = types, .order = kByName});
}

} // namespace dropinFolders
} // namespace vardel
