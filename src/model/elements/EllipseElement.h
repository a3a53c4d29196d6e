#pragma once

#include "core/Polygon.h"
#include "model/elements/ContainerElement.h"

namespace vardel {

// An ellipse or circle around its origin. Its outline is a closed chain of arcs, which follow a change of the
// numbers with createArcElements(); only those are stored.
class EllipseElement final : public ContainerElement
{
public:
    EllipseElement() = default;
    EllipseElement(Point center, float radius); // these two still without arcs
    EllipseElement(Point center, float angle, float width, float height);
    EllipseElement(const EllipseElement &other);

    static constexpr bool isKind(ElementType type) { return type == ElementType::Ellipse; }
    ElementType type() const override { return ElementType::Ellipse; }
    ElementPtr clone() const override { return std::make_shared<EllipseElement>(*this); }
    bool isValid() const override;
    bool canOffsetWithAngle() const override { return true; }
    bool isIntersectable() const override { return true; }
    void createArcElements(); // one for each quarter of a circle, eight for those of an ellipse
    void finalizeGeometry() override;

    float width() const { return _width; } // along its own x axis
    float height() const { return _height; }
    float angle() const { return _angle; } // radians
    void setWidth(float width) { _width = width, _dirty = true; }
    void setHeight(float height) { _height = height, _dirty = true; }
    void setAngle(float angle) { _angle = angle, _dirty = true; }
    void setRadius(float radius) { _width = _height = radius * 2, _dirty = true; }
    Point top() const { return onAxes(0, -0.5f); } // ends of the height
    Point bottom() const { return onAxes(0, 0.5f); }
    Point getPointAtAngle(double radians) const; // of the curve, from its own x axis
    bool isCircle(float tolerance) const; // false when it is deleted or invalid
    bool isATapHole(const EdgeStyleSetEntity &styles) const; // a small circle to drill or to leave rough

    void rotate(Point origin, double radians) override;
    void mirror() override;
    void flipVertical() override;
    using ContainerElement::offset;
    void offset(Point directionPoint, float distance) override;
    void offsetAndResize(float distance) override; // of the whole width and height
    void setEdgeStyle(int style) override;

    bool containsPoint(Point point) const override { return isOnAnyElement(point); } // on the outline
    bool isPointInside(Point point) const { return calculateNormalizedDistanceToOrigin(point) < 1; }
    double calculateNormalizedDistanceToOrigin(Point point) const; // 1 on the curve
    Points getIntersections(const Element &other, bool mustAlreadyIntersect) const override;
    Points findIntersectionsByLine(const LineElement &line) const override;
    // The first side is what lies between the crossings when one walks along the arcs. A tap hole is deleted.
    BisectResult bisect(const Element &line, const EdgeStyleSetEntity &styles) override;
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    bool isEquivalentTo(const Element &other) const override;

    void fields(FieldArchive &ar) override;
    QString toString() const override;

    std::optional<Polygon> boundingPolygon; // kept for whoever works it out
    float tolerance = 0.15875f; // at which its arcs meet

protected:
    void updateBoundingBox() override;
    void updateSnapPoints() override;

private:
    Point onAxes(float partOfWidth, float partOfHeight) const;
    void sortArcElementsCCW();

    float _angle = 0, _width = 0, _height = 0;
};

} // namespace vardel
