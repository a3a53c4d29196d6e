#include "shapes/Vertices.h"

#include "core/Geometry.h"

namespace vardel {

Vertex::Vertex(Point point)
    : x(float(geometry::roundToEven(point.x, geometry::kDefaultFloatDecimalPlaces)) + 0.f) // no -0
    , y(float(geometry::roundToEven(point.y, geometry::kDefaultFloatDecimalPlaces)) + 0.f)
{
}

static qint64 cellOf(double coordinate)
{
    return qint64(std::floor(std::clamp(coordinate, -1e9, 1e9)));
}

static quint64 keyOf(qint64 x, qint64 y)
{
    return quint64(x) << 32 ^ (quint64(y) & 0xffffffff);
}

bool VertexSet::hasNear(Vertex vertex) const
{
    for (qint64 x = cellOf(vertex.x - kNear); x <= cellOf(vertex.x + kNear); ++x)
        for (qint64 y = cellOf(vertex.y - kNear); y <= cellOf(vertex.y + kNear); ++y)
            for (auto [it, end] = _cells.equal_range(keyOf(x, y)); it != end; ++it)
                if (std::abs(it->second.x - vertex.x) <= kNear && std::abs(it->second.y - vertex.y) <= kNear)
                    return true;
    return false;
}

void VertexSet::add(Vertex vertex)
{
    if (hasNear(vertex))
        return;
    _vertices.push_back(vertex);
    _cells.emplace(keyOf(cellOf(vertex.x), cellOf(vertex.y)), vertex);
}

void VertexSet::remove(Vertex vertex)
{
    std::erase(_vertices, vertex);
    std::erase_if(_cells, [=](const auto &entry) { return entry.second == vertex; });
}

} // namespace vardel
