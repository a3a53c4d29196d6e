#pragma once

#include "core/Point.h"

#include <cmath>

namespace vardel {

class Element;
class SlabShapeElement;

// Arcs only, as wide as high: there is no point in turning it.
bool slabShapeIsACircle(const SlabShapeElement &shape, float tolerance);

// Puts the top left corner of the element's box there.
void moveSegmentToOrigin(Point origin, Element &element);

inline bool isNotGreaterThan(double a, double b, double tolerance)
{
    return a <= b + tolerance;
}

inline bool isBigEqual(double a, double b, double tolerance)
{
    return std::abs(a - b) <= tolerance;
}

} // namespace vardel
