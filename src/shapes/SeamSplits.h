#pragma once

#include "shapes/SeamGeometry.h"
#include "shapes/WorkShape.h"

namespace vardel {

// A shape cut at a seam that runs from outline to outline. The new piece lies clockwise from the seam's start
// to its end.
struct SplitShape {
    WorkShapePtr rest, piece;
};
SplitShape splitAtSeamLine(const WorkShape &shape, const SeamLinePtr &seam);

} // namespace vardel
