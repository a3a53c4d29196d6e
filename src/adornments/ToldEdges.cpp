/*
 * Turns the line edges of pieces into told edges, with a smooth curve as a single one. tellEdges
 * gets the curves from smoothCurvesOf, files each with the first piece that has a part of it, and
 * cuts its elements out of the other edges. The later steps change the same shared edge objects,
 * so their order counts: turnOutward settles the side, measureToCorners sets the measured ends,
 * and measureOutside shifts them clear of the curve. Edges of pieces without polygon go to
 * findPolygonsByLineEdges, whose result is returned.
 */
#include "adornments/ToldEdges.h"

#include "adornments/AdornmentRun.h"
#include "adornments/EdgePolygons.h"
#include "adornments/ElementIndex.h"
#include "adornments/SmoothCurves.h"
#include "model/edges/EdgeAdornments.h"
#include "model/elements/ArcElement.h"

namespace vardel {

using namespace geometry;

namespace {

using ToldEdgePtr = std::shared_ptr<ToldEdge>;

bool canRoundCorner(const Element &element)
{
    const auto *arc = as<ArcElement>(&element);
    return arc && arc->radius() <= kLargestCorner;
}

bool isRoundedCorner(const ElementList &elements)
{
    // The elements are checked in order and && stops at the first failure, so a row that begins
    // with a line ends the check before the radius of elements[0] is read.
    return std::ranges::all_of(elements, [&elements](const ElementPtr &element) {
        return canRoundCorner(*element)
            && std::abs(as<ArcElement>(element)->radius() - as<ArcElement>(elements[0])->radius())
            <= kPointDistanceEqualityTolerance;
    });
}

std::vector<Rect> endsOf(const ToldEdges &edges) // two of each
{
    std::vector<Rect> ends;
    // Edge i has its start at place 2i and its end at 2i + 1, and callers count on that: place 7
    // is the end of edge 3, as 7 / 2 = 3 and 7 is odd.
    for (const ToldEdgePtr &edge : edges)
        for (const Point end : {edge->start, edge->end})
            ends.emplace_back(end, end);
    return ends;
}

// One edge for a curve, with the reference point beyond its middle
ToldEdgePtr joined(const SmoothCurve &smooth)
{
    ElementList elements;
    for (const LineEdgePtr &edge : smooth.edges)
        elements.push_back(edge->elements[0]);
    // Has to be settled before the elements are moved away below.
    const auto kind
        = smooth.isPartOfCircle || isRoundedCorner(elements) ? ToldEdge::Rounding : ToldEdge::Bowed;
    const auto told
        = std::make_shared<ToldEdge>(ToldEdge{createLineEdgeFromElements(std::move(elements)), kind});
    const Point foot = told->mid(), bow = middleOf(*told) - foot;
    const Point aside
        = getPerpendicularOffsetPoint(told->start, told->end, kReferenceLineOffset, foot) - foot;
    // The perpendicular may point to either side of the chord. A negative dot product with the bow
    // means the hollow side, so it is turned and the reference point comes to lie beyond the apex.
    const float side = aside.x * bow.x + aside.y * bow.y < 0 ? -1 : 1;
    told->refDrawPoint = foot.moved(bow.x + side * aside.x, bow.y + side * aside.y);
    return told;
}

// To where there is less stone; parts of a curve have it on neither side, such as those below a sink.
void turnOutward(ToldEdge &curve, const Polygon &stone)
{
    const Point apex = middleOf(curve), outward = curve.refDrawPoint - apex;
    double stoneAhead = 0;
    for (const ElementPtr &element : curve.elements)
        for (const float side : {kReferenceLineOffset, -kReferenceLineOffset}) {
            const Point mid = element->mid(),
                        beside = getPerpendicularOffsetPoint(element->start(), element->end(), side, mid),
                        way = beside - mid;
            // Stone counts by how far its side lies along outward, so stone on both sides cancels
            // out. With outward (0, 1) and stone only at (0, 1) the sum is 1, and the reference
            // point is mirrored at the apex.
            if (stone.containsPoint(beside))
                stoneAhead += double(way.x) * outward.x + double(way.y) * outward.y;
        }
    if (stoneAhead > 0)
        curve.refDrawPoint = apex - outward;
}

// Where a curve and the side behind a rounded corner would meet, both are measured to that place.
void measureToCorners(const ToldEdges &edges)
{
    const BoxIndex places(endsOf(edges));
    const auto isStart = [](size_t place) { return place % 2 == 0; };
    // Here last is the part of the curve next to the rounding, and far is where the rounding
    // passes into the side. If a corner is found, the curve and the side both get it as their
    // measured end.
    const auto meet = [&](const Element &last, const Element &rounding, Point far, Point &end) {
        for (const size_t place : places.find(reachOf(far))) {
            ToldEdge &side = *edges[place / 2];
            Point &sideEnd = isStart(place) ? side.measurementStart : side.measurementEnd;
            if (side.kind != ToldEdge::Straight)
                continue;
            Point corner;
            for (const Point crossing : last.getIntersections(LineElement(side.start, side.end), false))
                if (!corner.isValid() || distance(crossing, far) < distance(corner, far))
                    corner = crossing;
            // Between straight sides a right-angled corner lies 0.41 radii from the middle of its
            // rounding, about 21 for a radius of 50. A crossing more than one radius away is not
            // taken for the corner.
            if (corner.isValid() && distance(corner, rounding.mid()) <= as<ArcElement>(&rounding)->radius())
                end = sideEnd = corner;
        }
    };
    for (const ToldEdgePtr &curve : edges) {
        if (curve->kind != ToldEdge::Bowed)
            continue;
        // row[0] has to be the element at the end in question, hence the reversal after each
        // round.
        ElementList row = curve->elements;
        for (Point *end : {&curve->measurementStart, &curve->measurementEnd}) {
            const Point at = *end;
            // The rounding is either the outermost arc of the curve itself, which then ends at the
            // side, or an edge of its own, whose other end leads to the side.
            if (row.size() > 1 && canRoundCorner(*row[0]) && !canRoundCorner(*row[1]))
                meet(*row[1], *row[0], at, *end);
            else if (!canRoundCorner(*row[0]))
                for (const size_t place : places.find(reachOf(at)))
                    if (const ToldEdge &corner = *edges[place / 2]; corner.kind == ToldEdge::Rounding)
                        meet(
                            *row[0], *corner.elements[corner.elements.size() / 2],
                            isStart(place) ? corner.end : corner.start, *end);
            std::ranges::reverse(row);
        }
    }
}

// Lengths stand outside, clear of the curve.
void measureOutside(ToldEdge &curve)
{
    const Point apex = middleOf(curve), bow = apex - curve.mid(), outward = curve.refDrawPoint - apex;
    const Segment chord{curve.measurementStart, curve.measurementEnd};
    Point middle = midPoint(chord.a, chord.b);
    // A positive product means that the reference point is on the side of the bow. The measured
    // line then moves from the chord out to the curve's height; on the hollow side it stays on the
    // chord.
    if (outward.x * bow.x + outward.y * bow.y > 0) {
        const Point bulge = bulgeOf(curve, chord);
        for (Point *point : {&middle, &curve.measurementStart, &curve.measurementEnd})
            *point = point->moved(bulge.x, bulge.y);
    }
    curve.refDrawPoint = middle.moved(outward.x, outward.y);
}

// What is left of an edge, on either side of a curve
template <class F> LineEdges without(const LineEdgePtr &edge, F isLeftOut)
{
    // Hands back the same pointer, by which tellEdges knows a whole edge from a cut one.
    if (std::ranges::none_of(edge->elements, isLeftOut))
        return {edge};
    LineEdges parts;
    // Elements a b C C d with C left out become the parts a b and d. An edge that is left out
    // entirely gives no part.
    for (auto first = edge->elements.begin(); first != edge->elements.end();) {
        const auto last = std::find_if(first, edge->elements.end(), isLeftOut);
        if (first != last) {
            const auto part = std::make_shared<LineEdge>(createLineEdgeFromElements({first, last}));
            part->refDrawPoint = edge->refDrawPoint;
            for (const auto &[end, measured] :
                 {std::pair(edge->start, edge->measurementStart), {edge->end, edge->measurementEnd}}) {
                if (part->start.equals(end))
                    part->measurementStart = measured; // the corner that was rounded there
                if (part->end.equals(end))
                    part->measurementEnd = measured;
            }
            parts.push_back(part);
        }
        first = std::find_if_not(last, edge->elements.end(), isLeftOut);
    }
    return parts;
}

// Edges that close nothing, other than those that go on from a piece, such as the front of its sink
ToldEdges apartFromStone(const std::vector<std::shared_ptr<ShapeAdornments>> &pieces)
{
    ToldEdges loose, ofStone;
    for (const auto &piece : pieces) {
        ToldEdges &edges = piece->polygon ? ofStone : loose;
        edges.insert(edges.end(), piece->toldEdges.begin(), piece->toldEdges.end());
    }
    if (loose.empty() || ofStone.empty())
        return loose;
    const BoxIndex places(endsOf(loose));
    QSet<ToldEdgePtr> hanging;
    // Only what touches a piece directly is taken out, not what hangs on that in turn.
    for (const ToldEdgePtr &edge : ofStone)
        for (const Point end : {edge->start, edge->end})
            for (const size_t place : places.find(reachOf(end)))
                hanging.insert(loose[place / 2]);
    std::erase_if(loose, [&hanging](const ToldEdgePtr &edge) { return hanging.contains(edge); });
    return loose;
}

} // namespace

PolygonEdges tellEdges(const std::vector<std::shared_ptr<ShapeAdornments>> &pieces)
{
    std::vector<LineEdges> edges;
    for (const auto &piece : pieces)
        edges.push_back(piece->lineEdges);
    ToldEdges all, curves;
    QHash<const LineEdge *, ToldEdgePtr> curveOfArc; // two pieces may have the same one
    // Keyed by uuid, since smoothCurvesOf makes new edges for single lines, whose pointers no
    // piece holds. Arcs keep their own edges.
    QHash<QUuid, ToldEdgePtr> curveOfLine;
    for (const SmoothCurve &curve : smoothCurvesOf(edges)) {
        const ToldEdgePtr edge = joined(curve);
        if (edge->kind == ToldEdge::Bowed)
            curves.push_back(edge);
        for (const LineEdgePtr &part : curve.edges)
            if (part->isEdgeAnArcElement())
                curveOfArc.insert(part.get(), edge);
            else
                curveOfLine.insert(part->elements[0]->uuid, edge);
    }
    const auto curveOf = [&](const LineEdge &edge, const ElementPtr &element) {
        return edge.isEdgeAnArcElement() ? curveOfArc.value(&edge) : curveOfLine.value(element->uuid);
    };
    QSet<const ToldEdge *> toldCurves;
    QSet<QUuid> toldLines;
    const auto isNew = [&](const ElementPtr &line) { return !toldLines.contains(line->uuid); };
    for (const auto &piece : pieces) {
        const auto tell = [&](const ToldEdgePtr &edge) {
            piece->toldEdges.push_back(edge);
            all.push_back(edge);
        };
        for (const LineEdgePtr &edge : piece->lineEdges) {
            // The first piece to meet a curve tells it; for later ones its elements are merely
            // left out.
            for (const ElementPtr &element : edge->elements)
                if (const ToldEdgePtr curve = curveOf(*edge, element);
                    curve && !toldCurves.contains(curve.get())) {
                    toldCurves.insert(curve.get());
                    tell(curve);
                    if (piece->polygon && curve->kind == ToldEdge::Bowed)
                        turnOutward(*curve, *piece->polygon);
                }
            const auto isOfCurve = [&](const ElementPtr &element) { return bool(curveOf(*edge, element)); };
            for (const LineEdgePtr &part : without(edge, isOfCurve)) {
                // One line not told yet is enough to keep a cut part, and whole edges are told in
                // any case.
                if (part != edge && std::ranges::none_of(part->elements, isNew))
                    continue; // edges that ran on into a curve overlap
                // Without curves of lines no edge is cut into parts, so toldLines is not asked.
                if (!curveOfLine.isEmpty())
                    for (const ElementPtr &line : part->elements)
                        toldLines.insert(line->uuid);
                tell(std::make_shared<ToldEdge>(ToldEdge{*part}));
            }
        }
    }
    // Waits until all pieces are told, since the side that a curve meets may belong to another
    // piece.
    if (!curves.empty())
        measureToCorners(all);
    const PolygonEdges open = findPolygonsByLineEdges(apartFromStone(pieces));
    // Comes after the steps above because it starts from the measured corners and from the side
    // that refDrawPoint is on.
    for (const ToldEdgePtr &curve : curves)
        measureOutside(*curve);
    return open;
}

} // namespace vardel
