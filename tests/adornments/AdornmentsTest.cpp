/*
 * Checks what calculateAdornments() finds on pages of lines: edges, lengths, corner angles,
 * crossings, open ends and the shapes of the tops. Two tables hold the larger sets of cases, and
 * each of their pages is redrawn with twenty seeds, since the result must not depend on how a page
 * was drawn. The small functions pull lengths, angles and points out of the result so that they
 * can be compared without regard to order.
 */
#include "adornments/Adornments.h"

#include "adornments/Adorned.h"

#include <gmock/gmock.h>

using namespace vardel;
using namespace testing;

static std::vector<float> dimensionsOf(const Adornments &adornments)
{
    std::vector<float> lengths;
    for (const DimensionMeasurement &dimension : adornments.dimensions)
        lengths.push_back(dimension.length);
    return lengths;
}

static std::vector<float> anglesOf(const Adornments &adornments)
{
    std::vector<float> angles;
    for (const LineAngle &angle : adornments.allLineAngles())
        angles.push_back(angle.angle);
    return angles;
}

static std::vector<Point> breaksOf(const Adornments &adornments)
{
    std::vector<Point> points;
    for (const ElementPoint &open : adornments.contiguousBreaks)
        points.push_back(open.point);
    return points;
}

// One page and what has to be found on it. The lists may stand in any order, but their sizes have
// to match. intersections is a sum over all entries of the result, in which a plain corner counts
// twice: the six corners of the L-shape make 12.
struct AdornedPage {
    const char *name;
    ElementList page;
    size_t edges;
    std::vector<float> dimensions, angles;
    size_t intersections;
    Points breaks;
};

static ElementList openLShape()
{
    ElementList lines = lShape();
    lines.pop_back();
    return lines;
}

static ElementList with(ElementList page, const ElementList &more)
{
    add(page, more);
    return page;
}

// The top side from 2 to 198 is replaced by three lines that meet at 100 and 100.4. The middle one
// is only 0.4 long, and the page still has to give the eight edges and four lengths of a plain
// rounded rectangle.
static ElementList roundedWithAShortLine()
{
    ElementList top = roundedRectangle(0, 0, 200, 100, 2);
    top[0] = line(2, 0, 100, 0);
    add(top, {line(100, 0, 100.4f, 0), line(100.4f, 0, 198, 0)});
    return styled(top, kEased);
}

static std::vector<float> right(size_t count)
{
    return std::vector<float>(count, 90);
}

// Arcs of radius 200 and 140 about one centre leave a bar 60 wide, and half circles of radius 30
// close its two ends, so the page has no straight edge.
static ElementList curvedBar()
{
    return styled(
        {arc(0, 0, 200, 0, 90), arc(0, 170, 30, 90, 270), arc(0, 0, 140, 0, 90), arc(170, 0, 30, 180, 360)},
        kEased);
}

// A seam adds two edges to the L-shape but one length, 65. A sink drawn twice doubles its eight
// edges, 6 + 8 + 8 = 22, yet its four lengths are listed once. The gap of 0.3 where measuring a
// wall began and ended leaves the side at 300 and both ends open, while tops 0.1 apart stay two.
TEST(Adornments, NeitherOrderNorDirectionNorTurnOfTheLinesMatters)
{
    // Lines that go straight on make one edge: three of 100 give 300. Almost straight ones are
    // measured from end to end, so 100 and 50 with a bend of 10 degrees give 149.4927. A short
    // side may belong to both neighbours: in the second page (35, 168) to (35.5, 87) gives 81.0015
    // and (35, 92) to (54, 0) gives 93.9415. Lengths reach to the corner that rounding cut off,
    // 200 for a line of 197.46, and arcs have none.
    const AdornedPage pages[] = {
        {"top side in three lines",
         closed({{0, 0}, {0, 60}, {100, 60}, {200, 60}, {300, 60}, {300, 0}}),
         4,
         {300, 300, 60, 60},
         right(4),
         8,
         {}},
        {"a short side that goes on almost straight from either neighbour",
         closed({{0, 0}, {0, 168}, {35, 168}, {35, 92}, {35.5f, 87}, {54, 0}}),
         5,
         {168, 93.9415f, 81.0015f, 54, 35},
         {90, 90, 90.354f, 78.331f},
         12,
         {}},
        {"a curve of short lines",
         chain({{0, 0}, {50, 0}, {89.78f, 4.18f}, {119.13f, 10.42f}, {138.15f, 16.6f}}),
         2,
         {119.585f, 89.699f},
         {},
         6,
         {{0, 0}, {138.15f, 16.6f}}},
        {"a bend of just 10 degrees",
         chain({{0, 0}, {100, 0}, {149.24039f, 8.68241f}}),
         1,
         {149.4927f},
         {},
         2,
         {{0, 0}, {149.24039f, 8.68241f}}},
        {"a corner of just 15 degrees with a line of just an inch",
         chain({{0, 0}, {100, 0}, {97.54655f, 0.65740f}}),
         2,
         {100, 2.54f},
         {15},
         2,
         {{0, 0}, {97.54655f, 0.65740f}}},
        {"rounded corners",
         roundedRectangle(0, 0, 200, 100, 1.27f),
         8,
         {200, 200, 100, 100},
         right(0),
         16,
         {}},
        {"rounded corners and a side in three lines, one of them short",
         roundedWithAShortLine(),
         8,
         {200, 200, 100, 100},
         right(0),
         16,
         {}},
        {"a rounded sink that sticks out of its top",
         with(rectangle(0, 0, 300, 65), roundedRectangle(80, -6, 160, 45, 2)),
         12,
         {300, 300, 80, 80, 65, 65, 51, 51},
         right(6),
         28,
         {}},
        {"a cabinet for reference, rounded where it begins at the corner of the top",
         with(rectangle(0, 0, 300, 65), styled({arc(300, 75, 10, 270, 360), line(310, 75, 310, 140)}, 0)),
         6,
         {300, 300, 65, 65, 65},
         right(4),
         11,
         {{310, 140}}},
        {"L-shape", lShape(), 6, {240, 200, 175, 135, 65, 65}, right(6), 12, {}},
        {"open L-shape", openLShape(), 5, {240, 175, 135, 65, 65}, right(4), 8, {{0, 0}, {200, 0}}},
        {"joint in the middle",
         styled({line(0, 0, 100, 0), line(50, 0, 50, 40)}, kEased),
         2,
         {100, 40},
         right(1),
         2,
         {{0, 0}, {100, 0}, {50, 40}}},
        {"a line on the one that leads to the end",
         with(chain({{0, 0}, {60, 0}, {250, 0}}), chain({{60, 0}, {200, 0}})),
         1,
         {250},
         {},
         0,
         {{0, 0}, {250, 0}}},
        {"lines that cross where a third one ends",
         with(
             chain({{100, 120}, {300, 120}}),
             with(chain({{0, 0}, {300, 180}}), chain({{200, 120}, {60, 60}}))),
         3,
         {200, 349.857f, 152.315f},
         {23.1986f},
         3,
         {{100, 120}, {300, 120}, {0, 0}, {300, 180}, {60, 60}}},
        {"joints far away from the origin",
         with(
             styled({line(2000, 3000, 2300, 3000), line(2089, 3000, 2089, 3040)}, kEased),
             styled({arc(2100, 2800, 50, 0, 180), line(2130, 2840, 2130, 2900)}, kEased)),
         4,
         {300, 40, 60},
         right(1),
         4,
         {{2000, 3000},
          {2300, 3000},
          {2089, 3040},
          {2130, 2900},
          {2150, 2800},
          {2150, 2800},
          {2050, 2800},
          {2050, 2800}}},
        {"seam that continues a side",
         with(lShape(), {seam({65, 65}, {65, 0})}),
         8,
         {240, 200, 175, 135, 65, 65, 65},
         right(7),
         15,
         {}},
        {"seam across a side in two lines",
         with(closed({{0, 0}, {0, 60}, {150, 60}, {300, 60}, {300, 0}}), {seam({200, 60}, {200, 0})}),
         6,
         {300, 300, 60, 60, 60},
         right(6),
         12,
         {}},
        {"a top that stands on the side of another",
         with(rectangle(0, 0, 300, 60), rectangle(120, 60, 180, 200)),
         8,
         {300, 300, 140, 140, 60, 60, 60, 60},
         right(8),
         18,
         {}},
        {"tops whose sides lie on one line",
         with(with(rectangle(61, 0, 121, 60), rectangle(81, 60, 141, 140)), rectangle(124, 0, 274, 60)),
         12,
         {213, 150, 80, 80, 60, 60, 60, 60, 60, 60},
         right(12),
         28,
         {}},
        {"a finished side beside a short step in the wall",
         with(
             chain({{300, 58}, {300, 0}, {0, 0}, {0, 60}, {100, 60}, {100, 58}}, kWall),
             chain({{100, 58}, {300, 58}})),
         6,
         {300, 200, 100, 60, 58, 2},
         right(4),
         12,
         {}},
        {"a wall within which measuring began and ended",
         chain({{150.3f, 60}, {220, 60}, {300, 60}, {300, 0}, {0, 0}, {0, 60}, {70, 60}, {150, 60}}),
         4,
         {300, 300, 60, 60},
         right(4),
         8,
         {{150.3f, 60}, {150, 60}}},
        {"tops a millimetre apart",
         with(rectangle(0, 0, 100, 60), rectangle(100.1f, 0, 200, 60)),
         8,
         {100, 100, 99.9f, 99.9f, 60, 60, 60, 60},
         right(8),
         16,
         {}},
        {"one line between two pieces",
         with(rectangle(0, 0, 100, 60), chain({{100, 0}, {180, 0}, {180, 60}, {100, 60}})),
         7,
         {180, 180, 60, 60, 60},
         right(6),
         14,
         {}},
        {"seam to a corner with a radius",
         with(
             with(
                 chain({{67.54f, 65}, {200, 65}, {200, 0}, {0, 0}, {0, 240}, {65, 240}, {65, 67.54f}}),
                 styled({arc(67.54f, 67.54f, 2.54f, 180, 270)}, kEased)),
             {seam({65, 65}, {0, 65})}),
         9,
         {240, 200, 175, 135, 65, 65, 65},
         right(6),
         16,
         {{65, 65}}},
        {"arcs only", curvedBar(), 4, {}, {}, 8, {}},
        {"a mitre between tops of two depths",
         with(closed({{0, 0}, {0, 210}, {50, 210}, {50, 65}, {310, 65}, {310, 0}}), {seam({0, 0}, {50, 65})}),
         8,
         {310, 260, 210, 145, 65, 50, 82.006f},
         {90, 90, 90, 90, 52.431f, 127.569f},
         14,
         {}},
        {"a rounded sink drawn twice",
         with(
             with(lShape(), roundedRectangle(90, 12, 150, 52, 2.54f)),
             roundedRectangle(90, 12, 150, 52, 2.54f)),
         22,
         {240, 200, 175, 135, 65, 65, 60, 60, 40, 40},
         right(6),
         44,
         {}},
        {"seam through a post hole",
         with(
             with(rectangle(0, 0, 200, 100), chain({{95, 50}, {95, 60}, {105, 60}, {105, 50}})),
             {seam({0, 50}, {200, 50})}),
         12,
         {200, 200, 200, 100, 100, 10, 10, 10},
         right(10),
         20,
         {}},
    };
    // The seeds count up from 0 instead of being random, so a failure can be repeated, and the
    // trace below names its page and seed.
    for (const AdornedPage &expected : pages)
        for (unsigned seed = 0; seed < 20; ++seed) {
            SCOPED_TRACE(expected.name + std::string(", drawn anew with ") + std::to_string(seed));
            const ElementList page = redrawn(expected.page, seed);
            Points breaks = expected.breaks;
            // The turn grows with the seed from 0 to 5.7. Lengths, angles and counts don't change
            // under it, so of the expected values only the open ends are turned along, about the
            // same origin.
            const double turn = seed * 0.3;
            for (const ElementPtr &element : page) {
                element->rotate({0, 0}, turn);
                element->finalizeGeometry();
            }
            for (Point &point : breaks)
                point = point.rotated({0, 0}, turn);
            const AdornmentsPtr found = adorn(page);
            // Without a result the whole test ends here, since the checks below look into it.
            ASSERT_TRUE(found);
            EXPECT_EQ(found->edges.size(), expected.edges);
            EXPECT_THAT(dimensionsOf(*found), UnorderedPointwise(FloatNear(0.001f), expected.dimensions));
            EXPECT_THAT(anglesOf(*found), UnorderedPointwise(FloatNear(0.01f), expected.angles));
            size_t intersections = 0;
            for (const ElementCrossings &crossings : found->intersections)
                intersections += crossings.points.size();
            EXPECT_EQ(intersections, expected.intersections);
            EXPECT_THAT(
                breaksOf(*found),
                UnorderedPointwise(
                    Truly([](const auto &pair) {
                        return std::get<0>(pair).closeTo(std::get<1>(pair), 0.001f);
                    }),
                    breaks));
            // The refDrawPoint of a straight edge must not lie inside the polygon that the edge
            // belongs to. Arcs are exempt.
            for (const auto &[polygon, edges] : found->polygons)
                for (const LineEdgePtr &edge : edges)
                    EXPECT_TRUE(edge->isEdgeAnArcElement() || !polygon->containsPoint(edge->refDrawPoint));
        }
}

// Two separate rectangles have four corners each, and a change to a side of the first leaves the
// four of the other. An element that isn't on the page gives back the same result.
TEST(Adornments, AChangedElementTakesItsShapesAnglesAway)
{
    ElementList page = rectangle(0, 0, 100, 60);
    add(page, rectangle(200, 0, 300, 60));
    const AdornmentsPtr found = adorn(page);
    ASSERT_EQ(found->allLineAngles().size(), 8u);
    EXPECT_EQ(withoutShapesOf(found, {page[0]})->allLineAngles().size(), 4u);
    EXPECT_EQ(withoutShapesOf(found, {line(0, 0, 1, 1)}), found);
}

// A stopped run gives null and an empty page gives a result without edges, so the two can be told
// apart. The stop is requested beforehand, which keeps timing out of the test.
TEST(Adornments, AStoppedRunHasNoResult)
{
    std::stop_source stop;
    stop.request_stop();
    EXPECT_FALSE(adorn(lShape(), stop.get_token()));
    EXPECT_TRUE(adorn({})->edges.empty());
}

// A centre line and the two strokes of its tip make one drop-in in the reference style. The ends
// at (0, -15), (-3, 10) and (3, 10) touch nothing and still must not count as open.
TEST(Adornments, TheArrowOfACentreLineHasNoOpenEnds)
{
    const auto arrow = std::make_shared<DropInElement>();
    *arrow->elements() = {line(0, -15, 0, 15), line(0, 15, -3, 10), line(0, 15, 3, 10)};
    arrow->setEdgeStyle(EdgeStyleSetEntity::builtIn().getReferenceEdgeStyle().styleId);
    arrow->addElementCompleted();
    EXPECT_THAT(breaksOf(*adorn({arrow})), IsEmpty());
}

// The circle of radius 1.75 lies wholly inside the top. It has to become one cutout of that top,
// not two and not a shape of its own.
TEST(Adornments, ATapHoleIsDrilledOnce)
{
    ElementList page = rectangle(0, 0, 100, 60);
    add(page, circle({50, 50}, 1.75f));
    const AdornmentsPtr found = adorn(page);
    ASSERT_EQ(found->shapes.size(), 1u);
    EXPECT_EQ(found->shapes.front()->finishedCutouts.size(), 1u);
}

// Reference lines may complete an outline that the other lines leave open. Where those close by
// themselves, nothing for reference may change the tops or their areas.
TEST(Adornments, LinesForReferenceStayOutOfTopsThatCloseWithoutThem)
{
    constexpr int kReferenceEdge = 0;
    const auto references = [](const Points &points) { return chain(points, kReferenceEdge); };
    const ElementList top = rectangle(0, 0, 200, 60);
    const ElementList openTop = chain({{0, 60}, {0, 0}, {200, 0}, {200, 60}}),
                      side = references({{0, 60}, {200, 60}});
    // The plain top has 200 × 60 = 12000, and a seam at 70 splits it into 4200 and 7800. The wall
    // that dips from 60 to 59 loses a strip 1 high and on average 195 wide, which leaves 11805.
    const struct {
        const char *name;
        ElementList page;
        // A sink inside a top takes nothing off the area, so 12000 stays. The cooktop reaches the
        // edge at 65 and does count: of the L-shape's 24375 the seam at 130 parts off 70 × 65 =
        // 4550, and 50 × 55 = 2750 less leaves 17075.
        std::vector<double> areas;
        // How many reference lines the outlines of all tops contain together. In the last case
        // three lines give five, as the seam at 130 cuts two of them: the left part needs its top
        // and bottom, the right part these and its end.
        int needed = 0;
    } cases[] = {
        {"a wall with a scribed line before it",
         with(
             closed({{0, 60}, {5, 59}, {195, 59}, {200, 60}, {200, 0}, {0, 0}}, kWall),
             references({{0, 60}, {80, 59}, {200, 60}})),
         {11805}},
        {"a line from corner to corner", with(top, references({{0, 0}, {200, 60}})), {12000}},
        {"a line over the corners",
         with(top, references({{-20, 60}, {0, 60}, {200, 60}, {230, 60}})),
         {12000}},
        {"a cabinet behind the top",
         with(top, references({{0, 60}, {0, 90}, {200, 90}, {200, 60}})),
         {12000}},
        {"a cabinet that sticks out below the top",
         with(top, rectangle(50, -5, 110, 55, kReferenceEdge)),
         {12000}},
        {"the room around the top", with(top, rectangle(-50, -50, 300, 200, kReferenceEdge)), {12000}},
        {"a cabinet with a shelf below a seam",
         with(
             with(with(top, rectangle(-10, 0, 0, 60)), {seam({70, 0}, {70, 60})}),
             with(rectangle(50, -5, 110, 55, kReferenceEdge), references({{50, -5}, {110, 55}}))),
         {7800, 4200, 600}},
        {"the cabinets below an L-shape with a seam beside a cooktop",
         with(
             with(with(lShape(), {seam({130, 0}, {130, 65})}), rectangle(80, 10, 130, 65)),
             closed({{2, -2}, {2, 238}, {67, 238}, {67, 63}, {202, 63}, {202, -2}}, kReferenceEdge)),
         {17075, 4550}},
        {"a line between two tops",
         with(with(top, rectangle(300, 0, 400, 60)), references({{200, 0}, {300, 60}})),
         {12000, 6000}},
        {"a wall that leads on",
         with(with(top, chain({{200, 60}, {300, 60}})), references({{0, 60}, {80, 59}, {200, 60}})),
         {12000}},
        {"a side that is nowhere else", with(openTop, side), {12000}, 1},
        {"a side of a top with a sink", with(with(openTop, side), rectangle(50, 10, 100, 50)), {12000}, 1},
        {"a side of a top with a splash piece",
         with(with(openTop, side), rectangle(0, -10, 200, 0)),
         {12000, 2000},
         1},
        {"the sides beyond a seam",
         with(
             with(chain({{0, 60}, {0, 0}}), references({{0, 0}, {200, 0}, {200, 60}, {0, 60}})),
             {seam({130, 0}, {130, 60})}),
         {7800, 4200},
         5},
    };
    const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();
    for (const auto &[name, page, areas, needed] : cases)
        for (unsigned seed = 0; seed < 20; ++seed) {
            SCOPED_TRACE(name + std::string(", drawn anew with ") + std::to_string(seed));
            const AdornmentsPtr found = adorn(redrawn(page, seed));
            std::vector<double> stone;
            int references = 0;
            for (const auto &shape : stoneOf(*found, styles)) {
                stone.push_back(materialArea(*shape));
                references
                    += int(std::ranges::count(shape->finishedOutline, kReferenceEdge, &Element::edgeStyle));
            }
            // Both lists have to be of one size, so a top too many or too few fails just like a
            // wrong area.
            EXPECT_THAT(stone, UnorderedPointwise(DoubleNear(0.1), areas));
            EXPECT_EQ(references, needed);
        }
}
