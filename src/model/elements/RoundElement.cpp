/*
 * Derives the angles, the middle and the large-arc flag of a curve from its origin, start, end and
 * radius. finalizeGeometry does this in a fixed order: the middle needs the angles, and the flag
 * needs the middle. Swapping the ends or rotating refreshes the angles at once, because hit
 * distances and angle tests read them directly.
 */
#include "model/elements/RoundElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"

namespace vardel {

using namespace geometry;

template <class Base>
RoundElement<Base>::RoundElement(const RoundElement &other)
    : Base(other)
    , _radius(other._radius)
{
    // The radius comes along, but angles and the large-arc flag begin at 0 and false until
    // finalizeGeometry works them out.
    _origin = other._origin, _start = other._start, _end = other._end;
    this->edgeStyle = other.edgeStyle;
}

template <class Base> float RoundElement<Base>::angleOf(Point point) const
{
    return float(normalizeAngleRadians(_origin.radiansTo(point)));
}

template <class Base> Point RoundElement<Base>::pointAt(double angle) const
{
    return pointFromAngleDistance(_origin, float(angle), _radius);
}

template <class Base> void RoundElement<Base>::finalizeGeometry()
{
    if (!this->isValid() || !_origin.isValid()) {
        _radius = _angleStart = _angleEnd = 0;
        _origin = {0, 0};
        _isLargeArc = false;
        this->updateBoundingBox();
        _dirty = true;
        return;
    }
    calculateAngles();
    _mid = pointAt(findMidAngle(_angleStart, _angleEnd));
    _isLargeArc = checkIfLargeArc();
    Base::finalizeGeometry();
}

template <class Base> void RoundElement<Base>::calculateAngles()
{
    if (!this->isValid() || !_origin.isValid())
        return;
    _angleStart = angleOf(_start);
    _angleEnd = angleOf(_end);
}

template <class Base> bool RoundElement<Base>::checkIfLargeArc() const
{
    if (!_mid.isValid())
        return false;
    // The arc's height over its chord. With radius 10 a quarter circle gives about 2.9, a half 10
    // and three quarters about 17.1. The tolerance keeps rounding from making a half circle large.
    const double height = distance(midPoint(_start, _end), _mid);
    return !isEqual(height, double(_radius), kDoubleEqualityTolerance) && height > _radius;
}

template <class Base> bool RoundElement<Base>::isAngleBetweenStartAndEndAngles(double angle) const
{
    // The curve passes angle 0: from 6.0 to 0.5 it holds 6.2 and 0.3, but not 3. Equal start and
    // end angles hold nothing.
    if (_angleStart > _angleEnd)
        return angle >= _angleStart || angle <= _angleEnd;
    return _angleStart < _angleEnd && _angleStart <= angle && angle <= _angleEnd;
}

template <class Base> void RoundElement<Base>::swapStartAndEnd()
{
    std::swap(_start, _end);
    _dirty = true;
    calculateAngles();
}

template <class Base> void RoundElement<Base>::rotate(Point origin, double radians)
{
    Base::rotate(origin, radians);
    calculateAngles();
}

template <class Base> void RoundElement<Base>::mirror()
{
    Base::mirror();
    swapStartAndEnd(); // a reflection turns the direction round
}

template <class Base> void RoundElement<Base>::flipVertical()
{
    Base::flipVertical();
    swapStartAndEnd();
}

template <class Base> double RoundElement<Base>::shortestDistanceToPoint(Point point) const
{
    // Beyond the ends the result is the largest double, not the distance to the nearer end, so a
    // search for the nearest element passes over it.
    return isAngleBetweenStartAndEndAngles(angleOf(point)) ? std::abs(distance(point, _origin) - _radius)
                                                           : std::numeric_limits<double>::max();
}

template <class Base> void RoundElement<Base>::fields(FieldArchive &ar)
{
    Base::fields(ar);
    ar("radius", _radius);
}

template class RoundElement<Element>;
template class RoundElement<MeasurementElement>;

} // namespace vardel
