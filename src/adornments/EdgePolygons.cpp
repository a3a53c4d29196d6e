#include "adornments/EdgePolygons.h"

#include "adornments/AdornmentRun.h"
#include "adornments/ElementIndex.h"

namespace vardel {

using namespace geometry;

// A chain of edges as the points that it runs through, with the middles of arcs; empty for fewer than three.
static Points chainOf(const LineEdges &edges)
{
    Points chain;
    QSet<const LineEdge *> used;
    const auto closes = [&chain](const LineEdge &edge) {
        const Point first = chain.front(), last = chain.back();
        return (touch(first, edge.measurementStart) && touch(last, edge.measurementEnd))
            || (touch(first, edge.measurementEnd) && touch(last, edge.measurementStart));
    };
    const auto add = [&chain](const LineEdge &edge, Point end, bool isBefore) {
        Points way{end};
        if (edge.isEdgeAnArcElement())
            way.push_back(edge.elements[0]->mid());
        if (isBefore)
            chain.insert(chain.begin(), way.begin(), way.end());
        else
            chain.insert(chain.end(), way.rbegin(), way.rend());
    };
    for (size_t before = size_t(-1); before != size_t(used.size());) {
        before = size_t(used.size());
        for (const LineEdgePtr &edge : edges) {
            const Point start = edge->measurementStart, end = edge->measurementEnd;
            if (used.contains(edge.get()))
                continue;
            if (chain.empty()) {
                chain = {start};
                add(*edge, end, false);
            } else {
                const Point first = chain.front(), last = chain.back();
                if (closes(*edge))
                    continue;
                if (touch(first, start) || touch(first, end))
                    add(*edge, touch(first, start) ? end : start, true);
                else if (touch(last, start) || touch(last, end))
                    add(*edge, touch(last, start) ? end : start, false);
                else
                    continue;
            }
            used.insert(edge.get());
        }
    }
    const auto closing = std::ranges::find_if(
        edges, [&](const LineEdgePtr &edge) { return !used.contains(edge.get()) && closes(*edge); });
    if (closing != edges.end() && (*closing)->isEdgeAnArcElement())
        chain.push_back((*closing)->elements[0]->mid());
    return chain.size() < 3 ? Points() : chain;
}

PolygonEdges findPolygonsByLineEdges(const LineEdges &edges)
{
    PolygonEdges polygons;
    QSet<const LineEdge *> processed;
    std::vector<Rect> boxes;
    for (const LineEdgePtr &edge : edges)
        boxes.push_back(reachOf(LineElement(edge->measurementStart, edge->measurementEnd)));
    const BoxIndex places(std::move(boxes));
    const auto meet = [](const LineEdge &a, const LineEdge &b) {
        return touch(a.measurementStart, b.measurementStart) || touch(a.measurementStart, b.measurementEnd)
            || touch(a.measurementEnd, b.measurementStart) || touch(a.measurementEnd, b.measurementEnd);
    };
    for (const LineEdgePtr &first : edges) {
        if (processed.contains(first.get()))
            continue;
        processed.insert(first.get());
        LineEdges group{first};
        for (size_t i = 0; i < group.size(); ++i)
            for (const Point end : {group[i]->measurementStart, group[i]->measurementEnd})
                for (size_t k : places.find(reachOf(end)))
                    if (!processed.contains(edges[k].get()) && meet(*group[i], *edges[k])) {
                        processed.insert(edges[k].get());
                        group.push_back(edges[k]);
                    }
        PolygonPtr polygon;
        const auto arcs = std::ranges::count_if(
            group, [](const LineEdgePtr &edge) { return edge->isEdgeAnArcElement(); });
        const Points chain = group.size() + std::size_t(arcs) < 3 ? Points() : chainOf(group);
        try {
            if (!chain.empty())
                polygon = std::make_shared<const Polygon>(chain);
        } catch (const std::invalid_argument &) {
            // all on two points
        }
        for (const LineEdgePtr &edge : group)
            if (polygon && polygon->containsPoint(edge->refDrawPoint))
                edge->refDrawPoint = edge->findInsideReferencePoint();
            else
                setLineEdgeRefPoint(*edge, polygon.get());
        if (polygon)
            polygons.emplace_back(polygon, group);
    }
    return polygons;
}

} // namespace vardel
