/*
 * Sorts elements into shapes by where they end. A VertexMap gathers the elements that share a
 * vertex, and each vertex then hands its elements to the earliest shape with an end near it, or
 * starts a new shape. A second pass merges shapes that touch, following the ends of whatever a
 * shape gains until nothing more is near. Shapes are known by their index all the while, so
 * emptied slots are dropped at the very end.
 */
#include "shapes/Grouping.h"

#include <set>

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

// The index is stored before its entry is pushed, so the two steps belong together. The reference
// holds until a later call adds an entry, as the vector may then move.
VertexMap::Entry &VertexMap::at(Vertex vertex)
{
    const auto [place, isNew] = _places.try_emplace(vertex, _entries.size());
    if (isNew)
        _entries.push_back({vertex, {}});
    return _entries[place->second];
}

// A place without elements so far gets the whole list. Elsewhere an element is added if it is not
// there yet, so merging the same elements again changes nothing.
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

namespace {

std::array<Vertex, 2> endsOf(const Element &element)
{
    return {Vertex(element.start()), Vertex(element.end())};
}

// Finds shapes by the places where their elements end.
class ShapeFinder
{
public:
    // By each of their ends: of those that lie near each other the shape itself knows only the first.
    void add(const WorkShape &shape, size_t place, size_t firstElement = 0)
    {
        for (size_t i = firstElement; i < shape.elements.size(); ++i)
            for (const Vertex vertex : endsOf(*shape.elements[i])) {
                _places.add(vertex.x, vertex.y, _ends.size());
                _ends.push_back({vertex, place});
            }
    }
    template <class F> void forEachNear(Vertex vertex, F f) const
    {
        _places.forEachNear(vertex.x, vertex.y, Vertex::kNear, [&](size_t i) {
            if (_ends[i].vertex.isNear(vertex))
                f(_ends[i].shape);
        });
    }

private:
    struct End {
        Vertex vertex;
        size_t shape;
    };
    std::vector<End> _ends;
    CellIndex _places;
};

} // namespace

void buildShapesFromElementList(
    WorkShapes &shapes, const ElementList &elements, VertexMap &map, const BuildContext &context)
{
    if (elements.empty())
        return;
    map.merge(VertexMap(elements));
    ShapeFinder finder;
    for (size_t i = 0; i < shapes.size(); ++i)
        finder.add(*shapes[i], i);
    for (const auto &[vertex, touching] : map.entries()) {
        size_t first = shapes.size();
        // The lowest index wins in whatever order the finder reports them; shapes.size() stands
        // for none found.
        finder.forEachNear(vertex, [&](size_t shape) { first = std::min(first, shape); });
        if (first == shapes.size())
            shapes.push_back(std::make_shared<WorkShape>(context));
        // What addElements appends starts at this index, so just the new ends are registered.
        const size_t known = shapes[first]->elements.size();
        shapes[first]->addElements(touching);
        finder.add(*shapes[first], first, known);
    }
    // The earlier shape takes in the later ones, the first of them first, and then what touches what it got.
    for (size_t i = 0; i < shapes.size(); ++i) {
        std::set<size_t> touching;
        // The count of searched elements outlives a merge, so the next round looks at what was
        // gained and not at everything again.
        for (size_t seen = 0; shapes[i];) {
            for (; seen < shapes[i]->elements.size(); ++seen)
                for (const Vertex vertex : endsOf(*shapes[i]->elements[seen]))
                    finder.forEachNear(vertex, [&](size_t other) {
                        if (other > i && shapes[other])
                            touching.insert(other);
                    });
            if (touching.empty())
                break;
            // The slot stays behind as null, because removing it here would shift the indices that
            // the finder holds.
            const WorkShapePtr other
                = std::exchange(shapes[touching.extract(touching.begin()).value()], nullptr);
            shapes[i]->mergeShape(*other);
        }
    }
    std::erase(shapes, nullptr);
}

WorkShapes buildShapesFromElementList(const ElementList &elements, const BuildContext &context)
{
    WorkShapes shapes;
    VertexMap map;
    buildShapesFromElementList(shapes, elements, map, context);
    return shapes;
}

} // namespace vardel
