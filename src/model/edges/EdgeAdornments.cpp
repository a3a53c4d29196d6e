/*
 * Adds up how much length each edge style covers, picks the main style from that, cuts edges where
 * the style changes and finds parallels inside or outside a polygon. All sums go through
 * addStyleLengths(), which adds to the list it is given, so that several outlines can share one.
 * Both parallels take their side from inward(), which probes the polygon left and right of the
 * line.
 */
#include "model/edges/EdgeAdornments.h"

#include "core/Geometry.h"
#include "core/Polygon.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

using namespace geometry;

// Lines of 3 and 2 with style 7, then an arc of 4 with style 1, give {7, 5} and {1, 4}. What the
// list already holds is kept and added to.
void addStyleLengths(StyleLengths &lengths, const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        if (element->isDeleted || !element->isLinear())
            continue;
        auto known = std::find_if(
            lengths.begin(), lengths.end(), [&](const auto &l) { return l.first == element->edgeStyle; });
        // Inserting may move the whole vector, so the iterator has to be taken anew from insert().
        if (known == lengths.end())
            known = lengths.insert(known, {element->edgeStyle, 0.f});
        known->second += element->linearLength();
    }
}

StyleLengths calcEdgeStyleLinearLength(const ElementList &page)
{
    StyleLengths lengths;
    // A deleted container drops out with all it holds. An element without a list of its own is
    // wrapped into one, so both cases take the same path.
    for (const ElementPtr &element : page)
        if (!element->isDeleted)
            addStyleLengths(lengths, element->elements() ? *element->elements() : ElementList{element});
    return lengths;
}

static StyleLengths styleLengths(
    const std::vector<std::shared_ptr<SlabShapeElement>> &shapes, ElementList SlabShapeElement::*outline)
{
    StyleLengths lengths;
    for (const auto &shape : shapes)
        addStyleLengths(lengths, shape.get()->*outline);
    return lengths;
}

StyleLengths calcFinishedEdgeStyleLinearLengthForShapes(
    const std::vector<std::shared_ptr<SlabShapeElement>> &shapes)
{
    return styleLengths(shapes, &SlabShapeElement::finishedOutline);
}

StyleLengths calcUnfinishedEdgeStyleLinearLengthForShapes(
    const std::vector<std::shared_ptr<SlabShapeElement>> &shapes)
{
    return styleLengths(shapes, &SlabShapeElement::unfinishedOutline);
}

int getMainEdgeStyleFromElements(
    const ElementList &elements, const EdgeStyleSetEntity &styles, bool linesOnly)
{
    StyleLengths lengths;
    // An arc under linesOnly leaves the list empty, which leads to the reference style below.
    if (!linesOnly || std::none_of(elements.begin(), elements.end(), [](const ElementPtr &element) {
            return element->type() == ElementType::Arc;
        }))
        addStyleLengths(lengths, elements);
    // Of equally long styles the first in the list wins, so the order of the elements decides a
    // tie. The test for more than 0 keeps elements without length from choosing the style.
    const auto longest = std::max_element(
        lengths.begin(), lengths.end(), [](const auto &a, const auto &b) { return a.second < b.second; });
    return longest != lengths.end() && longest->second > 0 ? longest->first
                                                           : styles.getReferenceEdgeStyle().styleId;
}

// The end of an element that its neighbour does not touch.
static Point freeEnd(const Element &element, const Element &neighbour)
{
    // When neither end touches, the start counts as free, so the result means something only for
    // true neighbours.
    const bool startTouches = element.start().closeTo(neighbour.start(), kPointDistanceEqualityTolerance)
        || element.start().closeTo(neighbour.end(), kPointDistanceEqualityTolerance);
    return startTouches ? element.end() : element.start();
}

LineEdge createLineEdgeFromElements(ElementList elements)
{
    const std::size_t count = elements.size();
    // The outer ends are found by touch, not by drawing direction: (5,0)-(0,0) followed by
    // (5,0)-(9,0) runs from (0,0) to (9,0). A single element has no neighbour and keeps its own
    // direction.
    const Point start = count == 1 ? elements[0]->start() : freeEnd(*elements[0], *elements[1]);
    const Point end = count == 1 ? elements[0]->end() : freeEnd(*elements[count - 1], *elements[count - 2]);
    return {std::move(elements), start, end};
}

// Cuts into runs of neighbours: styles 1, 1, 2, 1 give three edges, as equal styles apart from
// each other are not joined. The parts are measured between their own ends and do not take over
// the reference point.
std::vector<LineEdge> splitLineEdgeByEdgeStyle(const LineEdge &edge)
{
    std::vector<LineEdge> edges;
    const auto &elements = edge.elements;
    for (auto first = elements.begin(); first != elements.end();) {
        // The search begins at the element that set the style, so a run holds at least that one
        // and the loop moves on.
        const auto next = std::find_if(first, elements.end(), [style = (*first)->edgeStyle](const auto &e) {
            return e->edgeStyle != style;
        });
        edges.push_back(createLineEdgeFromElements({first, next}));
        first = next;
    }
    return edges;
}

// The offset with the sign that leads into the polygon. The polygon may be narrower than the offset, and the
// line may run on along other ones: then its middle lies beside one of those.
static float inward(Point start, Point end, const Polygon &polygon, float offset)
{
    const Point way = end - start;
    // Tries the middle of the line, then 1/4 and 3/4, then the odd eighths and so on, 31 feet at
    // most. At each foot the distance is halved until it falls to the tolerance.
    for (float step = 0.5f; step > 0.02f; step /= 2)
        for (float part = step; part < 1; part += 2 * step)
            for (float away = offset; std::abs(away) > kPointDistanceEqualityTolerance; away /= 2) {
                const auto isInside = [&, foot = start.moved(part * way.x, part * way.y)](float distance) {
                    return polygon.pointOnOutlineOrContained(
                        getPerpendicularOffsetPoint(start, end, distance, foot));
                };
                // Only a foot with exactly one side inside tells the direction. With an offset of
                // 10 and a polygon 4 deep there, 10 and 5 miss on both sides and 2.5 decides. The
                // full offset is returned all the same, not the distance that decided.
                if (const bool isInward = isInside(away); isInward != isInside(-away))
                    return isInward ? offset : -offset;
            }
    return -offset;
}

Segment findInsideOffsetLine(
    Point start, Point end, const Polygon &polygon, float offset, Point refCornerPoint)
{
    if (!allValid(start, end))
        return {};
    if (!refCornerPoint.isValid())
        return getOffsetLine(start, end, inward(start, end, polygon, offset));
    // The corner lies outside, so the parallel that starts farther from it is the inner one. For
    // an edge from (0,0) along y = 0, a corner at (0,-1) and an offset of 2, the starts are 3 and
    // 1 away, and y = 2 wins.
    const Segment one = getOffsetLine(start, end, offset), other = getOffsetLine(start, end, -offset);
    return distance(refCornerPoint, other.a) > distance(refCornerPoint, one.a) ? other : one;
}

Segment findOutsideOffsetLine(Point start, Point end, const Polygon &polygon, float offset)
{
    // Turning the sign of inward() around keeps this parallel opposite to the inner one found from
    // the polygon.
    return allValid(start, end) ? getOffsetLine(start, end, -inward(start, end, polygon, offset)) : Segment();
}

} // namespace vardel
