#include "core/Point.h"

#include <cmath>

namespace vardel {

bool Point::equals(Point other) const
{
    return std::abs(x - other.x) < 1e-4f && std::abs(y - other.y) < 1e-4f;
}

bool Point::closeTo(Point other, double tolerance) const
{
    return std::hypot(double(x) - other.x, double(y) - other.y) <= tolerance;
}

Point Point::rotated(Point about, double radians) const
{
    const double c = std::cos(radians), s = std::sin(radians);
    const double dx = double(x) - about.x, dy = double(y) - about.y;
    return {float(about.x + dx * c - dy * s), float(about.y + dx * s + dy * c)};
}

bool pointsAreEqual(Point a, Point b)
{
    return a.isValid() || b.isValid() ? a.equals(b) : true;
}

} // namespace vardel
