/*
 * Measures one side of a piece, finds elements on it by point and compares it with other sides.
 * The start and end stand for the whole side, while the measurement ends matter to edgeLength()
 * alone. The finders differ in strictness: findElementContains() wants the point on an element,
 * findElementAt() also accepts a near end, and findClosestElementTo() takes whatever is nearest.
 * Ends of two edges are matched within a tolerance, since computed points seldom agree exactly.
 */
#include "model/edges/LineEdge.h"

#include "core/Geometry.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

using namespace geometry;

static bool areClose(Point a, Point b)
{
    return a.closeTo(b, kPointDistanceEqualityTolerance);
}

// Until a caller sets other measurement ends, the edge is measured between its own.
LineEdge::LineEdge(ElementList elements, Point start, Point end, Point refDrawPoint)
    : elements(std::move(elements))
    , start(start)
    , end(end)
    , measurementStart(start)
    , measurementEnd(end)
    , refDrawPoint(refDrawPoint)
{
}

Point LineEdge::mid() const
{
    return midPoint(start, end);
}

// This is the straight distance, also for an arc: a half circle of radius 5 gives 10. One invalid
// measurement end is enough to fall back to the ends of the edge.
float LineEdge::edgeLength() const
{
    return float(
        allValid(measurementStart, measurementEnd) ? distance(measurementStart, measurementEnd)
                                                   : distance(start, end));
}

float LineEdge::lineEdgeAngle() const
{
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::Line) {
            // Ordering the points makes the angle independent of the drawing direction:
            // (10,0)-(0,0) and (0,0)-(10,0) give the same.
            const auto [left, right] = reorderPointsByLeftMost(element->start(), element->end());
            return angleBetweenPoints(left, right);
        }
    // Without a line, the order of start and end does matter, so swapping them changes the angle.
    return elements.empty() ? 0 : angleBetweenPoints(start, end);
}

bool LineEdge::isEdgeAnArcElement() const
{
    return elements.size() == 1 && elements[0]->type() == ElementType::Arc;
}

// Styles keep the order of their first occurrence: 7, 1, 7 gives 7, 1.
std::vector<int> LineEdge::edgeStyles() const
{
    std::vector<int> styles;
    for (const ElementPtr &element : elements)
        if (std::find(styles.begin(), styles.end(), element->edgeStyle) == styles.end())
            styles.push_back(element->edgeStyle);
    return styles;
}

bool LineEdge::containsElement(const Element &element) const
{
    // The qualifier is needed, because the member hides the free function of the same name.
    return vardel::containsElement(elements, element);
}

ElementPtr LineEdge::findElementContains(Point point) const
{
    const auto found = std::find_if(
        elements.begin(), elements.end(), [point](const ElementPtr &e) { return e->containsPoint(point); });
    return found == elements.end() ? nullptr : *found;
}

ElementPtr LineEdge::findElementAt(Point point) const
{
    if (const ElementPtr element = findElementContains(point))
        return element;
    // Runs only after no element contained the point, so one that does contain it wins over an
    // earlier one that merely ends nearby.
    const auto found = std::ranges::find_if(
        elements, [point](const ElementPtr &e) { return e->isCloseToEndpoint(point); });
    return found == elements.end() ? nullptr : *found;
}

// Sets no limit on the distance, so the result is null only for an edge without elements.
ElementPtr LineEdge::findClosestElementTo(Point point) const
{
    const auto closest = std::min_element(
        elements.begin(), elements.end(), [point](const ElementPtr &a, const ElementPtr &b) {
            return a->shortestDistanceToPoint(point) < b->shortestDistanceToPoint(point);
        });
    return closest == elements.end() ? nullptr : *closest;
}

ElementPtr LineEdge::longestLineElement() const
{
    ElementPtr longest;
    // Of equally long lines the last one wins, because the comparison accepts equality.
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::Line
            && (!longest || element->linearLength() >= longest->linearLength()))
            longest = element;
    return longest;
}

Point LineEdge::findInsideReferencePoint() const
{
    if (!refDrawPoint.isValid())
        return {};
    // Going twice the distance to the foot lands on the other side: for an edge on y = 0 and a
    // reference point (3,4), the foot is (3,0) and the result (3,-4).
    const Point foot = getLinePointPerpendicularToPoint(start, end, refDrawPoint);
    return foot.isValid() ? calculatePoint(refDrawPoint, foot, float(2 * distance(refDrawPoint, foot)))
                          : Point();
}

bool LineEdge::compareStartAndEndPointsAreSame(Point otherStart, Point otherEnd) const
{
    // An edge without elements is not valid and therefore matches nothing, even with equal ends.
    return isValid() && startAndEndPointsAreSame(start, end, otherStart, otherEnd);
}

Point LineEdge::findConnectedPoint(const LineEdge &other) const
{
    // The start is tried first, so it is the answer when both ends are shared. The point returned
    // is this edge's own, which may differ from the other's within the tolerance.
    for (Point ours : {start, end})
        if (areClose(other.start, ours) || areClose(other.end, ours))
            return ours;
    return {};
}

bool LineEdge::isLineEdgeOverlapped(const LineEdge &other) const
{
    const auto lieOn = [](const LineEdge &edge, const LineEdge &on) {
        return isPointOnLine(on.start, on.end, edge.start) && isPointOnLine(on.start, on.end, edge.end);
    };
    // Covers an edge that lies wholly on the other, whichever is the longer, and edges with the
    // same ends.
    if (lieOn(other, *this) || lieOn(*this, other) || compareStartAndEndPointsAreSame(other.start, other.end))
        return true;
    // From a shared end the other edge runs back toward this one's far end.
    const double length = distance(start, end);
    // With this edge from (0,0) to (10,0) and (0,0) shared, an other end at (15,1) is about 5.1
    // from the far end, less than 10, and counts. One at (-5,0) is 15 away and does not.
    const auto runsBack = [&](Point shared, Point far) {
        return (areClose(other.start, shared) && distance(far, other.end) < length)
            || (areClose(other.end, shared) && distance(far, other.start) < length);
    };
    return runsBack(start, end) || runsBack(end, start);
}

// Asks for the same ends, as many elements and as many seams, at least one. The positions of the
// seams are not compared.
bool LineEdge::areLineEdgesIdenticalSplitBySeam(const LineEdge &other, const EdgeStyleSetEntity &styles) const
{
    const auto countSeams = [&styles](const LineEdge &edge) {
        return std::count_if(edge.elements.begin(), edge.elements.end(), [&styles](const ElementPtr &e) {
            return styles.is(e->edgeStyle, kSeam);
        });
    };
    return elements.size() == other.elements.size() && compareStartAndEndPointsAreSame(other.start, other.end)
        && countSeams(*this) > 0 && countSeams(*this) == countSeams(other);
}

// First looks for a pair that really yields a point, choosing the one whose own element has its
// middle nearest to the middle of this edge. Failing that, it takes the pair that lies closest
// together and asks once more for a point, which may still be missing.
EdgeMeeting LineEdge::findElementsThatIntersectBetweenEdges(const LineEdge &other) const
{
    EdgeMeeting meeting;
    double best = std::numeric_limits<double>::infinity();
    for (const ElementPtr &a : elements)
        for (const ElementPtr &b : other.elements) {
            if (a->isDeleted || b->isDeleted)
                continue;
            const Point point = a->findPointOfIntersectionWith(*b, {}, true);
            const double away = distance(a->mid(), mid()); // of a seam not a number
            // Comparing with NaN is false, so a first meeting is accepted whatever its distance;
            // otherwise one found on a seam alone would be lost.
            if (point.isValid() && (!meeting.element || away < best))
                best = away, meeting = {point, a, b};
        }
    if (meeting.element)
        return meeting;
    // The first elements stand in so that the result names a pair even if no distance compares as
    // smaller. Hence neither edge may be empty. The best distance is still infinite here, as it
    // changes only with a meeting.
    meeting = {{}, elements.front(), other.elements.front()};
    for (const ElementPtr &a : elements)
        for (const ElementPtr &b : other.elements)
            if (const double away = a->shortestDistanceToPoint(b->mid()); away < best)
                best = away, meeting = {{}, a, b};
    meeting.point = meeting.element->findPointOfIntersectionWith(*meeting.otherElement, {}, false);
    return meeting;
}

// The measurement ends turn along with the ends, unlike in swapStartEndPoints().
void LineEdge::reverse()
{
    std::swap(start, end);
    std::swap(measurementStart, measurementEnd);
    std::reverse(elements.begin(), elements.end());
}

// The intersection has to be set before this call, as both lookups start from it. An element stays
// null only if its edge has none.
void LineAngle::setIntersectedElements(const LineEdge &edge1, const LineEdge &edge2)
{
    const auto findAtCorner = [this](const LineEdge &edge) {
        const ElementPtr element = edge.findElementContains(intersection);
        return element ? element
                       : edge.findClosestElementTo(intersection); // measured lines hardly ever touch
    };
    intersectedElement1 = findAtCorner(edge1);
    intersectedElement2 = findAtCorner(edge2);
}

LineEdge LineEdge::clone() const
{
    LineEdge copy = *this;
    // Copying the edge copied just the pointers; without this step, changes to the copy's elements
    // would reach the original's.
    for (ElementPtr &element : copy.elements)
        element = element->clone();
    return copy;
}

} // namespace vardel
