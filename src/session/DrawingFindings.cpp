/*
 * Derives a page's figures from finished adornments, and its errors from a fresh build of its
 * shapes.
 */
#include "session/DrawingFindings.h"

#include "adornments/Adornments.h"
#include "model/entities/DrawingEntity.h"
#include "shapes/MaterialArea.h"

namespace vardel {

DrawingSummary::DrawingSummary(const Adornments &adornments, const EdgeStyleSetEntity &styles)
{
    const auto stone = stoneOf(adornments, styles);
    shapeCount = int(stone.size());
    totalMaterialArea = calculateTotalMaterialArea(stone);
    edgeStyleToLinearLength = calcFinishedEdgeStyleLinearLengthForShapes(stone);
    // Adds up the unfinished outlines, apart from the material area, which has its own calculation
    // above.
    for (const auto &shape : stone)
        totalArea += shape->unfinishedPolygon().area();
}

DrawingValidation validate(
    std::shared_ptr<const DrawingEntity> drawing, std::shared_ptr<const EdgeStyleSetEntity> styles,
    std::stop_token stop)
{
    try {
        BuildResult built = buildShapesFromDrawing(*drawing, *styles, {.shouldLogErrors = false}, stop);
        return {true, std::move(built.shapes), std::move(built.errors)};
    } catch (const BuildCancelled &) {
        // The default has isFinished false, so a cancelled check cannot pass for a page without
        // errors.
        return {};
    }
}

} // namespace vardel
