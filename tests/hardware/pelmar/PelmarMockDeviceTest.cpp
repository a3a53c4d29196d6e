/*
 * Replays recorded rows through a mock device and checks the points, session data and event log
 * that come out of a HardwareManager. A test may first write its own CSV file into a temporary
 * folder, then start() sets up the mocks and waits until they are listed. Connecting and measuring
 * finish later in the event loop, so tests wait on the reports between steps. Measuring before
 * "connected" has been seen would leave no connected device to ask.
 */
#include "hardware/pelmar/PelmarMockDevice.h"

#include "hardware/HardwareReports.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace vardel;

namespace {

class PelmarMock : public testing::Test
{
protected:
    void write(const QByteArray &rows)
    {
        ASSERT_TRUE(QDir(folder.path()).mkpath("Pelmar/Mock"));
        QFile file(folder.filePath("Pelmar/Mock/KitchenMeasure2.csv"));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(rows);
    }
    // The cast is unchecked and relies on the Pelmar mock being the first of the three devices
    // listed.
    PelmarMockDevice *start(const QString &devices)
    {
        manager.setupDebugMocks(devices);
        manager.startDebugMockDiscovery();
        EXPECT_EQ(reports.until("added"), QStringList({"added", "added", "added"}));
        return static_cast<PelmarMockDevice *>(manager.devices().value(0));
    }
    QList<float> distances(int count)
    {
        // Earlier shots must go, as the whole list is returned: after distances(4), a following
        // distances(2) would otherwise give six values.
        reports.measurements.clear();
        for (int i = 0; i < count; ++i)
            manager.connectedDevice()->measure();
        EXPECT_TRUE(reports.waitForMeasurements(count));
        QList<float> found;
        for (const Measurement &m : reports.measurements)
            found << (m.isValid() ? m.distance : -1);
        return found;
    }

    QTemporaryDir folder;
    HardwareManager manager;
    HardwareReports reports{manager};
};

TEST_F(PelmarMock, MeasuresTheKitchenThatComesWithTheProgram)
{
    Device *head = start({});
    EXPECT_EQ(head->identifier(), "Pelmar (Kitchen Sample)");
    EXPECT_EQ(manager.connectedDevice(), nullptr) << "a mock waits for the user";

    manager.connectTo(head);
    manager.connectTo(manager.devices()[1]); // one at a time
    EXPECT_TRUE(reports.log.isEmpty()) << "nothing is told within the call";
    EXPECT_EQ(reports.until("connected"), QStringList("connected"));
    EXPECT_EQ(manager.connectedDevice(), head);

    head->measure();
    head->measure();
    EXPECT_TRUE(reports.measurements.isEmpty());
    ASSERT_TRUE(reports.waitForMeasurements(2));
    const Point3D first = reports.measurements[0].point3D, second = reports.measurements[1].point3D;
    EXPECT_LT(first.distanceTo({-95.6272, 176.0048, -0.6234}), 0.001) << first.toString().toStdString();
    EXPECT_LT(second.distanceTo({104.6111, 170.8180, -0.6234}), 0.001) << second.toString().toStdString();
    EXPECT_EQ(reports.lastSession.deviceId, "Kitchen Sample");
    EXPECT_EQ(reports.lastInformation.hardwareType, HardwareType::Mock);
    EXPECT_TRUE(reports.lastInformation.isCalibrated);
}

TEST_F(PelmarMock, ReplaysCalibrationRowsOnlyOnce)
{
    // Two rows are usable here. Comments, the blank line, "not a row" and the row with x for a
    // number are skipped, while spaces around "false" and the extra field "more" do no harm.
    write(
        "// comment\r\n\n  // indented\nTrue,90,0,1.0\r\nnot a row\nFalse,90,x,7\n false ,90,90,2.0,more\n");
    Device *head = start(folder.path());
    manager.connectTo(head);
    reports.until("connected");
    // The True row is used up by the first shot, then the False row repeats: 1, 2, 2, 2.
    // Connecting again starts from the top.
    EXPECT_EQ(distances(4), QList<float>({1, 2, 2, 2}));

    head->disconnectDevice();
    reports.until("disconnected");
    manager.connectTo(head);
    reports.until("connected");
    EXPECT_EQ(distances(2), QList<float>({1, 2}));
}

TEST_F(PelmarMock, EndsWithoutAShotWhenNoRowIsLeft)
{
    write("True,90,0,1.0\n");
    manager.connectTo(start(folder.path()));
    reports.until("connected");
    // The second shot still reports a measurement, but an invalid one, which distances() turns
    // into -1.
    EXPECT_EQ(distances(2), QList<float>({1, -1}));
}

TEST_F(PelmarMock, MissingFileIsAConnectFailure)
{
    Device *head = start(folder.path());
    manager.connectTo(head);
    EXPECT_EQ(reports.until("connect failure"), QStringList("connect failure"));
    EXPECT_FALSE(head->isConnected());

    // The file is read on connecting, not on discovery, so the same device can succeed once it
    // exists.
    write("False,90,0,1.0\n");
    manager.connectTo(head);
    EXPECT_EQ(reports.until("connected"), QStringList("connected"));
}

TEST_F(PelmarMock, StandsBesideOneThatAsksFirst)
{
    start({});
    Device *head = manager.devices().last();
    EXPECT_EQ(head->identifier(), "Trovi-Duo (Kitchen Sample)");
    manager.connectTo(head);
    reports.until("before connect");
    head->continueConnect();
    EXPECT_EQ(reports.until("connected"), QStringList("connected"));
    head->measure();
    ASSERT_TRUE(reports.waitForMeasurements(1));
    const Measurement &first = reports.measurements[0];
    // The expected values are rounded: -0.62 is already 0.0034 away from the -0.6234 of the Pelmar
    // mock's first point, so a tolerance of 0.001 would be too narrow.
    EXPECT_LT(first.point3D.distanceTo({-95.627, 176.005, -0.62}), 0.01)
        << first.point3D.toString().toStdString();
}

TEST_F(PelmarMock, TellsWhenItIsUnplugged)
{
    PelmarMockDevice *head = start({});
    manager.connectTo(head);
    reports.until("connected");
    head->unplug();
    // A shot asked of the unplugged device must leave no measurement, not even an invalid one.
    head->measure();
    EXPECT_EQ(
        reports.until("disconnected"),
        QStringList({"LaserDisconnectedTitle: LaserDisconnectedMessage_Usb", "disconnected"}));
    EXPECT_EQ(manager.connectedDevice(), nullptr);
    EXPECT_TRUE(reports.measurements.isEmpty());

    manager.connectTo(head);
    EXPECT_EQ(reports.until("connected"), QStringList("connected"));
}

} // namespace
