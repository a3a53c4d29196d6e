#pragma once

#include "model/bootstrap/Lookup.h"
#include "model/bootstrap/Permission.h"
#include "model/entities/EntityType.h"

#include <QList>
#include <QUuid>
#include <optional>

namespace vardel {

struct JobStatus {
    int id = 0, displayOrder = 0;
    QString name, bgColor, fgColor;
    QList<Permission> entityPermissions; // what may be done while a job has this status
    bool isActive = false;

    bool checkEntityPermission(EntityType type, char permission) const;
};

struct CompanyUser {
    QUuid id;
    QString email, firstName, lastName;
    QString fullName() const { return firstName + QLatin1Char(' ') + lastName; }
};

enum class AddressType : int { Business, Mailing, Shipping, Staging, Billing, Installation };

struct Address {
    QUuid id;
    AddressType addressType = AddressType::Business;
    QString streetLine1, streetLine2, city, state, postalCode, country, color;
    QString name() const; // to choose it by: streets and city
};

struct Container {
    QUuid id;
    EntityType entityTypeId{};
    QString name;
};

class CompanyBootstrap
{
public:
    inline static const QUuid SystemId{
        0x560498d8, 0x80b4, 0x11e9, 0xad, 0x6c, 0xa2,
        0x20,       0xe3,   0x06,   0x02, 0x90}; // the company under which the system's own rows lie

    CompanyBootstrap();

    bool populate(const QByteArray &json); // false when the text cannot be read

    bool isSystemCompany() const { return id == SystemId; }
    JobStatus getJobStatus(int id) const; // an empty one when there is none
    std::optional<int> getInitialJobStatusId() const; // 0 without any status, none without an active one
    QUuid getRootContainerId(EntityType type) const; // null when there is none

    QUuid id;
    QString name;
    QList<int> companyTypes;
    QList<CompanyUser> users;
    QList<int> features;
    QList<QUuid> cohorts;
    int regionId = 0;
    QList<Address> addresses;
    QList<Container> rootContainers;
    QList<JobStatus> jobStatuses; // by display order, each id once
    QList<Lookup> slabMaterialList, slabColorList, slabThicknessList; // fixed choices for slab products
};

} // namespace vardel
