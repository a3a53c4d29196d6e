#pragma once

#include "model/elements/Element.h"

namespace vardel {

// Sides that were moved may have passed each other, so that the outline crosses itself. It becomes the border
// of all that it runs around. What it left open within is answered: clockwise outlines of holes.
std::vector<ElementList> untangle(ElementList &outline);

} // namespace vardel
