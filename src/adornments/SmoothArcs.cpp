/*
 * Strings arcs that run smoothly into one another into rows and makes one measurable edge of a
 * row. groupSmoothArcs walks from arc to arc through an index of their boxes and hands the rows
 * back in order. joinSmoothArcs relies on that order, since it takes neighbours in a group to
 * share an end, and asks bulgeOf how far the row stands off its chord. arcsOfFreeCurves uses the
 * same grouping to pick out the arcs of long rows.
 */
#include "adornments/SmoothArcs.h"

#include "adornments/AdornmentRun.h"
#include "adornments/ElementIndex.h"
#include "adornments/ShapeEdgeLines.h"
#include "model/edges/EdgeAdornments.h"
#include "model/elements/ArcElement.h"
#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

using namespace geometry;

namespace {

constexpr float kLargestGap = 0.01f; // of arcs that were rounded on their way through files
constexpr double kLargestKink = kFiveDegrees;

const ArcElement *arcOf(const LineEdge &edge)
{
    return edge.isEdgeAnArcElement() ? as<ArcElement>(edge.elements[0]) : nullptr;
}

// One of the ends of an arc, with the way that it takes from there
struct ArcEnd {
    // The direction is the tangent leading from this end into the arc, for arcs whose angle rises
    // from start to end: a quarter turn ahead of the radius at the start, a quarter turn behind it
    // at the end.
    ArcEnd(const ArcElement &arc, bool isStart)
        : point(isStart ? arc.start() : arc.end())
        , direction(arc.origin().radiansTo(point) + (isStart ? kPiOver2 : -kPiOver2))
    {
    }
    bool runsOnInto(const ArcEnd &other) const
    {
        // Both directions lead away from the shared point, so a smooth joint has them half a turn
        // apart: 90 and 270 degrees give 90 + 180 - 270 = 0. The remainder folds full turns away.
        return point.closeTo(other.point, kLargestGap)
            && std::abs(std::remainder(direction + kPi - other.direction, kTwoPi)) <= kLargestKink;
    }
    // Stays declared ahead of direction, whose initializer reads it.
    Point point;
    double direction;
};

std::vector<Rect> boxesOf(const LineEdges &arcs)
{
    std::vector<Rect> boxes;
    for (const LineEdgePtr &edge : arcs)
        boxes.push_back(reachOf(*edge->elements[0]));
    return boxes;
}

} // namespace

std::vector<LineEdges> groupSmoothArcs(const LineEdges &edges)
{
    LineEdges arcs;
    std::ranges::copy_if(edges, std::back_inserter(arcs), [](const auto &edge) { return arcOf(*edge); });
    const BoxIndex places(boxesOf(arcs));
    QSet<const LineEdge *> taken;
    // Gives the index of the next arc and whether it is entered at its start. The walk then goes
    // on from the other end, hence !isStart below.
    const auto findNext = [&](const ArcEnd &end, int style) -> std::optional<std::pair<size_t, bool>> {
        for (const size_t i : places.find(reachOf(end.point, kLargestGap)))
            for (const bool isStart : {true, false})
                if (const ArcElement &arc = *arcOf(*arcs[i]); !taken.contains(arcs[i].get())
                    && arc.edgeStyle == style && end.runsOnInto(ArcEnd(arc, isStart)))
                    return std::pair(i, isStart);
        return {};
    };

    std::vector<LineEdges> groups;
    for (const LineEdgePtr &edge : edges) {
        const ArcElement *first = arcOf(*edge);
        if (taken.contains(edge.get()))
            continue;
        LineEdges chain{edge};
        taken.insert(edge.get());
        Point ends[2];
        for (const bool isFromStart : {true, false}) {
            if (!first)
                break;
            // The first pass goes out from the start of the first arc, the second from its end.
            // Turning the row round in between keeps it in order: A, B, C becomes C, B, A, and D
            // is added behind A.
            std::ranges::reverse(chain);
            ArcEnd last(*first, isFromStart);
            while (const auto next = findNext(last, first->edgeStyle)) {
                const auto [i, isStart] = *next;
                chain.push_back(arcs[i]);
                taken.insert(arcs[i].get());
                last = ArcEnd(*arcOf(*arcs[i]), !isStart);
            }
            ends[isFromStart] = last.point;
        }
        // Edges other than arcs never set their ends, so the size has to be asked first.
        if (chain.size() == 1 || !ends[0].closeTo(ends[1], kLargestGap))
            groups.push_back(std::move(chain));
        else // a round table has no ends
            for (const LineEdgePtr &arc : chain)
                groups.push_back({arc});
    }
    return groups;
}

LineEdgePtr joinSmoothArcs(const LineEdges &group)
{
    if (!arcOf(*group[0]) || (group.size() == 1 && isRoundedCorner(*group[0])))
        return group[0];
    const auto farEnd = [](const Element &arc, Point from) {
        return distance(from, arc.start()) > distance(from, arc.end()) ? arc.start() : arc.end();
    };
    // A group of one serves as its own second arc. In a longer one the row begins at the end of
    // the first arc that lies farther from the second.
    const Element &first = *group[0]->elements[0], &second = *group[group.size() > 1]->elements[0];
    const auto fromSecond = [&second](Point end) {
        return std::min(distance(end, second.start()), distance(end, second.end()));
    };
    ElementList arcs;
    Points corners{fromSecond(first.start()) > fromSecond(first.end()) ? first.start() : first.end()};
    for (const LineEdgePtr &edge : group) {
        arcs.push_back(edge->elements[0]);
        // Leaves one corner more than there are arcs: arc i lies between corners i and i + 1, as
        // the search for the flattest one needs.
        corners.push_back(farEnd(*arcs.back(), corners.back()));
    }
    const Segment chord{corners.front(), corners.back()};
    // A lone edge is copied, so the changes below do not reach the caller's edge.
    const auto joined = group.size() == 1 ? std::make_shared<LineEdge>(*group[0])
                                          : std::make_shared<LineEdge>(arcs, chord.a, chord.b);

    // The flattest arc knows best on which side there is no stone.
    const auto height
        = [](const LineEdgePtr &edge) { return distance(edge->elements[0]->mid(), edge->mid()); };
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
    // The side is tried from the chord's own middle, where just one of the two points is outside.
    // From a foot that the bulge has moved out by more than the offset, both would be.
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
    // A row of six arcs is taken, one of five is not. Closed rows never count, since
    // groupSmoothArcs hands them back arc by arc.
    for (const LineEdges &group : groupSmoothArcs(edges))
        if (group.size() > kMostRadii)
            for (const LineEdgePtr &edge : group)
                arcs.insert(edge->elements[0]->uuid);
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
    // Half a circle over a chord of 100 rises by 50, well within the 100 that the bisector is
    // drawn to either side.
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
