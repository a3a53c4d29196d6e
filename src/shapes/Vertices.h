#pragma once

#include "core/CellIndex.h"
#include "core/Point.h"

namespace vardel {

// A place where elements end, rounded to five decimals. Two are equal when their coordinates are.
struct Vertex {
    static constexpr double kNear = 0.15885; // on each axis

    explicit Vertex(Point point);
    bool isNear(const Vertex &other) const
    {
        return std::abs(other.x - x) <= kNear && std::abs(other.y - y) <= kNear;
    }
    bool operator==(const Vertex &other) const { return x == other.x && y == other.y; }

    float x, y;
};

// Vertices that are found by any place nearby.
class VertexSet
{
public:
    bool hasNear(Vertex vertex) const { return find(vertex) >= 0; }
    int find(Vertex vertex) const; // the place of the first that is near, or -1
    size_t add(Vertex vertex); // unless one is near; answers its place
    size_t size() const { return _vertices.size(); }
    const std::vector<Vertex> &vertices() const { return _vertices; }

private:
    std::vector<Vertex> _vertices;
    CellIndex _places;
};

} // namespace vardel
