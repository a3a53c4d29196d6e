#include "simulators/LaserMeterSimulator.h"

#include <QtEndian>
#include <cmath>

namespace vardel {

LaserMeterSimulator::LaserMeterSimulator(Model model)
    : _model(model)
{
}

void LaserMeterSimulator::receive(const QByteArray &bytes)
{
    for (char command : bytes) {
        if (command == 'g') {
            pressButton();
        } else if (command == 'o' || command == 'p' || command == 'c') {
            isBeamOn = command == 'o';
            if (_model == Model::Classic)
                answer("?\r\n");
        }
    }
}

void LaserMeterSimulator::pressButton()
{
    if (_model == Model::LowEnergy) {
        QByteArray value(4, 0);
        qToLittleEndian(metres, value.data());
        return answer(fault == Fault::ErrorReply ? value + '\0' : value);
    }
    if (fault == Fault::ErrorReply)
        return answer("@E255\r\n");
    const int tenthsOfMm = int(std::lround(metres * 10000));
    answer("31..06+" + QByteArray::number(tenthsOfMm).rightJustified(8, '0') + " 51....+0000+000 \r\n");
}

} // namespace vardel
