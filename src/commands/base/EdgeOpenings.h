#pragma once

#include "model/elements/Element.h"

#include <vector>

// Apron sinks, ranges and pipes are drawn over the edge of a top, to which they leave it open.
namespace vardel {

struct DrawnTop {
    ElementList sides; // a closed outline
    std::vector<ElementList> openings; // at its edges, each with all its sides
};

// The top for which the side was drawn, where the outline of its piece also leads along openings; without
// sides elsewhere. Lines for reference are not wanted among the others.
DrawnTop findDrawnTop(const Element &side, const ElementList &outline, ElementList lines);

// The sides of a top have moved. What of the opening lay on them or beyond them moves along, so that it stays
// open. False when nothing of it is left in the top.
bool moveOpeningAlong(const ElementList &opening, const ElementList &before, const ElementList &after);

} // namespace vardel
