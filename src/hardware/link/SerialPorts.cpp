#include "hardware/link/SerialPorts.h"

#include <QFileInfo>
#include <QSerialPortInfo>
#include <QtConcurrentRun>
#include <sys/stat.h>

namespace vardel {

// After its cable was pulled, the system still lists a port for a moment, but its file is gone.
static void addPort(QList<SerialPort> &ports, const QString &path, const QString &name)
{
    struct stat file;
    if (QFileInfo::exists(path) && lstat(qPrintable(path), &file) == 0)
        ports << SerialPort{path, name, file.st_ino};
}

static QList<SerialPort> simulatedPorts()
{
    QList<SerialPort> ports;
    for (const QString &entry : qEnvironmentVariable("VARDEL_SIM_PORTS").split(';', Qt::SkipEmptyParts))
        addPort(ports, entry.section('=', 1), entry.section('=', 0, 0));
    return ports;
}

QList<SerialPort> serialPorts()
{
    QList<SerialPort> ports;
    for (const QSerialPortInfo &port : QSerialPortInfo::availablePorts())
        if (port.hasVendorIdentifier())
            addPort(ports, port.systemLocation(), port.description());
    return ports + simulatedPorts();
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

// Listing the ports opens thousands of files, so it waits for a change. The name of a port can come some
// seconds after the port.
void SerialPortWatcher::look()
{
    const QDateTime devicesChanged = QFileInfo(QStringLiteral("/dev")).lastModified();
    const QList<SerialPort> simulated = simulatedPorts();
    if (devicesChanged != _devicesChanged || simulated != _simulated) {
        _devicesChanged = devicesChanged;
        _simulated = simulated;
        _looksLeft = 5;
    }
    if (_looksLeft == 0 || _look.isRunning())
        return;
    --_looksLeft;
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
