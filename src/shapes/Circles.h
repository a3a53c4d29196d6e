#pragma once

#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "shapes/WorkShape.h"

namespace vardel {

// Round holes are drawn as ellipses, as chains of arcs or as one arc that closes on itself.

// Circles of at most an inch of radius are drilled.
void addEllipseProperties(EllipseElement &ellipse, const ArcElement &arc, const BuildContext &context);

// The circle that an arc runs all around; null for one to be left rough.
std::shared_ptr<EllipseElement> circleOfSingleArc(const ArcElement &arc, const BuildContext &context);

// The circle that a closed chain of arcs forms, made of these arcs; null when they form none.
std::shared_ptr<EllipseElement> buildOrderedEllipseFromShape(WorkShape &shape);

// Pairs of small arcs that close on each other become holes for the clips of a sink.
void convertArcsIntoSinkClips(ElementList &elements, ElementList arcs, const BuildContext &context);

// A cutout with the lines, arcs and texts among the elements; null when there are none.
std::shared_ptr<DropInElement> createDropInFromElementList(const ElementList &elements);

// The lines and arcs of a cutout as a piece with an outline; null when it has no parts.
WorkShapePtr createWorkShapeFromDropIn(const DropInElement &dropIn, const BuildContext &context);

bool shapeIsACircle(const WorkShape &shape, float tolerance); // made of arcs, and as wide as high
bool containsAtLeastOneBisectableElement(const ElementList &elements); // a cutout that a seam may cut

} // namespace vardel
