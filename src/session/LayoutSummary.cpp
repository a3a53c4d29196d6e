/*
 * Counts and measures a layout for display. summarize() walks the slabs once to gather their
 * pieces, area and products, adds the pieces that lie on none, and derives areas, lengths, yield
 * and text from that. The order at its end matters: areSameSize() reads the finished productMap,
 * and usageOf() reads both that and allProductsSameSize.
 */
#include "session/LayoutSummary.h"

#include "core/TextOf.h"
#include "core/Units.h"
#include "model/entities/LayoutEntity.h"
#include "shapes/MaterialArea.h"

namespace vardel {

// The lines follow productMap, hence the order in which the products first appear on the slabs.
static QString usageOf(LayoutEntity &layout, const LayoutSummary &summary, const Units &units)
{
    QStringList lines;
    for (const auto &[uuid, count] : summary.productMap) {
        const auto product
            = std::find_if(layout.slabProducts.begin(), layout.slabProducts.end(), [&](const auto &product) {
                  return product.productUuid == uuid;
              });
        // A slab may name a product that the layout does not hold. It gets no line here, though
        // its slabs are still in slabCount.
        if (product == layout.slabProducts.end())
            continue;
        const auto format = [&](float size) { return units.formatWithUnit(size, 0, units.shortSuffix()); };
        product->dimensions = format(product->height) + 'x' + format(product->width);
        const QString description = summary.allProductsSameSize ? product->slabInfoBasicDescription()
                                                                : product->slabInfoEnhancedDescription();
        lines << textOf("LayoutDetails_JobSlabUsage")
                     .arg(QString::number(count), count > 1 ? "s" : "", description);
    }
    return lines.join('\r');
}

static bool areSameSize(const LayoutEntity &layout, const LayoutSummary &summary)
{
    std::vector<const SlabProduct *> used;
    for (const auto &[uuid, count] : summary.productMap)
        if (const SlabProduct *product = layout.findSlabProductByUuid(uuid))
            used.push_back(product);
    const auto isSame = [](float a, float b) { return std::abs(a - b) <= kEqualityTolerance; };
    // Each product is compared with the next and the last with the first, so a single one meets
    // itself and passes. Closing the ring matters because of the tolerance: of widths w, w + t and
    // w + 2t, with t just within it, both neighbours agree and only the step from last to first
    // finds the difference.
    for (std::size_t i = 0; i < used.size(); ++i) {
        const SlabProduct &next = *used[(i + 1) % used.size()];
        if (!isSame(used[i]->width, next.width) || !isSame(used[i]->height, next.height))
            return false;
    }
    return true;
}

LayoutSummary summarize(LayoutEntity &layout, const Units &units)
{
    LayoutSummary summary;
    std::vector<LayoutEntity::Shape> shapes;
    for (const LayoutEntity::Slab &slab : layout.slabs) {
        // Nothing of a deleted slab counts: neither its pieces nor its area or product.
        if (slab->isDeleted)
            continue;
        shapes.insert(shapes.end(), slab->shapes.begin(), slab->shapes.end());
        ++summary.slabCount;
        summary.totalSlabArea += slab->width * slab->height;
        const auto known
            = std::find_if(summary.productMap.begin(), summary.productMap.end(), [&](const auto &entry) {
                  return entry.first == slab->productUuid;
              });
        if (known == summary.productMap.end())
            summary.productMap.emplace_back(slab->productUuid, 1);
        else
            ++known->second;
    }
    shapes.insert(shapes.end(), layout.unassignedSlabShapes.begin(), layout.unassignedSlabShapes.end());
    summary.shapeCount = int(shapes.size());
    for (const LayoutEntity::Shape &shape : shapes)
        summary.totalArea += shape->unfinishedPolygon().area();
    summary.totalMaterialArea = calculateTotalMaterialArea(shapes);
    summary.edgeStyleToLinearLength = calcUnfinishedEdgeStyleLinearLengthForShapes(shapes);
    // Rounded down: pieces of 2 on slabs of 3 give 66. Pieces that lie on no slab are in totalArea
    // too, so the yield can pass 100.
    if (summary.totalSlabArea > 0)
        summary.totalYield = std::floor(summary.totalArea / summary.totalSlabArea * 100);
    summary.allProductsSameSize = areSameSize(layout, summary);
    summary.slabUsage = usageOf(layout, summary, units);
    return summary;
}

// Needs only the sizes of the lists, so no outline is measured and summarize() need not have run.
QString layoutOverview(const LayoutEntity &layout)
{
    std::size_t shapes = layout.unassignedSlabShapes.size();
    for (const LayoutEntity::Slab &slab : layout.slabs)
        shapes += slab->shapes.size();
    return textOf("JobLayout_Summary").arg(layout.slabs.size()).arg(shapes);
}

} // namespace vardel
