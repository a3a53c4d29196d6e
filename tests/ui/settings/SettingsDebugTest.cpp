#include "ui/PageWindow.h"

using namespace vardel;

namespace {

class DebugPage : public PageWindow
{
public:
    DebugPage() { open("SettingsDebug", {760, 600}); }
};

} // namespace

// The settings dialog leaves this page out, so nobody would notice a switch that does nothing.
TEST(SettingsDebug, EachSwitchIsStored)
{
    DebugPage page;
    for (const char *key : {"basicInfo", "advanceInfo", "undoRedoHistory", "elements", "BoundingBox"}) {
        page.ui().click(key);
        EXPECT_TRUE(page.settings.debug.get<bool>(key)) << key;
    }
    EXPECT_TRUE(page.ui().has("slabReport"));
}
