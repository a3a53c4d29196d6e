#include "hardware/link/RfcommLink.h"

#include "core/Logger.h"

namespace vardel {

RfcommLink::RfcommLink(const QBluetoothAddress &address, QObject *parent)
    : Link(parent)
    , _address(address)
{
    _timeLimit.setSingleShot(true);
    _timeLimit.setInterval(20000);
    connect(&_timeLimit, &QTimer::timeout, this, [this] { fail("Not in reach"); });
}

RfcommLink::~RfcommLink()
{
    close();
}

void RfcommLink::open()
{
    close();
    _socket = new QBluetoothSocket(QBluetoothServiceInfo::RfcommProtocol, this);
    // With any other setting the system would pair with the device, which locks its measuring service.
    _socket->setPreferredSecurityFlags(QBluetooth::Security::NoSecurity);
    connect(_socket, &QBluetoothSocket::connected, this, [this] {
        _timeLimit.stop();
        emit opened();
    });
    connect(_socket, &QBluetoothSocket::readyRead, this, [this] { emit received(_socket->readAll()); });
    connect(_socket, &QBluetoothSocket::disconnected, this, [this] { fail("Session Ended"); });
    connect(_socket, &QBluetoothSocket::errorOccurred, this, [this] { fail(_socket->errorString()); });
    _timeLimit.start();
    _socket->connectToService(_address, QBluetoothUuid::ServiceClassUuid::SerialPort);
}

void RfcommLink::close()
{
    _timeLimit.stop();
    if (!_socket)
        return;
    _socket->disconnect(this);
    // A search ends with its socket: stopped while it tells of its error, it would crash.
    if (_socket->state() != QBluetoothSocket::SocketState::ServiceLookupState)
        _socket->abort();
    std::exchange(_socket, nullptr)->deleteLater(); // this may run within one of its signals
}

bool RfcommLink::write(const QByteArray &bytes)
{
    return _socket && _socket->state() == QBluetoothSocket::SocketState::ConnectedState
        && _socket->write(bytes) == bytes.size();
}

void RfcommLink::fail(const QString &reason)
{
    logError("Device.Bt", reason, {{"device", _address.toString()}});
    close();
    emit closed(reason);
}

} // namespace vardel
