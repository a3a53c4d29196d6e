#include "adornments/AdornmentRun.h"
#include "adornments/DrawnEdges.h"
#include "adornments/OutsideSide.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

using namespace geometry;

// Both pieces beside a seam have it as an edge.
static std::vector<DimensionMeasurement> withoutRepeated(const std::vector<DimensionMeasurement> &dimensions)
{
    const auto touch = [](Point a, Point b) { return a.closeTo(b, kPointDistanceEqualityTolerance); };
    std::vector<Rect> middles;
    for (const DimensionMeasurement &dimension : dimensions)
        middles.push_back(reachOf(midPoint(dimension.start, dimension.end)));
    const BoxIndex places(middles);
    std::vector<DimensionMeasurement> left;
    for (size_t i = 0; i < dimensions.size(); ++i) {
        const DimensionMeasurement &one = dimensions[i];
        const std::vector<size_t> near = places.find(middles[i]);
        if (std::none_of(near.begin(), near.end(), [&](size_t k) {
                const DimensionMeasurement &other = dimensions[k];
                return k < i
                    && ((touch(other.start, one.start) && touch(other.end, one.end))
                        || (touch(other.start, one.end) && touch(other.end, one.start)));
            }))
            left.push_back(one);
    }
    return left;
}

void findDimensions(AdornmentRun &run)
{
    const LineEdges &edges = run.result.edges;
    const DrawnEdges drawn(run.context.drawing.elements, edges, run.context.styles);
    std::vector<DimensionMeasurement> dimensions;
    QSet<QUuid> measured;
    QSet<const LineEdge *> joined;
    for (const LineEdgePtr &edge : edges) {
        run.checkStop();
        if (joined.contains(edge.get()) || edge->elements.empty() || edge->isEdgeAnArcElement()
            || measured.contains(edge->elements[0]->uuid))
            continue;
        const ExtendedEdge extended = drawn.findExtendedEdges(edge, true, kEdgeAngleTolerance);
        const LineEdge &whole = extended.edge;
        if (!allValid(whole.measurementStart, whole.measurementEnd) || whole.elements.empty())
            continue;
        for (const ElementPtr &element : whole.elements)
            measured.insert(element->uuid);
        for (const LineEdgePtr &part : extended.connected)
            joined.insert(part.get());
        const auto [a, b] = findOutsideOfEdgeElementByLineAndReferencePoint(
            whole.measurementStart, whole.measurementEnd, whole.refDrawPoint, kReferenceLineOffset);
        dimensions.emplace_back(
            whole.measurementStart, whole.measurementEnd, whole.elements[0]->edgeStyle, midPoint(a, b));
    }
    run.result.dimensions = withoutRepeated(dimensions);
}

} // namespace vardel
