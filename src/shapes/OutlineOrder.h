#pragma once

#include "shapes/Tolerances.h"
#include "shapes/WorkShape.h"

namespace vardel {

// The outline of a shape: its loose lines, arcs and seam lines as one closed chain in which each element goes
// on where the one before ends. Small gaps are closed on the way. All throw ShapeBuilderException where the
// elements form no closed chain or some are left over.

void buildFinishedOutline(WorkShape &shape); // of its lines and arcs, with its polygon
// False when the shape has no outline that could be a piece of stone.
bool reorderVerticesClockwiseAndCreateBoundingPolygon(WorkShape &shape);

struct OutlineOrder {
    float tolerance = kMeets; // ends that lie no farther apart meet without notice
    QUuid drawing = {};
};
// Clockwise; but an outline of arcs only runs counter-clockwise.
ElementList buildOutlineThenOrderVerticesCW(const ElementList &elements, const OutlineOrder &order);
std::optional<Polygon> buildPolygonFromOutline(const ElementList &outline); // in the order of its vertices

// The outline and the clockwise polygon of a loose list without what is too short; both empty when it has
// none.
struct OutlineAndPolygon {
    ElementList outline;
    Polygon polygon;
    float pointSize = 0;
};
OutlineAndPolygon buildOrderedOutlineAndBoundingPolygonFromElements(ElementList elements, QUuid drawing);

Point crossingWithin(const ElementList &elements); // of two of them, away from their ends; missing if none do

void returnOutlineElementsToCW(const ElementList &outline); // turns lines round until they run head to tail

} // namespace vardel
