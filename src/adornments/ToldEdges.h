#pragma once

#include "adornments/Adornments.h"

namespace vardel {

inline constexpr float kLargestCorner = 76.2f; // radius that tells all of an arc; larger ones are sides

// Fills in the told edges of a page or of one piece. A curve that a seam or a sink cuts is one edge, of the
// first piece. Where nothing is closed, what hangs together tells on which side there is no stone; it is the
// answer.
PolygonEdges tellEdges(const std::vector<std::shared_ptr<ShapeAdornments>> &pieces);

} // namespace vardel
