/*
 * Checks how two elements are brought to a common corner, sharp or rounded. The tests start with
 * trimming a single element to a point, go on to finding the corner between a side and an arc or
 * between two arcs, and end with the fillet arc itself. The functions change the elements they are
 * given, so the checks look at the same objects after the call. The points where the elements were
 * touched decide which part remains and, where there are two crossings, which one is meant.
 */
#include "model/elements/Fillet.h"
#include "core/ExpectPoint.h"
#include "core/Geometry.h"
#include "model/elements/Make.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(Fillet, KeepsTheTouchedPart)
{
    const auto edge = line(0, 0, 10, 0);
    // The last argument is the touched point, and its part of the line is kept. Touched at 1, the
    // line grows to 14. Touched at x = 5 and cut at 4, it loses its start instead of its end, so 4
    // to 10 remains.
    extendOrTrimToPoint(*edge, {14, 0}, {1, 0});
    EXPECT_TRUE(samePoint(edge->end(), {14, 0}));
    extendOrTrimToPoint(*edge, {10, 0}, {5, 3});
    EXPECT_TRUE(samePoint(edge->end(), {10, 0}));
    extendOrTrimToPoint(*edge, {4, 0}, {5, 3});
    EXPECT_TRUE(samePoint(edge->start(), {4, 0}));

    const auto half = arc(0, 0, 10, 0, 180);
    // The arc from 0 to 180 degrees is touched near 180, so the cut at (0, 10) removes the first
    // quarter and leaves 90 degrees.
    EXPECT_TRUE(extendOrTrimToElement(*half, {-10, 1}, *line(0, 0, 0, 5), {0, 10}));
    EXPECT_NEAR(half->linearLength(), 10 * 90 * kDegree, 1e-3);
    EXPECT_TRUE(samePoint(half->end(), {-10, 0}, 1e-3f));
    // The line x = 50 is out of reach of the circle, so the call reports false.
    EXPECT_FALSE(extendOrTrimToElement(*half, {-10, 1}, *line(50, 0, 50, 5), {50, 0}));
    // The line x = 5 crosses the circle at y = ±8.66. The last argument lies near the lower
    // crossing, so the end runs on from 180 to 300 degrees.
    EXPECT_TRUE(extendOrTrimToElement(*half, {-5, 9}, *line(5, -20, 5, 20), {5, -9}));
    EXPECT_TRUE(samePoint(half->end(), {5, -8.6603f}, 1e-3f));

    const auto left = line(0, 0, 8, 0), top = line(10, 2, 10, 30);
    createSharpFillet(*left, {1, 0}, *top, {10, 20});
    EXPECT_TRUE(samePoint(left->end(), {10, 0}));
    EXPECT_TRUE(samePoint(top->start(), {10, 0}));
}

// There a point on a line lies beside it by the rounding of its coordinates.
TEST(Fillet, KeepsTheTouchedPartMetresAwayFromTheOrigin)
{
    // Between 1024 and 2048 neighbouring floats are about 0.00012 apart, so a test for lying
    // exactly on the line would fail here. The touched point lies between the start and the
    // meeting, hence the end is the one to move.
    const auto edge = line(-1138.9751f, -1514.77075f, -1189.24438f, -1623.73401f);
    const Point meeting{-1185.47424f, -1615.56177f};
    extendOrTrimToPoint(*edge, meeting, {-1166.20422f, -1573.79248f});
    EXPECT_TRUE(samePoint(edge->end(), meeting));
}

TEST(Fillet, ASideRunsIntoARoundEndButNotIntoTheMiddleOfABow)
{
    const auto end = arc(0, 0, 30, -90, 90);
    // The side passes the circle by 0.4 and still gets a corner, at the bottom of the circle and
    // 0.0005 outside it. At 0.6 it is too far away.
    EXPECT_TRUE(samePoint(cornerOf(*line(-100, -30.4f, -2, -30.4f), *end, {}), {0, -30.0005f}));
    // This arc stops at -50 degrees and has to be extended to -90 to reach the side.
    const auto most = arc(0, 0, 30, -50, 90); // as three points on a round end tell it
    EXPECT_TRUE(samePoint(cornerOf(*line(-100, -30.1f, -2, -30.1f), *most, {}), {0, -30.0005f}));
    EXPECT_FALSE(cornerOf(*line(-100, -30.6f, -2, -30.6f), *end, {}).isValid());
    // Only 0.1 away, but beside the middle of the arc, where neither of its ends is near.
    EXPECT_FALSE(cornerOf(*line(30.1f, -2, 30.1f, 50), *end, {}).isValid());
}

TEST(Fillet, OfBothPlacesWhereASideCrossesACircleOneIsTheCorner)
{
    const ElementPtr front = line(0, 0, 100, 0), rounding = arc(100, 10, 12.5f, -90, 0);
    const ElementPtr wall = line(-50, 0, 54, 0), halfRound = arc(0, 0, 54, 180, 360);
    // Each circle crosses the side's line twice. In the first row that is at x = 100 ± sqrt(12.5²
    // - 10²) = 92.5 and 107.5, and the outer one is the corner. For the half-round top the
    // crossings are -54 and 54, and the touched point chooses between them.
    const struct {
        const char *what;
        ElementPtr side, round;
        Point hit, corner;
    } cases[]
        = {{"a rounding has more overhang", front, rounding, {50, 0}, {107.5f, 0}},
           {"a round end hangs over more than its sides",
            line(0, 40, 160, 40),
            arc(150, 0, 42, -90, 90),
            {80, 40},
            {162.806f, 40}},
           {"a half-round top has one corner", wall, halfRound, {-40, 0}, {-54, 0}},
           {"that corner is tapped again", wall, halfRound, {40, 0}, {54, 0}},
           {"the wall runs on", line(-54, 0, 200, 0), arc(0, 0, 54, 180, 357), {40, 0}, {54, 0}},
           {"its flat side is short", line(-15, 0, 12, 0), arc(0, -20, 25, 126.87f, 420), {10, 0}, {15, 0}},
           {"its wall has three parts", line(12, 0, 36, 0), arc(0, -27, 45, 143, 387), {45, -10}, {36, 0}},
           {"a flat rounding ends beside its side",
            line(0, 0, 40, 0),
            arc(100, 80, 100, -127, -53),
            {110, -20},
            {40, 0}},
           {"two walls hold a round top",
            line(0, 0, 40, 0),
            arc(22, 14, 24.8f, -37.9f, 164.7f),
            {12, 0},
            {42.47f, 0}},
           {"a bow ends just before a short side",
            line(-129.35f, -1, -129.35f, -13.2f),
            arc(0, 0, 130, 185.87f, 340),
            {-129.35f, -6},
            {-129.35f, -12.98f}}};
    for (const auto &[what, side, round, hit, corner] : cases) {
        // The corner must not depend on which of the two elements is named first.
        EXPECT_TRUE(samePoint(cornerOf(*side, *round, hit), corner, 0.02f)) << what;
        EXPECT_TRUE(samePoint(cornerOf(*round, *side, hit), corner, 0.02f)) << what;
    }
}

// Each was measured by itself: the circles miss each other by 1.5 mm.
TEST(Fillet, ArcsThatRunIntoEachOtherMeetThereAndStayRound)
{
    // The centers of lower and middle are 160.15 apart while the radii add up to 160. The same gap
    // lies between middle and upper.
    const auto lower = arc(0, 0, 100, -60, 1), middle = arc(160.15f, 0, 60, 131, 179),
               upper = arc(57.208f, 122.682f, 100, 308, 370);
    const auto isJoined
        = [&] { return lower->end().equals(middle->end()) && middle->start().equals(upper->start()); };
    createSharpFillet(*lower, lower->mid(), *middle, middle->mid());
    createSharpFillet(*middle, middle->mid(), *upper, upper->mid());
    EXPECT_TRUE(isJoined());
    const Point corner = lower->end();
    EXPECT_TRUE(samePoint(corner, {100, 0}, 0.1f));
    EXPECT_TRUE(lower->isCircular() && middle->isCircular() && upper->isCircular())
        << "else no corner of theirs could be rounded";
    // Joining again, in either order, must leave the corner exactly where it is; otherwise the
    // arcs would creep with each repeat.
    for (const auto &[first, second] : {std::pair(lower, middle), {middle, lower}}) {
        createSharpFillet(*first, first->mid(), *second, second->mid());
        EXPECT_TRUE(isJoined() && lower->end().equals(corner)) << "a second time";
    }
    // A gap of 0.6 is too wide. Circles around one center never cross, however near they are. In
    // the last row the gap is only 0.1, but it lies at 180 degrees, in the middle of the arc from
    // 150 to 210.
    for (const auto &[what, other] :
         {std::pair("too far", arc(160.6f, 0, 60, 130, 180)),
          {"around one center", arc(0, 0, 99.9f, 0, 60)},
          {"side by side", arc(160.1f, 0, 60, 150, 210)}})
        EXPECT_FALSE(cornerOf(*arc(0, 0, 100, -60, 0), *other, {}).isValid()) << what;
}

TEST(Fillet, KeepsTheTouchedPartOfAnArcThatEndsAHairBesideItsCircle) // where a line runs into it
{
    // The start is moved 0.0005 outside the circle and the arc is then trimmed to that same point.
    // The angle left to trim is zero but for rounding, which differs with the direction, so each
    // full degree is tried. The start must stay as it is.
    for (int degrees = 0; degrees < 360; ++degrees) {
        const auto side = arc(-49.8f, 112.3f, 30, degrees, degrees + 40);
        const Point start = geometry::calculatePoint(side->origin(), side->start(), 30.0005f);
        side->setStart(start);
        extendOrTrimToPoint(*side, side->mid(), start);
        EXPECT_TRUE(side->start().equals(start)) << degrees;
    }
}

TEST(Fillet, RoundsACorner)
{
    // In the crossing row four corners are possible, and the touched points at x = 140 and y = -30
    // select the one with its center at (105, -5). For the line and the arc the center is 30 - 5 =
    // 25 from the origin and 5 above the line, so x = sqrt(25² - 5²) = 24.4949. The row that is
    // too wide would need 5 of a line only 4 long.
    const struct {
        const char *name;
        ElementPtr a, b;
        Point hitA, hitB;
        float radius;
        Point center; // missing when it does not fit
        double degrees;
    } cases[] = {
        {"square", line(0, 0, 100, 0), line(100, 0, 100, 60), {10, 0}, {100, 50}, 5, {95, 5}, 90},
        {"gap", line(0, 0, 90, 0), line(100, 20, 100, 60), {10, 0}, {100, 50}, 5, {95, 5}, 90},
        {"crossing", line(0, 0, 150, 0), line(100, -40, 100, 60), {140, 0}, {100, -30}, 5, {105, -5}, 90},
        {"touched in the corner",
         line(0, 0, 100, 0),
         line(100, 0, 100, 60),
         {99, 0},
         {100, 1},
         5,
         {95, 5},
         90},
        {"too wide", line(0, 0, 100, 0), line(100, 0, 100, 4), {10, 0}, {100, 3}, 5, {}, 0},
        {"parallel", line(0, 0, 100, 0), line(0, 9, 100, 9), {10, 0}, {10, 9}, 5, {}, 0},
        {"flat", line(0, 0, 100, 0), ray(100, 120), {90, 0}, {-45, 78}, 10, {5.7735f, 10}, 60},
        {"line and arc",
         line(-50, 0, 50, 0),
         arc(0, 0, 30, 0, 90),
         {20, 0},
         {21.2f, 21.2f},
         5,
         {24.4949f, 5},
         101.54},
        {"arc touched far from the corner",
         line(0, 0, 200, 0),
         arc(50, 0, 50, 180, 340),
         {180, 0},
         {41, -49},
         5,
         {5.2786f, -5},
         96.38},
        {"more than half a circle",
         line(-100, 0, 0, 0),
         arc(50, 0, 50, 180, 110),
         {-20, 0},
         {37, 48.3f},
         5,
         {-4.7723f, -5},
         84.78},
    };
    for (const auto &c : cases) {
        const auto fillet = createRadiusFillet(*c.a, c.hitA, *c.b, c.hitB, c.radius);
        // A fillet must exist exactly when the row names a center.
        EXPECT_EQ(bool(fillet), c.center.isValid()) << c.name;
        if (!fillet)
            continue;
        EXPECT_TRUE(samePoint(fillet->origin(), c.center, 0.01f)) << c.name;
        EXPECT_NEAR(fillet->sweep() / kDegree, c.degrees, 0.1) << c.name;
        // Both elements have to be trimmed to the ends of the new arc. The length check catches
        // the opposite mistake, where the short piece at the corner stays and the touched part
        // goes.
        for (const ElementPtr &e : {c.a, c.b}) {
            EXPECT_TRUE(e->isCloseToEndpoint(fillet->start()) || e->isCloseToEndpoint(fillet->end()))
                << c.name;
            EXPECT_GT(e->linearLength(), 30) << c.name << ": only the corner goes";
        }
    }
}
