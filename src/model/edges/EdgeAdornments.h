#pragma once

#include "core/Segment.h"
#include "model/edges/LineEdge.h"

namespace vardel {

class Polygon;
class SlabShapeElement;

// Edge styles with the length of the lines and arcs that have them, in the order in which they first occur.
using StyleLengths = std::vector<std::pair<int, float>>;
void addStyleLengths(StyleLengths &lengths, const ElementList &elements);
StyleLengths calcEdgeStyleLinearLength(const ElementList &page); // and in its containers, one level deep
StyleLengths calcFinishedEdgeStyleLinearLengthForShapes(
    const std::vector<std::shared_ptr<SlabShapeElement>> &shapes);
StyleLengths calcUnfinishedEdgeStyleLinearLengthForShapes(
    const std::vector<std::shared_ptr<SlabShapeElement>> &shapes);

// The style that covers most of the elements; the reference style when none does, and with linesOnly when
// there is an arc among them.
int getMainEdgeStyleFromElements(
    const ElementList &elements, const EdgeStyleSetEntity &styles, bool linesOnly);

LineEdge createLineEdgeFromElements(ElementList elements); // at least one, each meeting the next
std::vector<LineEdge> splitLineEdgeByEdgeStyle(const LineEdge &edge);

// The parallel to an edge inside or outside of its piece. A reference corner lies outside and replaces the
// polygon.
Segment findInsideOffsetLine(
    Point start, Point end, const Polygon &polygon, float offset, Point refCornerPoint = {});
Segment findOutsideOffsetLine(Point start, Point end, const Polygon &polygon, float offset);

} // namespace vardel
