#include "shapes/Gaps.h"

#include "core/Geometry.h"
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
