#include "core/Colors.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(Colors, EdgeStylesCanBeReadOnBothGrounds)
{
    struct Case {
        const char *stored, *light, *dark;
    };
    for (const auto &[stored, light, dark] : {
             Case{"#00ff00", "#009e00", "#00ff00"},
             Case{"#ffff00", "#8a8a00", "#ffff00"},
             Case{"#ff3f00", "#ff3f00", "#ff4b0f"},
             Case{"#810000", "#810000", "#ff4949"},
             Case{"#000000", "#000000", "#ffffff"},
         }) {
        EXPECT_EQ(shownEdgeColor(stored, false).name().toStdString(), light) << stored;
        EXPECT_EQ(shownEdgeColor(stored, true).name().toStdString(), dark) << stored;
    }
    EXPECT_GE(contrast(shownEdgeColor("#ffffff", false), Qt::white), 3.5);
    EXPECT_GE(contrast(shownEdgeColor("#808080", true), "#1e262d"), 4.5);
}
