/*
 * Fills the system-wide catalogues from JSON and answers questions on asset kinds, granted
 * permissions and app versions from them. Each readValue() overload pairs the JSON names of one
 * record type with its fields, and the one for SystemBootstrap names the lists. populate() runs it
 * and then derives the set that isAssetEntity() looks in. Both permission maps come from
 * aggregate(), and both update checks of a release end in isAppVersionOlder().
 */
#include "model/bootstrap/SystemBootstrap.h"

#include "model/bootstrap/BootstrapJson.h"

#include <QVersionNumber>

namespace vardel {

static void readValue(const Json &json, SystemBootstrap::EntityKind &k)
{
    readMembers(json, "id", k.id, "name", k.name, "externalStore", k.externalStore);
}

static void readValue(const Json &json, SystemBootstrap::Capability &c)
{
    readMembers(
        json, "id", c.id, "name", c.name, "description", c.description, "displayOrder", c.displayOrder,
        "companyTypes", c.companyTypes, "featurePermissions", c.featurePermissions, "entityPermissions",
        c.entityPermissions);
}

static void readValue(const Json &json, SystemBootstrap::Notice &n)
{
    readMembers(
        json, "id", n.id, "type", n.type, "title", n.title, "description", n.description, "activeFrom",
        n.activeFrom, "activeTo", n.activeTo, "targetId", n.targetId, "cohortIds", n.cohortIds, "updatedAt",
        n.updatedAt, "updatedBy", n.updatedBy, "updatedByName", n.updatedByName);
}

static void readValue(const Json &json, SystemBootstrap::Release &r)
{
    readMembers(
        json, "id", r.id, "title", r.title, "notes", r.notes, "url", r.url, "minimumVersion",
        r.minimumVersion, "latestVersion", r.latestVersion, "targetId", r.targetId, "cohortIds", r.cohortIds,
        "updatedAt", r.updatedAt, "updatedBy", r.updatedBy, "updatedByName", r.updatedByName);
}

static void readValue(const Json &json, SystemBootstrap::Named &n)
{
    readMembers(json, "id", n.id, "name", n.name, "description", n.description);
}

static void readValue(const Json &json, SystemBootstrap::State &s)
{
    readMembers(json, "id", s.id, "countryId", s.countryId, "code", s.code, "name", s.name);
}

static void readValue(const Json &json, SystemBootstrap::Country &c)
{
    readMembers(
        json, "id", c.id, "displayOrder", c.displayOrder, "code", c.code, "name", c.name, "currencyCode",
        c.currencyCode, "states", c.states);
}

static void readValue(const Json &json, SystemBootstrap::Database &d)
{
    readMembers(json, "version", d.version, "fingerprint", d.fingerprint);
}

// The set of asset kinds is not read here, since the JSON does not carry it by name: populate()
// derives it from externalStore.
static void readValue(const Json &json, SystemBootstrap &s)
{
    readMembers(
        json, "entityTypes", s.entityTypes, "companyTypes", s.companyTypes, "features", s.features,
        "capabilities", s.capabilities, "edgeTypes", s.edgeTypes, "appNotices", s.appNotices, "targets",
        s.targets, "cohorts", s.cohorts, "releases", s.releases, "issueTypes", s.issueTypes,
        "issueSeverities", s.issueSeverities, "issueOccurrences", s.issueOccurrences, "issueWorkabilities",
        s.issueWorkabilities, "hardwareStatuses", s.hardwareStatuses, "hardwareNoteTypes",
        s.hardwareNoteTypes, "countries", s.countries, "database", s.database);
}

bool SystemBootstrap::populate(const QByteArray &json)
{
    // On failure the set of asset kinds keeps its former content.
    if (!readRecord(json, *this))
        return false;
    // The set only grows here, so a kind that no longer has externalStore stays in it until
    // clear(). Entries left from an earlier call are walked again, but a set holds each id once.
    for (const EntityKind &kind : std::as_const(entityTypes)) {
        if (kind.externalStore)
            _assetEntityTypes.insert(kind.id);
    }
    return true;
}

// Assigning a fresh object also empties the derived set, which a list-by-list reset could miss.
// Pointers and iterators into the lists do not survive it.
void SystemBootstrap::clear()
{
    *this = {};
}

bool SystemBootstrap::isAssetEntity(EntityType type) const
{
    return _assetEntityTypes.contains(int(type));
}

// Joins the letters of all given capabilities per id; the member pointer selects the feature or
// the entity list. If capability 1 grants "cr" on 2 and capability 5 grants "ru" on 2, the ids {1,
// 5} give 2 the letters "crru". Letters are not merged, so look for a letter in the text and do
// not compare whole texts.
static PermissionMap aggregate(
    const QList<SystemBootstrap::Capability> &capabilities, const QList<int> &ids,
    QList<Permission> SystemBootstrap::Capability::*permissions)
{
    PermissionMap granted;
    for (int id : ids) {
        // The first entry with the id wins, should the catalogue hold it twice.
        const auto capability = std::find_if(
            capabilities.begin(), capabilities.end(), [id](const auto &c) { return c.id == id; });
        // An id that the catalogue does not know grants nothing and does not stop the others.
        if (capability == capabilities.end())
            continue;
        // The index operator creates a missing entry, so a permission without letters still leaves
        // a key with an empty text: a key alone proves no grant.
        for (const Permission &permission : (*capability).*permissions)
            granted[permission.id] += permission.permissions;
    }
    return granted;
}

PermissionMap SystemBootstrap::buildFeaturesFromCapabilitiesMap(const QList<int> &capabilityIds) const
{
    return aggregate(capabilities, capabilityIds, &Capability::featurePermissions);
}

PermissionMap SystemBootstrap::buildEntityPermissionsFromCapabilitiesMap(
    const QList<int> &capabilityIds) const
{
    return aggregate(capabilities, capabilityIds, &Capability::entityPermissions);
}

// The minimum itself is still good enough: with a minimum of 2.1.0, version 2.0.9 must update and
// 2.1.0 need not.
bool SystemBootstrap::Release::isUpdateRequired(const QString &version) const
{
    return isAppVersionOlder(version, minimumVersion);
}

bool SystemBootstrap::Release::isUpdateAvailable(const QString &version) const
{
    return isAppVersionOlder(version, latestVersion);
}

// Compares number by number, so 1.9.0 is older than 1.10.0, although as text it would sort after
// it.
bool isAppVersionOlder(const QString &appVersion, const QString &packageVersion)
{
    // A missing version leaves before read(), which would log it as an error.
    if (appVersion.isEmpty() || packageVersion.isEmpty())
        return false;
    const auto read = [](const QString &text) {
        qsizetype end = 0;
        const QVersionNumber version = QVersionNumber::fromString(text, &end);
        // Parsing stops at the first character that does not fit, and end tells where: "2.1-beta"
        // stops at 3 of 8 characters and is refused. So is "7", which has one part only.
        const bool isWhole = end == text.size() && version.segmentCount() >= 2 && version.segmentCount() <= 4;
        if (!isWhole)
            logError("InternalError", text + QStringLiteral(" is no version"));
        return isWhole ? version : QVersionNumber();
    };
    // Both are read before either is judged, so each unreadable one gets logged. A null number
    // must not reach the comparison, where it would pass for a very old version.
    const QVersionNumber app = read(appVersion), package = read(packageVersion);
    return !app.isNull() && !package.isNull() && app.normalized() < package.normalized(); // 1.0.0 is 1.0.0.0
}

} // namespace vardel
