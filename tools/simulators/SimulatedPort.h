#pragma once

#include <QObject>
#include <QSocketNotifier>
#include <memory>

namespace vardel {

class Simulator;

// Stands in for a USB serial port: a pseudo-terminal behind a path that stays the same. It carries a
// simulated Bluetooth LE device, too, packet by packet.
class SimulatedPort : public QObject
{
    Q_OBJECT

public:
    enum class Kind { Stream, Packets };

    SimulatedPort(
        Simulator &simulator, const QString &path, Kind kind = Kind::Stream, QObject *parent = nullptr);
    ~SimulatedPort() override;

    void plugIn();
    void unplug(); // the cable is pulled
    QString path() const { return _path; }

private:
    void send(const QByteArray &bytes);
    void read();

    Simulator &_simulator;
    QString _path;
    Kind _kind;
    QByteArray _packets; // not whole yet
    int _ownEnd = -1, _otherEnd = -1;
    std::unique_ptr<QSocketNotifier> _readable;
};

} // namespace vardel
