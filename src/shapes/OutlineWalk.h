#pragma once

#include "model/outline/OutlineElements.h"

namespace vardel {

// Walks along a closed chain in its order, going on with the first element after the last. A walk that does
// not arrive throws ShapeBuilderException; none changes anything.

// None when the element does not touch the point.
std::optional<Point> otherEndOfElement(const Element &element, Point point, float tolerance = kMeets);
std::optional<Point> otherEndOfElementSpanningGaps(const Element &element, Point point); // up to 1/4 inch

// Nothing when the two points are the same place. The key tells the user why it could not be done.
ElementList traverseOutlineReturningElements(
    const ElementList &outline, Point start, Point end,
    const char *failure = "ShapeBuilder_InternalError_FailedToTraverseOutline");
float traverseOutlineReturningDistance(const ElementList &outline, Point start, Point end); // arcs as chords

void traverseGeometryOutlineCheckingForGaps(const ElementList &outline);

} // namespace vardel
