/*
 * Turns the outline of a shape into line edges, runs of elements with a start and an end. One
 * template chooses the outline, builds polygon and sides, and lets a function cut a side into
 * edges: drawn shapes look up the page's own elements, layout shapes split the side at arcs.
 * Measurement points are sought only when all edges stand. The measured edges take a separate path
 * through a temporary piece that is told like the others.
 */
#include "adornments/ShapeEdgeLines.h"

#include "adornments/AdornmentRun.h"
#include "adornments/EdgeRuns.h"
#include "adornments/ToldEdges.h"
#include "model/elements/ArcElement.h"
#include "model/elements/SlabShapeElement.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineEdges.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"

namespace vardel {

using namespace geometry;

static bool haveSameEnds(const Element &a, const Element &b)
{
    // The direction of drawing does not count: the ends may match crosswise.
    return (a.start().equals(b.start()) && a.end().equals(b.end()))
        || (a.start().equals(b.end()) && a.end().equals(b.start()));
}

static Point oppositeEnd(const Element &element, Point point)
{
    // The element's own answer comes first; the wider tolerance is tried only when that is
    // invalid. A point at neither end gives an invalid one, which callers test for.
    const Point exact = element.getOppositePoint(point);
    return exact.isValid()              ? exact
        : touch(element.start(), point) ? element.end()
        : touch(element.end(), point)   ? element.start()
                                        : Point();
}

// An outline with its polygon and sides; the function turns each side into edges.
template <class F>
static ShapeAdornments adornmentsOf(
    const SlabShapeElement &shape, const EdgeStyleSetEntity &styles, F edgesOfSide)
{
    ShapeAdornments result;
    result.isBacksplashShape = shape.isBacksplashShape;
    const auto isClosed = [](const ElementList &outline) {
        return outline.size() > 2 || isAValidShapeWithTwoElements(outline);
    };
    // The finished outline is preferred if it is closed: more than two elements, or two that form
    // a valid shape. If the unfinished one is not closed either, the result has neither polygon
    // nor edges.
    const ElementList &outline
        = isClosed(shape.finishedOutline) ? shape.finishedOutline : shape.unfinishedOutline;
    if (!isClosed(outline))
        return result;
    const auto polygon = createPolygonFromClockwiseOutline(outline);
    const auto sides = buildEdgesFromOutlineElements(outline, styles);
    if (!polygon || sides.empty())
        return result;
    // Set before the loop, because the reference point of an edge is worked out from it.
    result.polygon = std::make_shared<const Polygon>(*polygon);
    for (const ShapeEdge &side : sides)
        for (const LineEdgePtr &edge : edgesOfSide(side)) {
            setLineEdgeRefPoint(*edge, result.polygon.get());
            result.lineEdges.push_back(edge);
        }
    return result;
}

ShapeAdornments edgeLinesOfDrawnShape(
    const SlabShapeElement &shape, const ElementList &source, const ElementIndex &candidates, EdgeRuns &runs,
    const EdgeStyleSetEntity &styles)
{
    ElementList outline;
    ShapeAdornments result = adornmentsOf(shape, styles, [&](const ShapeEdge &side) {
        // Gathered as the sides are visited, so it is complete only after adornmentsOf returns; it
        // stays empty when that gives up early.
        outline.insert(outline.end(), side.elements.begin(), side.elements.end());
        ElementList drawnOnes;
        LineEdges seams;
        for (const ElementPtr &element : side.elements) {
            const ElementPtr drawn = candidates.find(element->uuid);
            const bool isSeam = styles.is(element->edgeStyle, kSeam);
            // Drawn elements are used where they are found, but a seam only if its ends agree with
            // the outline. What is neither found nor a seam is left out.
            if (drawn && (!isSeam || haveSameEnds(*drawn, *element)))
                drawnOnes.push_back(drawn);
            else if (isSeam) // as the shape was cut: the drawn one may end beside its side or be divided
                seams.push_back(
                    std::make_shared<LineEdge>(ElementList{element}, element->start(), element->end()));
        }
        LineEdges edges = runs.edgesOfSide(drawnOnes);
        edges.insert(edges.end(), seams.begin(), seams.end());
        return edges;
    });
    result.outline = std::move(outline);
    // The whole source is noted, including elements that ended up in no edge.
    for (const ElementPtr &element : source)
        result.elements.insert(element->uuid);
    findMeasurementPoints(result.lineEdges, ElementIndex(source), styles);
    return result;
}

static LineEdges edgesOfLayoutSide(const ShapeEdge &side)
{
    const ElementList &elements = side.elements;
    const LineEdges whole{std::make_shared<LineEdge>(elements, side.start(), side.end())};
    const auto meets = [](const Element &element, Point point) {
        return touch(element.start(), point) || touch(element.end(), point);
    };
    // The walk starts at the end of the side that the first element meets. If it meets neither,
    // the side is not divided.
    Point start = meets(*elements[0], side.start()) ? side.start() : side.end();
    if (!meets(*elements[0], start))
        return whole;
    // If the second element touches the side's start, the first two join there, and the walk must
    // begin at the other end.
    if (elements.size() > 1 && meets(*elements[1], side.start()))
        start = side.end();

    LineEdges edges;
    Point end = start, before = start;
    ElementList run;
    bool endsRun = false; // also behind an arc at the very beginning
    for (const ElementPtr &element : elements) {
        // An arc closes the run before it and opens the next. Line, arc, line gives two edges: the
        // line, then arc and line together. With an arc in front the run is still empty, so the
        // flag stays set and the arc becomes an edge of its own.
        endsRun = endsRun || element->type() == ElementType::Arc;
        if (endsRun && !run.empty()) {
            edges.push_back(std::make_shared<LineEdge>(std::exchange(run, {}), start, end));
            // Remembers where the closed run began; the new one begins where it ended.
            before = std::exchange(start, end);
            endsRun = false;
        }
        run.push_back(element);
        const Point far = oppositeEnd(*element, end);
        // An element that does not touch the current end may go on from the start of the run
        // before. If that fails too, the whole side is returned as one edge and the pieces so far
        // are dropped.
        end = far.isValid() ? far : oppositeEnd(*element, before);
        if (!end.isValid())
            return whole;
    }
    edges.push_back(std::make_shared<LineEdge>(run, start, end));
    return edges;
}

ShapeAdornments edgeLinesOfLayoutShape(const SlabShapeElement &shape, const EdgeStyleSetEntity &styles)
{
    if (shape.unfinishedOutline.empty())
        return {};
    ShapeAdornments result = adornmentsOf(shape, styles, &edgesOfLayoutSide);
    for (const ElementPtr &element : shape.unfinishedOutline)
        result.elements.insert(element->uuid);
    // Identities and index come from the unfinished outline, even if the edges were made from the
    // finished one.
    findMeasurementPoints(result.lineEdges, ElementIndex(shape.unfinishedOutline), styles);
    return result;
}

QHash<QUuid, QUuid> ellipsesOfArcs(const ElementList &page)
{
    QHash<QUuid, QUuid> ellipses;
    for (const ElementPtr &element : page)
        if (element->type() == ElementType::Ellipse)
            for (const ElementPtr &arc : *element->elements())
                ellipses.insert(arc->uuid, element->uuid);
        else if (element->elements()) // such as the bowl of a sink
            ellipses.insert(ellipsesOfArcs(*element->elements()));
    return ellipses;
}

LineEdges measuredEdgesOf(const SlabShapeElement &shape, const EdgeStyleSetEntity &styles)
{
    constexpr float kShortest = 1.27f;
    const ElementList &outline
        = shape.finishedOutline.empty() ? shape.unfinishedOutline : shape.finishedOutline;
    // An oval has no measured edges.
    if (directionOfOval(outline))
        return {};
    const ElementIndex candidates(outline);
    const auto piece = std::make_shared<ShapeAdornments>();
    // Points to the shape's polygon without owning it: nothing is counted or deleted, so the piece
    // must not outlive the shape.
    piece->polygon = PolygonPtr(PolygonPtr(), &shape.unfinishedPolygon()); // for this moment
    piece->lineEdges = EdgeRuns(candidates, styles, kLargestCorner).edgesOf(outline);
    for (const LineEdgePtr &edge : piece->lineEdges)
        setLineEdgeRefPoint(*edge, &shape.unfinishedPolygon());
    findMeasurementPoints(piece->lineEdges, candidates, styles, kLargestCorner);
    // Runs last, when the edges have their reference and measurement points; the told edges are
    // read right below.
    tellEdges({piece});

    LineEdges measured;
    // Roundings are dropped whatever their length. Of the others, an edge of 1.27 stays and one of
    // 1.2 goes.
    std::ranges::copy_if(piece->toldEdges, std::back_inserter(measured), [](const auto &edge) {
        return edge->kind != ToldEdge::Rounding && edge->edgeLength() >= kShortest;
    });
    return measured;
}

} // namespace vardel
