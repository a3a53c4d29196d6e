/*
 * Builds stone pieces from drawn outlines and compares them with areas, edge lengths and repairs
 * that are written down here. The helpers at the top put pages together from lines, arcs, drop-ins
 * and seams. knownPages() makes a table of them for one parameterized test, and the tests after it
 * cover what needs checks of its own: touching pieces, seams and pages that must be refused. The
 * usual path leads from an element list through redrawn(), which gives another drawing of the page
 * for each seed, to build(), whose shapes, fixes and errors are then compared regardless of their
 * order.
 */
#include "core/Geometry.h"
#include "model/elements/Fillet.h"
#include "shapes/Page.h"
#include "shapes/Tolerances.h"

#include <QRegularExpression>
#include <gmock/gmock.h>
#include <map>
#include <set>

// Pages whose pieces were worked out by hand. Each is also built in other orders and directions of drawing.

using namespace vardel;

namespace {

using Lengths = std::vector<double>;

// What is expected of one piece. The finished area is that within its outline, the unfinished one
// is what gets sawn: a top of 300 x 60 has 18000, and with 0.4572 more on each side 300.9144 x
// 60.9144 = 18330.02. Cutouts are not subtracted from either but listed on their own. An opening
// that reaches an edge becomes part of the outline instead, so a sink of 60 x 40 at the front edge
// leaves 18000 - 2400 = 15600.
struct Piece {
    double finished = 0, unfinished = 0; // square centimetres
    // A side grows by 0.4572 at an outer corner and loses as much at an inner one. The side of the
    // L-shape between (65, 240) and (65, 65) therefore stays 175 long, while the left side grows
    // from 240 to 240.9144.
    Lengths unfinishedEdges = {}; // along them, from the leftmost corner on; not compared when empty
    bool isBacksplash = false;
    // Cutouts shrink where outlines grow: a sink of 60 x 40 with sharp corners is sawn as 59.0856
    // x 39.0856 = 2309.40. A slot of 0.8 has no room for that and keeps its size. A hole that is
    // converted for drilling has no unfinished cutout.
    Lengths finishedCutouts = {}, unfinishedCutouts = {}; // square centimetres
};

// One row of the table. The pieces must go from the largest finished area to the smallest, since
// the test sorts what it finds that way. Pieces of equal area need equal values, as nothing
// settles which of them comes first.
struct KnownPage {
    const char *name;
    ElementList page;
    std::vector<Piece> pieces;
    // A repair is listed as often as it is made, in any order. A row without this entry demands
    // that nothing is repaired, so needless repairs fail as well.
    std::vector<AutoFixReason> fixes = {};
};

// GoogleTest finds this overload by the type of its argument and uses it to show the parameter in
// its messages. It has to stay in the same namespace as KnownPage.
void PrintTo(const KnownPage &page, std::ostream *out)
{
    *out << page.name;
}

// Measures an outline edge by edge rather than element by element. An edge can consist of several
// elements, whose lengths are added up.
Lengths lengthsOf(const ElementList &outline)
{
    Lengths lengths;
    auto edges = buildEdgesFromOutlineElements(outline, EdgeStyleSetEntity::builtIn());
    for (const ShapeEdge &edge : edges) {
        lengths.push_back(0);
        for (const ElementPtr &element : edge.elements)
            lengths.back() += element->linearLength();
    }
    // Where the last edge ends with the first element of the outline, it belongs at the start. The
    // rotation then turns {a, b, c, d} into {d, a, b, c}. Otherwise the middle given to it is
    // end() and nothing moves. The test for empty has to come first, as back() needs an edge.
    const bool isLast = !edges.empty() && edges.back().elements.back() == outline.front();
    std::rotate(lengths.begin(), lengths.end() - isLast, lengths.end());
    return lengths;
}

// Keeps the order of the cutouts, because the caller compares the areas one by one.
Lengths areasOf(const ElementList &cutouts)
{
    Lengths areas;
    for (const ElementPtr &cutout : cutouts)
        areas.push_back(cutoutArea(*cutout));
    return areas;
}

// Wraps the parts in one element, so the builder gets a sink as a unit and not as lines on the
// page. The parts are put in before the drop-in is finalized.
ElementPtr dropIn(const ElementList &parts)
{
    auto dropIn = std::make_shared<DropInElement>();
    *dropIn->elements() = parts;
    dropIn->finalizeDropInCreation();
    return dropIn;
}

// 60 x 40, in the lower leg of the L-shape, which is 65 deep. The roundings take (4 - pi) * radius
// * radius off the 2400: with 2.54 that is about 5.5, which leads to the 2394.44 in the table.
ElementPtr sink(float radius, int edgeStyle = kEased)
{
    return dropIn(roundedRectangle(90, 12, 150, 52, radius, edgeStyle));
}

// The default centre lies in the upright leg of the L-shape, which is 65 wide. Width and height
// are full extents, not radii: 40 x 40 covers about pi * 20 * 20 = 1257, and the table has
// 1255.35.
ElementPtr ellipse(float width, float height, Point center = {32, 100})
{
    auto ellipse = std::make_shared<EllipseElement>(center, 0, width, height);
    ellipse->edgeStyle = kEased;
    ellipse->createArcElements();
    return ellipse;
}

// In the L-shape
KnownPage withCutout(
    const char *name, const ElementList &cutout, Lengths finished, Lengths unfinished,
    std::vector<AutoFixReason> fixes = {})
{
    // The outline is expected to remain that of the plain L-shape whatever is cut out of it: 200 x
    // 65 and 65 x 175 make 24375. These rows therefore differ in their cutouts and repairs alone.
    ElementList page = lShape();
    add(page, cutout);
    return {
        name,
        page,
        {{24375, 24778.17, {}, false, std::move(finished), std::move(unfinished)}},
        std::move(fixes)};
}

// A polygon of 120 corners, one every 3 degrees. The last lies at 357 degrees, and closed() leads
// back to the first. With radius 20 it covers 60 * 20 * 20 * sin(3 degrees) = 1256.06. The row
// that lays it half over the front edge loses half of that: 18000 - 628.03 = 17371.97.
ElementList bowl(Point center, float radius)
{
    Points corners;
    for (int i = 0; i < 120; ++i)
        corners.push_back(geometry::polarCoordinate(center, radius, float(i * 3 * kDegree)));
    return closed(corners);
}

// Each range becomes a line of its own, also where ranges repeat, overlap or leave a gap between
// them. Nothing is merged here, as that is the builder's task in these rows.
ElementList pieces(const std::vector<std::pair<float, float>> &ranges) // from x to x at a height of 60
{
    ElementList lines;
    for (const auto &[from, to] : ranges)
        lines.push_back(line(from, 60, to, 60));
    return styled(lines, kEased);
}

// One seam with a bend at each inner point, so n points give n - 1 lines within a single element.
// The geometry is finalized last, once the lines are in.
ElementPtr seam(const Points &points)
{
    auto seam = std::make_shared<SeamLineElement>(kSeamEdge);
    *seam->elements() = chain(points, kSeamEdge);
    seam->finalizeGeometry();
    return seam;
}

// Each list of points becomes a separate seam. A seam with steps is therefore one list, and a seam
// drawn in two parts is two lists. The page is taken by value, so the caller's list does not get
// longer.
ElementList cut(ElementList page, const std::vector<Points> &seams)
{
    for (const Points &points : seams)
        page.push_back(seam(points));
    return page;
}

// Adds to its own copy of the list, which lets many rows start from the same base page.
ElementList joined(ElementList page, const ElementList &more)
{
    add(page, more);
    return page;
}

// A rectangle of 300 x 60 cut at 100
KnownPage withSeam(const char *name, float from, float to, std::vector<AutoFixReason> fixes = {})
{
    // Whether the seam stops short or runs over, the pieces must be those of a seam from 0 to 60:
    // 200 x 60 and 100 x 60. The unfinished areas show that stone is left along the seam too, as
    // 200.9144 x 60.9144 = 12238.58.
    ElementList page = rectangle(0, 0, 300, 60);
    page.push_back(seam({{100, from}, {100, to}}));
    return {name, page, {{12000, 12238.58}, {6000, 6147.14}}, std::move(fixes)};
}

// A rectangle of 300 x 60 with this as its upper side
KnownPage withTopSide(const char *name, const ElementList &top, std::vector<AutoFixReason> fixes)
{
    // Draws the left, the lower and the right side, and leaves the upper one to the caller.
    // However that side is broken up or doubled, the plain rectangle has to come out, with all
    // four edges in one length each.
    ElementList page = chain({{0, 60}, {0, 0}, {300, 0}, {300, 60}});
    add(page, top);
    return {name, page, {{18000, 18330.02, {60.9144, 300.9144, 60.9144, 300.9144}}}, std::move(fixes)};
}

// The table for the parameterized test. A new row needs a name that stays unique when everything
// but its letters is replaced, because the name of the test is made from it. On a page with a seam
// all pieces must belong to one seamed group, as the test asks that of each. Pages where that does
// not hold have tests of their own further down.
std::vector<KnownPage> knownPages()
{
    using enum AutoFixReason;
    // Chiseled sides get more allowance than eased ones, 1.27 instead of 0.4572. With two short
    // sides of the 60 x 40 sink chiseled and the rest sawn as drawn, the opening becomes (60 - 2 *
    // 1.27) * 40 = 2298.4.
    constexpr int kChiseledEdge = 10;
    constexpr int kMiteredEdge = 11, kDrilledEdge = 16, kNoOffset = 17; // sawn as drawn
    // The sink as loose lines, with a drain of radius 4.5 in its middle. What lies within a cutout
    // falls out with it, so the row expects the same single cutout as for the drop-in.
    ElementList loose = roundedRectangle(90, 12, 150, 52, 2.54f);
    add(loose, circle({120, 32}, 4.5f));
    // Base pages for many rows. Their areas are 10000, 18000 and 20000, from which most expected
    // numbers can be followed by adding or subtracting rectangles.
    const ElementList square = rectangle(0, 0, 100, 100), top = rectangle(0, 0, 300, 60),
                      island = rectangle(0, 0, 200, 100);
    // One short side in the splash style is enough to make this a backsplash, which is sawn as
    // drawn, 3000. The same rectangle without these styles is an ordinary piece and is sawn as
    // 300.9144 x 10.9144 = 3284.30.
    ElementList strip = rectangle(0, 0, 300, 10, kWall);
    strip[0]->edgeStyle = kSplashEdge;
    // Stands at the back of the 300 long top from 20 to 200, so it doubles just a part of the
    // top's upper side.
    ElementList splashPiece = rectangle(20, 60, 200, 70, kWall);
    splashPiece[1]->edgeStyle = kSplashEdge;
    // Open at the right, where the half circle closes it. The round end is sawn with radius
    // 30.4572, hence pi * 30.4572 = 95.6841. The long sides grow at their left end alone, to
    // 200.4572.
    ElementList barEnd = chain({{200, 0}, {0, 0}, {0, 60}, {200, 60}});
    add(barEnd, styled({arc(200, 30, 30, -90, 90)}, kEased));
    // An inner corner with radius 5 around (70, 70). The allowance reaches into the corner and
    // makes the sawn radius smaller: 4.5428 * pi / 2 = 7.1358.
    ElementList softCorner = chain({{65, 70}, {65, 240}, {0, 240}, {0, 0}, {200, 0}, {200, 65}, {70, 65}});
    add(softCorner, styled({arc(70, 70, 5, 180, 270)}, kEased));
    // The rounding has a radius of 0.11 and takes less than 0.003 off the area, so the row expects
    // the plain rectangle.
    ElementList hardlyRounded = chain({{300, 59.89f}, {300, 0}, {0, 0}, {0, 60}, {299.89f, 60}});
    add(hardlyRounded, styled({arc(299.89f, 59.89f, 0.11f, 0, 90)}, kEased));
    // Draws the L-shape with its two inner sides ending a little before (65, 65), and leaves the
    // corner itself to the caller. With a size of 0.2 they stop at 65.2. What fills that corner
    // lies within the 0.4572 of allowance, so the sawn outline has the same sharp corner and the
    // same edge lengths as the plain L-shape.
    const auto withInnerCorner = [](const ElementList &corner, float size, int edgeStyle) {
        const float end = 65 + size;
        ElementList page
            = chain({{65, end}, {65, 240}, {0, 240}, {0, 0}, {200, 0}, {200, 65}, {end, 65}}, edgeStyle);
        add(page, corner);
        return page;
    };
    ElementList oneSideMitred = lShape();
    // This is the side along y = 65. It is sawn as drawn, so a strip of 135 * 0.4572 = 61.72 is
    // missing from the allowance: 24778.17 - 61.72 = 24716.45.
    oneSideMitred[3]->edgeStyle = kMiteredEdge;
    ElementList halfMitred = styled({arc(0, 0, 60, 0, 180), arc(0, 0, 60, 180, 360)}, kEased);
    // The mitred half gets no allowance, so half of the usual growth remains: (11470.95 -
    // 11298.11) / 2 = 86.42, and 11298.11 + 86.42 = 11384.53.
    halfMitred[0]->edgeStyle = kMiteredEdge;
    const ElementPtr chiseledSink = sink(1, kNoOffset);
    // The drop-in has eight elements, four sides and four roundings. These two are short sides
    // that face each other.
    for (const size_t side : {2, 6})
        (*chiseledSink->elements())[side]->edgeStyle = kChiseledEdge;
    // Areas of curved pieces cannot be taken from the formula. The round table of radius 60 has
    // 11298.11 here, while pi * 60 * 60 is 11309.73, far outside the tolerance of 0.05. Some
    // neighbouring rows mark a limit between them: tops 0.1 apart count as lying on each other and
    // need a repair, whereas tops 0.15 apart, and uneven, are two pieces without any. When a limit
    // changes, look at both rows.
    return {
        {"rectangle", rectangle(0, 0, 300, 60), {{18000, 18330.02, {60.9144, 300.9144, 60.9144, 300.9144}}}},
        {"corner rounded by no more than a point", hardlyRounded, {{18000, 18330.02}}},
        {"corner with a small rounding past which its sides were drawn",
         joined(
             chain({{300, 59.78f}, {300, 0}, {0, 0}, {0, 60}, {300.13f, 60}}),
             styled({arc(299.7f, 59.7f, 0.3f, 0, 90)}, kEased)),
         {{17999.98, 18329.86}},
         {DimensionOutlineGap}},
        {"small rounding of an obtuse inner corner, which its sides just miss", // it does not become a circle
         joined(
             joined(
                 chain({{0, 80}, {0, 0}, {200, 0}, {200, 60}, {100.05f, 60.04f}}),
                 chain({{99.8f, 59.94f}, {0, 80}})),
             styled({arc(100.126f, 61.27f, 1.27f, 258.69f, 270)}, kEased)),
         {{13000, 13248.66}}},
        {"L-shape", lShape(), {{24375, 24778.17, {240.9144, 65.9144, 175, 135, 65.9144, 200.9144}}}},
        {"L-shape with a mitred side",
         oneSideMitred,
         {{24375, 24716.45, {240.9144, 65.9144, 175.4572, 135, 65.4572, 200.9144}}}},
        {"inner corner with a chamfer that the saw covers",
         withInnerCorner(chain({{65, 65.2f}, {65.2f, 65}}), 0.2f, kEased),
         {{24375.02, 24778.17, {240.9144, 65.9144, 175, 135, 65.9144, 200.9144}}}},
        {"inner corner with a rounding that the saw covers",
         withInnerCorner(styled({arc(65.2f, 65.2f, 0.2f, 180, 270)}, kMiteredEdge), 0.2f, kEased),
         {{24375.01, 24778.17, {240.9144, 65.9144, 175, 135, 65.9144, 200.9144}}}},
        {"inner corner with a small chiseled rounding",
         withInnerCorner(styled({arc(65.5f, 65.5f, 0.5f, 180, 270)}, kChiseledEdge), 0.5f, kMiteredEdge),
         {{24375.05, 24376.02}}},
        {"round table, half of it mitred", halfMitred, {{11298.11, 11384.53}}},
        {"splash piece", strip, {{3000, 3000, {10, 300, 10, 300}, true}}},
        {"strip without a wall", rectangle(0, 0, 300, 10), {{3000, 3284.30}}},
        {"round end", barEnd, {{13412.26, 13666.37, {60.9144, 200.4572, 95.6841, 200.4572}}}},
        {"lines drawn beyond an obtuse corner",
         joined(chain({{99.65f, 100.35f}, {200, 0}, {0, 0}, {0, 100}}), chain({{0, 100}, {100.5f, 100}})),
         {{15000, 15248.55}},
         {GeometryOutlineGapRequiringFillet}},
        {"round end of two arcs that just miss each other",
         joined(
             chain({{200, 0}, {0, 0}, {0, 60}, {200.04f, 60}}),
             styled({arc(200, 30, 30, -90, 0), arc(200.04f, 30, 30, 0, 90)}, kEased)),
         {{13413.46, 13667.59}}},
        {"strip with a round end of two arcs that run a little past each other",
         joined(
             chain({{-10, 4.88f}, {-10.07f, 54.94f}, {0.08f, 55}, {-0.12f, 5.14f}}),
             styled(
                 {arc(-5.273f, 5.161f, 5.153f, 271.5, 359.77), arc(-5.127f, 4.888f, 4.877f, 180.08, 271.5)},
                 kEased)),
         {{538.92, 597.21}}},
        {"round inner corner",
         softCorner,
         {{24380.39, 24782.62, {240.9144, 65.9144, 170.4572, 7.1358, 130.4572, 65.9144, 200.9144}}}},
        {"round table", circle({0, 0}, 60), {{11298.11, 11470.95}}},
        {"curved bar",
         styled(
             {arc(0, 0, 200, 0, 90), arc(0, 170, 30, 90, 270), arc(0, 0, 140, 0, 90),
              arc(170, 0, 30, 180, 360)},
             kEased),
         {{18843.46, 19174.35}}},
        {"curved bar whose ends miss its long sides by two millimetres",
         styled(
             {arc(0, 0, 200, 0, 90), arc(-0.2f, 170, 30, 90, 270), arc(0, 0, 140, 0, 90),
              arc(170, -0.2f, 30, 180, 360)},
             kEased),
         {{18867.53, 19198.8}},
         {DimensionOutlineGap, DimensionOutlineGap, DimensionOutlineGap, DimensionOutlineGap}},
        {"half-round table with a line of two millimetres between its arcs", // that each misses by as much
         joined(
             chain({{-60.09f, -0.14f}, {60, 0}}),
             joined(
                 styled({arc(0, 0, 60, 0, 90), arc(-0.09f, -0.14f, 60, 90, 180)}, kEased),
                 chain({{-0.14f, 59.99f}, {0, 59.85f}}))),
         {{5654.98, 5796.48}}},
        {"half-round table that misses the wall askew at both ends",
         joined(
             chain({{-0.13f, -0.13f}, {120.13f, -0.13f}}, kWall), styled({arc(60, 0, 60, 0, 180)}, kEased)),
         {{5664.68, 5806.57}},
         {DimensionOutlineGap, DimensionOutlineGap}},
        {"table of two arcs that miss each other by two millimetres at both ends",
         styled({arc(0, 0, 100, 30, 150), arc(0, 99.8f, 100, 210, 330)}, kEased),
         {{12304.44, 12496.79}},
         {DimensionOutlineGap, DimensionOutlineGap}},
        {"curved bar with a seam that just misses its arcs", // which stay round
         cut(styled(
                 {arc(0, 0, 200, 0, 90), line(0, 200, 0, 140), arc(0, 0, 140, 0, 90), line(140, 0, 200, 0)},
                 kEased),
             {{geometry::polarCoordinate({0, 0}, 140.03f, float(40 * kDegree)),
               geometry::polarCoordinate({0, 0}, 199.97f, float(40 * kDegree))}}),
         {{8899.47, 9090.79}, {7119.65, 7283.81, {60.9146, 140.86, 60.9146, 98.3337}}}},
        withCutout("sink", {sink(2.54f)}, {2394.44}, {2305.66}),
        withCutout("sink with sharp corners", {sink(0.3f)}, {2399.92}, {2309.40}),
        withCutout("sink to be cut as drawn", {sink(2.54f, kNoOffset)}, {}, {2394.44}),
        withCutout("sink with two chiseled sides", {chiseledSink}, {2399.14}, {2298.4}),
        withCutout(
            "sink with an inner corner",
            closed({{80, 10}, {180, 10}, {180, 50}, {130, 50}, {130, 40}, {80, 40}}), {3500}, {3372.82}),
        withCutout("sink of loose lines with a drain", loose, {2394.44}, {2305.66}),
        withCutout("round sink", {ellipse(40, 40)}, {1255.35}, {1198.61}),
        withCutout("oval sink", {ellipse(40, 30)}, {941.79}, {891.95}),
        withCutout("narrow oval", {ellipse(20, 5)}, {78.36}, {59.41}),
        withCutout("very narrow oval", {ellipse(10, 2)}, {15.66}, {6.76}),
        withCutout("oval that is nearly round", {ellipse(4.4f, 4)}, {13.80}, {8.42}),
        withCutout(
            "slot without room for the saw", closed({{80, 30}, {90, 30}, {90, 30.8f}, {80, 30.8f}}), {8},
            {8}),
        withCutout("wedge without room for the saw", closed({{80, 30}, {140, 30}, {140, 30.6f}}), {18}, {18}),
        withCutout("tap hole is drilled", {ellipse(3.5f, 3.5f)}, {9.61}, {}, {ConvertEllipseToDrillHole}),
        withCutout(
            "hole of two half circles",
            styled({arc(32, 100, 15, 0, 180), arc(32, 100, 15, 180, 360)}, kEased), {706.13}, {663.74}),
        withCutout("hole of one arc", styled({arc(32, 100, 15, 0.05, 359.95)}, kEased), {706.13}, {663.74}),
        withTopSide("gap", chain({{0, 60}, {299.8f, 60}}), {DimensionOutlineGap}),
        withTopSide("gap in a straight side", pieces({{0, 149.5f}, {150, 300}}), {DimensionOutlineGap}),
        withTopSide("doubled side", pieces({{0, 300}, {0, 300}}), {OverlaidElement}),
        withTopSide("short line on a side", pieces({{0, 300}, {100, 150}}), {OverlaidElement}),
        withTopSide(
            "lines that run over each other", pieces({{0, 120}, {100, 220}, {200, 300}}),
            {OverlappingNonSeamElement, OverlappingNonSeamElement}),
        {"side drawn again from just beside a corner",
         joined(chain({{0, 0}, {300, 0}, {300, 60}, {0, 60}, {0, 0.1f}}), chain({{0.15f, 0.07f}, {300, 0}})),
         {{18000, 18330.02}},
         {OverlaidElement}},
        {"side drawn three times, each a little beside the next", // the longest stays
         joined(
             chain({{0, 0}, {0, 60}, {300, 60}, {300, 0}}),
             joined(
                 chain({{0, 0.12f}, {300, 0.12f}}),
                 joined(chain({{0.01f, 0}, {299.99f, 0}}), chain({{0, -0.12f}, {300.05f, -0.12f}})))),
         {{18036, 18366.13}},
         {OverlaidElement, OverlaidElement}},
        {"lines that run over each other and lean apart",
         joined(
             chain({{0, 60}, {300, 60}, {300, 0}, {0, 0}}),
             joined(chain({{0.001f, 0}, {0, 40}}), chain({{0, 20}, {0.001f, 60}}))),
         {{18000, 18330.02}},
         {OverlappingNonSeamElement}},
        withTopSide(
            "gaps at both ends", chain({{0.3f, 60}, {299.6f, 60}}),
            {DimensionOutlineGap, DimensionOutlineGap}),
        withCutout(
            "sink with two gaps",
            joined(chain({{90, 12}, {90, 52}, {149.7f, 52}}), chain({{150, 52}, {150, 12}, {90.3f, 12}})),
            {2400}, {2309.40}, {DimensionOutlineGap, DimensionOutlineGap}),
        {"island with a sink in the opening of a frame",
         joined(
             joined(rectangle(0, 0, 300, 300), rectangle(60, 60, 240, 240)),
             joined(rectangle(100, 100, 200, 160), rectangle(120, 110, 160, 140))),
         {{90000, 90549.48, {}, false, {32400}, {32071.65}}, {6000, 6147.14, {}, false, {1200}, {1136.83}}}},
        {"tops side by side",
         joined(top, rectangle(300, 0, 400, 60)),
         {{18000, 18330.02}, {6000, 6147.14}},
         {OverlaidElement}},
        {"tops side by side, with another side drawn twice",
         joined(joined(top, rectangle(300, 0, 400, 90)), chain({{0, 0}, {300, 0}})),
         {{18000, 18330.02}, {9000, 9174.57}},
         {OverlaidElement, OverlaidElement}},
        {"tops side by side, one beside a side that was drawn again farther off",
         joined(
             joined(rectangle(0, 0, 300, 72), chain({{300, -0.02f}, {299.9f, 72.05f}})),
             closed({{300, 0}, {300.06f, 59}, {400, 59}, {400, 0}})),
         {{21600, 21940.99}, {5898.23, 6044.43}},
         {OverlaidElement, OverlaidElement}},
        {"tops that overlap by less than a millimetre",
         joined(top, rectangle(299.919f, 0.02f, 400, 59.98f)),
         {{18000, 18330.02}, {6000.86, 6148.03}},
         {OverlaidElement}},
        {"tops side by side, one with a side drawn twice where it meets the other",
         joined(
             joined(rectangle(0, 0, 300, 61), chain({{300.1f, 60}, {400, 60}})),
             closed({{300, 0}, {300.1f, 60}, {400, 60}, {400, 0}})),
         {{18300, 18630.93}, {5997, 6144.09}},
         {OverlaidElement, OverlaidElement}},
        {"tops side by side whose sides cross a little",
         joined(
             closed({{0, 0}, {0, 60}, {300.05f, 60}, {300, 0}}),
             closed({{300.05f, 0}, {299.9f, 90}, {400, 90}, {400, 0}})),
         {{18001.5, 18331.54}, {9002.25, 9176.85}}},
        {"tops that lie against each other in part",
         joined(top, rectangle(300, 30, 400, 90)),
         {{18000, 18330.02}, {6000, 6147.14}},
         {OverlappingNonSeamElement}},
        {"tops a millimetre apart", // each keeps the side that was drawn for it
         joined(top, rectangle(300.1f, 0, 400, 60)),
         {{18000, 18330.02}, {5994, 6141.05}},
         {OverlaidElement}},
        {"tops a little more apart, and uneven",
         joined(top, rectangle(300.15f, 0.1f, 400, 60.1f)),
         {{18000, 18330.02}, {5991, 6138.00}}},
        {"tops side by side, one of them three millimetres deeper",
         joined(rectangle(0, 0, 139, 60), closed({{139, 0}, {139, 59.7f}, {214, 47}, {214, 0}})),
         {{8340, 8522.8}, {4001.25, 4119.94}},
         {OverlaidElement}},
        {"shelf in the niche of a top",
         joined(
             closed({{0, 0}, {300, 0}, {300, 200}, {240, 200}, {240, 60}, {60, 60}, {60, 200}, {0, 200}}),
             rectangle(60, 100, 240, 140)),
         {{34800, 35386.1}, {7200, 7402.04}},
         {OverlaidElement, OverlaidElement}},
        {"tops whose common side was measured askew, with a stray line from its end",
         joined(
             joined(
                 closed({{0, 60}, {0, 75}, {275, 75.4f}, {275, 60}}),
                 closed({{0, 75}, {0, 95}, {275, 95}, {275, 74.5f}})),
             chain({{0, 75}, {30, 77}})),
         {{5568.75, 5839.56}, {4180, 4446.2}},
         {OverlappingNonSeamElement}},
        {"tops and splash pieces around a corner, where one top has a chamfer",
         joined(
             joined(closed({{0, 0}, {0, 60}, {95, 60}, {100, 55}, {100, 0}}), rectangle(100, 0, 200, 60)),
             joined(rectangle(0, 60, 100, 70), rectangle(100, 60, 200, 70))),
         {{6000, 6147.14}, {5987.5, 6133.27}, {1000, 1101.42}, {1000, 1101.42}},
         {OverlaidElement, OverlaidElement, OverlaidElement, OverlaidElement}},
        {"top that was drawn twice, with a splash piece",
         joined(joined(top, top), rectangle(0, 60, 300, 70)),
         {{18000, 18330.02}, {3000, 3284.3}},
         {OverlaidElement, OverlaidElement, OverlaidElement, OverlaidElement, OverlaidElement}},
        {"tops that touch in a corner",
         joined(top, rectangle(300, 60, 400, 120)),
         {{18000, 18330.02}, {6000, 6147.14}}},
        {"splash piece against its top",
         joined(top, splashPiece),
         {{18000, 18330.02}, {1800, 1800, {}, true}},
         {OverlaidElement}},
        {"splash piece against a top with uneven corners",
         joined(
             joined(
                 chain({{0, 56}, {0, 0}, {122, 0}, {122, 55.9f}}, kWall),
                 chain({{122, 56}, {0, 56.1f}}, kWall)),
             closed({{0.1f, 56}, {0.1f, 66.2f}, {121.9f, 66.3f}, {121.9f, 56.1f}}, kSplashEdge)),
         {{6838.1, 7001.75}, {1242.36, 1242.36, {}, true}},
         {OverlaidElement}},
        {"splash piece against a wall in two lines",
         joined(
             closed({{0, 0}, {122, 0}, {122, 56}, {50, 56}, {0, 56}}, kWall),
             closed({{0, 56}, {0, 66}, {122, 66}, {122, 56}}, kSplashEdge)),
         {{6832, 6995.58}, {1220, 1220, {}, true}},
         {OverlaidElement, OverlaidElement}},
        {"splash piece that is longer than its top, with the front drawn twice",
         joined(
             joined(closed({{0, 0}, {122, 0}, {122, 56}, {0, 56}}, kWall), chain({{0, 0}, {122, 0}}, kWall)),
             closed({{-2, 56}, {-2, 66}, {124, 66}, {124, 56}}, kSplashEdge)),
         {{6832, 6995.58}, {1260, 1260, {}, true}},
         {OverlaidElement, OverlaidElement}},
        {"splash piece against a top with one side two millimetres off",
         joined(
             joined(
                 chain({{122, 0}, {0, 0}, {0, 56}, {122, 56}}, kWall),
                 chain({{121.8f, 0}, {121.8f, 56}}, kWall)),
             closed({{0, 56}, {0, 66}, {122, 66}, {122, 56}}, kSplashEdge)),
         {{6820.8, 6984.2}, {1220, 1220, {}, true}},
         {OverlaidElement, DimensionOutlineGap, DimensionOutlineGap}},
        {"splash piece whose lower side crosses that of its top", // that crosses out neither
         joined(
             joined(
                 chain({{0, 56}, {0, 0}, {122, 0}, {122, 55.9f}}, kWall),
                 chain({{122, 55.9f}, {0, 56.1f}}, kWall)),
             joined(
                 chain({{0, 55.9f}, {122, 56.1f}}, kSplashEdge),
                 chain({{122, 56}, {122, 66}, {0, 66}, {0, 56}}, kSplashEdge))),
         {{6832, 6995.58}, {1220, 1220, {}, true}}},
        {"splash piece that reaches a little behind the next top",
         joined(
             joined(
                 closed({{0, 0}, {0, 60}, {48, 60}, {48, -0.02f}}),
                 closed({{48, 0.02f}, {48, 60}, {150, 60}, {150, 0.02f}})),
             closed({{0, 0}, {49, -0.03f}, {49, -10}, {0, -10}})),
         {{6117.96, 6266.91}, {2880.48, 2980.08}, {489.26, 544.04}},
         {OverlaidElement, OverlaidElement, OverlaidElement}},
        {"sink at the front edge",
         joined(top, rectangle(100, 0, 160, 40)),
         {{15600, 15966.60}},
         {OverlaidElement}},
        {"stray lines from a corner, a side and along a side",
         joined(
             joined(top, chain({{-0.1f, -0.1f}, {50, 30}, {80, 20}})),
             joined(chain({{100, -0.1f}, {150, 30}}), chain({{200, -0.1f}, {290, 0.1f}}))),
         {{18000, 18330.02}}},
        {"sink over the front edge",
         joined(top, rectangle(100, -1, 160, 39)),
         {{15660, 16025.68}},
         {OverlappingNonSeamElement}},
        {"lines in a sink over the front edge", // fall out with it
         joined(
             joined(top, rectangle(100, -1, 160, 39)),
             joined(chain({{110, 5}, {150, 30}}), chain({{130, -1}, {130, 10}}))),
         {{15660, 16025.68}},
         {OverlappingNonSeamElement}},
        {"sink crossed out from corner to corner",
         joined(
             joined(top, rectangle(100, 10, 160, 50)),
             joined(chain({{100, 10}, {160, 50}}), chain({{100, 50}, {160, 10}}))),
         {{18000, 18330.02, {}, false, {2400}, {2309.40}}}},
        {"sink at the end of a top and over its front edge",
         joined(top, rectangle(0, -5, 60, 35)),
         {{15900, 16230.02}},
         {OverlappingNonSeamElement, OverlappingNonSeamElement}},
        {"gap for a range through the whole depth",
         joined(top, rectangle(100, -1, 160, 61)),
         {{8400, 8583.72}, {6000, 6147.14}},
         {OverlappingNonSeamElement}},
        {"apron sink that takes most of a narrow top",
         joined(rectangle(0, 0, 92, 64), rectangle(4, -3, 88, 55)),
         {{1268, 1461.77}},
         {OverlappingNonSeamElement}},
        {"range between narrow strips",
         joined(rectangle(0, 0, 92, 60), rectangle(8, -3, 84, 63)),
         {{480, 543.02}, {480, 543.02}},
         {OverlappingNonSeamElement}},
        {"top drawn again beside itself", // two pieces rather than what sticks out of each
         joined(top, rectangle(5, 0, 305, 60)),
         {{18000, 18330.02}, {18000, 18330.02}},
         {OverlappingNonSeamElement, OverlappingNonSeamElement}},
        {"sink a millimetre over the front edge",
         joined(top, rectangle(100, -0.1f, 160, 39.9f)),
         {{15606, 15972.50}},
         {OverlappingNonSeamElement}},
        {"sink a millimetre behind the front edge", // no stone stays before it
         joined(top, rectangle(100, 0.1f, 160, 40)),
         {{15600, 15966.60}},
         {OverlappingNonSeamElement}},
        {"round sink half off the top",
         joined(top, {ellipse(40, 40, {150, 0})}),
         {{17372.33, 17712.85}},
         {OverlappingNonSeamElement}},
        {"pipes at the back edge and beside it", // too small to saw, but nothing to drill either
         joined(top, {ellipse(3.5f, 3.5f, {100, 60}), ellipse(3.5f, 3.5f, {200, 60.5f})}),
         {{17992.1, 18323.73}},
         {ConvertEllipseToDrillHole, ConvertEllipseToDrillHole, OverlappingNonSeamElement,
          OverlappingNonSeamElement}},
        {"bowl of very many lines half off the top",
         joined(top, {dropIn(bowl({150, 0}, 20))}),
         {{17371.97, 17712.51}},
         {OverlappingNonSeamElement}},
        {"seam through a sink at the front edge",
         cut(joined(top, rectangle(100, 0, 160, 40)), {{{130, 0}, {130, 60}}}),
         {{9000, 9211.15}, {6600, 6774.57}},
         {OverlaidElement}},
        {"round sink that touches the corner of one at the back edge",
         joined(joined(top, rectangle(30, 30, 70, 60)), circle({85, 30}, 15)),
         {{16800, 17157.45, {}, false, {706.13}, {663.74}}},
         {OverlaidElement}},
        {"seam along a top with a sink at the back edge",
         cut(joined(top, rectangle(200, 20, 240, 60)), {{{0, 30}, {300, 30}}}),
         {{8600, 8911.73}, {6000, 6211.15}, {1800, 1883.13}},
         {OverlaidElement}},
        {"sink past the front edge whose end lies in line with the next top",
         joined(joined(top, rectangle(300, 0, 400, 60)), rectangle(240, -5, 300, 40)),
         {{15600, 15930.02}, {6000, 6147.14}},
         {OverlappingNonSeamElement, OverlappingNonSeamElement, OverlaidElement}},
        {"opening in a corner that takes most of the top",
         joined(rectangle(0, 0, 200, 60), rectangle(0, 0, 180, 50)),
         {{3000, 3238.58}},
         {OverlaidElement, OverlaidElement}},
        {"gap for a range at the end of a top, measured four millimetres off", // no strip is left there
         joined(top, rectangle(240, -1, 299.6f, 61)),
         {{14400, 14675.16}},
         {OverlappingNonSeamElement}},
        {"drop-in over a corner",
         joined(top, {dropIn(rectangle(-20, -20, 40, 20))}),
         {{17200, 17530.02}},
         {OverlappingNonSeamElement}},
        {"drop-in across two tops",
         joined(
             joined(rectangle(0, 0, 150, 60), rectangle(151, 0, 300, 60)),
             {dropIn(rectangle(120, 10, 180, 50))}),
         {{7800, 8020.29}, {7780, 7998.46}},
         {OverlappingNonSeamElement, OverlappingNonSeamElement}},
        {"sink over the front edge with a seam through it",
         cut(joined(top, rectangle(100, -1, 160, 39)), {{{130, 0}, {130, 60}}}),
         {{9030, 9241.15}, {6630, 6804.57}},
         {OverlappingNonSeamElement}},
        {"sink over the front edge with a seam behind it that just misses the back edge",
         cut(joined(top, rectangle(100, -1, 160, 39)), {{{160, 39}, {160, 59.95f}}}),
         {{8400, 8583.72}, {7260, 7462}},
         {OverlappingNonSeamElement, UndershootingSeam}},
        {"tops that overlap a little",
         joined(top, rectangle(299, 1, 400, 61)),
         {{18000, 18330.02}, {6060, 6208.05}}},
        {"table of two half circles with one doubled",
         styled({arc(0, 0, 60, 0, 180), arc(0, 0, 60, 180, 360), arc(0, 0, 60, 0, 180)}, kEased),
         {{11298.11, 11470.95}},
         {OverlaidElement}},
        withSeam("seam", 0, 60),
        withSeam("seam that stops short", 0, 58.5f, {UndershootingSeam}),
        withSeam("seam that misses both sides", -1, 59, {OvershootingSeam, UndershootingSeam}),
        {"seam to just behind the start of a round end that is wider than its top",
         cut(joined(
                 chain({{160, 0}, {0, 0}, {0, 60}, {160, 60}}),
                 styled({arc(200, 30, 50, 216.8699f, 503.1301f)}, kEased)),
             {{{160.241f, -0.319f}, {0, 20}}}),
         {{15461.99, 15741.92}, {1577.25, 1734.95}}},
        {"seams that end a little beside the sides", // which stay straight
         cut(top, {{{100, 0.03f}, {100, 59.97f}}, {{200, 0.03f}, {200, 59.97f}}}),
         {{6000, 6147.14}, {6000, 6147.14}, {6000, 6147.14}}},
        {"L-shape with a seam", cut(lShape(), {{{65, 65}, {65, 0}}}), {{15600, 15879.73}, {8775, 8958.72}}},
        {"L-shape with a seam that stops short beside the corner",
         cut(lShape(), {{{64.95f, 64.8f}, {65, 0}}}),
         {{15600, 15879.73}, {8775, 8958.72}},
         {UndershootingSeam}},
        {"seam askew that cuts a sliver off a sink",
         cut(joined(top, rectangle(90, 8, 150, 34)), {{{153, 60}, {149, 0}}}),
         {{8938.37, 9130.58}, {7501.63, 7767.3}}},
        {"seam two millimetres beside a sink", // no strip is left there
         cut(joined(top, roundedRectangle(100, 10, 160, 50, 1)), {{{160.2f, 0}, {160.2f, 60}}}),
         {{8400, 8583.72}, {7200.86, 7458.50}},
         {SeamUsedAsOutlineElement}},
        {"seam that cuts a corner off a sink, which the saw cuts as a hole", // its mouth is too narrow
         cut(joined(top, rectangle(90, 8, 150, 34)), {{{122.73f, 60}, {182.73f, 0}}}),
         {{8835.39, 9037.6}, {7604.61, 9370.69, {}, false, {}, {1482.2}}}},
        {"seam that leaves an oval sink close to a joint of its arcs",
         cut(joined(top, {ellipse(60, 30, {150, 30})}), {{{170, 60}, {190, 0}}}),
         {{9389.57, 9672.91}, {7198.67, 7365.64}}},
        {"seams from wall to wall along both inner sides of an L-shape",
         cut(lShape(), {{{65, 0}, {65, 240}}, {{0, 65}, {200, 65}}}),
         {{11375, 11595.29}, {8775, 8958.72}, {4225, 4344.71}},
         {OverlaidWithSeamElement, OverlaidWithSeamElement}},
        {"seams from wall to wall along the inner sides of a T-shape",
         cut(closed({{0, 0}, {0, 60}, {120, 60}, {120, 150}, {180, 150}, {180, 60}, {300, 60}, {300, 0}}),
             {{{300, 60}, {0, 60}}, {{120, 0}, {120, 150}}}),
         {{10800, 11020.29}, {7200, 7365.43}, {5400, 5538}},
         {OverlaidWithSeamElement, OverlaidWithSeamElement, OverlaidWithSeamElement}},
        {"seams along a side and a part of the next one",
         cut(top, {{{0, 0}, {0, 60}}, {{0, 0}, {120, 0}}}),
         {{18000, 18330.02}},
         {OverlaidWithSeamElement}},
        {"seam along a side beside another seam",
         cut(top, {{{100, 0}, {100, 60}}, {{300, 0}, {300, 60}}}),
         {{12000, 12238.58}, {6000, 6147.14}},
         {OverlaidWithSeamElement}},
        {"seam along a side from the end of which another seam leads on",
         cut(top, {{{300, 0}, {300, 60}}, {{300, 0}, {100, 60}}}),
         {{12000, 12307.65}, {6000, 6216.25}},
         {OverlaidWithSeamElement}},
        {"seam from wall to wall of a U-shape, along its inner side",
         cut(closed({{0, 0}, {200, 0}, {200, 150}, {140, 150}, {140, 60}, {60, 60}, {60, 150}, {0, 150}}),
             {{{0, 60}, {200, 60}}}),
         {{12000, 12238.58}, {5400, 5538}, {5400, 5538}}},
        {"seam from wall to wall of a U-shape, a little beside its inner side",
         cut(closed({{0, 0}, {200, 0}, {200, 150}, {140, 150}, {140, 60}, {60, 60}, {60, 150}, {0, 150}}),
             {{{0, 59.6f}, {200, 59.6f}}}),
         {{11976, 12214.21}, {5412, 5550.18}, {5412, 5550.18}},
         {SeamUsedAsOutlineElement}},
        {"seam along a side that it misses, and on to the wall",
         cut(lShape(), {{{200, 65.4f}, {0, 65.4f}}}),
         {{13013, 13256.34}, {11362, 11582.11}},
         {UndershootingSeam, SeamUsedAsOutlineElement}},
        {"seam askew that passes two millimetres beside an inner corner", // no sliver is left there
         cut(lShape(), {{{66.3375f, 0}, {62.1375f, 240}}}),
         {{15415.86, 15694.99}, {8725.03, 8908.05}, {234.11, 385.63}}},
        {"seam along a side that was measured a little askew, and on to the wall",
         cut(closed({{0, 0}, {0, 240}, {65, 240}, {65, 64.97f}, {200, 65.03f}, {200, 0}}),
             {{{200, 65}, {0, 65}}}),
         {{12999.03, 13242.19}, {11375.97, 11596.28}},
         {OverlaidWithSeamElement}},
        {"seam to a corner beyond which a side was drawn, in part twice",
         cut(joined(
                 chain({{65, 65}, {200, 65}, {200, 0}, {0, 0}, {0, 240}, {65, 240}, {65, 64.5f}}),
                 chain({{65, 100}, {65, 64.5f}})),
             {{{65, 65}, {65, 0}}}),
         {{15600, 15879.73}, {8775, 8958.72}},
         {OverlaidElement, DimensionOutlineGap}},
        {"seam to where an inner corner was before it got a radius of one inch",
         cut(
             [] {
                 // The sides stop at 67.54, where the arc around (67.54, 67.54) begins and ends.
                 ElementList sides
                     = chain({{67.54f, 65}, {200, 65}, {200, 0}, {0, 0}, {0, 240}, {65, 240}, {65, 67.54f}});
                 // The seam of this row starts at (65, 65), where the sharp corner would be. That
                 // is 2.54 * (sqrt(2) - 1) = 1.05 away from the arc, so it counts as stopping
                 // short. The upper piece has 11376.39 rather than 65 * 175 = 11375, because the
                 // stone between corner and arc belongs to it.
                 add(sides, styled({arc(67.54f, 67.54f, 2.54f, 180, 270)}, kEased));
                 return sides;
             }(),
             {{{65, 65}, {0, 65}}}),
         {{13000, 13243.15}, {11376.39, 11598.34}},
         {UndershootingSeam}},
        {"seams that stop short of the same corner",
         cut(rectangle(0, 0, 300, 100), {{{0.35f, 0.35f}, {100, 100}}, {{0.5f, 0.08f}, {300, 50}}}),
         {{17500, 17819.13}, {7500, 7802.05}, {5000, 5157.32}},
         {UndershootingSeam, UndershootingSeam}},
        {"seam to a corner whose sides do not quite meet",
         cut(joined(chain({{0, 0}, {0, 100}, {300, 100}, {300, 0.4f}}), chain({{299.7f, 0}, {0, 0}})),
             {{{299.8f, 0.2f}, {200, 100}}}),
         {{25000, 25339.99}, {5000, 5157.32}},
         {DimensionOutlineGap, UndershootingSeam}},
        {"seams that meet just before a side",
         cut(rectangle(0, 0, 200, 100), {{{50, 0}, {100, 99.8f}}, {{150, 0}, {100, 99.8f}}}),
         {{7500, 7666.3}, {7500, 7666.3}, {5000, 5149.05}},
         {UndershootingSeam, UndershootingSeam}},
        {"crossing seams",
         cut(square, {{{50, 0}, {50, 100}}, {{0, 50}, {100, 50}}}),
         {{2500, 2592.28}, {2500, 2592.28}, {2500, 2592.28}, {2500, 2592.28}}},
        {"seam in two parts that run past each other",
         cut(top, {{{100, 0}, {100, 30.25f}}, {{100.02f, 30}, {100, 60}}}),
         {{11999.7, 12238.28}, {6000.3, 6147.44}}},
        {"seam that ends on another",
         cut(square, {{{50, 0}, {50, 100}}, {{0, 50}, {50, 50}}}),
         {{5000, 5138}, {2500, 2592.28}, {2500, 2592.28}}},
        {"seam with corners that begins and ends on another",
         cut(island, {{{100, 0}, {100, 100}}, {{100, 20}, {60, 20}, {60, 80}, {100, 80}}}),
         {{10000, 10183.72}, {7600, 7820.3}, {2400, 2492.28}}},
        {"seam that just misses another",
         cut(square, {{{50, 0}, {50, 100}}, {{0, 50}, {49, 50}}}),
         {{5000, 5138}, {2500, 2592.28}, {2500, 2592.28}},
         {UndershootingSeam}},
        {"seams that end on each other",
         cut(square,
             {{{0, 40}, {60, 40}}, {{60, 0}, {60, 60}}, {{100, 60}, {40, 60}}, {{40, 100}, {40, 40}}}),
         {{2400, 2492.28}, {2400, 2492.28}, {2400, 2492.28}, {2400, 2492.28}, {400, 400, {}, true}}},
        {"seam that runs on as a side",
         cut(chain({{65, 240}, {0, 240}, {0, 0}, {200, 0}, {200, 65}, {65, 65}}), {{{65, 240}, {65, 0}}}),
         {{15600, 15879.73}, {8775, 8958.72}}},
        {"seam with steps",
         cut(top, {{{100, 60}, {100, 40}, {120, 40}, {120, 0}}}),
         {{11200, 11438.58}, {6800, 6965.43}}},
        {"seam around a part of the front",
         cut(top, {{{100, 0}, {100, 30}, {150, 30}, {150, 0}}}),
         {{16500, 16857.45}, {1500, 1573.99}}},
        {"sink across a seam",
         cut(joined(top, rectangle(100, 10, 150, 50)), {{{120, 0}, {120, 60}}}),
         {{9600, 9847.73, {10.9144, 30, 39.0856, 30, 10.9144, 180.9144, 60.9144, 180.9144}},
          {6400, 6583.72}}},
        {"sink across a seam that just misses both sides",
         cut(joined(top, rectangle(100, 10, 150, 50)), {{{120, 0.1f}, {120, 60.1f}}}),
         {{9600, 9847.73}, {6400, 6583.72}},
         {UndershootingSeam, OvershootingSeam}},
        {"drilled hole on a seam",
         cut(joined(top, circle({100, 30}, 1.5f)), {{{100, 0}, {100, 60}}}),
         {{12000, 12238.58}, {6000, 6147.14}},
         {ConvertEllipseToDrillHole, RemoveBisectedDrillHole}},
        {"drilled hole on a seam that is too large for a tap",
         cut(joined(top, styled({ellipse(8, 8, {101, 30})}, kDrilledEdge)), {{{100, 0}, {100, 60}}}),
         {{11966.95, 12201.99}, {5982.78, 6126.38}}},
        {"ring with seams",
         cut(joined(rectangle(0, 0, 200, 200), rectangle(60, 60, 140, 140)),
             {{{100, 200}, {100, 140}}, {{200, 100}, {140, 100}}}),
         {{25200, 25639.75}, {8400, 8583.72}}},
        {"ring with seams that run out a little",
         cut(joined(rectangle(0, 0, 200, 200), rectangle(60, 60, 140, 140)),
             {{{100, 200.1f}, {100, 140}}, {{200.1f, 100}, {140, 100}}}),
         {{25200, 25639.75}, {8400, 8583.72}},
         {OvershootingSeam, OvershootingSeam}},
        {"ring with seams and two corners that do not quite close",
         cut(joined(
                 joined(chain({{0.4f, 0}, {200, 0}}), chain({{200, 0.4f}, {200, 200}, {0, 200}, {0, 0}})),
                 rectangle(60, 60, 140, 140)),
             {{{100, 200}, {100, 140}}, {{200, 100}, {140, 100}}}),
         {{25200, 25639.75}, {8400, 8583.72}},
         {DimensionOutlineGap, DimensionOutlineGap}},
        {"island around a post",
         cut(joined(island, chain({{95, 50}, {95, 60}, {105, 60}, {105, 50}})), {{{0, 50}, {200, 50}}}),
         {{10000, 10229.44, {50.9144, 200.9144, 50.9144, 200.9144}},
          {9900, 10138.58, {50.9144, 200.9144, 50.9144, 95.9144, 10, 9.0856, 10, 95.9144}}}},
        {"island around a post with a seam in two parts",
         cut(joined(island, chain({{95, 50}, {95, 60}, {105, 60}, {105, 50}})),
             {{{0, 50}, {150, 50}}, {{150, 50}, {200, 50}}}),
         {{10000, 10229.44}, {9900, 10138.58}}},
        {"island around a post whose sides just miss the seam",
         cut(joined(island, chain({{95, 50.1f}, {95, 60}, {105, 60}, {105, 50.1f}})), {{{0, 50}, {200, 50}}}),
         {{10000, 10229.44}, {9900, 10138.58}}},
        {"island around a post with round corners whose sides just miss each other and the seam",
         cut(joined(
                 joined(island, styled({arc(95, 65, 5, 90, 180), arc(105, 65, 5, 0, 90)}, kEased)),
                 joined(
                     chain({{95.4f, 70}, {104.6f, 70}}),
                     joined(chain({{90, 50.5f}, {90, 64.6f}}), chain({{110, 50.5f}, {110, 65.4f}})))),
             {{{0, 50}, {200, 50}}}),
         {{10000, 10229.44}, {9610.73, 9856.6}}},
        {"post between seams from two sides",
         cut(joined(island, joined(chain({{95, 45}, {95, 55}}), chain({{105, 45}, {105, 55}}))),
             {{{0, 55}, {105, 55}}, {{200, 45}, {95, 45}}}),
         {{9950, 10184.01}, {9950, 10184.01}}},
        {"post between seams from one side",
         cut(joined(island, joined(chain({{95, 45}, {105, 45}}), chain({{95, 55}, {105, 55}}))),
             {{{95, 0}, {95, 55}}, {{105, 0}, {105, 55}}}),
         {{19450, 19775.44}, {450, 450, {}, true}}},
        {"post between seams from two sides, a seam and the sides of the post in two parts",
         cut(joined(
                 island,
                 joined(chain({{95, 45}, {95, 50}, {95, 55}}), chain({{105, 45}, {105, 50}, {105, 55}}))),
             {{{0, 55}, {60, 55}}, {{60, 55}, {105, 55}}, {{200, 45}, {95, 45}}}),
         {{9950, 10184.01}, {9950, 10184.01}}},
        {"post between seams, one of which ends beside a joint in the side",
         cut(joined(
                 chain({{200, 45.2f}, {200, 100}, {0, 100}, {0, 0}, {200, 0}, {200, 45.2f}}),
                 joined(chain({{95, 45}, {95, 55}}), chain({{105, 45}, {105, 55}}))),
             {{{0, 55}, {105, 55}}, {{200, 45}, {95, 45}}}),
         {{9960.5, 10194.6}, {9939.6, 10173.5}},
         {UndershootingSeam}},
        {"opening drawn in full between seams from two sides, one of which has its middle at a corner",
         cut(joined(island, rectangle(60, 45, 120, 55)), {{{0, 55}, {120, 55}}, {{200, 45}, {60, 45}}}),
         {{9800, 10034.01}, {9600, 9834.01}},
         {OverlaidWithSeamElement, OverlaidWithSeamElement}},
        {"opening drawn in full between seams that just miss two sides",
         cut(joined(island, rectangle(60, 45, 160, 55)), {{{0.3f, 55}, {160, 55}}, {{199.7f, 45}, {60, 45}}}),
         {{9600, 9834.01}, {9400, 9634.01}},
         {OverlaidWithSeamElement, OverlaidWithSeamElement, UndershootingSeam, UndershootingSeam}},
        {"opening drawn in full between seams from one side, one of them in two parts that end too early",
         cut(joined(island, rectangle(140, 20, 150, 50)),
             {{{140, 20}, {199.5f, 20}}, {{140.3f, 50}, {170, 50}}, {{170, 50}, {199.6f, 50}}}),
         {{18200, 18530.02}, {1500, 1573.99}},
         {OverlaidWithSeamElement, UndershootingSeam, UndershootingSeam, UndershootingSeam}},
        {"post between seams from one side of a top with two gaps",
         cut(joined(
                 joined(chain({{0.4f, 0}, {200, 0}}), chain({{200, 0.4f}, {200, 100}, {0, 100}, {0, 0}})),
                 joined(chain({{95, 45}, {105, 45}}), chain({{95, 55}, {105, 55}}))),
             {{{95, 100}, {95, 45}}, {{105, 100}, {105, 45}}}),
         {{19450, 19775.44}, {450, 450, {}, true}},
         {DimensionOutlineGap, DimensionOutlineGap}},
        {"post between seams from one side, beside a seam that just misses both sides",
         cut(joined(island, joined(chain({{95, 45}, {105, 45}}), chain({{95, 55}, {105, 55}}))),
             {{{95, 0}, {95, 55}}, {{105, 0}, {105, 55}}, {{50, 0.1f}, {50, 99.9f}}}),
         {{14450, 14729.72}, {5000, 5138}, {450, 450, {}, true}},
         {UndershootingSeam, UndershootingSeam}},
        {"cooktop between seams, one of which is in two parts that just miss each other",
         cut(joined(
                 rectangle(0, 0, 400, 100),
                 joined(chain({{220, 40}, {220, 70}}), chain({{285, 40}, {285, 70}}))),
             {{{0, 70}, {400, 70}}, {{400, 40}, {160, 40}}, {{159.9f, 39.7f}, {0, 40}}}),
         {{16000, 16403.17}, {12000, 12394.03}, {6600, 6829.44}, {3450, 3583.43}},
         {UndershootingSeam}},
        {"cooktop between seams that its sides just miss",
         cut(joined(top, joined(chain({{100.6f, 10}, {159.4f, 10}}), chain({{100.6f, 50}, {160.6f, 50}}))),
             {{{100, 0}, {100, 60}}, {{160, 0}, {160, 60}}}),
         {{8400, 8583.72}, {6000, 6147.14}, {600, 600, {}, true}, {600, 600, {}, true}}},
        {"cooktop between seams, a side of it in two lines, with another seam before it",
         cut(joined(top, joined(chain({{100, 30}, {130, 30}, {160, 30}}), chain({{100, 50}, {160, 50}}))),
             {{{100, 0}, {100, 60}}, {{160, 0}, {160, 60}}, {{100, 15}, {160, 15}}}),
         {{8400, 8583.72},
          {6000, 6147.14},
          {900, 900, {}, true},
          {900, 900, {}, true},
          {600, 600, {}, true}}},
        {"apron sink of which the larger half lies on a top smaller than itself",
         joined(joined(rectangle(0, 0, 250, 60), rectangle(250, 0, 300, 60)), rectangle(215, -3, 290, 55)),
         {{13075, 13359.3}, {800, 901.42}},
         {OverlappingNonSeamElement, OverlaidElement}},
        {"sink over a joint and most of the smaller top",
         joined(joined(rectangle(0, 0, 250, 60), rectangle(250, 0, 290, 60)), rectangle(190, 10, 270, 50)),
         {{12600, 12939.16}, {1600, 1710.57}},
         {OverlappingNonSeamElement, OverlaidElement}},
        {"seam through a pipe at the wall",
         cut(joined(top, rectangle(148, 50, 152, 60)), {{{150, 0}, {150, 60}}}),
         {{8980, 9172.86}, {8980, 9172.86}},
         {OverlaidElement}},
        {"cooktop between seams",
         cut(joined(top, joined(chain({{100, 10}, {160, 10}}), chain({{100, 50}, {160, 50}}))),
             {{{100, 0}, {100, 60}}, {{160, 0}, {160, 60}}}),
         {{8400, 8583.72}, {6000, 6147.14}, {600, 600, {}, true}, {600, 600, {}, true}}}};
}

// Seams and drop-ins hold their lines inside, so the search goes down into a container before it
// moves on to the next element. The result is owned by the page and must not outlive it. Null
// means that no element has this id.
const Element *find(const ElementList &page, QUuid id) // also in containers
{
    for (const ElementPtr &element : page) {
        const Element *found = element->uuid == id ? element.get()
            : element->elements()                  ? find(*element->elements(), id)
                                                   : nullptr;
        if (found)
            return found;
    }
    return nullptr;
}

class KnownPages : public testing::TestWithParam<KnownPage>
{
};

} // namespace

// Runs one row of the table 30 times and demands the same pieces each time. A result that depends
// on which line was drawn first, or from which end, fails for some of the seeds, and the trace
// names the seed.
TEST_P(KnownPages, BecomeTheSamePiecesInEveryOrder)
{
    const auto &[name, page, pieces, fixes] = GetParam();
    for (unsigned seed = 0; seed < 30; ++seed) {
        SCOPED_TRACE(seed);
        // Seed 0 is the page exactly as the table has it. A failure there has nothing to do with
        // order or direction.
        const ElementList drawn = seed ? redrawn(page, seed) : page;
        const BuildResult built = build(drawn, {.keepFinishedOutlinesForBacksplash = true});
        ASSERT_THAT(built.errors, testing::IsEmpty());
        std::vector<AutoFixReason> reasons;
        for (const Fix &fix : built.fixes)
            reasons.push_back(fix.reason);
        // The order of the repairs may change with the order of drawing. Their number may not: a
        // reason that is listed twice must occur twice.
        EXPECT_THAT(reasons, testing::UnorderedElementsAreArray(fixes));
        // The loop at the end takes found[i] for each expected piece, so the numbers have to agree
        // before it starts.
        ASSERT_EQ(built.shapes.size(), pieces.size());
        // Looks for whole seam elements on the page. A side that merely has the seam style does
        // not count here.
        const bool isSeamed = std::any_of(page.begin(), page.end(), [](const ElementPtr &element) {
            return element->type() == ElementType::SeamLine;
        });
        for (const auto &shape : built.shapes) {
            EXPECT_EQ(shape->isSplitSeamedShape(), isSeamed);
            // All pieces of a seamed page carry the id of one group. Without a seam the ids have
            // to be equal as well.
            EXPECT_EQ(shape->splitSeamedShapeUuid, built.shapes[0]->splitSeamedShapeUuid);
            for (const ElementPtr &side : shape->finishedOutline) {
                // Each finished side names the drawn element it goes back to, which can be a line
                // inside a seam or a drop-in. Its middle must lie within the widest gap of that
                // element, so a side that was attributed to some other line of the page is
                // noticed.
                const Element *line = find(drawn, side->drawnAs);
                ASSERT_TRUE(line) << side->toString().toStdString();
                EXPECT_LE(line->shortestDistanceToPoint(side->mid()), kWidestGap);
            }
        }
        // The shapes are sorted in a copy, largest first, to match the order of the row.
        auto found = built.shapes;
        std::stable_sort(found.begin(), found.end(), [](const auto &a, const auto &b) {
            return materialArea(*a) > materialArea(*b);
        });
        for (size_t i = 0; i < pieces.size(); ++i) {
            // A tolerance of 0.05 is tight for pieces of this size. A side of 60 that is off by
            // just 0.01 already changes the area by 0.6.
            EXPECT_NEAR(materialArea(*found[i]), pieces[i].finished, 0.05);
            EXPECT_NEAR(found[i]->unfinishedPolygon().area(), pieces[i].unfinished, 0.05);
            EXPECT_EQ(found[i]->isBacksplashShape, pieces[i].isBacksplash);
            // Pointwise compares the number of entries too, so a cutout that is missing or left
            // over fails here.
            EXPECT_THAT(
                areasOf(found[i]->finishedCutouts),
                testing::Pointwise(testing::DoubleNear(0.05), pieces[i].finishedCutouts));
            EXPECT_THAT(
                areasOf(found[i]->unfinishedCutouts),
                testing::Pointwise(testing::DoubleNear(0.05), pieces[i].unfinishedCutouts));
            // An empty list means that the row says nothing about the edges, not that the piece
            // has none. Where there is one, number, order and lengths must all fit.
            if (!pieces[i].unfinishedEdges.empty()) {
                EXPECT_THAT(
                    lengthsOf(found[i]->unfinishedOutline),
                    testing::Pointwise(testing::DoubleNear(0.001), pieces[i].unfinishedEdges));
            }
        }
    }
}

// Parameter names may hold letters, digits and underscores alone and must be unique within the
// suite. Here digits are replaced too, so two rows that differ just in a number or a comma would
// get the same name.
INSTANTIATE_TEST_SUITE_P(, KnownPages, testing::ValuesIn(knownPages()), [](const auto &info) {
    QString name = info.param.name;
    return name.replace(QRegularExpression("[^A-Za-z]"), "_").toStdString();
});

// Two pieces touch the top, one above it and one beside it, and each has an eased side where they
// meet, while the top has a wall there. Both lines lie on the same spot, and each piece has to
// come out with its own, not with that of the neighbour.
TEST(TouchingPieces, KeepTheStyleOfTheSideThatWasDrawnForThem)
{
    const ElementList top = rectangle(0, 0, 300, 60, kWall);
    ElementList above = rectangle(0, 60, 300, 90, kWall), beside = rectangle(300, 0, 400, 60, kWall);
    above[3]->edgeStyle = beside[0]->edgeStyle = kEased; // where they touch the top
    // Both orders are built, so that neither the line drawn first nor the one drawn last can
    // simply win. The last page also cuts the top into three, of which none may have an eased
    // side.
    for (const ElementList &page :
         {joined(top, above), joined(above, top), joined(top, beside), joined(beside, top),
          cut(joined(joined(top, above), beside), {{{100, 0}, {100, 60}}, {{200, 0}, {200, 60}}})})
        for (const auto &shape : build(page).shapes) {
            double eased = 0;
            for (const ElementPtr &side : shape->finishedOutline)
                eased += side->edgeStyle == kEased ? side->linearLength() : 0;
            const Point middle = shape->origin();
            // The middle of a piece tells which it is. Above y = 60 lies the one with 300 of eased
            // side, beyond x = 300 the one with 60, and what is left belongs to the top, with
            // none.
            EXPECT_NEAR(eased, middle.y > 60 ? 300 : middle.x > 300 ? 60 : 0, 0.1);
        }
}

// A seam between two pieces that were drawn whole has to appear on both of them, for the length
// they share and no more. Each case is built in 30 orders, as the sides of both pieces and the
// seam compete for the same spot.
TEST(TouchingPieces, BothHaveTheSeamAlongTheirCommonSideAsFarAsItReaches)
{
    const ElementList top = rectangle(0, 0, 300, 60), beside = rectangle(300, 0, 400, 60),
                      below = rectangle(0, -170, 60, 0);
    ElementList ended = rectangle(300, 0, 400, 60),
                apart = closed({{300.1f, 0}, {300, 60}, {400, 60}, {400, 0}});
    // Here no seam element is drawn at all. The style of one side has to be enough to give both
    // pieces a seam and to make them parts of one group.
    ended[0]->edgeStyle = kSeamEdge;
    // The piece below the top touches 60 of its 300, so both get 60 of seam. Of three pieces the
    // long one has 300, and the two above share it as 140 and 160. A sink from y = 10 to 50 leaves
    // 60 - 40 = 20 on each piece, whether it lies across the seam or ends there.
    const struct {
        const char *name;
        ElementList page;
        Lengths seams; // along each piece, the shortest first
    } cases[]
        = {{"drawn over it", cut(joined(top, beside), {{{300, 0}, {300, 60}}}), {60, 60}},
           {"along a part of a longer side", cut(joined(top, below), {{{60, 0}, {0, 0}}}), {60, 60}},
           {"as the style of one side", joined(top, ended), {60, 60}},
           {"askew and a millimetre apart", cut(joined(top, apart), {{{300, 0}, {300.1f, 60}}}), {60, 60}},
           {"for a side that was drawn for one of them only, all measured a little askew",
            cut(joined(
                    closed({{0, -0.02f}, {0, 59.97f}, {165, 60}, {165, -0.05f}}),
                    chain({{-0.04f, 60.03f}, {0, 170}, {53.05f, 170}, {53, 60.05f}})),
                {{{52.95f, 60.03f}, {0.03f, 59.95f}}}),
            {53, 53}},
           {"of three pieces",
            cut(joined(joined(top, rectangle(0, 60, 140, 120)), rectangle(140, 60, 300, 120)),
                {{{0, 60}, {300, 60}}}),
            {140, 160, 300}},
           {"with a sink across it",
            cut(joined(joined(top, beside), rectangle(270, 10, 330, 50)), {{{300, 0}, {300, 60}}}),
            {20, 20}},
           {"with a sink that ends there",
            cut(joined(joined(top, beside), rectangle(270, 10, 300, 50)), {{{300, 0}, {300, 60}}}),
            {20, 20}}};
    for (const auto &[name, page, seams] : cases)
        for (unsigned seed = 0; seed < 30; ++seed) {
            SCOPED_TRACE(testing::Message() << name << ", order " << seed);
            const BuildResult built = build(seed ? redrawn(page, seed) : page);
            std::vector<double> found;
            for (const auto &shape : built.shapes) {
                // One sum for each piece, because a sink can leave its seam in two parts, 10 below
                // and 10 above. The sides without a seam must all have kept their eased style.
                found.push_back(0);
                for (const ElementPtr &side : shape->finishedOutline)
                    if (side->edgeStyle == kSeamEdge)
                        found.back() += side->length();
                    else
                        EXPECT_EQ(side->edgeStyle, kEased);
                EXPECT_TRUE(shape->isSplitSeamedShape());
                EXPECT_EQ(shape->splitSeamedShapeUuid, built.shapes[0]->splitSeamedShapeUuid);
            }
            // The pieces come in any order, so the sums are sorted as the expected ones are,
            // shortest first.
            std::sort(found.begin(), found.end());
            EXPECT_THAT(found, testing::Pointwise(testing::DoubleNear(0.2), seams));
        }
}

TEST(TouchingPieces, MayHaveASeamAsTheirLastSide)
{
    // This top has no drawn side at its right end. The seam there is what closes it, so it must be
    // taken as a side and not as a cut.
    const ElementList top = cut(chain({{200, 60}, {0, 60}, {0, 0}, {200, 0}}), {{{200, 0}, {200, 60}}});
    // The neighbours cover 100 x 60, 200 x 10 and 180 x 10. The last one runs from 50 to 230,
    // which is 30 past the end of the top.
    const std::pair<ElementList, double> neighbours[]
        = {{cut(chain({{200, 60}, {300, 60}, {300, 120}, {200, 120}}), {{{200, 60}, {200, 120}}}), 6000},
           {rectangle(0, 60, 200, 70, kWall), 2000},
           {rectangle(50, 60, 230, 70, kWall), 1800}};
    for (const auto &[neighbour, area] : neighbours)
        for (unsigned seed = 0; seed < 10; ++seed) {
            SCOPED_TRACE(testing::Message() << area << ", order " << seed);
            std::vector<double> areas;
            for (const auto &piece : build(redrawn(joined(top, neighbour), seed)).shapes)
                areas.push_back(std::round(materialArea(*piece)));
            EXPECT_THAT(areas, testing::UnorderedElementsAre(12000, area));
        }
}

TEST(TouchingPieces, AGapBetweenTheirSidesIsNoOpeningInOneLargePiece)
{
    // Three treads of about 100 x 30, one above the other, each measured with its own sides. Near
    // y = 30 and y = 60 the two lines of a joint are a millimetre or so apart. If the space
    // between them were taken for an opening, one piece of about 9000 would come out instead of
    // three of 3000.
    const ElementList treads = styled(
        {line(50.34f, 30.11f, 100.16f, 30.25f), line(0.22f, 30.03f, 50.34f, 30.12f),
         line(0.12f, 29.99f, 0.23f, 0), line(100.14f, 0.29f, 0.26f, 0.01f), line(0, 60.14f, 100.11f, 60.25f),
         line(0.22f, 30.14f, 0.04f, 60.13f), line(100.16f, 30.25f, 0.18f, 30.01f),
         line(99.95f, 90.22f, 100.09f, 60.37f), line(0.03f, 90.1f, 0.14f, 60.03f),
         line(99.97f, 60.36f, 0.16f, 60.08f), line(100.22f, 0.23f, 100.18f, 30.39f),
         line(100.2f, 30.23f, 100.04f, 60.3f), line(100, 90.33f, 0.01f, 90.01f)},
        kEased);
    for (unsigned seed = 0; seed < 10; ++seed) {
        const BuildResult built = build(redrawn(treads, seed));
        ASSERT_EQ(built.shapes.size(), 3u) << seed;
        for (const auto &shape : built.shapes)
            EXPECT_NEAR(materialArea(*shape), 3000, 10) << seed;
    }
}

TEST(
    TouchingPieces, KeepTheirStylesWhereUnevenEndsLieCloserToThoseOfTheNeighbour) // drawn one after the other
{
    // The generator starts from its fixed default seed, so a page that fails is met again in the
    // next run.
    std::mt19937 random;
    std::uniform_real_distribution<float> uneven(-0.05f, 0.05f);
    for (int i = 0; i < 100; ++i) {
        // The upper side of the top and the lower side of the strip lie on each other at y = 60.
        // Moving every end by up to 0.05 can bring the end of one piece nearer to the neighbour's
        // line than to its own, which is what could mix up the styles.
        ElementList page = rectangle(0, 0, 300, 60, kWall);
        add(page, rectangle(0, 60, 300, 70, kEased));
        for (const ElementPtr &side : page) {
            side->setStart(side->start().moved(uneven(random), uneven(random)));
            side->setEnd(side->end().moved(uneven(random), uneven(random)));
        }
        for (const auto &shape : build(page).shapes)
            for (const ElementPtr &side : shape->finishedOutline)
                EXPECT_EQ(side->edgeStyle, shape->origin().y > 60 ? kEased : kWall) << i;
    }
}

TEST(TouchingPieces, KeepTheirSizeHoweverFarApartTheirCommonSideWasMeasured)
{
    // Draws a rectangle that was measured with an error: shifted as a whole, and with one corner
    // open and another overrun. With a gap of 0.4 and no shift, the left side starts at (0, 0.4)
    // instead of (0, 0), and the lower side starts at (300.4, 0) instead of (300, 0).
    const auto measured = [](float left, float bottom, float right, float top, float shiftX, float shiftY,
                             float gap) { // the left side starts too late, and its neighbours go too far
        const float l = left + shiftX, b = bottom + shiftY, r = right + shiftX, t = top + shiftY;
        return joined(chain({{l, b + gap}, {l, t}, {r, t}, {r, b}}), chain({{r + gap, b}, {l, b}}));
    };
    // Two gaps, five shifts in x and four in y make 40 pages, each built in 10 orders. Since the
    // shifts run from -0.8 to 0.6, the neighbours overlap the top in some pages and stay clear of
    // it in others.
    for (const float gap : {0.f, 0.4f})
        for (const float x : {-0.7f, -0.3f, 0.f, 0.2f, 0.5f})
            for (const float y : {-0.8f, -0.4f, 0.2f, 0.6f}) {
                ElementList page = measured(0, 0, 300, 60, 0, 0, gap);
                add(page, measured(0, 60, 300, 70, x, y, gap)); // its splash
                add(page, measured(300, 0, 400, 60, x, y, 0));
                // Its left side leans by y over a height of 30, which takes a triangle of 15 * y
                // off the 100 x 30. For y = -0.8 the piece has 3012, for 0.6 it has 2991.
                add(page, closed({{300, 60}, {300 + y, 90}, {400, 90}, {400, 60}})); // askew
                for (unsigned seed = 0; seed < 10; ++seed) {
                    SCOPED_TRACE(testing::Message() << gap << ' ' << x << ' ' << y << ' ' << seed);
                    std::vector<double> areas;
                    for (const auto &shape : build(seed ? redrawn(page, seed) : page).shapes)
                        areas.push_back(materialArea(*shape));
                    // Each piece must keep the size with which it was measured. A side taken over
                    // from the neighbour would show at once, as a shift of 0.2 along 300 is
                    // already 60, against a tolerance of 0.5.
                    ASSERT_THAT(
                        areas,
                        testing::UnorderedPointwise(
                            testing::DoubleNear(0.5), {3000 - 15. * y, 3000., 6000., 18000.}));
                }
            }
}

// A page of 6 x 6 tiles. The 16 inner ones have neighbours on all four sides, so every line of
// theirs is doubled by another tile. None of them may be dropped as a repetition or taken for an
// opening between the others.
TEST(TouchingPieces, StayWhenAllTheirSidesLieOnThoseOfNeighbours)
{
    ElementList tiles;
    for (int row = 0; row < 6; ++row)
        for (int column = 0; column < 6; ++column) {
            // The remainders run from 0 to 4 and from 0 to 3, so a tile is moved by up to 0.08 to
            // the right and 0.09 upwards. The pattern is the same in each run, but differs between
            // neighbours, so that their sides do not coincide exactly.
            const float x = float(column) * 40 + float((7 * row + column) % 5) * 0.02f,
                        y = float(row) * 40 + float((row + 3 * column) % 4) * 0.03f;
            add(tiles, rectangle(x, y, x + 40, y + 40));
        }
    EXPECT_EQ(build(tiles).shapes.size(), 36u);
}

TEST(TouchingPieces, StayApartWhereSeveralMeetInUnevenCorners) // any of their sides might go together
{
    std::mt19937 random;
    // Two ends that belong at one corner can come to lie up to 0.14 apart in x and in y. At an
    // inner corner four tiles meet with eight ends, from which a wrong outline could easily be put
    // together.
    std::uniform_real_distribution<float> uneven(-0.07f, 0.07f);
    for (unsigned seed = 0; seed < 100; ++seed) {
        // The tiles are made anew for each seed, since their ends are then moved in place. The
        // generator runs on, so each seed also gets other offsets.
        ElementList tiles;
        for (int i = 0; i < 20; ++i) {
            // Five tiles in a row and four rows. The division for y is one of integers, so tile 7
            // stands in column 2 of row 1, at (100, 40).
            const float x = float(i % 5) * 50, y = float(i / 5) * 40;
            add(tiles, rectangle(x, y, x + 50, y + 40));
        }
        for (const ElementPtr &side : tiles) {
            side->setStart(side->start().moved(uneven(random), uneven(random)));
            side->setEnd(side->end().moved(uneven(random), uneven(random)));
        }
        EXPECT_EQ(build(redrawn(tiles, seed)).shapes.size(), 20u) << seed;
    }
}

TEST(TouchingPieces, StayApartAlongACurve) // each drawn whole, its sides a little off
{
    // The circle is split where it meets x = 100: 34 * cos(118.07 degrees) is -16, and 116 - 16 =
    // 100. Its left arc also serves as the hollow end of the top, so the round piece fits into it
    // exactly.
    const ElementList round
        = styled({arc(116, 30, 34, 118.07, 241.93), arc(116, 30, 34, 241.93, 118.07)}, kEased),
        hollow = joined(chain({{100, 0}, {0, 0}, {0, 60}, {100, 60}}), {round[0]}),
        halfRound = styled({line(100, 0, 100, 60), arc(100, 30, 30, -90, 90)}, kEased);
    // The circle covers pi * 34 * 34 = 3632. The hollow top loses the part of it left of x = 100,
    // about 770, and keeps 5230. In the second case the half circle has pi * 30 * 30 / 2 = 1414.
    const struct {
        ElementList page;
        std::vector<double> areas;
    } cases[] = {
        {joined(hollow, round), {3632, 5230}}, {joined(rectangle(0, 0, 100, 60), halfRound), {1414, 6000}}};
    std::mt19937 random;
    std::uniform_real_distribution<float> uneven(-0.1f, 0.1f);
    for (const auto &[page, expected] : cases)
        for (unsigned seed = 0; seed < 100; ++seed) {
            const ElementList drawn = redrawn(page, seed);
            for (const ElementPtr &side : drawn)
                side->offset(uneven(random), uneven(random));
            std::vector<double> areas;
            for (const auto &shape : build(drawn).shapes)
                areas.push_back(materialArea(*shape));
            // The tolerance of 30 leaves room for the moved sides. It is still far below what a
            // piece would gain or lose if the space between the two curves were given to the wrong
            // one.
            EXPECT_THAT(areas, testing::UnorderedPointwise(testing::DoubleNear(30), expected)) << seed;
        }
}

TEST(TouchingPieces, WhatABowedSideLeavesOpenBesideAStraightOneIsNone)
{
    // Three pieces above one another, with joints near y = 143 and y = 268. The lower side of the
    // middle one is an arc whose highest point is -67.42 + 213.20 = 145.78, while the side it
    // faces runs straight at about 143. The space between them, 2.7 at its widest, must count
    // neither as a piece of its own nor as an opening.
    const ElementList page = styled(
        {line(-68.937f, 0.01f, -69.097f, 142.946f), line(-69.099f, 0.036f, -0.013f, 0.052f),
         line(0.061f, 0.099f, -0.03f, 142.958f), arc(-4430.605f, 359.569f, 4431.476f, 358.8164, 1.0904),
         arc(-34.257f, 1441.145f, 997.683f, 268.0064, 271.9666), line(-68.954f, 443.907f, -68.911f, 268.025f),
         line(-0.063f, 267.928f, -68.908f, 268.026f), line(-0.063f, 267.945f, -0.007f, 142.969f),
         line(-0.019f, 268, -68.961f, 268.047f), arc(-1132.25f, 205.722f, 1065.071f, 356.6188, 3.3505),
         arc(-34.3f, -67.423f, 213.204f, 80.7537, 99.3595), line(-0.03f, 142.998f, -69.098f, 143.089f)},
        kEased);
    // These three are the left sides of the pieces. The index is converted because the list is
    // subscripted with an unsigned number.
    for (const int wall : {0, 5, 9})
        page[size_t(wall)]->edgeStyle = kWall;
    EXPECT_EQ(build(page).shapes.size(), 3);
}

TEST(TouchingPieces, AHalfRoundOneThatWasMeasuredTwiceIsOne)
{
    // A straight back and a shallow curve, each drawn twice. The two curves have different centres
    // and radii but both reach down to about y = -11.5, since 195.22 - 206.73 = -11.51 and 194.62
    // - 206.14 = -11.52. The slits between the readings must not become pieces.
    const ElementList page = styled(
        {line(136.67f, 0.06f, 0.23f, 0.17f), arc(68.14f, 195.22f, 206.73f, 250.788, 289.338),
         line(0, 0.12f, 136.67f, 0.08f), arc(68.46f, 194.62f, 206.14f, 250.61, 289.324)},
        kEased);
    for (unsigned seed = 0; seed < 30; ++seed)
        EXPECT_EQ(build(redrawn(page, seed)).shapes.size(), 1u) << seed;
}

TEST(TouchingPieces, StayApartInRowsWhoseJointsDoNotMeet) // where long sides lie over two others each
{
    // Two rows of two tops each, with the joint of the lower row and that of the upper row at
    // different places. With 255 and 316, the upper left top lies over all of the lower left one
    // and 61 of the next.
    const auto rows = [](float joint, float otherJoint) {
        const ElementList lower = joined(rectangle(0, 0, joint, 84), rectangle(joint, 0, 400, 84));
        return joined(lower, joined(rectangle(0, 84, otherJoint, 300), rectangle(otherJoint, 84, 400, 300)));
    };
    // Joints so near each other may be taken for one, and a small chamfer there for a gap.
    ElementList chamfered = joined(rectangle(0, 60, 66, 236), rectangle(66, 0, 114, 236));
    // The corner of this top is cut off by 0.4 in both directions, at the very place where it
    // meets two others.
    add(chamfered, closed({{0, 0}, {0, 60}, {65.6f, 60}, {66, 59.6f}, {66, 0}}));
    add(chamfered, rectangle(114, 0, 300, 236));
    // The joints at 160 and 162 are just 2 apart, which is the case in which a corner of one row
    // is easily taken for that of the other.
    for (const ElementList &tops : {rows(255, 316), rows(160, 162), chamfered})
        for (unsigned seed = 0; seed < 100; ++seed)
            EXPECT_EQ(build(redrawn(tops, seed)).shapes.size(), 4u) << tops.size() << ' ' << seed;
}

TEST(TouchingPieces, AreEachCutOnceWhenSomeOfThemCloseByThemselves)
{
    // Some of these pieces are closed outlines and share lines or ends with others that were
    // measured apart. The first page holds pieces of about 107 x 60, 107 x 10 and 107 x 20, the
    // second a top of 298 x 60 with a strip of 12.7 along its back and another at its left end. A
    // piece that is cut out twice, or together with its neighbour, gives another list of areas.
    const struct {
        ElementList page;
        std::vector<double> areas;
    } cases[]
        = {{{line(106.878f, 69.821f, 106.878f, 59.575f), line(-0.076f, 90.044f, -0.076f, 70.292f),
             line(106.878f, 59.575f, -0.014f, 59.575f), line(-0.223f, 60, 106.892f, 60),
             line(0, 60.272f, 0, -0.424f), line(-0.014f, 69.575f, 106.878f, 69.575f),
             line(106.892f, 0, 106.892f, 59.745f), line(107.066f, 70.044f, 0.06f, 70.044f),
             line(106.816f, 70.298f, 106.816f, 90.044f), line(-0.076f, 90.044f, 106.816f, 90.044f),
             line(106.892f, 0, 0, 0), line(-0.014f, 69.575f, -0.014f, 59.575f)},
            {1069, 2138, 6413}},
           {{line(-0.875f, 59.994f, -1.06f, 72.692f), line(-1.06f, 72.692f, 296.661f, 77.03f),
             line(296.661f, 77.03f, 296.846f, 64.332f), line(296.846f, 64.332f, -0.875f, 59.994f),
             line(296.84f, 64.325f, -0.957f, 60.014f), line(0.001f, -0.05f, -12.699f, -0.185f),
             line(-0.65f, 60.045f, -0.081f, -0.006f), line(-12.699f, -0.185f, -13.34f, 59.811f),
             line(-13.34f, 59.811f, -0.64f, 59.947f), line(-0.64f, 59.947f, 0.001f, -0.05f),
             line(296.872f, 64.217f, 297.723f, 4.223f), line(297.723f, 4.223f, 0, 0),
             line(0, 0, -0.851f, 59.994f), line(-0.851f, 59.994f, 296.872f, 64.217f)},
            {762, 3782, 17865}}};
    // The pages are built as they stand and not redrawn, so the order of the lines is a part of
    // the case.
    for (const auto &[page, expected] : cases) {
        std::vector<double> areas;
        for (const auto &shape : build(styled(page, kEased)).shapes)
            areas.push_back(materialArea(*shape));
        EXPECT_THAT(areas, testing::UnorderedPointwise(testing::DoubleNear(30), expected));
    }
}

TEST(TouchingPieces, LinesThatLeadAcrossTogetherAreNotLeftLyingOnAPiece) // they were to part it
{
    // The two lines that rise from about y = 30 to 34.5 are all that parts the first tread from
    // the second. The right side of both treads is a single line, from y = 4.55 to 64.49, so the
    // outline closes around the two of them without these lines.
    const ElementList treads = styled(
        {line(102.61f, 34.51f, 2.64f, 30), line(104.05f, 4.61f, 4.06f, 0.09f),
         line(1.4f, 60.04f, 29.82f, 61.26f), line(29.82f, 61.26f, 101.32f, 64.39f),
         line(2.68f, 29.89f, 102.59f, 34.59f), line(101.15f, 64.41f, 99.82f, 94.36f),
         line(61.07f, 62.66f, 101.2f, 64.56f), line(1.38f, 59.85f, 61.07f, 62.67f),
         line(4.02f, 0, 2.66f, 29.98f), line(103.94f, 4.55f, 101.27f, 64.49f),
         line(0, 89.92f, 99.92f, 94.42f), line(2.79f, 29.92f, 1.33f, 59.89f), line(1.34f, 59.88f, 0.07f, 90)},
        kEased);
    // The page has to be refused. Taking both treads as one and dropping the lines between them
    // would give a piece of double size without a word to the user.
    const BuildResult built = build(treads);
    ASSERT_EQ(built.errors.size(), 1u);
    EXPECT_EQ(built.errors[0].error, "ShapeBuilder_ExtraElementsFound");
}

TEST(SeamedPages, ASeamCutsTheTopOnlyWhereItEndsAtTheSideOfItsSplashPieces)
{
    // The splash piece is 300.8 x 10.2 = 3068 and its lower side lies at 59.8. The seam ends at
    // 59.79, so it stops at the side of the splash and not at the back of the top, which is at 60.
    const ElementList oneSplash // that lies two millimetres over the top
        = cut(
            joined(rectangle(0, 0, 300, 60), rectangle(-0.4f, 59.8f, 300.4f, 70)),
            {{{100, 0.1f}, {100, 59.79f}}});
    // At y = 60 the side of the top and those of both splash pieces lie on each other, and the
    // line between the splash pieces is there twice. The splash pieces have 140 x 10 and 160 x 10.
    const ElementList twoSplashes = cut( // in an order in which each end could belong to any of them
        styled(
            {line(140, 60, 140, 70), line(0, 60, 140, 60), line(300, 70, 140, 70), line(140, 60, 140, 70),
             line(140, 60, 300, 60), line(300, 0, 0, 0), line(0, 0, 0, 60), line(300, 0, 300, 60),
             line(300, 70, 300, 60), line(300, 60, 0, 60), line(0, 70, 140, 70), line(0, 60, 0, 70)},
            kEased),
        {{{100, -0.03f}, {100, 60.02f}}});
    // Collects area and seam flag of each piece in sorted order, so the expected pairs can be
    // listed from the smallest on, whatever the order of the shapes. The flag shows that the seam
    // parts the top and leaves the splash pieces out of the group.
    const auto piecesOf = [](const ElementList &page) {
        std::multiset<std::pair<long, bool>> pieces;
        for (const auto &shape : build(page).shapes)
            pieces.emplace(std::lround(materialArea(*shape)), shape->isSplitSeamedShape());
        return pieces;
    };
    using testing::Pair;
    EXPECT_THAT(
        piecesOf(oneSplash), testing::ElementsAre(Pair(3068, false), Pair(6000, true), Pair(12000, true)));
    EXPECT_THAT(
        piecesOf(twoSplashes),
        testing::ElementsAre(Pair(1400, false), Pair(1600, false), Pair(6000, true), Pair(12000, true)));
}

TEST(SeamedPages, ASeamThatEndsOnAnotherIsNoSide) // though it leads on along one
{
    // The first seam runs down from the inner corner, the second from the left wall to that
    // corner. The third repeats the first and then goes on upwards along the inner side of the
    // L-shape as far as y = 240. That last stretch must not turn the part below the corner into a
    // side.
    const ElementList page = cut(
        lShape(),
        {{{65.1f, 65.02f}, {64.94f, 0.12f}}, // drawn again by the last
         {{0.07f, 64.9f}, {65.07f, 65}},
         {{64.86f, 0.12f}, {64.95f, 240.06f}}});
    for (unsigned seed = 0; seed < 10; ++seed) {
        std::vector<double> areas;
        for (const auto &shape : build(seed ? redrawn(page, seed) : page).shapes)
            areas.push_back(materialArea(*shape));
        // The two cuts leave 65 x 175 = 11375, 135 x 65 = 8775 and the square of 65 x 65 = 4225 in
        // the corner. The tolerance of 20 allows for seams that are a millimetre or so off.
        EXPECT_THAT(areas, testing::UnorderedPointwise(testing::DoubleNear(20), {11375., 8775., 4225.}))
            << seed;
    }
}

TEST(SeamedPages, SeamsThatMeetJustBeforeAWallCutTheTopAndItsSplashPiece)
{
    // The first seam ends at 59.95, just before the wall at 60, and the second goes on from there
    // through the splash piece to 69.9. The first has to part the top and the second the splash.
    const ElementList page = cut(
        joined(rectangle(0, 0, 300, 60), closed({{0, 60}, {0, 70}, {300, 70}, {300, 60}}, kSplashEdge)),
        {{{100, 0.1f}, {100, 59.95f}}, {{100, 59.95f}, {100, 69.9f}}});
    for (unsigned seed = 0; seed < 10; ++seed) {
        // Sorts the areas by the id of their group. Top and splash piece must form two groups,
        // since a piece of the one has no seam in common with a piece of the other.
        std::map<QString, std::multiset<long>> seamed;
        for (const auto &shape : build(seed ? redrawn(page, seed) : page).shapes)
            seamed[shape->splitSeamedShapeUuid].insert(std::lround(materialArea(*shape)));
        EXPECT_EQ(seamed.size(), 2u);
        // The ids say nothing about which group is which, so each may be either the top with 100 x
        // 60 and 200 x 60, or the splash piece with 100 x 10 and 200 x 10.
        for (const auto &[id, areas] : seamed)
            EXPECT_THAT(
                areas, testing::AnyOf(testing::ElementsAre(6000, 12000), testing::ElementsAre(1000, 2000)));
    }
}

TEST(SeamedPages, ASeamMayEndAtASmallRoundingOfADiagonalCorner) // of hardly more than what the saw leaves
{
    ElementList page = closed({{0, 0}, {300, 0}, {300, 55}, {85, 55}, {55, 85}, {55, 300}, {0, 300}});
    // Rounds the corner at (55, 85), between the diagonal and the upright side, with a radius of
    // 0.5. The middles of both sides tell on which part of each line the rounding belongs.
    const auto rounding = createRadiusFillet(*page[3], page[3]->mid(), *page[4], page[4]->mid(), 0.5f);
    rounding->setEdgeStyle(kEased);
    // Of the two ends of the rounding, this is the one on the diagonal, found as the nearer to its
    // middle. That way it does not matter in which direction the arc runs.
    const Point atDiagonal
        = geometry::findClosestPointToPoints(page[3]->mid(), rounding->start(), rounding->end());
    page.push_back(seam({{0, 85}, atDiagonal}));
    page.push_back(rounding);
    for (unsigned seed = 0; seed < 10; ++seed) {
        // The seam from the left wall must part the page into two pieces, without being refused as
        // too short or too long.
        const BuildResult built = build(seed ? redrawn(page, seed) : page);
        EXPECT_THAT(built.errors, testing::IsEmpty()) << seed;
        EXPECT_EQ(built.shapes.size(), 2u) << seed;
    }
}

TEST(SeamedPages, ASinkThatJustReachesOverTheSeamIsCutOutOfASmallTopThere) // unlike a range of the splash
{
    // The second top is small, 40 x 60. The splash consists of two strips of 150 x 10 behind a top
    // of 300.
    const ElementList tops = joined(rectangle(0, 0, 250, 60), rectangle(250, 0, 290, 60)),
                      splash = joined(rectangle(0, 60, 150, 70), rectangle(150, 60, 300, 70));
    // The sink reaches 4 past the seam at 250 and is cut out of both tops: 15000 - 71 * 40 = 12160
    // and 2400 - 4 * 40 = 2240. The range goes through the whole depth and 0.8 into the splash. It
    // leaves two tops of 112 x 60 = 6720, but the strips keep their full 1500.
    const std::pair<ElementList, std::vector<double>> cases[]
        = {{cut(joined(tops, rectangle(179, 10, 254, 50)), {{{250, 0}, {250, 60}}}), {12160, 2240}},
           {cut(joined(joined(rectangle(0, 0, 300, 60), splash), rectangle(112, -3, 188, 60.8f)),
                {{{150, 60}, {150, 70}}}),
            {6720, 6720, 1500, 1500}}};
    for (const auto &[page, expected] : cases)
        for (unsigned seed = 0; seed < 10; ++seed) {
            std::vector<double> areas;
            for (const auto &shape : build(seed ? redrawn(page, seed) : page).shapes)
                areas.push_back(materialArea(*shape));
            EXPECT_THAT(areas, testing::UnorderedPointwise(testing::DoubleNear(1), expected)) << seed;
        }
}

TEST(BrokenPages, NameThePlace)
{
    // Adds lines to a copy of the page, so the cases can all start from the same top.
    const auto with = [](ElementList page, const ElementList &more) {
        add(page, more);
        return page;
    };
    const ElementList top = rectangle(0, 0, 300, 60);
    // One page for each way in which a page is refused, with the key of the message and the points
    // it has to name. Points count as often as they are reported: the diagonal from corner to
    // corner names both ends twice. The seams show the other side of a limit in the table above:
    // one that ends at 58.5 of 60 is extended there, while one that ends at 50 is an error here.
    const struct {
        ElementList page;
        const char *error;
        Points places;
    } cases[] = {
        {closed(
             {{0, 0}, {150, 0}, {150, 60}, {100, 60}, {100, -20}, {-20, -20}, {-20, 60}, {0, 60}}), // a notch
                                                                                                    // too
                                                                                                    // deep
         "ShapeBuilder_PossibleMissingSeams",
         {{100, 0}}},
        {closed( // two pieces in one, side by side
             {{0, 0}, {0, 60}, {150, 60}, {150, 2}, {150.4f, 1}, {150.4f, 60}, {300, 60}, {300, 0}}),
         "ShapeBuilder_PossibleMissingSeams",
         {{150, 60}}},
        {with(top, chain({{400, 0}, {400, 50}})), "ShapeBuilder_ExtraElementsFound", {{400, 0}, {400, 50}}},
        {with(top, chain({{1e30f, 0}, {0, 1e30f}})),
         "ShapeBuilder_ExtraElementsFound",
         {{1e30f, 0}, {0, 1e30f}}},
        {with(top, chain({{0, 0}, {300, 60}})),
         "ShapeBuilder_PossibleMissingSeams",
         {{0, 0}, {0, 0}, {300, 60}, {300, 60}}},
        {with(
             top,
             chain({{100, 0}, {100, 40}, {160, 40}, {160, 0}})), // the front edge leads on below the sink
         "ShapeBuilder_ExtraElementsFound",
         {{100, 0}, {100, 40}, {100, 40}, {160, 40}, {160, 40}, {160, 0}}},
        {with(top, chain({{100, 0.1f}, {150, 59.9f}})),
         "ShapeBuilder_ExtraElementsFound",
         {{100, 0.1f}, {150, 59.9f}}},
        {with(top, {seam({{400, 0}, {400, 50}})}), "ShapeBuilder_ExtraElementsFound", {{400, 0}, {400, 50}}},
        {with(top, {seam({{100, 0}, {100, 50}})}), "ShapeBuilder_CheckForSeamUndershoot", {{100, 50}}},
        {with(with(top, circle({100, 30}, 6)), {seam({{100, 36}, {100, 60}})}), // parts nothing
         "ShapeBuilder_CheckForSeamUndershoot",
         {{100, 36}, {100, 60}}},
        {with(with(top, rectangle(100, 20, 160, 40)), {seam({{120, 0}, {160, 40}})}), // into a sink
         "ShapeBuilder_CheckForSeamUndershoot",
         {{120, 0}, {160, 40}}},
        {with(top, {seam({{100, 0}, {100, 70}})}), "ShapeBuilder_CheckForSeamOvershoot", {{100, 70}}},
        {with(top, chain({{100, -10}, {200, 70}}, kWall)),
         "ShapeBuilder_ExtraElementsFound",
         {{100, -10}, {200, 70}}},
        {with(with(top, chain({{100, -10}, {200, 70}}, kWall)), chain({{100, 70}, {200, -10}}, kWall)),
         "ShapeBuilder_CrossingOut",
         {{100, -10}, {200, 70}, {100, 70}, {200, -10}}}};
    for (const auto &[page, error, places] : cases)
        for (unsigned seed = 0; seed < 10; ++seed) {
            const BuildResult built = build(seed ? redrawn(page, seed) : page);
            // One error and no more is wanted, even where several lines are in the way, because
            // errors[0] is all that is looked at below. Its places have to cover all of them.
            ASSERT_EQ(built.errors.size(), 1u) << error;
            EXPECT_EQ(built.errors[0].error, error);
            // A page with an error yields no pieces at all, not even those that could be built.
            EXPECT_THAT(built.shapes, testing::IsEmpty());
            // The points are turned into pairs, which the matcher can compare and print without
            // further help. The huge coordinates of 1e30 have to come through unchanged.
            std::vector<std::pair<float, float>> expected, found;
            for (const Point place : places)
                expected.emplace_back(place.x, place.y);
            for (const Point place : built.errors[0].locations)
                found.emplace_back(place.x, place.y);
            // The order of the places may change from seed to seed, but none may be missing, left
            // over or named more often than expected.
            EXPECT_THAT(found, testing::UnorderedElementsAreArray(expected)) << error;
        }
}
