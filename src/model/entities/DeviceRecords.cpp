/*
 * Hands each stored field of a reading, of a head's setup and of a head's shown state to a
 * FieldArchive under its key. The two head records share one helper for their calibration
 * constants, so both use the same keys. A separate check tells whether two setups can come from
 * one head.
 */
#include "model/entities/DeviceRecords.h"

#include "core/JsonText.h"
#include "model/FieldArchive.h"

namespace vardel {

namespace {

// Takes the common base, so ConfigurationSession and DeviceInformation both pass themselves; the
// constants land beside their other fields, not in a nested object.
void calibrationFields(DeviceCalibration &calibration, FieldArchive &ar)
{
    ar("altitudeIndexAngleDegrees", calibration.altitudeIndexAngleDegrees);
    ar("laserAxisAlignmentDegrees", calibration.laserAxisAlignmentDegrees);
    ar("distanceOffsetMeters", calibration.distanceOffsetMeters);
    ar("radialOffsetMeters", calibration.radialOffsetMeters);
    ar("temperatureSlope", calibration.temperatureSlope);
    ar("temperatureConst", calibration.temperatureConst);
}

} // namespace

RawMeasurement::RawMeasurement()
    : measuredAt(ticksNow())
{
}

void RawMeasurement::fields(FieldArchive &ar)
{
    ar("calibrating", calibrating);
    ar("altitude", altitude);
    ar("azimuth", azimuth);
    ar("distance", distance);
    ar("quality", quality);
    ar("temperature", temperature);
    ar("sessionId", sessionId);
    ar("batteryLevel", batteryLevel);
    ar("point3D", point3D);
    ar("point2D", point2D);
    // Goes through time() because the field holds ticks, as the constructor takes them from
    // ticksNow().
    ar.time("measuredAt", measuredAt);
}

void ConfigurationSession::fields(FieldArchive &ar)
{
    ar("sessionId", sessionId);
    ar("deviceId", deviceId);
    ar("hardwareVersion", hardwareVersion);
    ar("hardwareRevision", hardwareRevision);
    ar("softwareVersion", softwareVersion);
    ar("batteryLevel", batteryLevel);
    ar("status", status);
    ar("laserStatus", laserStatus);
    ar("encoderStatus", encoderStatus);
    ar("restartReason", restartReason);
    ar("lastError", lastError);
    calibrationFields(*this, ar);
    ar("clientDiagnosticVersion", clientDiagnosticVersion);
}

// Hardware version and revision must match exactly, the name only where both records have one. So
// the relation is not transitive: a nameless record matches both head A and head B, though A and B
// do not match each other.
bool ConfigurationSession::isOfSameHead(const ConfigurationSession &other) const
{
    // Behind the comma stands a serial port, which has another name each time that it is plugged in.
    const QString name = deviceId.section(", ", 0, 0), otherName = other.deviceId.section(", ", 0, 0);
    // "A, COM3" and "A, COM7" both leave "A" and match.
    return hardwareVersion == other.hardwareVersion && hardwareRevision == other.hardwareRevision
        && (name == otherName || name.isEmpty() || otherName.isEmpty()); // some have none over USB
}

void DeviceInformation::fields(FieldArchive &ar)
{
    ar("hardwareIdentifier", hardwareIdentifier);
    ar("hardwareName", hardwareName);
    ar("hardwareDescription", hardwareDescription);
    ar.time("connectedAt", connectedAt);
    ar("connectionType", connectionType);
    ar("status", status);
    ar("batteryLevel", batteryLevel);
    ar("hardwareVersion", hardwareVersion);
    ar("softwareVersion", softwareVersion);
    ar("lastError", lastError);
    ar("laserStatus", laserStatus);
    ar("encoderStatus", encoderStatus);
    ar("sessionId", sessionId);
    ar("restartReason", restartReason);
    ar("isCalibrated", isCalibrated);
    calibrationFields(*this, ar);
}

} // namespace vardel
