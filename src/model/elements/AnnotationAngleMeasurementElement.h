#pragma once

#include "model/elements/RoundElement.h"

namespace vardel {

// The angle at the origin from the direction of the start to that of the end, counter-clockwise.
class AnnotationAngleMeasurementElement final : public RoundElement<MeasurementElement>
{
public:
    AnnotationAngleMeasurementElement() = default;
    AnnotationAngleMeasurementElement(const AnnotationAngleMeasurementElement &other);

    static constexpr bool isKind(ElementType type) { return type == ElementType::AnnotationAngleMeasurement; }
    ElementType type() const override { return ElementType::AnnotationAngleMeasurement; }
    ElementPtr clone() const override { return std::make_shared<AnnotationAngleMeasurementElement>(*this); }

    float sweep() const;
    float angle() const; // measured, in degrees

    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    bool isEquivalentTo(const Element &other) const override;

    QString toString() const override;

protected:
    void updateBoundingBox() override;
};

} // namespace vardel
