/*
 * Turns the signals of the hardware manager, the Bluetooth adapter and the timers into one state
 * for the view, with changed as the signal for all of it. Connecting may pass through a question:
 * beforeConnect sets _asking, continueConnect() or cancelConnect() answers it, and the end of the
 * attempt clears it. A shot runs from measure() to endMeasuring(), with one timer for both of its
 * deadlines. The adapter is looked for again every 30 seconds.
 */
#include "ui/designer/LaserModel.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "hardware/link/Bluez.h"
#include "session/settings/AppSettings.h"

namespace vardel {

// A shot without an answer is shown as going on after 300 ms and given up 12 s later, so after
// 12.3 s in all.
static constexpr std::chrono::milliseconds kLongShot{300}, kLongestShot{12000};

LaserModel::LaserModel(HardwareManager &hardware, AppSettings &settings, QObject *parent)
    : QObject(parent)
    , _hardware(hardware)
    , _settings(settings)
{
    for (auto signal : {&HardwareManager::hardwareAdded, &HardwareManager::connecting})
        connect(&hardware, signal, this, &LaserModel::changed);
    connect(&hardware, &HardwareManager::beforeConnect, this, [this](Device *device) {
        _asking = device;
        // A new attempt starts clean: an earlier failure would otherwise still be shown beside the
        // new question.
        _isPrepared = _hasFailed = false;
        emit changed();
    });
    connect(&hardware, &HardwareManager::connectFailure, this, [this](const Device *device) {
        explainFailure(*device);
    });
    connect(&hardware, &HardwareManager::connected, this, &LaserModel::forgetFailure);
    for (auto signal :
         {&HardwareManager::hardwareRemoved, &HardwareManager::connected, &HardwareManager::connectCancelled,
          &HardwareManager::connectFailure, &HardwareManager::disconnected})
        connect(&hardware, signal, this, [this](const Device *device) {
            // Signals about another head leave the open question alone.
            if (device == _asking)
                _asking = nullptr;
            emit changed();
        });
    _measuring.setSingleShot(true);
    connect(&_measuring, &QTimer::timeout, this, [this] {
        // The first timeout finds the flag unset and only shows that the shot takes long; the
        // second one ends the wait.
        if (_isMeasuring) // some refused shots are never told of
            return endMeasuring();
        _isMeasuring = true;
        _measuring.start(kLongestShot);
        emit changed();
    });
    for (auto signal : {&HardwareManager::disconnected, &HardwareManager::connectFailure})
        connect(&hardware, signal, this, &LaserModel::endMeasuring);
    connect(&hardware, &HardwareManager::measurement, this, &LaserModel::endMeasuring);
    connect(&hardware, &HardwareManager::notification, this, &LaserModel::endMeasuring);
    connect(&settings.hardware, &SettingsGroup::changed, this, &LaserModel::changed);
    connect(&_nextLook, &QTimer::timeout, this, &LaserModel::lookForRadio);
    _nextLook.start(std::chrono::seconds(30));
    lookForRadio();
}

LaserModel::~LaserModel()
{
    if (_asking)
        _asking->cancelConnect(); // nobody is there to prepare it
}

Device *LaserModel::device() const
{
    Device *device = _hardware.connectedDevice();
    // The manager can name a device whose connection is not up yet. state() shows that case as
    // connecting.
    return device && device->isConnected() ? device : nullptr;
}

// It may be plugged in later, and Qt knows only the one that was there when it was asked.
void LaserModel::lookForRadio()
{
    const bool isRunning = bluez::isRunning();
    // A valid adapter is kept, and with it the connection to its signal.
    if (isRunning && _radio && _radio->isValid())
        return;
    // Destroying the old adapter also drops its connection, so readRadio() is not called twice for
    // one change.
    _radio.reset(isRunning ? new QBluetoothLocalDevice : nullptr);
    if (isRunning)
        connect(_radio.get(), &QBluetoothLocalDevice::hostModeStateChanged, this, &LaserModel::readRadio);
    readRadio();
}

void LaserModel::readRadio()
{
    const bool isThere = _radio && _radio->isValid();
    // A missing adapter does not count as switched off, so state() goes on to the found or
    // searching text.
    const bool isOff = isThere && _radio->hostMode() == QBluetoothLocalDevice::HostPoweredOff;
    if (isThere)
        logEvent("System.Event", {{"Bluetooth", isOff ? "Disabled" : "Enabled"}});
    // This also runs on each look that finds no valid adapter, so the view is told only of a real
    // change.
    if (std::exchange(_isRadioOff, isOff) != isOff)
        emit changed();
}

void LaserModel::explainFailure(const Device &device)
{
    // With the warning turned off in the settings, hasFailed() stays false and the view learns
    // only that the attempt is over.
    if (!_settings.general.get<bool>("hardwareDeviceNotConnectedWarningEnabled"))
        return;
    const bool isLocked
        = device.hardwareType() == HardwareType::Zarvo40 || device.hardwareType() == HardwareType::Zarvo41;
    _failedName = displayName(device);
    // The text holds one hint per line.
    _failureHints = textOf(isLocked ? "Laser_HintsLocked" : "Laser_Hints").split('\n');
    _hasFailed = true;
    emit changed();
}

void LaserModel::forgetFailure()
{
    if (std::exchange(_hasFailed, false))
        emit changed();
}

QStringList LaserModel::takenNames() const
{
    QStringList names;
    for (const QVariant &name : _settings.hardware.get<QVariantMap>("renamedDevices"))
        names << name.toString();
    return names;
}

void LaserModel::rename(const QString &name)
{
    const Device *connected = device();
    if (!connected)
        return;
    auto names = _settings.hardware.get<QVariantMap>("renamedDevices");
    // The old entry goes first, so an empty name or the head's own identifier leaves none behind.
    // With the identifier "A1", the name "Saw" stores A1 with Saw, while "" or "A1" just removes
    // it.
    names.remove(connected->identifier());
    if (!name.isEmpty() && name != connected->identifier())
        names[connected->identifier()] = name;
    _settings.hardware.set("renamedDevices", names);
}

QString LaserModel::displayName(const Device &device) const
{
    const QString name = device.identifier();
    return _settings.hardware.get<QVariantMap>("renamedDevices").value(name, name).toString();
}

QList<Device *> LaserModel::choices() const
{
    // The list is empty as soon as the manager has a device, even one that is still connecting.
    QList<Device *> devices = _hardware.connectedDevice() ? QList<Device *>() : _hardware.devices();
    // Stable, so both groups keep their order: if only B of A, B, C is renamed, the result is B,
    // A, C.
    std::stable_partition(devices.begin(), devices.end(), [this](const Device *device) {
        return displayName(*device) != device->identifier();
    });
    return devices;
}

static QString iconOf(const Device &device, const char *bluetooth)
{
    return device.connectionType() == HardwareConnectionType::Usb ? "usb" : bluetooth;
}

QVariantList LaserModel::devices() const
{
    QVariantList devices;
    for (const Device *device : choices())
        devices << QVariantMap{{"name", displayName(*device)}, {"icon", iconOf(*device, "bluetooth")}};
    return devices;
}

QString LaserModel::state() const
{
    if (const Device *connected = device())
        return displayName(*connected);
    // The order decides: an attempt under way goes before a radio that is off, and that before
    // heads that were found earlier.
    return textOf(
        _hardware.connectedDevice() ? "Laser_Connecting"
            : isRadioOff()          ? "Laser_RadioOff"
            : isFound()             ? "Laser_Disconnected"
                                    : "Laser_Searching");
}

QString LaserModel::icon() const
{
    const Device *connected = device();
    return connected   ? iconOf(*connected, "bluetooth_connected")
        : isRadioOff() ? "bluetooth_disabled"
                       : "link_off";
}

void LaserModel::connectTo(int index)
{
    // The index is looked up in a list built anew by choices(), which devices() uses too, so both
    // have the same order.
    _hardware.connectTo(choices().value(index));
}

QString LaserModel::preparation() const
{
    if (!_asking)
        return {};
    return textOf(_asking->hardwareType() == HardwareType::Zarvo41 ? "Laser_Prepare41" : "Laser_Prepare40");
}

void LaserModel::continueConnect()
{
    // Set and told before the device goes on, so the view has left the instructions when an answer
    // comes.
    _isPrepared = true;
    emit changed();
    if (_asking)
        _asking->continueConnect();
}

void LaserModel::cancelConnect()
{
    // Cleared before the call, so a connectCancelled sent during it finds no question left.
    if (const auto asking = std::exchange(_asking, nullptr))
        asking->cancelConnect();
    emit changed();
}

void LaserModel::disconnectDevice()
{
    if (Device *connected = device())
        connected->disconnectDevice();
}

void LaserModel::measure()
{
    if (Device *connected = device()) {
        // Once a shot is shown as long, another one gets the long deadline at once; after 300 ms
        // the timeout would take it for given up. The timer starts before the shot, so that an
        // early answer can stop it.
        _measuring.start(_isMeasuring ? kLongestShot : kLongShot);
        connected->measure();
    }
}

void LaserModel::endMeasuring()
{
    _measuring.stop();
    // Most shots end before they are shown as long, and then there is nothing to tell the view.
    if (std::exchange(_isMeasuring, false))
        emit changed();
}

} // namespace vardel
