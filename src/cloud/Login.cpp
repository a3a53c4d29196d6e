/*
 * Checks a user's e-mail and password against the cloud or, without it, against what this device
 * keeps, and asks the cloud to help with a forgotten password. Both ways of signing in end in the
 * same small state, made from the e-mail as it was typed and an id that has to be a real UUID.
 * Failures come back as a result with a message; nothing is kept between calls except the
 * credentials that a local login hands to the cloud client.
 */
#include "cloud/Login.h"

#include "cloud/Cloud.h"
#include "core/JsonText.h"
#include "storage/Database.h"
#include "storage/UserState.h"

#include <QDateTime>

#include <nlohmann/json.hpp>

namespace vardel {

namespace {

Response<std::shared_ptr<const UserState>> signedIn(const QString &email, QUuid id)
{
    auto state = std::make_shared<UserState>();
    state->user.email = email;
    state->user.id = id;
    return {std::move(state)};
}

// Every failure becomes Unavailable here, even a 401, so loginCloud() has to pick out the wrong
// password before it calls this.
Response<> failure(const CloudResponse &response)
{
    if (!response.isAvailable)
        return {RequestResult::Unavailable, QStringLiteral("Cloud request failed")};
    return {
        RequestResult::Unavailable,
        QStringLiteral("Cloud request status: %1").arg(statusName(response.status))};
}

} // namespace

Response<std::shared_ptr<const UserState>> loginCloud(
    Cloud &cloud, const QString &email, const QString &password)
{
    const CloudResponse response = cloud.authorize(email, password);
    if (response.isAvailable && response.status == 401)
        return {RequestResult::Unauthorized, QStringLiteral("Invalid login/password")};
    if (!response.isOk())
        return failure(response);
    const QUuid id = QUuid::fromString(stringOf(response.json->value("id", Json())));
    // Text that is no UUID parses to a null id.
    if (id.isNull())
        return {RequestResult::Unavailable, QStringLiteral("Cloud request failed")};
    return signedIn(email, id);
}

Response<std::shared_ptr<const UserState>> loginLocal(
    Cloud &cloud, Database &db, const QString &email, const QString &password, const QString &cachedPassword,
    const QDateTime &expiryDate)
{
    // An empty cache is refused first: otherwise an empty password would match it.
    if (cachedPassword.isEmpty() || password != cachedPassword)
        return {RequestResult::Invalid, QStringLiteral("Invalid login/password")};
    if (expiryDate < QDateTime::currentDateTime())
        return {
            RequestResult::Invalid,
            QStringLiteral("Local cached password has expired, please connect to the cloud")};
    // json_extract() raises an error on malformed JSON. The case turns such a record into null, so
    // that one bad row does not fail the query for everybody.
    const auto id = db.value(
        "select json_extract(attributes, '$.id') from entity where type_id = @TypeId "
        "and case when json_valid(attributes) then json_extract(attributes, '$.email') end = @Email "
        "collate nocase", // as the cloud and the key store take it
        {{"@TypeId", int(EntityType::BootstrapUser)}, {"@Email", email}});
    if (!id)
        return {RequestResult::Unavailable, QStringLiteral("The local database cannot be read")};
    const QUuid userId = QUuid::fromString(id->toString());
    if (userId.isNull())
        return {RequestResult::Invalid, QStringLiteral("Local user not found")};
    // Only now: an attempt refused above leaves the cloud client's credentials as they were.
    cloud.setCredentials(email, password);
    return signedIn(email, userId);
}

Response<> forgotPassword(Cloud &cloud, const QString &email)
{
    const Json body = {{"email", jsonOf(email)}};
    const auto response = cloud.postUnsigned("api/client2/user/forgot-password", dumpJson(body));
    return response.isOk() ? Response<>() : failure(response);
}

} // namespace vardel
