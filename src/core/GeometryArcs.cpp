/*
 * Computes circles through points, crossings of circles and ellipses with lines or each other, arc
 * chains that stand in for a quarter of an ellipse, and rounded corners. The crossing functions
 * solve a quadratic or a right triangle in double and convert the coordinates to float at the end,
 * returning an empty result when there is no crossing to report. The ellipse approximation builds
 * its arcs with findCircle, and the corner calculation finds its tangent points and centre with
 * getProportionPoint.
 */
#include "core/Geometry.h"

namespace vardel::geometry {

Circle findCircle(Point a, Point b, Point c)
{
    // The centre is equally far from all three points, so it lies where the perpendicular
    // bisectors of a-b and a-c cross. Points on one line have parallel bisectors, which is why the
    // centre is checked before the radius is taken.
    const Point m1 = midPoint(a, b), m2 = midPoint(a, c);
    const Point center = findLineIntersection(
        m1, {m1.x - (a.y - b.y), m1.y + (a.x - b.x)}, m2, {m2.x - (c.y - a.y), m2.y + (c.x - a.x)});
    if (!center.isValid())
        return {};
    const Point d = center - a;
    return {center, std::sqrt(d.x * d.x + d.y * d.y)};
}

Crossings findCircleCircleIntersections(
    Point circle1Origin, double circle1Radius, Point circle2Origin, double circle2Radius)
{
    const double dx = circle2Origin.x - circle1Origin.x, dy = circle2Origin.y - circle1Origin.y;
    const double d = getLength(dx, dy), sum = circle1Radius + circle2Radius;
    const double difference = std::abs(circle1Radius - circle2Radius);
    const bool apart = d - sum > kDoubleEqualityTolerance;
    const bool nested = difference - d > kDoubleEqualityTolerance;
    // Circles that coincide share every point, so there are no single crossings to return.
    const bool same = d <= kEqualityTolerance && difference <= kEqualityTolerance;
    if (apart || nested || same)
        return {};
    // The distance from the first centre along the line of centres to the chord through both
    // crossings, with h as half that chord. Two radii of 5 and centres 6 apart give 36 / 12 = 3
    // and h = 4.
    const double a = (circle1Radius * circle1Radius - circle2Radius * circle2Radius + d * d) / (2 * d);
    // Near a touching position rounding can push the difference slightly below zero, where the
    // root would be NaN.
    const double h = std::sqrt(std::abs(circle1Radius * circle1Radius - a * a));
    const double x = circle1Origin.x + a * dx / d, y = circle1Origin.y + a * dy / d;
    const Point first{float(x + h * dy / d), float(y - h * dx / d)};
    if (std::abs(sum - d) <= kDoubleEqualityTolerance)
        return {first};
    return {first, Point{float(x - h * dy / d), float(y + h * dx / d)}};
}

Crossings findLineCircleIntersections(Point circleOrigin, double circleRadius, Point lineStart, Point lineEnd)
{
    const Point f = lineStart - circleOrigin;
    const double dx = lineEnd.x - lineStart.x, dy = lineEnd.y - lineStart.y;
    const double a = dx * dx + dy * dy, b = 2 * (f.y * dy + f.x * dx);
    const double c = double(f.y) * f.y + double(f.x) * f.x - circleRadius * circleRadius;
    const double discriminant = b * b - 4 * a * c;
    // The line has no ends here, so t may lie outside 0 to 1 and crossings beyond lineStart or
    // lineEnd are returned as well.
    const auto at = [&](double t) { return Point{float(lineStart.x + t * dx), float(lineStart.y + t * dy)}; };
    // The middle between both solutions is the point of the line nearest to the centre. For a line
    // of no length it is NaN, the comparison below fails and the check of a then returns the empty
    // result.
    const Point foot = at(-b / (2 * a));
    if (std::abs(distance(foot, circleOrigin) - circleRadius) < kDoubleEqualityTolerance)
        return {foot};
    if (a <= 1e-7 || discriminant < 0)
        return {};
    if (discriminant <= kEqualityTolerance)
        return {foot};
    const double root = std::sqrt(discriminant);
    // For radius 5 around the origin and a line from (-10,3) to (10,3), the root is 160 and a is
    // 400, so t is 0.7 and 0.3: the points (4,3) and (-4,3).
    return {at((-b + root) / (2 * a)), at((-b - root) / (2 * a))};
}

Crossings findLineEllipseIntersections(
    Point ellipseOrigin, double ellipseWidth, double ellipseHeight, double ellipseAngle, Point lineStart,
    Point lineEnd)
{
    if (std::abs(ellipseWidth) <= kEqualityTolerance || std::abs(ellipseHeight) <= kEqualityTolerance
        || distance(lineStart, lineEnd) <= kEqualityTolerance)
        return {};
    // Turning everything back by the ellipse's angle puts its axes parallel to the coordinate
    // axes, so the plain ellipse equation holds. The results are shifted and turned forward again
    // in the lambda below.
    const Point origin = ellipseOrigin.rotated(-ellipseAngle);
    const Point s = lineStart.rotated(-ellipseAngle) - origin, e = lineEnd.rotated(-ellipseAngle) - origin;
    const double dx = e.x - s.x, dy = e.y - s.y;
    // Width and height are full axes, hence the 4: a width of 10 gives a squared half axis of 25.
    const double rx2 = ellipseWidth * ellipseWidth / 4, ry2 = ellipseHeight * ellipseHeight / 4;
    const double a = dy * dy / ry2 + dx * dx / rx2;
    const double b = 2 * s.y * dy / ry2 + 2 * s.x * dx / rx2;
    const double c = double(s.y) * s.y / ry2 + double(s.x) * s.x / rx2 - 1;
    const double discriminant = b * b - 4 * a * c;
    const auto at = [&](double t) {
        return Point{float(s.x + t * dx + origin.x), float(s.y + t * dy + origin.y)}.rotated(ellipseAngle);
    };
    if (std::abs(discriminant) <= kEqualityTolerance)
        return {at(-b / (2 * a))};
    // Written as a negation so that a NaN discriminant ends here, too.
    if (!(discriminant > 0))
        return {};
    const double root = std::sqrt(discriminant);
    return {at((-b + root) / (2 * a)), at((-b - root) / (2 * a))};
}

ArcChain approximateEllipseByArcs(float a, float b, int numArcs)
{
    if (numArcs < 1)
        return {};
    ArcChain chain{Points(numArcs + 1), std::vector<Circle>(numArcs)};
    Points &points = chain.points;
    // The ends are set directly, which keeps them exactly on the axes and spares pointAt the
    // tangent of a right angle.
    points.front() = {a, 0};
    points.back() = {0, b};
    // The points lie closer together where the curve is bent more. With this exponent eight arcs stay within
    // a tenth of a millimetre of an oval table, and of narrow ones, too.
    const double closeness = std::pow(double(b) / a, 0.4);
    // A circle has closeness 1 and gets equal angles. With b / a = 1 / 32 closeness is 0.25, so
    // the halfway point lies at about 14 instead of 45 degrees, nearer to the sharply bent end.
    const auto pointAt = [&](double part) {
        const double angle = std::atan(closeness * std::tan(part * kPiOver2));
        return Point{float(a * std::cos(angle)), float(b * std::sin(angle))};
    };
    for (int i = 1; i < numArcs; ++i)
        points[i] = pointAt(double(i) / numArcs);
    // The outer arcs are symmetric about the axes, so that the quadrants join without a kink.
    for (int i = 1; i < numArcs - 1; ++i)
        chain.arcs[i] = findCircle(points[i], pointAt((i + 0.5) / numArcs), points[i + 1]);
    chain.arcs.front() = findCircle(points[1].flippedVertical(), points[0], points[1]);
    chain.arcs.back() = findCircle(points[numArcs - 1].mirrored(), points[numArcs - 1], points[numArcs]);
    return chain;
}

RoundedCorner calculateRoundedCorner(Point angularPoint, Point p1, Point p2, float radius)
{
    // Puts the legs in a fixed turning order, so the two angles returned at the end come in the
    // same order however the caller passes p1 and p2.
    if (isLeft(angularPoint, p1, p2) < 0)
        std::swap(p1, p2);
    const Point d1 = angularPoint - p1, d2 = angularPoint - p2;
    const double length1 = getLength(d1.x, d1.y), length2 = getLength(d2.x, d2.y);
    const double shorter = std::min(length1, length2);
    const double tangent
        = std::abs(std::tan((p1.radiansTo(angularPoint) - p2.radiansTo(angularPoint)) * 0.5));
    double toTangentPoint = radius / tangent;
    // A leg too short for the radius limits the tangent point to its end, and the radius shrinks
    // to match. In a right angle with a radius of 10 and a shorter leg of 4, both become 4.
    if (toTangentPoint > shorter && shorter > 0) {
        toTangentPoint = shorter;
        radius = float(tangent * shorter);
    }
    const Point t1 = getProportionPoint(angularPoint, toTangentPoint, length1, d1.x, d1.y);
    const Point t2 = getProportionPoint(angularPoint, toTangentPoint, length2, d2.x, d2.y);
    // This vector points out of the corner, and getProportionPoint moves against it, so the centre
    // ends up inside. With the corner at the origin, legs along the positive axes and radius 10,
    // the tangent points are (10,0) and (0,10) and the centre is (10,10).
    const double vx = angularPoint.x * 2 - t1.x - t2.x, vy = angularPoint.y * 2 - t1.y - t2.y;
    const Point center
        = getProportionPoint(angularPoint, getLength(radius, toTangentPoint), getLength(vx, vy), vx, vy);
    return {center, radius, findAngleOfPointOnCircle(t2, center), findAngleOfPointOnCircle(t1, center)};
}

Point getProportionPoint(Point point, double segment, double length, double dx, double dy)
{
    const double part = segment / length;
    return {float(point.x - dx * part), float(point.y - dy * part)};
}

} // namespace vardel::geometry
