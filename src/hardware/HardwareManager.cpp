/*
 * Keeps the list of heads that the discoveries find and lets one at a time be connected. A
 * discovery's added signal leads to addDevice, which listens to the head, lists it and may connect
 * it at once. The head's signals then pass through queued handlers, which emit the manager's own
 * signals and drop connection results and measurements that belong to another head than the
 * connected one. _connectedDevice is the state they share: connectTo sets it, and the handlers for
 * a cancelled, failed or ended connection clear it.
 */
#include "hardware/HardwareManager.h"

#include "core/InstalledFiles.h"
#include "core/Logger.h"
#include "hardware/BluetoothDiscovery.h"
#include "hardware/MockDiscovery.h"
#include "hardware/SerialDiscovery.h"
#include "hardware/link/BleLink.h"
#include "hardware/link/BluetoothWatcher.h"
#include "hardware/link/RfcommLink.h"
#include "hardware/link/SerialLink.h"
#include "hardware/link/SimulatedRadio.h"
#include "hardware/pelmar/PelmarDevice.h"
#include "hardware/pelmar/PelmarUsbLink.h"
#include "hardware/zarvo42/Zarvo42Device.h"
#include "hardware/zarvo4x/Zarvo4xDiscovery.h"

#include <QMetaMethod>

namespace vardel {

namespace {

const BleLink::Profile kPelmarProfile{
    QBluetoothUuid(QString("d776ffff-2541-829b-f84a-b2cef9a9f9ef")),
    QBluetoothUuid(QString("d776a001-2541-829b-f84a-b2cef9a9f9ef")),
    QBluetoothUuid(QString("d776a002-2541-829b-f84a-b2cef9a9f9ef")), false};

const BleLink::Profile kLaserMeterProfile{
    QBluetoothUuid(QString("3ab10100-f831-4395-b29d-570977d5bf94")),
    QBluetoothUuid(QString("3ab10101-f831-4395-b29d-570977d5bf94")),
    QBluetoothUuid(QString("3ab10109-f831-4395-b29d-570977d5bf94")), true};

// The deprecated discovery takes this many entries from the end of _discoveries, so this number
// and the order in setupDiscovery must change together.
constexpr int kPelmarDiscoveries = 2; // USB and Bluetooth

Link *classicLink(const QBluetoothDeviceInfo &info)
{
    // A simulated link takes precedence; null means that the real radio is used.
    Link *simulated = simulatedBluetoothLink(info);
    return simulated ? simulated : new RfcommLink(info.address());
}

Link *lowEnergyLink(const QBluetoothDeviceInfo &info, const BleLink::Profile &profile)
{
    Link *simulated = simulatedBluetoothLink(info);
    return simulated ? simulated : new BleLink(info, profile);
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
    // The discoveries made here share one watcher for the ports and one for the radio.
    auto *ports = new SerialPortWatcher(this);
    auto *radio = new BluetoothWatcher(this);
    // The radio rests while a head is connected, unless that is a replayed one, and is woken when
    // the connection ends.
    connect(this, &HardwareManager::connected, radio, [radio](const Device *device) {
        radio->setResting(device->connectionType() != HardwareConnectionType::Mock);
    });
    connect(this, &HardwareManager::disconnected, radio, [radio] { radio->setResting(false); });
    addDiscovery(new SerialDiscovery(ports, {"Trovi-Duo 4.2"}, [](const QString &path) {
        return new Zarvo42Device(new SerialLink(path, 115200));
    }));
    addDiscovery(new Zarvo4xDiscovery(
        ports, radio,
        {[](const QString &path) { return new SerialLink(path, 115200); }, classicLink,
         [](const QBluetoothDeviceInfo &info) { return lowEnergyLink(info, kLaserMeterProfile); }}));
    addDiscovery(new SerialDiscovery(ports, {"Pelmar", "FT230X Basic UART"}, [](const QString &path) {
        return new PelmarDevice(
            new PelmarUsbLink(new SerialLink(path, 600)), HardwareConnectionType::Usb, {});
    }));
    addDiscovery(new BluetoothDiscovery(radio, "Pelmar", [](const QBluetoothDeviceInfo &info) {
        return new PelmarDevice(
            lowEnergyLink(info, kPelmarProfile), HardwareConnectionType::Bluetooth,
            info.address().toString());
    }));
}

void HardwareManager::startDiscovery()
{
    // The discoveries are made on the first start only. One added earlier through addDiscovery
    // fills the list, and then those of setupDiscovery are not made.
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

void HardwareManager::startDeprecatedDiscovery()
{
    if (_discoveries.isEmpty())
        setupDiscovery();
    for (HardwareDiscovery *discovery : _discoveries.last(kPelmarDiscoveries))
        discovery->start();
}

void HardwareManager::stopDeprecatedDiscovery()
{
    // last() needs at least as many entries as it is asked for, so it must not be reached with an
    // empty list.
    if (!_discoveries.isEmpty())
        for (HardwareDiscovery *discovery : _discoveries.last(kPelmarDiscoveries))
            discovery->stop();
}

void HardwareManager::setupDebugMocks(const QString &devicesFolder)
{
    // Kept apart from _discoveries, so startDiscovery and stopDiscovery do not touch the replayed
    // heads. For a folder of one's own, this has to be called before startDebugMockDiscovery,
    // which otherwise sets up the default one.
    _mocks = new MockDiscovery(devicesFolder.isEmpty() ? installedFolder("devices") : devicesFolder, this);
    listenTo(_mocks);
}

void HardwareManager::startDebugMockDiscovery()
{
    if (!_mocks)
        setupDebugMocks();
    _mocks->start();
}

void HardwareManager::stopDebugMockDiscovery()
{
    if (_mocks)
        _mocks->stop();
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
    connect(discovery, &HardwareDiscovery::notification, this, [this](const Notification &notice) {
        // A discovery's notice belongs to no single head, hence the null device.
        emit notification(nullptr, notice);
    });
}

void HardwareManager::addDevice(Device *device)
{
    // Queued, so that a head that answers within the call cannot re-enter its caller.
    const auto on = [this, device](auto signal, auto handler) {
        connect(device, signal, this, handler, Qt::QueuedConnection);
    };
    on(&Device::beforeConnect, [=, this] {
        if (isSignalConnected(QMetaMethod::fromSignal(&HardwareManager::beforeConnect)))
            return emit beforeConnect(device);
        // No page is there that could ask the user. A replayed head needs no preparing; with any other one
        // the next head must not wait for an answer.
        if (device->connectionType() == HardwareConnectionType::Mock)
            return device->continueConnect();
        device->cancelConnect();
        emit connectFailure(device);
    });
    on(&Device::connectCancelled, [=, this] {
        // Unlike the results below, a cancellation is passed on for any head, but it frees the
        // place only if this head holds it.
        if (_connectedDevice == device)
            _connectedDevice = nullptr;
        emit connectCancelled(device);
        deleteIfGone(device);
    });
    on(&Device::connecting, [=, this] { emit connecting(device); });
    on(&Device::statusChanged, [=, this] { emit status(device); });
    on(&Device::notification, [=, this](const Notification &notice) { emit notification(device, notice); });
    on(&Device::connected, [=, this] {
        // As reports are queued, one may arrive when another head already holds the place; it is
        // then dropped. While no head holds it, concerns() lets the report through.
        if (!concerns(device))
            return;
        logDeviceEvent("Device.Connect", *device, true);
        emit connected(device);
    });
    on(&Device::connectFailure, [=, this] {
        if (!concerns(device))
            return;
        // Cleared before the signal, so a listener can connect the next head from within it.
        // deleteIfGone comes last: listeners still get a live device, and one they have just
        // connected again is kept.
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
    // The handlers above must be in place before this call, or early signals would be lost. Since
    // they are queued, hardwareAdded still goes out before anything this connection reports.
    if (device->capabilities().testFlag(HardwareCapability::ShouldAutoConnect)
        && device->connectionType() != HardwareConnectionType::Mock)
        connectTo(device);
    emit hardwareAdded(device);
}

void HardwareManager::removeDevice(Device *device)
{
    // A head that is not listed, such as one reported as removed twice, is ignored.
    if (!_devices.removeOne(device))
        return;
    emit hardwareRemoved(device);
    deleteIfGone(device);
}

// A head that is gone is kept until its link has reported the loss.
void HardwareManager::deleteIfGone(Device *device)
{
    // Called both when a head leaves the list and when its connection ends; whichever comes last
    // deletes it. deleteLater leaves the object alive until control is back in the event loop, as
    // callers may still be using it.
    if (device != _connectedDevice && !_devices.contains(device))
        device->deleteLater();
}

void HardwareManager::connectTo(Device *device)
{
    if (!device || _connectedDevice)
        return;
    // Taken before the head is asked, so a second connectTo is refused even while this one is
    // still connecting. The place stays taken until the head reports a cancellation, a failure or
    // the end of the connection.
    _connectedDevice = device;
    device->connectDevice();
}

} // namespace vardel
