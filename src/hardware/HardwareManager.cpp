#include "hardware/HardwareManager.h"

#include "core/Logger.h"
#include "hardware/BluetoothDiscovery.h"
#include "hardware/SerialDiscovery.h"
#include "hardware/link/BleLink.h"
#include "hardware/link/BluetoothWatcher.h"
#include "hardware/link/SerialLink.h"
#include "hardware/pelmar/PelmarDevice.h"
#include "hardware/pelmar/PelmarMockDiscovery.h"
#include "hardware/pelmar/PelmarUsbLink.h"
#include "hardware/zarvo42/Zarvo42Device.h"

#include <QCoreApplication>
#include <QDir>

namespace vardel {

namespace {

const BleLink::Profile kPelmarProfile{
    QBluetoothUuid(QString("d776ffff-2541-829b-f84a-b2cef9a9f9ef")),
    QBluetoothUuid(QString("d776a001-2541-829b-f84a-b2cef9a9f9ef")),
    QBluetoothUuid(QString("d776a002-2541-829b-f84a-b2cef9a9f9ef")), false};

// Sample files beside the program in the build folder, or installed with it.
QString installedDevicesFolder()
{
    const QDir program = QCoreApplication::applicationDirPath();
    for (const char *folder : {"devices", "../devices", "../share/vardel/devices"})
        if (program.exists(folder))
            return program.filePath(folder);
    return program.filePath("devices");
}

void logDeviceEvent(const char *name, const Device &device, bool withVersions)
{
    LogProperties properties{{"Model", device.modelName()}, {"Connection", nameOf(device.connectionType())}};
    if (withVersions)
        properties << std::pair{"HardwareVersion", device.information().hardwareVersion}
                   << std::pair{"SoftwareVersion", device.information().softwareVersion};
    logEvent(name, properties);
}

} // namespace

HardwareManager::HardwareManager(QObject *parent)
    : QObject(parent)
{
}

HardwareManager::~HardwareManager() = default;

void HardwareManager::setupDiscovery()
{
    auto *ports = new SerialPortWatcher(this);
    auto *radio = new BluetoothWatcher(this);
    addDiscovery(new SerialDiscovery(ports, {"Trovi-Duo 4.2"}, [](const QString &path) {
        return new Zarvo42Device(new SerialLink(path, 115200));
    }));
    addDiscovery(new SerialDiscovery(ports, {"Pelmar", "FT230X Basic UART"}, [](const QString &path) {
        return new PelmarDevice(
            new PelmarUsbLink(new SerialLink(path, 600)), HardwareConnectionType::Usb, {});
    }));
    addDiscovery(new BluetoothDiscovery(radio, "Pelmar", [](const QBluetoothDeviceInfo &info) {
        return new PelmarDevice(
            new BleLink(info, kPelmarProfile), HardwareConnectionType::Bluetooth, info.address().toString());
    }));
}

void HardwareManager::startDiscovery()
{
    if (_discoveries.isEmpty())
        setupDiscovery();
    for (HardwareDiscovery *discovery : _discoveries)
        discovery->start();
}

void HardwareManager::stopDiscovery()
{
    for (HardwareDiscovery *discovery : _discoveries)
        discovery->stop();
}

void HardwareManager::setupDebugMocks(const QString &devicesFolder)
{
    const QString folder = devicesFolder.isEmpty() ? installedDevicesFolder() : devicesFolder;
    _mockDiscoveries = {new PelmarMockDiscovery(folder, this)};
    for (HardwareDiscovery *discovery : _mockDiscoveries)
        listenTo(discovery);
}

void HardwareManager::startDebugMockDiscovery()
{
    for (HardwareDiscovery *discovery : _mockDiscoveries)
        discovery->start();
}

void HardwareManager::addDiscovery(HardwareDiscovery *discovery)
{
    discovery->setParent(this);
    _discoveries << discovery;
    listenTo(discovery);
}

void HardwareManager::listenTo(HardwareDiscovery *discovery)
{
    connect(discovery, &HardwareDiscovery::added, this, &HardwareManager::addDevice);
    connect(discovery, &HardwareDiscovery::removed, this, &HardwareManager::removeDevice);
}

void HardwareManager::addDevice(Device *device)
{
    // Queued, so that a head that answers within the call cannot re-enter its caller.
    const auto on = [this, device](auto signal, auto handler) {
        connect(device, signal, this, handler, Qt::QueuedConnection);
    };
    on(&Device::beforeConnect, [=, this] { emit beforeConnect(device); });
    on(&Device::connecting, [=, this] { emit connecting(device); });
    on(&Device::statusChanged, [=, this] { emit status(device); });
    on(&Device::notification, [=, this](const Notification &notice) { emit notification(device, notice); });
    on(&Device::connected, [=, this] {
        if (!concerns(device))
            return;
        logDeviceEvent("Device.Connect", *device, true);
        emit connected(device);
    });
    on(&Device::connectFailure, [=, this] {
        if (!concerns(device))
            return;
        _connectedDevice = nullptr;
        logDeviceEvent("Device.ConnectFailure", *device, false);
        emit connectFailure(device);
        deleteIfGone(device);
    });
    on(&Device::disconnected, [=, this] {
        if (!concerns(device))
            return;
        _connectedDevice = nullptr;
        logDeviceEvent("Device.Disconnect", *device, true);
        emit disconnected(device);
        deleteIfGone(device);
    });
    on(&Device::measured,
       [=, this](
           const Measurement &reading, const ConfigurationSession &session,
           const DeviceInformation &information) {
           if (concerns(device))
               emit measurement(device, reading, session, information);
       });

    _devices << device;
    if (device->capabilities().testFlag(HardwareCapability::ShouldAutoConnect)
        && device->connectionType() != HardwareConnectionType::Mock)
        connectTo(device);
    emit hardwareAdded(device);
}

void HardwareManager::removeDevice(Device *device)
{
    if (!_devices.removeOne(device))
        return;
    emit hardwareRemoved(device);
    deleteIfGone(device);
}

// A head that is gone is kept until its link has reported the loss.
void HardwareManager::deleteIfGone(Device *device)
{
    if (device != _connectedDevice && !_devices.contains(device))
        device->deleteLater();
}

void HardwareManager::connectTo(Device *device)
{
    if (!device || _connectedDevice)
        return;
    _connectedDevice = device;
    device->connectDevice();
}

} // namespace vardel
