#include "adornments/SmoothCurves.h"

#include "adornments/AdornmentRun.h"
#include "adornments/ElementIndex.h"
#include "adornments/ShapeEdgeLines.h"
#include "model/edges/EdgeAdornments.h"
#include "model/elements/ArcElement.h"
#include "model/outline/EdgeStyleQueries.h"

#include <set>

namespace vardel {

using namespace geometry;

namespace {

constexpr float kLargestGap = 0.01f; // of what was rounded on its way through files

const ArcElement *arcOf(const LineEdge &edge)
{
    return edge.isEdgeAnArcElement() ? as<ArcElement>(edge.elements[0]) : nullptr;
}

// One of the ends of an arc or line, with the way that it takes from there
struct WayEnd {
    WayEnd(const Element &element, bool isStart)
        : point(isStart ? element.start() : element.end())
        , element(element)
    {
        const auto *arc = as<ArcElement>(&element);
        direction = arc ? arc->origin().radiansTo(point) + (isStart ? kPiOver2 : -kPiOver2)
                        : point.radiansTo(isStart ? element.end() : element.start());
    }
    double turnInto(const WayEnd &other) const
    {
        return std::remainder(other.direction - direction - kPi, kTwoPi);
    }
    bool runsOnInto(const WayEnd &other) const
    {
        constexpr float kMostLonger = 3; // than the next line of a curve
        const bool isArc = element.type() == ElementType::Arc;
        const double kink = isArc ? kFiveDegrees : degreesToRadians(kEdgeAngleTolerance);
        const auto [shorter, longer] = std::minmax({element.length(), other.element.length()});
        return point.closeTo(other.point, kLargestGap) && element.edgeStyle == other.element.edgeStyle
            && std::abs(turnInto(other)) <= kink && (isArc || longer <= kMostLonger * shorter);
    }
    Point point;
    double direction;
    const Element &element;
};

struct Chain {
    LineEdges edges; // in a row
    double turn = 0; // from its beginning to its end
    bool isClosed = false;
};

// Edges of one element each, all of them arcs or all lines
std::vector<Chain> chainsOf(const LineEdges &edges)
{
    std::vector<Rect> boxes;
    for (const LineEdgePtr &edge : edges)
        boxes.push_back(reachOf(*edge->elements[0]));
    const BoxIndex places(std::move(boxes));
    std::vector<char> isTaken(edges.size());
    std::vector<Chain> chains;
    for (size_t first = 0; first < edges.size(); ++first) {
        if (std::exchange(isTaken[first], true))
            continue;
        Chain chain{{edges[first]}};
        Point ends[2];
        for (const bool isFromStart : {true, false}) {
            std::ranges::reverse(chain.edges);
            chain.turn = -chain.turn;
            std::optional<WayEnd> last(std::in_place, *edges[first]->elements[0], isFromStart);
            for (bool hasNext = true; std::exchange(hasNext, false);)
                for (const size_t i : places.find(reachOf(last->point, kLargestGap)))
                    for (const bool isStart : {true, false})
                        if (const WayEnd next(*edges[i]->elements[0], isStart);
                            !hasNext && !isTaken[i] && last->runsOnInto(next)) {
                            hasNext = true;
                            isTaken[i] = true;
                            chain.edges.push_back(edges[i]);
                            chain.turn += last->turnInto(next);
                            last.emplace(*edges[i]->elements[0], !isStart);
                        }
            ends[isFromStart] = last->point;
        }
        chain.isClosed = chain.edges.size() > 1 && ends[0].closeTo(ends[1], kLargestGap);
        chains.push_back(std::move(chain));
    }
    return chains;
}

bool isBent(const LineEdge &edge)
{
    constexpr double kLeast = 3; // degrees
    if (edge.elements.size() < 2)
        return false;
    const Element &first = *edge.elements.front();
    const auto isAside = [&first](const Element &other) {
        return !areLinesParallel(first.start(), first.end(), other.start(), other.end(), kLeast);
    };
    return isAside(*edge.elements.back()) || isAside(*edge.elements[edge.elements.size() / 2]);
}

// Curves that came as many short lines
std::vector<LineEdges> facetedCurvesOf(const LineEdges &edges)
{
    constexpr size_t kFewest = 6;
    constexpr double kLeastTurn = 20; // degrees; a wall that is measured in parts bends less
    LineEdges facets;
    QHash<QUuid, LineEdgePtr> known;
    for (const LineEdgePtr &edge : edges) {
        if (!isBent(*edge)) // unlike what runs on into a curve
            continue;
        for (const ElementPtr &element : edge->elements) {
            if (element->type() != ElementType::Line || !element->isValid())
                continue;
            LineEdgePtr &facet = known[element->uuid];
            if (!facet) {
                facet = std::make_shared<LineEdge>(ElementList{element}, element->start(), element->end());
                facets.push_back(facet);
            }
            if (distance(edge->refDrawPoint, element->mid()) < 1.01 * kReferenceLineOffset)
                facet->refDrawPoint = edge->refDrawPoint; // which lies beside one of its elements
        }
    }
    std::vector<LineEdges> curves;
    for (Chain &chain : chainsOf(facets))
        if (chain.edges.size() >= kFewest && !chain.isClosed
            && std::abs(chain.turn) >= degreesToRadians(kLeastTurn))
            curves.push_back(std::move(chain.edges));
    return curves;
}

// What is left of an edge, on either side of a curve
LineEdges without(const LineEdgePtr &edge, const QSet<QUuid> &elements)
{
    const auto isLeftOut
        = [&elements](const ElementPtr &element) { return elements.contains(element->uuid); };
    if (std::ranges::none_of(edge->elements, isLeftOut))
        return {edge};
    LineEdges parts;
    for (auto first = edge->elements.begin(); first != edge->elements.end();) {
        const auto last = std::find_if(first, edge->elements.end(), isLeftOut);
        if (first != last) {
            const auto part = std::make_shared<LineEdge>(createLineEdgeFromElements({first, last}));
            part->refDrawPoint = edge->refDrawPoint;
            for (const auto &[end, measured] :
                 {std::pair(edge->start, edge->measurementStart), {edge->end, edge->measurementEnd}}) {
                if (part->start.equals(end))
                    part->measurementStart = measured; // the corner that was rounded there
                if (part->end.equals(end))
                    part->measurementEnd = measured;
            }
            parts.push_back(part);
        }
        first = std::find_if_not(last, edge->elements.end(), isLeftOut);
    }
    return parts;
}

} // namespace

std::vector<LineEdges> groupSmoothCurves(const LineEdges &edges)
{
    std::vector<LineEdges> groups;
    QSet<QUuid> ofCurves, told;
    for (LineEdges &curve : facetedCurvesOf(edges)) {
        for (const LineEdgePtr &facet : curve)
            ofCurves.insert(facet->elements[0]->uuid);
        groups.push_back(std::move(curve));
    }
    LineEdges arcs;
    std::ranges::copy_if(edges, std::back_inserter(arcs), [](const auto &edge) { return arcOf(*edge); });
    std::vector<Chain> chains = chainsOf(arcs);
    QHash<const LineEdge *, Chain *> chainOf;
    for (Chain &chain : chains)
        for (const LineEdgePtr &arc : chain.edges)
            chainOf.insert(arc.get(), &chain);
    for (const LineEdgePtr &edge : edges)
        if (Chain *chain = chainOf.value(edge.get()); !chain) {
            for (const LineEdgePtr &part : without(edge, ofCurves)) {
                const auto isNew
                    = [&told](const ElementPtr &element) { return !told.contains(element->uuid); };
                if (part != edge && std::ranges::none_of(part->elements, isNew))
                    continue; // edges that ran on into a curve overlap
                if (!ofCurves.isEmpty())
                    for (const ElementPtr &element : part->elements)
                        told.insert(element->uuid);
                groups.push_back({part});
            }
        } else if (chain->isClosed) { // a round table has no ends
            groups.push_back({edge});
        } else if (!chain->edges.empty()) {
            groups.push_back(std::exchange(chain->edges, {}));
        }
    return groups;
}

LineEdgePtr joinSmoothCurve(const LineEdges &group)
{
    if (group.size() == 1 && (!arcOf(*group[0]) || isRoundedCorner(*group[0])))
        return group[0];
    const auto farEnd = [](const Element &arc, Point from) {
        return distance(from, arc.start()) > distance(from, arc.end()) ? arc.start() : arc.end();
    };
    const Element &first = *group[0]->elements[0], &second = *group[group.size() > 1]->elements[0];
    const auto fromSecond = [&second](Point end) {
        return std::min(distance(end, second.start()), distance(end, second.end()));
    };
    ElementList arcs;
    Points corners{fromSecond(first.start()) > fromSecond(first.end()) ? first.start() : first.end()};
    for (const LineEdgePtr &edge : group) {
        arcs.push_back(edge->elements[0]);
        corners.push_back(farEnd(*arcs.back(), corners.back()));
    }
    const Segment chord{corners.front(), corners.back()};
    const auto joined = group.size() == 1 ? std::make_shared<LineEdge>(*group[0])
                                          : std::make_shared<LineEdge>(arcs, chord.a, chord.b);

    // The flattest part knows best on which side there is no stone.
    const auto height = [](const LineEdgePtr &edge) {
        return edge->refDrawPoint.isValid() ? distance(edge->elements[0]->mid(), edge->mid())
                                            : std::numeric_limits<double>::infinity();
    };
    const auto flat = size_t(std::ranges::min_element(group, {}, height) - group.begin());
    const bool isLeftOutside = isLeft(group[flat]->refDrawPoint, corners[flat], corners[flat + 1]) > 0;
    const auto isOutside
        = [&](Point point) { return (isLeft(point, chord.a, chord.b) > 0) == isLeftOutside; };
    const Point middle = midPoint(chord.a, chord.b);
    Point foot = middle;
    const Point bulge = bulgeOf(arcs, chord);
    if (isOutside(foot.moved(bulge.x, bulge.y)))
        for (Point *point : {&foot, &joined->measurementStart, &joined->measurementEnd})
            *point = point->moved(bulge.x, bulge.y);
    for (const float side : {kReferenceLineOffset, -kReferenceLineOffset})
        if (isOutside(getPerpendicularOffsetPoint(chord.a, chord.b, side, middle)))
            joined->refDrawPoint = getPerpendicularOffsetPoint(chord.a, chord.b, side, foot);
    return joined;
}

QSet<QUuid> arcsOfFreeCurves(const ElementList &elements)
{
    constexpr size_t kMostRadii = 5; // of an arch with several centres
    LineEdges edges;
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::Arc && isLive(*element))
            edges.push_back(
                std::make_shared<LineEdge>(ElementList{element}, element->start(), element->end()));
    QSet<QUuid> arcs;
    for (const Chain &chain : chainsOf(edges)) {
        std::set<long> radii; // in millimetres
        for (const LineEdgePtr &edge : chain.edges)
            radii.insert(std::lround(10 * arcOf(*edge)->radius()));
        // Even a circle may be in many parts.
        if ((chain.isClosed ? radii.size() : chain.edges.size()) > kMostRadii)
            for (const LineEdgePtr &edge : chain.edges)
                arcs.insert(edge->elements[0]->uuid);
    }
    return arcs;
}

bool isCurved(const LineEdge &edge)
{
    return std::ranges::all_of(
        edge.elements, [](const ElementPtr &element) { return element->type() == ElementType::Arc; });
}

Point bulgeOf(const ElementList &arcs, const Segment &chord)
{
    const Point middle = midPoint(chord.a, chord.b);
    const auto reach = float(chord.length());
    const LineElement bisector(
        getPerpendicularOffsetPoint(chord.a, chord.b, reach, middle),
        getPerpendicularOffsetPoint(chord.a, chord.b, -reach, middle));
    Point nearest;
    for (const ElementPtr &arc : arcs)
        for (const Point crossing : arc->findIntersectionsByLine(bisector))
            if (!nearest.isValid() || distance(crossing, middle) < distance(nearest, middle))
                nearest = crossing;
    return nearest.isValid() ? nearest - middle : Point(0, 0);
}

} // namespace vardel
