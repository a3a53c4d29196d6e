/*
 * Opens a serial channel to a classic Bluetooth device through the system's service. open() puts
 * this object on the bus, registers it as a profile, looks up the device and asks for a
 * connection, each step after the answer to the one before. The system hands over the socket by
 * calling NewConnection(), and from then on bytes go straight through it. The profile's path marks
 * the session: it is empty while the link is closed, and answers meant for another path are
 * dropped.
 */
#include "hardware/link/RfcommLink.h"

#include "core/Logger.h"
#include "hardware/link/Bluez.h"

#include <QDBusConnection>

namespace vardel {

static const QString kSerialPort = QStringLiteral("00001101-0000-1000-8000-00805f9b34fb");

static QDBusMessage callProfiles(const char *method, const QString &profile)
{
    return bluez::call("/org/bluez", "org.bluez.ProfileManager1", method)
        << QVariant::fromValue(QDBusObjectPath(profile));
}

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
    if (!bluez::isRunning())
        return fail("No Bluetooth");
    static int count = 0;
    // Counted across all links, so no two sessions share a path and a late answer can be told
    // apart.
    _profile = "/serial/" + QString::number(++count);
    _timeLimit.start();
    // On the bus before the profile is registered, so that the system finds the object when it
    // calls.
    QDBusConnection::systemBus().registerObject(_profile, this, QDBusConnection::ExportScriptableInvokables);
    const QVariantMap options{{"Role", "client"}, {"RequireAuthentication", false}};
    ask(callProfiles("RegisterProfile", _profile) << kSerialPort << options, [this](const QDBusMessage &) {
        ask(bluez::listDevices(), [this](const QDBusMessage &answer) {
            const QString path = bluez::devices(answer)[_address.toString()]["Path"].toString();
            // The system does not know the device, so there is nothing to connect to.
            if (path.isEmpty())
                return fail("Not in reach");
            ask(bluez::call(path, "org.bluez.Device1", "ConnectProfile") << kSerialPort,
                [this](const QDBusMessage &) {
                    // The time limit covers everything up to this answer, the lookup included.
                    _timeLimit.stop();
                    emit opened();
                });
        });
    });
}

void RfcommLink::ask(const QDBusMessage &call, std::function<void(const QDBusMessage &)> next)
{
    // Remembers the session that asks. If /serial/1 is closed and the link reopened as /serial/2,
    // an answer for the first must neither fail the second nor carry on with it.
    bluez::ask(call, this, [=, this, profile = _profile](const QDBusMessage &answer) {
        if (profile != _profile) // closed meanwhile
            return;
        answer.type() == QDBusMessage::ErrorMessage ? fail(answer.errorMessage()) : next(answer);
    });
}

void RfcommLink::NewConnection(const QDBusObjectPath &, QDBusUnixFileDescriptor socket, const QVariantMap &)
{
    // A connection that comes after closing, or a second one, is not taken; its descriptor is
    // closed along with the argument.
    if (_profile.isEmpty() || _socket)
        return;
    _socket = new QLocalSocket(this);
    connect(_socket, &QLocalSocket::readyRead, this, [this] { emit received(_socket->readAll()); });
    connect(_socket, &QLocalSocket::disconnected, this, [this] { fail("Session Ended"); });
    // Taken out of the argument, which would otherwise close it on return. The signals are
    // connected before, so that early bytes are not missed.
    _socket->setSocketDescriptor(socket.takeFileDescriptor());
}

void RfcommLink::close()
{
    _timeLimit.stop();
    // Already closed, as when open() or the destructor calls this on an idle link.
    if (_profile.isEmpty())
        return;
    // The system has a hand on the connection, too, or is still making it: both end with the profile.
    QDBusConnection system = QDBusConnection::systemBus();
    // Sent without waiting for an answer, and while the path is still known: the next line empties
    // it.
    system.send(callProfiles("UnregisterProfile", _profile));
    system.unregisterObject(std::exchange(_profile, {}));
    if (!_socket)
        return;
    // Before the abort, which would otherwise report the end of the session as a failure.
    _socket->disconnect(this);
    _socket->abort();
    std::exchange(_socket, nullptr)->deleteLater(); // this may run within one of its signals
}

bool RfcommLink::write(const QByteArray &bytes)
{
    return _socket && _socket->write(bytes) == bytes.size();
}

void RfcommLink::fail(const QString &reason)
{
    logError("Device.Bt", reason, {{"device", _address.toString()}});
    // Closed first, so that the receiver of the signal can open the link again.
    close();
    emit closed(reason);
}

} // namespace vardel
