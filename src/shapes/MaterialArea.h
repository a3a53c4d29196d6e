#pragma once

#include "model/elements/SlabShapeElement.h"

namespace vardel {

// Square centimetres of stone. Cutouts are not taken off: what is cut out of a piece is waste.
float materialArea(const SlabShapeElement &shape);
float calculateTotalMaterialArea(const std::vector<std::shared_ptr<SlabShapeElement>> &shapes);

float cutoutArea(const Element &cutout); // 0 when its outline is open

} // namespace vardel
