#pragma once

#include <limits>
#include <vector>

namespace vardel {

inline constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();

// A position on a page in centimetres. A default-made point is missing; the page origin is Point{0, 0}.
struct Point {
    float x = kNaN, y = kNaN;

    bool isValid() const { return x == x && y == y; }
    bool equals(Point other) const; // 1e-4 per axis; false when one is missing
    bool closeTo(Point other, double tolerance) const; // false when one is missing
    Point rotated(Point about, double radians) const;
    Point moved(float dx, float dy) const { return {x + dx, y + dy}; }
};

using Points = std::vector<Point>;

// Unlike Point::equals, two missing points are equal.
bool pointsAreEqual(Point a, Point b);

} // namespace vardel
