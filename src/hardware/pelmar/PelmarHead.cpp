/*
 * Holds the last values known of a head and turns the angles and distance of a shot into a point
 * in space. Subclasses fill in the protected values, call connectDevice() to drop the old session,
 * and pass shots to measurementOf(), which checks them before calculateLaserPoint() does the
 * geometry. The values are copied into two records: a session, taken once for each connection, and
 * the device information, rebuilt on each call.
 */
#include "hardware/pelmar/PelmarHead.h"

#include "core/JsonText.h"
#include "hardware/CodeText.h"

#include <cmath>
#include <numbers>

namespace vardel {

namespace {

double radians(float degrees)
{
    return degrees * 0.017453292519943295;
}

} // namespace

PelmarHead::PelmarHead(QObject *parent)
    : Device(parent)
{
    _imageResource = "device_pelmar_connected.png";
    _hardwareType = HardwareType::Pelmar;
    _capabilities = {
        HardwareCapability::Session, HardwareCapability::BatteryLevel, HardwareCapability::ShouldAutoConnect};
}

void PelmarHead::connectDevice()
{
    _session.reset();
    configureDeviceInformation();
}

// With a calibration of zeros, 2 m at azimuth 0 give (0, 0, -200) at altitude 0, (0, 200, 0) at 90
// and (0, 0, 200) at 180. Nothing is checked here; measurementOf() does that first.
Point3D PelmarHead::calculateLaserPoint(float altitude, float azimuth, float distance) const
{
    const float reach = distance + _calibration.distanceOffsetMeters;
    const double axis = radians(_calibration.laserAxisAlignmentDegrees);
    const double ahead = reach * std::cos(axis);
    // The radial offset is fixed, but the part due to the misaligned axis grows with the distance.
    const double aside = _calibration.radialOffsetMeters - reach * std::sin(axis);

    const double elevation = radians(_calibration.altitudeIndexAngleDegrees) + radians(altitude);
    const double z = -std::cos(elevation) * ahead;
    // The root has no sign, so it does not tell to which side the head looks; isOver brings that
    // back. At altitude 270 and azimuth 0, turn becomes pi, and the 2 m from above end at y = -200
    // instead of 200.
    const double level = std::sqrt(ahead * ahead - z * z);
    const bool isOver = elevation > std::numbers::pi; // tilted over its top: it looks the other way
    const double turn = isOver ? std::numbers::pi - radians(azimuth) : radians(azimuth);
    const double x = -std::sin(turn) * level + std::cos(turn) * aside;
    const double y = std::cos(turn) * level + std::sin(turn) * aside;
    return {(isOver ? -float(x) : float(x)) * 100.0, float(y) * 100.0, float(z) * 100.0};
}

Measurement PelmarHead::measurementOf(float altitude, float azimuth, float distance) const
{
    if (!std::isfinite(altitude) || !std::isfinite(azimuth) || !std::isfinite(distance))
        return Measurement::invalidMeasurement("Unreadable Values");
    // The two temperature values play no part in the point, so a head that lacks them can still
    // measure.
    for (float value :
         {_calibration.altitudeIndexAngleDegrees, _calibration.laserAxisAlignmentDegrees,
          _calibration.distanceOffsetMeters, _calibration.radialOffsetMeters})
        if (value == kUndefined || value == kInvalid || !std::isfinite(value))
            return Measurement::invalidMeasurement("Not Calibrated");
    return {altitude, azimuth, distance, calculateLaserPoint(altitude, azimuth, distance)};
}

void PelmarHead::configureSession(quint32 sessionId)
{
    // The first call wins: later shots leave the session as it is until connectDevice() resets it.
    if (_session)
        return;
    ConfigurationSession session;
    static_cast<DeviceCalibration &>(session) = _calibration;
    session.sessionId = sessionId;
    session.deviceId = serialId();
    session.hardwareVersion = _hardwareVersion;
    session.hardwareRevision = _hardwareRevision;
    session.softwareVersion = _softwareVersion;
    session.batteryLevel = _batteryLevel;
    session.status = _status;
    session.laserStatus = _laserStatus;
    session.encoderStatus = _encoderStatus;
    session.restartReason = _restartReason;
    session.lastError = _lastError;
    _session = session;
}

void PelmarHead::configureDeviceInformation()
{
    DeviceInformation information;
    static_cast<DeviceCalibration &>(information) = _calibration;
    information.hardwareIdentifier = serialId();
    information.hardwareName = modelName();
    information.connectedAt = ticksNow();
    information.connectionType = nameOf(connectionType());
    information.status = _status;
    information.batteryLevel = _batteryLevel;
    information.hardwareVersion = QStringLiteral("%1.%2").arg(_hardwareVersion).arg(_hardwareRevision);
    information.softwareVersion = _softwareVersion;
    information.lastError = _lastError;
    information.laserStatus = codeText("LaserStatus", QString::number(_laserStatus));
    information.encoderStatus = codeText("EncoderStatus", QString::number(_encoderStatus));
    information.sessionId = _sessionId;
    information.restartReason = codeText("Restart", QString::number(_restartReason));
    information.isCalibrated = _isCalibrated;
    information.hardwareType = hardwareType();
    _information = information;
}

} // namespace vardel
