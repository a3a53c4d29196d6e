/*
 * Tests and moves elements by their bounding boxes.
 */
#include "shapes/SlabHelpers.h"

#include "core/Geometry.h"
#include "model/elements/SlabShapeElement.h"
#include "model/outline/OutlineElements.h"

namespace vardel {

using namespace geometry;

bool slabShapeIsACircle(const SlabShapeElement &shape, float tolerance)
{
    // Both sides are rounded before they are compared within the tolerance.
    const Rect &box = shape.boundingBox();
    return !box.isEmpty() && shapeComprisingOnlyArcs(shape.finishedOutline)
        && isBigEqual(roundToEven(box.height(), 3), roundToEven(box.width(), 3), tolerance);
}

void moveSegmentToOrigin(Point origin, Element &element)
{
    // An invalid origin or an empty box leaves the element in place. With the box's left at 12, an
    // origin at x = 5 moves it by -7.
    const Rect box = element.boundingBox();
    if (origin.isValid() && !box.isEmpty())
        element.offset(origin.x - box.left, origin.y - box.top);
}

} // namespace vardel
