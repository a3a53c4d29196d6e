/*
 * Measures pieces and cutouts by turning their outlines into polygons; an outline that gives no
 * polygon counts as 0.
 */
#include "shapes/MaterialArea.h"

#include "model/elements/Lists.h"
#include "model/outline/OutlinePolygon.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/OutlineOrder.h"

namespace vardel {

float materialArea(const SlabShapeElement &shape)
{
    if (shape.isBacksplashShape)
        return shape.unfinishedPolygon().area();
    const auto polygon = createPolygonFromClockwiseOutline(shape.finishedOutline);
    return polygon ? polygon->area() : 0;
}

float calculateTotalMaterialArea(const std::vector<std::shared_ptr<SlabShapeElement>> &shapes)
{
    float total = 0;
    for (const auto &shape : shapes)
        total += materialArea(*shape);
    return total;
}

float cutoutArea(const Element &cutout)
{
    if (!cutout.elements())
        return 0;
    try {
        // Ordering swaps line ends and moves corners in place, so it works on a clone and the
        // cutout stays as drawn. A drop-in skips the ordering and is measured from its perimeter
        // vertices.
        const auto polygon = cutout.type() == ElementType::DropIn
            ? createPolygonFromPerimeterVertices(*cutout.elements())
            : createPolygonFromClockwiseOutline(
                  buildOutlineThenOrderVerticesCW(cloneTree(*cutout.elements()), {}));
        return polygon ? polygon->area() : 0;
    } catch (const ShapeBuilderException &) {
        return 0;
    }
}

} // namespace vardel
