#include "shapes/Gaps.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"

namespace vardel {

using namespace geometry;

static constexpr float kGaps[]
    = {0.03f,
       0.035f,
       kOneSixtyFourthInch,
       kOneThirtySecondInch,
       kThreeSixtyFourthsInch,
       kOneSixteenthInch,
       kThreeThirtySecondsInch,
       kOneEighthInch,
       kThreeSixteenthsInch,
       kOneQuarterInch};

float nextTolerance(float tolerance)
{
    const auto found = std::find(std::begin(kGaps), std::end(kGaps), tolerance);
    return found < std::end(kGaps) - 1 ? found[1] : -1;
}

float setMinimumPointSize(float shortest)
{
    constexpr int kLargest = 5; // 1/16 inch
    int size = 0;
    while (size < kLargest && shortest >= kGaps[size + 1])
        ++size;
    return kGaps[size];
}

namespace {

struct LooseEnd {
    Point point;
    size_t shape;
};

} // namespace

// From left to right, where only one line or arc of a shape ends.
static std::vector<LooseEnd> looseEndsOf(const WorkShapes &shapes)
{
    std::vector<LooseEnd> looseEnds;
    for (size_t i = 0; i < shapes.size(); ++i) {
        VertexSet corners;
        std::vector<std::pair<Point, int>> ends; // one at each corner, and their number
        for (const ElementPtr &element : shapes[i]->elements)
            for (const Point end : {element->start(), element->end()})
                if (element->isLinear()) {
                    const size_t corner = corners.add(Vertex(end));
                    ends.resize(corners.size());
                    auto &[point, count] = ends[corner];
                    point = end;
                    ++count;
                }
        for (const auto &[point, count] : ends)
            if (count == 1)
                looseEnds.push_back({point, i});
    }
    std::stable_sort(looseEnds.begin(), looseEnds.end(), [](const LooseEnd &a, const LooseEnd &b) {
        return a.point.x < b.point.x;
    });
    return looseEnds;
}

// For each the other one that is nearest, or itself.
static std::vector<size_t> nearestOf(const std::vector<LooseEnd> &ends)
{
    std::vector<size_t> nearest;
    std::vector<double> distances(ends.size(), kWidestGap);
    for (size_t i = 0; i < ends.size(); ++i)
        nearest.push_back(i);
    for (size_t i = 0; i < ends.size(); ++i)
        for (size_t j = i + 1; j < ends.size() && ends[j].point.x - ends[i].point.x <= kWidestGap; ++j)
            for (const auto &[one, other] : {std::pair(i, j), std::pair(j, i)})
                if (const double away = ends[i].point.distance(ends[j].point); away <= distances[one]) {
                    distances[one] = away;
                    nearest[one] = other;
                }
    return nearest;
}

void joinAcrossGaps(WorkShapes &shapes)
{
    const std::vector<LooseEnd> ends = looseEndsOf(shapes);
    const std::vector<size_t> nearest = nearestOf(ends);
    std::vector<size_t> group(shapes.size()); // the first shape that each hangs together with
    std::vector<bool> isOpen(shapes.size());
    for (size_t i = 0; i < group.size(); ++i)
        group[i] = i;
    const auto firstOf = [&](size_t shape) {
        while (group[shape] != shape)
            shape = group[shape] = group[group[shape]];
        return shape;
    };
    for (size_t i = 0; i < ends.size(); ++i) {
        const size_t other = nearest[i];
        if (other == i || nearest[other] != i) {
            isOpen[ends[i].shape] = true;
            continue;
        }
        const auto [first, second] = std::minmax({firstOf(ends[i].shape), firstOf(ends[other].shape)});
        group[second] = first;
    }
    for (size_t i = 0; i < shapes.size(); ++i)
        if (isOpen[i])
            isOpen[firstOf(i)] = true;
    for (size_t i = 0; i < shapes.size(); ++i)
        if (const size_t first = firstOf(i); first != i && !isOpen[first]) {
            shapes[first]->mergeShape(*shapes[i]);
            shapes[i] = nullptr;
        }
    std::erase(shapes, nullptr);
}

static bool isArc(const Element &element)
{
    return element.type() == ElementType::Arc;
}

Joint::Joint(const Element &current, const Element &next)
    : leavesAtStart(false)
    , entersAtStart(true)
{
    // Lines run head to tail, arcs either way.
    if (isArc(current) && isArc(next)) {
        const auto [a, b] = findClosestPointsBetweenElements(current, next);
        leavesAtStart = a.equals(current.start());
        entersAtStart = b.equals(next.start());
    } else if (isArc(current)) {
        leavesAtStart = current.start().distance(next.start()) < current.end().distance(next.start());
    } else if (isArc(next)) {
        entersAtStart = next.start().distance(current.end()) < next.end().distance(current.end());
    }
    exit = leavesAtStart ? current.start() : current.end();
    entry = entersAtStart ? next.start() : next.end();
}

void Joint::meetAt(Point point, Element &current, Element &next) const
{
    leavesAtStart ? current.setStart(point) : current.setEnd(point);
    entersAtStart ? next.setStart(point) : next.setEnd(point);
    current.finalizeGeometry();
    next.finalizeGeometry();
}

void filletCurrentElementToNext(Element &current, Element &next)
{
    const Joint joint(current, next);
    if (&current == &next || joint.isClosed())
        return;
    constexpr float kClose = kOneQuarterInch, kFar = kOneInch;
    Point meeting = current.findPointOfIntersectionWith(next, joint.exit, false);
    const bool isNear = meeting.closeTo(joint.exit, kFar) && meeting.closeTo(joint.entry, kFar);
    if (!isNear && joint.exit.closeTo(joint.entry, kClose))
        meeting = isArc(current) == isArc(next) ? midPoint(joint.exit, joint.entry)
            : isArc(current)                    ? joint.exit // an arc keeps its circle
                                                : joint.entry;
    if (!meeting.isValid())
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_UnableToCreateShape",
             .detailedError
             = "FilletCurrentElementToNext: unable to complete FinishedOutline because of a gap "
               "between outline elements",
             .status = ShapeBuildStatus::GapInOutline,
             .locations = {joint.exit, joint.entry}});
    joint.meetAt(meeting, current, next);
}

} // namespace vardel
