/*
 * Turns the told edges of shapes into lengths for the page. Straight ones are extended through
 * DrawnEdges over neighbours and scribe lines, longest first, and those that were joined on the
 * way are not measured again. Bowed ones are added as they are. withoutRepeated then lets one of
 * two coinciding edges give way, and what is left becomes measurements, each with a point on its
 * outer side.
 */
#include "adornments/AdornmentRun.h"
#include "adornments/DrawnEdges.h"
#include "adornments/OutsideSide.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

using namespace geometry;

// An edge that stops at 95, where a rounding begins, but is measured to 100 is such a one.
static bool isMeasuredToCorner(const LineEdge &edge)
{
    return !startAndEndPointsAreSame(edge.start, edge.end, edge.measurementStart, edge.measurementEnd);
}

// Of two edges with the same ends, or the same measured ends, one gives way: the one without a
// corner or, if they are alike in this, the later one. With a plain edge at index 0, one with a
// corner at 1 and a plain one at 2, the one at 1 is left.
LineEdges withoutRepeated(const LineEdges &edges)
{
    // One box for each edge in the same order, as the indices found in places are used for edges
    // below.
    std::vector<Rect> boxes;
    for (const LineEdgePtr &edge : edges) {
        boxes.push_back(reachOf(edge->start));
        for (const Point point : {edge->end, edge->measurementStart, edge->measurementEnd})
            boxes.back().adjustRectangle(reachOf(point));
    }
    const BoxIndex places(std::move(boxes));
    LineEdges left;
    for (size_t i = 0; i < edges.size(); ++i) {
        const LineEdge &one = *edges[i];
        const auto isMeasuredBy = [&](size_t k) {
            const LineEdge &other = *edges[k];
            const bool hasCorner = isMeasuredToCorner(other);
            return k != i && (hasCorner == isMeasuredToCorner(one) ? k < i : hasCorner)
                && (startAndEndPointsAreSame(one.start, one.end, other.start, other.end, kSameSideTolerance)
                    || startAndEndPointsAreSame(
                        one.measurementStart, one.measurementEnd, other.measurementStart,
                        other.measurementEnd, kSameSideTolerance));
        };
        const std::vector<size_t> near = places.find(reachOf(one.mid()));
        if (std::none_of(near.begin(), near.end(), isMeasuredBy))
            left.push_back(edges[i]);
    }
    return left;
}

void findDimensions(AdornmentRun &run)
{
    LineEdges edges, curves;
    for (const auto &shape : run.result.shapeAdornments)
        for (const auto &edge : shape->toldEdges)
            if (edge->kind == ToldEdge::Straight)
                edges.push_back(edge);
            else if (edge->kind == ToldEdge::Bowed && !edge->isEdgeAnArcElement()) // which has a radius
                curves.push_back(edge);
    const DrawnEdges drawn(run.context.drawing.elements, edges, run.context.styles);
    LineEdges wholeEdges;
    QSet<QUuid> measured; // together with the scribe lines before them
    QSet<const LineEdge *> joined;
    const auto isMeasured
        = [&measured](const ElementPtr &element) { return measured.contains(element->uuid); };
    LineEdges longestFirst = edges; // which of them the others join does not depend on the order of drawing
    std::stable_sort(
        longestFirst.begin(), longestFirst.end(), [](const LineEdgePtr &a, const LineEdgePtr &b) {
            const auto rank = [](const LineEdge &edge) {
                return std::tuple(-edge.edgeLength(), edge.mid().x, edge.mid().y);
            };
            return rank(*a) < rank(*b);
        });
    for (const LineEdgePtr &edge : longestFirst) {
        run.checkStop();
        if (joined.contains(edge.get())
            || std::all_of(edge->elements.begin(), edge->elements.end(), isMeasured))
            continue;
        ExtendedEdge extended = drawn.findExtendedEdges(edge, true, kEdgeAngleTolerance);
        LineEdge &whole = extended.edge;
        if (!allValid(whole.measurementStart, whole.measurementEnd) || whole.elements.empty())
            continue;
        const auto isOwn = [&extended](const ElementPtr &element) {
            return std::any_of(
                extended.connected.begin(), extended.connected.end(),
                [&element](const LineEdgePtr &part) { return part->containsElement(*element); });
        };
        // What was added from behind a notch counts as measured from here on. Own elements do not,
        // so that an edge of another shape which holds the same elements is not skipped here;
        // withoutRepeated decides between the two.
        for (const ElementPtr &element : whole.elements)
            if (!isOwn(element))
                measured.insert(element->uuid);
        for (const LineEdgePtr &part : extended.connected)
            joined.insert(part.get());
        // The extension has put the measured points of a scribe line into start and end. With the
        // edge's own ends restored, withoutRepeated can compare it by either pair.
        if (extended.connected.size() == 1)
            whole.start = edge->start, whole.end = edge->end;
        wholeEdges.push_back(std::make_shared<LineEdge>(std::move(whole)));
    }
    wholeEdges.insert(wholeEdges.end(), curves.begin(), curves.end());
    for (const LineEdgePtr &edge : withoutRepeated(wholeEdges)) {
        const auto [a, b] = findOutsideOfEdgeElementByLineAndReferencePoint(
            edge->measurementStart, edge->measurementEnd, edge->refDrawPoint, kReferenceLineOffset);
        run.result.dimensions.emplace_back(
            edge->measurementStart, edge->measurementEnd, edge->elements[0]->edgeStyle, midPoint(a, b));
    }
}

} // namespace vardel
