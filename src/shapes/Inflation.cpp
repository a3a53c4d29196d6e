/*
 * Derives from each finished outline the one that is sawn, with its sides moved by the offsets of
 * their edge styles, and does the same the other way for holes. inflate first copies outline and
 * cutouts, so that the finished ones stay as drawn, and inflateOutline then takes the copy through
 * a fixed order of steps: sharpen, move, add notches, close the joints, untangle. The steps share
 * the list, whose neighbours have to stay neighbours, and the drawn polygon, against which they
 * tell stone from air. At the end the outlines are walked once more to check for gaps.
 */
#include "model/elements/Lists.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineEdges.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Backsplash.h"
#include "shapes/Circles.h"
#include "shapes/Gaps.h"
#include "shapes/OutlineOrder.h"
#include "shapes/OutlineWalk.h"
#include "shapes/ShapeBuild.h"
#include "shapes/Untangle.h"

#include <set>

namespace vardel {

using namespace geometry;

static constexpr float kProbe = 0.01f; // beside an element it lies in the stone or not

// An element whose style is not in the set has no allowance and stays where it is.
static float allowance(const Element &element, const EdgeStyleSetEntity &styles)
{
    const EdgeStyle *style = styles.getEdgeStyle(element.edgeStyle);
    return style ? style->slabLayout.offset : 0;
}

static void inflateLine(LineElement &line, const Polygon &finished, float distance)
{
    const auto beside = [&](float offset) {
        return getPerpendicularOffsetPoint(line.start(), line.end(), offset, line.mid());
    };
    // The probe tells on which side the stone lies, so the direction of the line does not matter.
    // If it hits stone at +0.01, a distance of 3 becomes -3. For a hole the area is the hole
    // itself and the distance is negative, which moves the line into it.
    const Point target = beside(finished.containsPoint(beside(kProbe)) ? -distance : distance);
    line.offset(target.x - line.mid().x, target.y - line.mid().y);
    line.finalizeGeometry();
}

static bool bulgesInto(const Polygon &area, const ArcElement &arc)
{
    // The point lies just beyond the middle of the arc, seen from its origin.
    return area.containsPoint(calculatePoint(arc.origin(), arc.mid(), arc.radius() + kProbe));
}

// An arc too small for the distance becomes the line between its ends, moved out.
static ElementPtr inflateArc(
    const std::shared_ptr<ArcElement> &arc, const Polygon &area, bool isHole, float distance)
{
    // Moving the edge outward widens an arc that bulges out and tightens a hollow one, so with a
    // distance of 3 the first gets 3 and the second -3.
    const bool isHollow = bulgesInto(area, *arc);
    if (isHollow)
        distance = -distance;
    if (std::abs(distance) < arc->radius() || (isHole && isHollow)) { // what reaches into a hole grows
        arc->offsetAndResize(distance);
        arc->finalizeGeometry();
        return arc;
    }
    // An outward arc is run through from end to start in a clockwise outline, and the line that
    // replaces it takes over that direction.
    auto line = isHollow ? std::make_shared<LineElement>(arc->start(), arc->end())
                         : std::make_shared<LineElement>(arc->end(), arc->start());
    line->edgeStyle = arc->edgeStyle;
    // The middle of the arc gives the direction. The negative distance of a hollow leads away from
    // it, which is again out of the stone.
    const Point target = calculatePoint(line->mid(), arc->mid(), distance);
    line->offset(target.x - line->mid().x, target.y - line->mid().y);
    line->finalizeGeometry();
    return line;
}

// The sides of an inner corner, moved out, meet before a small rounding: it is sawn as if it were sharp.
static void sharpenInnerCorners(
    ElementList &outline, const Polygon &area, bool isHole, const EdgeStyleSetEntity &styles)
{
    for (size_t i = 0; i < outline.size() && outline.size() > 3; ++i) {
        const auto *arc = as<ArcElement>(outline[i]);
        Element &before = *outline[(i ? i : outline.size()) - 1], &after = *outline[(i + 1) % outline.size()];
        // The larger allowance of the two neighbours decides: with 3 and 1, a radius of 2 is
        // sharpened and one of 4 stays. Without any allowance no arc is touched.
        if (!arc || arc->radius() > std::max(allowance(before, styles), allowance(after, styles)))
            continue;
        const Point corner = before.findPointOfIntersectionWith(after, arc->mid(), false);
        // The sharp corner has to lie in the stone: within the area of an outline, but outside
        // that of a hole. At an outer corner of the stone it lies in the air, and the rounding
        // stays.
        if (!corner.closeTo(arc->mid(), kFarthestCorner) || area.containsPoint(corner) == isHole)
            continue;
        Joint(before, after).meetAt(corner, before, after);
        // Steps back so that the element that slides into this slot is looked at too. At 0 the
        // index wraps around, and the loop's increment brings it back to 0.
        outline.erase(outline.begin() + int(i--));
    }
}

static void inflateElements(
    ElementList &outline, const Polygon &area, bool isHole, const EdgeStyleSetEntity &styles)
{
    for (ElementPtr &element : outline) {
        // A negative offset moves the side of an outline inward but leaves that of a hole alone.
        const float own = allowance(*element, styles), distance = isHole ? -std::max(own, 0.f) : own;
        if (std::abs(distance) <= kEqualityTolerance)
            continue;
        // A replaced arc gets a new pointer in this slot. It is then no longer found among the
        // outward arcs, and its joints go by the nearest ends.
        if (auto *line = as<LineElement>(element))
            inflateLine(*line, area, distance);
        else if (element->type() == ElementType::Arc)
            element = inflateArc(std::static_pointer_cast<ArcElement>(element), area, isHole, distance);
    }
}

static ElementPtr bridge(const Joint &joint, int edgeStyle)
{
    auto line = std::make_shared<LineElement>(joint.exit, joint.entry);
    line->edgeStyle = edgeStyle;
    return line;
}

// Arcs that bulge out of the stone: a clockwise outline runs through them from their end to their start.
using OutwardArcs = std::set<ElementPtr>;

// Has to run before the sides move, as the probe compares the arcs with the area as drawn.
static OutwardArcs findOutwardArcs(const ElementList &outline, const Polygon &area)
{
    OutwardArcs arcs;
    if (!shapeComprisingOnlyArcs(outline)) // which runs the other way
        for (const ElementPtr &element : outline)
            if (const auto *arc = as<ArcElement>(element); arc && !bulgesInto(area, *arc))
                arcs.insert(element);
    return arcs;
}

// Once the sides are moved out, a short arc may end nearer to its other neighbour.
static Joint jointOf(const ElementPtr &current, const ElementPtr &next, const OutwardArcs &outward)
{
    const Joint nearest(*current, *next);
    return {
        outward.contains(current) ? current->start() : nearest.exit, *current,
        outward.contains(next) ? next->end() : nearest.entry, *next};
}

// At an inner corner moved neighbours cross or touch.
static bool meet(const Element &current, const Element &next, const Joint &joint)
{
    const Point point = current.findPointOfIntersectionWith(next, joint.exit, false);
    // The crossing must lie on both elements; one on their extensions leaves a gap that a notch
    // has to fill.
    return point.isValid() && current.shortestDistanceToPoint(point) <= kMeets
        && next.shortestDistanceToPoint(point) <= kMeets;
}

// Where neighbours move apart by different distances, a line leads from one to the other.
static void addNotchesToElementsWithVaryingEdgeOffsets(
    ElementList &outline, const OutwardArcs &outward, const EdgeStyleSetEntity &styles)
{
    // Asked before the first notch is added, which makes the size 3. The list is then arc, notch,
    // arc, and index 2 is the joint from the second arc back to the first, so its ends are those
    // opposite the ends of the notch.
    const bool isOfTwoArcs = outline.size() == 2 && shapeComprisingOnlyArcs(outline);
    for (size_t i = 0; i < outline.size(); ++i) {
        const Element &current = *outline[i], &next = *outline[(i + 1) % outline.size()];
        const float ours = allowance(current, styles), theirs = allowance(next, styles);
        Joint joint = jointOf(outline[i], outline[(i + 1) % outline.size()], outward);
        if (isOfTwoArcs && i == 2) { // both joints are as near, and one has its notch
            joint.exit = current.getOppositePoint(outline[1]->end());
            joint.entry = next.getOppositePoint(outline[1]->start());
        }
        if (std::abs(ours - theirs) <= kEqualityTolerance || meet(current, next, joint))
            continue;
        // The notch takes the style of the side without an allowance: with 3 and 0 that of the
        // next one, with 0 and 3 that of the current one. If both have one, it is the next one's.
        const ElementPtr notch = bridge(joint, ours != 0 ? next.edgeStyle : current.edgeStyle);
        // The index moves onto the notch, so the loop goes on with the element after it and does
        // not compare the notch with its neighbours.
        outline.insert(outline.begin() + int(++i), notch);
    }
}

static void extendCurrentTowardsNext(
    Element &current, const Element &next, bool atStart, const EdgeStyleSetEntity &styles)
{
    // A side that has not moved itself must still reach a neighbour that has, and so goes by the
    // distance of that one.
    const float own = allowance(current, styles), distance = own != 0 ? own : allowance(next, styles);
    if (current.start().equals(current.end()))
        return; // it leads nowhere
    if (auto *line = as<LineElement>(&current)) {
        atStart ? line->extendAtStartByDistance(distance) : line->extendAtEndByDistance(distance);
        line->finalizeGeometry();
    } else if (auto *arc = as<ArcElement>(&current); arc && arc->isCircular()) {
        const float most = std::min(distance, arc->radius()); // else a small one comes back to itself
        atStart ? arc->extendAtStartByDistance(most) : arc->extendAtEndByDistance(most);
    }
}

static void buildAValidTwoElementShape(const ElementList &outline)
{
    Element &first = *outline[0], &second = *outline[1];
    // A full circle has no crossings to meet at.
    if (arcsShareBothVertices(first, second, shapeComprisingOnlyArcs(outline) ? kMeets : kSamePlace))
        return;
    // Both crossings are found before an end is changed, because moving the first would alter what
    // the second is calculated from.
    const Point atStart = first.findPointOfIntersectionWith(second, first.start(), false);
    const Point atEnd = first.findPointOfIntersectionWith(second, first.end(), false);
    if (!allValid(atStart, atEnd))
        throw ShapeBuilderException(
            {.error = "ShapeBuilder_Inflation_IntersectFailed",
             .detailedError
             = "BuildAValidTwoElementShape: inflation of outline failed to meet at an element intersection",
             .status = ShapeBuildStatus::FilletElements,
             .elements = outline,
             .badElements = {outline[1], outline[0]},
             .locations = {first.start(), first.end(), second.start(), second.end()}});
    // Compares the ends as they were, so it has to come before they are set. If the first runs
    // from 0 to 10 and the second from 10 to 0, the distances are 10 and 0, and the second one
    // gets the two crossings the other way around.
    const bool isForward = second.start().distance(first.start()) < second.end().distance(first.start());
    first.setStart(atStart);
    first.setEnd(atEnd);
    second.setStart(isForward ? atStart : atEnd);
    second.setEnd(isForward ? atEnd : atStart);
    first.finalizeGeometry();
    second.finalizeGeometry();
}

static void filletElements(ElementList &outline, const OutwardArcs &outward, const EdgeStyleSetEntity &styles)
{
    if (outline.size() == 2)
        return buildAValidTwoElementShape(outline);
    constexpr float kFarthest = 4 * kFarthestCorner; // the sides of a sharp point would meet far beyond it
    std::set<const Element *> outOfRound; // as drawn: the gaps that close here are too small to count
    for (const ElementPtr &element : outline)
        if (const auto *arc = as<ArcElement>(element); arc && !arc->isCircular())
            outOfRound.insert(arc);
    for (size_t i = 0; i < outline.size(); ++i) {
        Element &current = *outline[i], &next = *outline[(i + 1) % outline.size()];
        Joint joint = jointOf(outline[i], outline[(i + 1) % outline.size()], outward);
        const bool isLine = current.type() == ElementType::Line;
        if (joint.isClosed()) {
            // Other programs chain only what meets exactly.
            joint.meetAt(isLine ? joint.entry : joint.exit, current, next);
            continue;
        }
        // Elements of the same type with a small gap may be refused by meetingOf, whose exception
        // leaves this method. Beyond that, an arc that is out of round is not asked for a
        // crossing; it meets its neighbour just where their ends nearly touch.
        Point meeting;
        if (current.type() == next.type() && joint.exit.closeTo(joint.entry, kWidestGap))
            meeting = meetingOf(joint, current, next); // as drawn ones do
        else if (!outOfRound.contains(&current) && !outOfRound.contains(&next))
            meeting = current.findPointOfIntersectionWith(next, joint.exit, false);
        else if (joint.exit.closeTo(joint.entry, kMeets))
            meeting = isLine ? joint.entry : joint.exit; // an arc keeps its end
        if (meeting.closeTo(joint.exit, kFarthest)) {
            joint.meetAt(meeting, current, next);
            continue;
        }
        if (!joint.exit.closeTo(joint.entry, kShortestPart)) { // else it would lead past the next one
            extendCurrentTowardsNext(current, next, joint.leavesAtStart, styles);
            // The extension has moved the end, and the bridge must start at the new one.
            joint.exit = joint.leavesAtStart ? current.start() : current.end();
        }
        const int edgeStyle = allowance(current, styles) == 0 ? current.edgeStyle : next.edgeStyle;
        outline.insert(outline.begin() + int(++i), bridge(joint, edgeStyle));
    }
}

// Cutouts leave the other things in the shape, but their texts stay there.
static void configureShapeForInflation(WorkShape &shape)
{
    const EdgeStyleSetEntity &styles = shape.context.styles;
    ElementList texts;
    std::erase_if(shape.nonOutlineElements, [&](const ElementPtr &element) {
        if (!element->elements())
            return false;
        // The texts go before the cutout is cloned, so neither of its copies holds them. They are
        // collected apart because the list they return to is being walked here.
        std::erase_if(*element->elements(), [&](const ElementPtr &child) {
            const bool isText = child->type() == ElementType::Text;
            if (isText)
                texts.push_back(child);
            return isText;
        });
        shape.finishedCutouts.push_back(element->clone());
        return true;
    });
    append(shape.nonOutlineElements, texts);
    // Copied before the finished list is thinned out below, so a cutout that needs no offset is
    // still among the unfinished ones.
    for (const ElementPtr &cutout : shape.finishedCutouts)
        if (!hasStyle(*cutout, kDrillHole, styles))
            shape.unfinishedCutouts.push_back(cutout->clone());
    shape.unfinishedOutline = cloneTree(shape.finishedOutline);
    std::erase_if(
        shape.finishedCutouts, [&](const ElementPtr &cutout) { return requiresNoOffset(*cutout, styles); });
}

// A hole is sawn smaller than it will be, all else larger. Notches whose mouths close become holes, which are
// answered.
static std::vector<ElementList> inflateOutline(
    ElementList &outline, const Polygon &area, bool isHole, const EdgeStyleSetEntity &styles)
{
    sharpenInnerCorners(outline, area, isHole, styles);
    // For a hole no arcs are named, and its joints go by the nearest ends.
    const OutwardArcs outward = isHole ? OutwardArcs() : findOutwardArcs(outline, area);
    inflateElements(outline, area, isHole, styles);
    addNotchesToElementsWithVaryingEdgeOffsets(outline, outward, styles);
    filletElements(outline, outward, styles);
    return untangle(outline);
}

// The corners that are left of a hull when all its sides move in; none when it is too narrow.
static Points movedIn(const Points &hull, double distance)
{
    // Cuts the hull along each of its sides in turn, moved in by the distance. A square of 10 by
    // 10 becomes 4 by 4 at distance 3; at 6 the cuts of opposite sides leave nothing.
    Points left = hull;
    for (size_t i = 0; i < hull.size(); ++i) {
        const Point from = hull[i], to = hull[(i + 1) % hull.size()];
        // How far the point lies beyond the moved side, negative when it is cut off. The hull has
        // to run with its inside on the left.
        const auto room = [&](Point point) { return isLeft(point, from, to) / from.distance(to) - distance; };
        Points kept;
        for (size_t j = 0; j < left.size(); ++j) {
            const Point here = left[j], next = left[(j + 1) % left.size()];
            const double before = room(here), after = room(next);
            if (before >= 0)
                kept.push_back(here);
            // The edge crosses the cut, in proportion to the room at its ends: with 6 and -2 on a
            // length of 16, the new corner is 12 from here.
            if ((before >= 0) != (after >= 0))
                kept.push_back(
                    calculatePoint(here, next, float(here.distance(next) * before / (before - after))));
        }
        left = std::move(kept);
    }
    return left;
}

// Where the sides of a narrow hole would move past each other, only its corners do. A slot without room for
// that is sawn as drawn.
static void deflateHole(ElementList &hole, const EdgeStyleSetEntity &styles)
{
    constexpr double kMostOfIt = 0.75;
    // A deep copy, since the attempt below changes the elements themselves and may fail half way.
    const ElementList drawn = cloneTree(hole);
    const Polygon area = createPolygonFromClockwiseOutline(hole).value_or(Polygon());
    float distance = 0, length = 0;
    for (const ElementPtr &side : hole) {
        distance = std::max(distance, allowance(*side, styles));
        length += side->linearLength();
    }
    try {
        inflateOutline(hole, area, true, styles);
        traverseGeometryOutlineCheckingForGaps(hole);
        const auto left = createPolygonFromClockwiseOutline(hole);
        // Sides that pass each other in one direction turn the outline around, but in both
        // directions they turn it back. The area shows it: for 10 by 10 at distance 6, 200 is not
        // more than 40 * 6. A slot of 100 by 10 at distance 3 passes, and its 376 are more than
        // 0.75 * 340.
        const bool hasRoom = 2 * area.area() > length * distance; // else the sides have moved past each other
        if (left && hasRoom && isClockwiseAligned(*left) == isClockwiseAligned(area)
            && left->area() >= kMostOfIt * (area.area() - length * distance))
            return;
    } catch (const std::exception &) { // nothing that could be sawn
    }
    hole = drawn;
    const Points hull = area.monotoneChainConvexHull(), corners = movedIn(hull, distance);
    // The hull may stand for the hole just where it is hardly larger, so a hole with a deep notch
    // stays as drawn.
    if (corners.size() < 3 || Polygon(hull).area() > 1.01 * area.area())
        return;
    hole.clear();
    Point from = corners.front();
    // Runs backward from the first corner and ends there again, which closes the hole and turns it
    // the other way around than the hull. Corners that nearly coincide are skipped, as they would
    // give sides without length.
    for (size_t i = corners.size(); i-- > 0;) {
        if (from.distance(corners[i]) <= kReasonableEqualityTolerance)
            continue;
        hole.push_back(std::make_shared<LineElement>(from, corners[i]));
        from = corners[i];
        hole.back()->edgeStyle = drawn.front()->edgeStyle;
        hole.back()->finalizeGeometry();
    }
    if (hole.size() < 3)
        hole = drawn;
}

static void inflateFinishedOutlineToUnfinishedOutline(WorkShape &shape)
{
    const EdgeStyleSetEntity &styles = shape.context.styles;
    // Taken from the finished outline, so the probes still see the drawn stone while the sides of
    // the copy move.
    shape.boundingPolygon = createPolygonFromClockwiseOutline(shape.finishedOutline).value_or(Polygon());
    const auto holes = inflateOutline(shape.unfinishedOutline, shape.boundingPolygon, false, styles);
    for (const ElementPtr &cutout : shape.unfinishedCutouts)
        if (cutout->type() == ElementType::DropIn) {
            ElementList &hole = *cutout->elements();
            returnOutlineElementsToCW(hole);
            deflateHole(hole, styles);
        } else if (const float distance = 2 * allowance(*cutout, styles); distance > kEqualityTolerance) {
            // The distance holds the allowance twice, once for either side of the cutout: 3 makes
            // 6.
            cutout->offsetAndResize(-distance);
        }
    // Added after the loop, because these holes come from sides that have moved already and must
    // not shrink again.
    for (const ElementList &hole : holes)
        shape.unfinishedCutouts.push_back(createDropInFromElementList(hole));
}

void inflate(ShapeBuild &build)
{
    const EdgeStyleSetEntity &styles = build.context.styles;
    for (const WorkShapePtr &shape : build.shapes) {
        build.checkCancelToken();
        configureShapeForInflation(*shape);
        // Templates and backsplashes keep their outline as drawn, and so do their cutouts. They
        // are checked for gaps all the same.
        if (!build.options.isTemplateLayout
            && !isBacksplashShape(
                shape->finishedOutline, buildEdgesFromOutlineElements(shape->unfinishedOutline, styles),
                styles))
            inflateFinishedOutlineToUnfinishedOutline(*shape);
        traverseGeometryOutlineCheckingForGaps(shape->unfinishedOutline);
        for (const ElementPtr &cutout : shape->unfinishedCutouts)
            if (cutout->type() == ElementType::DropIn)
                traverseGeometryOutlineCheckingForGaps(*cutout->elements());
    }
}

} // namespace vardel
