#pragma once

#include "model/elements/Element.h"

namespace vardel {

// Throws ShapeBuilderException when an ordered outline is not closed.
void traverseGeometryOutlineCheckingForGaps(const ElementList &outline);

} // namespace vardel
