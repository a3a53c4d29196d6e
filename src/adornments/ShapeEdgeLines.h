#pragma once

#include "adornments/Adornments.h"

namespace vardel {

class EdgeRuns;
class ElementIndex;

// The edges of a shape on its page, made of the page's own elements. Without polygon when it has no outline.
ShapeAdornments edgeLinesOfDrawnShape(
    const SlabShapeElement &shape, const ElementList &source, const ElementIndex &candidates, EdgeRuns &runs,
    const EdgeStyleSetEntity &styles);

// The edges of a shape that lies on a slab, without its page. An arc begins an edge of its own.
ShapeAdornments edgeLinesOfLayoutShape(const SlabShapeElement &shape, const EdgeStyleSetEntity &styles);

// The sides of a piece by itself whose lengths are told: straight ones from corner to corner, wherever those
// are rounded, and large arcs along their outside.
LineEdges measuredEdgesOf(const SlabShapeElement &shape, const EdgeStyleSetEntity &styles);

// The arcs that ellipses consist of, each with its ellipse: told of as a whole, they are no edges.
QHash<QUuid, QUuid> ellipsesOfArcs(const ElementList &page);

} // namespace vardel
