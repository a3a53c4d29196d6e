#include "app/platform/Screens.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(Screens, ThingsAreAsLargeHoweverTheTabletIsHeldAtTheStart)
{
    const struct {
        QSize level, panels;
        double shown, scale;
    } cases[] = {
        {{960, 600}, {0, 44}, 2, 556. / 640}, // a common tablet at 200 %
        {{960, 600}, {70, 28}, 2, 890. / 1024}, // with a dock at its side
        {{960, 540}, {0, 0}, 2, 540. / 640},
        {{1280, 800}, {0, 44}, 1.5, 1},
        {{800, 480}, {0, 44}, 1, 1}, // nothing gets smaller than the screen's own points
    };
    for (const auto &[level, panels, shown, scale] : cases) {
        EXPECT_DOUBLE_EQ(scaleThatFits(level, panels, shown), scale);
        EXPECT_DOUBLE_EQ(scaleThatFits(level.transposed(), panels, shown), scale);
    }
}
