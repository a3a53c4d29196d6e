#pragma once

#include "model/elements/HitRequest.h"

namespace vardel {

// The line that was hit, of a seam the one nearest to the point; null for anything else.
std::shared_ptr<Element> measuredLine(const HitResult &hit, Point at);

// The distance between two points as it is pinned to the page.
std::shared_ptr<Element> pinnedLength(Point start, Point end);

} // namespace vardel
