/*
 * Puts loose lines and arcs in order as one closed outline and makes polygons of such outlines.
 * Loose ends are set aside, a walk goes from end to end until it comes back, and then the outline
 * is turned clockwise and its corners are closed. Outlines of arcs only take another way and stay
 * counterclockwise, so their polygon is read backwards. The given elements themselves are changed,
 * so callers that need theirs untouched must pass copies. Gaps and leftover elements are reported
 * by ShapeBuilderException.
 */
#include "shapes/OutlineOrder.h"

#include "core/BoxIndex.h"
#include "core/CellIndex.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineEdges.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Fix.h"
#include "shapes/Gaps.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

using namespace geometry;

static double distanceToEnd(const Element &element, Point point)
{
    return std::min(point.distance(element.start()), point.distance(element.end()));
}

namespace {

// The elements that the outline does not hold yet, found by their ends.
class LooseElements
{
public:
    // Keeps a reference to the list, which must outlive this object and keep its order. Ends are
    // filed where they lie now: swapping the two ends of a line does no harm, but moving a corner
    // would make the index wrong. That is why corners are closed only after the walk.
    explicit LooseElements(const ElementList &elements)
        : _elements(elements)
        , _isLeft(elements.size(), true)
        , _ends(2 * elements.size())
    {
        // Each element is filed twice, so a search near both of its ends can meet it twice.
        for (size_t i = 0; i < elements.size(); ++i)
            for (const Point end : {elements[i]->start(), elements[i]->end()})
                _ends.add(end.x, end.y, i);
    }

    // The one with the nearest end within the tolerance, other than the given one; -1 when there is none.
    int find(Point point, float tolerance, int except = -1) const
    {
        return findAmong(true, point, tolerance, except);
    }
    // Of several that go on from one place, the one that turns off most: it leads around the smallest piece.
    int findNext(Point point, float tolerance, const Element &from) const
    {
        const int nearest = find(point, tolerance);
        if (nearest < 0)
            return nearest;
        const Point before = from.findFarthestLineSegmentPoint(point);
        // The cosine of the turn in hundredths: 100 goes straight on, 0 is a right angle and -100
        // leads back. With one branch at 100 and one at 0, the second is taken. Rounding makes
        // nearly equal turns equal, and the lower index then decides.
        const auto straightness = [&](int i) {
            const Point after = _elements[i]->findFarthestLineSegmentPoint(point);
            return std::lround(100 * std::cos(before.radiansTo(point) - point.radiansTo(after)));
        };
        // Only elements about as near as the nearest compete, so that a sharper turn does not win
        // across a wider gap.
        const double gap = distanceToEnd(*_elements[nearest], point) + kEqualityTolerance;
        int next = nearest;
        forEachNear(point, tolerance, [&](int i) {
            if (!_isLeft[i] || distanceToEnd(*_elements[i], point) > gap)
                return;
            const auto turn = std::pair(straightness(i), i), best = std::pair(straightness(next), next);
            next = std::min(turn, best).second;
        });
        return next;
    }
    // A small rounding past which the line was drawn and that leads on to another one; -1 when there is none.
    int findRounding(Point lineEnd, const Element &line) const
    {
        int rounding = -1;
        forEachNear(lineEnd, kWidestGap, [&](int i) {
            const Element &arc = *_elements[i];
            if (!_isLeft[i] || !isSmallRounding(arc, line))
                return;
            // The arc has to begin on the line itself, though the line's end may lie past that
            // place.
            const Point entry = meetsAtStart(arc, line, lineEnd) ? arc.start() : arc.end();
            if (line.shortestDistanceToPoint(entry) > kMeets)
                return;
            const Point exit = arc.getOppositePoint(entry);
            forEachNear(exit, kWidestGap, [&](int next) {
                const Point end = _elements[next]->findFarthestLineSegmentPoint(exit);
                // The arc must lead towards the far end of some third element: its exit has to be
                // nearer to it than its entry. Otherwise it would be walked in the wrong
                // direction.
                if (next != i && _elements[next].get() != &line && exit.distance(end) < entry.distance(end))
                    rounding = i;
            });
        });
        return rounding;
    }
    // The same among those that were taken.
    int findTaken(Point point, float tolerance, int except) const
    {
        return findAmong(false, point, tolerance, except);
    }
    // Marks the element as taken but leaves it in the index, where findTaken() can still find it.
    const ElementPtr &take(int i)
    {
        _isLeft[i] = false;
        return _elements[i];
    }
    ElementList rest() const
    {
        ElementList rest;
        for (size_t i = 0; i < _elements.size(); ++i)
            if (_isLeft[i])
                rest.push_back(_elements[i]);
        return rest;
    }

private:
    int findAmong(bool isLeft, Point point, float tolerance, int except) const
    {
        int nearest = -1;
        double best = tolerance;
        forEachNear(point, tolerance, [&](int i) {
            if (_isLeft[i] != isLeft || i == except)
                return;
            const double away = distanceToEnd(*_elements[i], point);
            // An end exactly at the tolerance still counts. Of two equally near elements the lower
            // index wins, so 3 is chosen before 7 in whatever order the index visits them.
            if (away < best || (away == best && (nearest < 0 || i < nearest))) {
                best = away;
                nearest = i;
            }
        });
        return nearest;
    }
    template <class F> void forEachNear(Point point, float tolerance, F f) const
    {
        _ends.forEachNear(point.x, point.y, tolerance, [&](size_t i) { f(int(i)); });
    }

    const ElementList &_elements;
    std::vector<bool> _isLeft;
    CellIndex _ends;
};

} // namespace

// What hangs on the outline by one end only cannot belong to it. Of an open chain nothing is taken away.
static ElementList withoutLooseEnds(const ElementList &elements)
{
    // An element without a neighbour at both ends is taken away, and its neighbours are looked at
    // again, as they may now hang loose. With a tail of two lines on a loop, the outer line goes
    // first, then the inner one, and the loop stays. Each new entry in the waiting list follows a
    // removal, so the loop comes to an end.
    LooseElements left(elements);
    std::vector<int> waiting(elements.size());
    for (size_t i = 0; i < waiting.size(); ++i)
        waiting[i] = int(i);
    std::vector<bool> isGone(elements.size());
    while (!waiting.empty()) {
        const int i = waiting.back();
        waiting.pop_back();
        if (isGone[i])
            continue;
        // The element itself is left out, or a short one would find its own other end as a
        // neighbour.
        const int before = left.find(elements[i]->start(), kWidestGap, i);
        const int after = left.find(elements[i]->end(), kWidestGap, i);
        if (before >= 0 && after >= 0)
            continue;
        left.take(i);
        isGone[i] = true;
        for (const int neighbour : {before, after})
            if (neighbour >= 0)
                waiting.push_back(neighbour);
    }
    ElementList closed = left.rest();
    // An open chain vanishes entirely, so the input is returned instead and the walk can report
    // where its gap is.
    return closed.empty() ? elements : closed;
}

namespace {

struct Walk {
    ElementList outline;
    Point end = {}; // where it came to
    bool isClosed = false;
};

} // namespace

// Goes on from the first line, or else from the first element, until the chain is closed or nothing follows.
static Walk walkAround(const ElementList &elements, const OutlineOrder &order)
{
    LooseElements left(elements);
    const auto line = std::find_if(elements.begin(), elements.end(), [](const ElementPtr &element) {
        return element->type() == ElementType::Line;
    });
    // The list must not be empty, as its first element is taken when there is no line.
    Walk walk{{left.take(line == elements.end() ? 0 : int(line - elements.begin()))}};
    ElementList &outline = walk.outline;
    // Holds the point at which each element of the outline was entered. Both lists must stay
    // equally long, because a corner found here is used as an index into the outline.
    Points entries{elementStartPoint(*outline.front())};
    walk.end = elementEndPoint(*outline.front());
    // Two elements close an outline only if they form a valid shape; otherwise a line could be
    // closed by a second one that leads back.
    const auto isEnough = [&] { return outline.size() > 2 || isAValidShapeWithTwoElements(outline); };

    // Starts at every corner with the narrowest tolerance and widens it only while nothing is
    // found, so near ends are preferred. When no wider tolerance is left, the walk ends unclosed.
    for (float gap = order.tolerance; gap > 0;) {
        walk.isClosed = isEnough() && entries.front().closeTo(walk.end, gap);
        int found = walk.isClosed ? -1 : left.findNext(walk.end, gap, *outline.back());
        // Roundings are tried once per corner, before the tolerance grows. Otherwise a line drawn
        // past its rounding might be joined to some element farther on and the arc left over.
        if (!walk.isClosed && found < 0 && gap == order.tolerance) {
            found = left.findRounding(walk.end, *outline.back());
            gap = found < 0 ? gap : kWidestGap;
        }
        if (!walk.isClosed && found < 0) {
            gap = nextTolerance(gap);
            continue;
        }
        announceGap(gap, order.drawing);
        gap = order.tolerance;
        if (walk.isClosed)
            break;
        const ElementPtr next = left.take(found);
        bool entersAtStart = meetsAtStart(*next, *outline.back(), walk.end);
        // Lines are turned to run with the walk. An arc keeps its direction and is left at its
        // start when it was entered at its end.
        if (!entersAtStart && next->type() != ElementType::Arc) {
            swapLineEnds(*next);
            entersAtStart = true;
        }
        // Must come before the end moves on: the old end is where the next element was entered.
        entries.push_back(walk.end);
        walk.end = entersAtStart ? next->end() : next->start();
        outline.push_back(next);
        if (left.findTaken(walk.end, order.tolerance, found) >= 0) {
            // Back at a corner that it has passed: what came before is no part of the loop.
            // A line is none by itself, however short it is.
            const auto last = entries.end() - (next->type() == ElementType::Line);
            const auto corner = std::find_if(
                entries.begin(), last, [&](Point entry) { return entry.closeTo(walk.end, order.tolerance); });
            if (corner != last) {
                // If the entries are P0, P1, P2, P3 and the walk is back at P2, the first two
                // elements are dropped. The loop then begins at P2, and the next round finds it
                // closed if it has enough elements. Nothing is dropped when the corner is P0.
                outline.erase(outline.begin(), outline.begin() + (corner - entries.begin()));
                entries.erase(entries.begin(), corner);
            }
        }
    }
    return walk;
}

// All corners are found before any side is moved: where the outline begins does not count.
static void closeRemainingGapsBetweenElements(const ElementList &outline)
{
    // Joint and meeting point are kept by value, so closing one corner does not alter those
    // computed for the next. The elements are held by reference and belong to the outline.
    std::vector<std::function<void()>> corners;
    for (size_t i = 0; i < outline.size(); ++i) {
        Element &current = *outline[i], &next = *outline[(i + 1) % outline.size()];
        const auto *arc = as<ArcElement>(&current), *nextArc = as<ArcElement>(&next);
        const Joint joint(current, next);
        // Two arcs of which at least one is not circular may keep a gap of up to kMeets; other
        // open joints are closed.
        const bool mayStay = arc && nextArc && !(arc->isCircular() && nextArc->isCircular());
        if (joint.isClosed() || (mayStay && joint.exit.closeTo(joint.entry, kMeets)))
            continue;
        corners.push_back([joint, meeting = meetingOf(joint, current, next), &current, &next] {
            joint.meetAt(meeting, current, next);
        });
    }
    for (const auto &close : corners)
        close();
}

static Points pointListForIntersectingExtraElements(const ElementList &outline, const ElementList &unused)
{
    // Points at the places where leftover elements touch the outline, as a seam is likely to be
    // missing there. If none touches it, the leftover elements give the points themselves.
    Points points;
    for (const ElementPtr &element : outline)
        for (const ElementPtr &extra : unused)
            for (const Point end : {extra->start(), extra->end()})
                if (element->isCloseToEndpoint(end))
                    points.push_back(end);
    return points.empty() ? buildPointListForErrorMessages(unused) : points;
}

// The walk comes round either way. Starting from the same line it goes on at that line's other end.
static void turnClockwise(ElementList &outline)
{
    const auto polygon = buildPolygonFromOutline(outline);
    if (!polygon || isClockwiseAligned(*polygon))
        return;
    // The first element keeps its place. AB, BC, CA becomes AB, CA, BC, and with swapped ends BA,
    // AC, CB, which is again a chain. Without the swap the ends would no longer meet.
    std::reverse(outline.begin() + 1, outline.end());
    for (const ElementPtr &element : outline)
        swapLineEnds(*element);
}

ElementList buildOutlineThenOrderVerticesCW(const ElementList &elements, const OutlineOrder &order)
{
    if (elements.empty())
        return {};
    const auto throwGapAt = [&elements](Point end) {
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_UnableToCreateShape",
             .detailedError
             = "TryToBuildAShapeOutline: unable to build a complete FinishedOutline because of a "
               "gap in the outline elements",
             .status = ShapeBuildStatus::GapInOutline,
             .elements = elements,
             .locations = {end}});
    };
    if (shapeComprisingOnlyArcs(elements)) {
        const ElementList arcs = buildEllipseAndOrderArcElementsCCW(elements);
        const Joint closing(*arcs.back(), *arcs.front());
        // One or two arcs must be a valid shape by themselves; from three on it is enough that the
        // last meets the first.
        if (arcs.size() < 3 ? !isAValidShapeWithTwoElements(arcs)
                            : !closing.exit.closeTo(closing.entry, kMeets))
            throwGapAt(closing.exit);
        return arcs;
    }
    Walk walk = walkAround(withoutLooseEnds(elements), order);
    // Counted against everything given, so loose ends set aside before the walk and elements
    // dropped during it are leftovers as well and raise the second error.
    ElementList unused = elements;
    removeAll(unused, walk.outline);
    // The gap is reported first, since an open walk may also leave elements over, and these would
    // hide the cause.
    if (!walk.isClosed)
        throwGapAt(walk.end);
    if (!unused.empty())
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_PossibleMissingSeams",
             .detailedError
             = QString("TryToBuildAShapeOutline: built a closed outline, but with %1 elements left "
                       "unused; probably due to a missing seam or an extra shape-spanning element")
                   .arg(unused.size()),
             .status = ShapeBuildStatus::MultipleGeometries,
             .elements = unused,
             .locations = pointListForIntersectingExtraElements(walk.outline, unused)});
    turnClockwise(walk.outline);
    closeRemainingGapsBetweenElements(walk.outline);
    // The outline is a member of a local variable, which a plain return would copy.
    return std::move(walk.outline);
}

static ElementList prepareUnorderedOutline(const ElementList &elements)
{
    // An empty list passes and leads to an empty outline; one or two elements must form a valid
    // shape.
    if (!elements.empty() && elements.size() < 3 && !isAValidShapeWithTwoElements(elements))
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_InvalidShapeGapHighlighted",
             .detailedError
             = QString("PrepareUnorderedOutline: invalid shape with %1 elements found").arg(elements.size()),
             .status = ShapeBuildStatus::TooFewElements,
             .elements = elements,
             .locations = {elementEndPoint(*elements.back())}});
    ElementList outline;
    for (const ElementPtr &element : elements)
        if (element->isLinear() && isLive(*element))
            outline.push_back(element);
    return outline;
}

void buildFinishedOutline(WorkShape &shape)
{
    // If the ordering throws, no earlier outline is left in the shape.
    shape.finishedOutline.clear();
    shape.finishedOutline = buildOutlineThenOrderVerticesCW(
        prepareUnorderedOutline(shape.elements), {.drawing = shape.context.drawing});
    shape.boundingPolygon = buildPolygonFromOutline(shape.finishedOutline).value_or(Polygon());
}

std::optional<Polygon> buildPolygonFromOutline(const ElementList &outline)
{
    // Such an outline runs counterclockwise, while the polygon is made from a clockwise one.
    if (shapeComprisingOnlyArcs(outline))
        return createPolygonFromClockwiseOutline(ElementList(outline.rbegin(), outline.rend()));
    return createPolygonFromClockwiseOutline(outline);
}

bool reorderVerticesClockwiseAndCreateBoundingPolygon(WorkShape &shape)
{
    if (shape.isDeleted)
        return false;
    // The outline is built only when missing, and that may throw. Below, only the polygon is
    // reversed; the outline keeps its order.
    if (shape.finishedOutline.empty())
        buildFinishedOutline(shape);
    if (shape.boundingPolygon.points().empty())
        return false;
    if (!isClockwiseAligned(shape.boundingPolygon))
        shape.boundingPolygon = reversed(shape.boundingPolygon);
    return isClockwiseAligned(shape.boundingPolygon);
}

OutlineAndPolygon buildOrderedOutlineAndBoundingPolygonFromElements(ElementList elements, QUuid drawing)
{
    std::erase_if(elements, [](const ElementPtr &element) { return !isLive(*element); });
    if (elements.empty())
        return {};
    const auto isShorter = [](const ElementPtr &a, const ElementPtr &b) { return a->length() < b->length(); };
    // The shortest element comes first and sets the tolerance of the walk, before lines that are
    // too short are dropped. Being stable, the sort keeps the given order among equal lengths, so
    // the walk begins at the same line each time.
    std::stable_sort(elements.begin(), elements.end(), isShorter);
    const float pointSize = setMinimumPointSize(elements.front()->length());
    std::erase_if(elements, [](const ElementPtr &e) { return e->length() < kShortestLine; });
    ElementList outline
        = buildOutlineThenOrderVerticesCW(elements, {.tolerance = pointSize, .drawing = drawing});
    const auto polygon = buildPolygonFromOutline(outline);
    if (!polygon)
        return {};
    // The polygon is clockwise in either case, but an outline of arcs only is still
    // counterclockwise.
    return {std::move(outline), isClockwiseAligned(*polygon) ? *polygon : reversed(*polygon), pointSize};
}

Point crossingWithin(const ElementList &elements)
{
    // A crossing near an end of either element is a corner or a junction, not a fault in the
    // drawing. A line that ends on the middle of another one is therefore not reported.
    const auto isBetweenEnds = [](Point point, const Element &element) {
        return !point.closeTo(element.start(), kWidestGap) && !point.closeTo(element.end(), kWidestGap);
    };
    const auto goOn = [](const Element &a, const Element &b) { // lines that meet there only
        return a.type() == ElementType::Line && b.type() == ElementType::Line
            && (a.end().equals(b.start()) || a.start().equals(b.end()));
    };
    std::vector<Rect> boxes;
    for (const ElementPtr &element : elements)
        boxes.push_back(element->boundingBox());
    // Boxes are in the order of the elements, so what the index finds are element numbers. Taking
    // only j above i looks at each pair once and not at an element with itself.
    const BoxIndex index(boxes);
    for (size_t i = 0; i < elements.size(); ++i)
        for (const size_t j : index.find(boxes[i]))
            if (j > i && !goOn(*elements[i], *elements[j]))
                for (const Point crossing : elements[i]->getIntersections(*elements[j], true))
                    if (isBetweenEnds(crossing, *elements[i]) && isBetweenEnds(crossing, *elements[j]))
                        return crossing;
    return {};
}

void returnOutlineElementsToCW(const ElementList &outline)
{
    const auto isLine = [](const Element &element) { return element.type() == ElementType::Line; };
    bool isFirst = true;
    for (size_t i = 0; i < outline.size(); ++i) {
        // The next element of the last one is the first; with a single element both are the same,
        // and it is skipped.
        Element &current = *outline[i], &next = *outline[(i + 1) % outline.size()];
        if (!isLine(current) || &current == &next)
            continue;
        // The first line has no line before it to go by, so it is turned if its start, not its
        // end, touches the next element.
        if (std::exchange(isFirst, false)
            && (current.start().closeTo(next.start(), kMeets) || current.start().closeTo(next.end(), kMeets)))
            swapLineEnds(current);
        // From then on each line sets the direction of the one after it. After (0, 0) to (10, 0),
        // a line from (10, 5) to (10, 0) is turned to run from (10, 0) to (10, 5). Arcs are left
        // as they are.
        if (isLine(next) && next.end().closeTo(current.end(), kMeets))
            swapLineEnds(next);
    }
}

} // namespace vardel
