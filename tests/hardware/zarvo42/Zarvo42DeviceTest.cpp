/*
 * Runs a device and its line protocol against a simulated head and checks what is written to the
 * link, which notices the user gets and which replies become points. The fixture's constructor
 * already starts connecting, but nothing is exchanged until the event loop runs, so a test can
 * still set up the head in its first lines. After that, tests shape the replies through the head's
 * fault and shots, or send raw lines as if the head had spoken. The tests at the end do without a
 * device and use the protocol or the status names directly.
 */
#include "hardware/zarvo42/Zarvo42Device.h"

#include "hardware/HardwareReports.h"
#include "hardware/zarvo42/Zarvo42Values.h"
#include "simulators/SimulatedLink.h"
#include "simulators/Zarvo42Simulator.h"

#include <gtest/gtest.h>

using namespace vardel;
using namespace std::chrono_literals;
using Fault = Simulator::Fault;

namespace {

// Notices appear in the log as title, colon and message, so this text serves both to wait for and
// to compare with.
const QString kCalibrate = "Hardware42_Calibrate_Encoders_Title: Hardware42_Calibrate_Encoders_Message";

class Zarvo42 : public testing::Test
{
protected:
    Zarvo42()
    {
        manager.addDevice(&device); // connects it, too
    }
    QStringList measure(const QString &until)
    {
        device.measure();
        return reports.until(until);
    }

    // The order of these members matters: the link is built on the head, the reports on the
    // manager and the device on the link. The device is also destroyed first, while the manager
    // and the head still exist.
    Zarvo42Simulator head;
    SimulatedLink *link = new SimulatedLink(head, SimulatedLink::Kind::Stream);
    HardwareManager manager;
    HardwareReports reports{manager};
    Zarvo42Device device{
        link, nullptr, {.answer = 1500ms, .calibrationCheck = 20ms, .keepAlive = 500ms, .restart = 100ms}};
};

TEST_F(Zarvo42, ConnectsAndMeasures)
{
    head.startCode = 9;
    EXPECT_EQ(reports.until("connected"), QStringList({"added", "connecting", "connected"}));
    // The second literal is split after \x1b because C is a hexadecimal digit and would otherwise
    // be read as part of the escape. M in the first one is not, so it needs no split.
    EXPECT_EQ(
        link->written.mid(0, 2),
        QList<QByteArray>(
            {"\x1bMFD,chk:D7\r\n",
             "\x1b"
             "CKS,chk:E1\r\n"}));
    EXPECT_EQ(device.identifier(), "Trovi-Duo R4.2 (USB) (A123)");
    EXPECT_EQ(device.batteryLevel(), 88);

    device.measure();
    device.measure(); // refused: one is under way
    ASSERT_TRUE(reports.waitForMeasurements(1));
    // Gives a wrongly accepted second shot time to arrive before the count is checked.
    QTest::qWait(50);
    EXPECT_EQ(reports.measurements.size(), 1);
    device.measure();
    ASSERT_TRUE(reports.waitForMeasurements(2));
    // Both points keep the same sideways offset of 7.1577. In the second it has moved from x to y,
    // and the rest is the distance: the root of 196.1571² + 39.0181² is 200.00.
    const Point3D first = reports.measurements[0].point3D, second = reports.measurements[1].point3D;
    EXPECT_LT(first.distanceTo({-7.1577, 100, 0}), 1e-3) << first.toString().toStdString();
    EXPECT_LT(second.distanceTo({-196.1571, -7.1577, -39.0181}), 1e-3) << second.toString().toStdString();
    EXPECT_EQ(reports.lastSession.sessionId, 7u);
    EXPECT_EQ(reports.lastSession.deviceId, "A123");
    EXPECT_EQ(reports.lastInformation.softwareVersion, "2.17");
    EXPECT_EQ(reports.lastInformation.restartReason, "9") << "a code without a text";
    EXPECT_TRUE(reports.log.isEmpty());
}

TEST_F(Zarvo42, GuidesThroughTheCalibration)
{
    head.isCalibrated = false;
    EXPECT_EQ(reports.until(kCalibrate).mid(1), QStringList({"connecting", "connected", kCalibrate}));
    EXPECT_EQ(measure(kCalibrate), QStringList(kCalibrate)) << "no shot before it";
    EXPECT_TRUE(QTest::qWaitFor([&] { return link->written.contains("\x1bLP1,chk:CD\r\n"); }));
    device.measure();
    EXPECT_TRUE(reports.waitForMeasurements(1));
    // The shot refused before the calibration must not have reached the head, so its command is
    // missing from the first writes.
    EXPECT_FALSE(link->written.mid(0, 4).contains("\x1bRAO,chk:E2\r\n"));

    // Starting at -1 forces at least one wait. The loop ends when 160 ms pass without a new write,
    // which is eight times the calibrationCheck of 20 ms, so the frequent asking has stopped.
    for (qsizetype asked = -1; std::exchange(asked, link->written.size()) != link->written.size();)
        QTest::qWait(160); // until it was silent for so long
    head.isCalibrated = false; // it was switched off and on
    // Three checks 20 ms apart fit easily into the 700 ms allowed below, but three at the
    // keepAlive of 500 ms would not. Passing therefore shows that the refused shot brought back
    // the short interval.
    head.checksUntilCalibrated = 3;
    EXPECT_EQ(measure(kCalibrate), QStringList(kCalibrate));
    EXPECT_TRUE(QTest::qWaitFor([&] { return head.isCalibrated; }, 700)) << "looked for often again";
    EXPECT_EQ(reports.measurements.size(), 1);
}

TEST_F(Zarvo42, NoDoubtfulReadingBecomesAPoint)
{
    reports.until("connected");
    const QString comm = "Hardware42_Comm_Error_Title: ", laser = "Hardware42_Laser_Module_Error_Title: ";
    // Takes one shot, expects the notice first in the log, then restores a good head and empties
    // the log for the next case. A notice left over would otherwise be taken for that of the
    // following shot.
    const auto expectNotice = [&](const QString &notice) {
        EXPECT_EQ(measure(notice).value(0), notice);
        head.fault = Fault::None;
        head.shots = {{0, 0, "10000"}};
        bool isQuiet = false; // all that was asked before is answered
        // Requests are answered in turn, so the answer to this one shows that nothing older is
        // still to come.
        device.protocol().request("LP1", [&](bool) { isQuiet = true; });
        EXPECT_TRUE(QTest::qWaitFor([&] { return isQuiet; }));
        QTest::qWait(1);
        reports.log.clear();
        EXPECT_TRUE(reports.measurements.isEmpty()) << notice.toStdString();
    };
    head.fault = Fault::WrongChecksum;
    expectNotice(comm + "Hardware42_Comm_Checksum_Receive_Error");
    head.fault = Fault::ErrorReply;
    expectNotice(comm + "Hardware42_Comm_Syntax_Error");
    head.fault = Fault::Moved;
    expectNotice("Hardware42_Invalid_Measurement_Title: Hardware42_Invalid_Measurement_Laser_Moved");
    head.shots = {{0, 0, "@E255"}};
    expectNotice(laser + "Hardware42_Laser_Module_Laser_Signal_Too_Low_Error");
    head.shots = {{0, 0, "0"}};
    expectNotice(laser + "Hardware42_Laser_Module_Error_Distance_Not_In_Range");
    // The third character is the letter O, not a zero, so the text is no number and must not be
    // cut down to 12.
    head.shots = {{0, 0, "12O45"}};
    expectNotice(comm + "Hardware42_Comm_Decode_Receive_Error");

    device.measure();
    EXPECT_TRUE(reports.waitForMeasurements(1)) << "the next shot is good again";
    emit head.sends("RAO,xo:00000000,yo:00000000,lo:10000,XO:00000000,YO:00000000,lt:250,chk:A7\r\n");
    QTest::qWait(20);
    EXPECT_EQ(reports.measurements.size(), 1) << "the same shot again is none";
}

TEST_F(Zarvo42, AnAnswerWithADamagedCodeCostsOneShotOnly)
{
    reports.until("connected");
    // Waits until the requests that follow connecting are answered, as the silence set next would
    // swallow them too.
    ASSERT_TRUE(QTest::qWaitFor([&] { return device.protocol().values().isLaserPointerOn; }));
    // The head is silent just for the call to measure(), so the damaged line below is the only
    // reply to that shot. Its second byte, C1, is the A of RAO (41) with the top bit set.
    head.fault = Fault::Silent;
    device.measure();
    head.fault = Fault::None;
    emit head.sends("R\xc1O,xo:00000000,yo:00000000,lo:10000,XO:00000000,YO:00000000,lt:250,chk:A7\r\n");
    const QString notice = "Hardware42_Comm_Error_Title: Hardware42_Comm_Receive_Syntax_Error";
    EXPECT_EQ(reports.until(notice), QStringList(notice));
    device.measure();
    EXPECT_TRUE(reports.waitForMeasurements(1));
    EXPECT_EQ(reports.log, QStringList()) << "it is still connected";
}

TEST_F(Zarvo42, ASilentHeadFailsToConnectAndIsLostLater)
{
    head.fault = Fault::Silent;
    EXPECT_EQ(reports.until("connect failure").mid(1), QStringList({"connecting", "connect failure"}));
    EXPECT_EQ(manager.connectedDevice(), nullptr);

    head.fault = Fault::None;
    // A failed attempt leaves the device usable, and the same object can connect once the head
    // answers.
    manager.connectTo(&device);
    EXPECT_EQ(reports.until("connected"), QStringList({"connecting", "connected"}));
    head.fault = Fault::Silent; // the next question, once a minute, finds out
    EXPECT_EQ(
        reports.until("disconnected"),
        QStringList({"LaserDisconnectedTitle: LaserDisconnectedMessage_Usb", "disconnected"}));
    EXPECT_FALSE(device.isConnected());
}

TEST_F(Zarvo42, NoiseOnTheLineDelaysNothing)
{
    reports.until("connected");
    ASSERT_TRUE(QTest::qWaitFor([&] { return device.protocol().values().isLaserPointerOn; }));
    // Sends bytes that are no text, empty lines and the start of a line without its end. If that
    // start survived the disconnection, the first answer after connecting again would be glued to
    // it and become unreadable.
    emit head.sends("\xff\xfe\r\n\n\r\nRAO,xo");
    const QString notice = "Hardware42_Comm_Error_Title: Hardware42_Comm_Receive_Syntax_Error";
    EXPECT_EQ(reports.until(notice).value(0), notice);
    link->breakOff("unplugged"); // half a line is left behind
    reports.until("disconnected");
    link->isReachable = true;
    manager.connectTo(&device);
    EXPECT_EQ(reports.until("connected"), QStringList({"connecting", "connected"}));
    device.measure();
    EXPECT_TRUE(reports.waitForMeasurements(1));
}

TEST(Zarvo42Questions, EndWithTheirOwnAnswer)
{
    Zarvo42Simulator head;
    SimulatedLink link(head, SimulatedLink::Kind::Stream);
    // The limit of 10 s is longer than the 5 s qWaitFor waits by default, so a callback seen in
    // time comes from an answer and not from the limit.
    Zarvo42Protocol protocol(&link, 10s);
    link.open();
    QTest::qWait(1);
    // Stays empty until the callback runs, which tells "not answered yet" from "answered, not
    // calibrated". Had the late LP1 line ended the question, the calibration would not be known
    // yet and the value would be false.
    std::optional<bool> isCalibrated;
    protocol.request("CKS", [&](bool) { isCalibrated = protocol.values().isEncoderXCalibrated; });
    emit head.sends("LP1,lp:1,chk:40\r\n\xff\r\n"); // late, and noise
    ASSERT_TRUE(QTest::qWaitFor([&] { return isCalibrated.has_value(); }));
    EXPECT_TRUE(*isCalibrated);
}

TEST(Zarvo42Status, IsNamedOrANumber)
{
    // The status is a set of bits: 5 is 1 + 4 and gives two names. With 32 there is no name, and
    // 33 = 32 + 1 is then shown as a number as a whole, not half named.
    const std::pair<int, const char *> cases[]
        = {{0, "SystemOk"}, {5, "VerticalEncoderError, TiltError"}, {32, "32"}, {33, "33"}};
    for (const auto &[status, text] : cases)
        EXPECT_EQ(zarvo42StatusNames(status), text);
}

TEST(Zarvo42Settings, AreWrittenWithinTheirRange)
{
    Zarvo42Simulator head;
    SimulatedLink link(head, SimulatedLink::Kind::Stream);
    Zarvo42Protocol protocol(&link, 10s);
    link.open();
    QTest::qWait(1);

    QString outcome;
    const auto done = [&](bool answered) { outcome += answered ? '+' : '-'; };
    for (int value : {-32001, -32000, 32000, 32001})
        protocol.requestWrite("WXO", value, done);
    for (int value : {-1, 0, 4096, 4097})
        protocol.requestWrite("WTX", value, done);
    // This value contains a line end and a second command, so writing it would send two commands.
    // It is refused like the four numbers out of range, and since refusals are told within the
    // call, five minus signs are there at once.
    protocol.requestWrite("WL2", "B7\r\n\x1bPW0,chk:D7", done);
    EXPECT_EQ(outcome, "-----");
    protocol.requestWrite("WL2", "B7", done);
    protocol.requestWrite("WBO", 26, done);
    // The five refusals are joined by six answers: -32000, 32000, 0 and 4096 from the loops, then
    // B7 and 26. Writes are done in order, so the last accepted value of each setting remains.
    EXPECT_TRUE(QTest::qWaitFor([&] { return outcome.size() == 11; }));
    EXPECT_EQ(protocol.values().encoderXZeroOffset, 32000);
    EXPECT_EQ(protocol.values().tiltXOffset, 4096);
    EXPECT_EQ(protocol.values().serialId, "B7");
    EXPECT_EQ(protocol.values().laserBatteryOffset, 26);
}

} // namespace
