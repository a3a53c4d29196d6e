/*
 * Tests discovery, pairing and both kinds of Bluetooth link against a service that takes the name
 * org.bluez on the bus and answers from a fixed table of objects. For a classic link it hands over
 * one end of a socket pair, and the test plays the meter at the other end. Where callers block
 * while they wait, the service runs in a thread of its own. The remaining tests do without it:
 * they emit the watcher's signals by hand, let a silent program hold the name, or open links to an
 * address that should not answer.
 */
#include "hardware/BluetoothDiscovery.h"
#include "hardware/HardwareReports.h"
#include "hardware/link/BleLink.h"
#include "hardware/link/BluetoothPairings.h"
#include "hardware/link/BluetoothWatcher.h"
#include "hardware/link/Bluez.h"
#include "hardware/link/RfcommLink.h"

#include <QDBusConnection>
#include <QDBusMetaType>
#include <QDBusVirtualObject>
#include <QLibrary>
#include <QSignalSpy>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <thread>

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

// The system's Bluetooth service. It hands over a line to whichever device it shall connect to.
class BluetoothService : public QDBusVirtualObject
{
public:
    explicit BluetoothService(const Objects &objects)
        : _objects(objects)
    {
        qDBusRegisterMetaType<Interfaces>();
        qDBusRegisterMetaType<Objects>();
        _bus.registerVirtualObject("/", this, QDBusConnection::SubPath);
        _bus.registerService("org.bluez");
    }
    ~BluetoothService() override
    {
        // Calls that still wait are refused through the connection: Qt does not keep it for them.
        _bus.unregisterObject("/");
        QCoreApplication::removePostedEvents(this);
        QDBusConnection::disconnectFromBus("bluez");
    }

    QString introspect(const QString &) const override { return {}; }
    // Each call gets a reply, an empty one if there is nothing to tell, so that no caller runs
    // into its time limit.
    bool handleMessage(const QDBusMessage &call, const QDBusConnection &) override
    {
        const QVariantList arguments = call.arguments();
        QVariantList answer;
        if (call.member() == "GetManagedObjects") {
            answer << QVariant::fromValue(_objects);
        } else if (call.member() == "Get") {
            // The arguments are interface and property: org.bluez.Device1 and Paired at /0/3 give
            // true in the Radio table.
            const Interfaces object = _objects[QDBusObjectPath(call.path())];
            answer << QVariant::fromValue(
                QDBusVariant(object[arguments[0].toString()][arguments[1].toString()]));
        } else if (call.member() == "RegisterProfile") {
            _profile = qvariant_cast<QDBusObjectPath>(arguments[0]).path();
            options = qdbus_cast<QVariantMap>(arguments[2]);
        } else if (call.member() == "ConnectProfile") {
            connectTo(call.service());
        } else if (call.member() == "UnregisterProfile") {
            // The service's copy of the line has to go too, or the device would not notice that
            // the link has closed its own.
            _line = {};
        } else if (call.member() == "RemoveDevice") {
            removed << qvariant_cast<QDBusObjectPath>(arguments[0]).path();
        } else if (call.member() == "WriteValue") {
            ++commands;
        }
        return _bus.send(call.createReply(answer));
    }

    QVariantMap options;
    QStringList removed;
    // Counted in the service's thread while the test reads it.
    std::atomic_int commands = 0;
    QLocalSocket device;

private:
    // Plays the part of BlueZ that gives a connected socket to the program that asked. It returns
    // nothing because ASSERT_EQ can only leave a void function.
    void connectTo(const QString &program)
    {
        int ends[2];
        ASSERT_EQ(::socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
        device.setSocketDescriptor(ends[0]);
        _line.giveFileDescriptor(ends[1]);
        QDBusMessage call
            = QDBusMessage::createMethodCall(program, _profile, "org.bluez.Profile1", "NewConnection");
        _bus.send(
            call << QVariant::fromValue(QDBusObjectPath("/1")) << QVariant::fromValue(_line)
                 << QVariantMap());
    }

    QDBusConnection _bus
        = QDBusConnection::connectToBus(qEnvironmentVariable("DBUS_SYSTEM_BUS_ADDRESS"), "bluez");
    const Objects _objects;
    QString _profile;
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
    // One address twice and a longer name: only the first finding adds a head, and PELMAR matches
    // Pelmar in spite of its case.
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
    // The round that contains the address starts the count anew: missed, seen, missed leaves the
    // head, and only a second miss in a row removes it.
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
    BluetoothService service({{QDBusObjectPath("/1"), {{"org.bluez.Device1", {{"Address", address}}}}}});
    RfcommLink link{QBluetoothAddress(address)};
    QSignalSpy opened(&link, &Link::opened), received(&link, &Link::received), closed(&link, &Link::closed);
    // The device's end of the line turns unconnected once nobody holds the other end.
    const auto isMeterFree = [&] { return service.device.state() == QLocalSocket::UnconnectedState; };

    link.open();
    ASSERT_TRUE(opened.wait(kPatience));
    // The default of true makes a missing option fail as well.
    EXPECT_FALSE(service.options.value("RequireAuthentication", true).toBool());
    EXPECT_TRUE(link.write("g\r\n"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return service.device.readAll() == "g\r\n"; }));
    service.device.write("?\r\n");
    ASSERT_TRUE(received.wait(kPatience));
    EXPECT_EQ(received[0][0].toByteArray(), "?\r\n");
    link.close();
    EXPECT_TRUE(QTest::qWaitFor(isMeterFree));

    // Whoever only looks whether it answers
    QObject::connect(&link, &Link::opened, &link, &Link::close, Qt::SingleShotConnection);
    // Closes from within its own opened signal, which must still free the meter.
    link.open();
    ASSERT_TRUE(opened.wait(kPatience));
    EXPECT_TRUE(QTest::qWaitFor(isMeterFree));
    // Closing on one's own account reports nothing; a loss from the other side does, as below.
    EXPECT_TRUE(closed.isEmpty());

    link.open();
    ASSERT_TRUE(opened.wait(kPatience));
    service.device.close(); // switched off
    ASSERT_TRUE(closed.wait(kPatience));
    EXPECT_FALSE(link.write("g"));
}

// A radio that knows some devices. It has a thread of its own, since others wait for its answers.
class Radio : public testing::Test
{
protected:
    // The service is moved before the thread starts; from then on its calls are handled there.
    Radio()
    {
        service.moveToThread(&thread);
        thread.start();
    }
    ~Radio() override { stop(); }
    // Ends the thread and waits for it, after which the service's lists can be read without a
    // race. A second call does nothing, so the destructor may repeat it.
    void stop()
    {
        thread.quit();
        thread.wait();
    }
    static Interfaces device(const QString &address, const QStringList &states)
    {
        QVariantMap properties{{"Adapter", QVariant::fromValue(QDBusObjectPath("/0"))}, {"Address", address}};
        for (const char *state : {"Connected", "ServicesResolved", "Paired", "Bonded", "Trusted"})
            properties[state] = states.contains(state);
        return {{"org.bluez.Device1", properties}};
    }

    const QString forgotten = "00:13:43:00:00:01", connected = "00:13:43:00:00:02",
                  paired = "00:13:43:00:00:03", pairedByItself = "00:13:43:00:00:04",
                  measuring = "d776ffff-2541-829b-f84a-b2cef9a9f9ef";
    // The paths build the tree: adapter /0, devices /0/1 to /0/4, and below the connected one a
    // service with one characteristic and its descriptor. Only /0/2 is connected; /0/3 and /0/4
    // are bonded.
    BluetoothService service{
        {{QDBusObjectPath("/0"),
          {{"org.bluez.Adapter1",
            {{"Address", "00:AA:00:00:00:01"},
             {"Powered", true},
             {"Discoverable", false},
             {"Discovering", true}}}}},
         {QDBusObjectPath("/0/1"), device(forgotten, {})},
         {QDBusObjectPath("/0/2"), device(connected, {"Connected", "ServicesResolved", "Paired"})},
         {QDBusObjectPath("/0/2/service1"),
          {{"org.bluez.GattService1", {{"UUID", measuring}, {"Primary", true}}}}},
         {QDBusObjectPath("/0/2/service1/char1"),
          {{"org.bluez.GattCharacteristic1", {{"UUID", measuring}, {"Flags", QStringList("notify")}}}}},
         {QDBusObjectPath("/0/2/service1/char1/desc1"),
          {{"org.bluez.GattDescriptor1", {{"UUID", "00002902-0000-1000-8000-00805f9b34fb"}}}}},
         {QDBusObjectPath("/0/3"), device(paired, {"Paired", "Bonded"})},
         {QDBusObjectPath("/0/4"), device(pairedByItself, {"Paired", "Bonded"})}}};
    QThread thread;
};

// As a crash of the program leaves them.
TEST_F(Radio, FindsHeadsThatAreStillConnected)
{
    BluetoothWatcher watcher;
    QStringList found;
    QObject::connect(&watcher, &BluetoothWatcher::found, [&](const QBluetoothDeviceInfo &device) {
        found << device.address().toString();
    });
    watcher.start();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !found.isEmpty(); }));
    EXPECT_EQ(found, QStringList(connected));
}

TEST_F(Radio, KeepsThePairsOfTheUser)
{
    {
        BluetoothPairings pairings;
        EXPECT_FALSE(pairings.isPaired(connected));
        EXPECT_TRUE(pairings.isPaired(paired));
        pairings.onConnected(connected);
        pairings.onConnected(pairedByItself);
        // The only difference from the paired one is onConnected(), after which the pair no longer
        // counts as the user's.
        EXPECT_FALSE(pairings.isPaired(pairedByItself));
    }
    EXPECT_TRUE(BluetoothPairings().isPaired(paired));
    // The list of removed devices is filled by the service's thread without a lock, so that thread
    // has to end first.
    stop();
    EXPECT_EQ(service.removed, QStringList("/0/4"));
}

TEST_F(Radio, GivesHeadsTheirCommandsOnceItsServiceIsBack)
{
    qputenv("BLUETOOTH_FORCE_DBUS_LE_VERSION", "5.66"); // on computers without a radio, too
    const QBluetoothUuid uuid(measuring);
    BleLink link(peer(connected, "Pelmar"), {uuid, uuid, uuid, false});
    QSignalSpy opened(&link, &Link::opened);
    link.open();
    ASSERT_TRUE(opened.wait(kPatience));

    // The name is given up and taken again on the service's own connection, as when the daemon
    // restarts. What is written in between must be accepted and arrive: three writes, three
    // WriteValue calls.
    QDBusConnection("bluez").unregisterService("org.bluez");
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(link.write("x"));
    QDBusConnection("bluez").registerService("org.bluez");
    EXPECT_TRUE(QTest::qWaitFor([&] { return service.commands == 3; }));
}

// Calls a function of libdbus that is looked up by name while running. The parameter types come
// from the values given, so a null has to be passed as a typed pointer, and results other than
// pointers are not to be used.
template <class... Values> void *callDBus(const char *function, Values... values)
{
    return reinterpret_cast<void *(*)(Values...)>(QLibrary("dbus-1", 3).resolve(function))(values...);
}

TEST(Bluetooth, AServiceThatHangsKeepsNobody)
{
    // It has its name, but reads nothing that it is sent. Qt would answer in its place.
    void *const noError = nullptr;
    void *const service = callDBus("dbus_bus_get_private", 1, noError); // on the system's bus
    callDBus("dbus_bus_request_name", service, "org.bluez", 0, noError);
    QElapsedTimer time;
    time.start();
    EXPECT_FALSE(bluez::isRunning());
    EXPECT_FALSE(BluetoothPairings().isPaired("00:13:43:00:00:01"));
    // Both questions together stay below the 25 seconds that a single D-Bus call waits by default.
    EXPECT_LT(time.elapsed(), 10000);

    std::atomic_bool goesOn = true;
    // As soon as something reads the connection, libdbus answers calls that have no handler, which
    // is enough to count as running.
    std::thread reader([&] {
        while (goesOn)
            callDBus("dbus_connection_read_write_dispatch", service, 10);
    });
    EXPECT_TRUE(QTest::qWaitFor(bluez::isRunning));
    // The reader uses the connection until it is joined, so closing comes after.
    goesOn = false;
    reader.join();
    // A private connection has to be closed before its last reference is dropped.
    callDBus("dbus_connection_close", service);
    callDBus("dbus_connection_unref", service);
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
