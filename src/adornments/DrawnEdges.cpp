/*
 * Works out from where to where an edge is measured. The constructor indexes the unfinished lines
 * of the page, the boxes of the edges and the edge of each element; after that the methods only
 * read. An edge is followed in two ways: over neighbours that go straight on, and across a short
 * notch at its end to the original line behind it. findExtendedEdges combines both, first joining
 * neighbours and then looking for notches at the outer ends of the row.
 */
#include "adornments/DrawnEdges.h"

#include "adornments/AdornmentRun.h"
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

namespace {

// A longer leg is not taken for a notch.
constexpr float kLongestNotch = kOneInch;

// The end opposite to the given point. When the point touches neither end, this is a.
Point awayFrom(Point point, Point a, Point b)
{
    return touch(a, point) ? b : a;
}

} // namespace

Segment reorderPointsByLeftTopMost(Point p1, Point p2)
{
    // Coordinates that differ by less than the tolerance count as equal, so that a nearly level or
    // upright line does not change direction through rounding. From (30, 0) and (10, 0) the second
    // comes first. Missing points keep their order.
    const auto notAbove = [](float a, float b) { return a <= b || std::abs(a - b) <= kEqualityTolerance; };
    if (!allValid(p1, p2) || (notAbove(p1.x, p2.x) && notAbove(p1.y, p2.y)))
        return {p1, p2};
    return {p2, p1};
}

// Lines inside containers are not looked at, just those directly on the page.
static ElementList unfinishedLines(const ElementList &page, const EdgeStyleSetEntity &styles)
{
    ElementList lines;
    for (const ElementPtr &element : page)
        if (element->type() == ElementType::Line && hasStyle(*element, kUnfinished, styles))
            lines.push_back(element);
    return lines;
}

// The boxes keep the order of the edges, because what _places finds is used as an index into
// _edges. They span the two ends alone, without the bulge of an arc.
static std::vector<Rect> boxesOf(const LineEdges &edges)
{
    std::vector<Rect> boxes;
    for (const LineEdgePtr &edge : edges) {
        Rect box(edge->start, edge->start);
        box.adjustRectangle(edge->end);
        boxes.push_back(box);
    }
    return boxes;
}

DrawnEdges::DrawnEdges(const ElementList &page, const LineEdges &edges, const EdgeStyleSetEntity &styles)
    : _unfinished(unfinishedLines(page, styles))
    , _edges(edges)
    , _styles(styles)
    , _places(boxesOf(edges))
{
    // An element that lies on several edges stays with the first of them, so the order of the
    // edges matters here.
    for (const LineEdgePtr &edge : edges)
        for (const ElementPtr &element : edge->elements)
            if (!_edgeOf.contains(element->uuid))
                _edgeOf.insert(element->uuid, edge);
}

// Stone, seams and lines for reference do not continue each other.
bool DrawnEdges::areOfOneKind(const LineEdge &edge, const LineEdge &other) const
{
    // The first element decides for the whole edge. An edge without elements is neither seam nor
    // reference.
    const auto is = [this](const LineEdge &each, EdgeCharacteristic kind) {
        return !each.elements.empty() && _styles.is(each.elements[0]->edgeStyle, kind);
    };
    return is(edge, kSeam) == is(other, kSeam) && is(edge, kReference) == is(other, kReference);
}

MeasuredEdge DrawnEdges::getStartEndOfEdgeForMeasurement(
    const ElementPtr &element, Point referencePoint) const
{
    LineEdgePtr edge = _edgeOf.value(element->uuid);
    if (!edge)
        return {element->start(), element->end(), {}};
    // The edge was found by identity, so its one element can have other ends here than the element
    // asked for. Then the foot of the perpendicular from the reference point decides, and the
    // first edge that holds it is taken instead. If none does, the edge found by identity stays.
    if (edge->elements.size() == 1 && referencePoint.isValid()
        && !startAndEndPointsAreSame(
            edge->elements[0]->start(), edge->elements[0]->end(), element->start(), element->end())) {
        const Point foot = getLinePointPerpendicularToPoint(element->start(), element->end(), referencePoint);
        for (size_t i : _places.find(reachOf(foot)))
            if (_edges[i]->findElementContains(foot)) {
                edge = _edges[i];
                break;
            }
    }
    return findPossibleEdgeFromScribeline(*edge);
}

MeasuredEdge DrawnEdges::getStartEndOfEdgeOrSegment(const ElementPtr &element) const
{
    const LineEdgePtr edge = _edgeOf.value(element->uuid);
    return edge ? MeasuredEdge{edge->measurementStart, edge->measurementEnd, edge->elements}
                : MeasuredEdge{element->start(), element->end(), {element}};
}

LineEdgePtr DrawnEdges::findEdgeByLine(const ElementPtr &line) const
{
    const MeasuredEdge measured = getStartEndOfEdgeForMeasurement(line);
    // Without usable measured ends the edge is answered as it was given, which is null for a line
    // that is on none.
    if (!allValid(measured.start, measured.end) || measured.elements.empty())
        return _edgeOf.value(line->uuid);
    return std::make_shared<LineEdge>(measured.elements, measured.start, measured.end);
}

ElementList DrawnEdges::findEdgeElements(const ElementPtr &element) const
{
    const LineEdgePtr edge = _edgeOf.value(element->uuid);
    if (element->type() == ElementType::Arc || !edge || !edge->isValid())
        return {element};
    return findExtendedEdges(edge, true, kEdgeAngleTolerance).edge.elements;
}

// Looks for an unfinished leg at right angles to the edge and, from the leg's other end, for an
// unfinished line parallel to the edge. With the edge from (0, 1) to (60, 1), a leg down to (60,
// 0) and a line on to (100, 0), far is (100, 0). The line's 40 and the edge's 60 together put
// projected at (0, 0), the other end of the original edge.
DrawnEdges::Notch DrawnEdges::findExtendedScribeLineNotch(const LineEdge &edge, Point end) const
{
    if (!end.isValid())
        return {};
    const auto findUnfinished = [&](Point at, const ElementPtr &except) {
        const ElementList lines = _unfinished.touching(at);
        const auto found = std::find_if(lines.begin(), lines.end(), [&](const ElementPtr &line) {
            return line != except && !edge.containsElement(*line);
        });
        return found == lines.end() ? nullptr : *found;
    };
    const ElementPtr leg = findUnfinished(end, nullptr);
    if (!leg || leg->length() > kLongestNotch + kEqualityTolerance
        || !LineElement::areLinesPerpendicular(
            LineElement(edge.start, edge.end), *leg, kPerpendicularToleranceRadians))
        return {};
    // The leg is reported even when nothing can be followed behind it, since
    // findOriginalEdgeFromNormalScribeline needs its length.
    const Notch none{{}, {}, {}, leg};
    // The search goes on just where the edge itself ends in unfinished elements.
    for (const ElementPtr &element : edge.elements)
        if (element->isCloseToEndpoint(end) && !_styles.is(element->edgeStyle, kUnfinished))
            return none;
    const Point corner = awayFrom(end, leg->start(), leg->end());
    const ElementPtr next = findUnfinished(corner, leg);
    if (!next || !areLinesParallel(next->start(), next->end(), edge.start, edge.end))
        return none;

    // The original edge runs on behind the notch.
    Notch notch{{}, {}, {leg}, leg};
    float length = next->length();
    // If the line behind belongs to a known edge, that edge counts as a whole, up to its measured
    // end. Otherwise the line stands for itself.
    if (const LineEdgePtr behind = _edgeOf.value(next->uuid)) {
        notch.elements.insert(notch.elements.end(), behind->elements.begin(), behind->elements.end());
        notch.far = awayFrom(corner, behind->measurementStart, behind->measurementEnd);
        length = behind->edgeLength();
    } else {
        notch.elements.push_back(next);
        notch.far = awayFrom(corner, next->start(), next->end());
    }
    const Point otherEnd = end.equals(edge.start) ? edge.end : edge.start;
    if (distance(notch.far, otherEnd) < distance(corner, otherEnd))
        return none; // it runs back along the scribe line
    notch.projected = calculatePoint(
        notch.far, corner, length + float(distance(edge.measurementStart, edge.measurementEnd)));
    return notch;
}

// Each end comes from the notch beside it if the original edge goes on there, else from the
// projection of the notch at the other end, else from the edge itself. With one notch at the end,
// as from (0, 1) to (60, 1) above, the result runs from (0, 0) to (100, 0).
DrawnEdges::ScribeLine DrawnEdges::followScribeLine(const LineEdge &edge) const
{
    const Notch atStart = findExtendedScribeLineNotch(edge, edge.start);
    const Notch atEnd = findExtendedScribeLineNotch(edge, edge.end);
    // The last point is answered unchecked, so the result may still be missing; callers have to
    // test it.
    const auto firstValid = [](std::initializer_list<Point> points) {
        return *std::find_if(points.begin(), points.end() - 1, [](Point p) { return p.isValid(); });
    };
    MeasuredEdge measured{
        firstValid({atStart.far, atEnd.projected, edge.measurementStart}),
        firstValid({atEnd.far, atStart.projected, edge.measurementEnd}), edge.elements};
    for (const Notch &notch : {atStart, atEnd})
        measured.elements.insert(measured.elements.end(), notch.elements.begin(), notch.elements.end());
    return {std::move(measured), atStart.leg, atEnd.leg};
}

MeasuredEdge DrawnEdges::findPossibleEdgeFromScribeline(const LineEdge &edge) const
{
    return followScribeLine(edge).original;
}

// Empty when there is a notch at neither end. With legs at both ends the measured line is complete
// and notchLength stays 0.
std::optional<OriginalEdge> DrawnEdges::findOriginalEdgeFromNormalScribeline(const LineEdge &edge) const
{
    const auto [measured, startLeg, endLeg] = followScribeLine(edge);
    if ((!startLeg && !endLeg) || !allValid(measured.start, measured.end))
        return {};
    OriginalEdge original{measured};
    if (startLeg && endLeg)
        return original;
    // It goes on past the notch.
    original.notchLength = (startLeg ? startLeg : endLeg)->length();
    const float length = original.notchLength + float(distance(measured.start, measured.end));
    // The end opposite to the leg is moved. With a leg of 1 at the start and a measured line from
    // 0 to 60, the end goes to 61.
    if (startLeg)
        original.end = calculatePoint(measured.start, measured.end, length);
    else
        original.start = calculatePoint(measured.end, measured.start, length);
    return original;
}

// Another edge that begins or ends there
LineEdgePtr DrawnEdges::findNeighbour(const LineEdge &edge, Point end) const
{
    // An edge with the same two ends is passed over, which excludes the edge itself and others
    // that coincide with it.
    for (size_t i : _places.find(reachOf(end))) {
        const LineEdge &other = *_edges[i];
        if ((other.start.equals(end) || other.end.equals(end))
            && !edge.compareStartAndEndPointsAreSame(other.start, other.end))
            return _edges[i];
    }
    return nullptr;
}

// The edge's own notches come first. Without them it may still lie between two scribe lines, whose
// notches then tell how far it is to be lengthened.
std::optional<OriginalEdge> DrawnEdges::findOriginalEdgeFromScribeline(const LineEdge &edge) const
{
    if (auto original = findOriginalEdgeFromNormalScribeline(edge))
        return original;
    ElementPtr previous;
    // Unfinished lines that follow each other at right angles mean that the edge turns, and then
    // there is no straight original.
    for (const ElementPtr &element : edge.elements) {
        if (element->type() != ElementType::Line || !_styles.is(element->edgeStyle, kUnfinished))
            continue;
        if (previous
            && LineElement::areLinesPerpendicular(*previous, *element, kPerpendicularToleranceRadians))
            return {};
        previous = element;
    }
    // Between two scribe lines it ends where theirs begin, a notch short of the corner at either side.
    const LineEdgePtr before = findNeighbour(edge, edge.start), after = findNeighbour(edge, edge.end);
    if (!before || !after)
        return {};
    const auto first = findOriginalEdgeFromNormalScribeline(*before);
    // The first neighbour must have its notch at one end alone, as its length is 0 otherwise. The
    // second one just has to be a scribe line.
    if (!first || first->notchLength <= 0 || !findOriginalEdgeFromNormalScribeline(*after))
        return {};
    // The first notch serves for both sides. An edge of 60 with a notch of 1 gets 61 from either
    // end, so the result is 62 long and its notchLength is 2.
    const float length = edge.edgeLength() + first->notchLength;
    return OriginalEdge{
        {calculatePoint(edge.end, edge.start, length), calculatePoint(edge.start, edge.end, length),
         edge.elements},
        2 * first->notchLength};
}

// Of several edges that go straight on, the one that leads farthest.
DrawnEdges::End DrawnEdges::extend(
    LineEdges &connected, const LineElement &line, End from, bool isFromStart, float angleTolerance) const
{
    // This line starts at the far end of the edge and grows at from.point, so distances from its
    // start tell how far the whole row reaches.
    LineElement whole(isFromStart ? line.end() : line.start(), from.point);
    for (;;) {
        LineEdgePtr next;
        End farthest = from;
        for (size_t i : _places.find(reachOf(from.point))) {
            const LineEdgePtr &edge = _edges[i];
            if (edge->isEdgeAnArcElement() || !areOfOneKind(*edge, *connected.front())
                || std::find(connected.begin(), connected.end(), edge) != connected.end())
                continue;
            const auto [ours, theirs] = whole.isExtendedLine(
                LineElement(edge->start, edge->end), LineElement::kDistanceToleranceForEdge, angleTolerance);
            // The two have to meet at the growing end; a neighbour at the other end belongs to the
            // other call.
            if (!ours.isValid() || !ours.equals(from.point))
                continue;
            const Point far = awayFrom(theirs, edge->start, edge->end);
            const double reached = distance(whole.start(), far);
            // A neighbour that runs back over the row can still reach beyond its start. From a row
            // of 0 to 50, one that leads from 50 to -60 reaches 60, but is 110 long itself and is
            // therefore left out.
            const bool foldsBack = distance(theirs, far) >= reached;
            if (foldsBack || reached <= distance(whole.start(), farthest.point))
                continue;
            next = edge;
            farthest = {far, far};
            if (edge->measurementStart.isValid())
                farthest.measurement = awayFrom(theirs, edge->measurementStart, edge->measurementEnd);
        }
        if (!next)
            return from;
        // The row stays in order from start to end, which findExtendedEdges relies on when it
        // takes the first and last as the outer ones.
        connected.insert(isFromStart ? connected.begin() : connected.end(), next);
        from = farthest;
        whole.setEnd(from.point);
        whole.finalizeGeometry();
        // The caller's tolerance holds for the first joint alone; further ones use the usual
        // angle.
        angleTolerance = kEdgeAngleTolerance;
    }
}

ExtendedEdge DrawnEdges::findExtendedEdges(
    const LineEdgePtr &edge, bool includeScribeElements, float angleTolerance) const
{
    if (!edge->isValid())
        return {};
    ExtendedEdge result{*edge, {edge}};
    LineEdges &connected = result.connected;
    if (edge->isEdgeAnArcElement())
        return result;
    const LineElement line(edge->start, edge->end);
    // Both calls work on the same list, so an edge that was joined at the start cannot be joined
    // again at the end.
    End start = extend(connected, line, {edge->start, edge->measurementStart}, true, angleTolerance);
    End end = extend(connected, line, {edge->end, edge->measurementEnd}, false, angleTolerance);

    ElementList elements;
    if (connected.size() == 1) {
        if (!includeScribeElements)
            return result;
        // A single edge takes both its ends from the scribe line, for drawing as well as for
        // measuring. Callers that need its own ends have to put them back.
        const MeasuredEdge measured = findPossibleEdgeFromScribeline(*edge);
        start = {measured.start, measured.start};
        end = {measured.end, measured.end};
        elements = measured.elements;
    } else {
        for (const LineEdgePtr &each : connected)
            elements.insert(elements.end(), each->elements.begin(), each->elements.end());
        for (const LineEdgePtr &last : {connected.front(), connected.back()}) {
            if (!includeScribeElements)
                break;
            const MeasuredEdge measured = findPossibleEdgeFromScribeline(*last);
            if (!allValid(measured.start, measured.end) || measured.elements.empty())
                continue;
            // Edges may be drawn in either direction, so it is tested which of their ends is the
            // outer one of the row. Just that end is replaced; the inner one lies within the row.
            if (touch(last->start, start.point))
                start = {measured.start, measured.start};
            else if (touch(last->end, start.point))
                start = {measured.end, measured.end};
            else if (touch(last->start, end.point))
                end = {measured.start, measured.start};
            else if (touch(last->end, end.point))
                end = {measured.end, measured.end};
            // The measured elements include those of the edge itself, which are in the list
            // already.
            for (const ElementPtr &element : measured.elements)
                if (!containsElement(elements, *element))
                    elements.push_back(element);
        }
    }
    result.edge = LineEdge(std::move(elements), start.point, end.point);
    result.edge.measurementStart = start.measurement;
    result.edge.measurementEnd = end.measurement;
    // The first edge of the row that knows its outside speaks for the whole.
    for (const LineEdgePtr &each : connected)
        if (!result.edge.refDrawPoint.isValid())
            result.edge.refDrawPoint = each->refDrawPoint;
    return result;
}

} // namespace vardel
