/*
 * Checks an ellipse together with the chain of arcs that stands for its outline. A helper builds
 * the shape, makes its arcs and then finalizes it, an order the tests repeat after each change
 * they make. They compare the arcs with the exact ellipse after turning, moving, resizing and
 * restoring. The cutting test follows both resulting chains from start to end and measures their
 * length. The last test makes sure that a tap on the outline finds the ellipse rather than the
 * lines inside it.
 */
#include "model/elements/EllipseElement.h"
#include "core/ExpectPoint.h"
#include "model/elements/Lists.h"
#include "model/elements/Make.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

// The angle is in radians, so callers multiply degrees by kDegree. Width and height are full
// measures, not radii.
std::shared_ptr<EllipseElement> ellipse(float x, float y, float width, float height, float angle = 0)
{
    auto ellipse = std::make_shared<EllipseElement>(Point(x, y), angle, width, height);
    ellipse->createArcElements();
    ellipse->finalizeGeometry();
    return ellipse;
}

// The distance to the nearest arc. An empty list gives the largest double, so a missing outline
// fails the comparisons instead of passing as 0.
double awayFromOutline(const ElementList &arcs, Point point)
{
    double away = std::numeric_limits<double>::max();
    for (const ElementPtr &arc : arcs)
        away = std::min(away, arc->shortestDistanceToPoint(point));
    return away;
}

} // namespace

TEST(EllipseElement, OutlineIsAClosedChainOfArcs)
{
    // Width and height that differ by less than 0.1 make a circle of 4 arcs, others get 32. As
    // floats, 10.1 - 10 is slightly above 0.1 and 2.1 - 2 slightly below, hence the different
    // counts.
    const struct {
        float width, height, angle;
        size_t arcs;
    } cases[] = {{10, 10, 0, 4},     {10, 10.05f, 0, 4},
                 {10, 10.2f, 0, 32}, {2, 2.1f, 1, 4}, // a hair less than 0.1 in single precision
                 {10, 10.1f, 0, 32}, {60, 25, 0.7f, 32}};
    for (const auto &c : cases) {
        const auto hole = ellipse(-30, 20, c.width, c.height, c.angle);
        const ElementList &arcs = *hole->elements();
        EXPECT_EQ(arcs.size(), c.arcs) << c.width << " " << c.height;
        for (const ElementPtr &arc : arcs) {
            // A normalized distance of 1 means on the exact ellipse, so the middle of each arc may
            // stray by 3 percent of that.
            EXPECT_NEAR(hole->calculateNormalizedDistanceToOrigin(arc->mid()), 1, 0.03);
            // The successor is searched in the whole list, so this asks for a closed outline and
            // not for a certain order of the arcs.
            EXPECT_TRUE(std::any_of(
                arcs.begin(), arcs.end(),
                [&](const ElementPtr &next) { return next->start().closeTo(arc->end(), 0.02); }))
                << "after " << arc->toString().toStdString();
        }
        for (int i = 1; i < 5; ++i)
            EXPECT_NEAR(awayFromOutline(arcs, hole->snapPoints()[i]), 0, 0.06);
    }
    // A width of zero gives no arcs at all instead of flat ones.
    EXPECT_TRUE(ellipse(0, 0, 0, 10)->elements()->empty());
    EXPECT_FALSE(EllipseElement().isValid());
}

TEST(EllipseElement, OutlineFollowsEveryChange)
{
    const struct {
        const char *name;
        std::function<void(Element &)> change;
        // The start is (5 + 20 cos 30°, 20 + 20 sin 30°) = (22.3205, 30). Turning by 60 degrees
        // more about the center brings it to (5, 40). Growing by 10 adds 5 to the half width: (5 +
        // 25 cos 30°, 20 + 25 sin 30°) = (26.6506, 32.5).
        Point longEnd; // at first at (25, 20) turned by 30 degrees about (5, 20)
        float width = 40;
    } cases[] = {
        {"turned", [](Element &e) { e.rotate({5, 20}, 60 * kDegree); }, {5, 40}},
        {"turned about the page", [](Element &e) { e.rotate({0, 0}, -90 * kDegree); }, {30, -22.3205f}},
        {"mirrored", [](Element &e) { e.mirror(); }, {-22.3205f, 30}},
        {"flipped", [](Element &e) { e.flipVertical(); }, {22.3205f, -30}},
        {"moved", [](Element &e) { e.offset(1, 2); }, {23.3205f, 32}},
        {"grown", [](Element &e) { e.offsetAndResize(10); }, {26.6506f, 32.5f}, 50},
    };
    for (const auto &c : cases) {
        const auto hole = ellipse(5, 20, 40, 20, float(30 * kDegree));
        c.change(*hole);
        hole->finalizeGeometry();
        // The arcs and the ellipse's own center, size and angle are checked separately, because a
        // change could reach one and miss the other.
        EXPECT_NEAR(awayFromOutline(*hole->elements(), c.longEnd), 0, 0.05) << c.name;
        EXPECT_NEAR(hole->calculateNormalizedDistanceToOrigin(c.longEnd), 1, 1e-3) << c.name;
        // The height is 20 less than the width in each row: 40 by 20 at first, and 50 by 30 once
        // grown.
        EXPECT_NEAR(hole->top().distance(hole->bottom()), c.width - 20, 1e-3) << c.name;
        // The point is drawn a thousandth towards the page's origin, so that rounding at the very
        // edge of the box does not decide.
        EXPECT_TRUE(hole->boundingBox().containsPoint(c.longEnd.x * 0.999f, c.longEnd.y * 0.999f)) << c.name;
    }
}

TEST(EllipseElement, ArcsAreMadeWhenItIsRead)
{
    EllipseElement old; // stored with arcs, whose style counts
    old.restore(R"({"type":"Ellipse","origin":{"x":5,"y":5},"width":4,"height":4,"edgeStyle":1,"elements":[
        {"type":"Arc","edgeStyle":7,"radius":2,"origin":{"x":5,"y":5},"start":{"x":7,"y":5},"end":{"x":3,"y":5}}]})");
    // The single stored half circle is replaced by four new arcs. Its style 7 wins over the
    // ellipse's own 1 and goes to the new arcs too.
    ASSERT_EQ(old.elements()->size(), 4u);
    EXPECT_EQ(old.edgeStyle, 7);
    EXPECT_EQ(old.elements()->front()->edgeStyle, 7);

    const auto hole = ellipse(0, 0, 30, 10, 0.3f);
    const QByteArray backup = hole->backup();
    // This copies the pointers, so the later comparison asks for the very same arc objects. The
    // start point is copied by value, as the arc itself moves with the offset.
    const ElementList arcs = *hole->elements();
    const Point start = arcs[5]->start();
    hole->offset(100, 100);
    hole->restore(backup);
    EXPECT_EQ(*hole->elements(), arcs) << "undo holds them";
    EXPECT_TRUE(samePoint(arcs[5]->start(), start, 1e-3f));
    EXPECT_EQ(hole->backup(), backup);
}

TEST(EllipseElement, IsCutIntoTwoChains)
{
    // The circumference of the circle of diameter 40, about 125.7. The line at y = 17.3205 = 20
    // sin 60° crosses at 60 and 120 degrees, which leaves a sixth of it above; with joints at 45
    // and 135 degrees both crossings fall on one arc.
    const float around = float(40 * std::numbers::pi);
    const struct {
        const char *name;
        std::shared_ptr<LineElement> seam;
        float angle; // of the joints between the arcs
        float lengths[2];
    } cases[] = {
        {"inside the arcs", line(-50, 0, 50, 0), 45, {around / 2, around / 2}},
        {"at the joints", line(-50, 0, 50, 0), 0, {around / 2, around / 2}},
        {"one crossing at a joint", line(0, -50, 0, 50), 0.2f, {around / 2, around / 2}},
        {"one arc twice", line(-50, 17.3205f, 50, 17.3205f), 45, {around / 6, around * 5 / 6}},
        {"a quarter", line(20, 0, 0, 20), 45, {around / 4, around * 3 / 4}},
    };
    for (const auto &c : cases) {
        const auto hole = ellipse(0, 0, 40, 40, float(c.angle * kDegree));
        hole->setEdgeStyle(4);
        const auto sides = hole->bisect(*c.seam, styles);
        ASSERT_TRUE(sides) << c.name;
        float lengths[] = {lengthOf((*sides)[0].items), lengthOf((*sides)[1].items)};
        // Which side comes first is not part of the contract here, so the lengths are compared
        // shorter to longer.
        std::sort(std::begin(lengths), std::end(lengths));
        EXPECT_NEAR(lengths[0], c.lengths[0], 0.2) << c.name;
        EXPECT_NEAR(lengths[1], c.lengths[1], 0.2) << c.name;
        // Walks each side from its start to its end. Every arc must begin where the one before it
        // stopped, give or take 0.16, and must carry the style of the uncut hole.
        for (const BisectCollection &side : *sides) {
            Point at = side.start;
            for (const ElementPtr &arc : side.items) {
                EXPECT_TRUE(samePoint(arc->start(), at, 0.16f)) << c.name;
                EXPECT_EQ(arc->edgeStyle, 4);
                at = arc->end();
            }
            EXPECT_TRUE(samePoint(at, side.end, 0.16f)) << c.name;
        }
    }
    const auto slender
        = ellipse(70, 170, 8, 45); // the arcs at its tips are shorter than what counts as a gap
    const auto halves = slender->bisect(*line(106, -22, 33, 371), styles);
    ASSERT_TRUE(halves);
    // Nothing may get lost in the cut: both halves together are as long as the whole outline.
    EXPECT_NEAR(
        lengthOf((*halves)[0].items) + lengthOf((*halves)[1].items), lengthOf(*slender->elements()), 0.4);

    // The chord spans only 3 degrees, about 1.05 long at radius 20. Even so small a piece must
    // come back as a side with arcs of its own, wherever it lies relative to the joints.
    const auto round = ellipse(187, 70, 40, 40);
    for (int degrees = 0; degrees < 360; degrees += 5) {
        const LineElement chord(
            round->getPointAtAngle(degrees * kDegree), round->getPointAtAngle((degrees + 3) * kDegree));
        const auto sides = round->bisect(chord, styles);
        ASSERT_TRUE(sides) << "between two points of the outline at " << degrees;
        EXPECT_FALSE((*sides)[0].items.empty() || (*sides)[1].items.empty()) << degrees;
    }

    const auto hole = ellipse(0, 0, 40, 40);
    // A line at y = 21 passes outside the radius of 20, and the arc of radius 10 lies wholly
    // inside; neither gives two sides.
    EXPECT_FALSE(hole->bisect(*line(-50, 21, 50, 21), styles));
    EXPECT_FALSE(hole->bisect(*arc(0, 0, 10, 0, 90), styles));

    // The cut goes through the center, but the drill hole style changes the outcome: there are no
    // sides, and bisect marks the hole itself as deleted.
    const auto tapHole = ellipse(0, 0, 3.5f, 3.5f);
    tapHole->setEdgeStyle(styles.getDrillHoleStyle().styleId);
    EXPECT_FALSE(tapHole->bisect(*line(-50, 0, 50, 0), styles));
    EXPECT_TRUE(tapHole->isDeleted) << "nobody drills half a hole";
}

TEST(EllipseElement, IsTakenAtItsEdgeWhateverLiesInIt)
{
    const auto top = ellipse(0, 0, 120, 120);
    // The circle stands between the two lines in the list, so neither the first nor the last place
    // explains the result. The smallest sum of distances has to pick it.
    const ElementList page{line(-40, -30, -40, 30), top, line(40, -30, 40, 30)};
    HitRequest request;
    request.inputType = DesignCommandInputTypes::Element;
    for (int degrees = 0; degrees < 360; degrees += 15) {
        request.pagePoint = top->getPointAtAngle(degrees * kDegree);
        const auto hits = pointToElementInfo(page, nullptr, request);
        EXPECT_EQ(std::ranges::min_element(hits, {}, &HitResult::sumOfDistances)->element, top) << degrees;
    }
}
