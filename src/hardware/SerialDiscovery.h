#pragma once

#include "hardware/HardwareDiscovery.h"
#include "hardware/link/SerialPorts.h"

#include <QHash>

namespace vardel {

// Finds heads by the name of their USB serial port. It goes on after a stop, so that a head plugged in on
// the home page is there when the user comes to measure.
class SerialDiscovery : public HardwareDiscovery
{
    Q_OBJECT

public:
    using Make = std::function<Device *(const QString &path)>;
    SerialDiscovery(SerialPortWatcher *ports, const QStringList &names, Make make, QObject *parent = nullptr);

    void start() override;

private:
    void add(const SerialPort &port);

    SerialPortWatcher *_ports;
    QStringList _names;
    Make _make;
    QHash<QString, Device *> _devices; // by path
    bool _isStarted = false;
};

} // namespace vardel
