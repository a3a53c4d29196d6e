/*
 * Checks how stored color texts are read, and how edge colors are shifted until they stand out
 * from a light or dark ground.
 */
#include "core/Colors.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(Colors, EdgeStylesCanBeReadOnBothGrounds)
{
    struct Case {
        const char *stored, *light, *dark;
    };
    // A color that is readable already stays as it is, such as green on dark; otherwise it is
    // darkened for the light ground or lightened for the dark one.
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

TEST(Colors, TextsOfTheDataBecomeColors)
{
    // Eight digits begin with the alpha: 80 is 128, and FF0000 is red.
    for (const char *text : {"#80FF0000", "80ff0000"}) {
        EXPECT_EQ(colorFromArgb(text), QColor(255, 0, 0, 128));
        EXPECT_EQ(colorFromRgb(text), QColor(255, 0, 0, 128));
        EXPECT_EQ(storedColor(text), QColor(255, 0, 0, 128));
    }
    EXPECT_EQ(colorFromRgb("00FF00"), QColor(0, 255, 0));
    // Unreadable text becomes a glaring magenta here, and names of colors count as unreadable.
    for (const char *text : {"", " ", "#", "green"})
        EXPECT_EQ(colorFromRgb(text), QColor(255, 0, 255)) << text;
    // This reader returns an invalid color instead, also for six digits without alpha.
    for (const char *text : {"", "#00FF00", "zzzzzzzz"})
        EXPECT_FALSE(colorFromArgb(text).isValid()) << text;
}
