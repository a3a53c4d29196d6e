/*
 * Runs a laser meter and an encoder box as one head, taking a turn from the shared queue for each
 * connection attempt and each shot. Connecting waits for the turn, asks through beforeConnect(),
 * and after continueConnect() opens the box and then the meter. A shot reads the box, the meter
 * and the box again, each step started by the answer to the one before, and finishShot() gives the
 * turn back. Several heads may share a part, so signals from the parts also reach heads that did
 * not ask.
 */
#include "hardware/zarvo4x/Zarvo4xDevice.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "hardware/zarvo4x/EncoderBox.h"
#include "hardware/zarvo4x/LaserMeter.h"

#include <cmath>

namespace vardel {

using namespace std::chrono_literals;

const Zarvo4xModel kZarvo40{
    HardwareType::Zarvo40, HardwareConnectionType::BtClassicUsbCombo, "4.0.0", "BT-USB", 2.84, 2.465};
const Zarvo4xModel kZarvo41{
    HardwareType::Zarvo41, HardwareConnectionType::BleUsbCombo, "4.1.0", "BLE-USB", 2.714, 2.282};

static double centimetres(double inches)
{
    return inches * 2.54f; // the heads were calibrated with the factor in single precision
}

Zarvo4xDevice::Zarvo4xDevice(
    const Zarvo4xModel &model, LaserMeter *meter, EncoderBox *box, OperationQueue *operations,
    QObject *parent, const Zarvo4xTimeLimits &limits)
    : Device(parent)
    , _model(model)
    , _meter(meter)
    , _box(box)
    , _operations(operations)
{
    _modelName = "Trovi-Duo";
    _imageResource = "device_troviduo_connected.png";
    _connectionType = model.connectionType;
    _hardwareType = model.hardwareType;
    _capabilities = {HardwareCapability::Session, HardwareCapability::ShouldAutoConnect};

    _distanceLimit.setSingleShot(true);
    _distanceLimit.setInterval(limits.distance);
    connect(&_distanceLimit, &QTimer::timeout, this, &Zarvo4xDevice::onDistanceTimeout);
    _laserOn.setInterval(limits.laserOn);
    // This timer repeats while the head is connected, since the beam would go out by itself.
    connect(&_laserOn, &QTimer::timeout, meter, &LaserMeter::laserOn);
    connect(meter, &LaserMeter::distanceReceived, this, &Zarvo4xDevice::onDistanceReceived);
    connect(meter, &LaserMeter::closed, this, [this](const QString &reason) {
        lose("LaserDisconnectedMessage_Bluetooth", reason);
    });
    connect(box, &EncoderBox::closed, this, &Zarvo4xDevice::loseBox);
}

QString Zarvo4xDevice::serialId() const
{
    return _meter->name() + ", " + _box->portName();
}

void Zarvo4xDevice::connectDevice()
{
    if (_phase != Phase::Disconnected)
        return;
    _phase = Phase::Connecting;
    _operations->wait(this, [this](OperationQueue::Turn turn) {
        // The connection may have been cancelled while this waited; returning drops the turn, and
        // the next caller gets it.
        if (_phase != Phase::Connecting)
            return;
        _turn = std::move(turn);
        _meter->isTaken = _box->isTaken = true;
        _session.reset();
        configureDeviceInformation();
        _isAsking = true;
        emit beforeConnect();
    });
}

void Zarvo4xDevice::cancelConnect()
{
    if (_phase != Phase::Connecting)
        return;
    closeParts();
    _phase = Phase::Disconnected;
    emit connectCancelled();
}

void Zarvo4xDevice::continueConnect()
{
    // One answer counts for each question: without a pending one, or on a second call, nothing is
    // opened.
    if (!std::exchange(_isAsking, false))
        return;
    emit connecting();
    // The box first: that sets the angles to zero, and the head may be unlocked while the radio connects.
    _box->open([this](bool isOpen) {
        if (!isOpen)
            return failConnect();
        _meter->open([this](LaserMeter::Status status) {
            if (status == LaserMeter::Status::NotConnectedAndPaired)
                return refusePaired();
            status == LaserMeter::Status::Connected ? finishConnect() : failConnect();
        });
    });
}

void Zarvo4xDevice::finishConnect()
{
    _meter->clearLaser();
    _meter->laserOn();
    _laserOn.start();
    // A connected head does not keep the turn, only takes it again for each shot. Its parts stay
    // reserved through their isTaken.
    _turn.reset();
    _phase = Phase::Connected;
    emit connected();
    emit notification(
        {modelName(), textOf("DeviceConnectionSuccess"), NotificationPopupType::Success,
         NotificationPopupMode::Transient, 3});
}

void Zarvo4xDevice::failConnect()
{
    closeParts();
    loseConnection("LaserDisconnectedMessage_Bluetooth", "Not connected");
}

void Zarvo4xDevice::refusePaired()
{
    // The parts are closed and the state is settled before gone(), whose receiver takes the head
    // off its list.
    failConnect();
    notify(
        "PairedLaserConnectionTitle", "PairedLaserConnectionMessage", NotificationPopupType::Warning,
        NotificationPopupMode::Transient, 8);
    emit gone();
}

void Zarvo4xDevice::closeParts()
{
    // The turn covers the time of connecting, isConnected() the time between shots, when no turn
    // is held.
    if (_turn || isConnected()) { // else another head may be using them
        _meter->close();
        _box->close();
    }
    _distanceLimit.stop();
    _laserOn.stop();
    _isAsking = _isWaitingForDistance = false;
    _turn.reset();
}

void Zarvo4xDevice::disconnectDevice()
{
    if (!isConnected()) {
        if (_phase == Phase::Connecting)
            closeParts();
        return endConnection();
    }
    // The beam is switched off first; until that is sent nobody else gets the meter.
    const OperationQueue::Turn turn = _turn ? _turn : _operations->tryTake();
    _meter->laserOff();
    // The lambda's copy of the turn keeps others away for 250 ms, enough for the command to wait
    // out the meter's pace of 100 ms. Without a turn the meter closes on the next pass of the
    // event loop. The timer belongs to the meter, so it fires even if this head is deleted.
    QTimer::singleShot(turn ? 250ms : 0ms, _meter, [meter = _meter, turn] { meter->close(); });
    _box->close();
    _distanceLimit.stop();
    _laserOn.stop();
    _isWaitingForDistance = false;
    _turn.reset();
    endConnection();
}

void Zarvo4xDevice::lose(const char *messageKey, const QString &reason)
{
    // Read before closeParts() and loseConnection() change the state; gone() is only for a head
    // that had been connected.
    const bool wasConnected = isConnected();
    // The meter's signal reaches every head built on it, also those that are not using it.
    if (isIdle())
        return;
    closeParts();
    loseConnection(messageKey, reason);
    if (wasConnected)
        emit gone();
}

void Zarvo4xDevice::loseBox()
{
    lose("LaserDisconnectedMessage_Usb", "Encoders unplugged");
}

void Zarvo4xDevice::testConnection(std::function<void(bool)> done)
{
    // Only the parts take part: the head itself may be gone before they have answered.
    _operations->wait(
        _meter, [meter = _meter, box = _box, done = std::move(done)](OperationQueue::Turn turn) {
            // A part in use by a head is left alone, and the test counts as failed.
            if (meter->isTaken || box->isTaken)
                return done(false);
            box->open([=](bool isOpen) {
                // The box is closed whatever came of it, before the meter is tried; the test needs
                // no angles.
                box->close();
                if (!isOpen)
                    return done(false);
                meter->open([=](LaserMeter::Status status) {
                    (void)turn; // held until here
                    meter->close();
                    done(status == LaserMeter::Status::Connected);
                });
            });
        });
}

void Zarvo4xDevice::measure()
{
    // Without a connection, or while something else has the turn, the call is ignored without a
    // report.
    const OperationQueue::Turn turn = isConnected() ? _operations->tryTake() : nullptr;
    if (!turn)
        return;
    // A distance still on its way could be taken for the answer to this shot. Nothing has been
    // started yet, so finishShot() is not needed, and the local turn ends on return.
    if (!_lateDistance.hasExpired())
        return refuseDistance("LateDistanceMessage");
    _turn = turn;
    configureSession();
    // Stopped so that no command for the beam slips in between the steps of the shot.
    _laserOn.stop();
    // The limit starts before the first reading of the box, so that reading uses up part of it.
    _distanceLimit.start();
    _box->requestEncoderValues([this](const EncoderReading &before) { requestDistance(before); });
}

void Zarvo4xDevice::requestDistance(const EncoderReading &before)
{
    // A box that cannot be read is reported like a head that moved, as the angles cannot be relied
    // on.
    if (!before.isValid) {
        refuseMoved();
        return finishShot();
    }
    _before = before;
    _isWaitingForDistance = true;
    _meter->requestDistance();
}

void Zarvo4xDevice::onDistanceTimeout()
{
    // New shots are refused for one more full limit: given up after 5 s, the head measures again
    // after 10 s, or as soon as the late distance has come in.
    _lateDistance.setRemainingTime(_distanceLimit.intervalAsDuration());
    // NaN takes the same way out as an error from the meter.
    onDistanceReceived(kNaN);
}

void Zarvo4xDevice::onDistanceReceived(double metres)
{
    if (!std::exchange(_isWaitingForDistance, false)) { // unasked, or too late
        // The late distance is here, so a default timer, which has already expired, lets the next
        // shot through.
        _lateDistance = {};
        return;
    }
    _distanceLimit.stop();
    if (!std::isfinite(metres) || metres <= 0) {
        refuseDistance();
        return finishShot();
    }
    // The turn is still held here; it is given back only after the second reading has been judged.
    _box->requestEncoderValues([this, metres](const EncoderReading &after) {
        completeShot(after, metres);
        finishShot();
    });
}

void Zarvo4xDevice::completeShot(const EncoderReading &after, double metres)
{
    if (after.hasMovedSince(_before))
        return refuseMoved();
    const double azimuth = after.azimuthInRadians, altitude = after.altitudeInRadians;
    // In centimetres: 2 m on a 4.0 head is 200 less 2.465 inches, or 6.26, which leaves 193.74.
    const double distance = metres * 100 - centimetres(_model.laserOffsetInches);
    report(
        {float(altitude), float(azimuth), float(distance),
         laserPoint(azimuth, altitude, distance, centimetres(_model.encoderOffsetInches))});
}

// Only tells and reports, so that a refused shot still yields a measurement, marked invalid.
// Ending the shot is left to the caller.
void Zarvo4xDevice::refuseDistance(const char *messageKey)
{
    notify("FailedMeasurementTitle", messageKey, NotificationPopupType::Warning);
    report(Measurement::invalidMeasurement("Measurement Timed Out"));
}

void Zarvo4xDevice::refuseMoved()
{
    notify(
        "LaserRotatedTitle", "LaserRotatedMessage", NotificationPopupType::Warning,
        NotificationPopupMode::Transient, 8);
    report(Measurement::invalidMeasurement("Laser Moving"));
}

void Zarvo4xDevice::finishShot()
{
    _distanceLimit.stop();
    // The beam is lit again at once, and the repeating timer counts from here.
    _meter->laserOn();
    _laserOn.start();
    _turn.reset();
}

void Zarvo4xDevice::configureSession()
{
    // Made at the first shot and kept for those that follow; the next connection resets it.
    if (_session)
        return;
    ConfigurationSession session;
    session.deviceId = serialId();
    session.hardwareVersion = 4;
    session.hardwareRevision = 1;
    session.softwareVersion = "1.0.0";
    session.lastError = "NA";
    _session = session;
}

void Zarvo4xDevice::configureDeviceInformation()
{
    DeviceInformation information;
    information.hardwareIdentifier = _meter->address();
    information.hardwareName = modelName();
    information.hardwareDescription = _meter->name();
    information.hardwareType = hardwareType();
    information.connectedAt = ticksNow();
    information.connectionType = _model.connectionText;
    information.hardwareVersion = _model.hardwareVersion;
    information.softwareVersion = "1.0.0";
    information.lastError = "NA";
    information.isCalibrated = true;
    _information = information;
}

} // namespace vardel
