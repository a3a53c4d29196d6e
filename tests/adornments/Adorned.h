/*
 * Builds input for tests of the adornments: seam() makes a finalized seam from one straight line,
 * and adorn() puts elements into a drawing, finalizes it and calculates its adornments with the
 * built-in edge styles.
 */
#pragma once

#include "adornments/Adornments.h"
#include "model/entities/DrawingEntity.h"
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

inline AdornmentsPtr adorn(const ElementList &page, std::stop_token stop = {})
{
    DrawingEntity drawing;
    drawing.elements = page;
    drawing.finalizeForRendering();
    AdornmentContext context{drawing, EdgeStyleSetEntity::builtIn()};
    context.stop = stop;
    return calculateAdornments(context);
}

} // namespace vardel
