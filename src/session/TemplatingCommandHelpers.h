#pragma once

#include "core/Geometry.h"
#include "core/Polygon.h"
#include "model/elements/LineElement.h"

// What templating commands ask of lines and pieces. What they ask of edges, DrawnEdges answers.
namespace vardel {

// Lines, arcs and ellipses hide with their edge style; all else always shows.
bool isElementEnabledByEdgeStyle(const Element &element, const std::function<bool(int)> &isShowing);

// But for rounding. Their edge styles do not count.
bool areInOnePlace(const Element &a, const Element &b);

// The corner of two lines that meet at 15 to 165 degrees. From its end1 to its end2 one turns
// counter-clockwise, with y up, by no more than half a circle.
std::optional<LineAngle> findLineAngle(Point start1, Point end1, Point start2, Point end2);

bool areLinesCloseToPerpendicular(
    Point line1Start, Point line1End, Point line2Start, Point line2End,
    double toleranceRadians = geometry::kPerpendicularToleranceRadians);

// The nearest line by its start, middle and end; one that has two of them equally near does not count.
ElementPtr getClosestElement(Point point, const ElementList &elements, double maxDistance);

// Whether some of it lies in the polygon or on its outline. Labels count with their corners.
bool isElementIntersectedWithPolygon(const Polygon &polygon, const Element &element);
bool doesPolygonContainAnyPoint(const Polygon &polygon, std::span<const Point> points);

} // namespace vardel
