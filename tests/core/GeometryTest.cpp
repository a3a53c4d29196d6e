/*
 * Checks the free functions of vardel::geometry against values worked out by hand: comparisons,
 * distances, angles, crossings, offsets, arcs and polygons. The larger tests keep a table of cases
 * and run one loop over it, with a trace or a streamed value that tells which row failed. Points
 * are compared through samePoint, for which two missing points are the same, so an expected {}
 * means that there is no result. The order in which two crossings or two ends come back is checked
 * too, since callers may index them. The tests share no state and can run in any order.
 */
#include "core/Geometry.h"

#include "core/ExpectPoint.h"

using namespace vardel;
using namespace vardel::geometry;

TEST(Geometry, ComparesNumbersWithTolerance)
{
    // Both ends of the range give way a little: 0.00005 outside still counts as within, 0.001
    // above the top does not.
    EXPECT_TRUE(isWithin(1.00005, 0, 1));
    EXPECT_TRUE(isWithin(-0.00005, 0, 1));
    EXPECT_FALSE(isWithin(1.001, 0, 1));
    // The result is the sign of a - b, or 0 when the two are close enough for the given places.
    // With 2 places a difference of 0.01 is still equal and 0.02 is not. With 0 places the numbers
    // are not rounded to whole ones: 1.0002 is greater than 1, and only 1.00005 passes as equal.
    struct {
        float a, b;
        int places, result;
    } cases[] = {
        {1.23f, 1.24f, 2, 0}, {1.23f, 1.25f, 2, -1}, {1.0002f, 1, 0, 1},          {1.00005f, 1, 0, 0},
        {2, 1, 5, 1},         {3.00001f, 3, 5, 0},   {3.00002f, 3.00005f, 5, -1},
    };
    for (const auto &[a, b, places, result] : cases)
        EXPECT_EQ(compareFloatNumbers(a, b, places), result) << a << " " << b << " " << places;
    EXPECT_EQ(findSmallestValue({3, -2, 5}), -2);
    // An empty list gives the value that a running minimum or maximum starts from, not 0, so a
    // caller has to expect these extremes.
    EXPECT_EQ(findSmallestValue({}), std::numeric_limits<float>::max());
    EXPECT_EQ(findLargestValue({}), -std::numeric_limits<float>::max());
    // NaN is unequal even to itself, so two points with the same missing coordinate do not count
    // as equal here.
    EXPECT_FALSE(equalsPoints({1, kNaN}, {1, kNaN}, 1));
}

TEST(Geometry, FindsPointsByDistance)
{
    // The point lies 10 from the first on the way to the second, and may pass it. The direction is
    // (3, 4) / 5, so the step is (6, 8) and leads from (1, 1) to (7, 9).
    EXPECT_TRUE(samePoint(calculatePoint({1, 1}, {4, 5}, 10), {7, 9}));
    // Two equal points give no direction. The result is then not finite, rather than one of the
    // points, and the caller has to test for that.
    EXPECT_FALSE(std::isfinite(calculatePoint({1, 1}, {1, 1}, 5).x));
    // 10 * (cos 30°, sin 30°) is (8.660254, 5), added to (1, 2).
    EXPECT_TRUE(samePoint(polarCoordinate({1, 2}, 10, float(kPi / 6)), {9.660254f, 7}));
    EXPECT_TRUE(samePoint(pointFromAngleDistance({}, 0, 1), {}));
    // Both candidates are 2 away from the first argument. On such a tie the closest is the first
    // candidate and the farthest is the second.
    EXPECT_TRUE(samePoint(findClosestPointToPoints({0, 0}, {0, 2}, {2, 0}), {0, 2}));
    EXPECT_TRUE(samePoint(findFarthestPointToPoints({0, 0}, {0, 2}, {2, 0}), {2, 0}));
    // A missing candidate is not passed over in favour of the valid one; the result is missing as
    // well.
    EXPECT_TRUE(samePoint(findClosestPointToPoints({0, 0}, {0, 2}, {}), {}));
    EXPECT_TRUE(isCloserToRefPoint({1, 0}, {0, 0}, {2, 0}));
    EXPECT_FALSE(isCloserToRefPoint({2, 0}, {0, 0}, {0, 2}));
    EXPECT_TRUE(samePoint(reorderPointsByLeftMost({10, 5}, {0, 0}).a, {0, 0}));
    EXPECT_TRUE(samePoint(reorderPointsByLeftMost({0, 0}, {10, 5}).a, {0, 0}));
    // The x values are 0.00005 apart and count as the same, so y decides, and the higher point
    // comes first: 7 before 1.
    EXPECT_TRUE(samePoint(reorderPointsByLeftMost({2, 1}, {2.00005f, 7}).a, {2, 7}));
}

TEST(Geometry, NormalizesAngles)
{
    // The normalizing functions map to one turn from 0 up to but not including the full turn,
    // without snapping: 2 pi - 0.00005 stays as it is. The smallest angle is the one to the nearer
    // end of the level axis, from 0 to 90: 200 gives 200 - 180 = 20, and 300 gives 360 - 300 = 60.
    // An azimuth is 90 minus the angle, normalized: 180 gives -90, which becomes 270.
    struct {
        double (*function)(double);
        double angle, result;
    } cases[] = {
        {normalizeAngleRadians, kTwoPi, 0},
        {normalizeAngleRadians, -0.1, kTwoPi - 0.1},
        {normalizeAngleRadians, 7, 7 - kTwoPi},
        {normalizeAngleRadians, kTwoPi - 0.00005, kTwoPi - 0.00005},
        {normalizeAngleDegrees, 360, 0},
        {normalizeAngleDegrees, -30, 330},
        {normalizeAngleDegrees, 360e6 + 45, 45},
        {normalizeToSmallestDegrees, 100, 80},
        {normalizeToSmallestDegrees, 200, 20},
        {normalizeToSmallestDegrees, 300, 60},
        {normalizeToSmallestDegrees, 350, 10},
        {normalizeToSmallestRadians, 3, kPi - 3},
        {degreesToAzimuth, 0, 90},
        {degreesToAzimuth, 90, 0},
        {degreesToAzimuth, 180, 270},
        {azimuthToDegrees, 90, 0},
    };
    // The tolerance is tight enough to show a detour through float. Near 360e6 a float has steps
    // of 32, so the 45 degrees left over from a million turns would be lost.
    for (const auto &[function, angle, result] : cases)
        EXPECT_NEAR(function(angle), result, 1e-9) << angle;
    // Numbers from a damaged file must neither hang the program nor pass as an angle.
    EXPECT_LE(normalizeAngleRadians(1e300), kTwoPi);
    // Infinity and NaN come out as they went in, so a caller can still tell that there is no
    // angle.
    EXPECT_TRUE(std::isinf(normalizeToSmallestRadians(std::numeric_limits<double>::infinity())));
    EXPECT_TRUE(std::isnan(normalizeToSmallestDegrees(kNaN)));
}

TEST(Geometry, MeasuresAnglesBetweenDirections)
{
    // The direction is straight down. The first function counts it from 0 to 2 pi, the second
    // gives it a sign, so the two differ by a full turn here.
    EXPECT_NEAR(angleBetweenPoints({1, 1}, {1, 0}), kThreePiOver2, 1e-6);
    EXPECT_NEAR(angleBetweenPoints2({1, 1}, {1, 0}), -kPiOver2, 1e-6);
    // A missing end gives the angle 0 and not NaN, so the result alone does not tell it from a
    // direction to the right.
    EXPECT_EQ(angleBetweenPoints({1, 1}, {}), 0);
    // The first argument is the vertex. In the next case the legs from (1.732, 0) go to (0, 0) and
    // (0, 1), and atan(1 / 1.732) is 30 degrees.
    EXPECT_NEAR(calculateAngle({0, 0}, {3, 0}, {0, 4}), kPiOver2, 1e-6);
    EXPECT_NEAR(calculateAngle({1.7320508f, 0}, {0, 0}, {0, 1}), kPi / 6, 1e-6);
    EXPECT_NEAR(angle2D(-1, 0.1, -1, -0.1), 2 * std::atan(0.1), 1e-9); // the short way past pi
    // Only the directions count: the segments neither touch nor share a point.
    EXPECT_NEAR(findRadiansBetweenTwoLines({0, 0}, {0, 1}, {5, 5}, {6, 5}), kPiOver2, 1e-9);
    EXPECT_EQ(findRadiansBetweenTwoLines({0, 0}, {0, 1}, {5, 5}, {}), 0);
    // The direction to (1, 10) is 84.29 degrees, 5.71 short of 90. The one to (10, 9) is 41.99
    // degrees, 3.01 short of 45.
    EXPECT_NEAR(findAngleDeltaBetweenPointsToNearest90({0, 0}, {1, 10}), std::atan(0.1), 1e-6);
    EXPECT_NEAR(findAngleDeltaBetweenPointsToNearest45({0, 0}, {10, 9}), kPi / 4 - std::atan(0.9), 1e-6);
    // The middle is taken counter-clockwise from the first angle to the second. Both pairs are
    // half a turn apart, so only the order decides: from 270 degrees to 90 the way leads through
    // 0.
    EXPECT_NEAR(findMidAngle(float(kThreePiOver2), float(kPiOver2)), 0, 1e-4);
    EXPECT_NEAR(findMidAngle(0, float(kPi)), kPiOver2, 1e-6);
    // The plain difference of 6.1 is more than half a turn, so the result is 2 pi - 6.1 =
    // 0.183185.
    EXPECT_NEAR(radiansBetweenAngles(0.1f, 6.2f), 0.183185, 1e-5);
    EXPECT_EQ(degreesBetweenAngles(10, 350), 20);
    EXPECT_NEAR(radiansBetweenAngles2(0.1, 6.2), 0.183185, 1e-5);
    // The pair is put in order whatever way it came in. In degrees the short way runs
    // counter-clockwise from the first to the second, 350 to 10 in 20 degrees. In radians it runs
    // clockwise: from 2 down to 1, and from 1 down through 0 to 6. Swapping one function for the
    // other therefore reverses the pair.
    EXPECT_EQ(findShortestAnglePath(350, 10), std::pair(350.0, 10.0));
    EXPECT_EQ(findShortestAnglePath(10, 350), std::pair(350.0, 10.0));
    EXPECT_EQ(findShortestAngleRadiansPath(1, 2), std::pair(2.0, 1.0));
    EXPECT_EQ(findShortestAngleRadiansPath(1, 6), std::pair(1.0, 6.0));
}

TEST(Geometry, SortsDirectionsIntoSectors)
{
    using enum DirectionIndicator;
    // Each of the eight sectors is 45 degrees wide and centred on its direction: (10, 4) lies at
    // 21.8 degrees, just below the border at 22.5, and is still Right. Left holds the place where
    // the angle jumps from pi to -pi, so the row with -0.001 checks the far side of that jump.
    struct {
        Point to;
        DirectionIndicator sector;
    } cases[] = {
        {{-1, 0}, Left},        {{-1, -0.001f}, Left}, {{-1, -1}, BottomLeft}, {{0, -1}, Bottom},
        {{1, -1}, BottomRight}, {{1, 0}, Right},       {{10, 4}, Right},       {{1, 1}, TopRight},
        {{0, 1}, Top},          {{-1, 1}, TopLeft},    {{}, Undefined},
    };
    for (const auto &[to, sector] : cases)
        EXPECT_EQ(getDirectionIndicator({0, 0}, to), sector) << testing::PrintToString(to);
    // The four quadrants of this function are centred on the axes, so (-5, 1), 11 degrees above
    // the axis, is Left. getQuadrantbyAngle counts the usual quadrants between the axes instead,
    // and -0.1 falls into the fourth.
    EXPECT_EQ(getQuadrantIndicator({0, 0}, {0, 1}), QuadrantIndicator::Top);
    EXPECT_EQ(getQuadrantIndicator({0, 0}, {-5, 1}), QuadrantIndicator::Left);
    EXPECT_EQ(getQuadrantbyAngle(-0.1f), 4);
    EXPECT_EQ(getQuadrantbyAngle(2), 2);

    EXPECT_TRUE(isHorizontal(3.1));
    EXPECT_FALSE(isHorizontal(-3.1));
    EXPECT_TRUE(isVertical(-1.6));
    // An angle within the tolerance of the upright axis does not count as past it, while pi, the
    // border between the two quadrants, belongs to them.
    EXPECT_FALSE(isAngleInQuadrant2or3(kPiOver2 + 0.00005));
    EXPECT_TRUE(isAngleInQuadrant2or3(kPi));
    EXPECT_TRUE(isArcOrientedCCW({1, 0}, {0, 1}, {-1, 0}));
    EXPECT_TRUE(isArcOrientedCW({-1, 0}, {0, 1}, {1, 0}));
    // Three points in a row turn neither way, so "not counter-clockwise" must not be read as
    // "clockwise".
    EXPECT_FALSE(isArcOrientedCCW({0, 0}, {1, 1}, {2, 2}) || isArcOrientedCW({0, 0}, {1, 1}, {2, 2}));
}

TEST(Geometry, CrossesLinesAndSegments)
{
    // The crossing is that of the endless lines; the three flags tell whether it counts for the
    // segments. onBoth and segments allow a small gap, exactSegments does not: with a gap of
    // 0.0005 only the last is false. Segments in a row that share an end still report that point
    // as the crossing, though all three flags are false. Parallel lines, lines on top of each
    // other and a missing end have no crossing.
    struct {
        Point a, b, c, d, crossing;
        bool onBoth, segments, exactSegments;
    } cases[] = {
        {{0, 0}, {10, 0}, {5, -5}, {5, 5}, {5, 0}, true, true, true},
        {{0, 0}, {4, 0}, {5, 1}, {5, 5}, {5, 0}, false, false, false}, // only the lines
        {{0, 0}, {10, 0}, {10, 0}, {10, 9}, {10, 0}, true, true, true}, // end to end
        {{0, 0}, {10, 0}, {10.0005f, 0}, {10.0005f, 9}, {10.0005f, 0}, true, true, false}, // nearly
        {{0, 0}, {10, 0}, {10, 0}, {20, 0}, {10, 0}, false, false, false}, // in a row
        {{0, 0}, {10, 0}, {0, 1}, {10, 1}, {}, false, false, false},
        {{0, 0}, {10, 0}, {2, 0}, {20, 0}, {}, false, false, false}, // on top of each other
        {{0, 0}, {10, 0}, {}, {5, 5}, {}, false, false, false},
    };
    for (const auto &[a, b, c, d, crossing, onBoth, segments, exactSegments] : cases) {
        SCOPED_TRACE(testing::PrintToString(c) + testing::PrintToString(d));
        // Starts as true so that the rows that expect false prove that the function writes the
        // flag, also when it finds no crossing.
        bool flag = true;
        EXPECT_TRUE(samePoint(findLineIntersection(a, b, c, d, &flag), crossing));
        EXPECT_EQ(flag, onBoth);
        EXPECT_EQ(doLinesIntersect(a, b, c, d), segments);
        EXPECT_EQ(lineIntersects(a, b, c, d), exactSegments);
    }
    // The distance is between the segments: from the end (10, 0) to (13, 4) it is 3, 4, 5.
    // Segments that cross are 0 apart.
    EXPECT_EQ(lineDistance({0, 0}, {10, 0}, {13, 4}, {20, 9}), 5);
    EXPECT_EQ(lineDistance({0, 0}, {10, 0}, {5, -1}, {5, 1}), 0);
}

TEST(Geometry, TellsParallelLines)
{
    // Compares two lines through the origin by their directions in degrees. With the last argument
    // of 2, differences of 1 and 1.5 pass and 3 does not.
    const auto parallel = [](double degrees1, double degrees2) {
        const auto end = [](double degrees) { return Point{100, 0}.rotated(degreesToRadians(degrees)); };
        return areLinesParallel({0, 0}, end(degrees1), {0, 0}, end(degrees2), 2);
    };
    // Directions half a turn apart are parallel, so 181 is 1 away from 0. In the same way 359 and
    // 0.5 are 1.5 apart across the full turn.
    EXPECT_TRUE(parallel(0, 181));
    EXPECT_FALSE(parallel(0, 3));
    EXPECT_TRUE(parallel(359, 0.5));
    EXPECT_TRUE(parallel(90, 270));
    // The slopes are 1 and -1, equally steep, but the lines are at right angles.
    EXPECT_FALSE(parallel(45, 135));
    EXPECT_FALSE(areLinesParallel({0, 0}, {0, 5}, {1, 0}, {1, kNaN}));
}

TEST(Geometry, MeasuresFromPointsToLines)
{
    const Point start{0, 0}, end{8, 6};
    // The line is 10 long with the direction (0.8, 0.6). distance is measured to the segment,
    // offset to the endless line, positive on the right of the way from start to end. So (12, 9),
    // beyond the end, is 5 away from (8, 6) but has the offset 0, and its foot is not between the
    // ends. A foot exactly on an end, as for (-6, 8), still counts as between them.
    struct {
        Point point;
        double distance, offset;
        Point foot, footBetweenEnds;
    } cases[] = {
        {{4, 3}, 0, 0, {4, 3}, {4, 3}}, {{7, -1}, 5, 5, {4, 3}, {4, 3}},    {{1, 7}, 5, -5, {4, 3}, {4, 3}},
        {{12, 9}, 5, 0, {12, 9}, {}},   {{-6, 8}, 10, -10, {0, 0}, {0, 0}}, {{}, 0, kNaN, {}, {}},
    };
    for (const auto &[point, distance, offset, foot, footBetweenEnds] : cases) {
        SCOPED_TRACE(testing::PrintToString(point));
        EXPECT_NEAR(shortestDistanceToPoint(start, end, point), distance, 1e-5);
        EXPECT_NEAR(distanceToLine(point, start, end), distance, 1e-5);
        EXPECT_TRUE(samePoint(getLinePointPerpendicularToPoint(start, end, point), foot));
        EXPECT_TRUE(
            samePoint(getLinePointPerpendicularToPointBetweenEnds(start, end, point), footBetweenEnds));
        // The missing point has the distance 0 in the functions above. The two calls below are
        // made only for points that exist, so the offset in that row is not compared.
        if (point.isValid()) {
            EXPECT_NEAR(pointToLineDistance(point.x, point.y, 0, 0, 8, 6), distance, 1e-5);
            EXPECT_NEAR(offsetToLine(point, start, end), offset, 1e-5);
            // isLeft is positive on the left, where the offset is negative. The margin of 1e-3
            // keeps rounding from putting a point on the line to one side.
            EXPECT_EQ(isLeft(point, start, end) > 1e-3, offset < 0);
        }
    }
    // A line without length has no sides, so there is no offset, not even 0.
    EXPECT_TRUE(std::isnan(offsetToLine({1, 1}, start, start)));
    // A line shorter than a tenth of a micron has no direction for one of the two.
    EXPECT_NEAR(shortestDistanceToPoint({0, 0}, {0.00005f, 0}, {1, 0}), 0.99995, 1e-7);
    // Here the short line counts as its start alone, so the distance is 1, while the function
    // above measures to the far end and gets 1 - 0.00005.
    EXPECT_EQ(distanceToLine({1, 0}, {0, 0}, {0.00005f, 0}), 1);
}

TEST(Geometry, TellsPointsOnAndNearLines)
{
    // The line rises by 1 for every 2, so at x = 40 it passes y = 20. The points below are set off
    // from there.
    const Point start{0, 0}, end{100, 50};
    EXPECT_TRUE(isPointOnLine(start, end, {40, 20.0001f}));
    EXPECT_FALSE(isPointOnLine(start, end, {40, 20.001f}));
    EXPECT_FALSE(isPointOnLine(start, end, {}));
    EXPECT_TRUE(isInside({40, 20}, start, end));
    // (102, 51) fits the slope but lies past the end, which isInside does not allow.
    EXPECT_FALSE(isInside({102, 51}, start, end));
    EXPECT_TRUE(
        isPointVeryCloseToLine(start, end, {-0.1f, 0}, 0.01)); // near an end the tolerance does not count
    EXPECT_FALSE(isPointVeryCloseToLine(start, end, {40, 20.1f}, 0.01));
    // The line extends both ways, so the point may lie behind the start as well, as it does here
    // with the ends swapped.
    EXPECT_TRUE(canLineExtendToPoint(end, start, {200, 100}));
    EXPECT_FALSE(canLineExtendToPoint(start, end, {200, 101}));
    // An upright line has no slope to extend; its x alone has to match, and y may be anything.
    EXPECT_TRUE(canLineExtendToPoint({3, 0}, {3, 5}, {3, -70}));
    EXPECT_FALSE(canLineExtendToPoint({0, 3}, {5, 3}, {70, 3.1f}));
}

TEST(Geometry, OffsetsLines)
{
    // A slanting line moves to the left of its direction, so swapping its ends moves it the other
    // way: an offset of the root of 2 is (-1, 1) for the way up and (1, -1) for the way back. A
    // line with a missing end comes back unmoved.
    struct {
        Point start, end;
        float offset;
        Point offsetStart, offsetEnd;
    } cases[] = {
        {{0, 0}, {0, 10}, 2, {2, 0}, {2, 10}},
        {{0, 10}, {0, 0}, 2, {2, 10}, {2, 0}}, // upright ones always go to +x, level ones to +y
        {{10, 0}, {0, 0}, 2, {10, 2}, {0, 2}},
        {{0, 0}, {10, 10}, std::sqrt(2.0f), {-1, 1}, {9, 11}},
        {{10, 10}, {0, 0}, std::sqrt(2.0f), {11, 9}, {1, -1}},
        {{0, 0}, {10, 10}, 0, {0, 0}, {10, 10}},
        {{0, 0}, {}, 3, {0, 0}, {}},
    };
    for (const auto &[start, end, offset, offsetStart, offsetEnd] : cases) {
        const Segment moved = getOffsetLine(start, end, offset);
        EXPECT_TRUE(samePoint(moved.a, offsetStart) && samePoint(moved.b, offsetEnd))
            << moved.toString().toStdString();
    }
    // The last argument is the point to move, and it need not lie on the line: (5, 0) moves by
    // (-1, 1). Without it the start of the line is moved.
    EXPECT_TRUE(samePoint(getPerpendicularOffsetPoint({0, 0}, {10, 10}, std::sqrt(2.0f), {5, 0}), {4, 1}));
    EXPECT_TRUE(samePoint(getPerpendicularOffsetPoint({1, 0}, {10, 0}, 3), {1, 3}));

    // The reference point only picks the side: it lies 3 below, but the line moves down by the
    // given 1. A point on the line itself picks the side 1.
    const auto [side, a, b] = getOffsetLineByReferencePoint({0, 0}, {10, 0}, 1, {5, -3});
    EXPECT_EQ(side, -1);
    EXPECT_TRUE(samePoint(a, {0, -1}) && samePoint(b, {10, -1}));
    EXPECT_EQ(getOffsetLineByReferencePoint({0, 0}, {10, 0}, 1, {5, 0}).side, 1);
}

TEST(Geometry, MovesTowardTheSideThatWasTapped)
{
    const auto isMove
        = [](Offset actual, float dx, float dy) { return samePoint({actual.dx, actual.dy}, {dx, dy}); };
    // The move goes along one axis only, the one on which the points are farther apart: 4 beats 3,
    // so it is 2 down. Equal points give no move.
    EXPECT_TRUE(isMove(getOffsetDeltas({0, 0}, {3, -4}, 2), 0, -2));
    EXPECT_TRUE(isMove(getOffsetDeltas({0, 0}, {-5, 4}, 2), -2, 0));
    EXPECT_TRUE(isMove(getOffsetDeltas({1, 1}, {1, 1}, 2), 0, 0));

    const Point start{0, 0}, end{10, 0};
    // Beside the segment the move is away from the line toward the point, past an end it is along
    // the line. The last argument limits how far the point may be: at 2000 it is beyond 1000, and
    // nothing moves.
    EXPECT_TRUE(isMove(getOffsetDeltas(start, end, {5, 100}, 3, 1000), 0, 3));
    EXPECT_TRUE(isMove(getOffsetDeltas(start, end, {5, -100}, 3, 1000), 0, -3));
    EXPECT_TRUE(isMove(getOffsetDeltas(start, end, {20, 0.5f}, 3, 1000), 3, 0));
    EXPECT_TRUE(isMove(getOffsetDeltas(start, end, {-20, 0.5f}, 3, 1000), -3, 0));
    EXPECT_TRUE(isMove(getOffsetDeltas(start, end, {5, 2000}, 3, 1000), 0, 0));

    using enum QuadrantIndicator;
    // Near an end, the side along the line wins over the one above it. A point past the end has no
    // region, even at the same height as one that has.
    struct {
        Point point;
        QuadrantIndicator region;
    } cases[]
        = {{{5, 2}, Top}, {{5, -2}, Bottom}, {{9, 0.5f}, Right}, {{1, 0.5f}, Left}, {{11, 0.5f}, Undefined}};
    for (const auto &[point, region] : cases)
        EXPECT_EQ(getQuadrantIndicator(start, end, point, 5), region) << testing::PrintToString(point);
}

TEST(Geometry, DrawsTheBaseLinesOfAnAngleInsideIt)
{
    // The start distance is 3 / tan 30° = 5.196. A right angle and an angle of zero fall back to
    // the given distance itself, as the tangent is of no use there.
    EXPECT_NEAR(getStartDistance(kPi / 6, 3), 5.196152, 1e-6);
    EXPECT_EQ(getStartDistance(kPiOver2, 3), 3);
    EXPECT_EQ(getStartDistance(0, 3), 3);
    // Mirroring on one axis reverses the turn from the first leg to the second, so the four
    // quadrants cover both turns as well as all signs.
    for (const Point quadrant : {Point{1, 1}, Point{-1, 1}, Point{-1, -1}, Point{1, -1}}) {
        SCOPED_TRACE(testing::PrintToString(quadrant));
        const auto at = [=](float x, float y) { return Point{x * quadrant.x, y * quadrant.y}; };
        // The lines start 2 inside both legs, at (2, 2), and run 3 along each of them, to (5, 2)
        // and (2, 5). mid is halfway between these ends, and outerEnd is the fourth corner of
        // their square.
        const AngleBaseLines lines = calculateAngleBaseLines(at(10, 0), {0, 0}, at(0, 10), kPiOver2, 2, 3);
        EXPECT_TRUE(samePoint(lines.leg1Start, at(2, 2)));
        EXPECT_TRUE(samePoint(lines.leg1End, at(5, 2)));
        EXPECT_TRUE(samePoint(lines.leg2End, at(2, 5)));
        EXPECT_TRUE(samePoint(lines.mid, at(3.5f, 3.5f)));
        EXPECT_TRUE(samePoint(lines.outerEnd, at(5, 5)));
    }
}

TEST(Geometry, CrossesCirclesAndEllipses)
{
    const auto are = [](Crossings actual, Point first, Point second) {
        return samePoint(actual[0], first) && samePoint(actual[1], second);
    };
    // Circles of radius 1 whose centres are 1 apart cross at x = 0.5, where y is the root of 1 -
    // 0.25.
    const float half = std::sqrt(0.75f);
    // Circles that touch from outside give one point and leave the second missing. When one
    // touches from inside, the same point fills both places, so a caller cannot count crossings by
    // their validity alone.
    EXPECT_TRUE(are(findCircleCircleIntersections({0, 0}, 1, {2, 0}, 1), {1, 0}, {}));
    EXPECT_TRUE(are(findCircleCircleIntersections({0, 0}, 1, {1, 0}, 1), {0.5f, -half}, {0.5f, half}));
    EXPECT_TRUE(are(findCircleCircleIntersections({0, 0}, 3, {2, 0}, 1), {3, 0}, {3, 0})); // from inside
    // Equal circles share endless points, which is reported like no crossing at all.
    EXPECT_TRUE(are(findCircleCircleIntersections({0, 0}, 1, {0, 0}, 1), {}, {}));
    EXPECT_TRUE(are(findCircleCircleIntersections({0, 0}, 5, {1, 0}, 1), {}, {}));
    EXPECT_TRUE(are(findCircleCircleIntersections({0, 0}, 1, {2.1f, 0}, 1), {}, {}));

    // The crossing farther along the line comes first. The line is endless here: its ends give
    // only the direction.
    EXPECT_TRUE(are(findLineCircleIntersections({0, 0}, 1, {-2, 0}, {2, 0}), {1, 0}, {-1, 0}));
    EXPECT_TRUE(
        are(findLineCircleIntersections({0, 0}, 1, {-2, 1}, {-1, 1}), {0, 1}, {})); // touches beyond the end
    EXPECT_TRUE(are(findLineCircleIntersections({0, 0}, 1, {-2, 1.1f}, {2, 1.1f}), {}, {}));
    // The crossings lie at the root of 0.25 - 0.09 = 0.4. The line is 600 long, and a float near
    // 600 * 600 has steps of 1/32, too coarse for the small numbers of this circle.
    EXPECT_TRUE(
        are(findLineCircleIntersections({0, 0}, 0.5, {-300.1f, 0.3f}, {300, 0.3f}), {0.4f, 0.3f},
            {-0.4f, 0.3f})); // small, on a long line
    EXPECT_TRUE(are(findLineCircleIntersections({0, 0}, 1, {0.5f, 0}, {0.5f, 0}), {}, {}));

    // 4 and 2 are the full width and height, so the line leaves the ellipse at 2 and -2. Turned by
    // a right angle about (1, 1), the long axis is upright and reaches from y = -1 to y = 3.
    EXPECT_TRUE(are(findLineEllipseIntersections({0, 0}, 4, 2, 0, {-5, 0}, {5, 0}), {2, 0}, {-2, 0}));
    EXPECT_TRUE(are(findLineEllipseIntersections({1, 1}, 4, 2, kPiOver2, {1, -5}, {1, 5}), {1, 3}, {1, -1}));
    EXPECT_TRUE(are(findLineEllipseIntersections({0, 0}, 4, 2, 0, {-5, 1}, {5, 1}), {0, 1}, {}));
    EXPECT_TRUE(are(findLineEllipseIntersections({0, 0}, 0, 2, 0, {-5, 0}, {5, 0}), {}, {}));
}

TEST(Geometry, BuildsArcs)
{
    const Circle circle = findCircle({4, 2}, {3, 3}, {2, 2});
    EXPECT_TRUE(samePoint(circle.center, {3, 2}));
    EXPECT_NEAR(circle.radius, 1, 1e-6);
    // No circle goes through three points in a row, and the missing centre says so.
    EXPECT_FALSE(findCircle({0, 0}, {1, 1}, {3, 3}).center.isValid());

    // Two arcs for a quarter of the ellipse with the half axes 2 and 1. There is one point more
    // than arcs, and arc i runs from point i to point i + 1.
    const ArcChain quadrant = approximateEllipseByArcs(2, 1, 2);
    ASSERT_EQ(quadrant.points.size(), 3);
    EXPECT_TRUE(samePoint(quadrant.points[0], {2, 0}) && samePoint(quadrant.points[2], {0, 1}));
    EXPECT_NEAR(getLength(quadrant.points[1].x / 2, quadrant.points[1].y), 1, 1e-6) << "on the ellipse";
    // The first centre on the x axis and the last on the y axis let mirrored quarters join without
    // a kink.
    EXPECT_NEAR(quadrant.arcs[0].center.y, 0, 1e-5);
    EXPECT_NEAR(quadrant.arcs[1].center.x, 0, 1e-5);
    EXPECT_NEAR(quadrant.arcs[1].center.distance({0, 1}), quadrant.arcs[1].radius, 1e-5);

    for (const auto &[width, height] :
         {std::pair(43.f, 36.f), {200.f, 100.f}, {100.f, 240.f}, {100.f, 5.f}}) {
        const float a = width / 2, b = height / 2;
        const ArcChain fine = approximateEllipseByArcs(a, b, 8);
        double furthest = 0; // from the ellipse
        // The ends of the arcs tell little about the fit, so each arc is probed at five places
        // between them.
        for (std::size_t i = 0; i < fine.arcs.size(); ++i)
            for (const double part : {0.1, 0.3, 0.5, 0.7, 0.9}) {
                const auto &[center, radius] = fine.arcs[i];
                // The remainder brings the sweep to the short way between -pi and pi. Without it
                // an arc whose angles jump at pi would be followed around the rest of its circle.
                const double from = center.radiansTo(fine.points[i]),
                             sweep = std::remainder(center.radiansTo(fine.points[i + 1]) - from, kTwoPi);
                const Point p = pointFromAngleDistance(center, float(from + part * sweep), radius);
                // value is 1 on the ellipse, and slope is how fast it changes across the outline
                // there. Dividing value - 1 by it gives nearly the distance from the ellipse, as
                // long as that is small.
                const double value = getLength(p.x / a, p.y / b),
                             slope = getLength(p.x / (a * a), p.y / (b * b)) / value;
                furthest = std::max(furthest, std::abs(value - 1) / slope);
            }
        EXPECT_LT(furthest, 0.011) << width << " by " << height;
    }
}

TEST(Geometry, RoundsCorners)
{
    // The legs are given in both orders, and the corner has to come out the same.
    for (const bool swapped : {false, true}) {
        const Point right{10, 0}, up{0, 10};
        const RoundedCorner corner
            = calculateRoundedCorner({0, 0}, swapped ? up : right, swapped ? right : up, 2);
        EXPECT_TRUE(samePoint(corner.center, {2, 2}));
        EXPECT_EQ(corner.radius, 2);
        // pi and -pi are the same direction, and rounding may give either, hence the absolute
        // value.
        EXPECT_NEAR(std::abs(corner.startAngle), kPi, 1e-5); // counter-clockwise from (0, 2) to (2, 0)
        EXPECT_NEAR(corner.endAngle, -kPiOver2, 1e-5);
    }
    // A radius of 2 would touch the legs 2 from the corner, but they are 1 long, so the radius
    // shrinks to 1.
    const RoundedCorner small = calculateRoundedCorner({0, 0}, {1, 0}, {0, 1}, 2); // legs too short
    EXPECT_TRUE(samePoint(small.center, {1, 1}));
    EXPECT_NEAR(small.radius, 1, 1e-6);
    // The legs are 60 degrees apart, so the circle touches them 1 / tan 30° = 1.732 from the
    // corner.
    const RoundedCorner sharp = calculateRoundedCorner({0, 0}, {10, 0}, {5, 8.6602540f}, 1);
    EXPECT_TRUE(samePoint(sharp.center, {1.7320508f, 1}));
}

TEST(Geometry, TestsPolygons)
{
    const Points square{{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    EXPECT_TRUE(isPointInPolygon(square, {5, 5}));
    // A point on the outline counts as inside.
    EXPECT_TRUE(isPointInPolygon(square, {10, 5}));
    EXPECT_FALSE(isPointInPolygon(square, {15, 5}));
    EXPECT_FALSE(isPointInPolygon({}, {5, 5}));
    const auto moved = [&](float dx) {
        Points points = square;
        for (Point &point : points)
            point = point.moved(dx, 0);
        return points;
    };
    // Sharing an edge is an intersection; a gap of 0.1 is not.
    EXPECT_TRUE(isPolygonIntersection(square, moved(10)));
    EXPECT_FALSE(isPolygonIntersection(square, moved(10.1f)));
    EXPECT_FALSE(isPolygonIntersection(square, Points{{11, 4}, {16, 9}, {16, -9}}));
    // Without points there is nothing that an edge could separate, so an empty polygon counts as
    // intersecting. A caller has to rule it out first if that matters.
    EXPECT_TRUE(isPolygonIntersection(square, {}));
    // True means separated: the points all lie across the edge x = 10 from (0, 0), which marks the
    // polygon's own side.
    EXPECT_TRUE(doAxisSeparationTest({10, 0}, {10, 10}, {0, 0}, moved(10.1f)));
    EXPECT_FALSE(doAxisSeparationTest({10, 0}, {10, 10}, {0, 0}, square));
    // The diamond spans x from 1 to 7 and y from 2 to 8, so the four numbers of the Rect have y
    // before x. Other than four points give an empty one.
    EXPECT_TRUE(calculateRectangleByPoints(Points{{1, 5}, {4, 2}, {7, 5}, {4, 8}}).equals(Rect(2, 1, 8, 7)));
    EXPECT_TRUE(calculateRectangleByPoints(Points{{1, 5}, {4, 2}, {7, 5}}).isEmpty());
}

TEST(Geometry, BisectsBoxes)
{
    const Points corners{{0, 0}, {60, 0}, {60, 40}, {0, 40}};
    // region1 and rest hold indices into corners. In the third row the cut rises by 12 over 72, so
    // it passes y = 5 at x = 0 and y = 15 at x = 60. A line that only touches a corner still
    // reports two crossings, both at that corner.
    struct {
        Point start, end;
        std::vector<int> region1, rest; // corners; those on the cut are in neither list
        Points crossings;
    } cases[] = {
        {{-1, 20}, {70, 20}, {0, 1}, {2, 3}, {{60, 20}, {0, 20}}},
        {{30, -1}, {30, 50}, {1, 2}, {0, 3}, {{30, 0}, {30, 40}}},
        {{-6, 4}, {66, 16}, {0, 1}, {2, 3}, {{60, 15}, {0, 5}}}, // not quite level
        {{-6, 16}, {66, 4}, {0, 1}, {2, 3}, {{60, 5}, {0, 15}}},
        {{10, -10}, {70, 50}, {1, 2}, {0, 3}, {{20, 0}, {60, 40}}},
        {{-1, 30}, {20, 51}, {3}, {0, 1, 2}, {{9, 40}, {0, 31}}}, // one corner off
        {{-6, -4}, {66, 44}, {1}, {3}, {{0, 0}, {60, 40}}}, // from corner to corner
        {{-6, 44}, {66, -4}, {2}, {0}, {{60, 0}, {0, 40}}},
        {{50, -10}, {70, 10}, {}, {0, 2, 3}, {{60, 0}, {60, 0}}}, // touches a corner
    };
    for (const auto &[start, end, region1, rest, crossings] : cases) {
        SCOPED_TRACE(testing::PrintToString(start));
        const Bisection cut = bisectRectangle(corners, start, end);
        // Stops the test here, as the next line reads both crossings by index.
        ASSERT_EQ(cut.crossings.size(), 2);
        EXPECT_TRUE(samePoint(cut.crossings[0], crossings[0]) && samePoint(cut.crossings[1], crossings[1]));
        for (const int i : region1)
            EXPECT_TRUE(isPointInPolygon(cut.region1, corners[i])) << i;
        for (const int i : rest)
            EXPECT_FALSE(isPointInPolygon(cut.region1, corners[i])) << i;
    }
    // A line that misses the box, one that does not pass right through it, and a box without
    // corners all leave region1 empty.
    EXPECT_TRUE(bisectRectangle(corners, {-1, 50}, {70, 50}).region1.empty());
    EXPECT_TRUE(bisectRectangle(corners, {20, 20}, {70, 20}).region1.empty()); // ends inside
    EXPECT_TRUE(bisectRectangle({}, {0, 0}, {1, 1}).region1.empty());
}
