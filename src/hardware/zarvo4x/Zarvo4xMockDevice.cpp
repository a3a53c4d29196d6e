#include "hardware/zarvo4x/Zarvo4xMockDevice.h"

#include "core/JsonText.h"
#include "hardware/EncoderReading.h"

#include <QFileInfo>
#include <QtMath>

namespace vardel {

Zarvo4xMockDevice::Zarvo4xMockDevice(const QString &samplePath, QObject *parent)
    : Device(parent)
    , _samplePath(samplePath)
{
    _modelName = "Trovi-Duo";
    _serialId = "Kitchen Sample";
    _imageResource = "device_troviduo_connected.png";
    _connectionType = HardwareConnectionType::Mock;
    _hardwareType = HardwareType::Mock;
    _capabilities = {HardwareCapability::Session, HardwareCapability::ShouldAutoConnect};
}

void Zarvo4xMockDevice::connectDevice()
{
    if (_phase != Phase::Disconnected)
        return;
    _phase = Phase::Connecting;

    ConfigurationSession session;
    session.deviceId = serialId();
    session.hardwareVersion = 4;
    session.hardwareRevision = 1;
    session.softwareVersion = "1.0.0-mock";
    session.lastError = "NA";
    _session = session;

    DeviceInformation information;
    information.hardwareName = modelName();
    information.hardwareDescription = QFileInfo(_samplePath).fileName();
    information.hardwareType = hardwareType();
    information.connectedAt = ticksNow();
    information.connectionType = "Mock";
    information.hardwareVersion = "4.0.0-mock";
    information.softwareVersion = session.softwareVersion;
    information.lastError = session.lastError;
    information.isCalibrated = true;
    _information = information;
    emit beforeConnect();
}

void Zarvo4xMockDevice::cancelConnect()
{
    if (_phase != Phase::Connecting)
        return;
    _phase = Phase::Disconnected;
    emit connectCancelled();
}

void Zarvo4xMockDevice::continueConnect()
{
    if (_phase != Phase::Connecting)
        return;
    if (!_shots.load(_samplePath))
        return loseConnection("", "No sample file");
    _phase = Phase::Connected;
    emit connected();
}

void Zarvo4xMockDevice::disconnectDevice()
{
    _shots.rewind();
    endConnection();
}

void Zarvo4xMockDevice::measure()
{
    if (!isConnected())
        return;
    const SampleShots::Shot *shot = _shots.next();
    if (!shot)
        return report(Measurement::invalidMeasurement("No More Samples"));
    const float azimuth = shot->firstAngle, altitude = shot->secondAngle, distance = shot->distance * 100;
    report(
        {altitude, azimuth, distance,
         laserPoint(qDegreesToRadians(double(azimuth)), qDegreesToRadians(double(altitude)), distance, 0)});
}

} // namespace vardel
