#pragma once

#include "session/DrawingContext.h"

// A scribed edge leads back to its wall in a taper, often too steep to be a part of it. What is drawn to the
// corner there is the taper.
namespace vardel {

// The taper in which the side goes on at that end; none where it turns with its wall or was cut off at a
// corner. The stone lies toward the point inside.
FoundElement taperOf(const FoundElement &side, Point end, Point inside, const DrawingContext &page);

// Drawn on to another side, a taper would run into the wall: so its tip first moves to where the wall, drawn
// on, meets the other side. What is no taper stays as it is. The side may be a copy of the one found on the
// page.
void followWall(
    Element &side, const FoundElement &found, const Element &other, Point hitPoint,
    const DrawingContext &page);

} // namespace vardel
