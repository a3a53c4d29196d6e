#pragma once

#include "adornments/Adornments.h"
#include "adornments/ElementChains.h"

namespace vardel {

// Which side of a line faces away from the countertop. A side is the sign of the offset that leads to it; the
// box is that of all elements.

int findOutsideOfEdgeLineElement( // 0 when something stands on both sides
    const Element &line, const ElementList &elements, const Rect &box);

// The line moved outside or inside. Only what the target is connected with takes a side.
Segment findSideOfEdgeElementByLine(
    const Element &target, const Element &line, const ElementChains &chains, float offset, const Rect &box,
    bool isOutside);

// The line moved inside the shape that has the element on its edge; else as above.
Segment findInsideOfEdgeElementByLine(
    const Adornments &adornments, const Element &element, const Element &line, const ElementChains &chains,
    float offset, const Rect &box);

// The line moved to the side of the point.
Segment findOutsideOfEdgeElementByLineAndReferencePoint(Point start, Point end, Point refPoint, float offset);

} // namespace vardel
