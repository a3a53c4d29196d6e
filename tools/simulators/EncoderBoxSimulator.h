#pragma once

#include "simulators/Simulator.h"

namespace vardel {

class EncoderBoxSimulator : public Simulator
{
    Q_OBJECT

public:
    void receive(const QByteArray &bytes) override;

    int horizontalTicks = 0, verticalTicks = 0;
};

} // namespace vardel
