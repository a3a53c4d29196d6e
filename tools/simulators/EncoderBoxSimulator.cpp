#include "simulators/EncoderBoxSimulator.h"

namespace vardel {

void EncoderBoxSimulator::receive(const QByteArray &bytes)
{
    const auto hex
        = [](int ticks) { return QByteArray::number(quint32(ticks), 16).rightJustified(8, '0').toUpper(); };
    for (char command : bytes) {
        if (command == '!')
            horizontalTicks = verticalTicks = 0;
        else if (command != 'B')
            continue;
        QByteArray reply = hex(horizontalTicks) + ":0:" + hex(verticalTicks) + ":0:0";
        if (fault == Fault::ErrorReply || fault == Fault::WrongChecksum) // it has none: any damage
            reply[3] = 'x';
        answer(reply);
        horizontalTicks += fault == Fault::Moved;
    }
}

} // namespace vardel
