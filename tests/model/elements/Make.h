/*
 * Builds the small elements the tests share, taking angles in degrees and handing them on in
 * radians.
 */
#pragma once

#include "model/elements/ArcElement.h"
#include "model/elements/LineElement.h"

#include <numbers>

namespace vardel {

inline constexpr double kDegree = std::numbers::pi / 180;

inline std::shared_ptr<LineElement> line(float x1, float y1, float x2, float y2)
{
    return std::make_shared<LineElement>(Point(x1, y1), Point(x2, y2));
}

inline std::shared_ptr<LineElement> ray(float length, double degrees) // from the page's origin
{
    // The sine and cosine are narrowed to float, so ray(8, 90) ends near x = 0 but not exactly on
    // it; compare with a tolerance.
    return line(
        0, 0, length * float(std::cos(degrees * kDegree)), length * float(std::sin(degrees * kDegree)));
}

inline std::shared_ptr<ArcElement> arc(float x, float y, float radius, double fromDegrees, double toDegrees)
{
    return std::make_shared<ArcElement>(
        Point(x, y), radius, float(fromDegrees * kDegree), float(toDegrees * kDegree));
}

// Entries must not be null; an empty list gives 0.
inline float lengthOf(const ElementList &elements)
{
    float length = 0;
    for (const ElementPtr &element : elements)
        length += element->linearLength();
    return length;
}

} // namespace vardel
