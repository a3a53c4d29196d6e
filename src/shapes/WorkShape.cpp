#include "shapes/WorkShape.h"

#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Enclosure.h"

namespace vardel {

bool WorkShape::hasElement(const Element &element) const
{
    return isLive(element) && std::any_of(elements.begin(), elements.end(), [&](const ElementPtr &member) {
               return member->uuid == element.uuid;
           });
}

void WorkShape::addElement(const ElementPtr &element)
{
    if (!isLive(*element))
        return;
    if (!hasElement(*element)) {
        elements.push_back(element);
        if (isASeam(*element))
            splitSeamedShapeUuid = QUuid::createUuid().toString(QUuid::WithoutBraces);
    }
    vertices.add(Vertex(element->start()));
    vertices.add(Vertex(element->end()));
}

void WorkShape::addElements(const ElementList &list)
{
    for (const ElementPtr &element : list)
        addElement(element);
}

void WorkShape::addElementClones(const ElementList &list)
{
    for (const ElementPtr &element : list)
        addElement(element->clone());
}

void WorkShape::mergeShape(const WorkShape &other)
{
    if (&other != this)
        addElements(other.elements);
}

bool WorkShape::containVertexFromShape(const WorkShape &other) const
{
    const auto &theirs = other.vertices.vertices();
    return &other != this
        && std::any_of(theirs.begin(), theirs.end(), [this](Vertex v) { return vertices.hasNear(v); });
}

static void finalizeAll(const ElementList &elements)
{
    forEach(elements, [](Element &element) { element.finalizeGeometry(); });
}

void WorkShape::calcBoundary()
{
    finalizeAll(elements);
    boundary = boundingBoxOf(elements);
}

void WorkShape::calcUnfinishedBoundary()
{
    finalizeAll(elements);
    boundary = boundingBoxOf(unfinishedOutline);
}

void WorkShape::setAllEdgeStyle(int edgeStyle)
{
    forEach(elements, [=](Element &element) { element.setEdgeStyle(edgeStyle); });
}

static void rotateAll(const ElementList &elements, Point center, double radians)
{
    forEach(elements, [=](Element &element) { element.rotate(center, radians); });
}

void WorkShape::rotate(Point center, double radians)
{
    if (!center.isValid())
        return;
    rotateAll(elements, center, radians);
    rotateAll(nonOutlineElements, center, radians);
    calcBoundary();
}

void WorkShape::layoutRotate(double radians)
{
    const Point center = boundary.center();
    for (const ElementList *list : {&finishedOutline, &nonOutlineElements, &unfinishedOutline})
        rotateAll(*list, center, radians);
    calcBoundary();
}

void WorkShape::addNonOutlineElementsToShape(const ElementList &list)
{
    calcBoundary();
    for (const ElementPtr &element : list)
        if (elementIsEnclosedBy(*element, boundingPolygon))
            nonOutlineElements.push_back(element);
}

void WorkShape::workFinalizeGeometry()
{
    if (!finishedOutline.empty())
        boundingPolygon = createPolygonFromClockwiseOutline(finishedOutline).value_or(Polygon());
    calcBoundary();
}

} // namespace vardel
