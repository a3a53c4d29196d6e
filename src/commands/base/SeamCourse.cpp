/*
 * Works out how a seam runs from a point on one side of a piece to a line across it. A SeamStart
 * gathers up to two edges at the point; canRunTo() tells whether a target will do, and edgeAlong()
 * picks the edge that the seam leaves at a right angle. findSeamCourse() uses that edge to find
 * where the seam ends, then makes it straight or with a rounded turn of 45 degrees. The course may
 * hold an end without a seam, so callers have to look at both.
 */
#include "commands/base/SeamCourse.h"

#include "adornments/ToldEdges.h"
#include "core/Geometry.h"
#include "model/elements/ArcElement.h"

namespace vardel {

using namespace geometry;

SeamStart::SeamStart(ElementPtr element, Point point, const LineEdges &edges, int seamStyle)
    : _element(std::move(element))
    , _point(point)
{
    const auto find = [&](auto test) {
        const auto found
            = std::find_if(edges.begin(), edges.end(), [&](const LineEdgePtr &edge) { return test(*edge); });
        return found == edges.end() ? nullptr : *found;
    };
    const auto isSide = [seamStyle](const LineEdge &edge) { // not a seam that begins there, too
        return !edge.isEdgeAnArcElement() && edge.elements.front()->edgeStyle != seamStyle;
    };
    if (_element->type() == ElementType::Line) {
        _edges[0] = find([&](const LineEdge &edge) { return edge.containsElement(*_element); });
        const LineEdge *own = _edges[0].get();
        const auto isBeside = [point](const LineEdge &edge) {
            return edge.findClosestElementTo(point)->shortestDistanceToPoint(point)
                <= Element::kMeasuredApart;
        };
        // The first pass takes an edge that has an element right at the point, the second one that
        // passes within kMeasuredApart of it. Either must cross the line of the own edge, which
        // one that runs on parallel does not.
        for (const bool mayMiss : {false, true}) // as where measuring began and ended
            if (own && !_edges[1])
                _edges[1] = find([&](const LineEdge &edge) {
                    return &edge != own && isSide(edge)
                        && (mayMiss ? isBeside(edge) : bool(edge.findElementAt(point)))
                        && findLineIntersection(own->start, own->end, edge.start, edge.end).isValid();
                });
        // Arcs up to kLargestCorner pass for rounded corners and do not count as bows.
        _isAtBow = std::ranges::any_of(edges, [&](const LineEdgePtr &edge) {
            const auto *arc = as<ArcElement>(edge->elements.front());
            return arc && arc->edgeStyle != seamStyle && arc->radius() > kLargestCorner
                && arc->isCloseToEndpoint(point);
        });
    } else if (_element->type() == ElementType::Arc) {
        const auto findNeighbour = [&](Point end) {
            return find([&](const LineEdge &edge) {
                return isSide(edge)
                    && (edge.start.closeTo(end, kPointDistanceEqualityTolerance)
                        || edge.end.closeTo(end, kPointDistanceEqualityTolerance))
                    && !edge.containsElement(*_element);
            });
        };
        // Either may be null: an arc can end at another arc or at a seam.
        _edges = {findNeighbour(_element->start()), findNeighbour(_element->end())};
        _isAtBow = true;
    }
}

bool SeamStart::canRunTo(const LineElement &target) const
{
    if (_element->type() != ElementType::Line)
        return true;
    // One unit on the way to the target tells the angle: square to a long side it is 1 away from
    // it, at 20 degrees about 0.34, which is too close to the side to pass here.
    const Point onward = calculatePoint(_point, target.project(_point), 1);
    if (_isAtBow && !(_element->shortestDistanceToPoint(onward) < 0.5))
        return true; // beside a bow only its own side is in the way
    const auto isAcross = [&](Point start, Point end) {
        return LineElement::areLinesPerpendicular(
            LineElement(start, end), target, kPerpendicularToleranceRadians);
    };
    // The seam is to run square to the target, so an edge that is itself square to the target
    // would lie along it. One edge that is not is enough.
    for (const LineEdgePtr &edge : _edges)
        if (edge && !isAcross(edge->start, edge->end))
            return true;
    return !isAcross(_element->start(), _element->end());
}

LineEdgePtr SeamStart::edgeAlong(Point start, Point end) const
{
    const auto turn = [along = start.radiansTo(end)](const LineEdge &edge) { // at most a quarter
        // The remainder drops the direction: edges at 170 and at 10 degrees to the line both give
        // 10.
        return std::abs(std::remainder(edge.start.radiansTo(edge.end) - along, kPi));
    };
    const LineEdgePtr &most
        = !_edges[0] || !_edges[1] || turn(*_edges[0]) < turn(*_edges[1]) ? _edges[0] : _edges[1];
    // A bow can lie between sides that lead away from it: square to them there is no way across.
    const bool leadsAway = most && _isAtBow && turn(*most) > kPi / 4;
    return leadsAway ? nullptr : most;
}

static std::shared_ptr<SeamLineElement> makeSeam(ElementList elements, int edgeStyle)
{
    for (const ElementPtr &element : elements) {
        element->edgeStyle = edgeStyle;
        element->finalizeGeometry();
    }
    const auto seam = std::make_shared<SeamLineElement>(edgeStyle);
    *seam->elements() = std::move(elements);
    seam->finalizeGeometry();
    return seam;
}

std::shared_ptr<SeamLineElement> makeStraightSeam(Point start, Point end, int edgeStyle)
{
    if (!(start.distance(end) > Element::kMeasuredApart)) // nobody would see it
        return {};
    return makeSeam({std::make_shared<LineElement>(start, end)}, edgeStyle);
}

// A line from the start, an arc in place of the corner, a line to the end.
static std::shared_ptr<SeamLineElement> makeEuropeanSeam(
    Point start, Point corner, Point end, const SeamStyle &style)
{
    // At a turn of 45 degrees, a radius of 10 takes 10 × tan 22.5° = 4.1 of each line, so half the
    // radius, 5, leaves room.
    const float reach = style.radius / 2; // that the arc may take of each line
    if (corner.distance(start) < reach - kEqualityTolerance
        || !(corner.distance(end) > reach + kPointDistanceEqualityTolerance))
        return {};
    const Point before = calculatePoint(corner, start, reach), behind = calculatePoint(corner, end, reach);
    const RoundedCorner rounded = calculateRoundedCorner(corner, before, behind, style.radius);
    const auto arc
        = std::make_shared<ArcElement>(rounded.center, rounded.radius, rounded.startAngle, rounded.endAngle);
    if (!arc->isValid())
        return {}; // the lines run straight on
    arc->finalizeGeometry();
    Point arcStart = arc->start(), arcEnd = arc->end();
    // The arc's start need not be its end beside the first line.
    if (arcStart.distance(before) > arcStart.distance(behind))
        std::swap(arcStart, arcEnd);
    return makeSeam(
        {std::make_shared<LineElement>(start, arcStart), arc, std::make_shared<LineElement>(arcEnd, end)},
        style.edgeStyle);
}

static Point crossingOf(const Segment &line, const Element &element)
{
    return findLineIntersection(line.a, line.b, element.start(), element.end());
}

SeamCourse findSeamCourse(
    const SeamStart &from, const ElementPtr &target, const LineEdgePtr &targetEdge, const SeamStyle &style)
{
    const Segment along
        = targetEdge ? Segment{targetEdge->start, targetEdge->end} : Segment{target->start(), target->end()};
    const LineEdgePtr edge = from.edgeAlong(along.a, along.b);
    const auto [dx, dy] = edge ? edge->end - edge->start : along.b - along.a;

    const Point start = from.point();
    const Point foot = getLinePointPerpendicularToPoint(target->start(), target->end(), start);
    Point corner = start;
    if (isEuropean(style.mode)) {
        // A start on the target's own line has no way toward it from which to turn.
        if (!(start.distance(foot) > kPointDistanceEqualityTolerance))
            return {};
        // With a length of 10 the corner lies 7.1 nearer the target and 7.1 to the side.
        const double turn = style.mode == SeamLineMode::EuropeanLeft ? kPi / 4 : -kPi / 4;
        corner = pointFromAngleDistance(start, float(start.radiansTo(foot) + turn), style.length);
    }
    // A quarter turn of the edge: one along (10, 0) gives a line along (0, 10).
    const Segment across{corner, corner.moved(-dy, dx)};

    SeamCourse course;
    if (targetEdge) {
        for (const ElementPtr &element : targetEdge->elements)
            if (const Point end = crossingOf(across, *element); element->containsPoint(end)) {
                course = {{}, element, end};
                break;
            }
    } else {
        course = {{}, target, crossingOf(across, *target)};
    }
    if (!isEuropean(style.mode)) {
        course.seam = makeStraightSeam(start, course.end, style.edgeStyle);
        return course;
    }
    // With a length of 20 the corner is 14.1 on its way; if the target is 10 away, onward points
    // back by 4.1, the product is negative and no seam is made.
    const Point there = foot - start, onward = course.end - corner;
    if (there.x * onward.x + there.y * onward.y > 0) // else the corner lies behind the target
        course.seam = makeEuropeanSeam(start, corner, course.end, style);
    return course;
}

} // namespace vardel
