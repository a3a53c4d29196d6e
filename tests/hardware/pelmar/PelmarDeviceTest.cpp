/*
 * Drives a PelmarDevice against a simulated head, over a packet link as with Bluetooth or a stream
 * as with a serial line. The tests set a fault, angles or quality on the simulator, or send raw
 * bytes in its name, then compare what the manager reports. A shot comes as two packets that have
 * to belong together, and the tests insist that lost, repeated, damaged or late packets do not end
 * in a wrong point. They also cover calibration, reconnecting and silence.
 */
#include "hardware/pelmar/PelmarDevice.h"

#include "hardware/HardwareReports.h"
#include "hardware/pelmar/PelmarUsbLink.h"
#include "simulators/PelmarSimulator.h"
#include "simulators/SimulatedLink.h"

#include <gtest/gtest.h>

using namespace vardel;
using namespace std::chrono_literals;
using Fault = Simulator::Fault;

namespace {

// Short limits keep the tests of silence quick, and still well within the 20 seconds that the
// reports wait.
constexpr PelmarTimeLimits kLimits{.answer = 1s, .secondPacket = 50ms, .keepAlive = 1500ms};

class Pelmar : public testing::Test
{
protected:
    void connectHead()
    {
        manager.addDevice(&device);
        EXPECT_EQ(reports.until("connected"), QStringList({"added", "connecting", "connected"}));
    }
    // What the user is told when the next shot is refused
    QString refusal()
    {
        reports.measurements.clear();
        device.measure();
        (void)QTest::qWaitFor([&] { return !reports.log.isEmpty(); });
        QTest::qWait(20);
        for (const Measurement &measurement : reports.measurements)
            EXPECT_FALSE(measurement.isValid());
        // Takes the first line and empties the log, so that refusals can be checked one after
        // another.
        return reports.until({}, 0).value(0);
    }

    PelmarSimulator head;
    SimulatedLink *radio = new SimulatedLink(head, SimulatedLink::Kind::Packets);
    HardwareManager manager;
    HardwareReports reports{manager};
    // Declared last and so destroyed first, while the manager and the reports still exist.
    PelmarDevice device{radio, HardwareConnectionType::Bluetooth, "00:13:43:00:00:01", nullptr, kLimits};
};

TEST_F(Pelmar, ConnectsAndMeasures)
{
    connectHead();
    EXPECT_EQ(radio->written.size(), 5);
    EXPECT_EQ(radio->written[0], "\x05\x01");
    EXPECT_EQ(device.identifier(), "Pelmar (00:13:43:00:00:01)");
    EXPECT_EQ(device.batteryLevel(), 75);

    device.measure();
    device.measure(); // refused: one is under way
    ASSERT_TRUE(reports.waitForMeasurements(1));
    QTest::qWait(20);
    ASSERT_EQ(reports.measurements.size(), 1);
    EXPECT_LT(reports.measurements[0].point3D.distanceTo({-200, 0, 0}), 1e-3);
    EXPECT_EQ(reports.measurements[0].distance, 2) << "in metres";
    EXPECT_EQ(reports.lastSession.sessionId, 9u);
    EXPECT_EQ(reports.lastInformation.hardwareVersion, "4.1");
    EXPECT_EQ(reports.lastInformation.softwareVersion, "2.7.12");

    head.lookAt({{1, -2, -0.5f}});
    device.measure();
    ASSERT_TRUE(reports.waitForMeasurements(2));
    EXPECT_LT(reports.measurements[1].point3D.distanceTo({100, -200, -50}), 1e-2);
}

TEST_F(Pelmar, TellsItsCalibrationAnew)
{
    connectHead();
    // Changed behind the device's back: it read the calibration while connecting and learns the
    // new one only by asking.
    head.calibration = {0.5f, 0, 0, 0, 2.5f, -5.6f};
    std::optional<bool> isRead;
    const auto read = [&] {
        isRead.reset();
        device.readCalibration([&](bool is) { isRead = is; });
    };
    device.measure(); // whose answer comes first
    read();
    EXPECT_TRUE(QTest::qWaitFor([&] { return isRead.has_value(); }));
    EXPECT_EQ(isRead, true);
    EXPECT_EQ(device.information().altitudeIndexAngleDegrees, 0.5f);
    EXPECT_EQ(reports.measurements.size(), 1);

    head.fault = Fault::Silent;
    read();
    // Ends the question within 20 ms, far sooner than the 1 s limit for answers.
    emit head.sends(QByteArray("\x0a\xf0", 2)); // any other word of the head
    QTest::qWait(20);
    EXPECT_EQ(isRead, false);
    read();
    // A question still open is answered with false before disconnectDevice() returns, so no caller
    // waits for ever.
    device.disconnectDevice();
    EXPECT_EQ(isRead, false);
}

TEST_F(Pelmar, SerialLineDeliversPacketsInPieces)
{
    auto *serial = new SimulatedLink(head, SimulatedLink::Kind::Stream);
    PelmarDevice usb(new PelmarUsbLink(serial), HardwareConnectionType::Usb, {}, nullptr, kLimits);
    manager.addDevice(&usb);
    EXPECT_EQ(reports.until("connected"), QStringList({"added", "connecting", "connected"}));
    // The serial line needs an end mark: the same command as over the radio, plus a line feed.
    EXPECT_EQ(serial->written[0], "\x05\x01\n");
    const auto measures = [&](int count) {
        return QTest::qWaitFor([&] {
            if (reports.measurements.size() < count)
                usb.measure(); // again, when a busy computer hears the second half of a shot too late
            return reports.measurements.size() == count;
        });
    };
    EXPECT_TRUE(measures(1));

    emit head.sends("\x02\xf0\x01"); // the rest is lost; after a pause the line is clean again
    QTest::qWait(300);
    EXPECT_TRUE(measures(2));
}

TEST_F(Pelmar, NoDoubtfulShotBecomesAPoint)
{
    connectHead();
    const QString title = "FailedMeasurementTitle: ";
    // The limit lies between the two: 49 is refused for its quality, while 50 gets past it to the
    // next fault.
    head.quality = 49;
    EXPECT_EQ(refusal(), title + "Pelmar_LowQuality");
    head.quality = 50;
    head.fault = Fault::ErrorReply;
    EXPECT_EQ(refusal(), title + "Pelmar_MeasurementError");
    head.fault = Fault::None;
    head.shots = {{90, kNaN, 2}};
    EXPECT_EQ(refusal(), title + "Pelmar_NoMeasurement");

    head.shots = {{90, 90, 2}};
    reports.measurements.clear();
    device.measure();
    EXPECT_TRUE(reports.waitForMeasurements(1)) << "the next one is good again";

    // The same shot again is none, and a second packet alone would complete the angles of the one before.
    const QByteArray firstPart("\x02\xf0\x09\0\0\0\0\0\xb4\x42\0\0\xb4\x42\0\0\0\x40", 18);
    // The length is given because the bytes contain zeros, at which a plain string would end.
    const QByteArray secondPart("\x0c\xf0\x32\0\0\xa0\x41\0\0\0\0", 11);
    emit head.sends(firstPart + secondPart);
    QTest::qWait(20);
    EXPECT_TRUE(reports.log.isEmpty());
    // With the simulator silent, only what the test sends arrives; the second packet alone must
    // not complete a shot.
    head.fault = Fault::Silent;
    device.measure();
    emit head.sends(secondPart);
    EXPECT_EQ(reports.until(title + "Pelmar_NoMeasurement").size(), 1);

    // A second tap does not disturb the first, and what is left of two shots doesn't make a third.
    radio->written.clear();
    device.measure();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !radio->written.isEmpty(); })) << "once the line is quiet";
    emit head.sends(firstPart);
    device.measure();
    // Byte 17 is the last of 18, so this first packet differs from the one before. The distance
    // must stay 2, as the earlier packet had it.
    emit head.sends(QByteArray(firstPart).replace(17, 1, "\x41"));
    emit head.sends(secondPart);
    ASSERT_TRUE(reports.waitForMeasurements(2));
    EXPECT_EQ(reports.measurements[1].distance, 2);

    device.measure();
    // The first packet alone ends in a notice, too, as no second one follows in time.
    emit head.sends(firstPart);
    EXPECT_EQ(reports.until(title + "Pelmar_NoMeasurement").size(), 1);

    head.fault = Fault::WrongChecksum;
    EXPECT_EQ(refusal(), title + "Pelmar_NoMeasurement");
    EXPECT_EQ(reports.measurements.size(), 0);
}

TEST_F(Pelmar, TheRestOfASpoiledShotIsNotTheNextOne)
{
    connectHead();
    head.fault = Fault::Silent;
    device.measure();
    emit head.sends("noise"); // the shot is still to come
    emit head.sends("\x02 damaged");
    const QString notice = "FailedMeasurementTitle: Pelmar_NoMeasurement";
    EXPECT_EQ(reports.until(notice), QStringList(notice));
    device.measure(); // at once
    head.fault = Fault::None;
    // The rest of the old shot arrives after the new request; taken for its own, it would spoil
    // the new shot.
    emit head.sends(QByteArray("\x0c\xf0\x32\0\0\xa0\x41\0\0\0\0", 11));
    EXPECT_TRUE(reports.waitForMeasurements(1));
    EXPECT_TRUE(reports.log.isEmpty());
}

TEST_F(Pelmar, HeadWithoutCalibrationMeasuresNothing)
{
    // Set before connecting, because that is when the device reads it.
    head.calibration[1] = kNaN;
    connectHead();
    EXPECT_FALSE(device.information().isCalibrated);
    EXPECT_EQ(refusal(), "FailedMeasurementTitle: Pelmar_NotCalibrated");

    QString outcome;
    // Calibrating must work on a head that may not measure yet, or it could never be brought into
    // use.
    device.requestCalibrationUpdate(
        {0, 0, 2.5f, 73, 0, 0}, [&](bool answered) { outcome = answered ? "taken" : "no answer"; });
    EXPECT_TRUE(QTest::qWaitFor([&] { return outcome == "taken"; }));
    EXPECT_EQ(head.calibration, (std::array<float, 6>{0, 0, 2.5f, 73, 0, 0}));
}

TEST_F(Pelmar, AShotThatNeverComesIsToldOf)
{
    connectHead();
    head.fault = Fault::Silent;
    device.measure();
    // A status is not a shot, so the waiting must still end with the notice as the first line.
    emit head.sends(QByteArray("\x01\xf0\x4b\0\0\0", 6)); // a late status
    const QString notice = "FailedMeasurementTitle: Pelmar_NoMeasurement";
    EXPECT_EQ(reports.until(notice).value(0), notice);
}

TEST_F(Pelmar, ACalibrationLostOnItsWayIsAskedForAgain)
{
    int replies = 0;
    QObject::connect(&head, &Simulator::sends, &head, [&] {
        // The second reply sets the fault, so the third is spoiled; the third clears it, and the
        // repeated question gets a good answer.
        head.fault = ++replies == 2 ? Fault::WrongChecksum : Fault::None; // of what is asked next
    });
    connectHead();
    device.measure();
    ASSERT_TRUE(reports.waitForMeasurements(1));
    EXPECT_TRUE(reports.measurements[0].isValid());
}

TEST_F(Pelmar, SilenceEndsTheConnection)
{
    head.fault = Fault::Silent;
    manager.addDevice(&device);
    EXPECT_EQ(reports.until("connect failure"), QStringList({"added", "connecting", "connect failure"}));
    radio->isReachable = false;
    manager.connectTo(&device);
    // Without a link there is no connecting line, only the failure.
    EXPECT_EQ(reports.until("connect failure"), QStringList("connect failure"));

    radio->isReachable = true;
    head.fault = Fault::None;
    manager.connectTo(&device);
    reports.until("connected");
    head.fault = Fault::Silent; // found out by the question that is asked now and then
    EXPECT_EQ(
        reports.until("disconnected"),
        QStringList({"LaserDisconnectedTitle: LaserDisconnectedMessage_Bluetooth", "disconnected"}));
}

} // namespace
