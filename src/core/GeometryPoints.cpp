/*
 * Tolerant comparison of floating-point values and small planar work on points: lengths, offsets,
 * midpoints, and the choice of the nearer or farther of two. The functions keep no state and can
 * be called in any order. Lengths pass through double and are narrowed to float when a coordinate
 * or float result is made. Both circle functions are pointFromAngleDistance() with the arguments
 * in another order.
 */
#include "core/Geometry.h"

namespace vardel::geometry {

bool isEqual(float value1, float value2, float tolerance)
{
    return tolerance >= std::abs(value1 - value2);
}

bool isEqual(double value1, double value2, double tolerance)
{
    return tolerance >= std::abs(value1 - value2);
}

bool isWithin(double value, double low, double high)
{
    // The two tolerance tests also admit a value slightly outside either end.
    return (low < value && value < high) || std::abs(value - low) <= kEqualityTolerance
        || std::abs(value - high) <= kEqualityTolerance;
}

// Asked for several times per line: std::pow would be most of that work.
static double powerOfTen(int exponent)
{
    // Exponents 0 to 9 index the table; negative and larger ones fall through to std::pow.
    static constexpr double powers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9};
    return exponent >= 0 && exponent < int(std::size(powers)) ? powers[exponent] : std::pow(10.0, exponent);
}

double roundToEven(double value, int decimalPlaces)
{
    const double scale = powerOfTen(decimalPlaces);
    // Under the default rounding mode ties go to the even neighbour: 2.5 becomes 2 and 3.5 becomes
    // 4 with no decimal places.
    return std::nearbyint(value * scale) / scale;
}

int compareFloatNumbers(float value1, float value2, int decimalPlaces)
{
    float difference = value1 - value2, tolerance = kEqualityTolerance;
    if (decimalPlaces >= 1) {
        const auto rounded = [&](double value) { return float(roundToEven(value, decimalPlaces)); };
        // The difference is rounded once more so that one step is the same float as the tolerance.
        // With two places, 1.004 and 1.013 become 1.00 and 1.01 and count as equal, while 1.00 and
        // 1.02 give -1.
        difference = rounded(rounded(value1) - rounded(value2));
        tolerance = rounded(1 / powerOfTen(decimalPlaces));
    }
    if (std::abs(difference) <= tolerance)
        return 0;
    return difference < 0 ? -1 : 1;
}

float findSmallestValue(const std::vector<float> &values)
{
    // An empty list returns this start value; a NaN in the list loses the comparison and is
    // skipped.
    float smallest = std::numeric_limits<float>::max();
    for (const float value : values)
        smallest = std::min(smallest, value);
    return smallest;
}

float findLargestValue(const std::vector<float> &values)
{
    // lowest() is the most negative float; min() would be a tiny positive one and hide lists of
    // negative values.
    float largest = std::numeric_limits<float>::lowest();
    for (const float value : values)
        largest = std::max(largest, value);
    return largest;
}

bool equalsPoints(Point p1, Point p2, float tolerance)
{
    // Tested per axis, so with a tolerance of 1 the points (0, 0) and (1, 1) are equal although
    // about 1.41 apart.
    return std::abs(p1.x - p2.x) <= tolerance && std::abs(p1.y - p2.y) <= tolerance;
}

double distance(Point p1, Point p2)
{
    return p1.distance(p2);
}

double getLength(double dx, double dy)
{
    return std::sqrt(dy * dy + dx * dx);
}

float hypotenuse(float s1, float s2)
{
    return float(getLength(s1, s2));
}

bool startAndEndPointsAreSame(Point start1, Point end1, Point start2, Point end2, float tolerance)
{
    const auto touch = [tolerance](Point a, Point b) { return a.closeTo(b, tolerance); };
    return (touch(start1, start2) && touch(end1, end2)) || (touch(start1, end2) && touch(end1, start2));
}

Point midPoint(Point p1, Point p2)
{
    return {p1.x + (p2.x - p1.x) * 0.5f, p1.y + (p2.y - p1.y) * 0.5f};
}

Point pointFromAngleDistance(Point point, float angle, float distance)
{
    return {point.x + std::cos(angle) * distance, point.y + std::sin(angle) * distance};
}

Point calculatePoint(Point a, Point b, float distance)
{
    // The two points must differ, or the zero length makes the result NaN. A distance beyond b
    // extends the line: from (0, 0) towards (3, 4) by 10 gives f = 2 and the point (6, 8).
    const double dx = b.x - a.x, dy = b.y - a.y, f = distance / getLength(dx, dy);
    return {float(a.x + f * dx), float(a.y + f * dy)};
}

Point polarCoordinate(Point center, float radius, float absoluteAngleFromZero)
{
    return pointFromAngleDistance(center, absoluteAngleFromZero, radius);
}

Point findPointOnCircle(Point origin, float radius, float radians)
{
    return pointFromAngleDistance(origin, radians, radius);
}

Offset calcOffsetBetweenPoints(Point pt1, Point pt2)
{
    return {pt2.x - pt1.x, pt2.y - pt1.y};
}

bool isCloserToRefPoint(Point targetPoint, Point refPoint, Point closestPoint)
{
    return distance(refPoint, targetPoint) < distance(refPoint, closestPoint);
}

Point findClosestPointToPoints(Point p, Point p1, Point p2)
{
    if (!allValid(p, p1, p2))
        return {};
    // A tie goes to p1 here but to p2 in findFarthestPointToPoints(), so the two still return
    // different arguments.
    return distance(p, p1) <= distance(p, p2) ? p1 : p2;
}

Point findFarthestPointToPoints(Point p, Point p1, Point p2)
{
    if (!allValid(p, p1, p2))
        return {};
    return distance(p, p1) > distance(p, p2) ? p1 : p2;
}

Segment reorderPointsByLeftMost(Point p1, Point p2)
{
    const bool sameX = std::abs(p1.x - p2.x) <= kEqualityTolerance;
    const bool sameY = std::abs(p1.y - p2.y) <= kEqualityTolerance;
    // With nearly equal x the larger y comes first, so (1, 2) and (1, 5) are swapped; points equal
    // in both keep their order.
    const bool swap = sameX ? p2.y > p1.y && !sameY : p1.x > p2.x;
    return swap ? Segment{p2, p1} : Segment{p1, p2};
}

} // namespace vardel::geometry
