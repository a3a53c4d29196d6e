#pragma once

#include "model/bootstrap/SystemBootstrap.h"
#include "storage/Response.h"

#include <QUuid>
#include <memory>
#include <vector>

namespace vardel {

class Access;
class CompanyBootstrap;
class Database;
struct Store;
struct UserState;

// Reading the system, user and company records that the last synchronisation left in the database.
// The answers are installed whole: store.user = *answer.
namespace bootstrap {

Response<std::shared_ptr<const SystemBootstrap>> loadSystem(Database &db);
Response<std::shared_ptr<const UserState>> loadUser(Database &db, QUuid userId); // no company is active yet
Response<std::shared_ptr<const CompanyBootstrap>> queryCompany(Database &db, QUuid companyId);
Response<Access> queryUserAccess(const Store &store, std::shared_ptr<const CompanyBootstrap> company);

// The user at work in this company, with rights and edge-style sets. On failure the user stays as before.
Response<std::shared_ptr<const UserState>> activateCompany(
    const Store &store, std::shared_ptr<const CompanyBootstrap> company);
// The same user in the same company, as it is stored by now, with his rights and edge-style sets there.
Response<std::shared_ptr<const UserState>> refreshUser(const Store &store);

// What the cloud has for this program, this user and company: newer versions, the latest first, and notices
// to show now, the latest first.
std::vector<SystemBootstrap::Release> availableReleases(const Store &store, const QString &appVersion);
std::vector<SystemBootstrap::Notice> currentNotices(const Store &store);

} // namespace bootstrap
} // namespace vardel
