#pragma once

#include "model/elements/Element.h"

namespace vardel {

struct LineEdge;

// The corner between two lines.
struct LineAngle {
    void setIntersectedElements(const LineEdge &edge1, const LineEdge &edge2);

    std::shared_ptr<const LineElement> line1, line2;
    Point end1, end2; // far ends of the two arms
    Point intersection;
    float angle = 0; // degrees
    ElementPtr intersectedElement1 = {}, intersectedElement2 = {}; // of the edges, at the corner
};

class LineElement final : public Element
{
public:
    static constexpr float kMaxDistanceToIntersectPoint = 0.635f;
    static constexpr float kDistanceToleranceForEdge = 0.079375f;
    static constexpr float kAngleToleranceForEdge = 10; // degrees

    LineElement() = default;
    LineElement(Point start, Point end);
    LineElement(const LineElement &other);

    static constexpr bool isKind(ElementType type) { return type == ElementType::Line; }
    ElementType type() const override { return ElementType::Line; }
    ElementPtr clone() const override { return std::make_shared<LineElement>(*this); }
    bool isValid() const override { return _start.isValid() && _end.isValid(); }
    bool canOffsetWithAngle() const override { return true; }
    bool isIntersectable() const override { return true; }
    bool isLinear() const override { return true; }
    void finalizeGeometry() override;

    using Element::offset;
    void offset(float deltaX, float deltaY) override;
    void offset(Point directionPoint, float distance) override;
    void offsetToPoint(Point point, bool centerOnMid); // sideways, until it passes through the point

    float length() const override;
    float linearLength() const override { return length(); }
    double radians() const; // 0 for a vertical line
    bool containsPoint(Point point) const override;
    bool containsLine(const Element &element) const;
    double shortestDistanceToPoint(Point point) const override;
    Point project(Point point) const; // on the infinite line
    Point getClosestPoint(Point point, bool mustBeOnLineSegment) const;
    bool canExtendTo(Point point) const;

    void extendAtEndByDistance(double length);
    void extendAtStartByDistance(double length);
    void shortenAtEndByDistance(double length) { extendAtEndByDistance(-length); }
    void shortenAtStartByDistance(double length) { extendAtStartByDistance(-length); }
    void extendFromStart(float length, float radians);

    Points getIntersections(const Element &other, bool mustAlreadyIntersect) const override;
    Points findIntersectionsByLine(const LineElement &line) const override;
    bool canFilletTo(const Element &other) const override { return filletsTo(other); }
    BisectResult bisect(const Element &line, const EdgeStyleSetEntity &styles) override;
    ElementPtr splitByPoint(Point point, const EdgeStyleSetEntity &styles) override;
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;

    // Where another line continues this one: the joint's end of this line and of the other; missing when it
    // does not run on.
    std::pair<Point, Point> isExtendedLine(
        const Element &other, float distanceTolerance, float angleTolerance) const;
    std::optional<LineAngle> findAcuteAngle(const LineElement &line, float allowedDistance) const;
    // The same, but only for a corner between 15 and 165 degrees.
    std::optional<LineAngle> findPossibleIntersectPointForAngle(
        const LineElement &line, float allowedDistance) const;

    // The tolerance is the doubled area of a triangle, so it grows with the first line.
    static bool areLinesCollinear(const LineElement &line1, const LineElement &line2, double tolerance);
    static bool areLinesPerpendicular(const Element &line1, const Element &line2, double tolerance);
    // Copies that meet in a corner on the given side.
    static std::pair<std::shared_ptr<LineElement>, std::shared_ptr<LineElement>> sharpFillet(
        const LineElement &line1, const LineElement &line2, Point closestPointToSegment);
    static std::vector<std::shared_ptr<LineElement>> findConnectingLinesBetween(
        const LineElement &startingLine, Point startingPoint, const LineElement &endingLine,
        Point endingPoint, const std::vector<std::shared_ptr<LineElement>> &lines);

    QString toString() const override;

protected:
    void updateBoundingBox() override;
    void updateSnapPoints() override { _snapPoints = {_start, _mid, _end}; }
};

} // namespace vardel
