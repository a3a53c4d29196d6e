#pragma once

#include "simulators/Simulator.h"

namespace vardel {

// The laser meter of a 4.0 head, which speaks in lines, or of a 4.1 head, which sends numbers.
class LaserMeterSimulator : public Simulator
{
    Q_OBJECT

public:
    enum class Model { Classic, LowEnergy };

    explicit LaserMeterSimulator(Model model);
    void receive(const QByteArray &bytes) override;
    void pressButton(); // measures unasked

    float metres = 1.0626f;
    bool isBeamOn = false;

private:
    Model _model;
};

} // namespace vardel
