#pragma once

#include <QString>
#include <cmath>
#include <limits>
#include <vector>

namespace vardel {

inline constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();

// Coordinates that differ by no more are the same.
inline constexpr float kEqualityTolerance = 0.0001f;

// A position on a page in centimetres. A default-made point is missing; the page origin is Point{0, 0}.
struct Point {
    float x = kNaN, y = kNaN;

    bool isValid() const { return x == x && y == y; }
    // Both are false when one is missing.
    bool equals(Point other) const
    {
        return std::abs(x - other.x) <= kEqualityTolerance && std::abs(y - other.y) <= kEqualityTolerance;
    }
    bool closeTo(Point other, double tolerance) const { return distance(other) <= tolerance; }
    bool hasZeroZero() const; // within half a centimetre of an axis
    double distance(Point other) const
    {
        const double dx = other.x - x, dy = other.y - y;
        return std::sqrt(dy * dy + dx * dx);
    }
    double radiansTo(Point other) const; // -pi to pi
    Point rotated(Point about, double radians) const;
    Point rotated(double radians) const { return rotated({0, 0}, radians); }
    Point moved(float dx, float dy) const { return {x + dx, y + dy}; }
    Point mirrored() const { return {-x, y}; }
    Point flippedVertical() const { return {x, -y}; }
    Point rounded(int decimalPlaces) const; // halves go to the even neighbour
    QString toString() const;
};

using Points = std::vector<Point>;

inline Point operator-(Point a, Point b)
{
    return {a.x - b.x, a.y - b.y};
}

bool allValid(auto... points)
{
    return (points.isValid() && ...);
}

// Unlike Point::equals, two missing points are equal.
bool pointsAreEqual(Point a, Point b);

// -1, 0 or 1: by x, then by y, where less than 1e-4 is no difference. Such an order contradicts itself in
// chains of close points, which std::sort does not survive: sortPoints does.
int comparePoints(Point a, Point b);
void sortPoints(Points &points);

} // namespace vardel
