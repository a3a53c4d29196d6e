/*
 * Decides whether the user may do something with an entity. The walk starts at the entity and goes
 * up its path until a relation is found; the permission letters of that relation settle the
 * matter, and ancestors further up are not asked. Questions by id load the row first and then take
 * the same way. Without relations the answer is no.
 */
#include "storage/Access.h"

#include "core/Logger.h"
#include "model/JsonMembers.h"
#include "model/entities/Entity.h"
#include "storage/Database.h"

namespace vardel {

void readRow(const DatabaseRow &row, Relation &relation)
{
    row.read("entity_id", relation.entityId);
    row.read("with_entity_id", relation.withEntityId);
    row.read("level", relation.level);
    QByteArray attributes;
    row.read("attributes", attributes);
    try {
        // Unreadable attributes are logged and cost the relation its capabilities at most; the ids
        // and the level read before stay valid.
        if (!attributes.isEmpty())
            readMembers(parseJson(attributes), "capabilities", relation.capabilities);
    } catch (const std::exception &error) {
        logCritical(
            "Service.Database", QStringLiteral("relation.attributes ") + QString::fromUtf8(error.what()));
    }
}

Access::Access(
    Database &db, std::shared_ptr<const CompanyBootstrap> company, PermissionMap features,
    std::vector<Relation> relations)
    : _db(&db)
    , _company(std::move(company))
    , _features(std::move(features))
    , _relations(std::move(relations))
{
}

bool Access::can(char permission, const Entity &entity) const
{
    // The entity itself, then its ancestors from the nearest on.
    QStringList ids = entity.path.split(QLatin1Char('.'), Qt::SkipEmptyParts);
    // With the path "a.b" and the id c the list is a, b, c, and it is read from the back: c, b, a.
    ids << formatCanonical(entity.id);
    for (auto id = ids.crbegin(); id != ids.crend(); ++id) {
        const QUuid ancestor = parseCanonical(*id);
        // If several relations name the same ancestor, the first in the list counts.
        const auto relation = std::find_if(_relations.begin(), _relations.end(), [&](const Relation &r) {
            return r.withEntityId == ancestor;
        });
        if (relation == _relations.end())
            continue;
        // The entry for the entity's own type decides where there is one, else any.
        const PermissionMap &granted = relation->entityPermissions;
        const auto grants
            = [permission](const QString &letters) { return letters.contains(QLatin1Char(permission)); };
        // An entry for the type excludes the others: if it holds "ab", 'c' is refused even though
        // another type's entry has it. Without such an entry, that other one would grant it.
        const auto own = granted.find(int(entity.typeId));
        if (own != granted.end() ? grants(*own) : std::any_of(granted.begin(), granted.end(), grants))
            return true;
        // A nearer relation that refuses can't be overruled by one higher up.
        break;
    }
    logError(
        "InternalError", QStringLiteral("PERMISSION '%1' FAILED").arg(QLatin1Char(permission)),
        {{"id", entity.id.toString(QUuid::WithoutBraces)},
         {"typeId", QString::number(int(entity.typeId))},
         {"path", entity.path}});
    return false;
}

bool Access::can(char permission, QUuid id, std::optional<EntityType> type) const
{
    if (!_db || id.isNull())
        return false;
    // Only the columns that the check needs are loaded, so this entity is not fit for other uses.
    auto rows = _db->list<Entity>("select id, type_id, path from entity where id = @Id", {{"@Id", id}});
    if (!rows || rows->size() != 1)
        return false;
    // Lets a container be asked about as if it were of the type to be put into it.
    rows->front().typeId = type.value_or(rows->front().typeId);
    return can(permission, rows->front());
}

bool Access::canCreateJob() const
{
    return canWithJobs(Permission::Create);
}

bool Access::canSyncJobs() const
{
    return canWithJobs(Permission::Read);
}

bool Access::canWithJobs(char permission) const
{
    return _company
        && can(permission, _company->getRootContainerId(EntityType::ContainerWork), EntityType::Job);
}

} // namespace vardel
