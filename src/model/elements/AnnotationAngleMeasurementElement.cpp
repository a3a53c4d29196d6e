#include "model/elements/AnnotationAngleMeasurementElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"

namespace vardel {

using namespace geometry;

AnnotationAngleMeasurementElement::AnnotationAngleMeasurementElement(
    const AnnotationAngleMeasurementElement &other)
    : MeasurementElement(other)
    , _radius(other._radius)
{
    _origin = other._origin, _start = other._start, _end = other._end;
    edgeStyle = other.edgeStyle;
    finalizeGeometry();
}

void AnnotationAngleMeasurementElement::calculateAngles()
{
    if (!isValid() || !_origin.isValid())
        return;
    _angleStart = float(normalizeAngleRadians(_origin.radiansTo(_start)));
    _angleEnd = float(normalizeAngleRadians(_origin.radiansTo(_end)));
}

void AnnotationAngleMeasurementElement::finalizeGeometry()
{
    if (!isValid() || !_origin.isValid()) {
        _radius = _angleStart = _angleEnd = 0;
        _origin = {0, 0};
        _isLargeArc = false;
        updateBoundingBox();
        _dirty = true;
        return;
    }
    calculateAngles();
    _mid = pointFromAngleDistance(_origin, findMidAngle(_angleStart, _angleEnd), _radius);
    const double height = distance(midPoint(_start, _end), _mid);
    _isLargeArc = !isEqual(height, double(_radius), kDoubleEqualityTolerance) && height > _radius;
    Element::finalizeGeometry();
}

void AnnotationAngleMeasurementElement::updateBoundingBox()
{
    if (isValid() && _mid.isValid()) {
        _boundingBox.setMinMax();
        _boundingBox.adjustRectangle(Points{_start, _end, _mid});
        return;
    }
    for (Point point : {_mid, _end, _start})
        if (point.isValid()) {
            _boundingBox = {point.y - 5, point.x - 5, point.y + 5, point.x + 5};
            return;
        }
}

float AnnotationAngleMeasurementElement::sweep() const
{
    return float(normalizeAngleRadians(std::abs(_angleEnd + kTwoPi - _angleStart)));
}

float AnnotationAngleMeasurementElement::angle() const
{
    return float(radiansToDegrees(sweep()));
}

void AnnotationAngleMeasurementElement::swapStartAndEnd()
{
    std::swap(_start, _end);
    _dirty = true;
    calculateAngles();
}

void AnnotationAngleMeasurementElement::rotate(Point origin, double radians)
{
    Element::rotate(origin, radians);
    calculateAngles();
}

void AnnotationAngleMeasurementElement::mirror()
{
    Element::mirror();
    swapStartAndEnd(); // a reflection turns the direction round
}

void AnnotationAngleMeasurementElement::flipVertical()
{
    Element::flipVertical();
    swapStartAndEnd();
}

double AnnotationAngleMeasurementElement::shortestDistanceToPoint(Point point) const
{
    const float angle = float(normalizeAngleRadians(_origin.radiansTo(point)));
    const bool isWithin = _angleStart > _angleEnd
        ? angle >= _angleStart || angle <= _angleEnd
        : _angleStart < _angleEnd && _angleStart <= angle && angle <= _angleEnd;
    return isWithin ? std::abs(distance(point, _origin) - _radius) : std::numeric_limits<double>::max();
}

std::vector<HitResult> AnnotationAngleMeasurementElement::pointToElementInfo(const HitRequest &request)
{
    const double away = shortestDistanceToPoint(request.pagePoint);
    if (isDeleted || !isValid() || away > request.hitTolerance)
        return {};
    return {{shared_from_this(), away, ElementPointType::Unknown, {}, {}, away}};
}

bool AnnotationAngleMeasurementElement::isEquivalentTo(const Element &other) const
{
    return Element::isEquivalentTo(other)
        && isEqual(
               _radius, static_cast<const AnnotationAngleMeasurementElement &>(other)._radius,
               kEqualityTolerance);
}

void AnnotationAngleMeasurementElement::fields(FieldArchive &ar)
{
    Element::fields(ar);
    ar("radius", _radius);
}

QString AnnotationAngleMeasurementElement::toString() const
{
    return QString("%1: %2, %3, %4, %5R, %6")
        .arg(Element::toString(), _start.toString(), _end.toString())
        .arg(angle())
        .arg(_radius)
        .arg(uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
