#include "adornments/EdgeRuns.h"

#include "adornments/AdornmentRun.h"
#include "model/elements/ArcElement.h"
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

namespace {

constexpr float kMeetingTolerance = kPointDistanceEqualityTolerance;
constexpr float kShortestSeed = kOneEighthInch;
constexpr float kLongestMergedLine = kOneInch;

struct RunEnd {
    Point point, measurement;
};

bool touch(Point a, Point b)
{
    return a.closeTo(b, kMeetingTolerance);
}

// The end of an arc away from the point; missing when it does not touch the point.
Point farEndOf(const Element &arc, Point point)
{
    return touch(point, arc.start()) ? arc.end() : touch(point, arc.end()) ? arc.start() : Point();
}

// The ends that lie farthest apart. A later pair must be clearly longer than an earlier one.
Segment mergeTwoLines(const Element &a, const Element &b)
{
    const Segment pairs[] = {{a.start(), a.end()}, {b.start(), b.end()}, {a.start(), b.start()},
                             {a.start(), b.end()}, {a.end(), b.start()}, {a.end(), b.end()}};
    double longest = 0;
    for (const Segment &pair : pairs)
        longest = std::max(longest, pair.length());
    return *std::find_if(std::begin(pairs), std::end(pairs), [longest](const Segment &pair) {
        return longest - pair.length() <= kEqualityTolerance;
    });
}

// The corner that this arc has rounded, or that it and a second arc behind it have.
Point sharpCorner(
    const LineElement &line, Point runEnd, const ArcElement &arc, const ElementList &run,
    const ElementList &candidates, const EdgeStyleSetEntity &styles)
{
    const Point far = farEndOf(arc, runEnd);
    if (!far.isValid())
        return {};
    const Point corner = findPossibleSharpCornerPointWithArc(line, far, arc, styles, run, candidates);
    if (corner.isValid())
        return corner;
    for (const ElementPtr &element : candidates) {
        const auto *next = as<ArcElement>(element);
        if (next && next != &arc && next->isValid() && farEndOf(*next, far).isValid()
            && !containsElement(run, *next))
            return findPossibleSharpCornerPointWithArc(
                line, farEndOf(*next, far), *next, styles, run, candidates);
    }
    return {};
}

// Takes what continues the line beyond one of its ends into the run.
RunEnd grow(
    ElementList &run, const Element &line, Point from, const ElementList &candidates,
    const EdgeStyleSetEntity &styles)
{
    LineElement whole(line.start().equals(from) ? line.end() : line.start(), from);
    Rect reach = reachOf(whole);
    RunEnd end{from, from};
    // A seam ends an edge, however straight it goes on: the outline of a piece may run along either.
    const auto isOtherKind = [&, isSeam = styles.is(line.edgeStyle, kSeam)](const Element &element) {
        return element.type() == ElementType::Line && styles.is(element.edgeStyle, kSeam) != isSeam;
    };
    const auto extendTo = [&](const ElementPtr &element, Point start, Point far) {
        run.push_back(element);
        whole.setStart(start);
        whole.setEnd(far);
        whole.finalizeGeometry();
        reach = reachOf(whole);
        end = {far, far};
    };
    for (size_t i = 0; i < candidates.size(); ++i) {
        const ElementPtr &element = candidates[i];
        if (element->isDeleted || !reach.intersectRect(element->boundingBox()) || isOtherKind(*element)
            || containsElement(run, *element)
            || (element->isLinear() && element->linearLength() <= kMeetingTolerance))
            continue;
        if (whole.containsLine(*element)) {
            run.push_back(element);
            continue;
        }
        const auto [ours, theirs]
            = whole.isExtendedLine(*element, LineElement::kDistanceToleranceForEdge, kEdgeAngleTolerance);
        if (ours.isValid()) {
            const Point far = element->getOppositePoint(theirs);
            const bool foldsBack = distance(theirs, far) >= distance(whole.start(), far);
            if (ours.equals(end.point) && far.isValid() && !foldsBack) {
                extendTo(element, whole.start(), far);
                i = size_t(-1); // the longer run may reach what was passed over
            }
        } else if (element->type() == ElementType::Line) {
            if (element->linearLength() <= kLongestMergedLine && areLineElementsOnSameEdge(whole, *element)) {
                const auto [a, b] = mergeTwoLines(whole, *element);
                const bool endsAtA = distance(a, whole.end()) <= distance(b, whole.end());
                extendTo(element, endsAtA ? b : a, endsAtA ? a : b);
                i = size_t(-1);
            }
        } else if (const auto *arc = as<ArcElement>(element); arc && arc->radius() < kMaxCornerRadius) {
            const Point corner = sharpCorner(whole, end.point, *arc, run, candidates, styles);
            if (corner.isValid()) {
                end.measurement = corner;
                break;
            }
        }
    }
    return end;
}

// From the start on, each element followed by the one that begins nearest to its end.
ElementList orderedFrom(Point start, ElementList elements)
{
    ElementList ordered;
    const auto take = [&](ElementList::iterator it, Point entered) {
        const ElementPtr element = *it;
        elements.erase(it);
        ordered.push_back(element);
        return entered.equals(element->start()) ? element->end() : element->start();
    };
    const auto first = std::find_if(elements.begin(), elements.end(), [start](const ElementPtr &element) {
        return element->start().equals(start) || element->end().equals(start);
    });
    if (first == elements.end())
        return {};
    for (Point at = take(first, start); !elements.empty();) {
        const auto gap = [at](const ElementPtr &element) {
            return std::min(distance(at, element->start()), distance(at, element->end()));
        };
        const auto next = std::min_element(
            elements.begin(), elements.end(),
            [&gap](const ElementPtr &a, const ElementPtr &b) { return gap(a) < gap(b); });
        const bool atStart = distance(at, (*next)->start()) <= distance(at, (*next)->end());
        at = take(next, atStart ? (*next)->start() : (*next)->end());
    }
    return ordered;
}

LineEdge edgeOfLine(const ElementPtr &line, const ElementList &candidates, const EdgeStyleSetEntity &styles)
{
    ElementList run{line};
    const RunEnd start = grow(run, *line, line->start(), candidates, styles);
    const RunEnd end = grow(run, *line, line->end(), candidates, styles);
    LineEdge edge(orderedFrom(start.point, std::move(run)), start.point, end.point);
    edge.measurementStart = start.measurement;
    edge.measurementEnd = end.measurement;
    return edge;
}

} // namespace

bool areLineElementsOnSameEdge(const Element &line1, const Element &line2)
{
    const Point a = line1.start(), b = line1.end(), c = line2.start(), d = line2.end();
    if (!areLinesParallel(a, b, c, d))
        return false;
    const double nearest = std::min(
        {distanceToLine(a, c, d), distanceToLine(b, c, d), distanceToLine(c, a, b), distanceToLine(d, a, b)});
    return nearest <= LineElement::kDistanceToleranceForEdge || doLinesIntersect(a, b, c, d);
}

void addEdgeOf(
    const ElementPtr &element, QSet<QUuid> &processed, LineEdges &edges, const ElementList &candidates,
    const EdgeStyleSetEntity &styles)
{
    if (processed.contains(element->uuid) || !isLive(*element) || !element->isLinear()
        || element->linearLength() <= kShortestSeed
        || std::any_of(edges.begin(), edges.end(), [&element](const LineEdgePtr &edge) {
               return edge->containsElement(*element);
           }))
        return;
    if (element->type() == ElementType::Arc) {
        edges.push_back(std::make_shared<LineEdge>(ElementList{element}, element->start(), element->end()));
        return;
    }
    const auto edge = std::make_shared<LineEdge>(edgeOfLine(element, candidates, styles));
    for (const ElementPtr &part : edge->elements)
        processed.insert(part->uuid);
    if (!edge->elements.empty())
        edges.push_back(edge);
}

Point findPossibleSharpCornerPointWithArc(
    const LineElement &line, Point refPoint, const ArcElement &arc, const EdgeStyleSetEntity &styles,
    const ElementList &excluded, const ElementList &candidates)
{
    if (!refPoint.isValid())
        return {};
    const auto found = std::find_if(candidates.begin(), candidates.end(), [&](const ElementPtr &element) {
        return element->uuid != arc.uuid && allValid(element->start(), element->end())
            && farEndOf(*element, refPoint).isValid() && !containsElement(excluded, *element);
    });
    if (found == candidates.end() || (*found)->type() != ElementType::Line)
        return {};
    const Element &beyond = **found;
    if (styles.is(beyond.edgeStyle, kSeam) && !styles.is(arc.edgeStyle, kSeam))
        return {};
    if (areLinesParallel(line.start(), line.end(), beyond.start(), beyond.end(), kEdgeAngleTolerance))
        return {};
    const Point corner = findLineIntersection(line.start(), line.end(), beyond.start(), beyond.end());
    if (!corner.isValid())
        return {};

    // Beyond both lines on the side of the arc, and no farther out than its radius.
    const auto isNearerTo
        = [corner](Point near, Point far) { return distance(corner, near) <= distance(corner, far); };
    const bool startsAtArc = farEndOf(arc, line.start()).isValid();
    const double toMid = distance(corner, arc.mid());
    const bool fits = isNearerTo(refPoint, farEndOf(beyond, refPoint))
        && isNearerTo(startsAtArc ? line.start() : line.end(), startsAtArc ? line.end() : line.start())
        && toMid <= distance(corner, arc.origin()) && toMid <= arc.radius();
    return fits ? corner : Point();
}

void findMeasurementPoints(
    LineEdge &edge, const LineEdges &neighbours, const ElementList &candidates,
    const EdgeStyleSetEntity &styles)
{
    if (!edge.isValid() || edge.isEdgeAnArcElement())
        return;
    const LineElement line(edge.start, edge.end);
    for (const LineEdgePtr &neighbour : neighbours) {
        if (neighbour.get() == &edge || !neighbour->isEdgeAnArcElement())
            continue;
        const auto &arc = static_cast<const ArcElement &>(*neighbour->elements[0]);
        if (arc.radius() > kMaxCornerRadius)
            continue;
        const Point fromStart = farEndOf(arc, edge.start);
        const Point far = fromStart.isValid() ? fromStart : farEndOf(arc, edge.end);
        const Point corner
            = findPossibleSharpCornerPointWithArc(line, far, arc, styles, edge.elements, candidates);
        if (corner.isValid())
            (fromStart.isValid() ? edge.measurementStart : edge.measurementEnd) = corner;
    }
}

} // namespace vardel
