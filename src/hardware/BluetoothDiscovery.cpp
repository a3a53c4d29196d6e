/*
 * Turns what a Bluetooth watcher reports into heads of one name. A found address gets one device,
 * made by _make and kept in _found; after each pass removeMissing counts the absent ones and
 * announces those that are gone, without deleting them.
 */
#include "hardware/BluetoothDiscovery.h"

#include "hardware/Device.h"
#include "hardware/link/BluetoothWatcher.h"

namespace vardel {

BluetoothDiscovery::BluetoothDiscovery(
    BluetoothWatcher *watcher, const QString &name, Make make, QObject *parent)
    : HardwareDiscovery(parent)
    , _watcher(watcher)
    , _name(name)
    , _make(std::move(make))
{
    connect(watcher, &BluetoothWatcher::found, this, &BluetoothDiscovery::add);
    connect(watcher, &BluetoothWatcher::passed, this, &BluetoothDiscovery::removeMissing);
}

void BluetoothDiscovery::start()
{
    _watcher->start();
}

void BluetoothDiscovery::stop()
{
    _watcher->stop();
}

void BluetoothDiscovery::add(const QBluetoothDeviceInfo &info)
{
    const QString address = info.address().toString();
    if (info.name().compare(_name, Qt::CaseInsensitive) != 0 || _found.contains(address))
        return;
    Device *device = _make(info);
    device->setParent(this);
    _found.insert(address, {device});
    emit added(device);
}

void BluetoothDiscovery::removeMissing(const QSet<QString> &addresses)
{
    // Counts as it tests, so it may run only once per head and pass. Being seen or not being idle
    // resets the count; the second miss in a row removes the head.
    const auto isGone = [&](auto it) {
        const bool isHere = addresses.contains(it.key()) || !it->device->isIdle();
        it->missed = isHere ? 0 : it->missed + 1;
        return it->missed == 2;
    };
    for (auto it = _found.begin(); it != _found.end();) {
        Device *device = it->device;
        if (!isGone(it)) {
            ++it;
            continue;
        }
        it = _found.erase(it);
        emit removed(device);
    }
}

} // namespace vardel
