#pragma once

#include "hardware/link/Link.h"

#include <QBluetoothAddress>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusUnixFileDescriptor>
#include <QLocalSocket>
#include <QTimer>
#include <functional>

namespace vardel {

// The serial channel of a classic Bluetooth device. The system connects to it for a profile, an object of
// ours on its bus, and hands the connection over. For Qt's socket it would pair with the device, which locks
// its measuring service. It knows one such profile at a time, so a second device is reached once the first is
// left.
class RfcommLink : public Link
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.bluez.Profile1")

public:
    explicit RfcommLink(const QBluetoothAddress &address, QObject *parent = nullptr);
    ~RfcommLink() override;

    void open() override;
    void close() override;
    bool write(const QByteArray &bytes) override;

    // Called by the system
    Q_SCRIPTABLE void NewConnection(
        const QDBusObjectPath &device, QDBusUnixFileDescriptor socket, const QVariantMap &properties);

private:
    void ask(const QDBusMessage &call, std::function<void(const QDBusMessage &answer)> next);
    void fail(const QString &reason);

    QBluetoothAddress _address;
    QString _profile; // its path, a new one each time; empty while the link is closed
    QLocalSocket *_socket = nullptr;
    QTimer _timeLimit; // of opening
};

} // namespace vardel
