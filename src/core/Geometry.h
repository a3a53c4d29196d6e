#pragma once

#include "core/Rect.h"
#include "core/Segment.h"

// Plane geometry for everything that is drawn. Lengths are centimetres; angles are radians from +x toward +y.
// Coordinates and their differences are floats, what is computed from them is double unless a result says
// float. A point that does not exist (no crossing, a missing argument) is a missing Point.
namespace vardel::geometry {

inline constexpr float kReasonableEqualityTolerance = 0.005f;
using vardel::kEqualityTolerance;
inline constexpr double kDoubleEqualityTolerance = 0.0001;
inline constexpr float kPointDistanceEqualityTolerance = 0.15875f; // points this close are the same place
inline constexpr double kDoublePointDistanceEqualityTolerance = 0.15875;
inline constexpr float kParallelAngleToleranceDegrees = 2;
inline constexpr float kParallelAngleToleranceRadians = 0.034906585f;
inline constexpr float kInchToCm = 2.54f;
inline constexpr float kCmToInch = 0.3937f; // not the exact reciprocal: stored sizes count on it
inline constexpr double kPi = 3.141592653589793;
inline constexpr double kPiOver2 = 1.5707963267948966;
inline constexpr double kThreePiOver2 = 4.71238898038469;
inline constexpr double kTwoPi = 6.283185307179586;
inline constexpr double kToRadians = 0.017453292519943295;
inline constexpr float kQuadrantMaxBoxSize = 1000;
inline constexpr double kOneDegree = 0.0174533;
inline constexpr double kTwoDegrees = 0.0349066;
inline constexpr double kFiveDegrees = 0.0872665;
inline constexpr double kHorizontalVerticalToleranceRadians = 0.0872665;
inline constexpr double kPerpendicularToleranceRadians = 0.174533;
inline constexpr float kOneSixtyFourthInch = 0.0396875f;
inline constexpr float kOneThirtySecondInch = 0.079375f;
inline constexpr float kThreeSixtyFourthsInch = 0.1190625f;
inline constexpr float kOneSixteenthInch = 0.15875f;
inline constexpr float kThreeThirtySecondsInch = 0.238125f;
inline constexpr float kOneEighthInch = 0.3175f;
inline constexpr float kThreeSixteenthsInch = 0.47625f;
inline constexpr float kOneQuarterInch = 0.635f;
inline constexpr float kOneHalfInch = 1.27f;
inline constexpr float kOneInch = 2.54f;
inline constexpr float kTwoInches = 5.08f;
inline constexpr float kOneFoot = 30.48f;
inline constexpr int kInvalidIndex = -1;
inline constexpr float kInvalidValue = -1;
inline constexpr int kDefaultFloatDecimalPlaces = 5;

// Sectors run counter-clockwise from -x; top is the +y side.
enum class DirectionIndicator {
    Undefined = -1,
    Left,
    BottomLeft,
    Bottom,
    BottomRight,
    Right,
    TopRight,
    Top,
    TopLeft
};
enum class QuadrantIndicator { Undefined = -1, Left, Bottom, Right, Top };

struct Offset {
    float dx = 0, dy = 0;
};

// Comparisons
bool isEqual(float value1, float value2, float tolerance);
bool isEqual(double value1, double value2, double tolerance);
bool isWithin(double value, double low, double high); // bounds widened by 1e-4
double roundToEven(double value, int decimalPlaces); // halves go to the even neighbour
int compareFloatNumbers(
    float value1, float value2, int decimalPlaces = kDefaultFloatDecimalPlaces); // -1, 0, 1
float findSmallestValue(const std::vector<float> &values); // the largest float for none
float findLargestValue(const std::vector<float> &values); // the lowest float for none
bool equalsPoints(Point p1, Point p2, float tolerance); // per axis

// Distances and points
double distance(Point p1, Point p2);
double getLength(double dx, double dy);
float hypotenuse(float s1, float s2);
Point midPoint(Point p1, Point p2);
// Whether two lines lie on each other: their ends are the same places, in either order.
bool startAndEndPointsAreSame(
    Point start1, Point end1, Point start2, Point end2, float tolerance = kPointDistanceEqualityTolerance);
Point pointFromAngleDistance(Point point, float angle, float distance);
Point calculatePoint(Point a, Point b, float distance); // from a toward b; not finite when a is b
Point polarCoordinate(Point center, float radius, float absoluteAngleFromZero);
Point findPointOnCircle(Point origin, float radius, float radians);
Offset calcOffsetBetweenPoints(Point pt1, Point pt2);
bool isCloserToRefPoint(Point targetPoint, Point refPoint, Point closestPoint);
Point findClosestPointToPoints(Point p, Point p1, Point p2); // p1 when equally far
Point findFarthestPointToPoints(Point p, Point p1, Point p2); // p2 when equally far
Segment reorderPointsByLeftMost(Point p1, Point p2); // at equal x the upper one comes first

// Angles
constexpr double degreesToRadians(double degrees)
{
    return degrees * kToRadians;
}
constexpr double radiansToDegrees(double radians)
{
    return radians / kToRadians;
}
double normalizeAngleRadians(double angle); // 0 to 2 pi
double normalizeAngleDegrees(double angle); // 0 to 360
double normalizeToSmallestDegrees(double angle); // 0 to 90, between a line of this direction and the x axis
double normalizeToSmallestRadians(double angle);
double degreesToAzimuth(double angle); // clockwise from +y
double azimuthToDegrees(double angle);
constexpr double ccwDegreesToCW(double angle)
{
    return 360 - angle;
}
float findMidAngle(float startAngle, float endAngle); // of the counter-clockwise sweep
double angle2D(double x1, double y1, double x2, double y2); // signed, from the first vector to the second
float findAngleOfPointOnCircle(Point point, Point circleCenter); // -pi to pi
float findAngleBetweenPoints(Point point1, Point point2); // direction, -pi to pi
float angleBetweenPoints(Point pt1, Point pt2); // direction, 0 to 2 pi; 0 when one is missing
float angleBetweenPoints2(Point pt1, Point pt2); // direction, -pi to pi; 0 when one is missing
double calculateAngle(Point fixedPoint, Point point1, Point point2); // inner angle at fixedPoint, 0 to pi
double findRadiansBetweenTwoLines(Point line1Start, Point line1End, Point line2Start, Point line2End);
// The turn that brings the direction p1->p2 to the nearest multiple of an angle.
double findAngleDeltaBetweenPointsToNearestAngle(Point p1, Point p2, double nearestAngle);
double findAngleDeltaBetweenPointsToNearest90(Point p1, Point p2);
double findAngleDeltaBetweenPointsToNearest45(Point p1, Point p2);
float degreesBetweenAngles(float alpha, float beta); // 0 to 180
double radiansBetweenAngles(float alpha, float beta); // 0 to pi
double radiansBetweenAngles2(double target, double source); // signed, -pi to pi
std::pair<double, double> findShortestAnglePath(double startAngle, double endAngle); // degrees
// Answers the pair the other way round than the one for degrees.
std::pair<double, double> findShortestAngleRadiansPath(double startAngle, double endAngle);
bool isAngleInQuadrant2or3(double angle);
bool isHorizontal(double radians); // near 0 and pi, not near -pi
bool isVertical(double radians);
float calculateArcOrientation(Point start, Point mid, Point end); // above 0 counter-clockwise
bool isArcOrientedCW(Point start, Point mid, Point end);
bool isArcOrientedCCW(Point start, Point mid, Point end);
int getQuadrantbyAngle(float angleRadians); // 1 to 4
// The sector of the direction p1->p2, 0 to 2 * segments - 1; -1 when a point is missing.
int getSegmentFrom2Points(Point p1, Point p2, int segments);
DirectionIndicator getDirectionIndicator(Point p1, Point p2);
QuadrantIndicator getQuadrantIndicator(Point p1, Point p2);

// Lines (through both points) and segments (between them)
// Where the lines cross; the flag tells whether that is on both segments.
Point findLineIntersection(
    Point line1Start, Point line1End, Point line2Start, Point line2End,
    bool *linesAlreadyIntersect = nullptr);
bool doLinesIntersect(Point line1Start, Point line1End, Point line2Start, Point line2End); // the segments
bool lineIntersects(Point l1Start, Point l1End, Point l2Start, Point l2End); // the segments, with exact ends
bool areLinesParallel(
    Point line1Start, Point line1End, Point line2Start, Point line2End,
    double toleranceAngle = kParallelAngleToleranceDegrees);
bool isPointOnLine(Point start, Point end, Point point);
// Also true for every point within 1/16 inch of an end, whatever the tolerance.
bool isPointVeryCloseToLine(Point start, Point end, Point point, double tolerance);
bool canLineExtendToPoint(Point start, Point end, Point targetPoint);
bool isInside(Point point, Point start, Point end);
double isLeft(Point point, Point lineStart, Point lineEnd); // above 0 left of start->end with y up
Point getLinePointPerpendicularToPoint(Point lineStart, Point lineEnd, Point point);
Point getLinePointPerpendicularToPointBetweenEnds(Point lineStart, Point lineEnd, Point point);
// Distances to the segment; the first two are 0 when a point is missing.
double shortestDistanceToPoint(Point start, Point end, Point point);
double distanceToLine(Point point, Point lineStart, Point lineEnd);
float pointToLineDistance(float px, float py, float x1, float y1, float x2, float y2);
float lineDistance(Point l1Start, Point l1End, Point l2Start, Point l2End);
double offsetToLine(Point point, Point lineStart, Point lineEnd); // above 0 right of start->end with y up

// Offsets. Positive is left of start->end with y up, but always +x for vertical and +y for horizontal lines.
struct SideOffset {
    int side = 1; // the sign of the offset that was taken
    Point start, end;
};
struct AngleBaseLines {
    Point leg1End, leg1Start, leg2End, mid, outerEnd;
};
Segment getOffsetLine(Point start, Point end, float offset);
Point getPerpendicularOffsetPoint(Point start, Point end, float offset, Point optionalBasePoint = {});
SideOffset getOffsetLineByReferencePoint(Point start, Point end, float offset, Point refPoint);
Offset getOffsetDeltas(Point elementPoint, Point directionPoint, float offsetDistance); // along one axis only
Offset getOffsetDeltas(
    Point lineStart, Point lineEnd, Point directionPoint, float offsetDistance, float directionWidth);
QuadrantIndicator getQuadrantIndicator(Point start, Point end, Point point, float width);
AngleBaseLines calculateAngleBaseLines(
    Point start1, Point ptIntersection, Point start2, double radians, float offset, float radius);
double getStartDistance(double radians, double length);

// Circles, arcs and ellipses
using Crossings = std::array<Point, 2>; // each may be missing
struct Circle {
    Point center;
    float radius = 0;
};
struct ArcChain {
    Points points;
    std::vector<Circle> arcs; // arc k runs from points[k] to points[k + 1]
};
struct RoundedCorner {
    Point center;
    float radius = 0, startAngle = 0, endAngle = 0;
};
Circle findCircle(Point a, Point b, Point c); // without centre when they lie on a line
Crossings findCircleCircleIntersections(
    Point circle1Origin, double circle1Radius, Point circle2Origin, double circle2Radius);
Crossings findLineCircleIntersections(
    Point circleOrigin, double circleRadius, Point lineStart, Point lineEnd);
Crossings findLineEllipseIntersections(
    Point ellipseOrigin, double ellipseWidth, double ellipseHeight, double ellipseAngle, Point lineStart,
    Point lineEnd);
ArcChain approximateEllipseByArcs(float a, float b, int numArcs); // one quadrant, from (a, 0) to (0, b)
RoundedCorner calculateRoundedCorner(Point angularPoint, Point p1, Point p2, float radius);
Point getProportionPoint(Point point, double segment, double length, double dx, double dy);

// Polygons, closed from the last point to the first
struct Bisection {
    Points region1, region2; // both empty when the line does not cut
    Points crossings;
};
bool isPointInPolygon(std::span<const Point> polygon, Point p); // the outline counts as inside
bool isPolygonIntersection(std::span<const Point> a, std::span<const Point> b); // exact for convex ones
bool doAxisSeparationTest(Point x1, Point x2, Point x3, std::span<const Point> otherQuadPoints);
Rect calculateRectangleByPoints(std::span<const Point> points); // of four corners
Bisection bisectRectangle(std::span<const Point> cornerPoints, Point start, Point end);
Bisection sideIntersectRectangle(
    std::span<const Point, 4> rectPoints, Point intersectPt1, Point intersectPt2);
Bisection middleIntersectRectangle(
    std::span<const Point, 4> rectPoints, Point intersectPt1, Point intersectPt2);

} // namespace vardel::geometry
