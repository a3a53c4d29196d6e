#pragma once

#include <QDateTime>
#include <QFuture>
#include <QHash>
#include <QString>
#include <memory>

namespace vardel {

// The last good sign-in of each user with the cloud, for signing in automatically and without the cloud. It
// stays in the system's key store; without one it is known until the program ends. Whoever refuses to unlock
// that is not asked again before the next start.
class Credentials
{
public:
    struct Entry {
        Entry() = default;
        Entry(QString password, QDateTime expiry)
            : password(std::move(password))
            , expiry(std::move(expiry))
        {
        }
        QString password; // empty: nothing is known of this user
        QDateTime expiry; // of signing in without the cloud
        bool isStoreMissing = false; // this desktop keeps no passwords
    };

    explicit Credentials(QString service);

    QFuture<Entry> get(const QString &email);
    void set(const QString &email, const QString &password); // an empty password forgets the user

private:
    struct KeyStore {
        bool isMissing = false, isRefused = false;
    };

    QString _service;
    QHash<QString, Entry> _known; // by lower-case e-mail, as in the key store
    std::shared_ptr<KeyStore> _store = std::make_shared<KeyStore>();
};

} // namespace vardel
