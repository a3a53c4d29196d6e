/*
 * Finds curves that are drawn as many arcs or many short lines and gives them as rows of edges.
 * chainsOf does the walking for both kinds: it starts at an edge, goes on from either end while
 * WayEnd allows it, and sums up the turn. facetedCurvesOf feeds it single lines, smoothCurvesOf
 * and arcsOfFreeCurves feed it arcs, and they judge the chains by their own limits. bulgeOf and
 * middleOf tell how far a curve stands off its chord.
 */
#include "adornments/SmoothCurves.h"

#include "adornments/AdornmentRun.h"
#include "adornments/ElementIndex.h"
#include "model/elements/ArcElement.h"
#include "model/outline/EdgeStyleQueries.h"

#include <set>

namespace vardel {

using namespace geometry;

namespace {

constexpr float kLargestGap = 0.01f; // of what was rounded on its way through files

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
        // The signed turn at the joint, with 0 for straight on. Ends with directions of 180 and 10
        // degrees give 10 - 180 - 180 = -350, which folds to a turn of 10.
        return std::remainder(other.direction - direction - kPi, kTwoPi);
    }
    bool runsOnInto(const WayEnd &other) const
    {
        constexpr float kMostLonger = 3; // than the next line of a curve
        const bool isArc = element.type() == ElementType::Arc;
        // The braces make std::minmax return values. With two plain arguments it would return
        // references, which dangle if length() returns a temporary.
        const auto [shorter, longer] = std::minmax({element.length(), other.element.length()});
        const double kink
            = isArc && shorter > kOneInch ? kFiveDegrees : degreesToRadians(kEdgeAngleTolerance);
        // Lines of 10 and 30 may follow each other, lines of 10 and 31 may not, so a long straight
        // side does not join a row of short facets. Arcs have no such limit.
        return point.closeTo(other.point, kLargestGap) && element.edgeStyle == other.element.edgeStyle
            && std::abs(turnInto(other)) <= kink && (isArc || longer <= kMostLonger * shorter);
    }
    Point point;
    double direction;
    const Element &element;
};

struct Chain {
    LineEdges edges; // in a row
    // In radians, summed over the joints only: the sweep of an arc itself is not in it, and
    // opposite kinks cancel out.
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
    // Not a vector<bool>, since std::exchange cannot bind to its proxies.
    std::vector<char> isTaken(edges.size());
    std::vector<Chain> chains;
    for (size_t first = 0; first < edges.size(); ++first) {
        if (std::exchange(isTaken[first], true))
            continue;
        Chain chain{{edges[first]}};
        // The first pass moves ends[1] on, the second ends[0]. Until then they hold the ends of
        // the first edge, by which the first pass notices that it has come round.
        Point ends[] = {edges[first]->elements[0]->end(), edges[first]->elements[0]->start()};
        for (const bool isFromStart : {true, false}) {
            std::ranges::reverse(chain.edges);
            // Walked the other way, a left turn is a right turn, so the sign changes together with
            // the order.
            chain.turn = -chain.turn;
            // An optional, since the reference inside a WayEnd rules out assignment but not
            // emplace.
            std::optional<WayEnd> last(std::in_place, *edges[first]->elements[0], isFromStart);
            const auto isClosed = [&] {
                return chain.edges.size() > 1 && ends[!isFromStart].closeTo(last->point, kLargestGap);
            };
            // A round adds one edge at most. Once hasNext is set, the other finds are passed over,
            // as they were looked up for the former end.
            for (bool hasNext = true; std::exchange(hasNext, false) && !isClosed();)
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
    // The middle is asked as well, since a row shaped like an S may end parallel to its beginning.
    return isAside(*edge.elements.back()) || isAside(*edge.elements[edge.elements.size() / 2]);
}

// Curves that came as many short lines
std::vector<LineEdges> facetedCurvesOf(const LineEdges &edges)
{
    constexpr size_t kFewest = 6;
    constexpr double kLeastTurn = 20; // degrees; a wall that is measured in parts bends less
    LineEdges facets;
    QSet<QUuid> known;
    for (const LineEdgePtr &edge : edges) {
        if (!isBent(*edge)) // unlike what runs on into a curve
            continue;
        for (const ElementPtr &element : edge->elements) {
            if (element->type() != ElementType::Line || !element->isValid())
                continue;
            // Keeps a line that several edges hold from becoming several facets on top of each
            // other.
            if (known.contains(element->uuid))
                continue;
            known.insert(element->uuid);
            facets.push_back(
                std::make_shared<LineEdge>(ElementList{element}, element->start(), element->end()));
        }
    }
    std::vector<LineEdges> curves;
    // Six lines have five joints, so they must turn by 4 degrees at each on average. A zigzag adds
    // up to next to nothing and is left out.
    for (Chain &chain : chainsOf(facets))
        if (chain.edges.size() >= kFewest && !chain.isClosed
            && std::abs(chain.turn) >= degreesToRadians(kLeastTurn))
            curves.push_back(std::move(chain.edges));
    return curves;
}

} // namespace

std::vector<SmoothCurve> smoothCurvesOf(const std::vector<LineEdges> &pieces)
{
    LineEdges edges, arcs;
    QHash<const LineEdge *, size_t> pieceOf; // of arcs
    for (size_t i = 0; i < pieces.size(); ++i)
        for (const LineEdgePtr &edge : pieces[i]) {
            edges.push_back(edge);
            if (edge->isEdgeAnArcElement()) {
                arcs.push_back(edge);
                pieceOf.insert(edge.get(), i);
            }
        }
    std::vector<SmoothCurve> curves;
    for (LineEdges &curve : facetedCurvesOf(edges))
        curves.push_back({std::move(curve)});
    for (Chain &chain : chainsOf(arcs)) {
        if (!chain.isClosed) {
            curves.push_back({std::move(chain.edges)});
            continue;
        }
        // A ring shared by pieces is split among them: arcs a and b of one piece and c and d of
        // another become two curves. A piece's share is chained anew, as it may lie in several
        // places of the ring.
        std::map<size_t, LineEdges> parts;
        for (const LineEdgePtr &arc : chain.edges)
            parts[pieceOf.value(arc.get())].push_back(arc);
        for (const auto &[piece, part] : parts)
            if (parts.size() == 1) // a round table has no ends
                for (const LineEdgePtr &arc : part)
                    curves.push_back({{arc}});
            else
                for (Chain &own : chainsOf(part))
                    curves.push_back({std::move(own.edges), true});
    }
    return curves;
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
        // A ring counts by its different radii, an open row by its arcs: eight arcs of one radius
        // that close are left out, six in an open row are taken. Radii of 30.02 and 30.04 both
        // round to 300 and count once.
        std::set<long> radii; // in millimetres
        for (const LineEdgePtr &edge : chain.edges)
            radii.insert(std::lround(10 * as<ArcElement>(edge->elements[0])->radius()));
        // Even a circle may be in many parts.
        if ((chain.isClosed ? radii.size() : chain.edges.size()) > kMostRadii)
            for (const LineEdgePtr &edge : chain.edges)
                arcs.insert(edge->elements[0]->uuid);
    }
    return arcs;
}

Point bulgeOf(const LineEdge &curve, const Segment &chord)
{
    const Point middle = midPoint(chord.a, chord.b);
    // Taken from the ends of the curve, as the chord may be one between measured corners instead.
    const auto reach = float(distance(curve.start, curve.end));
    const LineElement bisector(
        getPerpendicularOffsetPoint(chord.a, chord.b, reach, middle),
        getPerpendicularOffsetPoint(chord.a, chord.b, -reach, middle));
    Point nearest;
    for (const ElementPtr &element : curve.elements)
        for (const Point crossing : element->findIntersectionsByLine(bisector))
            if (!nearest.isValid() || distance(crossing, middle) < distance(nearest, middle))
                nearest = crossing;
    return nearest.isValid() ? nearest - middle : Point(0, 0);
}

Point middleOf(const LineEdge &curve)
{
    const Point bulge = bulgeOf(curve, {curve.start, curve.end});
    return curve.mid().moved(bulge.x, bulge.y);
}

} // namespace vardel
