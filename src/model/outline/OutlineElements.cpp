/*
 * Answers questions about single outline elements and pairs of them, and orders the arcs of a
 * closed curve. The start and end helpers hide that arcs are stored against the direction of the
 * outline, so code that joins neighbours needs no case for them when it compares ends. The ellipse
 * builder chains arcs by their nearest ends, then uses the polygon code to check which way the
 * chain runs.
 */
#include "model/outline/OutlineElements.h"

#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlinePolygon.h"
#include "model/outline/ShapeBuilderException.h"

namespace vardel {

using namespace geometry;

static bool isStraight(const Element &element)
{
    return element.type() == ElementType::Line || element.type() == ElementType::SeamLine;
}

Point elementStartPoint(const Element &element)
{
    return isStraight(element)               ? element.start()
        : element.type() == ElementType::Arc ? element.end()
                                             : Point();
}

Point elementEndPoint(const Element &element)
{
    return isStraight(element)               ? element.end()
        : element.type() == ElementType::Arc ? element.start()
                                             : Point();
}

void swapLineEnds(Element &element)
{
    if (element.type() == ElementType::Arc)
        return;
    const Point start = element.start();
    element.setStart(element.end());
    element.setEnd(start);
}

bool setCurrentEndToNextStartIfWithinPointEqualityDistance(
    Element &current, const Element &next, float tolerance)
{
    const Point end = elementEndPoint(current), start = elementStartPoint(next);
    if (!end.closeTo(start, tolerance))
        return false;
    // The end at which the outline leaves an arc is its stored start, so that is the one to move.
    current.type() == ElementType::Arc ? current.setStart(start) : current.setEnd(start);
    return true;
}

bool areLinesNotOnSameEdge(const Element &a, const Element &b)
{
    constexpr float kFiveDegrees = 0.0872665f;
    // A finer limit than the 15 degrees at which an outline is cut into edges; pairs with an arc
    // or a seam line give false.
    return a.type() == ElementType::Line && b.type() == ElementType::Line && a.angleBetween(b) > kFiveDegrees;
}

std::pair<Point, Point> findClosestPointsBetweenElements(const Element &a, const Element &b)
{
    std::pair<Point, Point> closest;
    for (const Element *element : {&a, &b})
        if (!element->isValid() || element->type() == ElementType::DropIn
            || element->type() == ElementType::Ellipse)
            return closest;
    double best = std::numeric_limits<double>::max();
    // Either element may be stored in either direction, so all four pairings count; on a tie the
    // earlier one stays.
    const std::pair<Point, Point> pairs[]
        = {{a.start(), b.start()}, {a.end(), b.end()}, {a.start(), b.end()}, {a.end(), b.start()}};
    for (const auto &pair : pairs)
        if (const double away = distance(pair.first, pair.second); away < best) {
            best = away;
            closest = pair;
        }
    return closest;
}

bool isAPoint(const Element &element, float size)
{
    constexpr float kHalfTurn = 1.6f; // no arc up to that is longer, measured in its chord
    if (!isLive(element) || element.length() >= size)
        return false;
    // An arc may come back to where it began.
    return isStraight(element)
        || (element.type() == ElementType::Arc
            && element.linearLength() < std::max(size, kHalfTurn * element.length()));
}

bool shapeComprisingOnlyArcs(const ElementList &elements)
{
    return !elements.empty() && std::all_of(elements.begin(), elements.end(), [](const ElementPtr &element) {
        return element->type() == ElementType::Arc;
    });
}

std::optional<double> directionOfOval(const ElementList &outline)
{
    constexpr double kTolerance = 0.02; // of the longer axis
    if (!shapeComprisingOnlyArcs(outline))
        return {};
    // The centre of the box stands in for the centre of the oval; the nearest and farthest samples
    // from it give the half axes.
    const Point center = boundingBoxOf(outline).center();
    std::vector<Point> points;
    for (const ElementPtr &element : outline) {
        const ArcElement &arc = *as<ArcElement>(element);
        // The end of an arc is left out because the next arc begins there.
        for (const float part : {0.f, 0.25f, 0.5f, 0.75f})
            points.push_back(
                pointFromAngleDistance(arc.origin(), arc.angleStart() + part * arc.sweep(), arc.radius()));
    }
    const auto [nearest, farthest]
        = std::ranges::minmax(points, {}, [center](Point point) { return center.distance(point); });
    const double shorter = center.distance(nearest), longer = center.distance(farthest),
                 direction = center.radiansTo(farthest);
    const bool isOval = std::ranges::all_of(points, [&](Point point) {
        const double angle = center.radiansTo(point) - direction;
        // The radius of an ellipse at an angle from its longer axis: at 0 this gives the longer
        // half axis, at a quarter turn the shorter.
        const double expected
            = shorter * longer / std::hypot(shorter * std::cos(angle), longer * std::sin(angle));
        return std::abs(center.distance(point) - expected) <= kTolerance * longer;
    });
    if (!isOval)
        return {};
    // An axis has no front, so its direction is brought to within a quarter turn of zero: 3.0
    // becomes about -0.14. Half axes of 50 and 49.5 differ by less than 2 percent and count as a
    // circle.
    return longer - shorter > kTolerance * longer ? std::remainder(direction, kPi) : 0;
}

bool isAValidShapeWithTwoElements(const ElementList &elements)
{
    if (elements.size() != 2)
        return false;
    const Element &a = *elements[0], &b = *elements[1];
    const auto isLineOrArc = [](const Element &element) {
        return element.type() == ElementType::Line || element.type() == ElementType::Arc;
    };
    // Two lines enclose no area, so at least one of the pair has to be an arc.
    if (!isLineOrArc(a) || !isLineOrArc(b)
        || (a.type() == ElementType::Line && b.type() == ElementType::Line))
        return false;
    // The partner may be stored in either direction, so ends are compared both straight and
    // crosswise.
    return (a.start().closeTo(b.start(), kMeets) && a.end().closeTo(b.end(), kMeets))
        || (a.end().closeTo(b.start(), kMeets) && a.start().closeTo(b.end(), kMeets));
}

bool isASingleArcCircle(const Element &element)
{
    const auto *arc = as<ArcElement>(&element);
    // A full turn ends at the angle where it began, so the two angles coincide.
    return arc && isLive(*arc)
        && radiansBetweenAngles(arc->angleStart(), arc->angleEnd()) <= kReasonableEqualityTolerance;
}

bool arcsShareBothVertices(const Element &a, const Element &b, float tolerance)
{
    // With a tolerance of 0.5 and arcs 0.4 and 3 long, 0.2 is used. Uncapped, both ends of the
    // short arc could touch the same end of the other.
    tolerance
        = std::min(tolerance, std::min(a.length(), b.length()) / 2); // the next short arc is another one
    const auto touches
        = [&](Point end) { return end.closeTo(b.start(), tolerance) || end.closeTo(b.end(), tolerance); };
    return touches(a.start()) && touches(a.end());
}

ElementList buildEllipseAndOrderArcElementsCCW(const ElementList &elements)
{
    if (!shapeComprisingOnlyArcs(elements))
        return {};
    // Narrow ellipses have arcs at their tips that are hardly longer than the tolerance.
    const auto isShort = [](const ElementPtr &arc) { return arc->length() <= 2 * kMeets; };
    ElementList rest = elements;
    // Starts on a longer arc if there is one, because both ends of a short one may lie within the
    // tolerance of the same point.
    const auto first = std::find_if_not(rest.begin(), rest.end(), isShort);
    ElementList ordered{first == rest.end() ? rest.front() : *first};
    std::erase(rest, ordered.front());
    const Point start = ordered.front()->start();
    Point current = ordered.front()->end();
    while (!rest.empty()) {
        const auto gapTo = [current](const ElementPtr &arc) {
            return std::min(current.distance(arc->start()), current.distance(arc->end()));
        };
        const auto next = std::min_element(
            rest.begin(), rest.end(), [&](const auto &a, const auto &b) { return gapTo(a) < gapTo(b); });
        // Back at the start the curve is closed, and a longer arc still left is surplus. A short
        // one may belong to the tip where the walk began, so it is still taken in.
        if (current.closeTo(start, kMeets) && !isShort(*next))
            break;
        if (gapTo(*next) > kMeets)
            throw ShapeBuilderException(
                {.error = "ShapeBuilder_FailedToBuildEllipse",
                 .detailedError = "BuildEllipseAndOrderArcElementsCCW: missing one or more elements",
                 .status = ShapeBuildStatus::IncompleteShape,
                 .badElements = ordered,
                 .locations = {ordered.front()->start(), ordered.back()->end()}});
        // Only the position moves on to the far end; the arc itself is not turned.
        const bool entersAtStart = current.distance((*next)->start()) <= current.distance((*next)->end());
        current = entersAtStart ? (*next)->end() : (*next)->start();
        ordered.push_back(*next);
        rest.erase(next);
    }
    if (!rest.empty())
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_EllipseWithExtraElements",
             .detailedError
             = QString("BuildEllipseAndOrderArcElementsCCW: %1 extra elements remaining").arg(rest.size()),
             .badElements = rest,
             .locations
             = {rest.front()->start(), rest.front()->end(), rest.back()->start(), rest.back()->end()}});
    // Reverses the order of the list alone; each arc keeps its stored ends.
    if (const auto polygon = createPolygonFromClockwiseOutline(ordered);
        polygon && isClockwiseAligned(*polygon))
        std::reverse(ordered.begin(), ordered.end()); // the walk began on an arc that bulges inward
    return ordered;
}

} // namespace vardel
