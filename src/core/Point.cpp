/*
 * Turns, rounds, prints and orders points. Coordinates are kept as floats, while angles and
 * rotations are worked out in double.
 */
#include "core/Point.h"

#include "core/Geometry.h"

namespace vardel {

bool Point::hasZeroZero() const
{
    return isValid() && (std::abs(x) <= 0.5f || std::abs(y) <= 0.5f);
}

double Point::radiansTo(Point other) const
{
    return std::atan2(double(other.y - y), double(other.x - x));
}

// A positive angle turns the x axis toward the y axis: a quarter turn about the origin takes (1,
// 0) to (0, 1).
Point Point::rotated(Point about, double radians) const
{
    const double c = std::cos(radians), s = std::sin(radians);
    const double dx = x - about.x, dy = y - about.y;
    return {float(dx * c - dy * s + about.x), float(dy * c + dx * s + about.y)};
}

Point Point::rounded(int decimalPlaces) const
{
    return {float(geometry::roundToEven(x, decimalPlaces)), float(geometry::roundToEven(y, decimalPlaces))};
}

QString Point::toString() const
{
    return QString("(%1,%2)").arg(x, 0, 'f', 4).arg(y, 0, 'f', 4);
}

bool pointsAreEqual(Point a, Point b)
{
    return a.isValid() ? a.equals(b) : !b.isValid();
}

// The negated tests let a NaN through to the comparison, which is false, so it yields 1.
int comparePoints(Point a, Point b)
{
    if (!(std::abs(a.x - b.x) <= kEqualityTolerance))
        return a.x < b.x ? -1 : 1;
    if (!(std::abs(a.y - b.y) <= kEqualityTolerance))
        return a.y < b.y ? -1 : 1;
    return 0;
}

// An insertion sort: each point moves behind those not greater than it, and stays within the range
// whatever the comparison answers.
void sortPoints(Points &points)
{
    for (auto it = points.begin(); it != points.end(); ++it) {
        const auto place = std::upper_bound(
            points.begin(), it, *it, [](Point a, Point b) { return comparePoints(a, b) < 0; });
        std::rotate(place, it, it + 1);
    }
}

} // namespace vardel
