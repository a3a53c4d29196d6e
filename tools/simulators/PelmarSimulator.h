#pragma once

#include "simulators/Simulator.h"

#include <QVector3D>
#include <array>

namespace vardel {

class PelmarSimulator : public Simulator
{
    Q_OBJECT

public:
    struct Shot {
        float altitude, azimuth, distance;
    };

    void receive(const QByteArray &bytes) override;
    void lookAt(const std::vector<QVector3D> &points); // from now on, in turn; metres from the head

    std::vector<Shot> shots{{90, 90, 2}}; // measured in turn; degrees and metres
    char quality = 50;
    std::array<float, 6> calibration{0, 0, 0, 0, 2.5f, -5.6f};

private:
    void reply(const QByteArray &request);
    void send(char code, const QByteArray &values);

    QByteArray _buffer;
    std::size_t _nextShot = 0;
};

} // namespace vardel
