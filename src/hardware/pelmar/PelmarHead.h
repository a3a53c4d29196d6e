#pragma once

#include "hardware/Device.h"

namespace vardel {

// What every Pelmar head has in common, the replayed one too: its values, and the way from a shot to a
// point. Angles are in degrees, distances in metres.
class PelmarHead : public Device
{
    Q_OBJECT

public:
    void connectDevice() override; // forgets the last session

    Point3D calculateLaserPoint(float altitude, float azimuth, float distance) const; // in centimetres

protected:
    static constexpr float kUndefined = 999, kInvalid = -999; // stored for missing calibration values

    explicit PelmarHead(QObject *parent);

    void configureSession(quint32 sessionId); // once for each connection
    void configureDeviceInformation();
    // A shot that is no number, or for which the head's calibration is missing, becomes an invalid
    // measurement: the point would be metres off.
    Measurement measurementOf(float altitude, float azimuth, float distance) const;

    int _status = 0, _hardwareVersion = 0, _hardwareRevision = 0;
    QString _softwareVersion, _lastError;
    bool _isCalibrated = false;
    DeviceCalibration _calibration{kUndefined, kUndefined, kUndefined, kUndefined, kUndefined, kUndefined};
    quint32 _laserStatus = 0, _encoderStatus = 0, _sessionId = 0, _restartReason = 0;
};

} // namespace vardel
