/*
 * Trims, extends and rounds two elements so that they meet in a corner. cornerOf() chooses the
 * place among their crossings, or asks touchingPoint() when there are none; createSharpFillet()
 * brings both there through extendOrTrimToPoint(). radiusFillet() then finds the arc's center
 * where parallel copies of both meet, and cuts the two back to the arc's ends. It measures from
 * the corner, so createRadiusFillet() makes the sharp one first. An invalid point stands for a
 * place not found and is checked before elements are changed.
 */
#include "model/elements/Fillet.h"

#include "core/Geometry.h"

namespace vardel {

using namespace geometry;

namespace {

Point closestPointOn(const Element &element, Point point)
{
    if (const auto *line = as<LineElement>(&element))
        return line->getClosestPoint(point, true);
    if (const auto *arc = as<ArcElement>(&element))
        return arc->getClosestPoint(point, true);
    return {};
}

// Between the two elements, near the corner where both end.
Point pointBetween(const Element &element1, const Element &element2, Point corner, float distance)
{
    const auto pointOn = [&](const Element &element) {
        const ElementPtr rest = element.clone();
        rest->adjustNearestEndToOffsetFromPoint(corner, distance);
        // Only the end near the corner was moved, so if the start is still the same, the end is
        // the wanted point.
        return rest->start().equals(element.start()) ? rest->end() : rest->start();
    };
    return midPoint(pointOn(element1), pointOn(element2));
}

// A parallel copy on the side of the point; null when an arc is too small for it.
ElementPtr offsetToward(const Element &element, Point side, float distance)
{
    const ElementPtr copy = element.clone();
    if (const auto *arc = as<ArcElement>(&element)) {
        const bool isInside = arc->origin().closeTo(side, arc->radius());
        // Shrinking would leave no arc: a radius of 2 cannot go 3 inwards, though it can go
        // outwards.
        if (isInside && arc->radius() <= distance)
            return {};
        copy->offsetAndResize(isInside ? -distance : distance);
    } else {
        copy->offset(side, distance);
    }
    copy->finalizeGeometry();
    return copy;
}

// False when the element does not reach so far. A line that is used up is marked deleted, also where half its
// length, as shown and typed, was a hair more.
bool cutBackTo(Element &element, Point newEnd, Point corner)
{
    const Point far = element.findFarthestLineSegmentPoint(corner);
    const bool isBeyond = distance(corner, newEnd) > distance(corner, far);
    const float reach = isBeyond ? kPointDistanceEqualityTolerance : kReasonableEqualityTolerance;
    if (element.type() == ElementType::Line && newEnd.closeTo(far, reach)) {
        element.isDeleted = true;
        return true;
    }
    // The length tells whether this was a cut. An end beyond the far one makes the element longer,
    // and by then it is already changed.
    const float before = element.linearLength();
    extendOrTrimToPoint(element, newEnd, far);
    return element.linearLength() < before;
}

Point tangentPoint(const Element &element, Point center)
{
    if (const auto *line = as<LineElement>(&element))
        return line->project(center);
    const auto *arc = as<ArcElement>(&element);
    return arc ? arc->getPointPerpendicularToPoint(center) : Point();
}

// Where its end was brought beside its circle, an arc stays round and leads there in the same direction.
void keepRound(Element &element, Point end)
{
    auto *arc = as<ArcElement>(&element);
    if (!arc || arc->isCircular())
        return;
    const Point center = arc->origin(), far = arc->getOppositePoint(end);
    // The center stays on the ray from the end through the old center, which keeps the direction
    // there. Half the chord over the cosine makes the circle pass through the far end, too: a
    // chord of 2 at 60 degrees gives radius 2.
    const float radius = float(distance(end, far) / 2 / std::cos(end.radiansTo(far) - end.radiansTo(center)));
    if (!(radius > 0 && radius < 2 * arc->radius())) // too flat
        return;
    arc->setOrigin(calculatePoint(end, center, radius));
    arc->setRadius(radius);
    arc->finalizeGeometry();
}

} // namespace

Point touchingPoint(const Element &element1, const Element &element2)
{
    const auto *arc = as<ArcElement>(&element1), *other = as<ArcElement>(&element2);
    // Puts the larger arc first, whichever way they were given. Equal radii do not swap, so this
    // calls itself at most once; without an arc there is no result.
    if (!arc || (other && other->radius() > arc->radius()))
        return other ? touchingPoint(element2, element1) : Point();
    const Point center = arc->origin();
    Point place; // of the other one, nearest to the circle
    if (const auto *line = as<LineElement>(&element2)) {
        place = line->project(center);
    } else if (other && !center.closeTo(other->origin(), kPointDistanceEqualityTolerance)) {
        // A smaller circle inside touches with its side away from the center, hence the negative
        // radius. Around a circle of radius 5, one of radius 2 has its place at 5 both with its
        // center at 3, as 3 + 2, and at 7, as 7 - 2.
        const bool isWithin = center.closeTo(other->origin(), arc->radius());
        place = calculatePoint(other->origin(), center, isWithin ? -other->radius() : other->radius());
    }
    const double apart = distance(place, center) - arc->radius();
    const auto endsThere = [place](const Element &element) { // a bow's middle touches, too
        return distance(place, element.findClosestLineSegmentPoint(place)) < element.linearLength() / 3;
    };
    const bool touches = std::abs(apart) <= Element::kMeasuredApart;
    // Files draw an arc by its circle. A hair beside it, since what enters that crosses it twice.
    constexpr float kHair = 0.0005f;
    return touches && endsThere(element1) && endsThere(element2)
        ? calculatePoint(center, place, arc->radius() + (apart > 0 ? kHair : -kHair))
        : Point();
}

void extendOrTrimToPoint(Element &element, Point newPoint, Point hitPoint)
{
    // A corner that was not found ends up here and leaves the element as it is.
    if (!allValid(newPoint, hitPoint))
        return;
    if (!element.containsPoint(newPoint)) {
        element.adjustNearestEndToPoint(newPoint);
    } else if (!newPoint.equals(element.start()) && !newPoint.equals(element.end())) {
        // The new point lies on the element, which is cut there. On a line from 0 to 10 cut at 6,
        // a hit at 2 moves the end to 6, a hit at 8 the start.
        const Point touched = closestPointOn(element, hitPoint);
        bool isInFirstPart = false;
        if (const auto *arc = as<ArcElement>(&element)) {
            const float angle = float(arc->origin().radiansTo(newPoint));
            isInFirstPart = touched.closeTo(arc->start(), ArcElement::kPointOnArcTolerance)
                || ArcElement(arc->origin(), arc->radius(), arc->angleStart(), angle).containsPoint(touched);
        } else if (element.type() == ElementType::Line) {
            isInFirstPart = LineElement(element.start(), newPoint).containsPoint(touched);
        } else {
            return;
        }
        isInFirstPart ? element.setEnd(newPoint) : element.setStart(newPoint);
    }
    element.finalizeGeometry();
}

bool extendOrTrimToElement(Element &element, Point hitPoint, const Element &boundary, Point boundaryHitPoint)
{
    // The meeting is checked before anything is changed, so the element is untouched when this
    // returns false.
    const Point meeting = element.findPointOfIntersectionWith(boundary, boundaryHitPoint, false);
    // Where parallel lines lie askew, rounding lets them meet beyond the horizon.
    if (!element.containsPoint(meeting)
        && !meeting.closeTo(element.findClosestLineSegmentPoint(meeting), Element::kReach))
        return false;
    extendOrTrimToPoint(element, meeting, hitPoint);
    return true;
}

Point cornerOf(const Element &element1, const Element &element2, Point hitPoint)
{
    const Points places = element1.getIntersections(element2, false);
    // The names fit only when exactly one of the two is a line. Two arcs or two lines pass through
    // here as well, and isBesideLine tells only whether the first name holds.
    const Element &line = as<LineElement>(&element1) ? element1 : element2;
    const Element &arc = &line == &element1 ? element2 : element1;
    const bool isBesideLine = as<LineElement>(&line);
    // How far the element has to grow to reach the place; 0 when it lies on it.
    const auto growth = [](const Element &element, Point place) {
        return element.containsPoint(place) ? 0 : distance(place, element.findClosestLineSegmentPoint(place));
    };
    const auto wasCut = [&](Point place) { // from both, when it was rounded or cut off
        const auto [less, more] = std::minmax({growth(element1, place), growth(element2, place)});
        return less > 0 && more <= kOneFoot;
    };
    const auto isEnd
        = [&](Point place) { return wasCut(place) || growth(arc, place) <= arc.linearLength() / 8; };
    // Wall and front of a half-round top meet at both ends of the front.
    const bool areTwo = isBesideLine && places.size() == 2 && std::ranges::all_of(places, isEnd)
        && !arc.findClosestLineSegmentPoint(places[0]).equals(arc.findClosestLineSegmentPoint(places[1]))
        && distance(closestPointOn(line, places[0]), closestPointOn(line, places[1]))
            > distance(arc.start(), arc.end()) / 5;
    // The place that needs the least growth wins, then the one nearest to the hit point. Rounding
    // lets 0.3 and 0.4 tie, so that the hit point decides. Beside a line the arc's growth counts
    // twice: 3.2 gives 6 for the arc but 3 for the line.
    const auto nearest = std::ranges::min_element(places, {}, [&](Point place) {
        const double ofArc = isBesideLine ? growth(arc, place) : 0; // it would bow past the line
        const double ofBoth = growth(element1, place) + growth(element2, place);
        return std::pair(
            areTwo || wasCut(place) ? 0 : std::round(ofBoth) + std::round(ofArc), distance(place, hitPoint));
    });
    const Point corner = nearest == places.end() ? touchingPoint(element1, element2) : *nearest;
    // Where one runs into the other, they cross or touch again right beside the corner that was made there.
    const Point end = element1.findClosestLineSegmentPoint(corner);
    // Both already share an end within an inch of the place found. Returning that end gives a
    // second call the same corner, as when radiusFillet() follows createSharpFillet().
    const bool isMade
        = end.equals(element2.findClosestLineSegmentPoint(corner)) && end.closeTo(corner, kOneInch);
    return isMade ? end : corner;
}

void createSharpFillet(Element &element1, Point hitPoint1, Element &element2, Point hitPoint2)
{
    const Point corner = cornerOf(element1, element2, hitPoint2);
    // Asked before the trimming below changes both elements.
    const bool onlyTouch = !element1.canFilletTo(element2);
    extendOrTrimToPoint(element1, corner, hitPoint1);
    extendOrTrimToPoint(element2, corner, hitPoint2);
    if (onlyTouch) {
        keepRound(element1, corner);
        keepRound(element2, corner);
    }
}

std::shared_ptr<ArcElement> createRadiusFillet(
    Element &element1, Point hitPoint1, Element &element2, Point hitPoint2, float radius)
{
    createSharpFillet(element1, hitPoint1, element2, hitPoint2);
    return radiusFillet(element1, element2, hitPoint2, radius);
}

std::shared_ptr<ArcElement> radiusFillet(Element &element1, Element &element2, Point hitPoint2, float radius)
{
    const Point corner = cornerOf(element1, element2, hitPoint2);
    if (!corner.isValid())
        return {};
    // The side tells which way to shift the copies; where they meet is one radius from both. For
    // lines along the x and y axes from (0, 0) and radius 1, the center is (1, 1) and the arc ends
    // at (1, 0) and (0, 1).
    const Point side = pointBetween(element1, element2, corner, radius);
    const ElementPtr inner1 = offsetToward(element1, side, radius),
                     inner2 = offsetToward(element2, side, radius);
    const Point center
        = inner1 && inner2 ? inner1->findPointOfIntersectionWith(*inner2, corner, false) : Point();
    const Point end1 = tangentPoint(element1, center), end2 = tangentPoint(element2, center);
    if (!allValid(center, end1, end2))
        return {};
    const float angle1 = float(center.radiansTo(end1)), angle2 = float(center.radiansTo(end2));
    auto fillet = std::make_shared<ArcElement>(center, radius, angle1, angle2);
    const auto other = std::make_shared<ArcElement>(center, radius, angle2, angle1);
    // The same two ends allow a short and a long way round. The arc that bulges towards the corner
    // is right: in that example its middle is at about (0.29, 0.29), the other's at (1.71, 1.71).
    if (!(distance(fillet->mid(), corner) < distance(other->mid(), corner)))
        fillet = other;
    // Both are cut before the results are combined, so the second changes even if the first did
    // not fit.
    const bool fits1 = cutBackTo(element1, end1, corner), fits2 = cutBackTo(element2, end2, corner);
    return fits1 && fits2 ? fillet : nullptr;
}

Point getIntersection(const Element &a, const Element &b)
{
    const Points meetings = a.getIntersections(b, false);
    // A single meeting counts even beyond the ends; among several, the first that lies on both is
    // taken.
    if (meetings.size() == 1)
        return meetings.front();
    const auto onBoth = std::ranges::find_if(
        meetings, [&](Point point) { return a.containsPoint(point) && b.containsPoint(point); });
    return onBoth == meetings.end() ? Point() : *onBoth;
}

std::pair<Point, Point> findFurthestPointsBetweenElements(const Element &a, const Element &b)
{
    for (const Element *element : {&a, &b})
        if (!element->isValid() || element->type() == ElementType::DropIn
            || element->type() == ElementType::Ellipse)
            return {};
    std::pair<Point, Point> furthest{a.start(), b.start()};
    // Only a greater distance replaces the pair, so on a tie the earlier one stays. The first
    // point belongs to a, the second to b.
    for (const auto &pair : {std::pair(a.end(), b.end()), {a.start(), b.end()}, {a.end(), b.start()}})
        if (distance(pair.first, pair.second) > distance(furthest.first, furthest.second))
            furthest = pair;
    return furthest;
}

} // namespace vardel
