#pragma once

#include "session/DrawingContext.h"

namespace vardel {

// A scribed edge leads back to its wall in a taper. Drawn on to another side, that would run into the wall:
// so its tip first moves to where the wall, drawn on, meets the other side. What is no taper stays as it is.
// The side may be a copy of the one found on the page.
void followWall(
    Element &side, const FoundElement &found, const Element &other, Point hitPoint,
    const DrawingContext &page);

} // namespace vardel
