/*
 * Keeps one vertex for each place where elements end: add looks with find first, so a second end
 * within kNear on both axes gets the index of the stored one.
 */
#include "shapes/Vertices.h"

#include "core/Geometry.h"

namespace vardel {

Vertex::Vertex(Point point)
    : x(float(geometry::roundToEven(point.x, geometry::kDefaultFloatDecimalPlaces)) + 0.f) // no -0
    , y(float(geometry::roundToEven(point.y, geometry::kDefaultFloatDecimalPlaces)) + 0.f)
{
}

int VertexSet::find(Vertex vertex) const
{
    int first = -1;
    // The lowest index wins, whatever order the cells are visited in.
    _places.forEachNear(vertex.x, vertex.y, Vertex::kNear, [&](size_t place) {
        if (_vertices[place].isNear(vertex) && (first < 0 || int(place) < first))
            first = int(place);
    });
    return first;
}

size_t VertexSet::add(Vertex vertex)
{
    if (const int place = find(vertex); place >= 0)
        return size_t(place);
    _places.add(vertex.x, vertex.y, _vertices.size());
    _vertices.push_back(vertex);
    return _vertices.size() - 1;
}

} // namespace vardel
