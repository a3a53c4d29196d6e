#pragma once

#include "core/Polygon.h"
#include "model/elements/ArcElement.h"

namespace vardel {

// The polygon through the ends of an outline, its arcs as chords of at most 4.5 degrees that miss them by
// half a millimetre at most. None for fewer than three elements that are no valid pair. Throws
// std::invalid_argument when all fall on one or two points.
std::optional<Polygon> createPolygonFromClockwiseOutline(const ElementList &outline);
// The same for elements that run in either direction; throws ShapeBuilderException where two do not meet.
std::optional<Polygon> createPolygonFromPerimeterVertices(const ElementList &outline);

bool isClockwiseAligned(const Polygon &polygon); // false for one without vertices or area
Polygon reversed(const Polygon &polygon);

int calculateNumberOfPointsForAngle(float sweep);
Points calculatePolygonPointsForAnArcByAngle(const ArcElement &arc, float step);
Points calculatePolygonPointsForAnArcByNumberOfPoints(const ArcElement &arc);
void addApproximatedPointsForArcToPolygon(Points &points, const ArcElement &arc);

} // namespace vardel
