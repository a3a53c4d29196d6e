#pragma once

#include "core/Geometry.h"
#include "model/elements/ArcElement.h"

#include <optional>

namespace vardel {

// An outline runs clockwise with y up and consists of lines, arcs and seam lines. Arcs are stored
// counter-clockwise, so it enters a bulging one at its end; an outline of arcs only runs counter-clockwise.

// Ends that lie no farther apart meet.
inline constexpr float kMeets = geometry::kPointDistanceEqualityTolerance;

Point elementStartPoint(const Element &element); // missing for other kinds
Point elementEndPoint(const Element &element);
void swapLineEnds(Element &element); // not those of an arc

// Joins an outline's element to the one after it; false when they lie farther apart.
bool setCurrentEndToNextStartIfWithinPointEqualityDistance(
    Element &current, const Element &next, float tolerance);
bool areLinesNotOnSameEdge(const Element &a, const Element &b); // lines with a corner between them

// The ends, one of each element, that lie closest together; missing for containers.
std::pair<Point, Point> findClosestPointsBetweenElements(const Element &a, const Element &b);

bool isAPoint(const Element &element, float size); // a line, arc or seam line that is shorter
bool shapeComprisingOnlyArcs(const ElementList &elements); // false for an empty list
// Of its longer axis, in radians; 0 for a circle; none for other outlines. Ovals have no sides to go by.
std::optional<double> directionOfOval(const ElementList &outline);
// A line and an arc or two arcs that close on each other.
bool isAValidShapeWithTwoElements(const ElementList &elements);
bool isASingleArcCircle(const Element &element);
bool arcsShareBothVertices(const Element &a, const Element &b, float tolerance);

// The arcs of a closed curve as one counter-clockwise chain; empty when there is something else among them.
// Throws ShapeBuilderException when one is missing or left over.
ElementList buildEllipseAndOrderArcElementsCCW(const ElementList &elements);

} // namespace vardel
