/*
 * Brings the ends and straight parts of seams onto the sides, corners and other seams that they
 * were drawn toward or beside. Helpers first choose a place without changing anything; moveEnd,
 * repairEnd or one of the lead functions then writes it into the parts and finalizes the seam.
 * Parts and sides are shared pointers changed in place, so callers see the result in their own
 * lists. A default Point stands for a missing place. Moves are published as fixes, though small
 * ones within kMeets can pass silently.
 */
#include "shapes/SeamEnds.h"

#include "model/outline/OutlineElements.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Gaps.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

using namespace geometry;

// Where the seam's last part, drawn out beyond the end, meets a target or its corner nearest to it.
static Point meetingNear(Point end, const Element &part, const ElementList &targets)
{
    // Only this copy is drawn out, not the part. It still covers the whole part, so an end that
    // ran past a side finds the meeting behind it.
    LineElement course(part.start(), part.end());
    end.closeTo(course.start(), kMeets) ? course.extendAtStartByDistance(kTwoInches)
                                        : course.extendAtEndByDistance(kTwoInches);
    Point nearest;
    double best = kSeamReach + kMeets;
    for (const ElementPtr &target : targets) {
        Points meetings = course.getIntersections(*target, true);
        // A corner on the course counts too, whether or not getIntersections reports it.
        for (const Point corner : {target->start(), target->end()})
            if (course.shortestDistanceToPoint(corner) <= kMeets)
                meetings.push_back(corner);
        for (const Point point : meetings)
            if (const double away = point.distance(end); away <= best) {
                best = away;
                nearest = point;
            }
    }
    return nearest;
}

// The nearest corner within the tolerance; missing when there is none.
static Point cornerNear(Point point, const ElementList &elements, double tolerance)
{
    Point nearest;
    for (const ElementPtr &element : elements)
        for (const Point end : {element->start(), element->end()})
            if (const double away = end.distance(point); away <= tolerance) {
                // With a tolerance of 2 and corners at 1.5, 0.5 and 1, the first two are taken in
                // turn and the third is refused. Of equally near corners the later one wins.
                tolerance = away;
                nearest = end;
            }
    return nearest;
}

static void moveEnd(SeamLineElement &seam, Element &part, Point end, Point to)
{
    end.closeTo(part.start(), kMeets) ? part.setStart(to) : part.setEnd(to);
    seam.finalizeGeometry();
}

static void repairEnd(SeamLineElement &seam, Element &part, Point end, Point to, QUuid drawing)
{
    // Asked before the move, while the old place still names an end of the part.
    const Point other = part.getOppositePoint(end);
    // With the other end at 0 and this end at 100, a new place at 102 lengthens the seam by 2, and
    // one at 99 shortens it by 1. The figure announced is the way between both places, so a
    // sideways move can exceed the change in length.
    const bool isLonger = other.distance(to) > other.distance(end);
    const double moved = to.distance(end);
    moveEnd(seam, part, end, to);
    publishFix(
        {.title = isLonger ? "Seamline Undershoot" : "Seamline Overshoot",
         .description
         = QString(isLonger ? "Lengthened seam by: %1 cm" : "Shortened seam by: %1 cm").arg(moved),
         .reason = isLonger ? AutoFixReason::UndershootingSeam : AutoFixReason::OvershootingSeam,
         .drawing = drawing,
         .callingFunction = isLonger ? "FixSeamOutlineUndershoot" : "FixSeamOutlineOvershoot",
         .distance = moved,
         .points = {to}},
        {&seam});
}

// Arcs are passed over, so a seam that ends in one gives null and callers have to test for it.
static ElementPtr partAt(Point end, const SeamLineElement &seam)
{
    for (const ElementPtr &part : *seam.elements())
        if (part->type() == ElementType::Line && part->isCloseToEndpoint(end))
            return part;
    return {};
}

// Not where a side goes straight on in another line or rounds a corner
static bool turnsAt(Point corner, const ElementList &sides)
{
    const Element *first = nullptr;
    for (const ElementPtr &side : sides)
        if (side->type() == ElementType::Line && side->isCloseToEndpoint(corner)) {
            // Each line is compared with the one found before it, so a corner where fewer than two
            // lines end is no turn.
            if (first && !areLinesParallel(first->start(), first->end(), side->start(), side->end()))
                return true;
            first = side.get();
        }
    return false;
}

// A corner beside the end, which the seam was meant to reach; missing when it meets a side before.
static Point cornerMeant(Point end, const Element &part, const ElementList &targets)
{
    const Point corner = cornerNear(end, targets, kWidestGap);
    if (!corner.isValid()
        || corner.distance(getLinePointPerpendicularToPoint(part.start(), part.end(), corner)) <= kMeets)
        return corner;
    const Point meeting = meetingNear(end, part, targets);
    // The side wins over the corner only if it is met nearer to the end, far enough from the
    // corner to be split there, and the corner is either beyond kWidestGap from the meeting or no
    // real turn.
    const bool isOnSide = meeting.isValid() && meeting.distance(end) < corner.distance(end)
        && !meeting.closeTo(corner, kShortestPart) // nearer to its end a side is not split
        && (!meeting.closeTo(corner, kWidestGap) || !turnsAt(corner, targets));
    return isOnSide ? Point() : corner;
}

void endSeamAtCorners(SeamLineElement &seam, const ElementList &sides, QUuid drawing)
{
    // Both ends are copied before the loop starts, so moving the first does not change which place
    // is looked up for the second.
    for (const Point end : {seam.start(), seam.end()}) {
        const ElementPtr part = partAt(end, seam);
        const Point corner = part ? cornerMeant(end, *part, sides) : Point();
        // A tiny snap is not announced, a longer move is. A missing corner must fail both tests,
        // as part may be null then.
        if (corner.closeTo(end, kMeets))
            moveEnd(seam, *part, end, corner);
        else if (corner.isValid())
            repairEnd(seam, *part, end, corner, drawing);
    }
}

// It lies along the line's middle part, or along all of it.
static bool isBeside(const Element &side, const Element &line)
{
    // The foot of the perpendicular may lie beyond the line's ends, but by no more than
    // kWidestGap, so a side that runs on much further is not beside it.
    const auto isNear = [&](Point corner) {
        const Point place = getLinePointPerpendicularToPoint(line.start(), line.end(), corner);
        return place.closeTo(corner, kWidestGap) && line.shortestDistanceToPoint(place) <= kWidestGap;
    };
    return side.type() == ElementType::Line && side.length() > kTwoInches && isNear(side.start())
        && isNear(side.end()) && areLinesParallel(side.start(), side.end(), line.start(), line.end());
}

static void announceBeside(const SeamLineElement &seam, double moved, QUuid drawing)
{
    if (moved > kMeets)
        publishFix(
            {.title = "Seamline beside a side",
             .description = QString("Led seam along the side, by up to: %1 cm").arg(moved),
             .reason = AutoFixReason::SeamUsedAsOutlineElement,
             .drawing = drawing,
             .callingFunction = "LeadSeamAlongSides",
             .distance = moved},
            {&seam});
}

void leadSeamAlongSides(SeamLineElement &seam, const ElementList &sides, QUuid drawing)
{
    ElementList &parts = *seam.elements();
    double moved = 0;
    // The list grows inside the loop, so it is walked by index. A part from 0 to 100 with corners
    // at 10 and 50 becomes 0 to 10, 10 to 50 and 50 to 100, and the index ends on the last of
    // these.
    for (size_t i = 0; i < parts.size(); ++i) {
        if (parts[i]->type() != ElementType::Line)
            continue;
        const Point start = parts[i]->start(), end = parts[i]->end();
        const Rect around = boxAround(*parts[i], kBothMiss);
        ElementList beside;
        for (const ElementPtr &side : sides)
            if (around.containsPoint(side->start()) && around.containsPoint(side->end())
                && isBeside(*side, *parts[i]))
                beside.push_back(side);
        // The corners must come in the order in which the part passes them, since each one splits
        // what the one before has left.
        std::sort(beside.begin(), beside.end(), [start](const ElementPtr &a, const ElementPtr &b) {
            return a->mid().distance(start) < b->mid().distance(start);
        });
        Points corners;
        for (const ElementPtr &side : beside)
            for (const Point corner :
                 {side->findClosestLineSegmentPoint(start), side->findFarthestLineSegmentPoint(start)})
                if (!corner.closeTo(start, kWidestGap) && !corner.closeTo(end, kWidestGap)
                    && turnsAt(corner, sides))
                    corners.push_back(corner);
        for (const Point corner : corners) {
            // Neighbouring sides share a corner; its second mention would make a part without
            // length.
            if (corner.closeTo(parts[i]->start(), kMeets))
                continue;
            moved = std::max(moved, parts[i]->shortestDistanceToPoint(corner));
            // Cloned before the end is moved, so the rest keeps the old end. The insertion below
            // makes it the current part for the next corner.
            const ElementPtr rest = parts[i]->clone();
            parts[i]->setEnd(corner);
            rest->setStart(corner);
            parts.insert(parts.begin() + int(++i), rest);
        }
    }
    seam.finalizeGeometry();
    announceBeside(seam, moved, drawing);
}

// Where the line crosses the straight side on which the point lies; missing near other corners.
static Point placeAlong(Point point, const Element &line, const ElementList &outline)
{
    Point place;
    for (const ElementPtr &side : outline) {
        // A corner in reach rules the place out, unless the point lies right on it and straight
        // lines merely go on there, as where a side was split at the seam's end.
        for (const Point corner : {side->start(), side->end()})
            if (corner.closeTo(point, kBothMiss)
                && (!corner.closeTo(point, kMeets) || side->type() != ElementType::Line
                    || turnsAt(corner, outline)))
                return {};
        if (side->type() == ElementType::Line && side->shortestDistanceToPoint(point) <= kWidestGap)
            place = findLineIntersection(line.start(), line.end(), side->start(), side->end());
    }
    return place.closeTo(point, kBothMiss) ? place : Point();
}

void leadSeamAlongOpening(
    SeamLineElement &seam, const ElementList &opening, const ElementList &outline, QUuid drawing)
{
    // A seam of several parts, or one that is an arc, finds no side below and is left as it is.
    const ElementPtr part = seam.elements()->size() == 1 ? seam.elements()->front() : nullptr;
    const auto side = std::find_if(opening.begin(), opening.end(), [&](const ElementPtr &element) {
        return part && part->type() == ElementType::Line && isBeside(*element, *part);
    });
    if (side == opening.end())
        return;
    const Point start = part->start(), end = part->end();
    const Point newStart = placeAlong(start, **side, outline), newEnd = placeAlong(end, **side, outline);
    // Near a real corner the ends have to stay, so the seam is only bent along the opening between
    // them.
    if (!newStart.isValid() || !newEnd.isValid())
        return leadSeamAlongSides(seam, opening, drawing);
    // The outline's corners at the old ends move along with the seam; otherwise they would stay
    // behind and the seam would no longer end on them.
    for (const auto &[from, to] : {std::pair(start, newStart), std::pair(end, newEnd)})
        for (const ElementPtr &beside : outline) // which got a corner where the seam ended
            if (beside->isCloseToEndpoint(from)) {
                from.closeTo(beside->start(), kMeets) ? beside->setStart(to) : beside->setEnd(to);
                beside->finalizeGeometry();
            }
    part->setStart(newStart);
    part->setEnd(newEnd);
    seam.finalizeGeometry();
    announceBeside(seam, std::max(start.distance(newStart), end.distance(newEnd)), drawing);
}

// The place nearest to the point where a side leads past it; the point itself where none does.
static Point placeOnSideNear(Point point, const ElementList &sides)
{
    Point nearest = point;
    double best = kWidestGap;
    for (const ElementPtr &side : sides) {
        const auto *arc = as<ArcElement>(side);
        const Point place = arc
            ? arc->getClosestPoint(point, true)
            : getLinePointPerpendicularToPointBetweenEnds(side->start(), side->end(), point);
        if (place.isValid() && place.distance(point) <= best) {
            best = place.distance(point);
            nearest = place;
        }
    }
    return nearest;
}

static void bringEndTo(const ElementList &targets, Point end, SeamLineElement &seam, const WorkShape &shape)
{
    const ElementPtr part = partAt(end, seam);
    // A seam that ends beside a corner of the outline leads to it.
    if (const Point corner = cornerNear(end, shape.finishedOutline, kMeets); corner.isValid()) {
        if (part)
            moveEnd(seam, *part, end, corner);
        return;
    }
    const auto meetsEnd = [end](const ElementPtr &target) { return target->isCloseToEndpoint(end); };
    const auto meetsSide = [end](const ElementPtr &target) {
        return !target->isCloseToEndpoint(end) && target->shortestDistanceToPoint(end) <= kTouches;
    };
    // Already on a side between its corners, so there is nothing to repair.
    if (std::any_of(targets.begin(), targets.end(), meetsSide))
        return;
    if (std::any_of(targets.begin(), targets.end(), meetsEnd)) {
        // Seams that meet each other just before a side all lead to one place on it.
        const Point side = placeOnSideNear(end, shape.finishedOutline);
        // Without a side in reach the place is the end itself and nothing moves. Otherwise the
        // seams with a straight part ending here are moved together, this one included, so that
        // they still meet.
        if (!side.closeTo(end, kMeets))
            for (const SeamLinePtr &other : buildSeamList(shape.elements))
                if (const ElementPtr its = partAt(end, *other))
                    repairEnd(*other, *its, end, side, shape.context.drawing);
        return;
    }
    Point meeting;
    if (part) {
        meeting = meetingNear(end, *part, targets);
        if (const Point corner = cornerNear(meeting, shape.finishedOutline, kMeets); corner.isValid())
            meeting = corner;
        // The corner that the seam was meant to reach has the last word over the plain meeting on
        // its course.
        if (const Point corner = cornerMeant(end, *part, targets); corner.isValid())
            meeting = corner;
    }
    // This is also reached when no straight part ends here, which is why part needs no test after
    // it. An end inside the bounding polygon is reported as stopping short, one outside as running
    // past.
    if (!meeting.isValid())
        throw ShapeBuilderException(
            {.error = shape.boundingPolygon.containsPoint(end) ? "ShapeBuilder_CheckForSeamUndershoot"
                                                               : "ShapeBuilder_CheckForSeamOvershoot",
             .detailedError = "IsSeamLineSplittingAShape: seamLine: " + seam.toString(),
             .badElements = *seam.elements(),
             .locations = {end}});
    repairEnd(seam, *part, end, meeting, shape.context.drawing);
}

void bringSeamEndsTo(const ElementList &targets, SeamLineElement &seam, const WorkShape &shape)
{
    bringEndTo(targets, seam.start(), seam, shape);
    // The end is read after the start was repaired, as a seam of one part may have changed its
    // course by then.
    bringEndTo(targets, seam.end(), seam, shape);
}

} // namespace vardel
