#pragma once

#include "model/bootstrap/CompanyBootstrap.h"

#include <memory>
#include <optional>
#include <vector>

namespace vardel {

class Database;
class DatabaseRow;
class Entity;

// How a user belongs to a company, or a company to another one.
struct Relation {
    QUuid entityId, withEntityId;
    int level = 0; // steps from the user
    QList<int> capabilities;
    PermissionMap entityPermissions;
};
void readRow(const DatabaseRow &row, Relation &relation);

// What the signed-in user may do in the active company. A default-made one denies everything.
class Access
{
public:
    Access() = default;
    Access(
        Database &db, std::shared_ptr<const CompanyBootstrap> company, PermissionMap features,
        std::vector<Relation> relations);

    bool hasFeature(FeatureType feature) const { return _features.contains(int(feature)); }

    // The nearest relation on the entity or its ancestors decides. Refusals are logged.
    bool canCreate(const Entity &entity) const { return can(Permission::Create, entity); }
    bool canRead(const Entity &entity) const { return can(Permission::Read, entity); }
    bool canUpdate(const Entity &entity) const { return can(Permission::Update, entity); }
    bool canDelete(const Entity &entity) const { return can(Permission::Delete, entity); }
    // The same for the stored row with this id; false when there is none.
    bool canCreate(QUuid id) const { return can(Permission::Create, id); }
    bool canRead(QUuid id) const { return can(Permission::Read, id); }
    bool canUpdate(QUuid id) const { return can(Permission::Update, id); }
    bool canDelete(QUuid id) const { return can(Permission::Delete, id); }

    bool can(char permission, const Entity &entity) const;
    bool can(
        char permission, QUuid id, std::optional<EntityType> type = {}) const; // in place of its own type

    bool canCreateJob() const;
    bool canSyncJobs() const;

private:
    bool canWithJobs(char permission) const;

    Database *_db = nullptr;
    std::shared_ptr<const CompanyBootstrap> _company;
    PermissionMap _features;
    std::vector<Relation> _relations;
};

} // namespace vardel
