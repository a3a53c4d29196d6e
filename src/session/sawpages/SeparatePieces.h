#pragma once

#include "model/elements/SlabShapeElement.h"

#include <stop_token>

namespace vardel {

using SawPieces = std::vector<std::shared_ptr<SlabShapeElement>>;

// Makes room for the saw: pieces that share a seam are moved apart by the distance, and what then still
// touches another piece is pushed clear of it. Throws BuildCancelled.
void separatePieces(
    const SawPieces &pieces, float distance, const EdgeStyleSetEntity &styles, const std::stop_token &stop);

} // namespace vardel
