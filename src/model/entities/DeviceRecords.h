#pragma once

#include "core/Point.h"
#include "core/Point3D.h"

#include <QString>

namespace vardel {

class FieldArchive;

enum class HardwareType { Unknown, Pelmar, Mock, Zarvo40, Zarvo41, Zarvo42 };

// The constants with which a head corrects its readings.
struct DeviceCalibration {
    float altitudeIndexAngleDegrees = 0, laserAxisAlignmentDegrees = 0;
    float distanceOffsetMeters = 0, radialOffsetMeters = 0;
    float temperatureSlope = 0, temperatureConst = 0;
};

// One reading as it came from the head. A page keeps all of its own, so that it can be examined later.
struct RawMeasurement {
    RawMeasurement(); // measured now
    void fields(FieldArchive &ar);

    bool calibrating = false;
    float altitude = 0, azimuth = 0, distance = 0;
    int quality = -1;
    float temperature = -1;
    quint32 sessionId = 0;
    int batteryLevel = -1;
    Point3D point3D;
    Point point2D;
    qint64 measuredAt;
};

// How the head was set up while it measured.
struct ConfigurationSession : DeviceCalibration {
    void fields(FieldArchive &ar);
    bool isOfSameHead(const ConfigurationSession &other) const; // as far as their records tell

    quint32 sessionId = 0;
    QString deviceId;
    int hardwareVersion = 0, hardwareRevision = 0;
    QString softwareVersion;
    int batteryLevel = 0, status = 0;
    quint32 laserStatus = 0, encoderStatus = 0, restartReason = 0;
    QString lastError;
    QString clientDiagnosticVersion = QStringLiteral("1.1");
};

// The connected head as it is shown, logged and reported.
struct DeviceInformation : DeviceCalibration {
    void fields(FieldArchive &ar);

    QString hardwareIdentifier, hardwareName, hardwareDescription;
    qint64 connectedAt = 0;
    QString connectionType;
    int status = 0, batteryLevel = 0;
    QString hardwareVersion, softwareVersion, lastError, laserStatus, encoderStatus;
    quint32 sessionId = 0;
    QString restartReason;
    bool isCalibrated = false;
    HardwareType hardwareType = HardwareType::Unknown; // not written
};

} // namespace vardel
