#include "app/platform/SystemWatcher.h"

#include <QDBusMessage>
#include <QDBusVirtualObject>
#include <QProcess>
#include <QSignalSpy>
#include <QTest>

#include <gtest/gtest.h>
#include <poll.h>
#include <unistd.h>

namespace vardel {

namespace {

const QString kService = "org.freedesktop.login1", kPath = "/org/freedesktop/login1",
              kManager = "org.freedesktop.login1.Manager";

// The part of the system that puts the computer to sleep.
class Logind : public QDBusVirtualObject
{
public:
    explicit Logind(QDBusConnection bus)
        : bus(bus)
    {
        bus.registerVirtualObject(kPath, this);
        bus.registerService(kService);
    }
    QString introspect(const QString &) const override { return {}; }
    bool handleMessage(const QDBusMessage &message, const QDBusConnection &) override
    {
        int ends[2];
        if (message.member() != "Inhibit" || message.arguments().value(3) != "delay" || ::pipe(ends) != 0)
            return false;
        _end = ends[0];
        const QDBusUnixFileDescriptor delay(ends[1]);
        ::close(ends[1]);
        return bus.send(message.createReply(QVariant::fromValue(delay)));
    }
    void tell(bool isBefore)
    {
        QDBusMessage signal = QDBusMessage::createSignal(kPath, kManager, "PrepareForSleep");
        bus.send(signal << isBefore);
    }
    bool isDelayed() const
    {
        pollfd end{_end, POLLIN, 0};
        return _end >= 0 && ::poll(&end, 1, 0) == 0;
    }
    QDBusConnection bus;

private:
    int _end = -1;
};

} // namespace

TEST(SystemWatcherTest, TheComputerWaitsUntilAllIsStored)
{
    QProcess daemon;
    daemon.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
    ASSERT_TRUE(daemon.waitForReadyRead());
    const QString address = QString::fromUtf8(daemon.readLine()).trimmed();
    Logind logind(QDBusConnection::connectToBus(address, "logind"));
    SystemWatcher sleep(QDBusConnection::connectToBus(address, "program"));
    QSignalSpy suspending(&sleep, &SystemWatcher::suspending), resuming(&sleep, &SystemWatcher::resuming);

    for (int night = 0; night < 2; ++night) {
        ASSERT_TRUE(QTest::qWaitFor([&] { return logind.isDelayed(); }));
        QTest::qWait(20); // its answer has arrived
        logind.tell(true);
        ASSERT_TRUE(suspending.wait(kPatience));
        EXPECT_TRUE(logind.isDelayed());
        sleep.letSleep();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !logind.isDelayed(); }));
        logind.tell(false);
        ASSERT_TRUE(resuming.wait(kPatience));
    }
    QDBusConnection::disconnectFromBus("logind");
    QDBusConnection::disconnectFromBus("program");
    daemon.kill();
    daemon.waitForFinished();
}

} // namespace vardel
