#pragma once

#include <QDBusConnection>
#include <QDBusUnixFileDescriptor>
#include <QObject>

namespace vardel {

// Tells of the computer's sleep, where the system does. It waits for us, but a few seconds only.
class SleepWatcher : public QObject
{
    Q_OBJECT
public:
    explicit SleepWatcher(const QDBusConnection &system = QDBusConnection::systemBus());

    void letSleep(); // what has to be done before is done

signals:
    void suspending(); // answer with letSleep()
    void resuming();

private slots:
    void onPrepareForSleep(bool isBefore);

private:
    void delaySleep();

    QDBusConnection _system;
    QDBusUnixFileDescriptor _delay; // the computer does not sleep before this is closed
};

} // namespace vardel
