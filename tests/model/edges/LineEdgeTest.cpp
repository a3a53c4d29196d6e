/*
 * Builds edges out of loose lines, arcs and seams and checks what is derived from them: their
 * ends, overlaps, meeting points, styles and lengths per style. createLineEdgeFromElements comes
 * first in the edge tests, because start and end are worked out from the elements and not given.
 * The later tests cover what is drawn along an edge, such as offset lines beside a piece and
 * labels that must not overlap. Elements are shared pointers, so an edge and the test see the same
 * objects unless the edge is cloned.
 */
#include "core/ExpectPoint.h"
#include "core/Polygon.h"
#include "model/edges/EdgeAdornments.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/elements/DropInElement.h"
#include "model/elements/Make.h"
#include "model/elements/SeamLineElement.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

// Changes the element passed in and hands back the same pointer, so it can be used inside a list.
ElementPtr styled(ElementPtr element, int style)
{
    element->edgeStyle = style;
    return element;
}

LineEdge edge(ElementList elements)
{
    return createLineEdgeFromElements(std::move(elements));
}

} // namespace

TEST(LineEdge, RunsFromFreeEndToFreeEnd)
{
    // The lines are drawn in mixed directions. The joints at (50, 0) and (80, 0) belong to two
    // lines each, which leaves (0, 0) and (100, 0) as the free ends. A single line has no joint
    // and keeps its own direction.
    const LineEdge side = edge({line(50, 0, 0, 0), line(50, 0, 80, 0), line(100, 0, 80, 0)});
    EXPECT_TRUE(samePoint(side.start, {0, 0}));
    EXPECT_TRUE(samePoint(side.end, {100, 0}));
    EXPECT_EQ(side.edgeLength(), 100);
    EXPECT_TRUE(samePoint(edge({line(50, 0, 0, 0)}).start, {50, 0}));

    // The two points may come in reverse order, and each may be off by a little: 0.158 passes,
    // 0.16 does not.
    EXPECT_TRUE(side.compareStartAndEndPointsAreSame({100.158f, 0}, {0, 0}));
    EXPECT_FALSE(side.compareStartAndEndPointsAreSame({100.16f, 0}, {0, 0}));
    EXPECT_EQ(side.longestLineElement(), side.elements[0]);
    EXPECT_EQ(side.findClosestElementTo({50, 0}), side.elements[0]) << "the first of two";
    // An arc is no candidate, so without a line the answer is null.
    EXPECT_FALSE(edge({arc(0, 0, 5, 0, 90)}).longestLineElement());

    LineEdge above = side;
    above.refDrawPoint = {30, 1};
    // The point drawn 1 above the edge is mirrored across it to find the inside.
    EXPECT_TRUE(samePoint(above.findInsideReferencePoint(), {30, -1}));
    // A clone has elements of its own; moving and reversing it must leave the original in place.
    LineEdge copy = side.clone();
    copy.elements[0]->offset(5, 5);
    copy.reverse();
    EXPECT_TRUE(samePoint(copy.start, {100, 0}));
    EXPECT_TRUE(samePoint(side.elements[0]->start(), {50, 0}));
}

TEST(LineEdge, KnowsOverlapsAndTwins)
{
    const LineEdge side = edge({line(0, 0, 100, 0)});
    // Sharing a corner is judged by direction. A line at a right angle does not overlap, while the
    // one to (50, 20) leaves the corner at about 22 degrees and counts, although it touches the
    // edge just there.
    const struct {
        const char *name;
        ElementPtr other;
        bool isOverlapped;
    } cases[] = {
        {"a part", line(20, 0, 50, 0), true},
        {"the whole", line(-20, 0, 150, 0), true},
        {"backwards", line(100, 0, 0, 0), true},
        {"away from the corner", line(0, 0, 0, 50), false},
        {"back from the corner", line(0, 0, 50, 20), true},
        {"apart", line(0, 10, 100, 10), false},
    };
    for (const auto &c : cases)
        EXPECT_EQ(side.isLineEdgeOverlapped(edge({c.other})), c.isOverlapped) << c.name;

    const int seam = styles.getSeamEdgeStyle().styleId;
    const LineEdge cut = edge({styled(line(0, 0, 100, 0), seam)});
    // Twins may run in opposite directions but must carry the seam style. That is why the plain
    // edge is no twin even of itself.
    EXPECT_TRUE(cut.areLineEdgesIdenticalSplitBySeam(edge({styled(line(100, 0, 0, 0), seam)}), styles));
    EXPECT_FALSE(side.areLineEdgesIdenticalSplitBySeam(side, styles));
}

TEST(LineEdge, MeetsItsNeighbour)
{
    const LineEdge side = edge({line(0, 0, 60, 0), line(60, 0, 100, 0)});
    const LineEdge wall = edge({line(100, 0, 100, 30), line(100, 30, 100, 60)});
    const EdgeMeeting corner = side.findElementsThatIntersectBetweenEdges(wall);
    EXPECT_TRUE(samePoint(corner.point, {100, 0}));
    EXPECT_EQ(corner.element, side.elements[1]);
    EXPECT_EQ(corner.otherElement, wall.elements[0]);
    const auto seam = std::make_shared<SeamLineElement>();
    *seam->elements() = {line(30, 0, 30, 60)};
    // The elements were put in through the pointer, so the seam has to be finalized before its
    // ends can be used.
    seam->finalizeGeometry();
    const EdgeMeeting joint
        = edge({seam}).findElementsThatIntersectBetweenEdges(edge({line(0, 90, 50, 90), line(0, 0, 60, 0)}));
    // The seam would also cross the first line at (30, 90) if it were longer. The real contact
    // with the second line at (30, 0) takes precedence over that, whatever the order in the list.
    EXPECT_TRUE(samePoint(joint.point, {30, 0}));
    const EdgeMeeting far = side.findElementsThatIntersectBetweenEdges(edge({line(120, 10, 120, 60)}));
    // Neither edge reaches the other here, so both are extended to find the point.
    EXPECT_TRUE(samePoint(far.point, {120, 0}));

    auto angle = *as<LineElement>(side.elements[1])->findAcuteAngle(*as<LineElement>(wall.elements[0]), 1);
    // The angle was made from two single lines; this call finds them again among the elements of
    // the whole edges.
    angle.setIntersectedElements(side, wall);
    EXPECT_EQ(angle.intersectedElement1, side.elements[1]);
    EXPECT_EQ(angle.intersectedElement2, wall.elements[0]);
}

TEST(EdgeAdornments, TellStylesOfEdges)
{
    const auto of = [](float length, int style) { return styled(line(0, 0, length, 0), style); };
    // Lengths are added up per style: 4 + 7 = 11 for style 5 beats 10 for style 3. In a tie of 10
    // to 10 the style met first stays.
    EXPECT_EQ(getMainEdgeStyleFromElements({of(10, 3), of(4, 5), of(7, 5)}, styles, true), 5);
    EXPECT_EQ(getMainEdgeStyleFromElements({of(10, 3), of(5, 5), of(5, 5)}, styles, true), 3) << "a tie";
    // The arc turns the answer into 0, even though its 7.85 is shorter than the line of style 3.
    EXPECT_EQ(getMainEdgeStyleFromElements({of(10, 3), arc(0, 0, 5, 0, 90)}, styles, true), 0);
    EXPECT_EQ(getMainEdgeStyleFromElements({}, styles, false), 0);

    const auto runs = splitLineEdgeByEdgeStyle(edge(
        {styled(line(0, 0, 1, 0), 2), styled(line(1, 0, 2, 0), 2), styled(line(2, 0, 3, 0), 4),
         styled(line(3, 0, 4, 0), 2)}));
    // Neighbours of equal style join into one run. Style 2 returns after style 4 and forms a third
    // run instead of being added to the first, since a run has to be continuous.
    ASSERT_EQ(runs.size(), 3u);
    EXPECT_TRUE(samePoint(runs[0].end, {2, 0}));
    EXPECT_EQ(runs[0].edgeStyles(), std::vector{2});

    const auto one = std::make_shared<SlabShapeElement>(), two = std::make_shared<SlabShapeElement>();
    one->finishedOutline = {of(10, 3), styled(arc(0, 0, 10, 0, 90), 5)};
    two->finishedOutline = {of(20, 3), of(7, 3)};
    two->finishedOutline[1]->isDeleted = true;
    const auto lengths = calcFinishedEdgeStyleLinearLengthForShapes({one, two});
    ASSERT_EQ(lengths.size(), 2u);
    // 10 from the first shape and 20 from the second; the deleted line of 7 is left out. The
    // quarter arc of radius 10 gives 15.708.
    EXPECT_EQ(lengths[0], std::pair(3, 30.f));
    EXPECT_NEAR(lengths[1].second, 15.708, 1e-3);
}

TEST(EdgeAdornments, LengthsOfAPageCountItsContainers)
{
    const auto deleted = styled(line(0, 0, 7, 0), 3);
    deleted->isDeleted = true;
    const auto sink = std::make_shared<DropInElement>(), erased = std::make_shared<DropInElement>();
    *sink->elements() = {styled(line(0, 0, 20, 0), 3), styled(line(0, 0, 5, 0), 4), deleted};
    *erased->elements() = {styled(line(0, 0, 9, 0), 3)};
    erased->isDeleted = true;
    // The page's own 10 and the sink's 20 make 30 for style 3. A deleted container takes its lines
    // with it, although its line of 9 is not itself marked as deleted.
    EXPECT_EQ(
        calcEdgeStyleLinearLength({styled(line(0, 0, 10, 0), 3), sink, erased, deleted}),
        (StyleLengths{{3, 30.f}, {4, 5.f}}));
}

TEST(EdgeAdornments, OffsetLinesLieInsideAndOutside)
{
    // The numbers are lowest y, lowest x, highest y, highest x, so the piece is 200 wide and 60
    // high.
    const Polygon piece(Rect(0, 0, 60, 200));
    for (const auto &[start, end, inside] :
         {std::tuple{Point(0, 0), Point(200, 0), Point(0, 5)},
          {Point(200, 60), Point(0, 60), Point(200, 55)},
          {Point(0, 0), Point(0, 60), Point(5, 0)},
          {Point(200, 60), Point(200, 0), Point(195, 60)}}) {
        EXPECT_TRUE(samePoint(findInsideOffsetLine(start, end, piece, 5).a, inside, 1e-3f));
        // The outside line starts at the inside point mirrored through the start: (0, 5) becomes
        // (0, -5). Passing the inside point as a reference sends the inside line to that other
        // side too.
        const Point mirrored(2 * start.x - inside.x, 2 * start.y - inside.y);
        EXPECT_TRUE(samePoint(findOutsideOffsetLine(start, end, piece, 5).a, mirrored, 1e-3f));
        EXPECT_TRUE(samePoint(findInsideOffsetLine(start, end, piece, 5, inside).a, mirrored, 1e-3f));
    }
    // Farther than the piece is deep, and along a wall with more pieces
    EXPECT_TRUE(samePoint(findInsideOffsetLine({0, 0}, {200, 0}, piece, 80).a, {0, 80}, 1e-3f));
    // The piece covers just the first 200 of the line, so the middle of the line, at 450 or 1450,
    // lies beyond it and cannot tell which side is inside.
    EXPECT_TRUE(samePoint(findInsideOffsetLine({0, 0}, {900, 0}, piece, 5).a, {0, 5}, 1e-3f));
    EXPECT_TRUE(samePoint(findInsideOffsetLine({0, 0}, {2900, 0}, piece, 5).a, {0, 5}, 1e-3f));
}

TEST(EdgeStyleLabel, OverlapsByItsPolygon)
{
    EdgeStyleLabel label, other;
    for (EdgeStyleLabel *l : {&label, &other}) {
        l->text = "EP";
        l->start = {0, 0};
        l->setWidthHeight(10, 4);
        l->rotate({0, 0}, 90 * kDegree);
        l->updateBoundingBox();
        EXPECT_TRUE(l->boundingBox.equals({0, 0, 10, 4}));
        // The polygon is taken from the corners after the turn, when the label stands 10 high and
        // 4 wide. Moving the other one by 5 in x is therefore enough to part them.
        l->polygon = Polygon(l->corners());
    }
    EXPECT_TRUE(label.isOverlapped(other));
    other.polygon.offset(5, 0);
    EXPECT_FALSE(label.isOverlapped(other));
    EXPECT_FALSE(label.isOverlapped({}));
}
