#pragma once

#include "adornments/Adornments.h"

namespace vardel {

class ArcElement;

// Adds the edge of a line, which grows over all candidates that continue it in a straight line, or of an arc
// alone. Nothing for elements that are short or have an edge already.
void addEdgeOf(
    const ElementPtr &element, QSet<QUuid> &processed, LineEdges &edges, const ElementList &candidates,
    const EdgeStyleSetEntity &styles);

// Where a line would meet the straight line beyond an arc that rounds their corner; missing when the arc is
// no such. The reference point is the arc's end away from the line.
Point findPossibleSharpCornerPointWithArc(
    const LineElement &line, Point refPoint, const ArcElement &arc, const EdgeStyleSetEntity &styles,
    const ElementList &excluded, const ElementList &candidates);

// Straight edges are measured to the sharp corners that rounding arcs have cut off.
void findMeasurementPoints(
    LineEdge &edge, const LineEdges &neighbours, const ElementList &candidates,
    const EdgeStyleSetEntity &styles);

// Parallel, and one end of either on the other line or no more than 1/32 inch away.
bool areLineElementsOnSameEdge(const Element &line1, const Element &line2);

} // namespace vardel
