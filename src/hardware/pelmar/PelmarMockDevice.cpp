/*
 * Replays the rows of a sample file as shots, with a given calibration instead of one read from a
 * head. The rows are loaded on connecting, and each measure() passes the next one through the same
 * measurementOf() as a real shot.
 */
#include "hardware/pelmar/PelmarMockDevice.h"

namespace vardel {

PelmarMockDevice::PelmarMockDevice(
    const QString &serialId, const QString &samplePath, const DeviceCalibration &calibration, QObject *parent)
    : PelmarHead(parent)
    , _samplePath(samplePath)
{
    _modelName = "Pelmar";
    _serialId = serialId;
    _imageResource = "device_pelmar_mock_connected.png";
    _connectionType = HardwareConnectionType::Mock;
    _hardwareType = HardwareType::Mock;
    _softwareVersion = "0.1";
    _sessionId = 1;
    _isCalibrated = true;
    _calibration = calibration;
}

void PelmarMockDevice::connectDevice()
{
    if (!_shots.load(_samplePath)) {
        emit connectFailure();
        return;
    }
    _phase = Phase::Connected;
    // The battery level has to be set before the base call, which copies it into the device
    // information. The session comes after that call, which would drop it.
    _batteryLevel = 42;
    PelmarHead::connectDevice();
    configureSession(0);
    emit connected();
}

void PelmarMockDevice::disconnectDevice()
{
    _shots.rewind();
    endConnection();
}

void PelmarMockDevice::unplug()
{
    _shots.clear();
    loseConnection("LaserDisconnectedMessage_Usb");
}

void PelmarMockDevice::measure()
{
    if (_shots.isEmpty())
        return;
    const SampleShots::Shot *shot = _shots.next();
    // Without a further row, an invalid measurement is reported instead.
    report(
        shot ? measurementOf(shot->firstAngle, shot->secondAngle, shot->distance)
             : Measurement::invalidMeasurement("No More Samples"));
}

} // namespace vardel
