/*
 * Grows single lines into straight edges and finds the sharp corners to which these are measured.
 * For a line, edgeOfLine takes turns between extend, which follows lines beyond both ends, and
 * absorb, which takes in those on or beside the run, until the run stays as it is; a Run carries
 * the state between them. Elements of finished edges are remembered in _taken and start no further
 * edge, so the order in which edgesOf walks them shapes the result. findMeasurementPoints works
 * afterwards on finished edges and uses the same corner search.
 */
#include "adornments/EdgeRuns.h"

#include "adornments/AdornmentRun.h"
#include "model/elements/ArcElement.h"
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

namespace {

// Lines up to this length start no edge, but a longer one can still take them in.
constexpr float kShortestSeed = kOneEighthInch + kEqualityTolerance;
constexpr float kLongestMergedLine = kOneInch + kEqualityTolerance;

// The end of an arc away from the point; missing when it does not touch the point.
Point farEndOf(const Element &arc, Point point)
{
    return touch(point, arc.start()) ? arc.end() : touch(point, arc.end()) ? arc.start() : Point();
}

// The ends that lie farthest apart. A later pair must be clearly longer than an earlier one.
Segment mergeTwoLines(const Element &a, const Element &b)
{
    // The order matters: the first pair within the tolerance of the longest wins, so the ends of a
    // stay unless b really adds length. With a from 0 to 10, b from 4 to 9 leaves 0 and 10, while
    // b from 4 to 12 gives 0 and 12.
    const Segment pairs[] = {{a.start(), a.end()}, {b.start(), b.end()}, {a.start(), b.start()},
                             {a.start(), b.end()}, {a.end(), b.start()}, {a.end(), b.end()}};
    double longest = 0;
    for (const Segment &pair : pairs)
        longest = std::max(longest, pair.length());
    return *std::find_if(std::begin(pairs), std::end(pairs), [longest](const Segment &pair) {
        return longest - pair.length() <= kEqualityTolerance;
    });
}

// Keeps the point that lies nearest to the place.
void keepNearer(Point &best, Point point, Point place)
{
    // On equal distances the earlier point stays.
    if (point.isValid() && (!best.isValid() || distance(point, place) < distance(best, place)))
        best = point;
}

} // namespace

// A growing edge.
struct EdgeRuns::Run {
    // Both ends hold a line through the first element that points outward, one the reverse of the
    // other, so that extend can treat them alike. Moving an end leaves the line's origin where it
    // was.
    struct End {
        void moveTo(Point point)
        {
            line.setEnd(point);
            line.finalizeGeometry();
        }
        LineElement line; // comes from the first element's other end
        Point corner = {}; // where a rounding arc has cut it off
    };
    explicit Run(const ElementPtr &line)
        : ends{{LineElement(line->end(), line->start())}, {LineElement(line->start(), line->end())}}
    {
        add(line);
    }
    // The ids mirror the elements for quick lookup, so both must change together. The first
    // element stays in front while the run grows, because canJoin compares styles with it.
    void add(const ElementPtr &element)
    {
        elements.push_back(element);
        ids.insert(element->uuid);
    }
    Point start() const { return ends[0].line.end(); }
    Point end() const { return ends[1].line.end(); }

    End ends[2];
    ElementList elements;
    QSet<QUuid> ids;
};

// The indexes and styles are held by reference and must outlive this object. Without others,
// corners are looked for among the candidates.
EdgeRuns::EdgeRuns(
    const ElementIndex &candidates, const EdgeStyleSetEntity &styles, float largestCorner,
    const ElementIndex *others)
    : _candidates(candidates)
    , _corners(others ? *others : candidates)
    , _styles(styles)
    , _largestCorner(largestCorner)
{
}

LineEdges EdgeRuns::edgesOfSide(const ElementList &side)
{
    // Has to be set before the edges are built, because extend falls back on the side's order
    // where neighbours do not quite meet.
    _side = side;
    return edgesOf(side);
}

LineEdges EdgeRuns::edgesOf(ElementList elements)
{
    // Where a curve of short lines falls into edges depends on the line that comes first.
    const auto rank = [](const ElementPtr &element) {
        // The longest comes first: lengths 3 and 5 rank as -3 and -5. Equal lengths are told apart
        // by their place, so that the order of drawing matters only for elements that agree in all
        // three.
        return std::tuple(-element->length(), element->mid().x, element->mid().y);
    };
    std::erase_if(
        elements, [](const ElementPtr &element) { return !element->isLinear() || !isLive(*element); });
    std::stable_sort(elements.begin(), elements.end(), [&rank](const ElementPtr &a, const ElementPtr &b) {
        return rank(a) < rank(b);
    });
    LineEdges edges;
    for (const ElementPtr &element : elements)
        if (const LineEdgePtr edge = edgeOf(element))
            edges.push_back(edge);
    return edges;
}

LineEdgePtr EdgeRuns::edgeOf(const ElementPtr &element)
{
    const bool isArc = element->type() == ElementType::Arc;
    if (_taken.contains(element->uuid)
        || element->linearLength() <= (isArc ? kOneSixteenthInch : kShortestSeed))
        return {};
    const auto edge = std::make_shared<LineEdge>(
        isArc ? LineEdge(ElementList{element}, element->start(), element->end()) : edgeOfLine(element));
    // Marks the parts that were joined as well as the element itself; otherwise a long part would
    // start the same edge again.
    for (const ElementPtr &part : edge->elements)
        _taken.insert(part->uuid);
    return edge;
}

LineEdge EdgeRuns::edgeOfLine(const ElementPtr &line) const
{
    Run run(line);
    // Absorbing a line can move an end to where further lines go on, so extend has another turn.
    // This comes to an end because a joined element is refused by canJoin from then on.
    do
        extend(run);
    while (absorb(run));

    const Point start = run.start();
    // Sorts by distance from the start of the run, whichever way an element was drawn: one with
    // ends 6 and 2 away counts as 2, then 6. The style settles the order of lines that lie on each
    // other.
    const auto place = [start](const ElementPtr &element) {
        const auto [near, far]
            = std::minmax({distance(start, element->start()), distance(start, element->end())});
        return std::tuple(near, far, element->edgeStyle);
    };
    const auto isBefore = [&place](const ElementPtr &a, const ElementPtr &b) { return place(a) < place(b); };
    std::stable_sort(run.elements.begin(), run.elements.end(), isBefore);
    // Others may begin on the one that leads to the end.
    const auto reachesLess = [&place](const ElementPtr &a, const ElementPtr &b) {
        return std::get<1>(place(a)) < std::get<1>(place(b));
    };
    const auto last = std::max_element(run.elements.begin(), run.elements.end(), reachesLess);
    // Moves the farthest-reaching element to the back and keeps the others in order. Spans 0 to 4,
    // 3 to 10 and 5 to 7 become 0 to 4, 5 to 7 and 3 to 10.
    std::rotate(last, last + 1, run.elements.end());
    LineEdge edge(std::move(run.elements), start, run.end());
    // A corner moves the measured end alone; start and end of the edge stay where its lines stop.
    if (run.ends[0].corner.isValid())
        edge.measurementStart = run.ends[0].corner;
    if (run.ends[1].corner.isValid())
        edge.measurementEnd = run.ends[1].corner;
    return edge;
}

// A seam ends an edge, however straight it goes on, and so does a line for reference that of a stone: the
// outline of a piece may run along either.
bool EdgeRuns::canJoin(const Run &run, const Element &element) const
{
    const auto isLike = [&](EdgeCharacteristic kind) {
        return _styles.is(element.edgeStyle, kind) == _styles.is(run.elements.front()->edgeStyle, kind);
    };
    return element.type() == ElementType::Line && isLive(element) && !run.ids.contains(element.uuid)
        && element.linearLength() > kPointDistanceEqualityTolerance && isLike(kSeam) && isLike(kReference);
}

// Follows the lines that go straight on, of several at one place the one that leads farthest.
void EdgeRuns::extend(Run &run) const
{
    for (Run::End &end : run.ends) {
        for (;;) {
            const LineElement &line = end.line;
            ElementPtr next;
            Point farthest = line.end();
            const auto consider = [&](const ElementPtr &element, float reach) {
                if (!canJoin(run, *element))
                    return;
                const auto [ours, theirs] = line.isExtendedLine(*element, reach, kEdgeAngleTolerance);
                // The lines have to join at the outer end of ours, as the other end of the run has
                // its own turn.
                if (!ours.isValid() || !ours.equals(line.end()))
                    return;
                const Point far = element->getOppositePoint(theirs);
                const double reached = distance(line.start(), far);
                // An element at least as long as the way from our start to its far end runs back
                // over the line. For a line from 0 to 10, one from 10 to -15 is 25 long and
                // reaches 15, so it is refused although 15 exceeds 10; one from 10 to 25 is 15
                // long, reaches 25 and passes.
                const bool foldsBack = distance(theirs, far) >= reached;
                if (!foldsBack && reached > distance(line.start(), farthest)) {
                    next = element;
                    farthest = far;
                }
            };
            for (const ElementPtr &element : _candidates.near(reachOf(line.end())))
                consider(element, LineElement::kDistanceToleranceForEdge);
            // Without a close neighbour, looks along the side for places where an element of the
            // run lies next to one outside it, and tries the outside one with a wider reach. An
            // empty side gives no tries.
            for (size_t i = 1; !next && i < _side.size(); ++i) // where measuring began and ended
                if (const bool isIn = run.ids.contains(_side[i]->uuid);
                    isIn != run.ids.contains(_side[i - 1]->uuid))
                    consider(_side[isIn ? i - 1 : i], Element::kMeasuredApart);
            if (!next)
                break;
            run.add(next);
            end.moveTo(farthest);
        }
        // Looked up once the end has come to rest, and again in each round, since absorb may have
        // moved the end away from an earlier corner.
        end.corner = sharpCornerAt(end.line, run);
    }
}

// Takes in what lies on the run, and short lines beside it; answers whether it has become longer by them.
// Between two rounded corners, lines that were drawn twice keep edges of their own.
bool EdgeRuns::absorb(Run &run) const
{
    if (allValid(run.ends[0].corner, run.ends[1].corner))
        return false;
    const LineElement whole(run.start(), run.end());
    const auto liesOnRun = [&whole](Point point) {
        return whole.shortestDistanceToPoint(point) <= kReasonableEqualityTolerance;
    };
    for (const ElementPtr &element : _candidates.beside(whole.start(), whole.end(), 2 * kLongestMergedLine)) {
        if (!canJoin(run, *element))
            continue;
        // Adds nothing to the length, so the ends stay and the search goes on.
        if (liesOnRun(element->start()) && liesOnRun(element->end())) {
            run.add(element);
        } else if (
            element->linearLength() <= kLongestMergedLine && areLineElementsOnSameEdge(whole, *element)) {
            run.add(element);
            auto [start, end] = mergeTwoLines(whole, *element);
            // mergeTwoLines may name the ends in either order. For a run from 0 to 10 and a line
            // from -1 to 0.5 it gives 10 and -1; swapped, -1 becomes the start, and neither end
            // jumps to the opposite side.
            if (distance(start, run.start()) > distance(end, run.start()))
                std::swap(start, end);
            if (start.equals(run.start()) && end.equals(run.end()))
                continue;
            run.ends[0].moveTo(start);
            run.ends[1].moveTo(end);
            // The line called whole is out of date now, so the caller extends the run and comes
            // back with a new one.
            return true;
        }
    }
    return false;
}

// The corner that an arc at the line's end has rounded, or that it and a second arc behind it have.
Point EdgeRuns::sharpCornerAt(const LineElement &line, const Run &run) const
{
    const Point end = line.end();
    Point nearest;
    for (const ElementPtr &element : _corners.touching(end)) {
        const auto *arc = as<ArcElement>(element);
        if (!arc || !isLive(*arc) || arc->radius() >= _largestCorner)
            continue;
        const Point far = farEndOf(*arc, end);
        const auto corner = [&](Point refPoint, const ArcElement &rounding) {
            return findPossibleSharpCornerPointWithArc(
                line, refPoint, rounding, _styles, run.elements, _corners);
        };
        // One arc is tried alone first; a second arc behind it counts only when this gives no
        // corner.
        const Point direct = corner(far, *arc);
        keepNearer(nearest, direct, end);
        if (direct.isValid())
            continue;
        for (const ElementPtr &behind : _corners.touching(far)) {
            const auto *next = as<ArcElement>(behind);
            // The arcs at the far end include the first one itself, and perhaps one that leads
            // back to our line; neither can lie behind.
            if (next && next != arc && isLive(*next) && !farEndOf(*next, end).isValid())
                keepNearer(nearest, corner(farEndOf(*next, far), *next), end);
        }
    }
    return nearest;
}

bool areLineElementsOnSameEdge(const Element &line1, const Element &line2)
{
    const Point a = line1.start(), b = line1.end(), c = line2.start(), d = line2.end();
    if (!areLinesParallel(a, b, c, d))
        return false;
    const double nearest = std::min(
        {distanceToLine(a, c, d), distanceToLine(b, c, d), distanceToLine(c, a, b), distanceToLine(d, a, b)});
    // Lines that are parallel within the tolerance may still cross far from their ends, which the
    // distances of the ends would miss.
    return nearest <= LineElement::kDistanceToleranceForEdge || doLinesIntersect(a, b, c, d);
}

Point findPossibleSharpCornerPointWithArc(
    const LineElement &line, Point refPoint, const ArcElement &arc, const EdgeStyleSetEntity &styles,
    const ElementList &excluded, const ElementIndex &candidates)
{
    const auto isNearerTo
        = [](Point corner, Point near, Point far) { return distance(corner, near) <= distance(corner, far); };
    // Tells which end of the line the corner must be nearer to. When the arc touches neither, as
    // with a second arc behind the first, the line's end is taken, so callers must pass a line
    // that points towards the corner.
    const bool startsAtArc = farEndOf(arc, line.start()).isValid();
    Point nearest;
    for (const ElementPtr &beyond : candidates.touching(refPoint)) {
        if (beyond->type() != ElementType::Line || !isLive(*beyond) || containsElement(excluded, *beyond)
            || (styles.is(beyond->edgeStyle, kSeam) && !styles.is(arc.edgeStyle, kSeam))
            || areLinesParallel(
                line.start(), line.end(), beyond->start(), beyond->end(), kEdgeAngleTolerance))
            continue;
        // Beyond both lines on the side of the arc, and no farther out than its radius.
        const Point corner = findLineIntersection(line.start(), line.end(), beyond->start(), beyond->end());
        // Take a line from (0, 0) to (90, 0), an arc of radius 10 about (90, 10), and a line
        // beyond from (100, 10) to (100, 50). The corner (100, 0) is about 4.1 from the arc's mid
        // and 14.1 from its origin, and 10 from the near end of either line, so it passes.
        const double toMid = distance(corner, arc.mid());
        if (corner.isValid() && isNearerTo(corner, refPoint, farEndOf(*beyond, refPoint))
            && isNearerTo(
                corner, startsAtArc ? line.start() : line.end(), startsAtArc ? line.end() : line.start())
            && toMid <= distance(corner, arc.origin()) && toMid <= arc.radius())
            keepNearer(nearest, corner, refPoint);
    }
    return nearest;
}

void findMeasurementPoints(
    const LineEdges &edges, const ElementIndex &candidates, const EdgeStyleSetEntity &styles,
    float largestCorner)
{
    // Only arcs that are edges themselves are tried, which makes the cast below valid.
    ElementList arcs;
    for (const LineEdgePtr &edge : edges)
        if (edge->isEdgeAnArcElement())
            arcs.push_back(edge->elements[0]);
    for (const LineEdgePtr &edge : edges) {
        if (!edge->isValid() || edge->isEdgeAnArcElement())
            continue;
        const LineElement line(edge->start, edge->end);
        for (const ElementPtr &element : arcs) {
            const auto &arc = static_cast<const ArcElement &>(*element);
            const Point fromStart = farEndOf(arc, edge->start);
            // An arc at the start moves the measured start, any other the measured end; one that
            // touches neither is passed over. Without a corner the edge keeps the measurement
            // point it had.
            const Point far = fromStart.isValid() ? fromStart : farEndOf(arc, edge->end);
            if (!far.isValid() || arc.radius() > largestCorner)
                continue;
            const Point corner
                = findPossibleSharpCornerPointWithArc(line, far, arc, styles, edge->elements, candidates);
            if (corner.isValid())
                (fromStart.isValid() ? edge->measurementStart : edge->measurementEnd) = corner;
        }
    }
}

} // namespace vardel
