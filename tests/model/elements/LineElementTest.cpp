/*
 * Checks how straight edges are measured, moved, cut and joined, mostly on an edge from (0, 0) to
 * (10, 0), so that expected values can be worked out by hand. The helpers line() and ray() build
 * the edges, and expectLine compares their ends in drawing order. Steps within a test build on
 * each other: an edge moved or cut by one call is the input of the next.
 */
#include "core/ExpectPoint.h"
#include "model/elements/Make.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

void expectLine(const Element &line, Point start, Point end)
{
    EXPECT_TRUE(samePoint(line.start(), start));
    EXPECT_TRUE(samePoint(line.end(), end));
}

} // namespace

TEST(LineElement, MeasuresToPoints)
{
    const auto edge = line(0, 0, 10, 0);
    EXPECT_TRUE(edge->containsPoint({5, 0.00009f}));
    EXPECT_FALSE(edge->containsPoint({5, 0.0002f}));
    // An empty Point must not pass for the origin, where this edge starts.
    EXPECT_FALSE(edge->containsPoint({}));
    // The point lies 3 beyond the end and 4 to the side, which makes 5 to the end itself; the
    // endless line would be 4 away.
    EXPECT_DOUBLE_EQ(edge->shortestDistanceToPoint({13, 4}), 5);
    // Without length there is no direction to project on, so the distance goes to the one point
    // there is.
    EXPECT_DOUBLE_EQ(line(1, 1, 1, 1)->shortestDistanceToPoint({4, 5}), 5);
    EXPECT_TRUE(samePoint(edge->getClosestPoint({13, 4}, false), {13, 0}));
    EXPECT_TRUE(samePoint(edge->getClosestPoint({13, 4}, true), {10, 0}));
    // An upright line reports 0 and not 90 degrees, so 0 does not prove that a line is level.
    EXPECT_EQ(line(3, 0, 3, 9)->radians(), 0);
    EXPECT_NEAR(ray(10, 30)->radians(), 30 * kDegree, 1e-6);
}

TEST(LineElement, MovesAndGrows)
{
    const auto edge = line(0, 0, 10, 0);
    // The point picks the side and the 2 is the distance, so the line stops at -2, short of the
    // point.
    edge->offset({5, -3}, 2);
    edge->finalizeGeometry();
    expectLine(*edge, {0, -2}, {10, -2});
    edge->offset({5, 3}, 2);
    edge->finalizeGeometry();
    expectLine(*edge, {0, 0}, {10, 0});
    // Without the flag the line moves sideways until it is level with the point; with it the
    // middle lands on the point, so x runs from 15 to 25.
    edge->offsetToPoint({20, 4}, false);
    expectLine(*edge, {0, 4}, {10, 4});
    edge->offsetToPoint({20, -4}, true);
    expectLine(*edge, {15, -4}, {25, -4});

    const auto slope = line(0, 0, 3, 4);
    // The direction is (0.6, 0.8): 5 more at the end adds (3, 4), and 2.5 less at the start gives
    // (1.5, 2).
    slope->extendAtEndByDistance(5);
    slope->shortenAtStartByDistance(2.5);
    expectLine(*slope, {1.5f, 2}, {6, 8});
}

TEST(LineElement, IsCutIntoPartsThatJoin)
{
    const auto edge = line(0, 0, 10, 0);
    edge->edgeStyle = 4;
    EXPECT_FALSE(edge->splitByPoint({0.1f, 0}, styles)) << "too close to the end";
    EXPECT_FALSE(edge->splitByPoint({4, 1}, styles)) << "not on the line";
    // The edge itself is cut down to the part before the point, and the returned element takes the
    // rest.
    const ElementPtr rest = edge->splitByPoint({4, 0}, styles);
    ASSERT_TRUE(rest);
    EXPECT_EQ(rest->edgeStyle, 4);
    expectLine(*edge, {0, 0}, {4, 0});
    expectLine(*rest, {4, 0}, {10, 0});

    // Unlike splitByPoint, bisect leaves its line whole: the refusals below still need rest to
    // start at 4.
    const auto sides = rest->bisect(*line(6, -1, 6, 1), styles);
    ASSERT_TRUE(sides);
    expectLine(*(*sides)[0].items.at(0), {4, 0}, {6, 0});
    expectLine(*(*sides)[1].items.at(0), {6, 0}, {10, 0});
    EXPECT_EQ((*sides)[1].items[0]->edgeStyle, 4);
    EXPECT_FALSE(rest->bisect(*line(4, -1, 4, 1), styles)) << "a seam through an end";
    EXPECT_FALSE(rest->bisect(*line(6, 1, 6, 2), styles)) << "a seam beside it";
}

TEST(LineElement, FindsWhatContinuesIt)
{
    const auto edge = line(0, 0, 10, 0);
    // The expected points are the two ends that meet, ours first; a pair of empty points means no
    // continuation. The cases enclose the tolerances: 0.05 apart joins and 0.1 does not.
    const struct {
        const char *name;
        std::shared_ptr<LineElement> other;
        Point ours, theirs;
    } cases[] = {
        {"runs on", line(10, 0, 30, 0), {10, 0}, {10, 0}},
        {"runs on, drawn the other way", line(-20, 0, 0, 0.05f), {0, 0}, {0, 0.05f}},
        {"folds back", line(10, 0, 2, 0.1f), {}, {}},
        {"overlaps", line(8, 0, 20, 0), {10, 0}, {8, 0}},
        {"lies on it", line(2, 0, 8, 0), {}, {}},
        {"bends by 9 degrees", line(10, 0, 29.754f, 3.129f), {10, 0}, {10, 0}},
        {"bends by 11 degrees", line(10, 0, 29.633f, 3.816f), {}, {}},
        {"leaves a gap", line(10.1f, 0, 30, 0), {}, {}},
    };
    for (const auto &c : cases) {
        const auto [ours, theirs] = edge->isExtendedLine(
            *c.other, LineElement::kDistanceToleranceForEdge, LineElement::kAngleToleranceForEdge);
        EXPECT_TRUE(samePoint(ours, c.ours)) << c.name;
        EXPECT_TRUE(samePoint(theirs, c.theirs)) << c.name;
    }
}

TEST(LineElement, MeasuresCorners)
{
    const auto edge = line(0, 0, 10, 0);
    const auto angle = [&](const std::shared_ptr<LineElement> &other) {
        const auto corner
            = edge->findPossibleIntersectPointForAngle(*other, LineElement::kMaxDistanceToIntersectPoint);
        return corner ? corner->angle : -1;
    };
    EXPECT_NEAR(angle(ray(8, 90)), 90, 1e-3);
    EXPECT_NEAR(angle(ray(8, -120)), 120, 1e-3);
    // The direction (4, 6) has an angle of atan(1.5), about 56.31 degrees.
    EXPECT_NEAR(angle(line(3, -3, 7, 3)), 56.31, 0.01) << "through its middle";
    EXPECT_NEAR(angle(line(7, 3, 3, -3)), 56.31, 0.01) << "drawn the other way";
    EXPECT_EQ(angle(ray(8, 10)), -1);
    EXPECT_EQ(angle(ray(8, 170)), -1);
    EXPECT_NEAR(angle(line(0, 0.5f, 0, 8)), 90, 1e-3) << "a small gap";
    EXPECT_EQ(angle(line(0, 0.7f, 0, 8)), -1) << "a wide gap";

    EXPECT_TRUE(edge->isPerpendicularTo(*ray(5, 89.6), 0.5f));
    EXPECT_FALSE(edge->isPerpendicularTo(*ray(5, 80), 0.5f));
    // This tolerance is not in degrees: half a degree off counts as about 0.0087, two degrees as
    // 0.035.
    EXPECT_TRUE(LineElement::areLinesPerpendicular(*edge, *ray(5, -89.5), 0.01));
    EXPECT_FALSE(LineElement::areLinesPerpendicular(*edge, *ray(5, 88), 0.01));
    EXPECT_TRUE(LineElement::areLinesCollinear(*edge, *line(20, 0, 30, 0), 0.005));
    EXPECT_FALSE(LineElement::areLinesCollinear(*edge, *line(20, 0, 30, 0.01f), 0.005));

    // Both are brought to the corner, on the side of the room.
    const auto [a, b] = LineElement::sharpFillet(*line(1, 0, 10, 0), *line(0, -3, 0, 8), {5, 5});
    // The first line is 1 short and gets extended; the second overshoots by 3 and keeps the part
    // on the side of {5, 5}.
    expectLine(*a, {0, 0}, {10, 0});
    expectLine(*b, {0, 0}, {0, 8});
}

TEST(LineElement, FindsTheWayAlongOthers)
{
    const auto from = line(-5, 0, 0, 0), to = line(3, 2, 9, 2);
    // The pieces are out of order and drawn in mixed directions, and the last is a dead end.
    const std::vector chain = {line(3, 2, 3, 0), line(3, 0, 1, 0), line(0, 0, 1, 0), line(3, 2, 3, 9)};
    const auto found = LineElement::findConnectingLinesBetween(*from, {0, 0}, *to, {3, 2}, chain);
    EXPECT_EQ(found, (std::vector{chain[2], chain[1], chain[0]}));
}
