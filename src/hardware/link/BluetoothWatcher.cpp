#include "hardware/link/BluetoothWatcher.h"

#include "core/Logger.h"
#include "hardware/link/SimulatedRadio.h"

namespace vardel {

using namespace std::chrono_literals;

BluetoothWatcher::BluetoothWatcher(QObject *parent)
    : QObject(parent)
{
    _nextPass.setSingleShot(true);
    connect(&_nextPass, &QTimer::timeout, this, [this] {
        _seen.clear();
        for (const QBluetoothDeviceInfo &device : simulatedBluetoothDevices())
            report(device);
        _agent->start();
    });
}

void BluetoothWatcher::start()
{
    if (!_agent) { // made late: it asks the system for its radio
        using Agent = QBluetoothDeviceDiscoveryAgent;
        _agent = new Agent(this);
        _agent->setLowEnergyDiscoveryTimeout(10000);
        connect(_agent, &Agent::deviceDiscovered, this, &BluetoothWatcher::report);
        connect(_agent, &Agent::deviceUpdated, this, &BluetoothWatcher::report);
        connect(_agent, &Agent::finished, this, [this] {
            _isMissingLogged = false;
            emit passed(_seen);
            _nextPass.start(_pause);
        });
        connect(_agent, &Agent::errorOccurred, this, [this] {
            if (!std::exchange(_isMissingLogged, true))
                logError("Device.Discovery", "No Bluetooth: " + _agent->errorString());
            if (!qEnvironmentVariableIsSet("VARDEL_SIM_BLUETOOTH"))
                return _nextPass.start(30s);
            emit passed(_seen);
            _nextPass.start(_pause);
        });
    }
    if (!_agent->isActive() && !_nextPass.isActive())
        _nextPass.start(0s);
}

void BluetoothWatcher::stop()
{
    _nextPass.stop();
    if (_agent && _agent->isActive())
        _agent->stop();
}

void BluetoothWatcher::setResting(bool isResting)
{
    _pause = isResting ? 60s : 1s;
    if (_nextPass.isActive() && _nextPass.remainingTimeAsDuration() > _pause)
        _nextPass.start(_pause);
}

void BluetoothWatcher::report(const QBluetoothDeviceInfo &device)
{
    // The system also lists devices that it remembers; those in reach have a signal.
    const QString address = device.address().toString();
    if (device.rssi() == 0 || _seen.contains(address))
        return;
    _seen.insert(address);
    emit found(device);
}

} // namespace vardel
