#pragma once

#include "model/elements/LineElement.h"
#include "model/elements/RoundElement.h"

namespace vardel {

// Part of a circle around the origin.
class ArcElement final : public RoundElement<Element>
{
public:
    static constexpr double kPointOnArcTolerance = 0.001;

    ArcElement() = default;
    ArcElement(Point center, float radius, float startRadians, float endRadians);
    ArcElement(const ArcElement &other);

    static constexpr bool isKind(ElementType type) { return type == ElementType::Arc; }
    ElementType type() const override { return ElementType::Arc; }
    ElementPtr clone() const override { return std::make_shared<ArcElement>(*this); }
    bool isValid() const override { return _start.isValid() && _end.isValid() && !_start.equals(_end); }
    bool canOffsetWithAngle() const override { return true; }
    bool isIntersectable() const override { return true; }
    bool isLinear() const override { return true; }

    float sweep() const; // of the way from start to end
    bool isCircular() const; // the points lie as far from the centre as they should
    bool isClockwise() const;
    // The same arc described from the other end
    Point cwStart() const { return _end; }
    Point cwEnd() const { return _start; }
    float cwAngleStart() const { return _angleEnd; }
    float cwAngleEnd() const { return _angleStart; }

    void finalizeInitialArcGeometry(Point center, float radius, Point mid); // runs through the given middle
    void updateEndAngle(float newEndAngle);

    using Element::offset;
    void offset(float deltaX, float deltaY) override;
    void offset(Point directionPoint, float distance) override;
    void offsetAndResize(float distance) override;

    float length() const override; // of the chord
    float linearLength() const override;
    bool containsPoint(Point point) const override { return containsPoint(point, kPointOnArcTolerance); }
    bool containsPoint(Point point, double tolerance) const;
    bool canExtendTo(Point point) const;
    double distanceOnArc(Point point1, Point point2) const; // the shorter way round
    // Beyond the arc as seen from its centre, and within its sweep.
    bool isPointOnConcaveSide(Point point) const;
    bool isPointOnConvexSide(Point point) const { return !isPointOnConcaveSide(point); }
    Point getPointPerpendicularToPoint(Point point) const;
    Point getPointPerpendicularToPointBetweenEnds(Point point) const;
    Point getClosestPoint(Point point, bool mustBeOnArc) const;

    void adjustNearestEndToPoint(Point point) override;
    void adjustNearestEndToOffsetFromPoint(Point point, float offset) override;
    void extendByRadians(Point end, float angle); // a negative angle shortens
    void extendAtStartByDistance(float distance);
    void extendAtEndByDistance(float distance);

    Points getIntersections(const Element &other, bool mustAlreadyIntersect) const override;
    Points findIntersectionsByLine(const LineElement &line) const override;
    bool canFilletTo(const Element &other) const override { return filletsTo(other); }
    // The first side holds what lies outside the crossings, the second what lies between them.
    BisectResult bisect(const Element &line, const EdgeStyleSetEntity &styles) override;
    ElementPtr splitByPoint(Point point, const EdgeStyleSetEntity &styles) override;
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    bool isEquivalentTo(const Element &other) const override;

    QString toString() const override;

protected:
    void updateBoundingBox() override;
    void updateSnapPoints() override { _snapPoints = {_start, _mid, _end}; }
};

} // namespace vardel
