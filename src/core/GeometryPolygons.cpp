/*
 * Tests points and polygons against each other and splits a rectangle along a line.
 * bisectRectangle() finds which sides the line cuts, turns the corners into the order its helpers
 * expect, and passes them on: to sideIntersectRectangle() when neighbouring sides are cut, to
 * middleIntersectRectangle() when opposite ones are. Both helpers return two quadrilaterals
 * sharing the cut, followed by the two crossing points.
 */
#include "core/Geometry.h"

namespace vardel::geometry {

bool isPointInPolygon(std::span<const Point> polygon, Point p)
{
    if (!p.isValid())
        return false;
    double sum = 0; // one turn when the outline goes round the point, none when it passes by
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Point start = polygon[i], end = polygon[(i + 1) % polygon.size()];
        // A point on the outline counts as inside; this is settled first because the angle sum is
        // unreliable there.
        if (isPointOnLine(start, end, p))
            return true;
        const Point a = start - p, b = end - p;
        sum += angle2D(a.x, a.y, b.x, b.y);
    }
    // The sum is near 0 or near a full turn, so half a turn separates the cases with room for
    // rounding errors. From the middle of a square, four quarter turns add up to 2 pi.
    return std::abs(sum) >= kPi;
}

// Looks for an edge direction along which the two can be told apart. This holds for convex
// polygons only: concave ones can be apart without any edge showing it.
bool isPolygonIntersection(std::span<const Point> a, std::span<const Point> b)
{
    const auto separatedAcross = [&](Point edge) {
        const auto range = [&](std::span<const Point> polygon) {
            // The inverted start range lets the first point set both ends.
            float low = std::numeric_limits<float>::infinity(), high = -low;
            for (const Point p : polygon) {
                // Projects on the normal of the edge. It needn't have unit length, as both
                // polygons are scaled alike.
                const float place = p.y * -edge.x + p.x * edge.y;
                low = std::min(low, place);
                high = std::max(high, place);
            }
            return std::pair(low, high);
        };
        const auto [lowA, highA] = range(a);
        const auto [lowB, highB] = range(b);
        // Strict, so polygons that merely touch count as intersecting.
        return highA < lowB || highB < lowA;
    };
    // Without this, an empty polygon would keep its inverted range and look separated from the
    // other.
    if (a.empty() || b.empty())
        return true;
    // The edges of both are needed, since the separating one may belong to either.
    for (const auto polygon : {a, b}) {
        for (size_t i = 0; i < polygon.size(); ++i) {
            if (separatedAcross(polygon[(i + 1) % polygon.size()] - polygon[i]))
                return false;
        }
    }
    return true;
}

bool doAxisSeparationTest(Point x1, Point x2, Point x3, std::span<const Point> otherQuadPoints)
{
    const Point edge = x2 - x1;
    const auto side = [&](Point q) { return (q.y - x1.y) * edge.x + (q.x - x1.x) * -edge.y >= 0; };
    // True when the line through x1 and x2 has x3 on one side and the whole other quad on the
    // opposite one. Points exactly on the line belong to the non-negative side.
    return std::none_of(
        otherQuadPoints.begin(), otherQuadPoints.end(), [&](Point q) { return side(q) == side(x3); });
}

Rect calculateRectangleByPoints(std::span<const Point> points)
{
    Rect box;
    // Any count other than four returns the box as default-constructed.
    if (points.size() == 4) {
        box.setMinMax();
        box.adjustRectangle(points);
    }
    return box;
}

Bisection bisectRectangle(std::span<const Point> cornerPoints, Point start, Point end)
{
    if (cornerPoints.size() < 4)
        return {};
    std::array<Point, 4> crossing;
    std::array<bool, 4> cut;
    // Side k runs from corner k to corner k + 1, the last one back to corner 0.
    for (int k = 0; k < 4; ++k)
        crossing[k] = findLineIntersection(cornerPoints[k], cornerPoints[(k + 1) % 4], start, end, &cut[k]);
    const auto cornersFrom = [&](int first) {
        std::array<Point, 4> corners;
        std::rotate_copy(
            cornerPoints.begin(), cornerPoints.begin() + first, cornerPoints.begin() + 4, corners.begin());
        return corners;
    };
    // A line through a corner meets both sides there: how it cuts is told by another pair, if there is one.
    constexpr std::pair<int, int> pairs[] = {{0, 1}, {1, 2}, {2, 3}, {3, 0}, {0, 2}, {1, 3}};
    // The first round wants two crossings that lie apart; the second accepts coinciding ones, when
    // the line only touches a corner.
    for (const bool apart : {true, false}) {
        for (const auto &[k, l] : pairs) {
            if (!cut[k] || !cut[l]
                || (apart && crossing[k].closeTo(crossing[l], kPointDistanceEqualityTolerance)))
                continue;
            // Neighbouring sides k and k + 1 share corner k + 1. Starting the order at k puts it
            // at index 1, where the helper expects the corner that is cut off.
            if (l == (k + 1) % 4)
                return sideIntersectRectangle(cornersFrom(k), crossing[k], crossing[l]);
            // Here k is 0 or 1, and the first two corners passed must lie on the same side of the
            // cut. For sides 0 and 2 the order is 1, 2, 3, 0; for sides 1 and 3 it is 0, 1, 2, 3.
            return middleIntersectRectangle(cornersFrom(1 - k), crossing[k], crossing[l]);
        }
    }
    return {};
}

static float distanceToFoot(Point start, Point end, Point corner)
{
    return float(distance(getLinePointPerpendicularToPoint(start, end, corner), corner));
}

Bisection sideIntersectRectangle(std::span<const Point, 4> rectPoints, Point intersectPt1, Point intersectPt2)
{
    if (!allValid(intersectPt1, intersectPt2))
        return {};
    const auto [r0, cutOff, r2, r3] = std::array{rectPoints[0], rectPoints[1], rectPoints[2], rectPoints[3]};
    const float length = float(distance(intersectPt1, intersectPt2) + 1);
    const Point a = calculatePoint(intersectPt2, intersectPt1, length);
    const Point b = calculatePoint(a, intersectPt2, length);
    // The distance from a to the corner is at least its perpendicular distance, so with one unit
    // more the strip reaches past it.
    const auto [side, start, end]
        = getOffsetLineByReferencePoint(a, b, float(distance(a, cutOff) + 1), cutOff);
    // The other part goes the opposite way, hence the negated side, as deep as r3, the corner
    // opposite the one cut off. The feet of r0 and r2 set its width.
    const Segment rest = getOffsetLine(
        getLinePointPerpendicularToPoint(a, b, r0), getLinePointPerpendicularToPoint(a, b, r2),
        -side * distanceToFoot(a, b, r3));
    return {{a, start, end, b}, {a, b, rest.b, rest.a}, {intersectPt1, intersectPt2}};
}

Bisection middleIntersectRectangle(
    std::span<const Point, 4> rectPoints, Point intersectPt1, Point intersectPt2)
{
    if (!allValid(intersectPt1, intersectPt2))
        return {};
    // The cut is drawn out until every corner stands beside it: a slanting one would leave some outside.
    const auto drawnOut = [&](Point from, Point to) {
        double length = distance(from, to);
        // A foot lying behind the start counts with its plain distance too, which can only make
        // the cut longer.
        for (const Point corner : rectPoints)
            length = std::max(length, distance(from, getLinePointPerpendicularToPoint(from, to, corner)));
        return calculatePoint(from, to, float(length + 1));
    };
    const Point a = drawnOut(intersectPt2, intersectPt1), b = drawnOut(intersectPt1, intersectPt2);
    std::array<float, 4> toCut;
    std::transform(rectPoints.begin(), rectPoints.end(), toCut.begin(), [&](Point r) {
        return distanceToFoot(a, b, r);
    });
    // Corners 0 and 1 share one side of the cut; the farther one sets the depth there and tells
    // which side it is. Corners 2 and 3 do the same for the opposite part.
    const int farther = toCut[1] > toCut[0] ? 1 : 0;
    const auto [side, start, end]
        = getOffsetLineByReferencePoint(a, b, toCut[farther] + 1, rectPoints[farther]);
    const Segment rest = getOffsetLine(a, b, -side * (std::max(toCut[2], toCut[3]) + 1));
    return {{a, start, end, b}, {a, b, rest.b, rest.a}, {intersectPt1, intersectPt2}};
}

} // namespace vardel::geometry
