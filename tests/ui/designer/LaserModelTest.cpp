/*
 * Drives a LaserModel through a HardwareManager with a fake head that connects at once but leaves
 * a measurement unanswered, so the tests themselves emit the signals that end a shot or fail a
 * connection. The model reacts with a delay, which is why the tests wait before they check. Each
 * head is taken out of the manager before it goes out of scope.
 */
#include "ui/designer/LaserModel.h"

#include "session/settings/AppSettings.h"

#include <QTest>
#include <gtest/gtest.h>

using namespace vardel;

namespace {

class SilentHead : public Device
{
public:
    explicit SilentHead(HardwareType type = HardwareType::Pelmar)
    {
        _hardwareType = type;
        _modelName = "Head";
    }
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
    // The flag does not rise with the shot itself but a while later, so a quick shot would not
    // show it.
    EXPECT_FALSE(laser.isMeasuring());
    EXPECT_TRUE(QTest::qWaitFor([&] { return laser.isMeasuring(); }));
    emit head.notification({"No point measured", "Try again"});
    EXPECT_TRUE(QTest::qWaitFor([&] { return !laser.isMeasuring(); }));
    hardware.removeDevice(&head);
}

TEST(LaserModel, SaysWhatMayHelpWhenAHeadDoesNotConnect)
{
    const struct {
        HardwareType type;
        bool wantsToKnow;
        int hints;
    } cases[] = {
        {HardwareType::Zarvo41, true, 4}, {HardwareType::Zarvo42, true, 6}, {HardwareType::Pelmar, false, 0}};
    for (const auto &[type, wantsToKnow, hints] : cases) {
        SCOPED_TRACE(int(type));
        SilentHead head(type);
        HardwareManager hardware;
        AppSettings settings;
        settings.general.set("hardwareDeviceNotConnectedWarningEnabled", wantsToKnow);
        LaserModel laser(hardware, settings, nullptr);
        hardware.addDevice(&head);
        emit head.connectFailure();
        // Gives the model time to react, so that the case with the warning off can fail too.
        QTest::qWait(10);
        EXPECT_EQ(laser.property("hasFailed").toBool(), wantsToKnow);
        EXPECT_EQ(laser.property("failureHints").toStringList().size(), hints);
        hardware.connectTo(&head);
        EXPECT_TRUE(QTest::qWaitFor([&] { return !laser.property("hasFailed").toBool(); }));
        hardware.removeDevice(&head);
    }
}
