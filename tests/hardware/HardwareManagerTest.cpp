/*
 * Checks the manager's rules with heads that have no link behind them and report at once: who gets
 * connected, whose reports are passed on, how long a head lives and what happens to a question
 * nobody answers. FakeHead counts its connects; AskingHead stops at beforeConnect until it is told
 * to go on or cancel.
 */
#include "hardware/HardwareReports.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

class FakeHead : public Device
{
public:
    explicit FakeHead(HardwareCapabilities capabilities = {})
    {
        _modelName = "Head";
        _capabilities = capabilities;
    }
    // Never goes back to false after the first connect, even after disconnectDevice().
    bool isConnected() const override { return connects > 0; }
    void connectDevice() override { ++connects; }
    void disconnectDevice() override { emit disconnected(); }
    void measure() override { report(Measurement(1, 2, 3, {})); }

    int connects = 0;
};

class AskingHead : public FakeHead
{
public:
    void connectDevice() override { emit beforeConnect(); }
    void continueConnect() override { emit connected(); }
    void cancelConnect() override { emit connectCancelled(); }
};

class Manager : public testing::Test
{
protected:
    HardwareManager manager;
    HardwareReports reports{manager};
};

TEST_F(Manager, ConnectsANewHeadByItselfButOnlyOne)
{
    FakeHead first(HardwareCapability::ShouldAutoConnect), second(HardwareCapability::ShouldAutoConnect);
    manager.addDevice(&first);
    manager.addDevice(&second);
    EXPECT_EQ(first.connects, 1);
    EXPECT_EQ(second.connects, 0);
    EXPECT_EQ(manager.connectedDevice(), &first);
}

TEST_F(Manager, DropsReportsOfOtherHeads)
{
    FakeHead head, other;
    manager.addDevice(&head);
    manager.addDevice(&other);
    manager.connectTo(&head);
    // The log below has only two added lines and one measurement, so all three signals of the
    // other head were dropped.
    other.measure();
    other.disconnectDevice();
    emit other.connectFailure();
    head.measure();
    ASSERT_TRUE(reports.waitForMeasurements(1));
    EXPECT_EQ(reports.measurements.size(), 1);
    EXPECT_EQ(reports.log, QStringList({"added", "added"}));
    EXPECT_EQ(manager.connectedDevice(), &head);
}

TEST_F(Manager, KeepsAHeadThatIsGoneUntilItsLinkReportsTheLoss)
{
    QPointer<FakeHead> head = new FakeHead;
    manager.addDevice(head);
    manager.connectTo(head);
    manager.removeDevice(head);
    EXPECT_TRUE(manager.devices().isEmpty());
    // Gives a deferred deletion the chance to happen; the head must still be there, as it is
    // connected.
    QTest::qWait(1);
    ASSERT_TRUE(head);
    EXPECT_EQ(manager.connectedDevice(), head);

    head->disconnectDevice();
    EXPECT_EQ(reports.until("disconnected"), QStringList({"added", "removed", "disconnected"}));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !head; }));
}

TEST(ManagerWithoutAPage, LetsNoHeadWaitForAnAnswer)
{
    HardwareManager manager;
    int failures = 0;
    // HardwareReports is left out because it listens to beforeConnect itself, and here nobody may.
    QObject::connect(&manager, &HardwareManager::connectFailure, [&] { ++failures; });
    AskingHead head;
    manager.addDevice(&head);
    manager.connectTo(&head);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !manager.connectedDevice(); }));
    EXPECT_EQ(failures, 1);
}

} // namespace
