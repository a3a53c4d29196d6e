/*
 * Covers arcs in depth: how they run, move, change at their ends and are cut by seams. Angles are
 * given in degrees, and expected lengths are degrees times kPerDegree, the length of one degree on
 * a radius of 10. An arc runs from its start to its end with growing angle, so operations that
 * turn its direction round must also exchange the ends. Most of the tests change an arc, call
 * finalizeGeometry to bring its derived values up to date, and then measure it.
 */
#include "core/ExpectPoint.h"
#include "model/elements/Make.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();
constexpr float kDiagonal = 7.0710678f; // of a radius of 10
constexpr double kPerDegree = 10 * kDegree; // along a radius of 10

} // namespace

TEST(ArcElement, RunsWithGrowingAngle)
{
    const auto quarter = arc(0, 0, 10, 0, 90);
    EXPECT_TRUE(samePoint(quarter->mid(), {kDiagonal, kDiagonal}));
    EXPECT_NEAR(quarter->linearLength(), 90 * kPerDegree, 1e-4);
    // length is the straight distance between the ends, 14.14 here, while linearLength follows the
    // curve, 15.71.
    EXPECT_NEAR(quarter->length(), 2 * kDiagonal, 1e-4);
    EXPECT_FALSE(quarter->isLargeArc());
    // From 90 to 0 with growing angle is 270 degrees.
    EXPECT_TRUE(arc(0, 0, 10, 90, 0)->isLargeArc());

    const auto overZero = arc(0, 0, 10, 350, 10);
    EXPECT_NEAR(overZero->linearLength(), 20 * kPerDegree, 1e-3);
    EXPECT_TRUE(overZero->containsPoint({10.0009f, 0}));
    EXPECT_FALSE(overZero->containsPoint({10.002f, 0}));
    EXPECT_FALSE(overZero->containsPoint({-10, 0}));

    ArcElement drawn; // through three points, the middle on the other side
    drawn.setStart({0, 10});
    drawn.setEnd({10, 0});
    drawn.finalizeInitialArcGeometry({0, 0}, 10, {kDiagonal, kDiagonal});
    EXPECT_TRUE(samePoint(drawn.start(), {10, 0}));
    EXPECT_TRUE(drawn.isEquivalentTo(*quarter));
    // True is the answer for a point beyond the arc as seen from its centre, and false for one
    // near the centre.
    EXPECT_TRUE(drawn.isPointOnConcaveSide({14, 14}));
    EXPECT_FALSE(drawn.isPointOnConcaveSide({1, 1}));

    drawn.setEnd(drawn.start());
    // Equal ends do not make a full circle: the arc becomes invalid and its radius drops to 0.
    drawn.finalizeGeometry();
    EXPECT_FALSE(drawn.isValid());
    EXPECT_EQ(drawn.radius(), 0);

    ArcElement shorter; // by so little that only one of the two has a length
    shorter.setOrigin({0, 0});
    shorter.setStart({10, 0.00005f});
    // This arc is about 0.00009 long and the splinter 0.00015, while their ends differ by at most
    // 0.00005. Comparing ends alone would call them equal.
    shorter.setEnd({10, 0.00014f});
    ArcElement splinter(shorter);
    splinter.setStart({10, 0}), splinter.setEnd({10, 0.00015f});
    splinter.setRadius(10);
    splinter.finalizeGeometry();
    EXPECT_FALSE(splinter.isEquivalentTo(shorter));
}

TEST(ArcElement, CoversTheSamePlacesWhenMoved)
{
    // The length is checked along with the middle, because an arc whose ends were not exchanged
    // after mirroring could cover 270 degrees instead of 90. Moving outwards shifts the middle
    // from 10 to 20 along the diagonal, whereas growing keeps the centre and turns the radius into
    // 12.
    const struct {
        const char *name;
        std::function<void(Element &)> move;
        Point mid;
        double radius;
    } cases[] = {
        {"mirrored", [](Element &e) { e.mirror(); }, {-kDiagonal, kDiagonal}, 10},
        {"flipped", [](Element &e) { e.flipVertical(); }, {kDiagonal, -kDiagonal}, 10},
        {"turned", [](Element &e) { e.rotate({0, 0}, 45 * kDegree); }, {0, 10}, 10},
        {"moved", [](Element &e) { e.offset(1, 2); }, {kDiagonal + 1, kDiagonal + 2}, 10},
        {"moved outwards", [](Element &e) { e.offset({20, 20}, 10); }, {2 * kDiagonal, 2 * kDiagonal}, 10},
        {"grown", [](Element &e) { e.offsetAndResize(2); }, {1.2f * kDiagonal, 1.2f * kDiagonal}, 12},
    };
    for (const auto &c : cases) {
        const auto quarter = arc(0, 0, 10, 0, 90);
        c.move(*quarter);
        quarter->finalizeGeometry();
        EXPECT_TRUE(samePoint(quarter->mid(), c.mid, 1e-3f)) << c.name;
        EXPECT_NEAR(quarter->linearLength(), c.radius * 90 * kDegree, 1e-3) << c.name;
    }
}

TEST(ArcElement, ChangesAtItsEnds)
{
    const auto quarter = arc(0, 0, 10, 0, 90);
    // Distances are measured along the curve. A positive one lengthens: the start goes back from 0
    // to 340 degrees. A negative one shortens: the end goes from 90 to 60.
    quarter->extendAtStartByDistance(float(20 * kPerDegree));
    quarter->extendAtEndByDistance(float(-30 * kPerDegree));
    EXPECT_NEAR(quarter->angleStart(), 340 * kDegree, 1e-5);
    EXPECT_NEAR(quarter->angleEnd(), 60 * kDegree, 1e-5);
    // The point lies at 70 degrees, off the curve, and the end at 60 is the nearer one. It is set
    // 20 degrees before the point, at 50.
    quarter->adjustNearestEndToOffsetFromPoint(Point(20, 0).rotated(70 * kDegree), float(20 * kPerDegree));
    quarter->finalizeGeometry();
    EXPECT_NEAR(quarter->angleEnd(), 50 * kDegree, 1e-5);
    // Now the start at 340 is nearer to the point at 0 degrees and moves there, which leaves 50
    // degrees.
    quarter->adjustNearestEndToPoint({10, 0});
    quarter->finalizeGeometry();
    EXPECT_NEAR(quarter->linearLength(), 50 * kPerDegree, 1e-3);

    // True keeps the answer on the arc, which now covers 0 to 50 degrees; false allows the whole
    // circle.
    EXPECT_TRUE(samePoint(quarter->getClosestPoint({20, 0}, true), {10, 0}));
    EXPECT_TRUE(samePoint(quarter->getClosestPoint({0, -20}, false), {0, -10}));
    EXPECT_TRUE(samePoint(quarter->getClosestPoint({1, -20}, true), {10, 0})) << "the nearer end";
}

TEST(ArcElement, IsCutIntoPartsThatJoin)
{
    const auto half = arc(0, 0, 10, 0, 180);
    half->edgeStyle = 4;
    const auto sides = half->bisect(*line(-20, 5, 20, 5), styles);
    ASSERT_TRUE(sides);
    const auto &[feet, head] = *sides;
    ASSERT_EQ(feet.items.size(), 2u);
    ASSERT_EQ(head.items.size(), 1u);
    EXPECT_NEAR(feet.items[0]->linearLength(), 30 * kPerDegree, 1e-3);
    EXPECT_NEAR(feet.items[1]->linearLength(), 30 * kPerDegree, 1e-3);
    EXPECT_NEAR(head.items[0]->linearLength(), 120 * kPerDegree, 1e-3);
    EXPECT_EQ(head.items[0]->edgeStyle, 4);
    // A side has one start and one end even if it consists of separate pieces: here they are the
    // outer ends of the two feet.
    EXPECT_TRUE(samePoint(feet.start, {10, 0}));
    EXPECT_TRUE(samePoint(feet.end, {-10, 0}));

    // This seam reaches from the centre upwards and crosses once, at 90 degrees. The arc is still
    // whole, since bisect does not change it.
    const auto once = half->bisect(*line(0, 0, 0, 20), styles);
    ASSERT_TRUE(once);
    EXPECT_NEAR((*once)[0].items.at(0)->linearLength(), 90 * kPerDegree, 1e-3);
    EXPECT_NEAR((*once)[1].items.at(0)->linearLength(), 90 * kPerDegree, 1e-3);
    const auto nearEnd = half->bisect(*line(0, 0.1f, 20, 0.1f), styles);
    ASSERT_TRUE(nearEnd);
    // The crossing lies 0.1 above the start. The tiny piece is dropped, but the cut still counts
    // and its side is left empty.
    EXPECT_TRUE((*nearEnd)[0].items.empty()) << "a splinter";
    EXPECT_FALSE(half->bisect(*line(10, -1, 10, 1), styles)) << "a seam through an end";

    // The crossing that lies beside the start is the last one on the way round.
    const auto parts = arc(0, 0, 10, 100, 95)->bisect(*line(0, -20, 0, 20), styles);
    // The arc runs 355 degrees, from 100 round to 95, and the seam crosses at 90 and 270. The
    // parts in order are 100 to 270 (170), 270 to 90 (180) and 90 to 95 (5); the first and last
    // lie on the same side. Ordering crossings by plain angle would mix these up.
    ASSERT_TRUE(parts);
    EXPECT_NEAR((*parts)[0].items.at(0)->linearLength(), 170 * kPerDegree, 1e-3);
    EXPECT_NEAR((*parts)[1].items.at(0)->linearLength(), 180 * kPerDegree, 1e-3);
    EXPECT_NEAR((*parts)[0].items.at(1)->linearLength(), 5 * kPerDegree, 1e-3);

    const ElementPtr rest = half->splitByPoint({kDiagonal, kDiagonal}, styles);
    ASSERT_TRUE(rest);
    // Unlike bisect, splitByPoint shortens the arc itself and returns what is left over.
    EXPECT_NEAR(half->linearLength(), 45 * kPerDegree, 1e-3);
    EXPECT_NEAR(rest->linearLength(), 135 * kPerDegree, 1e-3);
}
