#pragma once

#include "adornments/Adornments.h"

namespace vardel {

// Groups of edges that meet, as far as each closes or at least bends; reference points move outside. The
// edges are changed.
PolygonEdges findPolygonsByLineEdges(const ToldEdges &edges);

} // namespace vardel
