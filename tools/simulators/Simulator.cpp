#include "simulators/Simulator.h"

#include <QTimer>

namespace vardel {

void Simulator::answer(const QByteArray &bytes)
{
    if (fault != Fault::Silent)
        QTimer::singleShot(
            fault == Fault::Late ? lateness : std::chrono::milliseconds(0), this,
            [this, bytes] { emit sends(bytes); });
}

} // namespace vardel
