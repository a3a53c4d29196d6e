/*
 * Takes a closed outline that crosses or touches itself and makes it simple. Elements are cut
 * where others meet them between their ends, and each part is kept only if the turns counted on
 * its two sides show that it borders the enclosed area. The parts that stay are chained into
 * closed loops. The largest loop replaces the outline and the others come back as holes, unless
 * they are too narrow. The work is done on clones, so the outline stays as it was when nothing
 * crosses, no loop is left or an exception is thrown.
 */
#include "shapes/Untangle.h"

#include "core/BoxIndex.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Gaps.h"
#include "shapes/SeamGeometry.h"

namespace vardel {

using namespace geometry;

// Wider than kSamePlace, because a crossing may lie that far off each of the two elements that are
// cut there.
static constexpr float kClose = 4 * kSamePlace; // elements that end so close to each other meet

namespace {

// An element of the outline, or a part of one, in the direction of the outline
struct Way {
    ElementPtr element;
    // Tells loopsOf which parts were cut from one element and may be joined again.
    size_t source; // its place in the outline
    bool isForward; // arcs run either way

    Point from() const { return isForward ? element->start() : element->end(); }
    Point to() const { return isForward ? element->end() : element->start(); }
};
using Ways = std::vector<Way>;

} // namespace

// For each element the places between its ends where others cross or touch it; empty when there are none.
static std::vector<Points> crossingsOf(const ElementList &outline)
{
    std::vector<Rect> boxes;
    for (const ElementPtr &element : outline) {
        boxes.push_back(element->boundingBox());
        // Without the margin, elements that only just touch could be missed by the index.
        boxes.back().inflate(2 * kSamePlace);
    }
    const BoxIndex index(boxes);
    std::vector<Points> crossings;
    const auto add = [&](size_t i, Point point) {
        // The places come from both elements, so each is tested against the one it is added to: it
        // must lie on that element and not at its ends.
        if (outline[i]->isConnectedToEndpoint(point)
            || outline[i]->shortestDistanceToPoint(point) > kSamePlace)
            return;
        // Sized only at the first hit, so that an empty result means that nothing crosses.
        crossings.resize(outline.size());
        crossings[i].push_back(point);
    };
    for (size_t i = 0; i < outline.size(); ++i)
        for (const size_t j : index.find(boxes[i])) {
            // Takes each pair once. Of four elements only 0 with 2 and 1 with 3 are compared, as 3
            // and 0 are neighbours too.
            if (j <= i + 1 || (i == 0 && j == outline.size() - 1)) // neighbours have been made to meet
                continue;
            // The ends are added to the intersections so that an end that lies on the middle of
            // another element cuts it as well.
            Points places = outline[i]->getIntersections(*outline[j], true);
            for (const size_t end : {i, j})
                places.insert(places.end(), {outline[end]->start(), outline[end]->end()});
            for (const Point place : places) {
                add(i, place);
                add(j, place);
            }
        }
    return crossings;
}

static Ways waysOf(const ElementList &outline, const std::vector<Points> &crossings)
{
    Ways ways;
    for (size_t i = 0; i < outline.size(); ++i) {
        const size_t first = ways.size();
        const bool isForward = !Joint(*outline[i], *outline[(i + 1) % outline.size()]).leavesAtStart;
        ways.push_back({outline[i]->clone(), i, isForward});
        ways.back().element->finalizeGeometry();
        // Crossings come in no order along the element, so each is looked for among all parts cut
        // from it so far. The parts are not in order either; loopsOf chains them by position.
        for (const Point crossing : crossings[i])
            for (size_t part = first; part < ways.size(); ++part)
                if (ways[part].element->shortestDistanceToPoint(crossing) <= kSamePlace)
                    if (const ElementPtr rest
                        = splitElementAtPoint(*ways[part].element, crossing, kSamePlace)) {
                        ways.push_back({rest, i, isForward});
                        break;
                    }
    }
    return ways;
}

// How often the ways lead around the point, counter-clockwise.
static int turnsAround(Point point, const Ways &ways)
{
    // Adds the signed angles under which the ways are seen: four times 90 degrees from the middle
    // of a square make one turn, while from outside they cancel out. An arc is first taken as its
    // chord. For a half circle of radius 1 seen from 0.5 above its centre the chord gives -127
    // degrees, and the full turn corrects that to 233.
    double angle = 0;
    for (const Way &way : ways) {
        const Point from = way.from() - point, to = way.to() - point;
        angle += std::atan2(
            double(from.x) * to.y - double(from.y) * to.x, double(from.x) * to.x + double(from.y) * to.y);
        const auto *arc = as<ArcElement>(way.element);
        if (arc && arc->origin().distance(point) < arc->radius()
            && isLeft(point, arc->start(), arc->end()) < 0) // between the arc and its chord
            angle += way.isForward ? kTwoPi : -kTwoPi;
    }
    return int(std::lround(angle / kTwoPi));
}

static double areaWithin(const Ways &ways) // above 0 when they lead counter-clockwise
{
    // Arcs count as two chords through their middle: a circle of radius 1 made of two halves gives
    // 2, not 3.14. That does for the sign and for comparing loops.
    double doubled = 0;
    for (const Way &way : ways)
        for (const auto &[from, to] :
             {std::pair(way.from(), way.element->mid()), std::pair(way.element->mid(), way.to())})
            doubled += double(from.x) * to.y - double(from.y) * to.x;
    return doubled / 2;
}

// Those with what the outline runs around on one side and nothing on the other
static Ways borderOf(const Ways &ways)
{
    constexpr float kProbe = 0.002f;
    // Makes the turns within the main area positive for clockwise outlines too.
    const int direction = areaWithin(ways) > 0 ? 1 : -1;
    Ways border;
    for (const Way &way : ways) {
        const Point mid = way.element->mid();
        const auto *arc = as<ArcElement>(way.element);
        const Point aside = arc ? calculatePoint(mid, arc->origin(), kProbe)
                                : getPerpendicularOffsetPoint(way.from(), way.to(), kProbe, mid);
        const int one = direction * turnsAround(aside, ways),
                  other = direction * turnsAround(Point(2 * mid.x - aside.x, 2 * mid.y - aside.y), ways);
        // Two parts on top of each other that run the same way can have 2 turns on one side and 0
        // on the other. Both would pass, so only the first is kept.
        const auto isSame = [&](const Way &before) {
            return before.from().closeTo(way.from(), kSamePlace) && before.to().closeTo(way.to(), kSamePlace)
                && before.element->mid().closeTo(mid, kSamePlace);
        };
        // Turns of 1 and 0 make a border. 2 and 1 lie inside where the outline overlaps itself,
        // and 0 and -1 belong to a part that runs against the main direction; both are dropped.
        if (std::max(one, other) > 0 && std::min(one, other) <= 0
            && std::none_of(border.begin(), border.end(), isSame))
            border.push_back(way);
    }
    return border;
}

static ElementList elementsOf(const Ways &loop)
{
    ElementList elements;
    for (const Way &way : loop)
        elements.push_back(way.element);
    return elements;
}

// Other programs chain only what meets exactly. An arc keeps its circle.
static void meet(const Way &way, const Way &next)
{
    // Setting the start relies on lines running forward; only arcs may run backward.
    if (next.element->type() == ElementType::Line)
        next.element->setStart(way.to());
    else
        way.isForward ? way.element->setEnd(next.from()) : way.element->setStart(next.from());
    way.element->finalizeGeometry();
    next.element->finalizeGeometry();
}

// Closed chains. Parts of one element that follow each other are joined again.
static std::vector<Ways> loopsOf(Ways ways)
{
    std::vector<Ways> loops;
    while (!ways.empty()) {
        Ways loop{ways.front()};
        ways.erase(ways.begin());
        while (!loop.back().to().closeTo(loop.front().from(), kClose)) {
            const Point at = loop.back().to();
            const auto next = std::min_element(ways.begin(), ways.end(), [at](const Way &a, const Way &b) {
                return a.from().distance(at) < b.from().distance(at);
            });
            if (next == ways.end() || !next->from().closeTo(at, kClose))
                break;
            loop.push_back(*next);
            ways.erase(next);
        }
        // A chain that stops within kWidestGap of its beginning is dropped, not closed; a wider
        // gap is an error.
        if (const Point end = loop.back().to(); !end.closeTo(loop.front().from(), kClose)) {
            if (end.closeTo(loop.front().from(), kWidestGap)) // a hair
                continue;
            throw ShapeBuilderException(
                {.error = "ShapeBuilder_Inflation_GapInOutline",
                 .detailedError = "The outline crosses itself, and no way leads around it",
                 .status = ShapeBuildStatus::GapInCompletedOutline,
                 .badElements = elementsOf(loop),
                 .locations = {end}});
        }
        const auto goOn = [](Way &way, const Way &next) {
            if (&way == &next || way.source != next.source)
                return false;
            way.isForward ? way.element->setEnd(next.to()) : way.element->setStart(next.to());
            way.element->finalizeGeometry();
            return true;
        };
        // The index stays after a join, so a third part of the same element is joined as well.
        for (size_t i = 0; i + 1 < loop.size();)
            goOn(loop[i], loop[i + 1]) ? void(loop.erase(loop.begin() + int(i) + 1)) : void(++i);
        // The chain may have begun in the middle of an element; then its last part takes in the
        // first.
        if (goOn(loop.back(), loop.front()))
            loop.erase(loop.begin());
        for (size_t i = 0; i < loop.size(); ++i)
            meet(loop[i], loop[(i + 1) % loop.size()]);
        loops.push_back(std::move(loop));
    }
    return loops;
}

std::vector<ElementList> untangle(ElementList &outline)
{
    const std::vector<Points> crossings = crossingsOf(outline);
    if (crossings.empty())
        return {};
    std::vector<Ways> loops = loopsOf(borderOf(waysOf(outline, crossings)));
    const auto largest = std::max_element(loops.begin(), loops.end(), [](const Ways &a, const Ways &b) {
        return std::abs(areaWithin(a)) < std::abs(areaWithin(b));
    });
    if (largest == loops.end())
        return {};
    outline = elementsOf(*largest);
    // Erasing invalidates the iterator, so the elements are taken out before.
    loops.erase(largest);
    std::vector<ElementList> holes;
    for (const Ways &loop : loops) {
        double length = 0;
        for (const Way &way : loop)
            length += way.element->linearLength();
        // Twice the area over the length around is about the width of a strip. One of 10 by 0.2 cm
        // gives 4 against 0.3175 * 20.4 = 6.5 and is left out.
        if (2 * std::abs(areaWithin(loop)) <= kBlade * length)
            continue;
        holes.push_back(elementsOf(loop));
        // Outline and hole have the enclosed area on the same hand, so they run in opposite
        // directions. Reversing the order and the line ends turns the hole the way of the outline.
        std::reverse(holes.back().begin(), holes.back().end());
        for (const ElementPtr &side : holes.back())
            swapLineEnds(*side);
    }
    return holes;
}

} // namespace vardel
