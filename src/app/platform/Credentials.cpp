#include "app/platform/Credentials.h"

#include "core/JsonText.h"
#include "core/Logger.h"

#include <qt6keychain/keychain.h>

#include <nlohmann/json.hpp>

namespace vardel {

static constexpr int kDaysWithoutCloud = 20;

Credentials::Credentials(QString service)
    : _service(std::move(service))
{
}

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

QFuture<Credentials::Entry> Credentials::get(const QString &email)
{
    const QString key = email.toLower();
    if (const auto known = _known.constFind(key); known != _known.cend())
        return QtFuture::makeReadyFuture(*known);
    auto *job = new QKeychain::ReadPasswordJob(_service); // deletes itself
    job->setKey(key);
    auto read = QtFuture::connect(job, &QKeychain::Job::finished).then([job](QKeychain::Job *) {
        Entry entry = job->error() ? Entry() : readEntry(job->binaryData());
        entry.isStoreMissing = job->error() && job->error() != QKeychain::EntryNotFound;
        return entry;
    });
    job->start();
    return read;
}

void Credentials::set(const QString &email, const QString &password)
{
    const QString key = email.toLower();
    QKeychain::Job *job;
    if (password.isEmpty()) {
        _known.remove(key);
        job = new QKeychain::DeletePasswordJob(_service);
    } else {
        const Entry entry{password, QDateTime::currentDateTimeUtc().addDays(kDaysWithoutCloud)};
        _known.insert(key, entry);
        const Json json
            = {{"password", jsonOf(password)}, {"expiry", jsonOf(entry.expiry.toString(Qt::ISODateWithMs))}};
        auto *write = new QKeychain::WritePasswordJob(_service);
        write->setBinaryData(dumpIndentedJson(json));
        job = write;
    }
    job->setKey(key);
    QObject::connect(job, &QKeychain::Job::finished, [](QKeychain::Job *job) {
        if (job->error() && job->error() != QKeychain::EntryNotFound)
            logError("App.Session", QStringLiteral("The key store answers: %1").arg(job->errorString()));
    });
    job->start();
}

} // namespace vardel
