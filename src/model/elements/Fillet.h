#pragma once

#include "model/elements/ArcElement.h"

// Joins two elements by extending or cutting them back in place. A hit point is where the user touched an
// element: that part of it stays.
namespace vardel {

void extendOrTrimToPoint(Element &element, Point newPoint, Point hitPoint);
// False when the two never meet. The boundary stays as it is.
bool extendOrTrimToElement(Element &element, Point hitPoint, const Element &boundary, Point boundaryHitPoint);

// Where one runs smoothly into an arc that it misses by a hair, as measured ones do; else missing.
Point touchingPoint(const Element &element1, const Element &element2);
// Where they meet, or would. Of two places, one where both end comes before the one nearest to the hit point.
Point cornerOf(const Element &element1, const Element &element2, Point hitPoint);
void createSharpFillet(Element &element1, Point hitPoint1, Element &element2, Point hitPoint2);
// The arc that rounds the corner; null when the radius does not fit, and then both may be changed all the
// same. A line that the arc uses up as a whole is marked deleted.
std::shared_ptr<ArcElement> createRadiusFillet(
    Element &element1, Point hitPoint1, Element &element2, Point hitPoint2, float radius);
// The same for elements that meet in their corner already.
std::shared_ptr<ArcElement> radiusFillet(Element &element1, Element &element2, Point hitPoint2, float radius);

// Where they meet, or would if they were longer; of several points one that lies on both, else missing.
Point getIntersection(const Element &a, const Element &b);

// Of their ends the two that lie farthest apart; missing for containers without ends.
std::pair<Point, Point> findFurthestPointsBetweenElements(const Element &a, const Element &b);

} // namespace vardel
