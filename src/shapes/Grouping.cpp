#include "shapes/Grouping.h"

namespace vardel {

VertexMap::VertexMap(const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        const ElementType type = element->type();
        if (type != ElementType::Line && type != ElementType::Arc && type != ElementType::SeamLine)
            continue;
        at(Vertex(element->start())).elements.push_back(element);
        at(Vertex(element->end())).elements.push_back(element);
    }
}

VertexMap::Entry &VertexMap::at(Vertex vertex)
{
    const auto [place, isNew] = _places.try_emplace(vertex, _entries.size());
    if (isNew)
        _entries.push_back({vertex, {}});
    return _entries[place->second];
}

void VertexMap::merge(const VertexMap &other)
{
    for (const Entry &entry : other._entries) {
        ElementList &mine = at(entry.vertex).elements;
        if (mine.empty())
            mine = entry.elements;
        else
            for (const ElementPtr &element : entry.elements)
                if (!contains(mine, element))
                    mine.push_back(element);
    }
}

const VertexMap::Entry *VertexMap::find(Point point) const
{
    const auto place = _places.find(Vertex(point));
    return place == _places.end() ? nullptr : &_entries[place->second];
}

void buildShapesFromElementList(
    WorkShapes &shapes, const ElementList &elements, VertexMap &map, const BuildContext &context)
{
    if (elements.empty())
        return;
    map.merge(VertexMap(elements));
    for (const auto &[vertex, touching] : map.entries()) {
        auto shape = std::find_if(shapes.begin(), shapes.end(), [v = vertex](const WorkShapePtr &s) {
            return s->vertices.hasNear(v);
        });
        if (shape == shapes.end())
            shape = shapes.insert(shape, std::make_shared<WorkShape>(context));
        (*shape)->addElements(touching);
    }
    // The earlier shape takes in the later one, and then perhaps more that touches what it got.
    for (size_t i = 0; i < shapes.size(); ++i)
        for (size_t other = i + 1; other < shapes.size();) {
            if (!shapes[i]->containVertexFromShape(*shapes[other])) {
                ++other;
                continue;
            }
            shapes[i]->mergeShape(*shapes[other]);
            shapes.erase(shapes.begin() + other);
            other = i + 1;
        }
}

WorkShapes buildShapesFromElementList(const ElementList &elements, const BuildContext &context)
{
    WorkShapes shapes;
    VertexMap map;
    buildShapesFromElementList(shapes, elements, map, context);
    return shapes;
}

} // namespace vardel
