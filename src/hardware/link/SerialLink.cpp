#include "hardware/link/SerialLink.h"

#include "core/Logger.h"

namespace vardel {

SerialLink::SerialLink(const QString &path, int baudRate, QObject *parent)
    : Link(parent)
{
    _port.setPortName(path);
    _port.setBaudRate(baudRate);
    connect(&_port, &QSerialPort::readyRead, this, [this] { emit received(_port.readAll()); });
    connect(&_port, &QSerialPort::errorOccurred, this, [this](QSerialPort::SerialPortError error) {
        if (error != QSerialPort::NoError)
            fail(_port.errorString());
    });
    // Some versions of Qt don't tell of a pulled cable.
    connect(&_unplugged, &QSocketNotifier::activated, this, [this] { fail("Unplugged"); });
}

void SerialLink::open()
{
    if (_port.open(QIODevice::ReadWrite)) {
        _unplugged.setSocket(_port.handle());
        _unplugged.setEnabled(true);
        _port.clear(QSerialPort::Input); // what came in the meantime answers nothing
        if (_port.isOpen())
            emit opened();
        return;
    }
    logError("Device.Usb", "Cannot open: " + _port.errorString(), {{"port", _port.portName()}});
    emit closed(_port.errorString());
}

void SerialLink::close()
{
    _unplugged.setEnabled(false);
    _port.close();
}

bool SerialLink::write(const QByteArray &bytes)
{
    return _port.isOpen() && _port.write(bytes) == bytes.size();
}

// A pulled cable is reported over and over until the port is closed.
void SerialLink::fail(const QString &reason)
{
    if (!_port.isOpen())
        return;
    logError("Device.Usb", reason, {{"port", _port.portName()}});
    close();
    emit closed(reason);
}

} // namespace vardel
