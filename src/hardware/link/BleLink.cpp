/*
 * Opens a Bluetooth LE connection in steps, each begun by the signal that ends the one before:
 * connect, discover services, discover the details of one service, switch its reports on. Only
 * then is the link open and opened() sent. One time limit covers all the steps, and whatever goes
 * wrong on the way or later ends in fail(), which closes the link and sends closed(). Writes that
 * the system can't take yet wait in send() and are tried again.
 */
#include "hardware/link/BleLink.h"

#include "core/Logger.h"
#include "hardware/link/Bluez.h"

namespace vardel {

BleLink::BleLink(const QBluetoothDeviceInfo &device, const Profile &profile, QObject *parent)
    : Link(parent)
    , _device(device)
    , _profile(profile)
{
    _timeLimit.setSingleShot(true);
    _timeLimit.setInterval(20000);
    connect(&_timeLimit, &QTimer::timeout, this, [this] { fail("Not in reach"); });
}

BleLink::~BleLink()
{
    close();
}

void BleLink::open()
{
    // Ends an earlier session first, so that its controller and service can't signal into the new
    // one.
    close();
    if (!bluez::isRunning())
        return fail("No Bluetooth");
    _controller = QLowEnergyController::createCentral(_device, this);
    connect(
        _controller, &QLowEnergyController::connected, _controller, &QLowEnergyController::discoverServices);
    connect(_controller, &QLowEnergyController::discoveryFinished, this, &BleLink::openService);
    connect(_controller, &QLowEnergyController::disconnected, this, [this] { fail("Session Ended"); });
    connect(_controller, &QLowEnergyController::errorOccurred, this, [this] {
        fail(_controller->errorString());
    });
    _timeLimit.start();
    _controller->connectToDevice();
}

void BleLink::openService()
{
    _service = _controller->createServiceObject(_profile.service, this);
    if (!_service)
        return fail("Its measuring service is missing");
    connect(_service, &QLowEnergyService::stateChanged, this, [this](QLowEnergyService::ServiceState state) {
        if (state == QLowEnergyService::RemoteServiceDiscovered)
            listen();
    });
    connect(_service, &QLowEnergyService::errorOccurred, this, &BleLink::onServiceError);
    // A write without response is not confirmed by characteristicWritten, so an incoming value
    // counts as a sign of life, too.
    for (auto signal : {&QLowEnergyService::characteristicWritten, &QLowEnergyService::characteristicChanged})
        connect(_service, signal, this, [this] { _failedWrites = 0; });
    connect(
        _service, &QLowEnergyService::characteristicChanged, this,
        [this](const QLowEnergyCharacteristic &characteristic, const QByteArray &value) {
            if (characteristic.uuid() == _profile.reports)
                emit received(value);
        });
    // The descriptor is written last of all, and its confirmation means that reports will come. A
    // further confirmation must not send opened() again.
    connect(_service, &QLowEnergyService::descriptorWritten, this, [this] {
        if (std::exchange(_isOpen, true))
            return;
        _timeLimit.stop();
        emit opened();
    });
    // The values themselves are not read, which spares a round trip for each.
    _service->discoverDetails(QLowEnergyService::SkipValueDiscovery);
}

void BleLink::listen()
{
    const QLowEnergyDescriptor configuration
        = _service->characteristic(_profile.reports).clientCharacteristicConfiguration();
    // Both characteristics are checked here, so that send() can rely on the one for commands.
    if (!configuration.isValid() || !_service->characteristic(_profile.commands).isValid())
        return fail("Its measuring service is incomplete");
    _service->writeDescriptor(
        configuration,
        _profile.isConfirmed ? QLowEnergyCharacteristic::CCCDEnableIndication
                             : QLowEnergyCharacteristic::CCCDEnableNotification);
}

void BleLink::onServiceError(QLowEnergyService::ServiceError error)
{
    // A failed write is forgiven twice; the third in a row ends the link. Two failures, a success
    // and another failure leave the count at 1. Other errors end it at once.
    if (error != QLowEnergyService::CharacteristicWriteError)
        return fail("Service error " + QString::number(error));
    logInfo("Device.Ble", "Could not write", {{"device", _device.address().toString()}});
    if (++_failedWrites == 3)
        fail("Write Failure");
}

bool BleLink::write(const QByteArray &bytes)
{
    // Sending may fail the link and close it, so the state is read afterwards. True can also mean
    // that the bytes are still waiting for their turn.
    send(bytes, QDeadlineTimer(10000));
    return _isOpen;
}

// What the service is too busy for it gets a moment later.
void BleLink::send(const QByteArray &bytes, QDeadlineTimer patience)
{
    if (!_isOpen)
        return;
    // Tried again every 50 ms with the same deadline, so the wait is 10 s in all and not for each
    // try. When it is over, this counts as one failed write. The service is the timer's context: a
    // waiting write ends with it and does not reach a later session.
    if (!bluez::isRunning()) {
        if (patience.hasExpired())
            return onServiceError(QLowEnergyService::CharacteristicWriteError);
        return QTimer::singleShot(50, _service, [this, bytes, patience] { send(bytes, patience); });
    }
    _service->writeCharacteristic(
        _service->characteristic(_profile.commands), bytes,
        _profile.isConfirmed ? QLowEnergyService::WriteWithResponse
                             : QLowEnergyService::WriteWithoutResponse);
}

void BleLink::close()
{
    _timeLimit.stop();
    _isOpen = false;
    _failedWrites = 0;
    // Not deleted at once: this may run within one of their signals.
    if (_service) {
        // Disconnected before the controller hangs up: otherwise our own hanging up would come
        // back as "Session Ended".
        _service->disconnect(this);
        std::exchange(_service, nullptr)->deleteLater();
    }
    if (_controller) {
        _controller->disconnect(this);
        _controller->disconnectFromDevice();
        std::exchange(_controller, nullptr)->deleteLater();
    }
}

void BleLink::fail(const QString &reason)
{
    logError("Device.Ble", reason, {{"device", _device.address().toString()}});
    // Closed before the signal, so that whoever receives it may open the link again right away.
    close();
    emit closed(reason);
}

} // namespace vardel
