/*
 * Decides from the edges of a shape whether it is a narrow rectangular strip that meets a wall.
 * The style of the wall edge is looked up in the finished outline, while the count, angles and
 * lengths come from the unfinished edges.
 */
#include "shapes/Backsplash.h"

#include "core/Geometry.h"
#include "model/elements/LineElement.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

static bool areAllEdgesPerpendicular(const std::vector<ShapeEdge> &edges)
{
    for (size_t i = 0; i < edges.size(); ++i) {
        // The index wraps around, so the last edge is compared with the first. An empty list
        // passes, which is why isBacksplashShape() asks for four edges before this.
        const ShapeEdge &edge = edges[i], &next = edges[(i + 1) % edges.size()];
        if (!LineElement::areLinesPerpendicular(
                LineElement(edge.start(), edge.end()), LineElement(next.start(), next.end()),
                geometry::kParallelAngleToleranceRadians))
            return false;
    }
    return true;
}

bool doesShapeHave4Edges(const std::vector<ShapeEdge> &unfinishedEdges)
{
    return unfinishedEdges.size() == 4;
}

bool doesShapeHaveNoCutouts(const SlabShapeElement &shape)
{
    return shape.finishedCutouts.empty();
}

bool isBacksplashShape(
    const ElementList &finishedOutline, const std::vector<ShapeEdge> &unfinishedEdges,
    const EdgeStyleSetEntity &styles)
{
    // Lengths are in centimetres: 25.4 are the 10 inches. An edge of exactly that length is not
    // narrow.
    constexpr float kMaximumHeight = 25.4f;
    const auto isTowardWall = [&](const ElementPtr &element) {
        return styles.is(element->edgeStyle, EdgeCharacteristic(kSplash | kUnfinished));
    };
    const auto isNarrow = [](const ShapeEdge &edge) { return edge.length < kMaximumHeight; };
    return std::any_of(finishedOutline.begin(), finishedOutline.end(), isTowardWall)
        && doesShapeHave4Edges(unfinishedEdges) && areAllEdgesPerpendicular(unfinishedEdges)
        && std::any_of(unfinishedEdges.begin(), unfinishedEdges.end(), isNarrow);
}

} // namespace vardel
