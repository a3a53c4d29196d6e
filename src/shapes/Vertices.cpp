#include "shapes/Vertices.h"

#include "core/Cells.h"
#include "core/Geometry.h"

namespace vardel {

Vertex::Vertex(Point point)
    : x(float(geometry::roundToEven(point.x, geometry::kDefaultFloatDecimalPlaces)) + 0.f) // no -0
    , y(float(geometry::roundToEven(point.y, geometry::kDefaultFloatDecimalPlaces)) + 0.f)
{
}

static quint64 keyOf(int x, int y)
{
    return quint64(x) << 32 ^ quint32(y);
}

int VertexSet::find(Vertex vertex) const
{
    int first = -1;
    for (int x = cellOf(vertex.x - kNear); x <= cellOf(vertex.x + kNear); ++x)
        for (int y = cellOf(vertex.y - kNear); y <= cellOf(vertex.y + kNear); ++y)
            for (auto [it, end] = _cells.equal_range(keyOf(x, y)); it != end; ++it) {
                const Vertex &other = _vertices[size_t(it->second)];
                if (std::abs(other.x - vertex.x) <= kNear && std::abs(other.y - vertex.y) <= kNear
                    && (first < 0 || it->second < first))
                    first = it->second;
            }
    return first;
}

size_t VertexSet::add(Vertex vertex)
{
    if (const int place = find(vertex); place >= 0)
        return size_t(place);
    _cells.emplace(keyOf(cellOf(vertex.x), cellOf(vertex.y)), int(_vertices.size()));
    _vertices.push_back(vertex);
    return _vertices.size() - 1;
}

} // namespace vardel
