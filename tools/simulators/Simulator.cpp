#include "simulators/Simulator.h"

namespace vardel {

Simulator::Simulator()
{
    connect(this, &Simulator::sends, this, [this](const QByteArray &bytes) {
        _pieces << bytes.left(bytes.size() / 2) << bytes.mid(bytes.size() / 2);
        _stream.start(2);
    });
    connect(&_stream, &QTimer::timeout, this, [this] {
        if (_pieces.isEmpty())
            _stream.stop();
        else
            emit streams(_pieces.takeFirst());
    });
}

void Simulator::answer(const QByteArray &bytes)
{
    if (fault != Fault::Silent)
        QTimer::singleShot(
            fault == Fault::Late ? lateness : std::chrono::milliseconds(0), this,
            [this, bytes] { emit sends(bytes); });
}

} // namespace vardel
