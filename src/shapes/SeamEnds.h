#pragma once

#include "shapes/SeamGeometry.h"
#include "shapes/WorkShape.h"

namespace vardel {

// Makes sure that a seam of the shape can cut it: brings its ends to corners of the outline, which gets new
// ones where it has none. Answers false for a seam that ends on another one and has to wait for it to be cut.
// Throws ShapeBuilderException where an end lies too far from the outline.
bool bringSeamToOutline(WorkShape &shape, SeamLineElement &seam);

} // namespace vardel
