#include "model/outline/ShapeEdge.h"

#include "core/Geometry.h"

#include <stdexcept>

namespace vardel {

using namespace geometry;

ShapeEdge::ShapeEdge(ElementList elements)
    : elements(std::move(elements))
{
    finalizeGeometry();
}

void ShapeEdge::setStartAndEnd()
{
    if (elements.empty())
        throw std::invalid_argument("An edge without elements");
    const ElementPtr &first = elements.front(), &last = elements.back();
    if (elements.size() == 1) {
        // An outline runs clockwise, but arcs are kept counter-clockwise.
        const bool isForward = first->type() == ElementType::Line;
        _start = {first, isForward}, _end = {first, !isForward};
        return;
    }
    const double forward = roundToEven(distance(first->start(), last->end()), 4);
    const double backward = roundToEven(distance(first->end(), last->start()), 4);
    if (forward >= backward)
        _start = {first, true}, _end = {last, false};
    else
        _start = {last, true}, _end = {first, false};
}

void ShapeEdge::finalizeGeometry()
{
    if (!_start.element || !_end.element)
        setStartAndEnd();
    length = calculateLength();
    edgeStyle = elements.front()->edgeStyle;
}

ShapeEdge ShapeEdge::clone() const
{
    ElementList copies;
    for (const ElementPtr &element : elements)
        copies.push_back(element->clone());
    return ShapeEdge(std::move(copies));
}

void ShapeEdge::offset(float deltaX, float deltaY)
{
    for (const ElementPtr &element : elements)
        element->offset(deltaX, deltaY);
    setStartAndEnd();
}

void ShapeEdge::rotate(float radians)
{
    const Point origin = start();
    for (const ElementPtr &element : elements)
        element->rotate(origin, radians);
}

double ShapeEdge::angleRadians() const
{
    return roundToEven(float(start().radiansTo(end())), 4);
}

double ShapeEdge::includedAngle(const ShapeEdge &other) const
{
    const double between = findRadiansBetweenTwoLines(start(), end(), other.start(), other.end());
    return between < 0 ? -between : between > kPi && between < kTwoPi ? between - kPi : between;
}

bool ShapeEdge::isPointOnEdge(Point point) const
{
    return point.isValid() && std::any_of(elements.begin(), elements.end(), [point](const ElementPtr &e) {
               return e->containsPoint(point);
           });
}

bool ShapeEdge::isPointCloseToEdge(Point point, float tolerance) const
{
    return point.isValid() && std::any_of(elements.begin(), elements.end(), [&](const ElementPtr &e) {
               return point.closeTo(e->start(), tolerance) || point.closeTo(e->end(), tolerance)
                   || isPointVeryCloseToLine(e->start(), e->end(), point, tolerance);
           });
}

ElementPtr ShapeEdge::returnElementWithTwoIntersections(Point first, Point second) const
{
    for (const ElementPtr &element : elements)
        if (isInside(first, element->start(), element->end())
            && isInside(second, element->start(), element->end()))
            return element;
    return {};
}

QString ShapeEdge::toString() const
{
    return QString("ShapeEdge %1 %2 %3 %4")
        .arg(edgeStyle)
        .arg(uuid.toString(QUuid::WithoutBraces), start().toString(), end().toString());
}

} // namespace vardel
