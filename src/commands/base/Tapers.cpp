/*
 * Finds short lines with an edge style that lead from another such line to the wall, and fits a
 * side's end to that wall. taperOf() looks for one at the end of a side; followWall() moves the
 * end of a side to where the wall meets the other line. Both rely on wallBehind(), which also
 * decides whether a line is a taper at all.
 */
#include "commands/base/Tapers.h"

#include "commands/base/PagePieces.h"
#include "core/Geometry.h"
#include "model/elements/Fillet.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/JobContext.h"
#include "shapes/Tolerances.h"

namespace vardel {

using namespace geometry;

// Also bounds how far from the tip a wall is sought, and how far followWall() may shift a corner.
static constexpr float kLongestTaper = kOneFoot;
static constexpr double kSteepestTaper = degreesToRadians(30);

static bool leadAlike(Point from1, Point to1, Point from2, Point to2)
{
    // The remainder copes with the jump at a full turn: 350 and 10 degrees differ by 340, which
    // becomes -20 and passes. Opposite directions fail, so the order of the points matters.
    return std::abs(std::remainder(from1.radiansTo(to1) - from2.radiansTo(to2), kTwoPi)) <= kSteepestTaper;
}

static const ElementList &linesBeside(const FoundElement &found, const DrawingContext &page)
{
    return found.container ? *found.container->elements() : page.entity.elements;
}

// The part of the wall behind the tip of a taper; null when the line is none.
static const LineElement *wallBehind(
    const FoundElement &taper, Point tip, Point inside, const DrawingContext &page)
{
    const EdgeStyleSetEntity &styles = *page.job.edgeStyleSet;
    if (!isLive(taper) || !hasNonDefaultEdge(*taper.element, styles)
        || taper.element->type() != ElementType::Line || taper.element->length() > kLongestTaper)
        return nullptr;
    const Point begin = taper.element->findFarthestLineSegmentPoint(tip);
    // The tip may have been moved before, so that the wall now ends behind it.
    const auto isWall = [&](const LineElement &line) {
        const Point near = line.findClosestLineSegmentPoint(tip),
                    far = line.findFarthestLineSegmentPoint(tip);
        // Seen from the tip, the wall must run back beside the taper, with begin and inside on the
        // same side of it. A point exactly on its line gives 0 and rules it out.
        return leadAlike(near, far, tip, begin) && line.project(tip).closeTo(tip, kWidestGap)
            && isLeft(begin, near, far) * isLeft(inside, near, far) > 0; // cabinets end below the stone
    };
    bool goesOn = false;
    const LineElement *wall = nullptr;
    double nearest = kLongestTaper;
    for (const ElementPtr &element : linesBeside(taper, page)) {
        const auto *line = as<LineElement>(element);
        if (!line || !isLive(*line) || element == taper.element)
            continue;
        if (hasNonDefaultEdge(*line, styles)) {
            const Point far = line->findFarthestLineSegmentPoint(begin);
            // Another line with an edge style must lead into the taper with little turn: 20
            // degrees will do, a square corner will not.
            goesOn |= line->isConnectedToEndpoint(begin) && leadAlike(far, begin, begin, tip);
        } else if (const double away = line->shortestDistanceToPoint(tip); away <= nearest && isWall(*line)) {
            wall = line;
            nearest = away;
        }
    }
    return goesOn ? wall : nullptr;
}

FoundElement taperOf(const FoundElement &side, Point end, Point inside, const DrawingContext &page)
{
    if (!isLive(side))
        return {};
    for (const ElementPtr &element : linesBeside(side, page)) {
        const Point tip = element->findFarthestLineSegmentPoint(end);
        if (element == side.element || !element->isConnectedToEndpoint(end))
            continue;
        const FoundElement found{element, side.container};
        const LineElement *wall = wallBehind(found, tip, inside, page);
        // The gap to the wall must shrink towards the tip: a line that runs parallel, 2 away at
        // both ends, is no taper.
        if (wall && wall->project(end).distance(end) > wall->project(tip).distance(tip) + kTouches)
            return found;
    }
    return {};
}

void followWall(
    Element &side, const FoundElement &found, const Element &other, Point hitPoint,
    const DrawingContext &page)
{
    const Point drawnOn = cornerOf(side, other, hitPoint);
    if (!drawnOn.isValid())
        return;
    const Point tip = side.findClosestLineSegmentPoint(drawnOn),
                inside = other.findFarthestLineSegmentPoint(drawnOn);
    const LineElement *wall = wallBehind(found, tip, inside, page);
    const Point corner = wall ? cornerOf(*wall, other, hitPoint) : Point();
    // The corner may only move towards inside: with drawnOn 30 away from it, a corner at 29 is
    // taken, while one at 31 leaves the side as it is.
    if (!corner.closeTo(drawnOn, kLongestTaper) || corner.distance(inside) >= drawnOn.distance(inside))
        return;
    tip.equals(side.start()) ? side.setStart(corner) : side.setEnd(corner);
    side.finalizeGeometry();
}

} // namespace vardel
