#include "ui/designer/LaserModel.h"

#include "core/TextOf.h"
#include "session/settings/AppSettings.h"

namespace vardel {

LaserModel::LaserModel(HardwareManager &hardware, const AppSettings &settings, QObject *parent)
    : QObject(parent)
    , _hardware(hardware)
    , _settings(settings)
{
    for (auto signal :
         {&HardwareManager::hardwareAdded, &HardwareManager::hardwareRemoved, &HardwareManager::connecting,
          &HardwareManager::connected, &HardwareManager::connectCancelled, &HardwareManager::connectFailure,
          &HardwareManager::disconnected})
        connect(&hardware, signal, this, &LaserModel::changed);
    connect(&settings.hardware, &SettingsGroup::changed, this, &LaserModel::changed);
}

Device *LaserModel::device() const
{
    Device *device = _hardware.connectedDevice();
    return device && device->isConnected() ? device : nullptr;
}

QString LaserModel::displayName(const Device &device) const
{
    const QString name = device.identifier();
    return _settings.hardware.get<QVariantMap>("renamedDevices").value(name, name).toString();
}

QList<Device *> LaserModel::choices() const
{
    QList<Device *> devices = _hardware.connectedDevice() ? QList<Device *>() : _hardware.devices();
    std::stable_partition(devices.begin(), devices.end(), [this](const Device *device) {
        return displayName(*device) != device->identifier();
    });
    return devices;
}

QStringList LaserModel::devices() const
{
    QStringList names;
    for (const Device *device : choices())
        names << displayName(*device);
    return names;
}

QString LaserModel::state() const
{
    if (const Device *connected = device())
        return displayName(*connected);
    return textOf(
        _hardware.connectedDevice() ? "Laser_Connecting"
            : isFound()             ? "Laser_Disconnected"
                                    : "Laser_Searching");
}

QString LaserModel::icon() const
{
    const Device *connected = device();
    if (!connected)
        return "link_off";
    return connected->connectionType() == HardwareConnectionType::Usb ? "usb" : "bluetooth_connected";
}

void LaserModel::connectTo(int index)
{
    _hardware.connectTo(choices().value(index));
}

void LaserModel::disconnectDevice()
{
    if (Device *connected = device())
        connected->disconnectDevice();
}

void LaserModel::measure()
{
    if (Device *connected = device())
        connected->measure();
}

} // namespace vardel
