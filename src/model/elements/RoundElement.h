#pragma once

#include "model/elements/MeasurementElement.h"

namespace vardel {

// Goes round the origin from start to end with growing angle: what an arc and a measured angle have in
// common. The middle lies half way.
template <class Base> class RoundElement : public Base
{
public:
    void finalizeGeometry() override;

    float radius() const { return _radius; }
    void setRadius(float radius) { _radius = radius, _dirty = true; }
    float angleStart() const { return _angleStart; } // 0 to 2 pi
    float angleEnd() const { return _angleEnd; }
    bool isLargeArc() const { return _isLargeArc; } // more than half a circle
    bool isAngleBetweenStartAndEndAngles(double angle) const;

    void swapStartAndEnd();
    void calculateAngles();
    bool checkIfLargeArc() const;

    void rotate(Point origin, double radians) override;
    void mirror() override;
    void flipVertical() override;
    double shortestDistanceToPoint(Point point) const override; // from the curve, within the angle

    void fields(FieldArchive &ar) override;

protected:
    RoundElement() = default;
    RoundElement(const RoundElement &other); // not finalised yet

    float angleOf(Point point) const; // seen from the centre, 0 to 2 pi
    Point pointAt(double angle) const;

    using Base::_dirty, Base::_end, Base::_mid, Base::_origin, Base::_start;
    float _radius = 0, _angleStart = 0, _angleEnd = 0;
    bool _isLargeArc = false;
};

extern template class RoundElement<Element>;
extern template class RoundElement<MeasurementElement>;

} // namespace vardel
