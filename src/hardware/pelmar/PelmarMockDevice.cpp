#include "hardware/pelmar/PelmarMockDevice.h"

#include "core/Logger.h"

#include <QFile>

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
    auto shots = readShots();
    if (!shots) {
        emit connectFailure();
        return;
    }
    _shots = std::move(*shots);
    _next = 0;
    _calibrationPointsDelivered = false;
    _phase = Phase::Connected;
    _batteryLevel = 42;
    PelmarHead::connectDevice();
    configureSession(0);
    emit connected();
}

void PelmarMockDevice::disconnectDevice()
{
    _next = 0;
    _calibrationPointsDelivered = false;
    endConnection();
}

void PelmarMockDevice::unplug()
{
    _shots.clear();
    loseConnection("LaserDisconnectedMessage_Usb");
}

void PelmarMockDevice::measure()
{
    if (_shots.empty())
        return;
    const Shot *shot = nextShot();
    report(
        shot ? measurementOf(shot->altitude, shot->azimuth, shot->distance)
             : Measurement::invalidMeasurement("No More Samples"));
}

const PelmarMockDevice::Shot *PelmarMockDevice::nextShot()
{
    for (std::size_t looked = 0; looked < _shots.size(); ++looked) {
        const Shot &shot = _shots[_next];
        const bool isWanted = !shot.isCalibrationPoint || !_calibrationPointsDelivered;
        if (++_next == _shots.size()) {
            _next = 0;
            _calibrationPointsDelivered = true;
        }
        if (isWanted)
            return &shot;
    }
    return nullptr;
}

// Rows are "calibration point,altitude,azimuth,distance"; "//" begins a comment. None when there is no file.
std::optional<std::vector<PelmarMockDevice::Shot>> PelmarMockDevice::readShots() const
{
    QFile file(_samplePath);
    if (!file.open(QFile::ReadOnly)) {
        logError("Device", "No sample file: " + file.errorString(), {{"path", _samplePath}});
        return std::nullopt;
    }
    std::vector<Shot> shots;
    for (const QByteArray &line : file.readAll().split('\n')) {
        const QList<QByteArray> fields = line.trimmed().split(',');
        if (fields.size() < 4 || fields.first().startsWith("//"))
            continue;
        bool isReadable[3];
        const Shot shot{
            fields[0].trimmed().toLower() == "true", fields[1].toFloat(&isReadable[0]),
            fields[2].toFloat(&isReadable[1]), fields[3].toFloat(&isReadable[2])};
        if (isReadable[0] && isReadable[1] && isReadable[2])
            shots.push_back(shot);
    }
    return shots;
}

} // namespace vardel
