/*
 * Gives old text elements a size in points and checks the result against a table of pixel sizes. A
 * fake measurer makes the expected widths and positions easy to work out by hand.
 */
#include "session/ElementMigration.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(ElementMigration, GivesOldTextsTheirSizeInPoints)
{
    using Style = ElementFontSizeStyle;
    // Each character is as wide as the font size, so "ab" at 10 points measures 20 by 10.
    const MeasureText measure = [](const QString &text, float size, const QString &) {
        return Rect(float(text.size()) * size, size);
    };
    const struct {
        float pixels;
        Style style;
        float points, inDropIn;
    } cases[] = {{20, Style::Large, 10, 15.5f}, {2, Style::Custom, 2, 2}, {0, Style::Custom, 0.5f, 0.5f}};
    for (const auto &c : cases) {
        const auto text = std::make_shared<TextElement>(), inDropIn = std::make_shared<TextElement>();
        for (const auto &t : {text, inDropIn}) {
            t->text = "ab";
            t->fontSize = c.pixels;
            t->setStart({0, 100});
        }
        // Without a measurer the call reports no change, and the next one still finds the text to
        // migrate.
        EXPECT_FALSE(migrateElementsForTextFontSize({text}, nullptr));
        EXPECT_TRUE(migrateElementsForTextFontSize({text}, measure));
        EXPECT_EQ(text->fontSizeType, c.style) << c.pixels;
        EXPECT_FLOAT_EQ(text->textFontSize(), c.points) << c.pixels;
        EXPECT_FLOAT_EQ(text->width, 2 * c.points);
        EXPECT_FLOAT_EQ(text->start().y, 100 - c.points / 4);
        EXPECT_FALSE(migrateElementsForTextFontSize({text}, measure)) << "once is enough";
        // The drop-in route has sizes of its own: 20 pixels become 15.5 points here and 10 above.
        EXPECT_TRUE(migrateDropInForTextFontSize({inDropIn}, measure));
        EXPECT_FLOAT_EQ(inDropIn->textFontSize(), c.inDropIn) << c.pixels;
    }
}
