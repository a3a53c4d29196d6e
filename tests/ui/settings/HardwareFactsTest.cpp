#include "ui/settings/HardwareFacts.h"

#include "ui/PageWindow.h"

using namespace vardel;

namespace {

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
