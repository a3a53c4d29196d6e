/*
 * Turns serial ports with a matching name into devices, and tells when their port goes away. Ports
 * that are there at the start and ports that come later both pass through add(), which keeps each
 * device by its path for the removal.
 */
#include "hardware/SerialDiscovery.h"

#include "hardware/Device.h"

namespace vardel {

SerialDiscovery::SerialDiscovery(
    SerialPortWatcher *ports, const QStringList &names, Make make, QObject *parent)
    : HardwareDiscovery(parent)
    , _ports(ports)
    , _names(names)
    , _make(std::move(make))
{
}

void SerialDiscovery::start()
{
    if (std::exchange(_isStarted, true))
        return;
    connect(_ports, &SerialPortWatcher::added, this, &SerialDiscovery::add);
    connect(_ports, &SerialPortWatcher::removed, this, [this](const SerialPort &port) {
        // Null for ports that were not a head's.
        if (Device *device = _devices.take(port.path))
            emit removed(device);
    });
    for (const SerialPort &port : _ports->ports())
        add(port);
    _ports->start();
}

void SerialDiscovery::add(const SerialPort &port)
{
    if (!_names.contains(port.name, Qt::CaseInsensitive))
        return;
    Device *device = _make(port.path);
    device->setParent(this);
    _devices.insert(port.path, device);
    emit added(device);
}

} // namespace vardel
