/*
 * Fits pieces into one row of a slab, each placed piece moving xOffset on so that availableWidth()
 * shrinks for the next.
 */
#include "model/elements/SlabRow.h"

#include "core/Geometry.h"

namespace vardel {

using namespace geometry;

SlabRow::SlabRow(Point origin, float width, float height, bool isBacksplash)
    : slabOrigin(origin)
    , width(width)
    , height(height)
    , isBacksplash(isBacksplash)
    , rowRectangle(origin.y + height, origin.x, origin.y + 2 * height, origin.x + width)
    , remainingRectangle(rowRectangle)
{
}

bool SlabRow::placeShape(SlabShapeElement &shape, float gap, bool isTrial)
{
    const float shapeWidth = shape.boundingBox().width(), shapeHeight = shape.boundingBox().height();
    // The saw goes through below the pieces: none may lie in its way.
    const float room = height - gap + kEqualityTolerance;
    if (shape.isBacksplashShape != isBacksplash
        || (isBacksplash && !isEqual(shapeHeight, height - gap, kReasonableEqualityTolerance))
        || shapeWidth > availableWidth() || (!isBacksplash && shapeHeight > room))
        return false;
    // Upright, a 20 by 10 piece books 10 plus the gap instead of 20, provided the row has room for
    // its 20 in height.
    if (roundToEven(shapeWidth, 3) > roundToEven(shapeHeight, 3) && room > shapeWidth)
        shape.rotate(kPiOver2);
    shape.setTopLeftToZeroOrigin();
    if (!isTrial)
        shape.offset(slabOrigin.x + xOffset, slabOrigin.y);
    // The box is read again because a turn has swapped its sides. A trial books the length too, so
    // later pieces meet the same limits.
    xOffset += shape.boundingBox().width() + gap;
    return true;
}

void SlabRow::offset(float deltaX, float deltaY)
{
    rowRectangle.offsetByPoint({deltaX, deltaY});
    remainingRectangle.offsetByPoint({deltaX, deltaY});
}

} // namespace vardel
