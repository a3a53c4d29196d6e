#pragma once

#include <QObject>
#include <QSocketNotifier>
#include <memory>

namespace vardel {

class Simulator;

// Stands in for a USB serial port: a pseudo-terminal behind a path that stays the same.
class SimulatedPort : public QObject
{
    Q_OBJECT

public:
    SimulatedPort(Simulator &simulator, const QString &path, QObject *parent = nullptr);
    ~SimulatedPort() override;

    void plugIn();
    void unplug(); // the cable is pulled
    QString path() const { return _path; }

private:
    void send(const QByteArray &bytes);
    void read();

    Simulator &_simulator;
    QString _path;
    int _ownEnd = -1, _otherEnd = -1;
    std::unique_ptr<QSocketNotifier> _readable;
};

} // namespace vardel
