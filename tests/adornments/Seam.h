/*
 * Gives tests a finished seam of one straight line, with the seam's edge style set before its
 * geometry is finalized.
 */
#pragma once

#include "shapes/Page.h"

namespace vardel {

inline std::shared_ptr<SeamLineElement> seam(Point start, Point end)
{
    const auto element = std::make_shared<SeamLineElement>(kSeamEdge);
    element->elements()->push_back(line(start.x, start.y, end.x, end.y));
    element->elements()->front()->setEdgeStyle(kSeamEdge);
    element->finalizeGeometry();
    return element;
}

} // namespace vardel
