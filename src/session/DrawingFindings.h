#pragma once

#include "model/edges/EdgeAdornments.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

struct Adornments;

// Figures of a page, in centimetres.
struct DrawingSummary {
    DrawingSummary() = default;
    DrawingSummary(const Adornments &adornments, const EdgeStyleSetEntity &styles);

    int shapeCount = 0;
    float totalArea = 0; // of the pieces as they are sawn
    float totalMaterialArea = 0;
    StyleLengths edgeStyleToLinearLength; // of finished edges
};

// What a check of a page has found.
struct DrawingValidation {
    bool isFinished = false; // else an empty list of errors says nothing
    std::vector<std::shared_ptr<SlabShapeElement>> shapes = {};
    std::vector<BuildError> errors = {};
};

DrawingValidation validate( // on a worker
    std::shared_ptr<const DrawingEntity> drawing, std::shared_ptr<const EdgeStyleSetEntity> styles,
    std::stop_token stop);

} // namespace vardel
