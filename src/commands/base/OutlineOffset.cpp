#include "commands/base/OutlineOffset.h"

#include "core/Geometry.h"
#include "model/elements/ArcElement.h"
#include "shapes/Gaps.h"

#include <queue>

namespace vardel {

using namespace geometry;

namespace {

// One element as one walks round the outline.
struct Side {
    Element *element;
    bool isBackward; // walked from its end to its start
    Point from, to; // before it was moved
    std::size_t previous = 0, next = 0;
    Point corner = {}; // with the next one, after the move
    double rest = 1; // how much of its length is left; negative when it runs the other way

    Point begin() const { return isBackward ? element->end() : element->start(); }
    Point end() const { return isBackward ? element->start() : element->end(); }
};
using Ring = std::vector<Side>;

Ring walk(const ElementList &outline) // empty when it is not closed
{
    std::vector<Element *> elements;
    elements.reserve(outline.size());
    for (const ElementPtr &element : outline)
        elements.push_back(element.get());
    Ring ring;
    ring.reserve(elements.size());
    Point at = elements.empty() ? Point() : elements.front()->start();
    const auto distanceTo = [&at](const Element *element) {
        return std::min(at.distance(element->start()), at.distance(element->end()));
    };
    for (auto place = elements.begin(); place != elements.end(); ++place) {
        const auto next = distanceTo(*place) <= kSamePlace // mostly they are in order
            ? place
            : std::ranges::min_element(place, elements.end(), {}, distanceTo);
        if (distanceTo(*next) > kWidestGap)
            return {};
        std::iter_swap(place, next);
        Element &element = **place;
        const bool isBackward = at.distance(element.end()) < at.distance(element.start());
        ring.push_back({&element, isBackward, element.start(), element.end()});
        if (isBackward)
            std::swap(ring.back().from, ring.back().to);
        at = ring.back().to;
    }
    if (ring.empty() || !at.closeTo(ring.front().from, kWidestGap))
        return {};
    return ring;
}

// As much of a circle as it was, now exactly from end to end
void leadThroughEnds(ArcElement &arc)
{
    if (!arc.isValid()) // all of it lay in the gap
        return;
    const double half = arc.sweep() / 2, chord = arc.start().distance(arc.end());
    const Point middle = midPoint(arc.start(), arc.end()), along = arc.end() - arc.start();
    const double aside = 1 / (2 * std::tan(half));
    arc.setOrigin(middle.moved(float(-along.y * aside), float(along.x * aside)));
    arc.setRadius(float(chord / 2 / std::sin(half)));
    arc.finalizeGeometry();
}

// Corners are measured with gaps, which would grow with the distance. Lines keep their course, and roundings
// are brought to them.
void closeCorners(Ring &ring)
{
    for (std::size_t i = 0; i < ring.size(); ++i) {
        Side &side = ring[i], &next = ring[(i + 1) % ring.size()];
        const Joint joint(side.to, *side.element, next.from, *next.element);
        if (&side == &next || joint.isClosed())
            continue;
        Point corner = meetingOf(joint, *side.element, *next.element);
        const auto *line = as<LineElement>(side.element), *nextLine = as<LineElement>(next.element);
        if (!line != !nextLine)
            corner = (line ? line : nextLine)->project(corner);
        joint.meetAt(corner, *side.element, *next.element);
        side.to = next.from = corner;
    }
    for (const Side &side : ring)
        if (auto *arc = as<ArcElement>(side.element))
            leadThroughEnds(*arc);
}

double area(const Ring &ring, std::size_t first) // above 0 when one walks counter-clockwise, with y up
{
    double twice = 0;
    std::size_t i = first;
    do {
        const Side &side = ring[i];
        const Point from = side.begin(), to = side.end();
        twice += double(from.x) * to.y - double(to.x) * from.y;
        if (const auto *arc = as<ArcElement>(side.element)) { // with what lies between it and its chord
            const double sweep = arc->sweep(), radius = arc->radius();
            twice += (side.isBackward ? -1 : 1) * radius * radius * (sweep - std::sin(sweep));
        }
        i = side.next;
    } while (i != first);
    return twice / 2;
}

bool move(Side &side, float toTheRight) // as one walks; false when an arc vanishes
{
    if (auto *arc = as<ArcElement>(side.element)) {
        const float growth = side.isBackward ? -toTheRight : toTheRight;
        if (!arc->isValid() || arc->radius() + growth <= kMeets)
            return false;
        arc->offsetAndResize(growth);
    } else {
        const double length = side.from.distance(side.to);
        if (length == 0)
            return false;
        const Point along = side.to - side.from;
        side.element->offset(float(along.y / length * toTheRight), float(-along.x / length * toTheRight));
    }
    side.element->finalizeGeometry();
    return true;
}

Point findCorner(const Side &side, const Side &next)
{
    const Point end = side.end(), begin = next.begin();
    if (end.closeTo(begin, kReasonableEqualityTolerance))
        return end; // one runs on into the other
    const Point between = midPoint(end, begin);
    const Point crossing = side.element->findPointOfIntersectionWith(*next.element, between, false);
    return crossing.isValid() || !end.closeTo(begin, kPointDistanceEqualityTolerance) ? crossing : between;
}

double findRest(const Side &side, Point from, Point to)
{
    if (const auto *arc = as<ArcElement>(side.element)) {
        const auto angle = [arc](Point point) { return arc->origin().radiansTo(point); };
        const double sweep = arc->sweep();
        const double left = side.isBackward ? angle(from) - angle(to) : angle(to) - angle(from);
        return 1 + std::remainder(left - sweep, kTwoPi) / sweep;
    }
    const Point before = side.to - side.from, now = to - from;
    return (double(before.x) * now.x + double(before.y) * now.y) / std::pow(side.from.distance(side.to), 2);
}

// Whether a line has come to lie on the next one, which leads back.
bool foldsBack(const Side &side, const Side &next)
{
    if (side.element->type() != ElementType::Line || next.element->type() != ElementType::Line)
        return false;
    const Point along = side.to - side.from, back = next.to - next.from;
    const double reach = kReasonableEqualityTolerance * side.from.distance(side.to);
    return double(along.x) * back.x + double(along.y) * back.y < 0
        && std::abs(isLeft(next.begin(), side.begin(), side.end())) <= reach
        && std::abs(isLeft(next.end(), side.begin(), side.end())) <= reach;
}

constexpr double kAlike = 0.95;

// 1 when two lines lead the same way, -1 when one leads back beside the other; about 0 for arcs and at
// corners
double compareWays(const Side &side, const Side &next)
{
    if (side.element->type() != ElementType::Line || next.element->type() != ElementType::Line)
        return 0;
    return std::cos(side.from.radiansTo(side.to) - next.from.radiansTo(next.to));
}

// Where two meet whose common neighbour has vanished. An arc can meet twice: it counts where that one was.
Point findNewCorner(const Side &side, const Side &next, Point vanished)
{
    if (foldsBack(side, next))
        return next.corner; // which then vanishes, too
    const Points crossings = side.element->getIntersections(*next.element, false);
    if (crossings.size() > 1)
        return *std::ranges::min_element(
            crossings, {}, [&](Point crossing) { return crossing.distance(vanished); });
    const auto isOnLine = [vanished](const Side &line) {
        return std::abs(isLeft(vanished, line.begin(), line.end()))
            <= kReasonableEqualityTolerance * line.begin().distance(line.end());
    };
    if (compareWays(side, next) > kAlike && isOnLine(side) && isOnLine(next))
        return vanished; // one runs on into the other
    return findCorner(side, next);
}

// Whether the sides of a bump-out that is too narrow have moved past each other, once its end has vanished:
// then they meet nowhere, or beyond that end.
bool havePassed(const Side &side, const Side &next, const Side &end)
{
    if (compareWays(side, next) > -kAlike || end.element->type() != ElementType::Line)
        return false;
    const Point way = end.begin() - end.from, on = side.corner - end.begin();
    return !side.corner.isValid() || double(way.x) * on.x + double(way.y) * on.y < 0;
}

// What vanishes first goes first, since its neighbours then have other corners.
bool joinCorners(Ring &ring, std::size_t &first, std::size_t count, bool &isBumpGone)
{
    using Vanishing = std::pair<double, std::size_t>;
    std::priority_queue<Vanishing, std::vector<Vanishing>, std::greater<>> vanishing;
    const auto measure = [&](std::size_t i) {
        ring[i].rest = findRest(ring[i], ring[ring[i].previous].corner, ring[i].corner);
        if (ring[i].rest <= kDoubleEqualityTolerance)
            vanishing.push({ring[i].rest, i});
    };
    const auto join = [&](std::size_t i) {
        ring[i].corner = findCorner(ring[i], ring[ring[i].next]);
        return ring[i].corner.isValid();
    };
    std::size_t i = first;
    do {
        if (!join(i))
            return false;
        i = ring[i].next;
    } while (i != first);
    do {
        measure(i);
        i = ring[i].next;
    } while (i != first);

    while (!vanishing.empty()) {
        const auto [rest, gone] = vanishing.top();
        vanishing.pop();
        if (ring[gone].element->isDeleted || ring[gone].rest != rest)
            continue;
        if (--count < 2)
            return false;
        const std::size_t previous = ring[gone].previous, next = ring[gone].next;
        ring[gone].element->isDeleted = true;
        ring[previous].next = next;
        ring[next].previous = previous;
        first = next;
        const Point vanished = midPoint(ring[previous].corner, ring[gone].corner);
        ring[previous].corner = findNewCorner(ring[previous], ring[next], vanished);
        if (havePassed(ring[previous], ring[next], ring[gone])) { // the shorter one goes first
            const auto lengthOf = [&](std::size_t i) { return ring[i].from.distance(ring[i].to); };
            const std::size_t shorter = lengthOf(previous) < lengthOf(next) ? previous : next;
            isBumpGone = true;
            ring[previous].corner = vanished;
            ring[shorter].rest = std::numeric_limits<double>::lowest();
            vanishing.push({ring[shorter].rest, shorter});
            continue;
        }
        if (!ring[previous].corner.isValid())
            return false;
        measure(previous);
        measure(next);
    }
    return true;
}

// Whether there is room between two sides from their corner to another point that both run through. Without
// it, one just goes on smoothly into the other.
bool departs(const Element &a, const Element &b, Point corner, Point meeting)
{
    const Point middle = midPoint(corner, meeting);
    const auto beside = [middle](const Element &element) {
        const auto *arc = as<ArcElement>(&element);
        return arc ? arc->getClosestPoint(middle, true) : middle;
    };
    return !beside(a).closeTo(beside(b), kReasonableEqualityTolerance);
}

// Sides must meet at their corners only: where an outline is narrow, they would have passed each other.
bool crossesItself(const Ring &ring, std::size_t first)
{
    struct Placed {
        float left, right, top, bottom;
        std::size_t side;
    };
    const auto meetBesideCorners = [&ring](const Side &a, const Side &b) {
        const bool areNeighbours = &ring[a.next] == &b || &ring[b.next] == &a;
        if (areNeighbours && a.element->type() == ElementType::Line && b.element->type() == ElementType::Line)
            return false; // two straight lines meet once
        const auto isCorner = [&](const Side &side, const Side &other, Point meeting) {
            return &ring[side.next] == &other
                && (meeting.closeTo(side.corner, kPointDistanceEqualityTolerance)
                    || !departs(*a.element, *b.element, side.corner, meeting));
        };
        return std::ranges::any_of(a.element->getIntersections(*b.element, true), [&](Point meeting) {
            return !isCorner(a, b, meeting) && !isCorner(b, a, meeting);
        });
    };
    std::vector<Placed> sides;
    sides.reserve(ring.size());
    std::size_t i = first;
    do {
        const Rect &box = ring[i].element->boundingBox();
        sides.push_back({box.left, box.right, box.top, box.bottom, i});
        i = ring[i].next;
    } while (i != first);
    std::ranges::sort(sides, {}, &Placed::left);
    for (auto a = sides.begin(); a != sides.end(); ++a)
        for (auto b = std::next(a); b != sides.end() && b->left <= a->right; ++b)
            if (b->top <= a->bottom && b->bottom >= a->top && meetBesideCorners(ring[a->side], ring[b->side]))
                return true;
    return false;
}

// Of each side that is left from all straight ones as they were drawn
bool keepsDistance(const Ring &ring, std::size_t first, float distance)
{
    const float least = distance - 4 * kReasonableEqualityTolerance;
    for (const Side &drawn : ring) {
        if (drawn.element->type() != ElementType::Line)
            continue;
        const LineElement line(drawn.from, drawn.to);
        std::size_t i = first;
        do {
            const Element &side = *ring[i].element;
            if (line.shortestDistanceToPoint(ring[i].corner) < least
                || side.shortestDistanceToPoint(drawn.from) < least
                || !side.getIntersections(line, true).empty())
                return false;
            i = ring[i].next;
        } while (i != first);
    }
    return true;
}

} // namespace

bool offsetOutline(const ElementList &elements, float distance)
{
    trimCrossedCorners(elements, {});
    Ring ring = walk(elements);
    if (ring.empty())
        return false;
    closeCorners(ring);
    for (std::size_t i = 0; i < ring.size(); ++i) {
        ring[i].previous = (i + ring.size() - 1) % ring.size();
        ring[i].next = (i + 1) % ring.size();
    }
    const double before = area(ring, 0);
    std::vector<std::size_t> left;
    left.reserve(ring.size());
    for (std::size_t i = 0; i < ring.size(); ++i) {
        if (move(ring[i], before > 0 ? distance : -distance))
            left.push_back(i);
        else
            ring[i].element->isDeleted = true;
    }
    if (left.size() < 2)
        return false;
    for (std::size_t i = 0; i < left.size(); ++i) {
        ring[left[i]].next = left[(i + 1) % left.size()];
        ring[ring[left[i]].next].previous = left[i];
    }
    std::size_t first = left.front();
    bool isBumpGone = false;
    if (!joinCorners(ring, first, left.size(), isBumpGone))
        return false;
    std::size_t i = first;
    do {
        Side &side = ring[i];
        const Point from = ring[side.previous].corner;
        side.element->setStart(side.isBackward ? side.corner : from);
        side.element->setEnd(side.isBackward ? from : side.corner);
        side.element->finalizeGeometry();
        i = side.next;
    } while (i != first);
    const double after = area(ring, first);
    const bool isTurned
        = (after > 0) != (before > 0) || (std::abs(after) > std::abs(before)) != (distance > 0);
    return !isTurned && !crossesItself(ring, first)
        && (!isBumpGone || keepsDistance(ring, first, std::abs(distance)));
}

} // namespace vardel
