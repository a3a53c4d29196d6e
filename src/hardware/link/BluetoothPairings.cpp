#include "hardware/link/BluetoothPairings.h"

#include "hardware/link/Bluez.h"

#include <QDBusConnection>
#include <QDBusObjectPath>

namespace vardel {

static QVariantMap deviceAt(const QString &address)
{
    return bluez::devices(QDBusConnection::systemBus().call(bluez::listDevices()))[address];
}

// Some are also called paired for as long as they are connected.
static bool isKept(const QVariantMap &device)
{
    return device.value("Bonded", device["Paired"]).toBool();
}

BluetoothPairings::~BluetoothPairings()
{
    for (const QString &address : std::as_const(_own))
        if (const QVariantMap device = deviceAt(address); isKept(device))
            QDBusConnection::systemBus().send(
                bluez::call(
                    qvariant_cast<QDBusObjectPath>(device["Adapter"]).path(), "org.bluez.Adapter1",
                    "RemoveDevice")
                << QVariant::fromValue(QDBusObjectPath(device["Path"].toString())));
}

bool BluetoothPairings::isPaired(const QString &address) const
{
    return !_own.contains(address) && isKept(deviceAt(address));
}

void BluetoothPairings::onConnected(const QString &address)
{
    if (isKept(deviceAt(address)))
        _own.insert(address);
}

} // namespace vardel
