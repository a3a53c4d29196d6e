/*
 * Runs one search after another, with a single-shot timer for the pause between them. Each pass
 * reports the simulated devices, then starts the agent, and at its end sends the addresses it has
 * seen and sets the timer again. All findings go through report(), which lets each address through
 * once a pass. If Bluetooth is missing or fails, endWithout() decides when to try again.
 */
#include "hardware/link/BluetoothWatcher.h"

#include "core/Logger.h"
#include "hardware/link/Bluez.h"
#include "hardware/link/SimulatedRadio.h"

namespace vardel {

using namespace std::chrono_literals;

BluetoothWatcher::BluetoothWatcher(QObject *parent)
    : QObject(parent)
{
    _nextPass.setSingleShot(true);
    connect(&_nextPass, &QTimer::timeout, this, &BluetoothWatcher::pass);
}

void BluetoothWatcher::start()
{
    // Nothing to do while a pass is waiting or running. The first one comes from the event loop,
    // so no signal is sent before start() returns.
    if (!_nextPass.isActive() && !(_agent && _agent->isActive()))
        _nextPass.start(0s);
}

void BluetoothWatcher::pass()
{
    _seen.clear();
    for (const QBluetoothDeviceInfo &device : simulatedBluetoothDevices())
        report(device);
    if (!bluez::isRunning())
        return endWithout("its service does not answer");
    if (!_agent) {
        using Agent = QBluetoothDeviceDiscoveryAgent;
        _agent = new Agent(this);
        _agent->setLowEnergyDiscoveryTimeout(10000);
        // The system also lists devices that it remembers; those in reach have a signal.
        const auto reportNear = [this](const QBluetoothDeviceInfo &device) {
            if (device.rssi() != 0)
                report(device);
        };
        connect(_agent, &Agent::deviceDiscovered, this, reportNear);
        // A remembered device may be listed without a signal at first and get one later in the
        // same pass.
        connect(_agent, &Agent::deviceUpdated, this, reportNear);
        connect(_agent, &Agent::finished, this, [this] {
            _isMissingLogged = false;
            emit passed(_seen);
            _nextPass.start(_pause);
        });
        connect(_agent, &Agent::errorOccurred, this, [this] { endWithout(_agent->errorString()); });
    }
    _agent->start();
    reportConnected();
}

// A head that is still connected since the program crashed has no signal.
void BluetoothWatcher::reportConnected()
{
    bluez::ask(bluez::listDevices(), this, [this](const QDBusMessage &answer) {
        const auto known = bluez::devices(answer);
        // The answer comes later, when the search may have been stopped or be over; it is then
        // ignored.
        if (_agent->isActive())
            for (const QBluetoothDeviceInfo &device : _agent->discoveredDevices())
                if (known[device.address().toString()]["Connected"].toBool())
                    report(device);
    });
}

void BluetoothWatcher::endWithout(const QString &reason)
{
    // Logged once, until a pass has finished properly again.
    if (!std::exchange(_isMissingLogged, true))
        logError("Device.Discovery", "No Bluetooth: " + reason);
    // Without simulated devices there is no passed(): a search that could not take place says
    // nothing about which devices are gone. With them the pass counts, and the usual pace is kept.
    if (!qEnvironmentVariableIsSet("VARDEL_SIM_BLUETOOTH"))
        return _nextPass.start(30s);
    emit passed(_seen);
    _nextPass.start(_pause);
}

void BluetoothWatcher::stop()
{
    _nextPass.stop();
    // A stopped agent does not send finished(), so this pass ends without passed() and sets no
    // timer.
    if (_agent && _agent->isActive())
        _agent->stop();
}

void BluetoothWatcher::setResting(bool isResting)
{
    _pause = isResting ? 60s : 1s;
    // Shortens a pause that is under way but does not lengthen it: with 40 s left of 60, an end of
    // resting brings the next pass in 1 s.
    if (_nextPass.isActive() && _nextPass.remainingTimeAsDuration() > _pause)
        _nextPass.start(_pause);
}

void BluetoothWatcher::report(const QBluetoothDeviceInfo &device)
{
    const QString address = device.address().toString();
    if (_seen.contains(address))
        return;
    _seen.insert(address);
    emit found(device);
}

} // namespace vardel
