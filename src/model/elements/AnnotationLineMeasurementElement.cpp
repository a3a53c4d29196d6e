/*
 * Keeps a measured line's box, middle and hits in step with its two ends. The copy constructor
 * sets the ends and then finalises. The box and the middle derive from the ends alone, so an
 * invalid line leaves both as they were.
 */
#include "model/elements/AnnotationLineMeasurementElement.h"

#include "core/Geometry.h"

namespace vardel {

using namespace geometry;

AnnotationLineMeasurementElement::AnnotationLineMeasurementElement(
    const AnnotationLineMeasurementElement &other)
    : MeasurementElement(other)
{
    _start = other._start, _end = other._end;
    finalizeGeometry();
}

void AnnotationLineMeasurementElement::updateBoundingBox()
{
    if (!isValid())
        return;
    _boundingBox = calculateRectangleByPoints(boundingBoxCornerPoints());
    _origin = _mid = midPoint(_start, _end);
}

void AnnotationLineMeasurementElement::mirror()
{
    Element::mirror();
    // Swapped after the base has mirrored, so the former end now serves as the start.
    std::swap(_start, _end);
}

std::vector<HitResult> AnnotationLineMeasurementElement::pointToElementInfo(const HitRequest &request)
{
    std::vector<HitResult> hits;
    if (isDeleted || !isValid())
        return hits;
    const double away = geometry::shortestDistanceToPoint(_start, _end, request.pagePoint);
    // A point within the box hits the origin however far it is from the line. Close to the line it
    // yields a second hit as well.
    if (isPointInPolygon(boundingBoxCornerPoints(), request.pagePoint))
        hits.push_back({shared_from_this(), away, ElementPointType::Origin, _origin, {}, away});
    if (away <= request.hitTolerance)
        hits.push_back({shared_from_this(), away, ElementPointType::None, {}, {}, away});
    return hits;
}

QString AnnotationLineMeasurementElement::toString() const
{
    return QString("%1: %2, %3, %4")
        .arg(Element::toString(), _start.toString(), _end.toString(), uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
