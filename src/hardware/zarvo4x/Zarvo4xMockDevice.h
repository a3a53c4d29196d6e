#pragma once

#include "hardware/Device.h"
#include "hardware/SampleShots.h"

namespace vardel {

// Stands in for a 4.0 head, its question before connecting included, and replays a sample file.
class Zarvo4xMockDevice : public Device
{
    Q_OBJECT

public:
    explicit Zarvo4xMockDevice(const QString &samplePath, QObject *parent = nullptr);

    void connectDevice() override;
    void continueConnect() override;
    void cancelConnect() override;
    void disconnectDevice() override;
    void measure() override;

private:
    QString _samplePath;
    SampleShots _shots;
};

} // namespace vardel
