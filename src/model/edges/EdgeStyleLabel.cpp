/*
 * Sizes, moves and turns the label of an edge style and tells whether two labels overlap. Moving
 * and turning leave boundingBox as it was, so updateBoundingBox() has to follow them;
 * setWidthHeight() calls it itself.
 */
#include "model/edges/EdgeStyleLabel.h"

#include "core/Geometry.h"

namespace vardel {

using namespace geometry;

void EdgeStyleLabel::setWidthHeight(float newWidth, float newHeight)
{
    width = newWidth, height = newHeight;
    updateBoundingBox();
}

void EdgeStyleLabel::updateBoundingBox()
{
    // A label without a start or text keeps its former box.
    if (isValid())
        boundingBox = calculateRectangleByPoints(corners());
}

void EdgeStyleLabel::offset(Point direction, float distance)
{
    const auto [dx, dy] = getOffsetDeltas(start, end, direction, distance, 1000);
    offset(dx, dy);
}

void EdgeStyleLabel::rotate(Point origin, double radians)
{
    start = start.rotated(origin, radians);
    end = end.rotated(origin, radians);
    angle = turned(angle, radians);
}

bool EdgeStyleLabel::isOverlapped(const EdgeStyleLabel &other) const
{
    // The boxes are compared first, which spares the polygon test for labels that lie well apart.
    return other.isValid() && !polygon.points().empty() && !other.polygon.points().empty()
        && polygon.boundingBox().intersectRect(other.polygon.boundingBox())
        && polygon.intersectsWith(other.polygon, false);
}

} // namespace vardel
