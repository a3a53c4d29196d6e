/*
 * Remembers passwords in memory and, through QtKeychain, in the system's key store. Reads and
 * writes of the key store are jobs that finish later, while memory changes at once. Their
 * callbacks share ownership of the KeyStore flags and don't touch the Credentials object, so they
 * may run after it is gone. Once isRefused is set, get and set leave the key store alone.
 */
#include "app/platform/Credentials.h"

#include "core/JsonText.h"
#include "core/Logger.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QDBusObjectPath>
#include <QDBusReply>
#include <qt6keychain/keychain.h>

#include <nlohmann/json.hpp>

namespace vardel {

// Counted anew from each call of set: a password set on 1 March expires on 21 March.
static constexpr int kDaysWithoutCloud = 20;

Credentials::Credentials(QString service)
    : _service(std::move(service))
{
}

// Text that can't be parsed or lacks a field gives an empty entry, the same as an unknown user.
static Credentials::Entry readEntry(const QByteArray &text)
{
    try {
        const Json json = parseJson(text);
        return {
            stringOf(json.at("password")),
            QDateTime::fromString(stringOf(json.at("expiry")), Qt::ISODateWithMs)};
    } catch (const std::exception &) { // its text could hold the password
        logError("InternalError", QStringLiteral("An entry of the key store cannot be read"));
        return {};
    }
}

// An entry that stays locked after it was asked for counts as missing: only the key store itself tells them
// apart.
static bool isLocked(const QString &service, const QString &key)
{
    using Attributes = QMap<QString, QString>;
    // Without this QtDBus can't send the map as an argument.
    qDBusRegisterMetaType<Attributes>();
    QDBusMessage search = QDBusMessage::createMethodCall(
        "org.freedesktop.secrets", "/org/freedesktop/secrets", "org.freedesktop.Secret.Service",
        "SearchItems");
    search << QVariant::fromValue(Attributes{{"server", service}, {"user", key}});
    // If the service isn't running, the call fails rather than starting it. The answer then has no
    // second list, and the entry counts as not locked.
    search.setAutoStartService(false);
    constexpr int kPatienceMs = 500;
    const QDBusMessage found
        = QDBusConnection::sessionBus().call(search, QDBus::Block, kPatienceMs); // open ones, locked ones
    return !qdbus_cast<QList<QDBusObjectPath>>(found.arguments().value(1)).isEmpty();
}

// Only set fills _known: what is read from the key store isn't kept there, so the next get for
// that user reads again.
QFuture<Credentials::Entry> Credentials::get(const QString &email)
{
    const QString key = email.toLower();
    if (const auto known = _known.constFind(key); known != _known.cend())
        return QtFuture::makeReadyFuture(*known);
    if (_store->isRefused) {
        Entry nothing;
        nothing.isStoreMissing = _store->isMissing;
        return QtFuture::makeReadyFuture(nothing);
    }
    auto *job = new QKeychain::ReadPasswordJob(_service); // deletes itself
    job->setKey(key);
    auto read = QtFuture::connect(job, &QKeychain::Job::finished)
                    .then([job, key, service = _service, store = _store](QKeychain::Job *) {
                        Entry entry = job->error() ? Entry() : readEntry(job->binaryData());
                        const bool isAbsent = job->error() == QKeychain::EntryNotFound;
                        // A missing entry proves that the key store works; any other error counts
                        // as a missing store, for this entry and for later answers after a
                        // refusal.
                        entry.isStoreMissing = store->isMissing = job->error() && !isAbsent;
                        // The search on D-Bus blocks for up to half a second, so it runs only for
                        // an absent entry. An earlier refusal stays, whatever this read finds.
                        store->isRefused |= isAbsent && isLocked(service, key);
                        return entry;
                    });
    job->start();
    return read;
}

void Credentials::set(const QString &email, const QString &password)
{
    const QString key = email.toLower();
    const Entry entry{password, QDateTime::currentDateTimeUtc().addDays(kDaysWithoutCloud)};
    // Done before the key store is considered, so that a sign-in is known until the program ends
    // even where nothing can be saved.
    if (password.isEmpty())
        _known.remove(key);
    else
        _known.insert(key, entry);
    if (_store->isRefused)
        return;
    QKeychain::Job *job;
    if (password.isEmpty()) {
        job = new QKeychain::DeletePasswordJob(_service);
    } else {
        const Json json
            = {{"password", jsonOf(password)}, {"expiry", jsonOf(entry.expiry.toString(Qt::ISODateWithMs))}};
        auto *write = new QKeychain::WritePasswordJob(_service);
        write->setBinaryData(dumpIndentedJson(json));
        job = write;
    }
    job->setKey(key);
    QObject::connect(job, &QKeychain::Job::finished, [store = _store](QKeychain::Job *job) {
        // Forgetting a user who was never saved is no error.
        if (!job->error() || job->error() == QKeychain::EntryNotFound)
            return;
        logError("App.Session", QStringLiteral("The key store answers: %1").arg(job->errorString()));
        // One failed write or deletion ends the use of the key store for this object; later
        // passwords stay in memory only.
        store->isRefused = true;
    });
    job->start();
}

} // namespace vardel
