#pragma once

#include "shapes/DrawnOutlines.h"

namespace vardel {

// A side of an outline that was drawn as a whole, in parts: along a seam, where another such outline lies
// against it, and beyond
struct CommonSide {
    int outline;
    ElementPtr element;
    ElementList along, beyond;
};

// None where the seam also leads elsewhere.
std::vector<CommonSide> commonSidesAlong(const Element &seam, const DrawnOutlines &outlines);

} // namespace vardel
