#include "adornments/AdornmentRun.h"
#include "adornments/DrawnEdges.h"
#include "adornments/OutsideSide.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

void findDimensions(AdornmentRun &run)
{
    const LineEdges &edges = run.result.edges;
    const DrawnEdges drawn(run.context.drawing.elements, edges, run.context.styles);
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
        // Both pieces beside a seam have it as an edge.
        if (std::any_of(
                run.result.dimensions.begin(), run.result.dimensions.end(),
                [&whole](const DimensionMeasurement &known) {
                    return (known.start.equals(whole.measurementStart)
                            && known.end.equals(whole.measurementEnd))
                        || (known.start.equals(whole.measurementEnd)
                            && known.end.equals(whole.measurementStart));
                }))
            continue;
        const auto [a, b] = findOutsideOfEdgeElementByLineAndReferencePoint(
            whole.measurementStart, whole.measurementEnd, whole.refDrawPoint, kReferenceLineOffset);
        run.result.dimensions.emplace_back(
            whole.measurementStart, whole.measurementEnd, whole.elements[0]->edgeStyle,
            geometry::midPoint(a, b));
    }
}

} // namespace vardel
