/*
 * Checks how a box is made, grown, moved, turned and compared. Sides are given as top, left,
 * bottom, right, and y may run either way between top and bottom, so several cases are upside
 * down. Inflating and moving keep that orientation.
 */
#include "core/Rect.h"

#include "core/ExpectPoint.h"

#include <numbers>

using namespace vardel;

static void expectSides(const Rect &rect, float top, float left, float bottom, float right)
{
    EXPECT_TRUE(rect.equals(Rect(top, left, bottom, right))) << rect.toString().toStdString();
}

TEST(Rect, IsMadeFromCornersAndSizes)
{
    expectSides(Rect(30, 20), 0, 0, 20, 30);
    expectSides(Rect(Point{2, 3}, Point{5, 9}), 3, 2, 9, 5);
    expectSides(Rect(Point{2, 3}, 10, 20), 3, 2, 23, 12);
    expectSides(Rect(Point{2, 3}), 3, 2, 4, 3);
    // The middle is left plus half the absolute width, 10 + |4 - 10| / 2 = 13, and not 7.
    EXPECT_TRUE(samePoint(Rect(0, 10, 0, 4).center(), {13, 0})); // the width counts as positive
    EXPECT_TRUE(Rect().isEmpty());
    EXPECT_FALSE(Rect(0, 0, kNaN, 0).isEmpty());
}

TEST(Rect, GrowsAroundPointsAndBoxes)
{
    Rect box;
    box.setMinMax();
    box.adjustRectangle(Point{2, 3});
    expectSides(box, 3, 2, 3, 2);
    box.adjustRectangle(Rect(8, 1, -4, 2)); // upside down
    expectSides(box, -4, 1, 8, 2);
    // A Point without coordinates is passed over; as (0, 0) it would pull the left side from 1 to
    // 0. One NaN side is enough to leave out a whole box.
    box.adjustRectangle(Point{});
    box.adjustRectangle(Rect(kNaN, -100, 0, 100));
    expectSides(box, -4, 1, 8, 2);

    EXPECT_FALSE(Rect::buildRectangleFromRectangles({}));
    const Rect boxes[] = {Rect(0, 0, 1, 1), Rect(5, 5, 6, 7)};
    expectSides(*Rect::buildRectangleFromRectangles(boxes), 0, 0, 6, 7);
}

TEST(Rect, InflatesMovesAndTurnsInEitherOrientation)
{
    Rect up(10, 0, 0, 4), down(0, 0, 10, 4);
    // The amount is the growth of the whole width and height, so each side moves by 1.
    up.inflate(2);
    down.inflate(2);
    expectSides(up, 11, -1, -1, 5);
    expectSides(down, -1, -1, 11, 5);
    up.offsetByPoint({3, -1});
    up.offsetByPoint({});
    expectSides(up, 10, 2, -2, 8);
    Rect wide(0, 0, 2, 6);
    // (0, 0) turns to (4, -2) and (6, 2) to (2, 4); the corners keep their roles, so left ends up
    // larger than right.
    wide.rotate(std::numbers::pi / 2); // corners (0, 0) and (6, 2) about (3, 1)
    expectSides(wide, -2, 4, 4, 2);
}

TEST(Rect, OverlapsAndContains)
{
    const Rect box(0, 0, 10, 10);
    struct {
        Rect other;
        bool overlaps, contained;
    } cases[] = {
        {Rect(10, 10, 20, 20), true, false}, // shares a corner
        {Rect(8, 2, 3, 9), true, true}, // upside down
        {Rect(0, 10.1f, 10, 20), false, false},
        {Rect(20, 0, 11, 10), false, false},
    };
    for (const auto &[other, overlaps, contained] : cases) {
        EXPECT_EQ(box.intersectRect(other), overlaps) << other.toString().toStdString();
        EXPECT_EQ(other.containedBy(box), contained) << other.toString().toStdString();
    }
    EXPECT_FALSE(box.intersectRect3(box)); // needs the larger y on top
    EXPECT_TRUE(box.containsPoint({10, 0}));
    EXPECT_FALSE(box.containsPoint(Point{}));
}
