/*
 * Runs the hardware settings page against two made-up heads that leave a step open: one never
 * finishes its connection, the other holds back its calibration. The tests hand the manager the
 * address of a head on their own stack and take it out again before they end.
 */
#include "ui/settings/HardwareFacts.h"

#include "ui/PageWindow.h"

using namespace vardel;

namespace {

// Announces a connection and then does nothing more, so only a call to cancelConnect can end it.
// It asks to be connected automatically, so the test just adds it.
class HeadToPrepare : public Device
{
public:
    HeadToPrepare() { _capabilities = HardwareCapability::ShouldAutoConnect; }
    void connectDevice() override { emit beforeConnect(); }
    void cancelConnect() override { isCancelled = true; }
    void disconnectDevice() override { }
    void measure() override { }

    bool isCancelled = false;
};

class SlowHead : public Device
{
public:
    SlowHead() { _connectionType = HardwareConnectionType::Usb; }
    void connectDevice() override
    {
        // The phase is set before the signal, so whoever listens already finds the head connected.
        _phase = Phase::Connected;
        emit connected();
    }
    void disconnectDevice() override { endConnection(); }
    void measure() override { }
    // Keeps the callback, so the test decides when the values have arrived.
    void readCalibration(Done done) override { answer = std::move(done); }

    Done answer;
};

class HardwarePage : public PageWindow
{
public:
    HardwarePage() { open("SettingsHardware", {760, 600}); }
};

} // namespace

// Else it would wait for as long as the page is open, and no other head could connect.
TEST(HardwareFacts, LetNoHeadWaitForAnAnswerThatNobodyGives)
{
    HeadToPrepare head;
    HardwarePage page;
    page.hardware.addDevice(&head);
    EXPECT_TRUE(QTest::qWaitFor([&] { return head.isCancelled; }));
    page.hardware.removeDevice(&head);
}

TEST(HardwareFacts, CalibrationValuesAreReadWhenTheHeadHasToldThem)
{
    SlowHead head;
    HardwarePage page;
    page.hardware.addDevice(&head);
    page.hardware.connectTo(&head);
    page.ui().click("readCalibration");
    ASSERT_TRUE(head.answer);
    QSignalSpy status(&page.hardware, &HardwareManager::status);
    emit head.statusChanged(); // as once a minute
    // Waits for a signal sent after this call, so the time is checked once the manager has passed
    // the change on.
    ASSERT_TRUE(status.wait());
    const auto *facts = page.window->findChild<HardwareFacts *>();
    EXPECT_FALSE(facts->property("calibrationReadAt").toTime().isValid());
    head.answer(true);
    EXPECT_TRUE(facts->property("calibrationReadAt").toTime().isValid());
    page.hardware.removeDevice(&head);
}
