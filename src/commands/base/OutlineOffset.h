#pragma once

#include "model/elements/Element.h"

namespace vardel {

// Moves a closed outline of lines and arcs, given in any order, outward by the distance, inward by a negative
// one. Where an element has no room it is marked deleted, and its neighbours meet in a corner. False when no
// closed outline would remain; the elements may have changed all the same.
bool offsetOutline(const ElementList &elements, float distance);

} // namespace vardel
