#pragma once

#include <QDBusConnection>
#include <QDBusUnixFileDescriptor>
#include <QObject>

namespace vardel {

// Tells of the computer's sleep and of its network, where the system does. The sleep waits for us, but a few
// seconds only.
class SystemWatcher : public QObject
{
    Q_OBJECT
public:
    explicit SystemWatcher(const QDBusConnection &system = QDBusConnection::systemBus());

    void letSleep(); // what has to be done before is done

signals:
    void suspending(); // answer with letSleep()
    void resuming();
    void networkChanged();

private slots:
    void onPrepareForSleep(bool isBefore);

private:
    void delaySleep();

    QDBusConnection _system;
    QDBusUnixFileDescriptor _delay; // the computer does not sleep before this is closed
};

} // namespace vardel
