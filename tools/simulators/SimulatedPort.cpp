#include "simulators/SimulatedPort.h"

#include "hardware/link/PacketLink.h"
#include "simulators/Simulator.h"

#include <QFile>
#include <pty.h>
#include <termios.h>
#include <unistd.h>

namespace vardel {

SimulatedPort::SimulatedPort(Simulator &simulator, const QString &path, Kind kind, QObject *parent)
    : QObject(parent)
    , _simulator(simulator)
    , _path(path)
    , _kind(kind)
{
    if (kind == Kind::Stream)
        connect(&simulator, &Simulator::streams, this, &SimulatedPort::send);
    else
        connect(&simulator, &Simulator::sends, this, [this](const QByteArray &packet) {
            send(PacketLink::framed(packet));
        });
    plugIn();
}

SimulatedPort::~SimulatedPort()
{
    unplug();
}

void SimulatedPort::plugIn()
{
    char name[256];
    termios raw{};
    cfmakeraw(&raw);
    // The other end stays open here, too, so that the line outlives each program that uses it.
    if (_ownEnd >= 0 || openpty(&_ownEnd, &_otherEnd, name, &raw, nullptr) != 0)
        return;
    QFile::remove(_path);
    QFile::link(name, _path);
    _readable = std::make_unique<QSocketNotifier>(_ownEnd, QSocketNotifier::Read);
    connect(_readable.get(), &QSocketNotifier::activated, this, &SimulatedPort::read);
}

void SimulatedPort::unplug()
{
    if (_ownEnd < 0)
        return;
    _readable.reset();
    QFile::remove(_path);
    close(_otherEnd);
    close(_ownEnd);
    _ownEnd = _otherEnd = -1;
}

void SimulatedPort::send(const QByteArray &bytes)
{
    if (_ownEnd >= 0 && write(_ownEnd, bytes.data(), size_t(bytes.size())) != bytes.size())
        qWarning("%s: not sent", qPrintable(_path));
}

void SimulatedPort::read()
{
    char bytes[256];
    const ssize_t count = ::read(_ownEnd, bytes, sizeof bytes);
    if (count <= 0)
        return;
    if (_kind == Kind::Stream)
        return _simulator.receive(QByteArray(bytes, count));
    _packets.append(bytes, count);
    for (const QByteArray &packet : PacketLink::takePackets(_packets))
        _simulator.receive(packet);
}

} // namespace vardel
