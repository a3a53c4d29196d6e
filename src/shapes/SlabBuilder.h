#pragma once

#include "shapes/SlabLayoutConfiguration.h"

namespace vardel {

class DrawingEntity;
class LayoutEntity;

using SlabShapes = std::vector<std::shared_ptr<SlabShapeElement>>;
using Slabs = std::vector<std::shared_ptr<SlabElement>>;

// What laying out reads of the job.
struct SlabJob {
    const std::vector<DrawingEntity> &drawings;
    const EdgeStyleSetEntity &styles;
};

// Lays the shapes out on slabs of the product, which join the layout. The pieces of a seamed shape come first
// and stay together. Answers the shapes that fit on no slab: they join the layout's unassigned ones. After an
// error everything lies where it lay.
SlabShapes layoutShapesOnSlab(
    LayoutEntity &layout, const SlabProduct &product, SlabShapes shapes, const SlabJob &job,
    const SlabLayoutConfiguration &configuration = {});

// The same for all shapes that lie on slabs of this product and configuration already; they get new slabs. A
// template layout stays as it is.
SlabShapes relayoutShapesOnSlabsForSlabProduct(
    LayoutEntity &layout, const SlabProduct &product, const SlabJob &job,
    const SlabLayoutConfiguration &configuration);

// The slabs that the shapes would need. They don't join the layout; shapes too large for the product do.
Slabs mockSlabLayout(LayoutEntity &layout, const SlabProduct &product, SlabShapes shapes, const SlabJob &job);

struct ShapesOfDrawing {
    QUuid drawing; // null for the shapes of all pages that the job no longer has
    SlabShapes shapes;
};
std::vector<ShapesOfDrawing> groupByDrawing(
    const SlabShapes &shapes, const std::function<bool(QUuid)> &isOfJob);

void sortShapesByHorizontalSize(SlabShapes &shapes); // the widest first
void sortShapesByVerticalSize(SlabShapes &shapes); // the tallest first

// Upright, but for backsplashes, circles and what is wider than the product's slabs are high.
void rotateShapesBy90Degrees(const SlabShapes &shapes, const SlabProduct &product);

} // namespace vardel
