#include "model/bootstrap/CompanyBootstrap.h"

#include "model/bootstrap/BootstrapJson.h"

#include <QSet>

namespace vardel {

static void readValue(const Json &json, JobStatus &s)
{
    readMembers(
        json, "id", s.id, "displayOrder", s.displayOrder, "name", s.name, "bgColor", s.bgColor, "fgColor",
        s.fgColor, "entityPermissions", s.entityPermissions, "isActive", s.isActive);
}

static void readValue(const Json &json, CompanyUser &u)
{
    readMembers(json, "id", u.id, "email", u.email, "firstName", u.firstName, "lastName", u.lastName);
}

static void readValue(const Json &json, AddressType &type) // a number or its name
{
    constexpr const char *names[] = {"Business", "Mailing", "Shipping", "Staging", "Billing", "Installation"};
    static_assert(std::size(names) == int(AddressType::Installation) + 1);
    const QString text = stringOf(json);
    bool isNumber = false;
    const int number = text.toInt(&isNumber);
    const auto name = std::find(std::begin(names), std::end(names), text);
    type = AddressType(isNumber ? number : int(name - std::begin(names)));
}

static void readValue(const Json &json, Address &a)
{
    readMembers(
        json, "id", a.id, "addressType", a.addressType, "streetLine1", a.streetLine1, "streetLine2",
        a.streetLine2, "city", a.city, "state", a.state, "postalCode", a.postalCode, "country", a.country,
        "color", a.color);
}

static void readValue(const Json &json, Container &c)
{
    readMembers(json, "id", c.id, "entityTypeId", c.entityTypeId, "name", c.name);
}

static void readValue(const Json &json, CompanyBootstrap &c)
{
    readMembers(
        json, "id", c.id, "name", c.name, "companyTypes", c.companyTypes, "users", c.users, "features",
        c.features, "cohorts", c.cohorts, "regionId", c.regionId, "addresses", c.addresses, "rootContainers",
        c.rootContainers, "jobStatuses", c.jobStatuses);
}

QString Address::name() const
{
    QStringList parts{streetLine1, streetLine2, city};
    parts.removeAll(QString());
    return parts.join(QLatin1String(", "));
}

static QList<Lookup> choices(std::initializer_list<const char *> names)
{
    QList<Lookup> list;
    for (const char *name : names)
        list.emplaceBack().name = QLatin1String(name);
    return list;
}

CompanyBootstrap::CompanyBootstrap()
    : slabMaterialList(choices({"Default", "Granite", "Quartz", "Quartzite", "Marble"}))
    , slabColorList(choices({"Beige", "Black", "Brown", "Cream", "Gold", "Multi", "White"}))
    , slabThicknessList(choices({"2cm", "3cm"}))
{
}

bool CompanyBootstrap::populate(const QByteArray &json)
{
    if (!readRecord(json, *this))
        return false;
    std::stable_sort(jobStatuses.begin(), jobStatuses.end(), [](const JobStatus &a, const JobStatus &b) {
        return a.displayOrder < b.displayOrder;
    });
    // One status too many must not make the whole company unusable.
    QSet<int> ids;
    jobStatuses.removeIf([&](const JobStatus &status) {
        if (!ids.contains(status.id)) {
            ids.insert(status.id);
            return false;
        }
        logError("InternalError", QStringLiteral("Job status %1 is there twice").arg(status.id));
        return true;
    });
    return true;
}

JobStatus CompanyBootstrap::getJobStatus(int id) const
{
    const auto status = std::find_if(
        jobStatuses.begin(), jobStatuses.end(), [id](const JobStatus &s) { return s.id == id; });
    return status == jobStatuses.end() ? JobStatus() : *status;
}

std::optional<int> CompanyBootstrap::getInitialJobStatusId() const
{
    if (jobStatuses.isEmpty())
        return 0;
    const auto status
        = std::find_if(jobStatuses.begin(), jobStatuses.end(), [](const JobStatus &s) { return s.isActive; });
    return status == jobStatuses.end() ? std::nullopt : std::optional(status->id);
}

QUuid CompanyBootstrap::getRootContainerId(EntityType type) const
{
    const auto container
        = std::find_if(rootContainers.begin(), rootContainers.end(), [type](const Container &c) {
              return c.entityTypeId == type;
          });
    return container == rootContainers.end() ? QUuid() : container->id;
}

bool JobStatus::checkEntityPermission(EntityType type, char permission) const
{
    return std::any_of(entityPermissions.begin(), entityPermissions.end(), [&](const Permission &granted) {
        return granted.id == int(type) && granted.permissions.contains(QLatin1Char(permission));
    });
}

} // namespace vardel
