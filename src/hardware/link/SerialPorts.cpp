#include "hardware/link/SerialPorts.h"

#include <QFileInfo>
#include <QSerialPortInfo>
#include <QtConcurrentRun>

namespace vardel {

QList<SerialPort> serialPorts()
{
    QList<SerialPort> ports;
    for (const QSerialPortInfo &port : QSerialPortInfo::availablePorts())
        if (port.hasVendorIdentifier())
            ports << SerialPort{port.systemLocation(), port.description()};
    for (const QString &entry : qEnvironmentVariable("VARDEL_SIM_PORTS").split(';', Qt::SkipEmptyParts)) {
        const SerialPort port{entry.section('=', 1), entry.section('=', 0, 0)};
        if (QFileInfo::exists(port.path))
            ports << port;
    }
    return ports;
}

SerialPortWatcher::SerialPortWatcher(QObject *parent)
    : QObject(parent)
{
    _timer.setInterval(1000); // Qt has no signal for it
    connect(&_timer, &QTimer::timeout, this, &SerialPortWatcher::look);
    connect(&_look, &QFutureWatcherBase::finished, this, &SerialPortWatcher::compare);
}

void SerialPortWatcher::start()
{
    if (_timer.isActive())
        return;
    _timer.start();
    look();
}

void SerialPortWatcher::look()
{
    if (!_look.isRunning())
        _look.setFuture(QtConcurrent::run(serialPorts));
}

void SerialPortWatcher::compare()
{
    const QList<SerialPort> before = _ports, now = _look.result();
    _ports = now;
    for (const SerialPort &port : before)
        if (!now.contains(port))
            emit removed(port);
    for (const SerialPort &port : now)
        if (!before.contains(port))
            emit added(port);
}

} // namespace vardel
