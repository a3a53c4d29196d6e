/*
 * Passes geometry changes on to a list of child elements, so that the group moves, turns and flips
 * as one. The children are finalised first, since the box of the group is derived from theirs.
 * Searches for crossings and hits go the other way and gather the answers of the children.
 */
#include "model/elements/ContainerElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"
#include "model/elements/Lists.h"

namespace vardel {

using namespace geometry;

ContainerElement::ContainerElement(const ContainerElement &other)
    : Element(other)
    , _elements(cloneTree(other._elements))
{
    // The origin is part of what makes a container valid, and without it the box would not be
    // updated.
    _origin = other._origin;
}

void ContainerElement::finalizeGeometry()
{
    forEach(_elements, [](Element &element) { element.finalizeGeometry(); });
    Element::finalizeGeometry();
}

void ContainerElement::updateBoundingBox()
{
    // An empty container, or one without an origin, keeps its previous box.
    if (isValid())
        _boundingBox = boundingBoxOf(_elements);
}

void ContainerElement::rotate(Point origin, double radians)
{
    Element::rotate(origin, radians);
    forEach(_elements, [&](Element &element) { element.rotate(origin, radians); });
}

void ContainerElement::mirror()
{
    Element::mirror();
    forEach(_elements, [](Element &element) { element.mirror(); });
}

void ContainerElement::flipVertical()
{
    Element::flipVertical();
    forEach(_elements, [](Element &element) { element.flipVertical(); });
}

void ContainerElement::offset(float deltaX, float deltaY)
{
    for (Point *point : {&_start, &_mid, &_end, &_origin})
        *point = point->moved(deltaX, deltaY);
    forEach(_elements, [&](Element &element) { element.offset(deltaX, deltaY); });
    _dirty = true;
}

void ContainerElement::offset(Point direction, float distance)
{
    const auto [dx, dy] = getOffsetDeltas(_origin, direction, distance);
    // Ends in the plain shift, so the children get exactly the same deltas as the points of the
    // group.
    offset(dx, dy);
}

bool ContainerElement::isOnAnyElement(Point point) const
{
    return std::any_of(_elements.begin(), _elements.end(), [point](const ElementPtr &element) {
        return element->containsPoint(point);
    });
}

Points ContainerElement::getIntersections(const Element &other, bool mustAlreadyIntersect) const
{
    Points points;
    // Results are not made unique: a crossing at a corner shared by two children can appear twice.
    for (const ElementPtr &element : _elements)
        if (element->isIntersectable() && !element->isDeleted && element->isValid())
            for (Point point : element->getIntersections(other, mustAlreadyIntersect))
                points.push_back(point);
    return points;
}

std::vector<HitResult> ContainerElement::pointToElementInfo(const HitRequest &request)
{
    // If the request does not want the container as an element, the children may be hit singly,
    // with this container passed along.
    if (!request.operatesOnContainer() || !request.wants(DesignCommandInputTypes::Element))
        return request.operatesOnElement()
            ? vardel::pointToElementInfo(_elements, shared_from_this(), request)
            : std::vector<HitResult>();
    // Starts from the distance to the centre of the box and drops to that of the nearest child
    // hit. A point inside the box is a hit even when this exceeds the tolerance.
    double away = distance(request.pagePoint, _boundingBox.center());
    for (const ElementPtr &element : _elements)
        for (const HitResult &hit : element->pointToElementInfo(request))
            away = std::min(away, hit.distance);
    if (away > request.hitTolerance && !_boundingBox.containsPoint(request.pagePoint))
        return {};
    return {{shared_from_this(), away, ElementPointType::None, {}, {}, away}};
}

bool ContainerElement::isEquivalentTo(const Element &other) const
{
    return Element::isEquivalentTo(other)
        && areEquivalent(_elements, static_cast<const ContainerElement &>(other)._elements);
}

void ContainerElement::fields(FieldArchive &ar)
{
    Element::fields(ar);
    ar("elements", _elements);
}

QString ContainerElement::toString() const
{
    return QString("%1: %2, %3")
        .arg(Element::toString())
        .arg(_elements.size())
        .arg(uuid.toString(QUuid::WithoutBraces));
}

} // namespace vardel
