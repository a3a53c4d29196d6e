/*
 * Geometric tests for the templating commands, free of any state: whether an element shows,
 * whether two lie in one place, how two lines meet, which line is nearest and what a polygon
 * touches. Elements with members are compared and tested recursively through those members.
 */
#include "session/TemplatingCommandHelpers.h"

namespace vardel {

using namespace geometry;

bool isElementEnabledByEdgeStyle(const Element &element, const std::function<bool(int)> &isShowing)
{
    const ElementType type = element.type();
    const bool hasEdgeStyle
        = type == ElementType::Line || type == ElementType::Ellipse || type == ElementType::Arc;
    // Other types carry no edge style that could be hidden, so they pass without isShowing being
    // asked.
    return !hasEdgeStyle || isShowing(element.edgeStyle);
}

bool areInOnePlace(const Element &a, const Element &b)
{
    const auto isSame = [](Point a, Point b) { // a middle may not be known yet
        // An unknown point matches anything, so only points known on both sides can tell two
        // elements apart.
        return !allValid(a, b) || a.closeTo(b, kReasonableEqualityTolerance);
    };
    // Starts are compared with starts: a line drawn the other way round is not in one place with
    // its twin. The equal type checked first is also what lets b.elements() be followed below.
    if (a.type() != b.type() || !isSame(a.start(), b.start()) || !isSame(a.end(), b.end())
        || !isSame(a.mid(), b.mid()) || !isSame(a.origin(), b.origin()))
        return false;
    const ElementList *members = a.elements();
    return !members || std::ranges::equal(*members, *b.elements(), [](const auto &a, const auto &b) {
        return areInOnePlace(*a, *b);
    });
}

std::optional<LineAngle> findLineAngle(Point start1, Point end1, Point start2, Point end2)
{
    const auto line1 = std::make_shared<LineElement>(start1, end1);
    const auto line2 = std::make_shared<LineElement>(start2, end2);
    auto corner
        = line1->findPossibleIntersectPointForAngle(*line2, LineElement::kMaxDistanceToIntersectPoint);
    if (!corner)
        return {};
    const double turn = radiansBetweenAngles2(
        corner->intersection.radiansTo(corner->end2), corner->intersection.radiansTo(corner->end1));
    // Swapping on a negative turn gives the two ends the same sense of rotation, whichever line
    // was passed first.
    if (turn < 0)
        std::swap(corner->end1, corner->end2);
    return corner;
}

bool areLinesCloseToPerpendicular(
    Point line1Start, Point line1End, Point line2Start, Point line2End, double toleranceRadians)
{
    return allValid(line1Start, line1End, line2Start, line2End)
        && LineElement::areLinesPerpendicular(
               LineElement(line1Start, line1End), LineElement(line2Start, line2End), toleranceRadians);
}

ElementPtr getClosestElement(Point point, const ElementList &elements, double maxDistance)
{
    ElementPtr closest;
    for (const ElementPtr &element : elements) {
        if (element->type() != ElementType::Line)
            continue;
        std::array away{
            distance(point, element->start()), distance(point, element->mid()),
            distance(point, element->end())};
        std::sort(away.begin(), away.end());
        // The nearest of start, middle and end must be the only nearest. On a line from 0 to 10, a
        // point above 2.5 is equally far from start and middle, so the line is skipped. Lowering
        // maxDistance lets only a nearer line replace the one found.
        if (away[0] < away[1] && away[0] < maxDistance)
            closest = element, maxDistance = away[0];
    }
    return closest;
}

bool doesPolygonContainAnyPoint(const Polygon &polygon, std::span<const Point> points)
{
    Polygon outline;
    for (const Point point : points)
        outline.addNode(point);
    // Points alone miss a shape whose corners all lie outside while its sides cut through, so from
    // four points on their outline is tested too.
    return polygon.doesContainAnyPoints(points)
        || (points.size() > 3 && polygon.intersectsWith(outline, false));
}

bool isElementIntersectedWithPolygon(const Polygon &polygon, const Element &element)
{
    if (polygon.points().empty() || !element.isValid())
        return false;
    const auto contains
        = [&polygon](auto... points) { return (polygon.pointOnOutlineOrContained(points) || ...); };
    const auto anySide = [&polygon](auto test) {
        const Points &corners = polygon.points();
        // The remainder joins the last corner to the first and so closes the outline.
        for (size_t i = 0; i < corners.size(); ++i)
            if (test(corners[i], corners[(i + 1) % corners.size()]))
                return true;
        return false;
    };
    switch (element.type()) {
    case ElementType::Line:
        // The ends catch a line that lies wholly inside, the sides one that passes through with
        // both ends outside.
        return contains(element.start(), element.end()) || anySide([&](Point a, Point b) {
                   return doLinesIntersect(a, b, element.start(), element.end());
               });
    case ElementType::Arc:
        return contains(element.start(), element.end(), element.mid()) || anySide([&](Point a, Point b) {
                   return !LineElement(a, b).getIntersections(element, true).empty();
               });
    case ElementType::ReferencePoint:
    case ElementType::Text:
        return doesPolygonContainAnyPoint(polygon, element.boundingBoxCornerPoints());
    default: {
        const ElementList *children = element.elements();
        // One member that touches is enough; a type without members never counts as touching.
        return children && std::any_of(children->begin(), children->end(), [&](const ElementPtr &child) {
                   return isElementIntersectedWithPolygon(polygon, *child);
               });
    }
    }
}

} // namespace vardel
