/*
 * Reads a user with their companies from JSON and tells from that list alone whether the user
 * belongs to a company.
 */
#include "model/bootstrap/UserBootstrap.h"

#include "model/bootstrap/BootstrapJson.h"

namespace vardel {

static void readValue(const Json &json, UserCompany &c)
{
    readMembers(
        json, "id", c.id, "name", c.name, "companyTypes", c.companyTypes, "companyCohorts", c.companyCohorts,
        "userCapabilities", c.userCapabilities);
}

static void readValue(const Json &json, UserBootstrap &u)
{
    readMembers(
        json, "id", u.id, "email", u.email, "firstName", u.firstName, "lastName", u.lastName, "companies",
        u.companies, "cohorts", u.cohorts);
}

bool UserBootstrap::populate(const QByteArray &json)
{
    return readRecord(json, *this);
}

// Only the id counts, so a company in which the user has no capabilities gives access too. Before
// populate() the list is empty and the answer is no.
bool UserBootstrap::hasCompanyAccess(QUuid companyId) const
{
    return std::any_of(companies.begin(), companies.end(), [&](const UserCompany &company) {
        return company.id == companyId;
    });
}

} // namespace vardel
