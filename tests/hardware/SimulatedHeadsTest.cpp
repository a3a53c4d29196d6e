/*
 * Runs discovery, connection and measurement end to end with simulated heads behind ports in a
 * temporary folder. Two environment variables tell discovery which names and paths to look at, as
 * name=path pairs separated by semicolons. One test pulls and replugs a cable in several ways, the
 * other goes through the different families of heads.
 */
#include "hardware/HardwareReports.h"
#include "simulators/EncoderBoxSimulator.h"
#include "simulators/LaserMeterSimulator.h"
#include "simulators/PelmarSimulator.h"
#include "simulators/SimulatedPort.h"
#include "simulators/Zarvo42Simulator.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <unistd.h>

using namespace vardel;
using Kind = SimulatedPort::Kind;

namespace {

// The whole way, as the application goes it: ports and radio are looked through, heads found and connected.
class SimulatedHeads : public testing::Test
{
protected:
    // The environment belongs to the process, so later tests would otherwise look for these ports,
    // too.
    ~SimulatedHeads() override
    {
        qunsetenv("VARDEL_SIM_PORTS");
        qunsetenv("VARDEL_SIM_BLUETOOTH");
    }
    QString path(const char *name) const { return folder.filePath(name); }

    QTemporaryDir folder;
    HardwareManager manager;
    HardwareReports reports{manager};
};

TEST_F(SimulatedHeads, SurviveAPulledCable)
{
    // Neither entry is a head yet: the port at "a" does not exist before the simulator opens it,
    // and /dev/null is none at all.
    qputenv("VARDEL_SIM_PORTS", ("trovi-duo 4.2=" + path("a") + ";Trovi-Duo 4.2 (2)=/dev/null").toUtf8());
    manager.startDiscovery();
    QTest::qWait(50);
    EXPECT_TRUE(manager.devices().isEmpty());

    Zarvo42Simulator head;
    SimulatedPort port(head, path("a"));
    EXPECT_EQ(reports.until("connected"), QStringList({"added", "connecting", "connected"}));
    manager.connectedDevice()->measure();
    ASSERT_TRUE(reports.waitForMeasurements(1));

    // An answer that comes when nobody listens any more does not answer the next question.
    Device *device = manager.connectedDevice();
    device->disconnectDevice();
    reports.until("disconnected");
    // Sent while disconnected; if it were still waiting in the line on the next connect, it could
    // be taken for an answer.
    emit head.streams("LP1,lp:1,chk:40\r\n");
    QTest::qWait(100);
    manager.connectTo(device);
    EXPECT_EQ(reports.until("connected"), QStringList({"connecting", "connected"}));

    port.unplug();
    EXPECT_EQ(
        reports.until("removed"),
        QStringList({"LaserDisconnectedTitle: LaserDisconnectedMessage_Usb", "disconnected", "removed"}));
    port.plugIn();
    EXPECT_EQ(reports.until("connected"), QStringList({"added", "connecting", "connected"}));
    manager.connectedDevice()->measure();
    EXPECT_TRUE(reports.waitForMeasurements(2));

    // A loose plug. Its port is kept by another name, else the new one could get its number.
    ASSERT_EQ(link(qPrintable(path("a")), qPrintable(path("b"))), 0);
    port.unplug();
    port.plugIn();
    // Only the end is compared, as the lines before it depend on how the quick change was noticed.
    ASSERT_TRUE(reports.until("connected").endsWith("connected"));
    manager.connectedDevice()->measure();
    EXPECT_TRUE(reports.waitForMeasurements(3));
}

TEST_F(SimulatedHeads, OfEveryFamilyMeasure)
{
    Zarvo42Simulator zarvo42;
    PelmarSimulator pelmar, pelmarLe;
    EncoderBoxSimulator box;
    LaserMeterSimulator classic(LaserMeterSimulator::Model::Classic),
        le(LaserMeterSimulator::Model::LowEnergy);
    SimulatedPort ports[]
        = {{zarvo42, path("a")},
           {pelmar, path("b")},
           {box, path("c")},
           {classic, path("d")},
           {le, path("e"), Kind::Packets},
           {pelmarLe, path("f"), Kind::Packets}};
    qputenv(
        "VARDEL_SIM_PORTS",
        ("Trovi-Duo 4.2=" + path("a") + ";Pelmar=" + path("b") + ";FT232R USB UART=" + path("c")).toUtf8());
    qputenv(
        "VARDEL_SIM_BLUETOOTH",
        ("classic DISTO 40=" + path("d") + ";le DISTO 41=" + path("e") + ";le Pelmar=" + path("f")).toUtf8());
    // Takes the place of the page that would answer; a head that asks goes on only when told.
    QObject::connect(
        &manager, &HardwareManager::beforeConnect, [](Device *head) { head->continueConnect(); });
    manager.startDiscovery();
    ASSERT_TRUE(QTest::qWaitFor([&] { return manager.devices().size() == 5; }));

    QSet<HardwareType> measured;
    for (Device *head : manager.devices()) {
        // The manager holds one connection at a time, so the head before is let go and its end
        // awaited.
        if (manager.connectedDevice() && manager.connectedDevice() != head) {
            manager.connectedDevice()->disconnectDevice();
            reports.until("disconnected");
        }
        manager.connectTo(head);
        EXPECT_TRUE(QTest::qWaitFor([&] { return head->isConnected(); })) << head->identifier().toStdString();
        // So that the next measurement can only be this head's.
        reports.measurements.clear();
        head->measure();
        EXPECT_TRUE(reports.waitForMeasurements(1)) << head->identifier().toStdString();
        measured << reports.lastInformation.hardwareType;
    }
    // Five heads were measured, so one type occurs twice.
    EXPECT_EQ(measured.size(), 4);
    (void)ports;
}

} // namespace
