#pragma once

#include "core/Rect.h"
#include "core/Segment.h"

namespace vardel {

// A closed outline; the last vertex connects back to the first. Centroid, box and area are those of the last
// finalizeGeometry, which the constructors with vertices, offset and rotate call themselves; it throws
// std::invalid_argument when fewer than three different vertices are left.
class Polygon
{
public:
    struct Edge {
        Point start, end;
        double distance = std::numeric_limits<double>::max();
    };

    Polygon() = default;
    explicit Polygon(const Rect &rect);
    explicit Polygon(std::span<const Point> points); // missing points are left out

    const Points &points() const { return _points; }
    Point centroid() const { return _centroid; }
    const Rect &boundingBox() const { return _boundingBox; }
    float area() const { return _area; }

    void addNode(Point point);
    void addUniquePoint(Point point); // not when a vertex equals it
    void clear();
    void removeDuplicateVertices(double tolerance); // of coincident neighbours the later one stays
    void finalizeGeometry();
    void offset(float deltaX, float deltaY);
    void rotate(double radians) { rotate(_centroid, radians); }
    void rotate(Point origin, double radians);

    bool equals(const Polygon &other) const; // the same vertices in the same direction, from any first one
    bool includesNode(Point point) const; // within 1/32 inch
    bool containsPoint(Point point) const; // points on the outline may count as either
    bool pointOnOutline(Point point) const;
    bool pointCloseToOutline(Point point, double tolerance) const;
    bool pointOnOutlineOrContained(Point point) const
    {
        return pointOnOutline(point) || containsPoint(point);
    }
    bool containsNestedPolygon(const Polygon &other) const;
    bool doesContainAnyPoints(std::span<const Point> points) const;
    bool intersectsWith(
        const Polygon &other, bool canContain) const; // canContain: one inside the other is no overlap

    Point findCentroid() const;
    Edge findClosestPolygonEdgeAtPoint(Point point) const;
    Points monotoneChainConvexHull() const; // counter-clockwise with y up

    // The smallest enclosing rectangle in any direction: top left, top right, bottom right and bottom left in
    // its own frame. That of a triangle lies along the axes. Worked out at each call.
    Points minimumBoundingBoxPoints() const;
    std::array<Point, 4> minimumBoundingBoxCorners() const; // all zero when there are not four
    Segment longestEdgeFromMinimumPoints() const; // among those within 5 degrees of +x or pointing down

    QString toString() const;

    static double cross(Point o, Point a, Point b);
    static double angleToXAxis(Segment segment);

private:
    struct Rows; // of the edges of a large one, for the questions about a point

    template <class F> bool anyEdgeAt(Point point, F use) const;

    Points _points;
    std::shared_ptr<const Rows> _rows;
    Point _centroid;
    Rect _boundingBox;
    float _area = 0;
};

} // namespace vardel
