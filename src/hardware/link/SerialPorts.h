#pragma once

#include <QDateTime>
#include <QFutureWatcher>
#include <QObject>
#include <QTimer>

namespace vardel {

struct SerialPort {
    QString path, name; // the name is that of the USB product
    quint64 node = 0; // another one after the cable was pulled for a moment

    bool operator==(const SerialPort &) const = default;
};

// The USB ports of this computer, and those that the variable VARDEL_SIM_PORTS names for simulated heads:
// "NAME=PATH;NAME=PATH". A simulated port exists while its path does.
QList<SerialPort> serialPorts();

// Tells which serial ports come and go.
class SerialPortWatcher : public QObject
{
    Q_OBJECT

public:
    explicit SerialPortWatcher(QObject *parent = nullptr);

    void start(); // once started it goes on
    const QList<SerialPort> &ports() const { return _ports; }

signals:
    void added(const vardel::SerialPort &port);
    void removed(const vardel::SerialPort &port);

private:
    void look();
    void compare();

    QTimer _timer;
    QDateTime _devicesChanged; // when the system last added or removed one
    QList<SerialPort> _simulated;
    int _looksLeft = 0;
    QFutureWatcher<QList<SerialPort>> _look; // listing takes 15 ms, which would be seen in a moving drawing
    QList<SerialPort> _ports;
};

} // namespace vardel
