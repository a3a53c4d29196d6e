#pragma once

#include "core/Point.h"
#include "model/elements/ElementType.h"

#include <QUuid>

namespace vardel {

// The element that a capture is about to make, as far as its points go.
struct GhostElementCapture {
    QUuid elementId = QUuid::createUuid();
    ElementType elementType = ElementType::Unknown;
    Points points;
    float radius = 0;
    bool isLargeArc = false;
};

} // namespace vardel
