/*
 * Checks three geometry helpers on hand-placed points: the angle between two lines that share a
 * corner, the contact of an element with a polygon, and the choice of the line nearest to a point.
 * The tests call the helpers directly, without a job or a session.
 */
#include "session/TemplatingCommandHelpers.h"

#include "model/elements/EllipseElement.h"
#include "model/elements/Make.h"
#include "model/elements/ReferencePointElement.h"
#include "model/elements/TextElement.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

TEST(TemplatingCommandHelpers, TheAngleOfTwoLinesIsTurnedCounterClockwise)
{
    const Point corner{0, 0}, right{100, 0}, up{0, 80};
    // The arms are passed in both orders, and both must give end1 on the right and end2 above, so
    // that the 90 degrees run from end1 to end2.
    for (const auto &[a, b] : {std::pair(right, up), std::pair(up, right)}) {
        const auto found = findLineAngle(a, corner, corner, b);
        ASSERT_TRUE(found);
        EXPECT_FLOAT_EQ(found->angle, 90);
        EXPECT_TRUE(found->end1.equals(right) && found->end2.equals(up));
    }
    // atan(17 / 100) is about 9.6 degrees.
    EXPECT_FALSE(findLineAngle(corner, right, corner, Point{100, 17})); // less than 15 degrees
    EXPECT_FALSE(findLineAngle(corner, right, Point{0, 1}, up)); // they don't meet
}

TEST(TemplatingCommandHelpers, WhatTouchesAPolygonIntersectsIt)
{
    const Polygon polygon(Points{{0, 0}, {100, 0}, {100, 60}, {0, 60}});
    const auto text = std::make_shared<TextElement>();
    text->setStart({-50, 70});
    text->text = "Island";
    text->width = 200, text->height = 90; // covers it all
    text->finalizeGeometry();
    const auto circle = std::make_shared<EllipseElement>(Point{100, 30}, 5);
    circle->createArcElements();
    // The arc that bulges in dips to (50, 50), inside the polygon. The one around it has radius
    // 80, while the corners are just 58.3 from its centre.
    const struct {
        const char *name;
        ElementPtr element;
        bool intersects;
    } cases[] = {
        {"line across", line(-10, 30, 110, 30), true},
        {"line from a side", line(100, 30, 150, 30), true},
        {"line beside", line(101, 0, 101, 60), false},
        {"arc that bulges in", arc(50, 80, 30, 180, 360), true},
        {"arc around it", arc(50, 30, 80, 0, 180), false},
        {"circle that passes through", circle, true},
        {"text over it", text, true},
        {"point", std::make_shared<ReferencePointElement>(Point{50, 30}), true},
        {"point outside", std::make_shared<ReferencePointElement>(Point{50, 90}), false},
    };
    for (const auto &[name, element, intersects] : cases) {
        element->finalizeGeometry();
        EXPECT_EQ(isElementIntersectedWithPolygon(polygon, *element), intersects) << name;
        // A polygon without points meets none of them.
        EXPECT_FALSE(isElementIntersectedWithPolygon(Polygon(), *element)) << name;
    }
}

TEST(TemplatingCommandHelpers, TheClosestLineIsFoundByItsEndsAndMiddle)
{
    const ElementPtr near = line(0, 0, 100, 0), far = line(0, 20, 100, 20);
    const ElementList page{far, near, arc(50, 5, 1, 0, 90)};
    // The tiny arc is the closest but is no line. The middle of near is 5.4 away, that of far
    // 15.1.
    EXPECT_EQ(getClosestElement({52, 5}, page, 50), near);
    EXPECT_EQ(getClosestElement({2, 18}, page, 50), far);
    EXPECT_EQ(getClosestElement({25, 5}, {near}, 50), nullptr); // as far from its end as from its middle
    // The middle is exactly 5 away, so the limit itself does not count.
    EXPECT_EQ(getClosestElement({50, 5}, {near}, 5), nullptr);
}

} // namespace
