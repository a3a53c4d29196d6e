/*
 * Treats a run of lines and arcs as one side of a shape. setStartAndEnd() picks the outermost ends
 * and keeps each as an element with a flag, so start() and end() read live coordinates and follow
 * the elements when they move. The constructor finalises at once; whoever fills the list later
 * must call finalizeGeometry() before reading the ends, length or style. The angle and hit tests
 * work on the elements as they stand at the time of the call.
 */
#include "model/outline/ShapeEdge.h"

#include "core/Geometry.h"
#include "model/elements/LineElement.h"
#include "model/elements/SeamLineElement.h"
#include "model/outline/ShapeBuilderException.h"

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
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_InternalError_TooFewElementsForEdge",
             .detailedError = "SetStartAndEnd: edge element count < 1: edgeElementCount: 0"});
    const ElementPtr &first = elements.front(), &last = elements.back();
    const bool isLine = first->type() == ElementType::Line;
    if (elements.size() == 1) {
        // An outline runs clockwise, but arcs are kept counter-clockwise.
        _start = {first, isLine}, _end = {first, !isLine};
        return;
    }
    // The outer end is the one farther from the neighbour's nearest end; on a tie it is the
    // element's start.
    const auto awayFrom = [](const Element &neighbour, const ElementPtr &element) {
        const auto away = [&](Point end) {
            return std::min(end.distance(neighbour.start()), end.distance(neighbour.end()));
        };
        return End{element, away(element->start()) >= away(element->end())};
    };
    const auto apart
        = [](const End &a, const End &b) { return roundToEven(a.point().distance(b.point()), 4); };
    _start = awayFrom(*elements[1], first);
    _end = awayFrom(*elements[elements.size() - 2], last);
    const End innerStart{last, !_end.isStart}, innerEnd{first, !_start.isStart};
    // A square of side 10 from (0,0) by (0,10), (10,10) and (10,0) back has both outer ends at
    // (0,0), 0 apart. The inner ones, (10,0) and (0,10), are 14.1 apart, so they become start and
    // end.
    if (apart(_start, _end) < apart(innerStart, innerEnd))
        _start = innerStart, _end = innerEnd; // an edge that closes on itself
    else if (isLine && !_start.isStart)
        swapStartAndEnd(); // its lines run the other way
}

void ShapeEdge::finalizeGeometry()
{
    // Ends already found are kept. On first use an empty list throws here, before front() is read.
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
    // Copied first, since start() reads an element that the loop turns.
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
    // A negative angle loses its sign, and one between pi and two pi is reduced by pi: 4.0 becomes
    // about 0.858.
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
    for (const ElementPtr &element : elements) {
        const auto *seam = as<SeamLineElement>(element);
        const ElementPtr part = seam ? seam->longLine() : element;
        if (part && isInside(first, part->start(), part->end())
            && isInside(second, part->start(), part->end()))
            return part;
    }
    return {};
}

QString ShapeEdge::toString() const
{
    return QString("ShapeEdge %1 %2 %3 %4")
        .arg(edgeStyle)
        .arg(uuid.toString(QUuid::WithoutBraces), start().toString(), end().toString());
}

} // namespace vardel
