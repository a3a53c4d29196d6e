#pragma once

#include "adornments/Adornments.h"
#include "core/Segment.h"

namespace vardel {

// A front that is bowed like an ellipse consists of many arcs, or of many short lines in old drawings.
// Whoever reads a page sees one edge: it has one length and one name.

// The edges in their order; arcs of one style that run on smoothly are together, in a row. So are the lines
// of curves, which come first; the other edges are without them.
std::vector<LineEdges> groupSmoothCurves(const LineEdges &edges);

// One edge for such a group, measured along its outside; what is straight or rounds a corner stays itself.
LineEdgePtr joinSmoothCurve(const LineEdges &group);

// Those of curves that are told by no few radii
QSet<QUuid> arcsOfFreeCurves(const ElementList &elements);

bool isCurved(const LineEdge &edge); // of arcs alone

// From the middle of a chord straight to the arcs above it
Point bulgeOf(const ElementList &arcs, const Segment &chord);

} // namespace vardel
