#pragma once

#include <QDBusMessage>
#include <QHash>
#include <QVariantMap>
#include <functional>

// The system's Bluetooth service.
namespace vardel::bluez {

// Qt's Bluetooth classes wait for this service on the UI thread, from when they are made. Where a computer
// has no radio it does not run, elsewhere it may hang, and whoever calls it then is kept for 25 s: use them
// only while this is true. A service that has crashed is started meanwhile.
bool isRunning();

// A call that never starts the service: without it, there is an error at once.
QDBusMessage call(const QString &path, const QString &interface, const QString &method);

// Makes a call without waiting. Its answer, which may be an error, comes from the event loop.
void ask(const QDBusMessage &call, QObject *asker, std::function<void(const QDBusMessage &answer)> then);

// To be asked; its answer holds the properties of each device by its address, and its "Path".
QDBusMessage listDevices();
QHash<QString, QVariantMap> devices(const QDBusMessage &answer);

} // namespace vardel::bluez
