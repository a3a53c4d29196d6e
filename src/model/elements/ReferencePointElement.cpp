/*
 * Implements a single marked point on the page, held entirely in _origin. Each way of moving it
 * ends in the offset by two deltas, which sets a new origin. Hit tests offer it as an element, as
 * a snap point or as both.
 */
#include "model/elements/ReferencePointElement.h"

#include "core/Geometry.h"

namespace vardel {

using namespace geometry;

ReferencePointElement::ReferencePointElement(Point origin)
{
    setOrigin(origin);
    finalizeGeometry();
}

ReferencePointElement::ReferencePointElement(const ReferencePointElement &other)
    : Element(other)
{
    _origin = other._origin;
    finalizeGeometry();
}

void ReferencePointElement::offset(float deltaX, float deltaY)
{
    setOrigin(_origin.moved(deltaX, deltaY));
}

void ReferencePointElement::offset(Point direction, float distance)
{
    const auto [dx, dy] = getOffsetDeltas(_origin, direction, distance);
    offset(dx, dy);
}

// The point has no length to extend, so it moves by that distance at the given angle.
void ReferencePointElement::extendFromOrigin(float length, float radians)
{
    offset(std::cos(radians) * length, std::sin(radians) * length);
}

bool ReferencePointElement::containsPoint(Point point) const
{
    return point.closeTo(_origin, kPointDistanceEqualityTolerance);
}

// A square of side kDiameter centred on the origin; an invalid point keeps its former box.
void ReferencePointElement::updateBoundingBox()
{
    constexpr float half = kDiameter / 2;
    if (isValid())
        _boundingBox = {_origin.y - half, _origin.x - half, _origin.y + half, _origin.x + half};
}

std::vector<HitResult> ReferencePointElement::pointToElementInfo(const HitRequest &request)
{
    constexpr float kEasierThanLines = 0.85f;
    std::vector<HitResult> hits;
    // Distances are shrunk to 85 percent so that the point wins over a line equally far away. With
    // a tolerance of 50 it can be hit from about 58.8, and the results carry the shrunken value.
    const double away = float(shortestDistanceToPoint(request.pagePoint)) * kEasierThanLines;
    if (away > request.hitTolerance)
        return hits;
    if (request.wants(DesignCommandInputTypes::Element))
        hits.push_back({shared_from_this(), away, ElementPointType::None, {}, {}, away});
    if (request.wants(DesignCommandInputTypes::SnapPoint))
        hits.push_back({shared_from_this(), away, ElementPointType::Origin, _origin, {}, away});
    return hits;
}

QString ReferencePointElement::toString() const
{
    return QString("%1: %2, %3")
        .arg(Element::toString(), _origin.toString(), uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
