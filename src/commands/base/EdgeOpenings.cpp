/*
 * Finds the openings that reach the edge of a top, and moves them along when that edge moves.
 * findDrawnTop traces loose lines into outlines, takes the one with the given side and collects
 * smaller outlines that touch or cross its edge. moveOpeningAlong compares the sides of a top
 * before and after a change and shifts the corners of an opening that lie on or beyond the edge.
 * Both judge areas by polygonOf.
 */
#include "commands/base/EdgeOpenings.h"

#include "model/elements/ArcElement.h"
#include "model/elements/Lists.h"
#include "model/outline/OutlinePolygon.h"
#include "model/outline/ShapeBuilderException.h"
#include "session/DrawingContext.h"
#include "shapes/DrawnOutlines.h"
#include "shapes/Enclosure.h"
#include "shapes/Tolerances.h"

namespace vardel {

// Works on clones, so the given elements keep their gaps. The next side is pulled to each side,
// the first following the last, but only across gaps up to kWidestGap. Sides that make no polygon
// give an empty one.
Polygon polygonOf(const ElementList &outline)
{
    ElementList sides = cloneTree(outline);
    for (std::size_t i = 0; i < sides.size(); ++i) {
        Element &side = *sides[i], &next = *sides[(i + 1) % sides.size()];
        const auto [end, begin] = findClosestPointsBetweenElements(side, next);
        if (&side != &next && !end.equals(begin) && end.closeTo(begin, kWidestGap))
            begin.equals(next.start()) ? next.setStart(end) : next.setEnd(end);
    }
    try {
        return createPolygonFromPerimeterVertices(sides).value_or(Polygon());
    } catch (const ShapeBuilderException &) {
        return {};
    }
}

static bool isOnOrBeyond(Point corner, const Polygon &area)
{
    return !area.containsPoint(corner) || area.pointCloseToOutline(corner, kMeets);
}

static bool isClosed(const ElementList &outline)
{
    // One ring must use all the elements: a stray line beside it makes the outline count as open.
    const DrawnOutlines rings(outline);
    return rings.size() == 1 && rings[0].size() == outline.size();
}

// What lies beside it for the most part is a piece of its own.
static bool isMostlyIn(const Polygon &area, const Polygon &opening)
{
    const Point middle = opening.centroid();
    return area.containsPoint(middle) || area.pointCloseToOutline(middle, kMeets);
}

// In a top of loose lines, circles and groups are openings also where only a tenth of them lies in it:
// kOverhang in shapes/Cutouts.cpp. An edge that reaches a third of the way to the middle of a circle covers
// that much.
static bool isCutoutIn(
    const ElementList &opening, const ElementList &top, const Polygon &area, const DrawingContext &page)
{
    const auto isGrouped
        = [&page](const ElementPtr &side) { return page.find(side->uuid).container != nullptr; };
    const Polygon own = polygonOf(opening);
    return isGrouped(opening.front()) && !isGrouped(top.front())
        && std::ranges::any_of(own.points(), [&](Point corner) {
               const Point inward = own.centroid() - corner;
               return area.containsPoint(corner.moved(inward.x / 3, inward.y / 3));
           });
}

DrawnTop findDrawnTop(
    const Element &side, const ElementList &outline, ElementList lines, const DrawingContext &page)
{
    if (!outline.empty() && isClosed(outline))
        return {};
    // Must come before the search, since the index of the side has to fit the list given to
    // DrawnOutlines. lines is a copy, so the caller's list stays whole.
    std::erase_if(lines, [](const ElementPtr &line) { return !line->isLinear(); });
    const auto place
        = std::ranges::find_if(lines, [&](const ElementPtr &line) { return line->uuid == side.uuid; });
    const DrawnOutlines outlines(lines);
    const int own
        = place == lines.end() ? DrawnOutlines::kNone : outlines.of(std::size_t(place - lines.begin()));
    if (own < 0)
        return {};
    DrawnTop top{outlines[own], {}};
    const Polygon area = polygonOf(top.sides);
    for (int i = 0; i < outlines.size(); ++i) {
        const ElementList &other = outlines[i];
        if (i == own || !boundingBoxOf(other).intersectRect(area.boundingBox()))
            continue;
        const Polygon opening = polygonOf(other);
        // At least one corner must lie on or beyond the edge; outlines wholly inside the top are
        // not listed.
        if (opening.area() < area.area()
            && ((isMostlyIn(area, opening) && reachesInto(other, area))
                || isCutoutIn(other, top.sides, area, page))
            && std::ranges::any_of(
                opening.points(), [&](Point corner) { return isOnOrBeyond(corner, area); }))
            top.openings.push_back(other);
    }
    return top;
}

// From the place on the sides that is nearest to the point
static Point shiftAt(Point point, const ElementList &before, const ElementList &after)
{
    // before and after must match index by index, with the same kind of element at each. A later
    // side replaces an earlier one only if it is nearer by more than kSamePlace.
    Point shift{0, 0};
    double nearest = std::numeric_limits<double>::max();
    for (std::size_t i = 0; i < before.size(); ++i) {
        const Element &was = *before[i], &is = *after[i];
        const double away = was.shortestDistanceToPoint(point);
        if (is.isDeleted || away > nearest - kSamePlace)
            continue;
        nearest = away;
        const auto *arc = as<ArcElement>(&was), *movedArc = as<ArcElement>(&is);
        const auto *line = as<LineElement>(&was), *movedLine = as<LineElement>(&is);
        const Point place = arc ? arc->getClosestPoint(point, true) : line->getClosestPoint(point, true);
        // At an end, the shift of that end counts. Elsewhere the place goes straight across: if a
        // line moves from y = 0 to y = 5, (3, 0) lands at (3, 5), a shift of (0, 5).
        if (place.closeTo(was.start(), kMeets))
            shift = is.start() - was.start();
        else if (place.closeTo(was.end(), kMeets))
            shift = is.end() - was.end();
        else
            shift = (arc ? movedArc->getPointPerpendicularToPoint(place) : movedLine->project(place)) - place;
    }
    return shift;
}

bool moveOpeningAlong(
    const ElementList &opening, const ElementList &before, const ElementList &after,
    const DrawingContext &page)
{
    const Polygon top = polygonOf(before), moved = polygonOf(after);
    const auto staysOpen = [&] {
        return moved.containsPoint(polygonOf(opening).centroid()) || isCutoutIn(opening, after, moved, page);
    };
    const auto isArc = [](const ElementPtr &side) { return side->type() == ElementType::Arc; };
    if (std::ranges::all_of(opening, isArc))
        return staysOpen(); // it stays around its pipe
    const auto shiftOf = [&](Point corner) {
        return isOnOrBeyond(corner, top) ? shiftAt(corner, before, after) : Point(0, 0);
    };
    // Worked out before any side moves, as a later arc may still decide that the whole opening
    // moves.
    std::vector<std::pair<Point, Point>> shifts; // of the start and the end of each side
    Point whole; // a round side that leads over the edge cannot grow: then all moves
    for (const ElementPtr &side : opening) {
        const auto &[start, end] = shifts.emplace_back(shiftOf(side->start()), shiftOf(side->end()));
        // The longer shift wins: (0, 2) and (0, 5) move the opening by (0, 5). With several such
        // arcs the last one decides.
        if (side->type() == ElementType::Arc && !start.closeTo(end, kSamePlace))
            whole = start.distance({0, 0}) > end.distance({0, 0}) ? start : end;
    }
    bool isLeft = true;
    for (std::size_t i = 0; i < opening.size(); ++i) {
        Element &side = *opening[i];
        const auto [start, end] = whole.isValid() ? std::pair(whole, whole) : shifts[i];
        const Point way = side.end() - side.start();
        if (side.type() == ElementType::Arc) {
            side.offset(start.x, start.y);
        } else {
            side.setStart(side.start().moved(start.x, start.y));
            side.setEnd(side.end().moved(end.x, end.y));
        }
        side.finalizeGeometry();
        // A side must keep its direction: if (10, 0) becomes (-2, 0), the product is -20 and the
        // result false. A side shrunk to nothing gives 0 and fails too.
        const Point now = side.end() - side.start();
        isLeft = isLeft && double(way.x) * now.x + double(way.y) * now.y > 0;
    }
    // On false the sides have already been moved, so a caller that needs the former opening must
    // have kept a copy.
    return isLeft && staysOpen();
}

} // namespace vardel
