#include "simulators/SimulatedLink.h"

#include "simulators/Simulator.h"

#include <QTimer>

namespace vardel {

SimulatedLink::SimulatedLink(Simulator &simulator, Kind kind, QObject *parent)
    : Link(parent)
    , _simulator(simulator)
{
    connect(
        &simulator, kind == Kind::Stream ? &Simulator::streams : &Simulator::sends, this,
        [this](const QByteArray &bytes) {
            if (_isOpen)
                emit received(bytes);
        });
}

void SimulatedLink::open()
{
    QTimer::singleShot(0, this, [this] {
        _isOpen = isReachable;
        if (isReachable)
            emit opened();
        else
            emit closed("Not in reach");
    });
}

bool SimulatedLink::write(const QByteArray &bytes)
{
    if (!_isOpen)
        return false;
    written << bytes;
    _simulator.receive(bytes);
    return true;
}

void SimulatedLink::breakOff(const QString &reason)
{
    isReachable = false;
    if (std::exchange(_isOpen, false))
        emit closed(reason);
}

} // namespace vardel
