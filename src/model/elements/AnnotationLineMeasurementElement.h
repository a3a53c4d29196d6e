/*
 * Declares a measurement that is held by its two ends, with the middle and the box derived from
 * them.
 */
#pragma once

#include "model/elements/MeasurementElement.h"

namespace vardel {

// The distance between two points.
class AnnotationLineMeasurementElement final : public MeasurementElement
{
public:
    AnnotationLineMeasurementElement() = default;
    AnnotationLineMeasurementElement(const AnnotationLineMeasurementElement &other); // without its edge style

    static constexpr bool isKind(ElementType type) { return type == ElementType::AnnotationLineMeasurement; }
    ElementType type() const override { return ElementType::AnnotationLineMeasurement; }
    // Goes through the copy constructor, so a clone lacks whatever that leaves out. A field added
    // to the class must be considered there too.
    ElementPtr clone() const override { return std::make_shared<AnnotationLineMeasurementElement>(*this); }

    void mirror() override;
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    QString toString() const override;

protected:
    void updateBoundingBox() override;
};

} // namespace vardel
