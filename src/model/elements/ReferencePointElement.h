#pragma once

#include "model/elements/Element.h"

namespace vardel {

// A position worth keeping: a corner of an appliance, the middle of a drain.
class ReferencePointElement : public Element
{
public:
    static constexpr float kDiameter = 10; // of the mark, in page centimetres

    ReferencePointElement() = default;
    explicit ReferencePointElement(Point origin);
    ReferencePointElement(const ReferencePointElement &other); // without its edge style

    static constexpr bool isKind(ElementType type)
    {
        return type == ElementType::ReferencePoint || type == ElementType::CapturedPoint;
    }
    ElementType type() const override { return ElementType::ReferencePoint; }
    ElementPtr clone() const override { return std::make_shared<ReferencePointElement>(*this); }
    bool isValid() const override { return _origin.isValid(); }

    using Element::offset;
    void offset(float deltaX, float deltaY) override;
    void offset(Point directionPoint, float distance) override;
    void extendFromOrigin(float length, float radians);

    bool containsPoint(Point point) const override;
    double shortestDistanceToPoint(Point point) const override { return point.distance(_origin); }
    std::vector<HitResult> pointToElementInfo(const HitRequest &request) override;
    QString toString() const override;

protected:
    void updateBoundingBox() override;
    void updateSnapPoints() override { _snapPoints = {_origin}; }
};

} // namespace vardel
