#pragma once

#include "model/outline/ShapeEdge.h"

namespace vardel {

class SlabShapeElement;

// A square-cornered strip narrower than 10 inches with an edge toward a wall: it is sawn as drawn.
bool isBacksplashShape(
    const ElementList &finishedOutline, const std::vector<ShapeEdge> &unfinishedEdges,
    const EdgeStyleSetEntity &styles);

bool doesShapeHave4Edges(const std::vector<ShapeEdge> &unfinishedEdges);
bool doesShapeHaveNoCutouts(const SlabShapeElement &shape);

} // namespace vardel
