#include "hardware/BluetoothDiscovery.h"
#include "hardware/HardwareReports.h"
#include "hardware/link/BleLink.h"
#include "hardware/link/BluetoothWatcher.h"
#include "hardware/link/RfcommLink.h"

#include <QDBusConnection>
#include <QDBusMetaType>
#include <QDBusVirtualObject>
#include <QSignalSpy>
#include <gtest/gtest.h>
#include <sys/socket.h>

using namespace vardel;

namespace {

class Head : public Device
{
public:
    void connectDevice() override { _phase = Phase::Connected; }
    void disconnectDevice() override { endConnection(); }
    void measure() override { }
};

using Interfaces = QMap<QString, QVariantMap>;
using Objects = QMap<QDBusObjectPath, Interfaces>;

// The system's Bluetooth service, with a classic meter in reach.
class BluetoothService : public QDBusVirtualObject
{
public:
    explicit BluetoothService(const QString &address)
        : _address(address)
    {
        qDBusRegisterMetaType<Interfaces>();
        qDBusRegisterMetaType<Objects>();
        _bus.registerVirtualObject("/", this, QDBusConnection::SubPath);
        _bus.registerService("org.bluez");
    }
    ~BluetoothService() override { QDBusConnection::disconnectFromBus("bluez"); }

    QString introspect(const QString &) const override { return {}; }
    bool handleMessage(const QDBusMessage &call, const QDBusConnection &) override
    {
        if (call.member() == "GetManagedObjects") {
            const Interfaces device{{"org.bluez.Device1", {{"Address", _address}}}};
            return _bus.send(call.createReply(QVariant::fromValue(Objects{{QDBusObjectPath("/1"), device}})));
        }
        if (call.member() == "RegisterProfile") {
            _profile = qvariant_cast<QDBusObjectPath>(call.arguments()[0]).path();
            options = qdbus_cast<QVariantMap>(call.arguments()[2]);
        } else if (call.member() == "ConnectProfile") {
            connectTo(call.service());
        } else if (call.member() == "UnregisterProfile") {
            _line = {};
        }
        return _bus.send(call.createReply());
    }

    QVariantMap options;
    QLocalSocket meter;

private:
    void connectTo(const QString &program)
    {
        int ends[2];
        ASSERT_EQ(::socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
        meter.setSocketDescriptor(ends[0]);
        _line.giveFileDescriptor(ends[1]);
        QDBusMessage call
            = QDBusMessage::createMethodCall(program, _profile, "org.bluez.Profile1", "NewConnection");
        _bus.send(
            call << QVariant::fromValue(QDBusObjectPath("/1")) << QVariant::fromValue(_line)
                 << QVariantMap());
    }

    QDBusConnection _bus
        = QDBusConnection::connectToBus(qEnvironmentVariable("DBUS_SYSTEM_BUS_ADDRESS"), "bluez");
    QString _address, _profile;
    QDBusUnixFileDescriptor _line; // kept until the profile is gone
};

QBluetoothDeviceInfo peer(const QString &address, const QString &name)
{
    return {QBluetoothAddress(address), name, 0};
}

TEST(Bluetooth, HeadsComeAndGo)
{
    HardwareManager manager;
    HardwareReports reports(manager);
    BluetoothWatcher watcher;
    manager.addDiscovery(
        new BluetoothDiscovery(&watcher, "Pelmar", [](const QBluetoothDeviceInfo &) { return new Head; }));
    const QString address = "00:13:43:00:00:01";
    emit watcher.found(peer(address, "PELMAR"));
    emit watcher.found(peer(address, "PELMAR"));
    emit watcher.found(peer("00:13:43:00:00:02", "Pelmar 2"));
    EXPECT_EQ(reports.until({}, 0), QStringList("added"));

    Device *head = manager.devices()[0];
    manager.connectTo(head);
    for (int i = 0; i < 3; ++i)
        emit watcher.passed({});
    EXPECT_EQ(manager.devices().size(), 1) << "a connected head is silent";
    head->disconnectDevice();
    reports.until("disconnected");
    emit watcher.passed({});
    emit watcher.passed({address});
    emit watcher.passed({});
    EXPECT_EQ(manager.devices().size(), 1) << "missed once";
    emit watcher.passed({});
    EXPECT_TRUE(manager.devices().isEmpty());
}

TEST(Bluetooth, ClassicMetersAreReachedWithoutPairing)
{
    const QString address = "00:13:43:00:00:01";
    BluetoothService service(address);
    RfcommLink link{QBluetoothAddress(address)};
    QSignalSpy opened(&link, &Link::opened), received(&link, &Link::received), closed(&link, &Link::closed);
    const auto isMeterFree = [&] { return service.meter.state() == QLocalSocket::UnconnectedState; };

    link.open();
    ASSERT_TRUE(opened.wait(kPatience));
    EXPECT_FALSE(service.options.value("RequireAuthentication", true).toBool());
    EXPECT_TRUE(link.write("g\r\n"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return service.meter.readAll() == "g\r\n"; }));
    service.meter.write("?\r\n");
    ASSERT_TRUE(received.wait(kPatience));
    EXPECT_EQ(received[0][0].toByteArray(), "?\r\n");
    link.close();
    EXPECT_TRUE(QTest::qWaitFor(isMeterFree));

    // Whoever only looks whether it answers
    QObject::connect(&link, &Link::opened, &link, &Link::close, Qt::SingleShotConnection);
    link.open();
    ASSERT_TRUE(opened.wait(kPatience));
    EXPECT_TRUE(QTest::qWaitFor(isMeterFree));
    EXPECT_TRUE(closed.isEmpty());

    link.open();
    ASSERT_TRUE(opened.wait(kPatience));
    service.meter.close(); // switched off
    ASSERT_TRUE(closed.wait(kPatience));
    EXPECT_FALSE(link.write("g"));
}

// Needs no radio: whatever this computer has, opening ends in one signal.
TEST(Bluetooth, LinksToNobodyAreClosed)
{
    const auto info = peer("00:13:43:00:00:01", "Nobody");
    const QBluetoothUuid uuid(QString("d776ffff-2541-829b-f84a-b2cef9a9f9ef"));
    BleLink ble(info, {uuid, uuid, uuid, true});
    RfcommLink rfcomm(info.address());
    for (Link *link : {static_cast<Link *>(&ble), static_cast<Link *>(&rfcomm)}) {
        int closed = 0;
        QObject::connect(link, &Link::closed, [&] { ++closed; });
        link->open();
        EXPECT_FALSE(link->write("x"));
        EXPECT_TRUE(QTest::qWaitFor([&] { return closed > 0; }, 25000));
        EXPECT_EQ(closed, 1);
    }
    BluetoothWatcher watcher;
    watcher.start();
    QTest::qWait(50);
    watcher.stop();
}

} // namespace
