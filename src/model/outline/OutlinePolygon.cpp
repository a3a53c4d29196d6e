/*
 * Turns outlines into polygons by replacing arcs with chords. The step for an arc follows from its
 * sweep and radius, and its points are then turned to continue from the last point of the polygon.
 * One builder relies on lines that are stored in clockwise order, while the other finds its way
 * from element to element by their touching ends and throws at a gap. The orientation test works
 * on the finished polygon.
 */
#include "model/outline/OutlinePolygon.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"

namespace vardel {

using namespace geometry;

static constexpr float kLeastSweep = 0.0001f;

int calculateNumberOfPointsForAngle(float sweep)
{
    constexpr double kStep = 0.07854; // 4.5 degrees
    // A sweep of 1 radian makes 12.7 steps, rounded up to 13. A sweep of almost nothing counts as
    // half a turn and makes 40.
    const double steps = std::abs((std::abs(sweep) <= kLeastSweep ? float(kPi) : sweep) / kStep);
    return steps > 2 ? int(std::ceil(steps)) : 2;
}

// Needs a step above zero, or the loop would not end.
Points calculatePolygonPointsForAnArcByAngle(const ArcElement &arc, float step)
{
    const Point start = arc.start(), end = arc.end();
    if (arc.isClockwise())
        return {start, arc.mid(), end};
    Points points{start};
    // An arc across the zero angle ends a turn later: from 6 to 1 the limit is 7.28. Equal angles
    // thus give a full turn.
    const double limit = arc.angleEnd() + (arc.angleEnd() > arc.angleStart() ? 0 : kTwoPi);
    for (float angle = arc.angleStart() + step; limit > angle; angle += step)
        if (const Point point = polarCoordinate(arc.origin(), arc.radius(), angle);
            !point.closeTo(end, kMeets))
            points.push_back(point);
    points.push_back(end);
    return points;
}

Points calculatePolygonPointsForAnArcByNumberOfPoints(const ArcElement &arc)
{
    float sweep = std::abs(arc.angleStart() - arc.angleEnd()); // over zero the rest of the turn, as fine
    if (sweep < kLeastSweep)
        sweep = float(kPi);
    constexpr float kAside = 0.05f; // centimetres by which a chord may miss its arc
    constexpr float kFinest = 0.001f; // enough for every stone, and a radius may be nonsense
    // A chord misses its arc by about radius * step * step / 8, which gives the root. At a radius
    // of 100 the step is at most 0.063; the lower bound keeps huge radii from producing endless
    // points.
    const float step = std::min(
        sweep / calculateNumberOfPointsForAngle(sweep),
        std::max(std::sqrt(8 * kAside / arc.radius()), kFinest));
    // From 6.25 to 0.03 the difference is 6.22 and the step about 0.078, more than the true sweep
    // of 0.063. Half the sweep leaves one point between the ends.
    const bool isFlat = arc.sweep() > kLeastSweep && arc.sweep() < 2 * step; // it would lose its bulge
    return calculatePolygonPointsForAnArcByAngle(arc, isFlat ? arc.sweep() / 2 : step);
}

void addApproximatedPointsForArcToPolygon(Points &points, const ArcElement &arc)
{
    Points added = calculatePolygonPointsForAnArcByNumberOfPoints(arc);
    // The end nearer to the last point comes first. With no points yet the arc is walked from its
    // stored end, as a clockwise outline enters it.
    if (points.empty() || added.back().distance(points.back()) < added.front().distance(points.back()))
        std::reverse(added.begin(), added.end());
    points.insert(points.end(), added.begin(), added.end());
}

std::optional<Polygon> createPolygonFromClockwiseOutline(const ElementList &outline)
{
    if (outline.size() < 3 && !isAValidShapeWithTwoElements(outline))
        return {};
    Points points;
    for (const ElementPtr &element : outline) {
        if (element->type() == ElementType::Line) {
            points.push_back(element->start());
            points.push_back(element->end());
        } else if (const auto *arc = as<ArcElement>(element)) {
            // What opens the outline is walked toward the element that follows.
            const Element &next = *outline[1];
            // If the stored start does not touch the next element, the arc has to be left at its
            // end. Adding its start first makes the call below keep the stored order.
            if (points.empty() && !arc->start().closeTo(next.start(), kMeets)
                && !arc->start().closeTo(next.end(), kMeets))
                points.push_back(arc->start());
            addApproximatedPointsForArcToPolygon(points, *arc);
        }
    }
    return points.empty() ? std::optional<Polygon>() : Polygon(points);
}

std::optional<Polygon> createPolygonFromPerimeterVertices(const ElementList &outline)
{
    if (outline.size() < 3 && !isAValidShapeWithTwoElements(outline))
        return {};
    const auto touches = [](Point point, const Element &element) {
        return point.closeTo(element.start(), kMeets) || point.closeTo(element.end(), kMeets);
    };
    const auto refuse = [&](const Element &a, const Element &b) {
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_UnableToCreateShape",
             .detailedError = QString("CreatePolygonFromPerimeterVertices: couldn't connect %1 & %2")
                                  .arg(a.toString(), b.toString()),
             .elements = outline,
             .badElements = outline,
             .locations = {a.start(), a.end(), b.start(), b.end()}});
    };
    const Element &first = *outline[0], &second = *outline[1];
    const bool leavesAtStart = touches(first.start(), second);
    if (!leavesAtStart && !touches(first.end(), second))
        refuse(first, second);
    // The walk begins at the end of the first element that does not touch the second, so lines may
    // be stored in either direction.
    Point current = leavesAtStart ? first.end() : first.start();
    Points points{current};
    for (size_t i = 0; i < outline.size(); ++i) {
        const Element &element = *outline[i];
        // The first element always touches its own end, so this fails at index 1 at the earliest
        // and the element before it exists.
        if (!touches(current, element))
            refuse(*outline[i - 1], element);
        if (const auto *arc = as<ArcElement>(&element))
            addApproximatedPointsForArcToPolygon(points, *arc);
        current = current.closeTo(element.start(), kMeets) ? element.end() : element.start();
        points.push_back(current);
    }
    return Polygon(points);
}

bool isClockwiseAligned(const Polygon &polygon)
{
    const Points &points = polygon.points();
    float sum = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        const Point from = points[i], to = points[(i + 1) % points.size()];
        // Adds up twice the enclosed area, positive for clockwise with y up. The square (0,0),
        // (0,1), (1,1), (1,0) gives 2; a polygon without area gives false.
        sum += (to.x - from.x) * (to.y + from.y);
    }
    return sum > 0;
}

Polygon reversed(const Polygon &polygon)
{
    return Polygon(Points(polygon.points().rbegin(), polygon.points().rend()));
}

} // namespace vardel
