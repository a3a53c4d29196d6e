/*
 * Checks how laser meters and encoder boxes that turn up separately are paired into heads. Tests
 * emit the signals of the port and Bluetooth watchers themselves, and the discovery tries the
 * parts over simulated links made by the functions it is given. Pairs that answer appear in the
 * manager, where names() reads them. A head that connects or waits at "before connect" holds up
 * further trials, so several tests cancel it before they look for more.
 */
#include "hardware/zarvo4x/Zarvo4xDiscovery.h"

#include "hardware/HardwareReports.h"
#include "hardware/link/BluetoothWatcher.h"
#include "simulators/EncoderBoxSimulator.h"
#include "simulators/LaserMeterSimulator.h"
#include "simulators/SimulatedLink.h"

#include <gtest/gtest.h>

using namespace vardel;
using namespace std::chrono_literals;

namespace {

QBluetoothDeviceInfo peer(const QString &address, const QString &name, bool isLowEnergy = false)
{
    QBluetoothDeviceInfo info(QBluetoothAddress(address), name, 0);
    info.setCoreConfigurations(
        isLowEnergy ? QBluetoothDeviceInfo::LowEnergyCoreConfiguration
                    : QBluetoothDeviceInfo::BaseRateCoreConfiguration);
    return info;
}

class Zarvo4xParts : public testing::Test
{
protected:
    Zarvo4xParts()
    {
        manager.addDiscovery(&discovery);
        discovery.start();
    }
    // Lists the connection type with both parts of the serial id, so that a wrong pairing shows up
    // and not just a wrong number of heads.
    QStringList names()
    {
        QStringList names;
        for (const Device *device : manager.devices())
            names << QString(nameOf(device->connectionType())) + ' ' + device->serialId();
        return names;
    }
    bool findsSoon(const QStringList &expected)
    {
        return QTest::qWaitFor([&] { return names() == expected; });
    }

    // The two descriptions differ in case only, and the lower case one has to be recognised as
    // well.
    const SerialPort first{"/dev/ttyUSB0", "ft232r usb uart"}, second{"/dev/ttyUSB1", "FT232R USB UART"};
    const QBluetoothDeviceInfo classic = peer("00:13:43:00:00:01", "DISTO 8"),
                               lowEnergy = peer("10:00:00:00:00:02", "DISTO 9", true);
    LaserMeterSimulator classicMeter{LaserMeterSimulator::Model::Classic},
        lowEnergyMeter{LaserMeterSimulator::Model::LowEnergy};
    EncoderBoxSimulator box;
    // These point to the link made last and are null until a part is first tried.
    SimulatedLink *radio = nullptr, *cable = nullptr;
    SerialPortWatcher ports;
    BluetoothWatcher watcher;
    HardwareManager manager;
    HardwareReports reports{manager};
    Zarvo4xDiscovery &discovery = *new Zarvo4xDiscovery(
        &ports, &watcher,
        {[this](const QString &) { return cable = new SimulatedLink(box, SimulatedLink::Kind::Stream); },
         [this](const QBluetoothDeviceInfo &) {
             return radio = new SimulatedLink(classicMeter, SimulatedLink::Kind::Stream);
         },
         [this](const QBluetoothDeviceInfo &) {
             return radio = new SimulatedLink(lowEnergyMeter, SimulatedLink::Kind::Packets);
         }},
        30ms);
};

TEST_F(Zarvo4xParts, OnlyPairsThatAnswerBecomeHeads)
{
    // Near misses: a port text with something after it, an address that differs in its third byte
    // and a name that does not begin with DISTO. Had the port been accepted, the good meter found
    // last would have had a box to pair with.
    emit ports.added({"/dev/ttyUSB9", "FT232R USB UART 2"});
    emit watcher.found(peer("00:13:44:00:00:01", "DISTO 8"));
    emit watcher.found(peer("10:00:00:00:00:03", "My Disto", true));
    emit watcher.found(classic);
    QTest::qWait(60);
    EXPECT_TRUE(names().isEmpty()) << "a meter without a box";

    box.fault = Simulator::Fault::ErrorReply;
    emit ports.added(first);
    QTest::qWait(200);
    EXPECT_TRUE(names().isEmpty());
    // No signal is sent again here, so the head can only be found if the discovery repeats a
    // failed trial by itself.
    box.fault = Simulator::Fault::None;
    EXPECT_TRUE(findsSoon({"BtClassicUsbCombo DISTO 8, ttyUSB0"}));
    EXPECT_EQ(reports.until("before connect"), QStringList({"added", "before connect"}));

    // What is taken is not tried; what is free again is.
    emit ports.added(second);
    emit watcher.found(lowEnergy);
    emit watcher.found(lowEnergy);
    EXPECT_TRUE(findsSoon({"BtClassicUsbCombo DISTO 8, ttyUSB0"}));
    manager.connectedDevice()->cancelConnect();
    EXPECT_TRUE(QTest::qWaitFor([&] { return manager.devices().size() > 1; }));
}

TEST_F(Zarvo4xParts, AHeadIsFoundOnceHoweverOftenTheSearchBegins)
{
    box.fault = Simulator::Fault::Late;
    box.lateness = 200ms;
    emit ports.added(first);
    emit watcher.found(lowEnergy);
    // The three restarts come within about 120 ms, while the box needs 200 ms to answer, so they
    // fall into a trial that is still running.
    for (int i = 0; i < 3; ++i) {
        QTest::qWait(40);
        discovery.stop();
        discovery.start();
    }
    reports.until("before connect");
    manager.connectedDevice()->cancelConnect();
    // Cancelling lets other trials go ahead, and 800 ms is time for four of the slow answers,
    // enough for a second head to show up if a restart had left one behind.
    QTest::qWait(800);
    EXPECT_EQ(names().size(), 1);
}

TEST_F(Zarvo4xParts, ABoxUnpluggedWhileItIsTriedIsNoHead)
{
    box.fault = Simulator::Fault::Late;
    box.lateness = 200ms;
    emit ports.added(first);
    emit watcher.found(lowEnergy);
    // A first write to the box proves that the trial has begun. The port is then removed before
    // the answer, due after 200 ms, which must not create a head any more.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !cable->written.isEmpty(); }));
    emit ports.removed(first);
    QTest::qWait(400);
    EXPECT_EQ(names(), QStringList());
    // The meter is not announced again: it is still remembered and is paired as soon as the box is
    // back, slow as its answers are.
    emit ports.added(first);
    EXPECT_TRUE(findsSoon({"BleUsbCombo DISTO 9, ttyUSB0"}));
}

TEST_F(Zarvo4xParts, PartsThatGoTakeTheirHeadWithThem)
{
    emit ports.added(first);
    emit watcher.found(lowEnergy);
    ASSERT_TRUE(findsSoon({"BleUsbCombo DISTO 9, ttyUSB0"}));
    reports.until("before connect");
    manager.connectedDevice()->continueConnect();
    reports.until("connected");

    // A connected meter does not show up in a search, so passes that miss it must not remove its
    // head.
    for (int i = 0; i < 3; ++i)
        emit watcher.passed({}); // connected meters are silent
    EXPECT_EQ(names().size(), 1);
    emit ports.removed(first);
    EXPECT_TRUE(findsSoon({}));
    EXPECT_TRUE(
        reports.until("disconnected").contains("LaserDisconnectedTitle: LaserDisconnectedMessage_Usb"));

    emit ports.added(first); // back again
    ASSERT_TRUE(findsSoon({"BleUsbCombo DISTO 9, ttyUSB0"}));
    reports.until("before connect");
    manager.connectedDevice()->cancelConnect();
    QTest::qWait(1);
    // Reports two searches without the meter, then leaves time for it to be asked directly.
    // Whether the head stays depends on that answer, not on the misses alone.
    const auto missTwice = [&] {
        emit watcher.passed({});
        emit watcher.passed({});
        QTest::qWait(150);
    };
    missTwice();
    EXPECT_EQ(names().size(), 1) << "it still answers";
    emit watcher.found(lowEnergy);
    // The meter now misses the searches and cannot be reached either, so this time the head goes.
    radio->isReachable = false;
    missTwice();
    EXPECT_TRUE(names().isEmpty());
}

} // namespace
