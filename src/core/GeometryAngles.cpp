/*
 * Works out directions between points and does arithmetic on angles in degrees and radians:
 * folding them into one turn, measuring the gap between two, snapping to multiples and sorting
 * directions into numbered sectors. Directions between points come from radiansTo by way of a
 * small helper. Some functions hand that value on as it is and others normalize it first, so a
 * caller has to pick the range it can work with. Nothing is stored between calls.
 */
#include "core/Geometry.h"

namespace vardel::geometry {

// Most angles are off by a turn at most. Far ones, as an imported file may hold them, come near in one step:
// taking off turn by turn would not end.
static double withinFewTurns(double angle, double turn)
{
    return std::abs(angle) > 8 * turn ? std::fmod(angle, turn) : angle;
}

static double direction(Point from, Point to)
{
    return from.radiansTo(to);
}

double normalizeAngleRadians(double angle)
{
    // Taking a turn off infinity leaves infinity, so the loops below would never end. NaN and
    // infinities go back unchanged.
    if (!std::isfinite(angle))
        return angle;
    angle = withinFewTurns(angle, kTwoPi);
    while (angle > kTwoPi || std::abs(angle - kTwoPi) <= kEqualityTolerance)
        angle -= kTwoPi;
    while (angle < 0)
        angle += kTwoPi;
    return angle;
}

double normalizeAngleDegrees(double angle)
{
    if (!std::isfinite(angle))
        return angle;
    // The remainder keeps the sign of the angle, so the loop that adds turns is still needed:
    // -3700 becomes -100 here and 260 below.
    angle = withinFewTurns(angle, 360);
    while (angle >= 360)
        angle -= 360;
    while (angle < 0)
        angle += 360;
    return angle;
}

double normalizeToSmallestDegrees(double angle)
{
    angle = normalizeAngleDegrees(angle);
    // Folds into 0 to 90, which makes a line and its reverse give the same value: 350 becomes 170
    // and then 10.
    while (angle > 90 && std::isfinite(angle))
        angle = std::abs(180 - angle);
    return angle;
}

double normalizeToSmallestRadians(double angle)
{
    angle = normalizeAngleRadians(angle);
    while (angle > kPiOver2 && std::isfinite(angle))
        angle = std::abs(kPi - angle);
    return angle;
}

double degreesToAzimuth(double angle)
{
    angle = normalizeAngleDegrees(angle);
    // The 450 is 90 plus a full turn and keeps the result from going negative: 180 gives 270,
    // while 30 gives 60.
    return angle <= 90 ? 90 - angle : 450 - angle;
}

double azimuthToDegrees(double angle)
{
    return normalizeAngleDegrees(450 - angle);
}

float findMidAngle(float startAngle, float endAngle)
{
    // A start above the end means that the arc passes through zero. From 6 to 1 the sweep is about
    // 1.283, so the middle is 6.642, which normalizing turns into 0.358.
    const float mid = startAngle > endAngle ? float(startAngle + (kTwoPi - startAngle + endAngle) * 0.5)
                                            : startAngle + (endAngle - startAngle) * 0.5f;
    return float(normalizeAngleRadians(mid));
}

double angle2D(double x1, double y1, double x2, double y2)
{
    // Both directions lie within half a turn of zero, so their difference can be off by a turn.
    // From 170 to -170 degrees it is -340, which the loops turn into 20.
    double angle = std::atan2(y2, x2) - std::atan2(y1, x1);
    while (angle > kPi)
        angle -= kTwoPi;
    while (angle < -kPi)
        angle += kTwoPi;
    return angle;
}

float findAngleOfPointOnCircle(Point point, Point circleCenter)
{
    return float(direction(circleCenter, point));
}

float findAngleBetweenPoints(Point point1, Point point2)
{
    return float(direction(point1, point2));
}

float angleBetweenPoints(Point pt1, Point pt2)
{
    return allValid(pt1, pt2) ? float(normalizeAngleRadians(direction(pt1, pt2))) : 0;
}

float angleBetweenPoints2(Point pt1, Point pt2)
{
    return allValid(pt1, pt2) ? float(direction(pt1, pt2)) : 0;
}

double calculateAngle(Point fixedPoint, Point point1, Point point2)
{
    const double a = distance(fixedPoint, point1), b = distance(point1, point2),
                 c = distance(fixedPoint, point2);
    // Law of cosines for the corner at fixedPoint, which must differ from both other points
    // because their distances to it are divisors. Sides 3 and 4 with 5 opposite give acos(0), a
    // right angle.
    return std::acos((a * a + c * c - b * b) / (2 * a * c));
}

double findRadiansBetweenTwoLines(Point line1Start, Point line1End, Point line2Start, Point line2End)
{
    if (!allValid(line1Start, line1End, line2Start, line2End))
        return 0;
    return direction(line1Start, line1End) - direction(line2Start, line2End);
}

double findAngleDeltaBetweenPointsToNearestAngle(Point p1, Point p2, double nearestAngle)
{
    const double angle = direction(p1, p2);
    // The result is the turn to add to reach the nearest multiple, at most half a step either way:
    // 50 degrees with a step of 45 gives -5.
    return std::nearbyint(angle / nearestAngle) * nearestAngle - angle;
}

double findAngleDeltaBetweenPointsToNearest90(Point p1, Point p2)
{
    return findAngleDeltaBetweenPointsToNearestAngle(p1, p2, kPiOver2);
}

double findAngleDeltaBetweenPointsToNearest45(Point p1, Point p2)
{
    return findAngleDeltaBetweenPointsToNearestAngle(p1, p2, kPiOver2 / 2);
}

float degreesBetweenAngles(float alpha, float beta)
{
    const float between = std::fmod(std::abs(beta - alpha), 360.0f);
    return between > 180 ? 360 - between : between;
}

double radiansBetweenAngles(float alpha, float beta)
{
    const double between = std::fmod(double(std::abs(beta - alpha)), kTwoPi);
    return between > kPi ? kTwoPi - between : between;
}

double radiansBetweenAngles2(double target, double source)
{
    return std::atan2(std::sin(target - source), std::cos(target - source));
}

static double sweep(double start, double end, double turn)
{
    return start > end ? turn - start + end : end - start;
}

std::pair<double, double> findShortestAnglePath(double startAngle, double endAngle)
{
    // Swaps the ends when the way from start to end by growing angles is longer than half a turn:
    // 30 to 300 sweeps 270, so 300 to 30 with its sweep of 90 is returned. The margin keeps the
    // given order for angles about half a turn apart.
    if (sweep(startAngle, endAngle, 360) - 180 > 0.5)
        return {endAngle, startAngle};
    return {startAngle, endAngle};
}

std::pair<double, double> findShortestAngleRadiansPath(double startAngle, double endAngle)
{
    if (sweep(startAngle, endAngle, kTwoPi) - kPi > 0.1f)
        return {startAngle, endAngle};
    return {endAngle, startAngle};
}

bool isAngleInQuadrant2or3(double angle)
{
    return angle > kPiOver2 && angle < kThreePiOver2 && std::abs(angle - kPiOver2) > kEqualityTolerance
        && std::abs(angle - kThreePiOver2) > kEqualityTolerance;
}

bool isHorizontal(double radians)
{
    return std::abs(radians) <= kHorizontalVerticalToleranceRadians
        || std::abs(kPi - radians) <= kHorizontalVerticalToleranceRadians;
}

bool isVertical(double radians)
{
    return std::abs(kPiOver2 - std::abs(radians)) <= kHorizontalVerticalToleranceRadians;
}

float calculateArcOrientation(Point start, Point mid, Point end)
{
    // Cross product whose sign tells the turn: (1,0), (0,1), (-1,0) gives 2, counterclockwise with
    // y pointing up. Points on one straight line give 0 and count as neither orientation.
    return (mid.y - end.y) * (start.x - mid.x) - (mid.y - start.y) * (end.x - mid.x);
}

bool isArcOrientedCW(Point start, Point mid, Point end)
{
    return calculateArcOrientation(start, mid, end) < 0;
}

bool isArcOrientedCCW(Point start, Point mid, Point end)
{
    return calculateArcOrientation(start, mid, end) > 0;
}

int getQuadrantbyAngle(float angleRadians)
{
    const double degrees = normalizeAngleDegrees(radiansToDegrees(angleRadians));
    // A tiny negative angle can round to exactly 360 when a turn is added, and would land in a
    // fifth quadrant. It falls back to 1, as does NaN, which must not be converted to int.
    return degrees >= 0 && degrees < 360 ? int(degrees / 90) + 1 : 1;
}

int getSegmentFrom2Points(Point p1, Point p2, int segments)
{
    const double angle = direction(p1, p2);
    if (std::isnan(angle))
        return kInvalidIndex;
    // Rounding centres each sector on its direction, and the remainder joins both ends of the
    // range. With 4 segments there are eight sectors of 45 degrees: direction 0 gives 4, and half
    // a turn gives 8, which becomes 0 just like minus half a turn.
    return int(std::nearbyint((angle + kPi) / (kPi / segments))) % (2 * segments);
}

DirectionIndicator getDirectionIndicator(Point p1, Point p2)
{
    // The sector number is cast directly, so the enumerators have to keep the numbering of
    // getSegmentFrom2Points.
    return DirectionIndicator(getSegmentFrom2Points(p1, p2, 4));
}

QuadrantIndicator getQuadrantIndicator(Point p1, Point p2)
{
    return QuadrantIndicator(getSegmentFrom2Points(p1, p2, 2));
}

} // namespace vardel::geometry
