#include "shapes/WorkShape.h"

#include "model/outline/EdgeStyleQueries.h"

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

void WorkShape::mergeShape(const WorkShape &other)
{
    if (&other != this)
        addElements(other.elements);
}

} // namespace vardel
