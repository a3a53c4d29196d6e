#pragma once

#include "core/Polygon.h"
#include "model/elements/Element.h"

#include <vector>

// Apron sinks, ranges and pipes are drawn over the edge of a top, to which they leave it open.
namespace vardel {

class DrawingContext;

// Of sides in their order, whose corners may have been measured a little apart; empty when they are not
// closed
Polygon polygonOf(const ElementList &outline);

struct DrawnTop {
    ElementList sides; // a closed outline
    std::vector<ElementList> openings; // at its edges, each with all its sides
};

// What the side was drawn for, if the outline that was found of it is not closed, such as that of a piece
// along an opening; else without sides. Lines for reference are not wanted among the others.
DrawnTop findDrawnTop(
    const Element &side, const ElementList &outline, ElementList lines, const DrawingContext &page);

// The sides of a top have moved. What of the opening lay on them or beyond them moves along, so that it stays
// open. False when it has no room there or, unless it is a circle or group in a top of loose lines, would
// lie beside the top for the most part.
bool moveOpeningAlong(
    const ElementList &opening, const ElementList &before, const ElementList &after,
    const DrawingContext &page);

} // namespace vardel
