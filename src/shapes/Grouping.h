#pragma once

#include "shapes/WorkShape.h"

namespace vardel {

// The lines, arcs and seam lines that end at each place, in the order in which the places were found.
class VertexMap
{
public:
    struct Entry {
        Vertex vertex;
        ElementList elements; // one that starts and ends here stands twice
    };

    VertexMap() = default;
    explicit VertexMap(const ElementList &elements);

    void merge(const VertexMap &other);
    const std::vector<Entry> &entries() const { return _entries; }

private:
    struct Hash {
        size_t operator()(Vertex vertex) const { return qHashMulti(0, vertex.x, vertex.y); }
    };
    Entry &at(Vertex vertex);

    std::vector<Entry> _entries;
    std::unordered_map<Vertex, size_t, Hash> _places;
};

// Groups what touches. Elements that touch one of the given shapes join it; the map grows by theirs and
// everything in it is grouped again.
void buildShapesFromElementList(
    WorkShapes &shapes, const ElementList &elements, VertexMap &map, const BuildContext &context);

// The same for a list by itself.
WorkShapes buildShapesFromElementList(const ElementList &elements, const BuildContext &context);

} // namespace vardel
