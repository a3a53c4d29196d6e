#pragma once

#include "model/elements/MeasurementElement.h"

namespace vardel {

// The angle at the origin from the direction of the start to that of the end, counter-clockwise.
class AnnotationAngleMeasurementElement final : public MeasurementElement
{
public:
    AnnotationAngleMeasurementElement() = default;
    AnnotationAngleMeasurementElement(const AnnotationAngleMeasurementElement &other);

    static constexpr bool isKind(ElementType type) { return type == ElementType::AnnotationAngleMeasurement; }
    ElementType type() const override { return ElementType::AnnotationAngleMeasurement; }
    ElementPtr clone() const override { return std::make_shared<AnnotationAngleMeasurementElement>(*this); }
    void finalizeGeometry() override;

    float radius() const { return _radius; } // of the arc that shows it
    void setRadius(float radius) { _radius = radius, _dirty = true; }
    float angleStart() const { return _angleStart; } // radians, 0 to 2 pi
    float angleEnd() const { return _angleEnd; }
    float sweep() const;
    float angle() const; // measured, in degrees
    bool isLargeArc() const { return _isLargeArc; }
    void swapStartAndEnd();

    void rotate(Point origin, double radians) override;
    void mirror() override;
    void flipVertical() override;
    double shortestDistanceToPoint(Point point) const override; // from the arc, within the angle
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    bool isEquivalentTo(const Element &other) const override;

    void fields(FieldArchive &ar) override;
    QString toString() const override;

protected:
    void updateBoundingBox() override;

private:
    void calculateAngles();

    float _radius = 0, _angleStart = 0, _angleEnd = 0;
    bool _isLargeArc = false;
};

} // namespace vardel
