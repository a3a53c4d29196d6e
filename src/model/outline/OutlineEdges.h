#pragma once

#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/ShapeEdge.h"

namespace vardel {

// Cuts a finished outline at its real corners, where it turns by more than 15 degrees. A short splash line
// between two sides is part of both, which then are one. Throws ShapeBuilderException for an outline of fewer
// than three elements that are no valid pair.
std::vector<ShapeEdge> buildEdgesFromOutlineElements(
    const ElementList &outline, const EdgeStyleSetEntity &styles);

bool elementIntersectionIsAnEdgeVertex(const Element &a, const Element &b);

// Two points and the edge on which they lie; without them the points are missing.
struct EdgeRun {
    Point start, end;
    const ShapeEdge *edge = nullptr;
};
const ShapeEdge *findLongestEdge(const std::vector<ShapeEdge> &edges); // null when none has a length
EdgeRun endsOfLongestEdge(const std::vector<ShapeEdge> &edges);
// The longest straight run of lines that are not unfinished.
EdgeRun endsAndEdgeOfLongestContiguousFinishedEdge(
    const std::vector<ShapeEdge> &edges, const EdgeStyleSetEntity &styles);
EdgeRun startEndPointsOfLongestFinishedEdge( // of the longest edge when nothing is finished
    const std::vector<ShapeEdge> &edges, const EdgeStyleSetEntity &styles);

} // namespace vardel
