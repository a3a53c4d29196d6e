/*
 * Works out the bounding box, the size and the hits of an angle mark, and compares such marks.
 * Angles are kept in radians; sweep() brings their difference into one turn and angle() gives it
 * in degrees.
 */
#include "model/elements/AnnotationAngleMeasurementElement.h"

#include "core/Geometry.h"

namespace vardel {

using namespace geometry;

AnnotationAngleMeasurementElement::AnnotationAngleMeasurementElement(
    const AnnotationAngleMeasurementElement &other)
    : RoundElement(other)
{
    finalizeGeometry();
}

void AnnotationAngleMeasurementElement::updateBoundingBox()
{
    if (isValid() && _mid.isValid()) {
        _boundingBox.setMinMax();
        _boundingBox.adjustRectangle(Points{_start, _end, _mid});
        return;
    }
    // An unfinished mark gets a box of 10 by 10 around the first valid point, so a middle at
    // (20,30) gives x 15 to 25 and y 25 to 35. Without a valid point the old box stays.
    for (Point point : {_mid, _end, _start})
        if (point.isValid()) {
            _boundingBox = {point.y - 5, point.x - 5, point.y + 5, point.x + 5};
            return;
        }
}

float AnnotationAngleMeasurementElement::sweep() const
{
    // The added turn serves marks that pass zero: from 350 to 10 degrees, 10 + 360 - 350 gives 20.
    return float(normalizeAngleRadians(std::abs(_angleEnd + kTwoPi - _angleStart)));
}

float AnnotationAngleMeasurementElement::angle() const
{
    return float(radiansToDegrees(sweep()));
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
    // The cast is reached only once the base comparison has agreed.
    return Element::isEquivalentTo(other)
        && isEqual(
               _radius, static_cast<const AnnotationAngleMeasurementElement &>(other)._radius,
               kEqualityTolerance);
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
