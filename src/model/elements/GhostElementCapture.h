#pragma once

#include "core/Id.h"
#include "core/Point.h"
#include "model/elements/ElementType.h"

namespace vardel {

// The element that a capture is about to make, as far as its points go.
struct GhostElementCapture {
    QUuid elementId = newId();
    ElementType elementType = ElementType::Unknown;
    Points points;
    float radius = 0;
    bool isLargeArc = false;
};

} // namespace vardel
