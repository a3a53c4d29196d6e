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

// Half way from one touched place to the other, on the side where the two elements face each other.
Point pointBetween(const Element &element1, Point hitPoint1, const Element &element2, Point hitPoint2)
{
    Point from = closestPointOn(element1, hitPoint1), to = closestPointOn(element2, hitPoint2);
    const auto last = [&](const Element &element, Point end) { // where the way crosses an arc once more
        const Points crossings = LineElement(from, to).getIntersections(element, true);
        return crossings.size() < 2 ? Point() : findClosestPointToPoints(end, crossings[0], crossings[1]);
    };
    if (const Point start = last(element1, to); start.isValid())
        from = start;
    if (const Point end = last(element2, from); end.isValid())
        to = end;
    return midPoint(from, to);
}

// A parallel copy on the side of the point.
ElementPtr offsetToward(const Element &element, Point side, float distance)
{
    ElementPtr copies[2];
    double away[2];
    for (int i : {0, 1}) {
        const float signedDistance = i == 0 ? distance : -distance;
        copies[i] = element.clone();
        if (element.isResizeable())
            copies[i]->offsetAndResize(signedDistance);
        else
            copies[i]->offset(
                getPerpendicularOffsetPoint(element.start(), element.end(), distance), signedDistance);
        copies[i]->finalizeGeometry();
        away[i] = side.distance(closestPointOn(*copies[i], side));
    }
    return copies[away[0] < away[1] ? 0 : 1];
}

Point tangentPoint(const Element &element, Point center)
{
    if (const auto *line = as<LineElement>(&element))
        return line->project(center);
    const auto *arc = as<ArcElement>(&element);
    return arc ? arc->getPointPerpendicularToPoint(center) : Point();
}

} // namespace

void extendOrTrimToPoint(Element &element, Point newPoint, Point hitPoint, const ArcElement *radiusFillet)
{
    if (!allValid(newPoint, hitPoint))
        return;
    if (!element.containsPoint(newPoint)) {
        element.adjustNearestEndToPoint(newPoint);
    } else if (!newPoint.equals(element.start()) && !newPoint.equals(element.end())) {
        const Point touched = closestPointOn(element, hitPoint);
        bool isInFirstPart = false;
        if (const auto *arc = as<ArcElement>(&element)) {
            const float angle = float(arc->origin().radiansTo(newPoint));
            isInFirstPart
                = ArcElement(arc->origin(), arc->radius(), arc->angleStart(), angle).containsPoint(touched);
        } else if (element.type() == ElementType::Line) {
            isInFirstPart = LineElement(element.start(), newPoint).containsPoint(touched);
        } else {
            return;
        }
        if (radiusFillet && radiusFillet->isPointOnConcaveSide(touched))
            isInFirstPart = !isInFirstPart;
        isInFirstPart ? element.setEnd(newPoint) : element.setStart(newPoint);
    }
    element.finalizeGeometry();
}

bool extendOrTrimToElement(Element &element, Point hitPoint, const Element &boundary, Point boundaryHitPoint)
{
    const Point meeting = element.findPointOfIntersectionWith(boundary, boundaryHitPoint, false);
    extendOrTrimToPoint(element, meeting, hitPoint);
    return meeting.isValid();
}

void createSharpFillet(Element &element1, Point hitPoint1, Element &element2, Point hitPoint2)
{
    const Point corner = element1.findPointOfIntersectionWith(element2, hitPoint2, false);
    extendOrTrimToPoint(element1, corner, hitPoint1);
    extendOrTrimToPoint(element2, corner, hitPoint2);
}

std::shared_ptr<ArcElement> createRadiusFillet(
    Element &element1, Point hitPoint1, Element &element2, Point hitPoint2, float radius)
{
    createSharpFillet(element1, hitPoint1, element2, hitPoint2);
    const Point corner = element1.findPointOfIntersectionWith(element2, hitPoint2, false);
    const Point side = pointBetween(element1, hitPoint1, element2, hitPoint2);
    const Point center
        = offsetToward(element1, side, radius)
              ->findPointOfIntersectionWith(*offsetToward(element2, side, radius), corner, false);
    const Point end1 = tangentPoint(element1, center), end2 = tangentPoint(element2, center);
    if (!allValid(center, end1, end2))
        return {};
    const float angle1 = float(center.radiansTo(end1)), angle2 = float(center.radiansTo(end2));
    auto fillet = std::make_shared<ArcElement>(center, radius, angle1, angle2);
    const auto other = std::make_shared<ArcElement>(center, radius, angle2, angle1);
    if (!(distance(fillet->mid(), corner) < distance(other->mid(), corner)))
        fillet = other;
    const float length1 = element1.length(), length2 = element2.length();
    extendOrTrimToPoint(element1, end1, hitPoint1, fillet.get());
    extendOrTrimToPoint(element2, end2, hitPoint2, fillet.get());
    return element1.length() < length1 && element2.length() < length2 ? fillet : nullptr;
}

std::pair<Point, Point> findFurthestPointsBetweenElements(const Element &a, const Element &b)
{
    for (const Element *element : {&a, &b})
        if (!element->isValid() || element->type() == ElementType::DropIn
            || element->type() == ElementType::Ellipse)
            return {};
    std::pair<Point, Point> furthest{a.start(), b.start()};
    for (const auto &pair : {std::pair(a.end(), b.end()), {a.start(), b.end()}, {a.end(), b.start()}})
        if (distance(pair.first, pair.second) > distance(furthest.first, furthest.second))
            furthest = pair;
    return furthest;
}

} // namespace vardel
