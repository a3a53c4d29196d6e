/*
 * Checks how outlines of lines and arcs become edges, ordered ellipses and polygons. Outline
 * elements are grouped into edges that begin at corners, while arcs are put in order and turned
 * into polygons whose areas are compared with known values. An outline runs through an arc from
 * its end to its start, which explains the order of points in many cases here. Failures arrive as
 * ShapeBuilderException and are compared by their text.
 */
#include "core/ExpectPoint.h"
#include "model/elements/Make.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/OutlineEdges.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "model/outline/ShapeBuilderException.h"

#include <gmock/gmock.h>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

// A closed chain has as many lines as points, the last one leading back to the first point; an
// open one has one fewer. The bound is written as an addition so that an empty list does not wrap
// around below zero.
ElementList chain(const Points &points, bool isClosed = true)
{
    ElementList lines;
    for (size_t i = 0; i + (isClosed ? 0 : 1) < points.size(); ++i)
        lines.push_back(std::make_shared<LineElement>(points[i], points[(i + 1) % points.size()]));
    return lines;
}

std::vector<float> lengthsOf(const std::vector<ShapeEdge> &edges)
{
    std::vector<float> lengths;
    for (const ShapeEdge &edge : edges)
        lengths.push_back(edge.length);
    return lengths;
}

// Returns an empty text when nothing is thrown. Exceptions of other types pass through and fail
// the test.
std::string errorOf(const std::function<void()> &action)
{
    try {
        action();
    } catch (const ShapeBuilderException &error) {
        return error.what();
    }
    return {};
}

} // namespace

TEST(OutlineEdges, BeginAtRealCorners)
{
    Points ring;
    // Thirty points in steps of 12 degrees, running clockwise because of the minus sign. No turn
    // reaches 15 degrees, so the ring has no corner and makes a single edge.
    for (int i = 0; i < 30; ++i)
        ring.push_back({100 * float(std::cos(-12 * i * kDegree)), 100 * float(std::sin(-12 * i * kDegree))});
    // The length of an edge is the straight distance between its ends, not the way along it: the
    // half round is 157 long along the arc, yet the longest edge is 100. In the second case the
    // lines of 90 and 110 go straight on and form one edge of 200.
    const struct {
        const char *name;
        ElementList outline;
        size_t edges;
        float longest;
    } cases[]
        = {{"rectangle", chain({{0, 0}, {0, 50}, {200, 50}, {200, 0}}), 4, 200},
           {"top in two lines", chain({{0, 0}, {0, 50}, {90, 50}, {200, 50}, {200, 0}}), 4, 200},
           {"every turn below 15 degrees", chain(ring), 1, 2 * 100 * float(std::sin(12 * kDegree))},
           {"half round",
            {arc(0, 0, 50, 0, 180), std::make_shared<LineElement>(Point{50, 0}, Point{-50, 0})},
            2,
            100}};
    for (const auto &[name, outline, edges, longest] : cases) {
        const auto built = buildEdgesFromOutlineElements(outline, styles);
        EXPECT_EQ(built.size(), edges) << name;
        ASSERT_TRUE(findLongestEdge(built)) << name;
        EXPECT_NEAR(findLongestEdge(built)->length, longest, 1e-3) << name;
    }
    // Two points in an open chain make one line, which is too few for a shape.
    EXPECT_EQ(
        errorOf([] { buildEdgesFromOutlineElements(chain({{0, 0}, {1, 0}}, false), styles); }),
        "ShapeBuilder_InternalError_TooFewElementsForShape");
}

TEST(OutlineEdges, ShortSplashLineBetweenTwoSidesIsNoCorner)
{
    const Points points{{0, 0}, {0, 60}, {100, 60}, {100, 58}, {50, 58}, {50, 0}};
    ElementList outline = chain(points);
    EXPECT_EQ(buildEdgesFromOutlineElements(outline, styles).size(), 6u);
    // Element 2 is the line of length 2 from (100, 60) to (100, 58). As a splash it joins the
    // sides before and after it, so six edges become four. The joined edge runs from (0, 60) to
    // (50, 58), and the root of 50² + 2² is 50.04.
    outline[2]->edgeStyle = styles.getSplashStyle().styleId;
    const auto edges = buildEdgesFromOutlineElements(outline, styles);
    EXPECT_THAT(lengthsOf(edges), testing::Contains(testing::FloatNear(50.04f, 0.01f)));
    EXPECT_EQ(edges.size(), 4u);
}

TEST(ShapeEdge, FollowsItsElements)
{
    const auto line = std::make_shared<LineElement>(Point{0, 100}, Point{0, 10});
    const auto corner = arc(10, 10, 10, 180, 200); // goes on where the line ends, against the outline
    ShapeEdge edge({line, corner});
    EXPECT_TRUE(samePoint(edge.start(), {0, 100}));
    EXPECT_TRUE(samePoint(edge.end(), corner->end()));
    // Offsetting moves the edge's elements along with it. The line then lies at x = 5 from y = 105
    // to 15, which is why the points (5, 50) and (5, 60) below are found on it.
    edge.offset(5, 5);
    EXPECT_TRUE(samePoint(edge.start(), {5, 105}));
    EXPECT_FALSE(edge.clone().uuid == edge.uuid);
    EXPECT_EQ(edge.returnElementWithTwoIntersections({5, 50}, {5, 60}), line);
}

TEST(OutlinePolygon, HasTheAreaWhicheverWayArcsRun)
{
    // The factor is below pi because the straight sides of the polygon lie inside the circle:
    // 11298.1 instead of 11309.7. The difference is far above the tolerance of 0.05, so a change
    // in how finely arcs are divided shows up here.
    constexpr double kTable = 3.138364 * 60 * 60;
    const ElementList quarters{
        arc(0, 0, 60, 0, 90), arc(0, 0, 60, 90, 180), arc(0, 0, 60, 180, 270), arc(0, 0, 60, 270, 360)};
    // A quarter ring between the radii 140 and 200, closed by two half circles of radius 30. With
    // true arcs its area would be 18849.6.
    const ElementList curvedBar{
        arc(0, 0, 200, 0, 90), arc(0, 170, 30, 90, 270), arc(0, 0, 140, 0, 90), arc(170, 0, 30, 180, 360)};
    const struct {
        ElementList outline;
        double area;
    } cases[]
        = {{quarters, kTable},
           {{quarters[0], quarters[2], quarters[1], quarters[3]}, kTable},
           {{arc(0, 0, 60, 10, 190), arc(0, 0, 60, 190, 10)}, kTable},
           {curvedBar, 18843.46},
           {{curvedBar[2], curvedBar[0], curvedBar[3], curvedBar[1]}, 18843.46}};
    for (const auto &[outline, area] : cases) {
        ElementList ordered = buildEllipseAndOrderArcElementsCCW(outline);
        EXPECT_NEAR(createPolygonFromClockwiseOutline(ordered)->area(), area, 0.05);
        // Two arcs follow each other the same way in either order, so a direction can be expected
        // only from three on.
        if (ordered.size() > 2) {
            EXPECT_FALSE(isClockwiseAligned(*createPolygonFromClockwiseOutline(ordered)));
        }
        // The area has to stay the same, and positive, when the outline is passed in the opposite
        // order.
        std::reverse(ordered.begin(), ordered.end());
        EXPECT_NEAR(createPolygonFromClockwiseOutline(ordered)->area(), area, 0.05);
        EXPECT_NEAR(createPolygonFromPerimeterVertices(ordered)->area(), area, 0.05);
    }
    // The arc from 90 to 180 degrees is missing, so the circle cannot be closed. Below, the circle
    // is complete and a fifth arc lies apart from it, which gives a different error.
    EXPECT_EQ(
        errorOf([&] { buildEllipseAndOrderArcElementsCCW({quarters[0], quarters[2], quarters[3]}); }),
        "ShapeBuilder_FailedToBuildEllipse");
    EXPECT_EQ(
        errorOf([&] {
            ElementList five = quarters;
            five.push_back(arc(300, 0, 10, 0, 90));
            buildEllipseAndOrderArcElementsCCW(five);
        }),
        "ShapeBuilder_EllipseWithExtraElements");
}

TEST(OutlinePolygon, KeepsTheBulgeOfAFlatArcWhicheverWayItLooks)
{
    // With a radius of 1000 and a span of 4 degrees the arc is nearly flat. Drawn as a single
    // chord it would fall on the back line and leave an area of 0. The exact area is about 28.35,
    // and a few straight pieces give 26.27. At angle 0 the arc also crosses the zero direction.
    for (const float angle : {0.f, 1.f, 90.f, 180.f}) {
        const ElementPtr front = arc(0, 0, 1000, angle - 2, angle + 2);
        const auto back = std::make_shared<LineElement>(front->end(), front->start());
        EXPECT_NEAR(createPolygonFromClockwiseOutline({front, back})->area(), 26.27, 0.05) << angle;
    }
    ArcElement nonsense = *arc(0, 0, 50, 0, 350);
    // A huge radius must not lead to a matching number of points, or memory and time would run
    // away.
    nonsense.setRadius(1e12f);
    EXPECT_LT(calculatePolygonPointsForAnArcByNumberOfPoints(nonsense).size(), 10000u);
}

TEST(OutlineElements, JoinEndToStart)
{
    LineElement line({0, 0}, {10, 0});
    const ElementPtr bulge = arc(15, 0, 5, 0, 180); // an outline enters it at its end
    // The arc ends at (10, 0). A gap of 0.01 is within the tolerance of 0.03, so the line's end is
    // moved onto it; the gap of 0.05 further down is not.
    line.setEnd({9.99f, 0});
    EXPECT_TRUE(setCurrentEndToNextStartIfWithinPointEqualityDistance(line, *bulge, 0.03f));
    EXPECT_TRUE(samePoint(line.end(), bulge->end()));
    line.setEnd({9.95f, 0});
    EXPECT_FALSE(setCurrentEndToNextStartIfWithinPointEqualityDistance(line, *bulge, 0.03f));
    // A rise of 1 over 10 is a turn of about 5.7 degrees and starts another edge; 0.7 over 10 is
    // about 4 degrees and does not.
    EXPECT_TRUE(areLinesNotOnSameEdge(line, LineElement({10, 0}, {20, 1})));
    EXPECT_FALSE(areLinesNotOnSameEdge(line, LineElement({10, 0}, {20, 0.7f})));
}
