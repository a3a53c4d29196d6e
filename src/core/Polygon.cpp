/*
 * Keeps a closed outline as a list of corners and answers questions about it: area, centroid, what
 * lies inside or on it, crossings, hull and smallest box. The last corner joins the first without
 * being stored twice. Most questions walk the edges through anyEdge; large outlines also get an
 * index by height, which anyEdgeAt uses. After addNode, addUniquePoint or removeDuplicateVertices,
 * finalizeGeometry must run before centroid, box and area fit the corners again; offset and rotate
 * call it themselves.
 */
#include "core/Polygon.h"

#include "core/Geometry.h"

#include <stdexcept>

namespace vardel {

using namespace geometry;

// Calls use(start, end) for each edge, the closing one last, until it answers true.
static bool anyEdge(const Points &points, auto use)
{
    for (size_t i = 0; i < points.size(); ++i) {
        if (use(points[i], points[i + 1 < points.size() ? i + 1 : 0]))
            return true;
    }
    return false;
}

// The edges by height: each row names those that reach into it or come close.
struct Polygon::Rows {
    // A row is at least as high as the average edge, which keeps the lists short in total. With
    // 100 points, a box from 0 to 10 and edge heights that add up to 20, a row is 0.2 high and
    // there are 51 of them.
    Rows(const Points &points, const Rect &box)
    {
        double heights = 0;
        anyEdge(points, [&](Point a, Point b) {
            heights += std::abs(a.y - b.y);
            return false;
        });
        const double all = box.bottom - box.top, count = double(points.size());
        // A lookup reads a single row, so an edge is also listed a little above and below itself,
        // for points that lie on it but for rounding. The second part grows with the coordinates,
        // as the steps between floats do.
        const double close = 0.01 + 1e-6 * std::max(std::abs(box.top), std::abs(box.bottom));
        height = std::max({all / count, heights / count, close}); // then each edge lies in few rows
        top = box.top - close;
        edges.resize(size_t((all + 2 * close) / height) + 1);
        for (size_t i = 0; i < points.size(); ++i) {
            const auto [upper, lower] = std::minmax({points[i].y, points[(i + 1) % points.size()].y});
            for (size_t row = rowOf(upper - close); row <= rowOf(lower + close); ++row)
                edges[row].push_back(uint32_t(i));
        }
    }
    // Heights outside the box go to the first or last row. A NaN would pass the clamp and has no
    // row, so anyEdgeAt keeps such points away.
    size_t rowOf(double y) const
    {
        return size_t(std::clamp((y - top) / height, 0.0, double(edges.size() - 1)));
    }

    double top, height;
    std::vector<std::vector<uint32_t>> edges;
};

// With an index, use sees just the edges near the point's height, each once. That suits questions
// which edges far above or below cannot change; others have to go through anyEdge.
template <class F> bool Polygon::anyEdgeAt(Point point, F use) const
{
    if (!_rows || !point.isValid())
        return anyEdge(_points, use);
    for (const uint32_t i : _rows->edges[_rows->rowOf(point.y)])
        if (use(_points[i], _points[i + 1 < _points.size() ? i + 1 : 0]))
            return true;
    return false;
}

static Rect boxOf(const Points &points)
{
    Rect box;
    box.setMinMax();
    box.adjustRectangle(points);
    return box;
}

Polygon::Polygon(const Rect &rect)
    : Polygon(std::array{
          Point{rect.left, rect.bottom}, Point{rect.left + rect.width(), rect.bottom},
          Point{rect.left + rect.width(), rect.bottom - rect.height()},
          Point{rect.left, rect.bottom - rect.height()}})
{
}

// Missing points are left out. If fewer than three remain once repeated ones are gone,
// findCentroid throws.
Polygon::Polygon(std::span<const Point> points)
{
    for (const Point point : points)
        addNode(point);
    finalizeGeometry();
}

// The index names edges by their place in the list, so it must go before the list changes.
void Polygon::addNode(Point point)
{
    _rows.reset();
    if (point.isValid())
        _points.push_back(point);
}

void Polygon::addUniquePoint(Point point)
{
    if (std::none_of(_points.begin(), _points.end(), [=](Point p) { return p.equals(point); }))
        addNode(point);
}

void Polygon::clear()
{
    _rows.reset();
    _points.clear();
    _centroid = {};
}

// Drops a last point that repeats the first, then keeps the last point of each run of close
// neighbours. With tolerance 1, points at x 0, 0.5 and 5 on one line become 0.5 and 5. Writing in
// place works because kept does not overtake i.
void Polygon::removeDuplicateVertices(double tolerance)
{
    _rows.reset();
    if (!_points.empty() && _points.back().closeTo(_points.front(), tolerance))
        _points.pop_back();
    size_t kept = 0;
    for (size_t i = 0; i < _points.size(); ++i) {
        if (i + 1 == _points.size() || !_points[i + 1].closeTo(_points[i], tolerance))
            _points[kept++] = _points[i];
    }
    _points.resize(kept);
}

// Repeated points go first, as the rest is worked out from the corners that remain. findCentroid
// may throw, and then box, area and index are not renewed.
void Polygon::finalizeGeometry()
{
    removeDuplicateVertices(kEqualityTolerance);
    _centroid = findCentroid();
    _boundingBox = boxOf(_points);
    // Adds twice the signed area between each edge and the x axis. The corners (0, 0), (2, 0), (2,
    // 3), (0, 3) give -12, hence the area 6; the sign tells just the direction of the outline.
    float doubled = 0;
    anyEdge(_points, [&](Point start, Point end) {
        doubled += (end.y + start.y) * (end.x - start.x);
        return false;
    });
    _area = std::abs(doubled * 0.5f);
    constexpr size_t kLarge = 64;
    if (_points.size() >= kLarge && std::isfinite(_boundingBox.height()))
        _rows = std::make_shared<const Rows>(_points, _boundingBox);
}

void Polygon::offset(float deltaX, float deltaY)
{
    for (Point &point : _points)
        point = point.moved(deltaX, deltaY);
    finalizeGeometry();
}

void Polygon::rotate(Point origin, double radians)
{
    if (!origin.isValid())
        return;
    for (Point &point : _points)
        point = point.rotated(origin, radians);
    finalizeGeometry();
}

// The outlines may start at different corners but must run in the same direction. For A B C
// against C A B, the match starts at their second corner: A B is compared up to their end, then C
// with their first. If no corner matches the front one, the second comparison fails at once.
bool Polygon::equals(const Polygon &other) const
{
    const Points &theirs = other._points;
    if (_points.size() != theirs.size())
        return false;
    if (_points.empty())
        return true;
    const auto first
        = std::find_if(theirs.begin(), theirs.end(), [&](Point p) { return p.equals(_points.front()); });
    const auto rest = _points.begin() + (theirs.end() - first);
    const auto same = [](Point a, Point b) { return a.equals(b); };
    return std::equal(_points.begin(), rest, first, same)
        && std::equal(rest, _points.end(), theirs.begin(), same);
}

bool Polygon::includesNode(Point point) const
{
    return std::any_of(_points.begin(), _points.end(), [=](Point p) {
        return equalsPoints(p, point, kOneThirtySecondInch);
    });
}

bool Polygon::containsPoint(Point point) const
{
    bool inside = false; // changes with each edge that the ray toward smaller x crosses
    anyEdgeAt(point, [&](Point a, Point b) {
        // One end must lie strictly below the point's y and the other at or above it. So a corner
        // at that height is not counted twice where the outline passes through, and level edges,
        // which would divide by zero, are left out.
        if ((b.y < point.y && a.y >= point.y) || (a.y < point.y && b.y >= point.y))
            inside ^= b.x + (point.y - b.y) / (a.y - b.y) * (a.x - b.x) < point.x;
        return false;
    });
    return inside;
}

bool Polygon::pointOnOutline(Point point) const
{
    return anyEdgeAt(point, [=](Point start, Point end) { return isPointOnLine(start, end, point); });
}

// The caller's tolerance may be wider than the margin of the index, so this asks all edges.
bool Polygon::pointCloseToOutline(Point point, double tolerance) const
{
    return anyEdge(_points, [=](Point start, Point end) {
        return point.closeTo(start, tolerance) || point.closeTo(end, tolerance)
            || isPointVeryCloseToLine(start, end, point, tolerance);
    });
}

// An empty outline is refused first, since all_of would hold for it.
bool Polygon::containsNestedPolygon(const Polygon &other) const
{
    return !other._points.empty()
        && std::all_of(other._points.begin(), other._points.end(), [&](Point p) { return containsPoint(p); });
}

bool Polygon::doesContainAnyPoints(std::span<const Point> points) const
{
    return std::any_of(points.begin(), points.end(), [&](Point p) { return containsPoint(p); });
}

bool Polygon::intersectsWith(const Polygon &other, bool canContain) const
{
    if (other._points.empty())
        return false;
    // With canContain, an outline within the other is no intersection. This comes before the
    // corner tests, which nested corners would pass. The edge pairs at the end find outlines that
    // cross like a plus sign, with no corner inside the other.
    if (canContain && (containsNestedPolygon(other) || other.containsNestedPolygon(*this)))
        return false;
    return doesContainAnyPoints(other._points) || other.doesContainAnyPoints(_points)
        || anyEdge(_points, [&](Point a, Point b) {
               return anyEdge(other._points, [=](Point c, Point d) { return doLinesIntersect(a, b, c, d); });
           });
}

Point Polygon::findCentroid() const
{
    if (_points.size() < 3)
        throw std::invalid_argument(
            "FindPolygonCentroid: fewer than three nodes, not a valid closed polygon: Points.Count = "
            + std::to_string(_points.size()));
    // Counted from the first corner: far from the page's origin, floats keep few digits of a piece.
    const Point first = _points.front();
    // Each edge forms a triangle with the first corner, weighted by its signed area, so either
    // direction gives the same result. For (0, 0), (2, 0), (2, 3), (0, 3) the sums are 36 and 54
    // and the divisor is 36: the centroid is (1, 1.5).
    double doubledArea = 0, sumX = 0, sumY = 0;
    anyEdge(_points, [&](Point start, Point end) {
        const double x0 = double(start.x) - first.x, y0 = double(start.y) - first.y,
                     x1 = double(end.x) - first.x, y1 = double(end.y) - first.y, part = x0 * y1 - x1 * y0;
        doubledArea += part;
        sumX += (x0 + x1) * part;
        sumY += (y0 + y1) * part;
        return false;
    });
    const double divisor = 3 * doubledArea;
    const Point centroid{float(first.x + sumX / divisor), float(first.y + sumY / divisor)};
    // An outline without area has no centroid, but whoever turns it about one must not lose it.
    return std::isfinite(centroid.x) && std::isfinite(centroid.y) ? centroid : boxOf(_points).center();
}

Polygon::Edge Polygon::findClosestPolygonEdgeAtPoint(Point point) const
{
    Edge closest;
    if (point.isValid())
        anyEdge(_points, [&](Point start, Point end) {
            const double distance = distanceToLine(point, start, end);
            // Of edges equally far away the later one wins, as happens beside a shared corner.
            if (distance <= closest.distance)
                closest = {start, end, distance};
            return false;
        });
    return closest;
}

// Builds one side of the hull from the sorted points and the other on the way back, dropping
// points that make no left turn by cross, those on a straight line included. The second pass may
// not remove the first side, which fixed protects. It ends at the starting point, so the last
// entry is taken off. From (0, 0), (1, 0), (2, 0), (2, 2), (0, 2), the point (1, 0) is dropped.
Points Polygon::monotoneChainConvexHull() const
{
    Points sorted = _points, hull;
    sortPoints(sorted);
    if (sorted.size() < 2)
        return sorted;
    const auto add = [&](Point point, size_t fixed) {
        while (hull.size() > fixed && cross(hull[hull.size() - 2], hull.back(), point) <= 0)
            hull.pop_back();
        hull.push_back(point);
    };
    for (const Point point : sorted)
        add(point, 1);
    const size_t lower = hull.size();
    for (auto it = sorted.rbegin() + 1; it != sorted.rend(); ++it)
        add(*it, lower);
    hull.pop_back();
    return hull;
}

// A smallest enclosing rectangle has a side along an edge of the hull, so it is enough to turn the
// hull level with each edge and compare the upright boxes. A hull of three corners gets the
// upright box of the outline instead, and one of at most one point is returned as it is.
Points Polygon::minimumBoundingBoxPoints() const
{
    const auto corners = [](const Rect &box) {
        const auto points = box.points();
        return Points(points.begin(), points.end());
    };
    const Points hull = monotoneChainConvexHull();
    if (hull.size() <= 1)
        return hull;
    if (hull.size() == 3)
        return corners(boxOf(_points));
    Rect smallest;
    double angle = 0;
    bool found = false;
    anyEdge(hull, [&](Point start, Point end) {
        const double turn = angleToXAxis({start, end}), c = std::cos(turn), s = std::sin(turn);
        Rect box;
        box.setMinMax();
        for (const Point p : hull)
            box.adjustRectangle(Point{float(p.x * c - p.y * s), float(p.y * c + p.x * s)});
        if (!found || smallest.area() > box.area()) {
            smallest = box;
            // The box was measured in turned coordinates, so its corners are turned back by the
            // opposite angle, about the same origin.
            angle = -turn;
            found = true;
        }
        return false;
    });
    Points points = corners(smallest);
    for (Point &point : points)
        point = point.rotated(angle);
    return points;
}

// Four corners come back in any case; they are all (0, 0) when the hull was too small for a box.
std::array<Point, 4> Polygon::minimumBoundingBoxCorners() const
{
    std::array<Point, 4> corners;
    corners.fill({0, 0});
    const Points points = minimumBoundingBoxPoints();
    if (points.size() == corners.size())
        std::copy(points.begin(), points.end(), corners.begin());
    return corners;
}

Segment Polygon::longestEdgeFromMinimumPoints() const
{
    const Points points = minimumBoundingBoxPoints();
    // The top side of the upright box is the answer when no edge passes the tests of length and
    // angle.
    Segment longest{_boundingBox.topLeft(), _boundingBox.topRight()};
    double length = 0;
    if (points.size() >= 2)
        anyEdge(points, [&](Point start, Point end) {
            const Segment edge{start, end};
            if (!end.closeTo(start, kPointDistanceEqualityTolerance)
                && angleBetweenPoints2(start, end) < float(kHorizontalVerticalToleranceRadians)
                && edge.length() > length) {
                longest = edge;
                length = edge.length();
            }
            return false;
        });
    return longest;
}

QString Polygon::toString() const
{
    return QString("Width: %1 Height: %2 Centroid: %3 Points: %4")
        .arg(_boundingBox.width())
        .arg(_boundingBox.height())
        .arg(_centroid.toString())
        .arg(_points.size());
}

// Positive when the way from o over a to b turns from the x axis toward the y axis: (0, 0), (1,
// 0), (0, 1) give 1. Points on one line give 0, as does a missing one.
double Polygon::cross(Point o, Point a, Point b)
{
    if (!allValid(o, a, b))
        return 0;
    return (a.x - o.x) * (b.y - o.y) - (a.y - o.y) * (b.x - o.x);
}

// The angle that turns the segment level, whichever end comes first: from (0, 0) to (1, 1) the
// slope is 1 and the result -pi/4. A vertical segment divides to infinity, which atan takes to a
// quarter turn.
double Polygon::angleToXAxis(Segment segment)
{
    const Point v = segment.a - segment.b;
    return v.isValid() ? -std::atan(double(v.y / v.x)) : 0;
}

} // namespace vardel
