/*
 * Speaks with a Pelmar head over a link: sends one request at a time and decodes the packets that
 * come back. Connecting opens the link and goes through a chain of greeting requests before the
 * device counts as connected. Incoming packets go through processInput(), which decodes them,
 * frees the way for the next request and then sends a shot or calibration reading that was
 * waiting. A shot comes in two packets, so its stage is tracked apart from the request, with a
 * timer of its own.
 */
#include "hardware/pelmar/PelmarDevice.h"

#include "core/Logger.h"
#include "hardware/link/Link.h"
#include "hardware/pelmar/PelmarPacket.h"

#include <QtEndian>
#include <cmath>

namespace vardel {

using namespace std::chrono_literals;

namespace {

constexpr int kMinimumQuality = 50;

// kStatus needs its length, since its first byte is zero and would end the string.
const QByteArray kStatus("\x00\x01", 2), kMeasurement("\x01\x01"), kInfo("\x05\x01"),
    kCalibration("\x07\x01"), kStartupStatus("\x08\x01"), kLaserOn("\x09\x01"), kLaserOff("\x0b\x01"),
    kCalibrationUpdate("\x01\x02");

// Does not check the bounds: decode() has compared the packet's size with the length for its code
// before it reads values.
template <class T> T at(const QByteArray &packet, int offset)
{
    return qFromLittleEndian<T>(packet.constData() + offset);
}

} // namespace

PelmarDevice::PelmarDevice(
    Link *link, HardwareConnectionType type, const QString &serialId, QObject *parent,
    const PelmarTimeLimits &limits)
    : PelmarHead(parent)
    , _link(link)
    , _limits(limits)
{
    _modelName = type == HardwareConnectionType::Usb ? "USB" : "Pelmar";
    _connectionType = type;
    _serialId = serialId;
    link->setParent(this);
    connect(link, &Link::opened, this, [this] {
        emit connecting();
        greet(0);
    });
    connect(link, &Link::received, this, &PelmarDevice::processInput);
    connect(link, &Link::closed, this, &PelmarDevice::lose);

    _timer.setSingleShot(true);
    connect(&_timer, &QTimer::timeout, this, [this] {
        logError("Device", "Response Timeout");
        lose("Response Timeout");
    });
    _shotLimit.setSingleShot(true);
    // In Asked or Half the shot has run out of time: it becomes Spoiled, which starts this timer
    // again. When that ends too, late packets are no longer expected and the next request may go.
    connect(&_shotLimit, &QTimer::timeout, this, [this] {
        if (_stage != Stage::Spoiled)
            return failShot();
        enter(Stage::NoShot);
        requestNext();
    });
    _keepAlive.setInterval(limits.keepAlive);
    connect(&_keepAlive, &QTimer::timeout, this, [this] { request(kStatus); });
}

void PelmarDevice::connectDevice()
{
    if (_phase != Phase::Disconnected)
        return;
    _phase = Phase::Connecting;
    PelmarHead::connectDevice();
    _link->open();
}

// Sends one greeting request and goes on to the next from its answer, so the five never overlap.
// Any packet counts as the answer. After the last one, step is 5 and the device is connected.
void PelmarDevice::greet(int step)
{
    static const QByteArray kSteps[] = {kInfo, kStartupStatus, kStatus, kCalibration, kStatus};
    if (step < int(std::size(kSteps)))
        return request(kSteps[step], [this, step](bool answered) {
            if (answered)
                greet(step + 1);
            else
                lose("No answer");
        });
    _phase = Phase::Connected;
    emit connected();
    _keepAlive.start();
}

void PelmarDevice::disconnectDevice()
{
    close();
    endConnection();
}

void PelmarDevice::lose(const QString &reason)
{
    close();
    loseConnection(
        connectionType() == HardwareConnectionType::Usb ? "LaserDisconnectedMessage_Usb"
                                                        : "LaserDisconnectedMessage_Bluetooth",
        reason);
}

void PelmarDevice::close()
{
    _link->close();
    _timer.stop();
    _keepAlive.stop();
    _isWaiting = _isShotNext = false;
    enter(Stage::NoShot);
    // Whoever still waits is told that it failed. Each callback is taken out of its member before
    // the call, so it cannot run twice.
    for (Done *waiting : {&_done, &_nextCalibration})
        if (const Done done = std::exchange(*waiting, {}))
            done(false);
}

void PelmarDevice::measure()
{
    if (!isConnected() || isMeasuring()) // a second tap: two shots could be mixed up
        return;
    // The shot is only noted here; requestNext() sends it once the way is free. If the calibration
    // is requested first, requestNext() returns at once, and the shot follows from processInput()
    // after the answer.
    _isShotNext = true;
    if (_calibration.radialOffsetMeters == kUndefined)
        request(kCalibration); // it got lost on its way, and without it no shot counts
    requestNext();
}

// A waiting shot goes before a waiting calibration reading. Each is taken off the list before its
// request, so one whose write fails is not tried again.
void PelmarDevice::requestNext()
{
    // A spoiled shot holds up the next one too, until _shotLimit has let its late packets pass.
    if (_isWaiting || _stage != Stage::NoShot)
        return;
    if (std::exchange(_isShotNext, false))
        return request(kMeasurement);
    const Done done = std::exchange(_nextCalibration, {});
    if (!done)
        return;
    // Any packet answers the request, so an answer alone proves nothing. decode() sets this flag
    // when a calibration packet has really come.
    _isCalibrationRead = false;
    request(kCalibration, [this, done](bool answered) {
        if (answered)
            showStatus();
        done(answered && _isCalibrationRead);
    });
}

// With the default limits, Asked lasts up to 11000 ms, Half and Spoiled 1000 ms. The response
// timer gives up sooner, after 10000 ms, but an unrelated packet stops it, and then this limit
// still ends the shot.
void PelmarDevice::enter(Stage stage)
{
    _stage = stage;
    if (stage == Stage::NoShot)
        _shotLimit.stop();
    else
        _shotLimit.start(_limits.secondPacket + (stage == Stage::Asked ? _limits.answer : 0ms));
}

void PelmarDevice::readCalibration(Done done)
{
    if (!isConnected() || _nextCalibration) // a second tap
        return done(false);
    _nextCalibration = std::move(done);
    requestNext();
}

void PelmarDevice::requestLaserOn(Done done)
{
    request(kLaserOn, std::move(done));
}

void PelmarDevice::requestLaserOff(Done done)
{
    request(kLaserOff, std::move(done));
}

// Sends 26 bytes: two for the command and six floats of four bytes each. The values in
// _calibration stay as they are until a calibration packet comes.
void PelmarDevice::requestCalibrationUpdate(const DeviceCalibration &c, Done done)
{
    QByteArray bytes = kCalibrationUpdate;
    for (float value :
         {c.altitudeIndexAngleDegrees, c.laserAxisAlignmentDegrees, c.distanceOffsetMeters,
          c.radialOffsetMeters, c.temperatureSlope, c.temperatureConst}) {
        char little[4];
        qToLittleEndian(value, little);
        bytes.append(little, 4);
    }
    request(bytes, std::move(done));
}

// A refused request is neither queued nor repeated: its callback, if there is one, hears false
// before this returns.
void PelmarDevice::request(const QByteArray &bytes, Done done)
{
    if (_isWaiting || !_link->write(bytes)) {
        if (done)
            done(false);
        return;
    }
    logInfo("Device", "Write: " + bytes.toHex(' '));
    _isWaiting = true;
    if (bytes == kMeasurement)
        enter(Stage::Asked);
    _done = std::move(done);
    _timer.start(_limits.answer);
}

void PelmarDevice::processInput(const QByteArray &packet)
{
    // Two packets may come as one.
    const auto isPair = [&](PelmarPacket first, PelmarPacket second) {
        // A measurement pair has 18 + 11 = 29 bytes, a calibration pair 18 + 10 = 28. Reading
        // packet[0] needs a packet that is not empty, which is checked before the first call.
        return packet[0] == char(first)
            && packet.size() == pelmarPacketLength(int(first)) + pelmarPacketLength(int(second));
    };
    if (packet.isEmpty())
        return logCritical("Device", "Empty Packet");
    if (isPair(PelmarPacket::Measurement, PelmarPacket::MeasurementSecondPart)
        || isPair(PelmarPacket::Calibration, PelmarPacket::CalibrationSecondPart)) {
        const int first = pelmarPacketLength(packet[0]);
        decode(packet.left(first));
        decode(packet.mid(first));
    } else {
        decode(packet);
    }
    // Garbled packets get here as well and count as the answer. The request is closed before its
    // callback runs, so the callback can send the next one, as greet() does; requestNext() then
    // finds the way taken and leaves.
    _timer.stop();
    _isWaiting = false;
    if (const Done done = std::exchange(_done, {}))
        done(true);
    requestNext();
}

void PelmarDevice::decode(const QByteArray &packet)
{
    // An unknown code has length 0. The size is checked before packet[1] is read, and the shortest
    // known packet has two bytes, so that index exists.
    const int length = pelmarPacketLength(packet[0]);
    if (!length || packet.size() != length || packet[1] != kPelmarCheck) {
        logCritical(
            "Device", (length ? "Garbled Packet - " : "Unknown Command - ") + packet.toHex('-').toUpper());
        // Noise before the shot leaves it on its way. After its first half, it may have shifted the values.
        if (_stage == Stage::Half || packet[0] == char(PelmarPacket::Measurement)
            || packet[0] == char(PelmarPacket::MeasurementSecondPart))
            failShot();
        return;
    }
    logDebug("Device", ">>ProcessResponse: " + packet.toHex(' ').toUpper());

    // NaN is stored as kInvalid and not divided, so that measurementOf() recognizes it. A single
    // NaN clears _isCalibrated for both packets, since only the first one sets it again.
    const auto calibrationValue = [&](int offset, float divisor = 1) {
        const float value = at<float>(packet, offset);
        _isCalibrated = _isCalibrated && !std::isnan(value);
        return std::isnan(value) ? kInvalid : value / divisor;
    };
    switch (PelmarPacket(packet[0])) {
    case PelmarPacket::Status:
        _batteryLevel = quint8(packet[2]);
        _status = quint8(packet[3]);
        _lastError = packet.mid(4).toHex('-').toUpper();
        return showStatus();
    case PelmarPacket::Measurement:
        if (_stage != Stage::Asked)
            return logError("Device", "A shot came twice or too late");
        enter(Stage::Half);
        _sessionId = at<quint32>(packet, 2);
        // The packet has the azimuth at 6 before the altitude at 10, while _shot begins with the
        // altitude.
        _shot = {at<float>(packet, 10), at<float>(packet, 6), at<float>(packet, 14)};
        return;
    case PelmarPacket::MeasurementSecondPart:
        return completeShot(quint8(packet[2]), at<float>(packet, 3), at<qint32>(packet, 7));
    case PelmarPacket::Info:
        _hardwareVersion = quint8(packet[10]);
        _hardwareRevision = quint8(packet[11]);
        _softwareVersion = QStringLiteral("%1.%2.%3")
                               .arg(quint8(packet[12]))
                               .arg(quint8(packet[13]))
                               .arg(at<qint16>(packet, 14));
        return showStatus();
    case PelmarPacket::NoMeasure:
        enter(Stage::NoShot);
        configureSession(1);
        return refuseShot("Pelmar_NoMeasurement");
    case PelmarPacket::Calibration:
        _isCalibrated = _isCalibrationRead = true;
        _calibration.altitudeIndexAngleDegrees = calibrationValue(2);
        _calibration.laserAxisAlignmentDegrees = calibrationValue(6);
        _calibration.distanceOffsetMeters = calibrationValue(10, 1000); // come in mm
        _calibration.radialOffsetMeters = calibrationValue(14, 1000);
        return;
    case PelmarPacket::CalibrationSecondPart:
        _calibration.temperatureSlope = calibrationValue(2);
        _calibration.temperatureConst = calibrationValue(6);
        if (_isCalibrated)
            showStatus();
        return;
    case PelmarPacket::Ack:
        return showStatus();
    case PelmarPacket::StartupStatus:
        _laserStatus = at<quint32>(packet, 2);
        _encoderStatus = at<quint32>(packet, 6);
        _sessionId = at<quint32>(packet, 10);
        _restartReason = at<quint32>(packet, 14);
        return showStatus();
    }
}

void PelmarDevice::completeShot(int quality, float temperature, int error)
{
    if (_stage == Stage::Asked) // its first packet was lost: the values at hand are those of another shot
        return failShot();
    // The rest of a spoiled shot ends here, and so does a second half that belongs to no shot.
    if (_stage != Stage::Half)
        return;
    enter(Stage::NoShot);
    configureSession(_sessionId);
    if (error || quality < kMinimumQuality) {
        logCritical(
            "Device",
            QStringLiteral("BadRawMeasurement, Temp:%1, Quality:%2, Error:%3")
                .arg(temperature)
                .arg(quality)
                .arg(error));
        return refuseShot(error ? "Pelmar_MeasurementError" : "Pelmar_LowQuality");
    }
    const auto [altitude, azimuth, distance] = _shot;
    if (altitude < 0 || altitude > 360 || azimuth < 0 || azimuth > 360 || distance < 0)
        logCritical(
            "Device",
            QStringLiteral("Bad Value, Altitude:%1, Azimuth:%2, Distance:%3")
                .arg(altitude)
                .arg(azimuth)
                .arg(distance));
    const Measurement measurement = measurementOf(altitude, azimuth, distance);
    logDebug(
        "Device", "Device RawMeasurement",
        {{"altitude", QString::number(altitude)},
         {"azimuth", QString::number(azimuth)},
         {"distance", QString::number(distance)},
         {"temperature", QString::number(temperature)},
         {"quality", QString::number(quality)},
         {"point", measurement.point3D.toString()}});
    if (!measurement.isValid())
        refuseShot(_isCalibrated ? "Pelmar_NoMeasurement" : "Pelmar_NotCalibrated");
    report(measurement);
}

// One of its packets is lost or garbled.
void PelmarDevice::failShot()
{
    // A shot fails only once: when both halves come garbled, the second finds it Spoiled and gives
    // no second message.
    if (!isMeasuring())
        return;
    enter(Stage::Spoiled);
    refuseShot("Pelmar_NoMeasurement");
}

void PelmarDevice::refuseShot(const char *messageKey)
{
    notify("FailedMeasurementTitle", messageKey, NotificationPopupType::Error);
}

void PelmarDevice::showStatus()
{
    // The information is rebuilt first, so that listeners to statusChanged find the new values.
    configureDeviceInformation();
    emit statusChanged();
}

} // namespace vardel
