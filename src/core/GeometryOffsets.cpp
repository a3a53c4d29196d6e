/*
 * Shifts lines and points sideways or along a line and picks the side to shift to, from a
 * reference point, a pointing position or the opening of an angle. The shifts go through sideways,
 * which turns a signed distance into x and y deltas. Where the right sign is not known beforehand,
 * both sides are built and compared, so a change to the sign rules in sideways reaches the
 * functions that label or choose sides.
 */
#include "core/Geometry.h"

namespace vardel::geometry {

static Offset sideways(Point start, Point end, float offset)
{
    const float dx = end.x - start.x, dy = end.y - start.y;
    // For lines parallel to an axis the sign follows that axis, whichever way the line runs, while
    // on slanted lines it follows the direction. This test also catches a line of no length before
    // the division below.
    if (std::abs(dx) <= kEqualityTolerance)
        return {offset, 0};
    if (std::abs(dy) <= kEqualityTolerance)
        return {0, offset};
    const float length = std::sqrt(dy * dy + dx * dx);
    // The direction turned by a quarter and scaled: (0,0)-(3,4) with an offset of 5 gives (-4,3).
    return {-dy / length * offset, dx / length * offset};
}

Segment getOffsetLine(Point start, Point end, float offset)
{
    if (offset == 0 || !allValid(start, end))
        return {start, end};
    const auto [dx, dy] = sideways(start, end, offset);
    return {start.moved(dx, dy), end.moved(dx, dy)};
}

Point getPerpendicularOffsetPoint(Point start, Point end, float offset, Point optionalBasePoint)
{
    if (offset == 0 || !allValid(start, end))
        return start;
    const auto [dx, dy] = sideways(start, end, offset);
    return (optionalBasePoint.isValid() ? optionalBasePoint : start).moved(dx, dy);
}

SideOffset getOffsetLineByReferencePoint(Point start, Point end, float offset, Point refPoint)
{
    // Without a reference point the line comes back unmoved, with 1 as its side. Otherwise the
    // first value is the sign of the offset that was used.
    if (!refPoint.isValid())
        return {1, start, end};
    const Segment plus = getOffsetLine(start, end, offset), minus = getOffsetLine(start, end, -offset);
    if (isCloserToRefPoint(midPoint(minus.a, minus.b), refPoint, midPoint(plus.a, plus.b)))
        return {-1, minus.a, minus.b};
    return {1, plus.a, plus.b};
}

Offset getOffsetDeltas(Point elementPoint, Point directionPoint, float offsetDistance)
{
    const auto [dx, dy] = directionPoint - elementPoint;
    const auto toward = [&](float delta) { return float((delta > 0) - (delta < 0)) * offsetDistance; };
    // Moves along the axis with the larger difference: (3,-8) with a distance of 10 gives (0,-10).
    // Equal differences go to y, and coinciding points give no shift.
    return std::abs(dx) > std::abs(dy) ? Offset{toward(dx), 0} : Offset{0, toward(dy)};
}

// The box that reaches width to both sides of a line is cut into four triangles by its diagonals.
static QuadrantIndicator quadrantOf(Point point, Point start, Point end, Point mid, float width)
{
    const Segment plus = getOffsetLine(start, end, width), minus = getOffsetLine(start, end, -width);
    // The triangles share edges, so the order of the tests decides for a point on a diagonal. Top
    // is the side of the positive offset, not necessarily the upper one on screen.
    const auto holds = [&](Point a, Point b) { return isPointInPolygon(std::array{a, b, mid}, point); };
    if (holds(plus.a, plus.b))
        return QuadrantIndicator::Top;
    if (holds(plus.b, minus.b))
        return QuadrantIndicator::Right;
    if (holds(minus.b, minus.a))
        return QuadrantIndicator::Bottom;
    if (holds(minus.a, plus.a))
        return QuadrantIndicator::Left;
    return QuadrantIndicator::Undefined;
}

Offset getOffsetDeltas(
    Point lineStart, Point lineEnd, Point directionPoint, float offsetDistance, float directionWidth)
{
    const Point mid = midPoint(lineStart, lineEnd);
    // The box is built around the middle with a length of directionWidth, so its size does not
    // depend on how long the line is.
    const Point a = calculatePoint(mid, lineStart, directionWidth * 0.5f);
    const Point b = calculatePoint(mid, lineEnd, directionWidth * 0.5f);
    const auto aside = [&](float offset) {
        const Segment moved = getOffsetLine(a, b, offset);
        return calcOffsetBetweenPoints(mid, midPoint(moved.a, moved.b));
    };
    switch (quadrantOf(directionPoint, a, b, mid, directionWidth)) {
    case QuadrantIndicator::Top:
        return aside(offsetDistance);
    case QuadrantIndicator::Right:
        return calcOffsetBetweenPoints(lineStart, calculatePoint(lineStart, lineEnd, offsetDistance));
    case QuadrantIndicator::Bottom:
        return aside(-offsetDistance);
    case QuadrantIndicator::Left: {
        // Measured from the far end, the line's length plus the offset reaches past lineStart:
        // with a length of 100 and an offset of 10, the point 110 from lineEnd lies 10 before the
        // start.
        const float back = float(distance(lineStart, lineEnd) + offsetDistance);
        return calcOffsetBetweenPoints(lineStart, calculatePoint(lineEnd, lineStart, back));
    }
    case QuadrantIndicator::Undefined:
        break;
    }
    return {};
}

QuadrantIndicator getQuadrantIndicator(Point start, Point end, Point point, float width)
{
    if (!allValid(start, end, point))
        return QuadrantIndicator::Undefined;
    return quadrantOf(point, start, end, midPoint(start, end), width);
}

AngleBaseLines calculateAngleBaseLines(
    Point start1, Point ptIntersection, Point start2, double radians, float offset, float radius)
{
    // At this distance from the vertex the shifted legs meet. In a right angle with an offset of
    // 10 it is 10, so legs along the positive axes both start at (10,10).
    const float fromVertex = float(getStartDistance(radians * 0.5, offset));
    const Point a = calculatePoint(ptIntersection, start1, fromVertex), e = calculatePoint(a, start1, radius);
    const Point b = calculatePoint(ptIntersection, start2, fromVertex), f = calculatePoint(b, start2, radius);
    Segment leg1 = getOffsetLine(a, e, offset), leg2 = getOffsetLine(b, f, offset);
    Segment outer = getOffsetLine(a, e, radius + offset);
    // Both legs start at the same point once each is offset to the inside of the angle.
    const auto meet = [&] { return equalsPoints(leg1.a, leg2.a, 0.1f); };
    // The sign that points inside depends on how each leg runs, so the combinations are tried in
    // turn until the starts meet. The outer line has to change sign together with leg1, as it lies
    // on the same side.
    if (!meet())
        leg2 = getOffsetLine(b, f, -offset);
    if (!meet()) {
        leg1 = getOffsetLine(a, e, -offset);
        outer = getOffsetLine(a, e, -(offset + radius));
        if (!meet())
            leg2 = getOffsetLine(b, f, offset);
    }
    return {leg1.b, leg1.a, leg2.b, midPoint(leg1.b, leg2.b), outer.b};
}

double getStartDistance(double radians, double length)
{
    // Outside 0 to a quarter turn the tangent gives no usable positive distance, so the length
    // itself is taken.
    return radians > 0 && radians < kPiOver2 ? length / std::tan(radians) : length;
}

} // namespace vardel::geometry
