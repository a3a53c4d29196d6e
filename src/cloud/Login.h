#pragma once

#include "storage/Response.h"

#include <memory>

class QDateTime;
class QString;

namespace vardel {

class Cloud;
class Database;
struct UserState;

// Signing in answers a user state that knows e-mail and id only: synchronizeUser() and bootstrap::loadUser()
// bring the rest. These functions block.

Response<std::shared_ptr<const UserState>> loginCloud(
    Cloud &cloud, const QString &email, const QString &password);

// Without the cloud, against the password kept on this device by the last login there and the user's stored
// record. The cloud client gets the credentials, too, and signs in as soon as the cloud answers again.
Response<std::shared_ptr<const UserState>> loginLocal(
    Cloud &cloud, Database &db, const QString &email, const QString &password, const QString &cachedPassword,
    const QDateTime &expiryDate);

inline Response<bool> cachedLoginAvailable(const QString &) // loginLocal() tells whether it is good
{
    return true;
}

Response<> forgotPassword(Cloud &cloud, const QString &email); // the cloud sends a mail

} // namespace vardel
