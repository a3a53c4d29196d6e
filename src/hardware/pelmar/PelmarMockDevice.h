#pragma once

#include "hardware/pelmar/PelmarHead.h"

namespace vardel {

// A head for trying things out: each measurement is the next row of a sample file.
class PelmarMockDevice : public PelmarHead
{
    Q_OBJECT

public:
    PelmarMockDevice(
        const QString &serialId, const QString &samplePath, const DeviceCalibration &calibration,
        QObject *parent = nullptr);

    void connectDevice() override;
    void disconnectDevice() override;
    void measure() override;
    void unplug(); // as if somebody pulled its cable

private:
    struct Shot {
        bool isCalibrationPoint;
        float altitude, azimuth, distance;
    };
    std::optional<std::vector<Shot>> readShots() const;
    const Shot *nextShot();

    QString _samplePath;
    std::vector<Shot> _shots;
    std::size_t _next = 0;
    bool _calibrationPointsDelivered = false; // once round: the later rounds leave them out
};

} // namespace vardel
