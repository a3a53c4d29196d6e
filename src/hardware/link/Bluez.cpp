/*
 * Talks to the system's Bluetooth service over D-Bus. isRunning() finds out whether it is
 * registered and answers a ping; call() builds messages for it and ask() sends them without
 * waiting. listDevices() and devices() belong together: one is the question, the other turns its
 * answer into properties by address.
 */
#include "hardware/link/Bluez.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>
#include <QDir>
#include <QThread>

namespace vardel::bluez {

static const QString kService = QStringLiteral("org.bluez");

// One that hangs is waited for once: its ping stays open until it goes on or ends.
static bool answers(const QDBusConnection &system)
{
    // Shared by all callers, and finished as long as nothing was sent. A ping that is still open
    // gives false at once; otherwise a new one is sent and waited for, about 300 ms at most. It
    // has no time limit of its own, because running into one would finish it and look like an
    // answer.
    static QDBusPendingReply<> ping;
    if (ping.isFinished()) {
        ping = system.asyncCall(call("/", "org.freedesktop.DBus.Peer", "Ping"), INT_MAX);
        for (int ms = 0; ms < 300 && !ping.isFinished(); ++ms)
            QThread::msleep(1);
    }
    return ping.isFinished();
}

bool isRunning()
{
    const QDBusConnection system = QDBusConnection::systemBus();
    if (!system.isConnected())
        return false;
    if (system.interface()->isServiceRegistered(kService))
        return answers(system);
    // The start is merely asked for, so the result is false this time; a later call finds the
    // service registered.
    if (!QDir(QStringLiteral("/sys/class/bluetooth")).isEmpty()) // there is a radio
        system.interface()->asyncCall(QStringLiteral("StartServiceByName"), kService, 0u);
    return false;
}

QDBusMessage call(const QString &path, const QString &interface, const QString &method)
{
    QDBusMessage call = QDBusMessage::createMethodCall(kService, path, interface, method);
    call.setAutoStartService(false);
    return call;
}

void ask(const QDBusMessage &call, QObject *asker, std::function<void(const QDBusMessage &)> then)
{
    // The watcher belongs to the asker: if that is deleted first, the answer is dropped and its
    // function is not called.
    auto *watcher = new QDBusPendingCallWatcher(QDBusConnection::systemBus().asyncCall(call), asker);
    QObject::connect(watcher, &QDBusPendingCallWatcher::finished, asker, [watcher, then = std::move(then)] {
        watcher->deleteLater();
        then(watcher->reply());
    });
}

QDBusMessage listDevices()
{
    return call("/", "org.freedesktop.DBus.ObjectManager", "GetManagedObjects");
}

QHash<QString, QVariantMap> devices(const QDBusMessage &answer)
{
    using Objects = QMap<QDBusObjectPath, QMap<QString, QVariantMap>>;
    QHash<QString, QVariantMap> devices;
    // An error does not hold such a map and gives an empty result.
    const auto objects = qdbus_cast<Objects>(answer.arguments().value(0));
    for (auto object = objects.begin(); object != objects.end(); ++object) {
        QVariantMap device = object->value("org.bluez.Device1");
        const QString address = device["Address"].toString();
        // Objects that are not devices, such as the radios themselves, have no address here and
        // are left out.
        if (address.isEmpty() || devices.contains(address)) // of two radios Qt uses the first one, too
            continue;
        device["Path"] = object.key().path();
        devices[address] = device;
    }
    return devices;
}

} // namespace vardel::bluez
