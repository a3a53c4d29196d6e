/*
 * Groups the elements of an outline into edges and picks the edge, or the run of lines on an edge,
 * that gives a shape its main direction. The corner test decides where one edge ends and the next
 * begins, with an exception for short splash lines. The search functions then work on the finished
 * edges. The edge pointers they return point into the caller's vector and are valid only as long
 * as it is unchanged.
 */
#include "model/outline/OutlineEdges.h"

#include "core/Geometry.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"

namespace vardel {

using namespace geometry;

// Corners are turns between 15 and 165 degrees or between 195 and 345. A turn of 90 is one; turns
// of 10 or 180 are not.
bool elementIntersectionIsAnEdgeVertex(const Element &a, const Element &b)
{
    constexpr double kDeflection = 15 * kToRadians;
    if (&a == &b)
        return false;
    double turn
        = std::abs(roundToEven(findRadiansBetweenTwoLines(a.start(), a.end(), b.start(), b.end()), 3));
    if (std::abs(turn - kTwoPi) <= 0.0005)
        turn = roundToEven(std::abs(turn - kTwoPi), 3);
    // An arc may be stored against the outline, so half a turn is none.
    return (turn > kDeflection && turn < kPi - kDeflection)
        || (turn > kPi + kDeflection && turn < kTwoPi - kDeflection);
}

static bool isANotch(const Element &element, const EdgeStyleSetEntity &styles)
{
    return element.type() == ElementType::Line && element.length() <= kOneInch
        && hasStyle(element, kSplash, styles);
}

static size_t findFirstElementOnNewVertex(const ElementList &outline)
{
    for (size_t i = 1; i < outline.size(); ++i)
        if (elementIntersectionIsAnEdgeVertex(*outline[i - 1], *outline[i]))
            return i;
    return outline.size() - 1;
}

std::vector<ShapeEdge> buildEdgesFromOutlineElements(
    const ElementList &outline, const EdgeStyleSetEntity &styles)
{
    const size_t count = outline.size();
    std::vector<ShapeEdge> edges;
    if (count == 0)
        return edges;
    if (count < 3 && !isAValidShapeWithTwoElements(outline))
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_InternalError_TooFewElementsForShape",
             .detailedError
             = QString("BuildEdgesFromOutlineElements : FinishedOutline has <3 elements : %1").arg(count),
             .badElements = outline,
             .locations = buildPointListForErrorMessages(outline)});
    // Up to four elements are taken as one edge each, without a look at corners or notches.
    if (count <= 4) {
        for (const ElementPtr &element : outline)
            edges.emplace_back(ElementList{element});
        return edges;
    }

    const auto at = [&](size_t i) -> const Element & { return *outline[i % count]; };
    const auto isCorner = [&](size_t i) { return elementIntersectionIsAnEdgeVertex(at(i), at(i + 1)); };
    size_t start = findFirstElementOnNewVertex(outline);
    // Steps back from a notch with a corner behind it, so that the walk does not begin in the
    // middle of an edge that the notch joins. The step count ends the loop if every element is
    // such a notch.
    for (size_t steps = 0; steps < count && isANotch(at(start), styles) && isCorner(start); ++steps)
        start = (start + count - 1) % count;

    ElementList current{outline[start]};
    // Tests the count - 1 joints after the start; the joint that leads back to the start always
    // separates two edges.
    for (size_t i = start; i < start + count - 1; ++i) {
        // For side A, notch N and side B with corners at both joints, neither joint ends the edge,
        // so all three become one. If N runs smoothly into B, the edge ends before N.
        const bool endsHere
            = isCorner(i) && !isANotch(at(i), styles) && (!isANotch(at(i + 1), styles) || !isCorner(i + 1));
        if (endsHere)
            edges.emplace_back(std::exchange(current, {}));
        current.push_back(outline[(i + 1) % count]);
    }
    edges.emplace_back(std::move(current));
    return edges;
}

const ShapeEdge *findLongestEdge(const std::vector<ShapeEdge> &edges)
{
    const ShapeEdge *longest = nullptr;
    // The comparison is strict, so the first of equally long edges wins and edges of length 0 are
    // passed over.
    for (const ShapeEdge &edge : edges)
        if (edge.length > (longest ? longest->length : 0))
            longest = &edge;
    return longest;
}

EdgeRun endsOfLongestEdge(const std::vector<ShapeEdge> &edges)
{
    const ShapeEdge *longest = findLongestEdge(edges);
    return longest ? EdgeRun{longest->start(), longest->end(), longest} : EdgeRun();
}

EdgeRun endsAndEdgeOfLongestContiguousFinishedEdge(
    const std::vector<ShapeEdge> &edges, const EdgeStyleSetEntity &styles)
{
    EdgeRun best;
    double longest = kOneInch; // what is shorter leads from one side to the next
    for (const ShapeEdge &edge : edges) {
        Point start, end;
        const auto offer = [&] {
            // The length is the straight distance from the start of the first line to the end of
            // the last, not the sum of the lines.
            if (const double length = distance(start, end); length > longest) {
                best = {start, end, &edge};
                longest = length;
            }
            start = {};
        };
        for (const ElementPtr &element : edge.elements) {
            // Nothing behind an unfinished element of this edge is looked at; the run before it is
            // still offered after the loop.
            if (hasStyle(*element, kUnfinished, styles))
                break;
            if (element->type() == ElementType::Line) {
                if (!start.isValid())
                    start = element->start();
                end = element->end();
            } else if (element->type() == ElementType::Arc) {
                // An arc closes the run before it, and the next line opens a new one.
                offer();
            }
        }
        offer();
    }
    return best;
}

EdgeRun startEndPointsOfLongestFinishedEdge(
    const std::vector<ShapeEdge> &edges, const EdgeStyleSetEntity &styles)
{
    const EdgeRun run = endsAndEdgeOfLongestContiguousFinishedEdge(edges, styles);
    return run.edge ? run : endsOfLongestEdge(edges);
}

} // namespace vardel
