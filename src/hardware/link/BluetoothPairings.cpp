/*
 * Tells pairings that the user made from those that came about while the program was connected.
 * onConnected() notes the address if the system calls it paired by then, isPaired() leaves the
 * noted ones out, and the destructor unpairs them.
 */
#include "hardware/link/BluetoothPairings.h"

#include "hardware/link/Bluez.h"

#include <QBluetoothLocalDevice>
#include <QDBusConnection>

namespace vardel {

static bool isPairedWithSystem(const QString &address)
{
    if (!bluez::isRunning())
        return false;
    // This call waits for its answer, hence the check before it. An unknown address gives no
    // properties, and so false.
    const QVariantMap device
        = bluez::devices(QDBusConnection::systemBus().call(bluez::listDevices()))[address];
    // Some are called paired for as long as they are connected, though nothing of it is kept.
    return device.value("Bonded", device["Paired"]).toBool();
}

BluetoothPairings::~BluetoothPairings()
{
    if (_own.isEmpty() || !bluez::isRunning())
        return;
    QBluetoothLocalDevice radio;
    for (const QString &address : std::as_const(_own))
        radio.requestPairing(QBluetoothAddress(address), QBluetoothLocalDevice::Unpaired);
}

bool BluetoothPairings::isPaired(const QString &address) const
{
    return !_own.contains(address) && isPairedWithSystem(address);
}

void BluetoothPairings::onConnected(const QString &address)
{
    if (isPairedWithSystem(address))
        _own.insert(address);
}

} // namespace vardel
