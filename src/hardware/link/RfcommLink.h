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

// The serial channel of a classic Bluetooth device. The system makes the connection for a profile, which is
// an object of ours on its bus, and hands it over. Not with Qt's socket, for which it would pair with the
// device: that locks its measuring service.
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
