/*
 * Checks a head assembled from two parts, a laser meter reached by radio and an encoder box on a
 * cable, with both models of the meter. Adding the device brings it as far as "before connect",
 * where it waits for continueConnect() or cancelConnect(), and the fixture hands it to the test in
 * that state. Tests then upset one part through its simulator or link and check that the user is
 * told and that no wrong point appears. Whoever connects again has to wait for the question again
 * first.
 */
#include "hardware/zarvo4x/Zarvo4xDevice.h"

#include "hardware/HardwareReports.h"
#include "hardware/zarvo4x/EncoderBox.h"
#include "hardware/zarvo4x/LaserMeter.h"
#include "simulators/EncoderBoxSimulator.h"
#include "simulators/LaserMeterSimulator.h"
#include "simulators/SimulatedLink.h"

#include <gtest/gtest.h>

using namespace vardel;
using namespace std::chrono_literals;
using Fault = Simulator::Fault;

namespace {

// The full log of a successful connection. Its last entry is the one connectHead() waits for, so
// nothing of it is left over for later checks.
const QStringList kConnected{"connecting", "connected", "Trovi-Duo: DeviceConnectionSuccess"};

class Zarvo4x : public testing::TestWithParam<LaserMeterSimulator::Model>
{
protected:
    using Model = LaserMeterSimulator::Model;

    Zarvo4x()
    {
        // The pairing is looked up through the fixture when asked for, so a test can change
        // isPaired after the meter was made.
        const LaserMeter::Identity identity{"DISTO 1", "00:13:43:00:00:01", [this] { return isPaired; }};
        if (GetParam() == Model::Classic)
            meter = std::make_unique<ClassicLaserMeter>(radio, identity);
        else
            meter = std::make_unique<LowEnergyLaserMeter>(radio, identity);
        // The device gets plain pointers to the meter, the box and the queue. These are declared
        // before it and so outlive it.
        device = std::make_unique<Zarvo4xDevice>(
            GetParam() == Model::Classic ? kZarvo40 : kZarvo41, meter.get(), &box, &operations, nullptr,
            Zarvo4xTimeLimits{.distance = 400ms, .laserOn = 300ms});
        QObject::connect(device.get(), &Zarvo4xDevice::gone, [this] { isGone = true; });
        manager.addDevice(device.get());
        EXPECT_EQ(reports.until("before connect"), QStringList({"added", "before connect"}));
    }
    void connectHead()
    {
        device->continueConnect();
        EXPECT_EQ(reports.until(kConnected.last()), kConnected);
    }
    // What the user is told about a refused shot
    QString refusal()
    {
        reports.measurements.clear();
        device->measure();
        EXPECT_TRUE(reports.waitForMeasurements(1));
        EXPECT_FALSE(reports.measurements.value(0).isValid());
        QTest::qWait(10);
        return reports.until({}, 0).value(0);
    }

    bool isPaired = false, isGone = false;
    LaserMeterSimulator laser{GetParam()};
    EncoderBoxSimulator encoders;
    SimulatedLink *radio = new SimulatedLink(
        laser, GetParam() == Model::Classic ? SimulatedLink::Kind::Stream : SimulatedLink::Kind::Packets);
    SimulatedLink *cable = new SimulatedLink(encoders, SimulatedLink::Kind::Stream);
    OperationQueue operations;
    std::unique_ptr<LaserMeter> meter;
    EncoderBox box{cable, "ttyUSB0", nullptr, 200ms};
    std::unique_ptr<Zarvo4xDevice> device;
    HardwareManager manager;
    HardwareReports reports{manager};
};

TEST_P(Zarvo4x, ConnectsAfterTheQuestionAndMeasures)
{
    connectHead();
    EXPECT_EQ(device->identifier(), "Trovi-Duo (DISTO 1, ttyUSB0)");
    // The models differ in their geometry, so different distances lead to nearly the same point:
    // 1.0626 m gives y = 99.9989 and 1.058 m gives 100.0037.
    laser.metres = GetParam() == Model::Classic ? 1.0626f : 1.058f;
    device->measure();
    device->measure(); // refused: one is under way
    ASSERT_TRUE(reports.waitForMeasurements(1));
    const Point3D point = reports.measurements[0].point3D;
    const Point3D expected
        = GetParam() == Model::Classic ? Point3D{-7.2136, 99.9989, 0} : Point3D{-6.8936, 100.0037, 0};
    EXPECT_LT(point.distanceTo(expected), 1e-3) << point.toString().toStdString();
    EXPECT_EQ(reports.lastSession.deviceId, "DISTO 1, ttyUSB0");

    laser.isBeamOn = false; // it goes out by itself, and is lit again
    EXPECT_TRUE(QTest::qWaitFor([&] { return laser.isBeamOn; }));
    EXPECT_EQ(reports.measurements.size(), 1);

    encoders.horizontalTicks = 8192;
    device->measure();
    EXPECT_TRUE(reports.waitForMeasurements(2));
    device->disconnectDevice();
    EXPECT_EQ(reports.until("disconnected"), QStringList("disconnected"));
    // The beam is switched off only after "disconnected" was told, hence the wait.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !laser.isBeamOn; }));
    manager.connectTo(device.get());
    EXPECT_EQ(reports.until("before connect"), QStringList("before connect"));
    connectHead();
}

TEST_P(Zarvo4x, WhoTurnsItWhileTheRadioConnectsIsFollowed)
{
    // The 5 must be gone and the 100 added while the radio opens must stay. Setting the encoder to
    // zero after the radio would give 0, and not at all 105, so 100 shows that it happens before.
    encoders.horizontalTicks = 5;
    QObject::connect(radio, &Link::opened, [this] { encoders.horizontalTicks += 100; });
    connectHead();
    EXPECT_EQ(encoders.horizontalTicks, 100);
}

TEST_P(Zarvo4x, NoDoubtfulShotBecomesAPoint)
{
    connectHead();
    laser.fault = Fault::ErrorReply;
    EXPECT_EQ(refusal(), "FailedMeasurementTitle: FailedMeasurementMessage");
    laser.fault = Fault::None;
    for (Fault fault : {Fault::Moved, Fault::WrongChecksum, Fault::Silent}) {
        encoders.fault = fault;
        EXPECT_EQ(refusal(), "LaserRotatedTitle: LaserRotatedMessage");
    }
    encoders.fault = Fault::None;

    // A distance that comes too late must not become that of the next shot.
    laser.fault = Fault::Late;
    // The first shot is given up after 400 ms, and its distance arrives at 600 ms, when the second
    // is under way. The second is then refused too, as nobody can tell whose distance it is.
    laser.lateness = 600ms;
    EXPECT_EQ(refusal(), "FailedMeasurementTitle: FailedMeasurementMessage");
    laser.fault = Fault::None;
    laser.metres = 3;
    EXPECT_EQ(refusal(), "FailedMeasurementTitle: LateDistanceMessage");
    // Lets anything still on its way arrive before the list is cleared.
    QTest::qWait(400);
    reports.measurements.clear();
    laser.pressButton(); // nobody asked
    QTest::qWait(20);
    EXPECT_TRUE(reports.measurements.isEmpty());
    device->measure();
    ASSERT_TRUE(reports.waitForMeasurements(1));
    EXPECT_GT(reports.measurements[0].distance, 290);
}

TEST_P(Zarvo4x, EveryEndOfConnectingIsTold)
{
    device->cancelConnect();
    QTest::qWait(1);
    EXPECT_EQ(manager.connectedDevice(), nullptr);
    EXPECT_FALSE(meter->isTaken || box.isTaken);

    // While another head has the turn, it is not disturbed.
    auto turn = operations.tryTake();
    bool isAnswered = false;
    meter->open([&](LaserMeter::Status) { isAnswered = true; });
    manager.connectTo(device.get());
    device->cancelConnect();
    EXPECT_TRUE(QTest::qWaitFor([&] { return isAnswered; }));
    meter->close();
    // Gives the turn back, which the connections below need.
    turn.reset();

    const auto fails = [&] {
        manager.connectTo(device.get());
        reports.until("before connect");
        device->continueConnect();
        return reports.until("connect failure");
    };
    const QStringList failure{"connecting", "connect failure"};
    encoders.fault = Fault::Silent;
    EXPECT_EQ(fails(), failure);
    encoders.fault = Fault::None;
    radio->isReachable = false;
    EXPECT_EQ(fails(), failure);
    radio->isReachable = true;
    // Both parts would answer now, yet a paired meter ends the attempt, with a notice of its own
    // after the failure.
    isPaired = true;
    EXPECT_EQ(fails(), failure + QStringList("PairedLaserConnectionTitle: PairedLaserConnectionMessage"));
    EXPECT_TRUE(isGone);

    isPaired = false;
    manager.connectTo(device.get());
    reports.until("before connect");
    connectHead();
}

TEST_P(Zarvo4x, TellsWhichPartWasLost)
{
    // Each round begins and ends at "before connect", so the second can start with connectHead()
    // just as the first does.
    for (auto [link, message] :
         {std::pair{radio, "LaserDisconnectedMessage_Bluetooth"},
          std::pair{cable, "LaserDisconnectedMessage_Usb"}}) {
        connectHead();
        device->measure(); // is given up
        link->breakOff("gone");
        EXPECT_EQ(
            reports.until("disconnected"),
            QStringList({QString("LaserDisconnectedTitle: ") + message, "disconnected"}));
        // Reads and resets the flag, so the second round needs a signal of its own.
        EXPECT_TRUE(std::exchange(isGone, false));
        QTest::qWait(100);
        // A shot cut off by a lost part reports nothing at all, unlike a refused one, which
        // reports an invalid measurement.
        EXPECT_TRUE(reports.measurements.isEmpty());
        link->isReachable = true;
        manager.connectTo(device.get());
        reports.until("before connect");
    }
}

INSTANTIATE_TEST_SUITE_P(
    Models, Zarvo4x,
    testing::Values(LaserMeterSimulator::Model::Classic, LaserMeterSimulator::Model::LowEnergy),
    [](const auto &info) { return info.param == LaserMeterSimulator::Model::Classic ? "40" : "41"; });

} // namespace
