#pragma once

#include "core/Point.h"

namespace vardel {

class DrawingContext;

// By how much a way that begins at the place must be turned to run along a side there, or square to it: walls
// hardly ever stand quite square. 0 where no side passes.
double skewOfSides(const DrawingContext &page, Point place, double way);

} // namespace vardel
