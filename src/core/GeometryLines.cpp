/*
 * Answers how points and lines lie to each other: where two lines cross, whether they are
 * parallel, and how far a point is from a line or on which side of it. Crossings rest on cross
 * products, and most distances rest on footPart, which places the foot of the perpendicular as a
 * fraction of the line from start to end. Clamping that fraction to 0 to 1 turns a question about
 * an endless line into one about the segment. Functions differ in which of the two they mean, in
 * tolerance and in precision, so they are not interchangeable.
 */
#include "core/Geometry.h"

namespace vardel::geometry {

namespace {

// Where the lines a-b and c-d cross: at part t of a-b and part u of c-d. Not finite for parallel lines.
struct LineCrossing {
    double denominator, t, u;

    LineCrossing(Point a, Point b, Point c, Point d)
    {
        const double rx = b.x - a.x, ry = b.y - a.y, sx = d.x - c.x, sy = d.y - c.y;
        // Cross product of both directions, zero when they are parallel. For (0,0)-(10,0) and
        // (5,-5)-(5,5) it is -100, and t and u both become 0.5.
        denominator = sx * ry - sy * rx;
        t = ((c.y - a.y) * sx + (a.x - c.x) * sy) / denominator;
        u = ((c.x - a.x) * ry + (a.y - c.y) * rx) / -denominator;
    }
    bool onBoth() const { return isWithin(t, 0, 1) && isWithin(u, 0, 1); }
};

// The part of start-end at which the perpendicular from the point meets its line.
float footPart(Point start, Point end, Point point)
{
    const Point d = end - start;
    const float square = d.y * d.y + d.x * d.x;
    // A line of no length gives 0, so callers get its start instead of a division by zero.
    return square == 0 ? 0 : ((point.y - start.y) * d.y + (point.x - start.x) * d.x) / square;
}

Point along(Point start, Point end, float part)
{
    return {start.x + part * (end.x - start.x), start.y + part * (end.y - start.y)};
}

double floatDistance(Point a, Point b)
{
    const Point d = a - b;
    return std::sqrt(double(d.y * d.y + d.x * d.x));
}

} // namespace

Point findLineIntersection(
    Point line1Start, Point line1End, Point line2Start, Point line2End, bool *linesAlreadyIntersect)
{
    if (linesAlreadyIntersect)
        *linesAlreadyIntersect = false;
    const LineCrossing crossing(line1Start, line1End, line2Start, line2End);
    // Parallel lines have no single crossing, but two that share an end, such as consecutive
    // pieces of a straight run, still meet there. The flag stays false in this case.
    if (std::abs(crossing.denominator) <= kEqualityTolerance) {
        for (const Point end : {line1Start, line1End}) {
            if (end.equals(line2Start) || end.equals(line2End))
                return end;
        }
    }
    // Checked before the flag and the point are derived from t, since exactly parallel lines leave
    // it infinite or NaN.
    if (!std::isfinite(crossing.t))
        return {};
    // The returned point may lie beyond the ends of either line. The flag tells whether it is
    // within both.
    if (linesAlreadyIntersect)
        *linesAlreadyIntersect = crossing.onBoth();
    return {
        float(line1Start.x + crossing.t * (line1End.x - line1Start.x)),
        float(line1Start.y + crossing.t * (line1End.y - line1Start.y))};
}

bool doLinesIntersect(Point line1Start, Point line1End, Point line2Start, Point line2End)
{
    return LineCrossing(line1Start, line1End, line2Start, line2End).onBoth();
}

bool lineIntersects(Point l1Start, Point l1End, Point l2Start, Point l2End)
{
    const Point r = l1End - l1Start, s = l2End - l2Start, between = l2Start - l1Start;
    const float determinant = s.x * r.y - s.y * r.x;
    // Parallel segments count as not crossing, even if they overlap. lineDistance still gets 0 for
    // an overlap, because an end of one segment then lies on the other.
    if (std::abs(determinant) <= kReasonableEqualityTolerance)
        return false;
    const float u = (between.y * r.x - between.x * r.y) / determinant;
    const float t = (between.x * s.y - between.y * s.x) / -determinant;
    return u >= 0 && u <= 1 && t >= 0 && t <= 1;
}

bool areLinesParallel(
    Point line1Start, Point line1End, Point line2Start, Point line2End, double toleranceAngle)
{
    if (!allValid(line1Start, line1End, line2Start, line2End))
        return false;
    // Two upright lines are parallel whichever way they run, so no angles are needed. A line
    // shorter than the tolerance passes this test as well.
    if (std::abs(line1End.x - line1Start.x) <= kEqualityTolerance
        && std::abs(line2End.x - line2Start.x) <= kEqualityTolerance)
        return true;
    const double between = std::abs(
        normalizeAngleRadians(line1Start.radiansTo(line1End))
        - normalizeAngleRadians(line2Start.radiansTo(line2End)));
    // Opposite directions are parallel, too, so a gap near half a turn counts as near 0: 10 and
    // 190.5 degrees leave 0.5.
    const double smallest = std::min(between, std::abs(kPi - between));
    // The fold catches directions on both sides of zero: 0.2 and 359.9 degrees are 359.7 apart,
    // the line above leaves 179.7 and this makes it 0.3. The tolerance is in degrees.
    return toleranceAngle >= normalizeToSmallestDegrees(radiansToDegrees(smallest));
}

bool isPointOnLine(Point start, Point end, Point point)
{
    // shortestDistanceToPoint returns 0 for invalid points, so without this check they would count
    // as lying on the line.
    if (!allValid(start, end, point))
        return false;
    // Metres away from the origin, the rounding of its coordinates alone takes a point off the line.
    constexpr float kRounding = 4 * std::numeric_limits<float>::epsilon();
    // The tolerance grows with the point's larger coordinate: at 10000 the rounding part is about
    // 0.005.
    const float tolerance
        = std::max(kEqualityTolerance, kRounding * std::max(std::abs(point.x), std::abs(point.y)));
    return point.equals(start) || point.equals(end)
        || shortestDistanceToPoint(start, end, point) <= tolerance;
}

bool isPointVeryCloseToLine(Point start, Point end, Point point, double tolerance)
{
    return allValid(start, end, point)
        && (point.closeTo(start, kPointDistanceEqualityTolerance)
            || point.closeTo(end, kPointDistanceEqualityTolerance)
            || shortestDistanceToPoint(start, end, point) <= tolerance);
}

bool canLineExtendToPoint(Point start, Point end, Point targetPoint)
{
    if (!allValid(start, end, targetPoint))
        return false;
    // Ordering the ends by x does not change the answer, as the line is taken as endless in both
    // directions.
    const auto [left, right] = start.x <= end.x ? Segment{start, end} : Segment{end, start};
    const Point line = right - left, target = targetPoint - left;
    if (std::abs(line.x) <= kEqualityTolerance)
        return std::abs(target.x) <= kEqualityTolerance;
    if (std::abs(line.y) <= kEqualityTolerance)
        return std::abs(target.y) <= kEqualityTolerance;
    // The target is on the line if it is the same multiple of it in x and y: for (0,0)-(10,5) and
    // (20,10) both are 2. The checks above keep the divisors away from zero.
    return std::abs(target.y / line.y - target.x / line.x) <= kEqualityTolerance;
}

bool isInside(Point point, Point start, Point end)
{
    // By the triangle inequality the two distances add up to the length only for a point on the
    // segment, and to more elsewhere.
    return std::abs(distance(point, start) + distance(point, end) - distance(start, end))
        <= kEqualityTolerance;
}

double isLeft(Point point, Point lineStart, Point lineEnd)
{
    // Twice the signed area of the triangle, not a distance. It is positive when point, lineStart
    // and lineEnd run counterclockwise with y up, and 0 when they are in line.
    const Point a = lineStart - point, b = lineEnd - point;
    return a.x * b.y - a.y * b.x;
}

Point getLinePointPerpendicularToPoint(Point lineStart, Point lineEnd, Point point)
{
    return along(lineStart, lineEnd, footPart(lineStart, lineEnd, point));
}

Point getLinePointPerpendicularToPointBetweenEnds(Point lineStart, Point lineEnd, Point point)
{
    const Point foot = getLinePointPerpendicularToPoint(lineStart, lineEnd, point);
    // The foot is computed for the endless line, so it has to be tested against the segment
    // afterwards.
    return point.isValid() && isPointOnLine(lineStart, lineEnd, foot) ? foot : Point{};
}

double shortestDistanceToPoint(Point start, Point end, Point point)
{
    if (!allValid(start, end, point))
        return 0;
    return floatDistance(point, along(start, end, std::clamp(footPart(start, end, point), 0.0f, 1.0f)));
}

double distanceToLine(Point point, Point lineStart, Point lineEnd)
{
    if (!allValid(lineStart, lineEnd, point))
        return 0;
    const Point d = lineEnd - lineStart;
    if (std::abs(d.x) <= kEqualityTolerance && std::abs(d.y) <= kEqualityTolerance)
        return floatDistance(point, lineStart);
    const float part = footPart(lineStart, lineEnd, point);
    // Beyond an end the end itself is taken, so no rounding from along enters the distance.
    return floatDistance(point, part < 0 ? lineStart : part > 1 ? lineEnd : along(lineStart, lineEnd, part));
}

float pointToLineDistance(float px, float py, float x1, float y1, float x2, float y2)
{
    const Point point{px, py}, start{x1, y1}, end{x2, y2}, d = end - start;
    Point nearest = start;
    if (std::abs(d.x) > kReasonableEqualityTolerance || std::abs(d.y) > kReasonableEqualityTolerance) {
        const float part = footPart(start, end, point);
        nearest = part < 0 ? start : part > 1 ? end : along(start, end, part);
    }
    return float(distance(point, nearest));
}

float lineDistance(Point l1Start, Point l1End, Point l2Start, Point l2End)
{
    if (lineIntersects(l1Start, l1End, l2Start, l2End))
        return 0;
    const auto toLine = [](Point point, Point start, Point end) {
        return pointToLineDistance(point.x, point.y, start.x, start.y, end.x, end.y);
    };
    // Segments that do not cross are nearest at an end of one of them, so four distances from ends
    // to segments are enough.
    return std::min(
        {toLine(l1Start, l2Start, l2End), toLine(l1End, l2Start, l2End), toLine(l2Start, l1Start, l1End),
         toLine(l2End, l1Start, l1End)});
}

double offsetToLine(Point point, Point lineStart, Point lineEnd)
{
    const double dx = lineEnd.x - lineStart.x, dy = lineEnd.y - lineStart.y, length = getLength(dx, dy);
    // Without a direction there are no sides, and NaN keeps this apart from a point that lies on
    // the line at distance 0.
    if (length == 0)
        return kNaN;
    // The sign tells the side, and the line is endless: for (0,0)-(10,0) the point (5,3) gives -3.
    return (point.x * dy - point.y * dx + double(lineEnd.x) * lineStart.y - double(lineEnd.y) * lineStart.x)
        / length;
}

} // namespace vardel::geometry
