#include "ui/designer/LaserModel.h"

#include "session/settings/AppSettings.h"

#include <QTest>
#include <gtest/gtest.h>

using namespace vardel;

namespace {

class SilentHead : public Device
{
public:
    void connectDevice() override
    {
        _phase = Phase::Connected;
        emit connected();
    }
    void disconnectDevice() override { endConnection(); }
    void measure() override { }
};

} // namespace

TEST(LaserModel, ShowsThatAShotTakesLong)
{
    SilentHead head;
    HardwareManager hardware;
    AppSettings settings;
    LaserModel laser(hardware, settings, nullptr);
    hardware.addDevice(&head);
    hardware.connectTo(&head);
    laser.measure();
    EXPECT_FALSE(laser.isMeasuring());
    EXPECT_TRUE(QTest::qWaitFor([&] { return laser.isMeasuring(); }, 2000));
    emit head.notification({"No point measured", "Try again"});
    EXPECT_TRUE(QTest::qWaitFor([&] { return !laser.isMeasuring(); }));
    hardware.removeDevice(&head);
}
