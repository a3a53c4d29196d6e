/*
 * Gathers edges whose measured ends touch, directly or through others, and makes a polygon of a
 * group where it can. A box index finds the neighbours, chainOf strings the group's points in
 * order, and the polygon then tells which reference points lie inside and have to move. The edges
 * are shared with the caller, so moved points show there too, also for groups that yield no
 * polygon and are left out of the result.
 */
#include "adornments/EdgePolygons.h"

#include "adornments/AdornmentRun.h"
#include "adornments/ElementIndex.h"
#include "adornments/SmoothCurves.h"

namespace vardel {

using namespace geometry;

// A chain of edges as the points that it runs through, also those of curves; empty for fewer than three.
static Points chainOf(const ToldEdges &edges)
{
    Points chain;
    QSet<const LineEdge *> used;
    // Such an edge leads from one end of the chain back to the other. The loop holds it back,
    // since joining it like the rest would repeat the point at the far end; its inner points
    // follow after the loop.
    const auto closes = [&chain](const ToldEdge &edge) {
        const Point first = chain.front(), last = chain.back();
        return (touch(first, edge.measurementStart) && touch(last, edge.measurementEnd))
            || (touch(first, edge.measurementEnd) && touch(last, edge.measurementStart));
    };
    // The mid points of a curve's parts, turned round where needed so that they begin beside the
    // given end; none for a straight edge.
    const auto wayOver = [](const ToldEdge &edge, Point end) { // to the other end
        Points way;
        if (edge.kind != ToldEdge::Straight)
            std::ranges::transform(
                edge.elements, std::back_inserter(way), [](const ElementPtr &part) { return part->mid(); });
        if (distance(end, edge.measurementEnd) < distance(end, edge.measurementStart))
            std::ranges::reverse(way);
        return way;
    };
    const auto add = [&](const ToldEdge &edge, Point end, bool isBefore) {
        Points way = wayOver(edge, end);
        way.insert(way.begin(), end);
        if (isBefore)
            chain.insert(chain.begin(), way.begin(), way.end());
        else
            chain.insert(chain.end(), way.rbegin(), way.rend());
    };
    // An edge may touch the chain only once a later one is in it, so passes repeat until one adds
    // nothing. Edges AB, CD, BC give A B C in the first pass and D in the second; the third ends
    // the loop.
    for (size_t before = size_t(-1); before != size_t(used.size());) {
        before = size_t(used.size());
        for (const auto &edge : edges) {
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
        edges, [&](const auto &edge) { return !used.contains(edge.get()) && closes(*edge); });
    if (closing != edges.end()) {
        const Points way = wayOver(**closing, chain.back());
        chain.insert(chain.end(), way.begin(), way.end());
    }
    return chain.size() < 3 ? Points() : chain;
}

PolygonEdges findPolygonsByLineEdges(const ToldEdges &edges)
{
    PolygonEdges polygons;
    QSet<const LineEdge *> processed;
    std::vector<Rect> boxes;
    for (const auto &edge : edges)
        boxes.push_back(reachOf(LineElement(edge->measurementStart, edge->measurementEnd)));
    // Boxes and edges share their order, so that a place found here is also an index into edges.
    const BoxIndex places(std::move(boxes));
    const auto meet = [](const LineEdge &a, const LineEdge &b) {
        return touch(a.measurementStart, b.measurementStart) || touch(a.measurementStart, b.measurementEnd)
            || touch(a.measurementEnd, b.measurementStart) || touch(a.measurementEnd, b.measurementEnd);
    };
    for (const auto &first : edges) {
        if (processed.contains(first.get()))
            continue;
        processed.insert(first.get());
        ToldEdges group{first};
        // The group grows while it is walked, hence the index instead of iterators. Marking an
        // edge as it joins keeps it from entering twice or starting a group later.
        for (size_t i = 0; i < group.size(); ++i)
            for (const Point end : {group[i]->measurementStart, group[i]->measurementEnd})
                for (size_t k : places.find(reachOf(end)))
                    if (!processed.contains(edges[k].get()) && meet(*group[i], *edges[k])) {
                        processed.insert(edges[k].get());
                        group.push_back(edges[k]);
                    }
        PolygonPtr polygon;
        const auto curves
            = std::ranges::count_if(group, [](const auto &edge) { return edge->kind != ToldEdge::Straight; });
        // A curve counts twice for the points it adds: a line and an arc make 2 + 1 = 3 and go on,
        // two lines or a lone arc make 2 and do not.
        const Points chain = group.size() + std::size_t(curves) < 3 ? Points() : chainOf(group);
        try {
            if (!chain.empty())
                polygon = std::make_shared<const Polygon>(chain);
        } catch (const std::invalid_argument &) {
            // all on two points
        }
        for (const auto &edge : group) {
            const bool isInside
                = polygon && edge->refDrawPoint.isValid() && polygon->containsPoint(edge->refDrawPoint);
            // Half a turn about the middle puts the point as far out on the other side. A curve
            // whose point is not inside keeps it.
            if (edge->kind != ToldEdge::Straight && isInside)
                edge->refDrawPoint = edge->refDrawPoint.rotated(middleOf(*edge), kPi);
            else if (isInside)
                edge->refDrawPoint = edge->findInsideReferencePoint();
            else if (edge->kind == ToldEdge::Straight)
                setLineEdgeRefPoint(*edge, polygon.get());
        }
        if (polygon)
            polygons.emplace_back(polygon, LineEdges(group.begin(), group.end()));
    }
    return polygons;
}

} // namespace vardel
