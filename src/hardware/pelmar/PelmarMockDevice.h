#pragma once

#include "hardware/SampleShots.h"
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
    QString _samplePath;
    SampleShots _shots;
};

} // namespace vardel
