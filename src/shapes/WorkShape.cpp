/*
 * Keeps the elements of a shape and the vertices at their ends in step, and turns the shape. All
 * ways of adding go through addElement, which refuses dead elements and known identities. Vertices
 * can be added one by one but not taken out, so removing and rotating build the set anew from the
 * elements. As the lists share elements, rotation first gathers them so that each is turned once.
 */
#include "shapes/WorkShape.h"

#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"

#include <set>

namespace vardel {

static VertexSet verticesOf(const ElementList &elements)
{
    VertexSet vertices;
    for (const ElementPtr &element : elements) {
        vertices.add(Vertex(element->start()));
        vertices.add(Vertex(element->end()));
    }
    return vertices;
}

bool WorkShape::hasElement(const Element &element) const
{
    // Compares identities, not objects: another object with the same uuid counts as present.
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
        // Each further seam replaces the id, so the last one added determines it.
        if (isASeam(*element))
            splitSeamedShapeUuid = QUuid::createUuid().toString(QUuid::WithoutBraces);
    }
    // Done for a listed element too, whose ends may lie elsewhere by now. An end near a known
    // vertex adds nothing.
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

void WorkShape::setAllEdgeStyle(int edgeStyle)
{
    for (const ElementPtr &element : elements)
        element->setEdgeStyle(edgeStyle);
}

void WorkShape::mergeShape(const WorkShape &other)
{
    // The elements are shared, not copied, and the other shape keeps its list.
    if (&other != this)
        addElements(other.elements);
}

void WorkShape::removeElement(const Element &element)
{
    std::erase_if(elements, [&](const ElementPtr &member) { return member->uuid == element.uuid; });
    vertices = verticesOf(elements);
}

Rect WorkShape::boundary() const
{
    return boundingBoxOf(elements);
}

Rect WorkShape::unfinishedBoundary() const
{
    return boundingBoxOf(unfinishedOutline);
}

// The lists share their elements.
static void rotateAll(std::initializer_list<const ElementList *> lists, Point center, double radians)
{
    // An element in two lists would otherwise turn twice, by 180 degrees instead of 90.
    std::set<ElementPtr> all;
    for (const ElementList *list : lists)
        all.insert(list->begin(), list->end());
    for (const ElementPtr &element : all) {
        element->rotate(center, radians);
        element->finalizeGeometry();
    }
}

void WorkShape::layoutRotate(double radians)
{
    // The centre is that of all elements, taken before anything moves. The bounding polygon and
    // the vertices are not updated here.
    rotateAll({&finishedOutline, &nonOutlineElements, &unfinishedOutline}, boundary().center(), radians);
}

void WorkShape::rotate(Point center, double radians)
{
    if (!center.isValid())
        return;
    rotateAll(
        {&elements, &finishedOutline, &unfinishedOutline, &finishedCutouts, &unfinishedCutouts,
         &nonOutlineElements},
        center, radians);
    // The polygon has points of its own, which don't follow the elements.
    if (!boundingPolygon.points().empty())
        boundingPolygon.rotate(center, radians);
    vertices = verticesOf(elements);
}

} // namespace vardel
