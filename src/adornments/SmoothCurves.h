#pragma once

#include "adornments/Adornments.h"
#include "core/Segment.h"

namespace vardel {

// A front that is bowed like an ellipse consists of many arcs, or of many short lines in old drawings.

// Arcs of one style that run on smoothly, or lines that do: in a row of edges of one element
struct SmoothCurve {
    LineEdges edges;
    bool isPartOfCircle = false; // what one of several pieces has of a round cutout
};
std::vector<SmoothCurve> smoothCurvesOf(const std::vector<LineEdges> &pieces);

// Those of curves that are told by no few radii
QSet<QUuid> arcsOfFreeCurves(const ElementList &elements);

// From the middle of a chord straight to the curve above it
Point bulgeOf(const LineEdge &curve, const Segment &chord);
Point middleOf(const LineEdge &curve);

} // namespace vardel
