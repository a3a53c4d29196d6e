/*
 * Outlines the band of a measure's label and moves the measure, shifting all four stored points
 * together so that they keep their places relative to each other.
 */
#include "model/elements/MeasurementElement.h"

#include "core/Geometry.h"

namespace vardel {

using namespace geometry;

Points MeasurementElement::boundingBoxCornerPoints() const
{
    constexpr float kHalfBand = 1.5f;
    if (!isValid())
        return {};
    const Segment one = getOffsetLine(_start, _end, kHalfBand),
                  other = getOffsetLine(_start, _end, -kHalfBand);
    // The second side runs backwards, so the corners go round the band without crossing.
    return {one.a, one.b, other.b, other.a};
}

void MeasurementElement::offset(float deltaX, float deltaY)
{
    for (Point *point : {&_start, &_mid, &_end, &_origin})
        *point = point->moved(deltaX, deltaY);
    _dirty = true;
}

void MeasurementElement::offset(Point direction, float distance)
{
    const auto [dx, dy] = getOffsetDeltas(_mid, direction, distance);
    offset(dx, dy);
}

} // namespace vardel
