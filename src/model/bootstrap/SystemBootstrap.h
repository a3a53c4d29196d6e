#pragma once

#include "model/bootstrap/Lookup.h"
#include "model/bootstrap/Permission.h"
#include "model/entities/EntityType.h"

#include <QList>
#include <QSet>
#include <QUuid>

namespace vardel {

class Entity;

// What every installation needs to know before any company: catalogues, capabilities, releases, notices.
class SystemBootstrap
{
public:
    // This program among the targets of releases and notices.
    static constexpr QUuid TargetId{0x0d6a7f3e, 0x52c1, 0x4b7d, 0x9a, 0x38, 0x6e,
                                    0x14,       0xc5,   0x20,   0xb9, 0x71};

    struct EntityKind {
        int id = 0;
        QString name;
        bool externalStore = false; // rows of this kind have a file beside the database
    };
    struct Capability {
        int id = 0;
        QString name, description;
        int displayOrder = 0;
        QList<int> companyTypes;
        QList<Permission> featurePermissions, entityPermissions;
    };
    struct Notice {
        QUuid id;
        QString type, title, description;
        qint64 activeFrom = 0, activeTo = 0; // 100 ns since the year 1, UTC
        QUuid targetId; // null: for all
        QList<QUuid> cohortIds;
        qint64 updatedAt = 0;
        QUuid updatedBy;
        QString updatedByName;
    };
    struct Release {
        QUuid id;
        QString title, notes, url, minimumVersion, latestVersion;
        QUuid targetId;
        QList<QUuid> cohortIds;
        qint64 updatedAt = 0;
        QUuid updatedBy;
        QString updatedByName;

        bool isUpdateRequired(const QString &version) const;
        bool isUpdateAvailable(const QString &version) const;
    };
    struct Named { // a target or a cohort
        QUuid id;
        QString name, description;
    };
    struct State {
        int id = 0, countryId = 0;
        QString code, name;
    };
    struct Country {
        int id = 0, displayOrder = 0;
        QString code, name, currencyCode;
        QList<State> states;
    };
    struct Database {
        QString version, fingerprint;
    };

    // Reads over the current content and appends to the lists: clear() first for a refresh.
    // False when the text cannot be read.
    bool populate(const QByteArray &json);
    void clear();

    bool isAssetEntity(EntityType type) const;
    // What the capabilities grant together, by feature and by kind of entity.
    PermissionMap buildFeaturesFromCapabilitiesMap(const QList<int> &capabilityIds) const;
    PermissionMap buildEntityPermissionsFromCapabilitiesMap(const QList<int> &capabilityIds) const;

    QList<EntityKind> entityTypes;
    QList<Lookup> companyTypes, features;
    QList<Capability> capabilities;
    QList<Lookup> edgeTypes;
    QList<Notice> appNotices;
    QList<Named> targets, cohorts;
    QList<Release> releases;
    QList<Lookup> issueTypes, issueSeverities, issueOccurrences, issueWorkabilities;
    QList<Lookup> hardwareStatuses, hardwareNoteTypes;
    QList<Country> countries;
    Database database;

private:
    QSet<int> _assetEntityTypes;
};

// False when one of them is empty or no version; parts count as numbers.
bool isAppVersionOlder(const QString &appVersion, const QString &packageVersion);

} // namespace vardel
