#include "hardware/link/SerialLink.h"

#include "core/Logger.h"

namespace vardel {

SerialLink::SerialLink(const QString &path, int baudRate, QObject *parent)
    : Link(parent)
{
    _port.setPortName(path);
    _port.setBaudRate(baudRate);
    connect(&_port, &QSerialPort::readyRead, this, [this] { emit received(_port.readAll()); });
    // A pulled cable is reported over and over until the port is closed.
    connect(&_port, &QSerialPort::errorOccurred, this, [this](QSerialPort::SerialPortError error) {
        if (error == QSerialPort::NoError || !_port.isOpen())
            return;
        const QString reason = _port.errorString();
        logError("Device.Usb", reason, {{"port", _port.portName()}});
        _port.close();
        emit closed(reason);
    });
}

void SerialLink::open()
{
    if (_port.open(QIODevice::ReadWrite)) {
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
    _port.close();
}

bool SerialLink::write(const QByteArray &bytes)
{
    return _port.isOpen() && _port.write(bytes) == bytes.size();
}

} // namespace vardel
