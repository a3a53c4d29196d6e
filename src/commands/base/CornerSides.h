#pragma once

#include "model/elements/HitRequest.h"
#include "session/DrawingContext.h"

// Which two sides one means who taps for a corner, where others lie beside them or below.
namespace vardel {

// Where one tapped, and the lines around, the one that was hit first
struct SideTap {
    Point at;
    std::vector<HitResult> lines = {};
};

using CornerSides = std::pair<FoundElement, FoundElement>;

// It is the corner nearest to the taps; but two sides of one top go before others, stone before what was
// measured below it, and ends that are still open before closed ones. None where both taps lie on one side,
// or nothing there meets.
std::optional<CornerSides> findCornerSides(
    const DrawingContext &page, const SideTap &first, const SideTap &second);

// Also where a seam lies between them. Those that belong to no finished piece may become one.
bool areOfOnePiece(const DrawingContext &page, const Element &line, const Element &other);

} // namespace vardel
