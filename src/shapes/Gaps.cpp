/*
 * Closes small gaps between lines and arcs, and shortens those that run past their corner.
 * joinAcrossGaps works on whole shapes and merges those whose ends match. closeGapNear and
 * trimCrossedCorners look for two loose ends in a list and hand them to join, which makes a Joint,
 * asks meetingOf for the common point and moves both ends there. filletCurrentElementToNext does
 * the same for two sides that follow each other. The moves change the elements themselves, so
 * whoever shares them sees the new ends.
 */
#include "shapes/Gaps.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Fix.h"
#include "shapes/Grouping.h"

namespace vardel {

using namespace geometry;

// Must stay in ascending order, since closeGapNear searches it by halves and setMinimumPointSize
// climbs it, counting on 1/16 inch at index 5.
static constexpr float kGaps[] = {kShortestLine,           0.035f,
                                  kOneSixtyFourthInch,     kOneThirtySecondInch,
                                  kThreeSixtyFourthsInch,  kOneSixteenthInch,
                                  kThreeThirtySecondsInch, kOneEighthInch,
                                  kThreeSixteenthsInch,    kWidestGap};

// Compares for exact equality, so the tolerance must itself come from kGaps. After the last one,
// and for a value that is not listed, the answer is -1.
float nextTolerance(float tolerance)
{
    const auto found = std::find(std::begin(kGaps), std::end(kGaps), tolerance);
    return found < std::end(kGaps) - 1 ? found[1] : -1;
}

// Finds the largest gap that is not longer than shortest, though none beyond kGaps[5]. Anything
// below 0.035 gives kShortestLine, even if it is shorter than that.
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
    ElementPtr element;
    size_t chain;
};
using LooseEnds = std::vector<LooseEnd>;

} // namespace

// Where only one line or arc ends; where several do are corners
static void addLooseEnds(
    LooseEnds &looseEnds, const ElementList &elements, size_t chain = 0, LooseEnds *cornersOf = nullptr)
{
    VertexSet corners;
    std::vector<std::pair<LooseEnd, int>> ends; // one at each corner, and their number
    for (const ElementPtr &element : elements)
        for (const Point end : {element->start(), element->end()})
            if (element->isLinear()) {
                const size_t corner = corners.add(Vertex(end));
                ends.resize(corners.size());
                // Later elements replace earlier ones here, which does no harm to a loose end, as
                // it has only one. An arc with both ends at one corner counts twice and so is not
                // loose.
                ends[corner].first = {end, element, chain};
                ++ends[corner].second;
            }
    for (const auto &[end, count] : ends)
        if (count == 1)
            looseEnds.push_back(end);
        else if (cornersOf)
            cornersOf->push_back(end);
}

static void sortFromLeftToRight(LooseEnds &ends)
{
    std::stable_sort(
        ends.begin(), ends.end(), [](const LooseEnd &a, const LooseEnd &b) { return a.point.x < b.point.x; });
}

// For each the other one that is nearest, or itself.
static std::vector<size_t> nearestOf(const LooseEnds &ends)
{
    std::vector<size_t> nearest;
    // Starting at kWidestGap leaves out whatever is farther away, and an end that finds no other
    // keeps its own index.
    std::vector<double> distances(ends.size(), kWidestGap);
    for (size_t i = 0; i < ends.size(); ++i)
        nearest.push_back(i);
    // Needs the ends sorted by x, or the inner loop would stop before it has seen all that are
    // near.
    for (size_t i = 0; i < ends.size(); ++i)
        for (size_t j = i + 1; j < ends.size() && ends[j].point.x - ends[i].point.x <= kWidestGap; ++j)
            for (const auto &[one, other] : {std::pair(i, j), std::pair(j, i)})
                if (const double away = ends[i].point.distance(ends[j].point); away <= distances[one]) {
                    distances[one] = away;
                    nearest[one] = other;
                }
    return nearest;
}

// What lines and arcs make without the seams between them
static WorkShapes chainsOf(const WorkShapePtr &shape)
{
    ElementList sides;
    for (const ElementPtr &element : shape->elements)
        if (element->isLinear())
            sides.push_back(element);
    // Without its seams a shape may fall into several chains, so joinAcrossGaps can meet the same
    // shape under more than one chain number.
    return sides.size() == shape->elements.size() ? WorkShapes{shape}
                                                  : buildShapesFromElementList(sides, shape->context);
}

// The chain of a corner that the end just misses, or else its own
static size_t chainAtCornerNear(const LooseEnd &end, const LooseEnds &corners)
{
    const auto isLeft = [](const LooseEnd &corner, float x) { return corner.point.x < x; };
    // The corners must be sorted by x for this search. It takes the first fitting corner from the
    // left, not the nearest.
    for (auto corner = std::lower_bound(corners.begin(), corners.end(), end.point.x - kNearlyMeets, isLeft);
         corner != corners.end() && corner->point.x <= end.point.x + kNearlyMeets; ++corner)
        if (corner->chain != end.chain && corner->point.closeTo(end.point, kNearlyMeets))
            return corner->chain;
    return end.chain;
}

// Gathers chains into groups and merges a group only if none of its chains has an end left over.
// Say that shapes 0, 1 and 2 are one chain each: if 0 meets 1 and 1 meets 2, both go into shape 0,
// but one open end on chain 2 keeps all three apart.
void joinAcrossGaps(WorkShapes &shapes)
{
    LooseEnds ends, corners;
    std::vector<size_t> shapeOf; // for each chain
    for (size_t i = 0; i < shapes.size(); ++i)
        for (const WorkShapePtr &chain : chainsOf(shapes[i])) {
            addLooseEnds(ends, chain->elements, shapeOf.size(), &corners);
            shapeOf.push_back(i);
        }
    sortFromLeftToRight(ends);
    sortFromLeftToRight(corners);
    const std::vector<size_t> nearest = nearestOf(ends);
    std::vector<size_t> group(shapeOf.size()); // the first chain that each hangs together with
    std::vector<bool> isOpen(shapeOf.size());
    for (size_t i = 0; i < group.size(); ++i)
        group[i] = i;
    const auto firstOf = [&](size_t chain) {
        while (group[chain] != chain)
            chain = group[chain] = group[group[chain]];
        return chain;
    };
    for (size_t i = 0; i < ends.size(); ++i) {
        const size_t near = nearest[i];
        // Two ends are met only if each is the nearest to the other. One whose neighbour prefers a
        // third may still touch a corner of another chain.
        const bool isMet = near != i && nearest[near] == i;
        const size_t other = isMet ? ends[near].chain : chainAtCornerNear(ends[i], corners);
        if (!isMet && other == ends[i].chain) {
            isOpen[other] = true;
            continue;
        }
        // The braces make std::minmax return values; with two plain arguments it would return
        // references to temporaries that are gone by the next line.
        const auto [first, second] = std::minmax({firstOf(ends[i].chain), firstOf(other)});
        group[second] = first;
    }
    // Has to wait until the groups are complete, because the first chain of a group, whose mark
    // decides about merging, may change until then.
    for (size_t i = 0; i < group.size(); ++i)
        if (isOpen[i])
            isOpen[firstOf(i)] = true;
    for (size_t i = 0; i < group.size(); ++i) {
        const auto [first, second] = std::minmax({shapeOf[firstOf(i)], shapeOf[i]});
        if (first == second || isOpen[firstOf(i)])
            continue;
        shapes[first]->mergeShape(*shapes[second]);
        shapes[second] = nullptr;
        // The chains of the merged shape now belong to the one that remains; otherwise a later
        // turn would reach for the pointer just cleared.
        std::replace(shapeOf.begin(), shapeOf.end(), size_t(second), size_t(first));
    }
    std::erase(shapes, nullptr);
}

static bool isArc(const Element &element)
{
    return element.type() == ElementType::Arc;
}

bool isSmallRounding(const Element &element, const Element &line)
{
    return isArc(element) && element.length() <= kBothMiss && line.type() == ElementType::Line
        && line.length() > kLongSide;
}

bool meetsAtStart(const Element &element, const Element &other, Point end)
{
    // A line drawn beyond a rounding may end nearer to the rounding's other end.
    const bool isRounding = isSmallRounding(element, other);
    const auto away = [&](Point point) {
        return isRounding ? other.shortestDistanceToPoint(point) : point.distance(end);
    };
    return away(element.start()) <= away(element.end());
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
        leavesAtStart = meetsAtStart(current, next, next.start());
    } else if (isArc(next)) {
        entersAtStart = meetsAtStart(next, current, current.end());
    }
    exit = leavesAtStart ? current.start() : current.end();
    entry = entersAtStart ? next.start() : next.end();
}

// For ends that are already known. A point that does not equal the start of its element is taken
// for the end without a further check.
Joint::Joint(Point exit, const Element &current, Point entry, const Element &next)
    : exit(exit)
    , entry(entry)
    , leavesAtStart(exit.equals(current.start()))
    , entersAtStart(entry.equals(next.start()))
{
}

// Goes by the sides noted when the Joint was made, so the ends of neither element may have been
// swapped since.
void Joint::meetAt(Point point, Element &current, Element &next) const
{
    leavesAtStart ? current.setStart(point) : current.setEnd(point);
    entersAtStart ? next.setStart(point) : next.setEnd(point);
    current.finalizeGeometry();
    next.finalizeGeometry();
}

static ElementPtr pointerTo(const Element &element)
{
    // The exception takes pointers to elements that are not const. The result is empty for an
    // element that no shared_ptr owns.
    return std::const_pointer_cast<Element>(element.weak_from_this().lock());
}

Point meetingOf(const Joint &joint, const Element &current, const Element &next)
{
    constexpr double kMostGaps = 6; // away; sides that turn by less than 10 degrees may cross anywhere
    // A gap of 0.1 lets the meeting lie up to 0.6 from both ends, if kFarthestCorner allows as
    // much. An arc 0.8 long lowers this to 0.4.
    double reach = std::min<double>(kFarthestCorner, kMostGaps * joint.exit.distance(joint.entry));
    for (const Element *side : {&current, &next})
        if (isArc(*side)) // whose ends must not pass each other: it would run all the way round
            reach = std::min<double>(reach, side->length() / 2);
    Point meeting = current.findPointOfIntersectionWith(next, midPoint(joint.exit, joint.entry), false);
    const bool isNear = meeting.closeTo(joint.exit, reach) && meeting.closeTo(joint.entry, reach);
    // If the crossing is missing or too far off, a gap up to kWidestGap is closed on the spot:
    // halfway between two lines or two arcs, otherwise at the end of the arc. The exception below
    // is left for wider gaps whose sides have no crossing.
    if (!isNear && joint.exit.closeTo(joint.entry, kWidestGap))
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
             .elements = {pointerTo(current), pointerTo(next)},
             .locations = {joint.exit, joint.entry}});
    return meeting;
}

void filletCurrentElementToNext(Element &current, Element &next)
{
    const Joint joint(current, next);
    if (&current != &next && !joint.isClosed())
        joint.meetAt(meetingOf(joint, current, next), current, next);
}

void announceGap(float tolerance, QUuid drawing)
{
    if (tolerance > kMeets)
        publishFix(
            {.title = "Gap in Finished outline",
             .description
             = QString("Test for next Finished outline element changed from 1/16\" to: %1 cm").arg(tolerance),
             .reason = AutoFixReason::DimensionOutlineGap,
             .drawing = drawing,
             .callingFunction = "FindNextElementWithPoint",
             .distance = tolerance});
}

static void join(const LooseEnd &end, const LooseEnd &other)
{
    // The first side is turned to lead up to the gap, the second to lead away from it. The Joint
    // must be made after that, since it notes which ends its points are.
    if (end.point.equals(end.element->start()))
        swapLineEnds(*end.element);
    if (other.point.equals(other.element->end()))
        swapLineEnds(*other.element);
    const Joint joint(end.point, *end.element, other.point, *other.element);
    if (!joint.isClosed())
        joint.meetAt(meetingOf(joint, *end.element, *other.element), *end.element, *other.element);
}

void closeGapNear(Point point, const ElementList &elements, QUuid drawing)
{
    LooseEnds ends;
    for (const ElementPtr &element : elements)
        for (const Point end : {element->start(), element->end()})
            if (end.closeTo(point, kBothMiss)
                && std::none_of(elements.begin(), elements.end(), [&](const ElementPtr &other) {
                       return other != element && other->isCloseToEndpoint(end);
                   }))
                ends.push_back({end, element, 0});
    // With any other number of loose ends it is not clear which belong together, and an element is
    // not joined to itself.
    if (ends.size() != 2 || ends[0].element == ends[1].element)
        return;
    const double gap = ends[0].point.distance(ends[1].point);
    if (gap > kWidestGap)
        return;
    // Names the smallest listed gap that covers this one: 0.2 cm is announced as 3/32 inch, about
    // 0.238 cm. The check above keeps the search from running off the end of the list.
    announceGap(*std::lower_bound(std::begin(kGaps), std::end(kGaps), gap), drawing);
    join(ends[0], ends[1]);
}

void closeGapsBesideArcs(const ElementList &elements, QUuid drawing)
{
    ElementList sides;
    for (const ElementPtr &element : elements)
        if (element->isLinear())
            sides.push_back(element);
    // Two sides may be of either kind; from three on, all have to be arcs.
    if (sides.size() < 2 || (sides.size() > 2 && !shapeComprisingOnlyArcs(sides)))
        return;
    for (const ElementPtr &side : sides)
        for (const Point end : {side->start(), side->end()})
            closeGapNear(end, sides, drawing);
}

// Where the elements cross no farther than a gap from both ends; missing elsewhere.
static Point crossingBefore(const LooseEnd &end, const LooseEnd &other)
{
    for (const Point crossing : end.element->getIntersections(*other.element, true))
        if (crossing.closeTo(end.point, kWidestGap) && crossing.closeTo(other.point, kWidestGap))
            return crossing;
    return {};
}

void trimCrossedCorners(const ElementList &elements, QUuid drawing)
{
    LooseEnds ends;
    addLooseEnds(ends, elements);
    sortFromLeftToRight(ends);
    std::vector<bool> isJoined(ends.size());
    for (size_t i = 0; i < ends.size(); ++i)
        for (size_t j = i + 1; j < ends.size() && ends[j].point.x - ends[i].point.x <= kBothMiss; ++j) {
            // Ends within kWidestGap of each other are no case for trimming. A joined end is
            // passed over because its LooseEnd still holds the old point, which the element may no
            // longer end at.
            if (isJoined[i] || isJoined[j] || ends[i].element == ends[j].element
                || ends[i].point.closeTo(ends[j].point, kWidestGap))
                continue;
            const Point crossing = crossingBefore(ends[i], ends[j]);
            if (!crossing.isValid())
                continue;
            const double beyond
                = std::max(crossing.distance(ends[i].point), crossing.distance(ends[j].point));
            join(ends[i], ends[j]);
            isJoined[i] = isJoined[j] = true;
            publishFix(
                {.title = "Lines beyond a corner",
                 .description = QString("Shortened to where they cross, by up to: %1 cm").arg(beyond),
                 .reason = AutoFixReason::GeometryOutlineGapRequiringFillet,
                 .drawing = drawing,
                 .callingFunction = "FilletCurrentElementToNext",
                 .distance = beyond},
                {ends[i].element.get(), ends[j].element.get()});
            break;
        }
}

} // namespace vardel
