#pragma once

#include "hardware/link/Link.h"

namespace vardel {

class Simulator;

// Takes the place of a radio or a cable within one process.
class SimulatedLink : public Link
{
    Q_OBJECT

public:
    enum class Kind { Stream, Packets }; // a stream delivers everything in pieces

    SimulatedLink(Simulator &simulator, Kind kind, QObject *parent = nullptr);

    void open() override;
    void close() override { _isOpen = false; }
    bool write(const QByteArray &bytes) override;
    void breakOff(const QString &reason); // out of reach, switched off, unplugged

    bool isReachable = true;
    QList<QByteArray> written;

private:
    Simulator &_simulator;
    bool _isOpen = false;
};

} // namespace vardel
