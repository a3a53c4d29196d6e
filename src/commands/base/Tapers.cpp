#include "commands/base/Tapers.h"

#include "commands/base/PagePieces.h"
#include "core/Geometry.h"
#include "model/elements/Fillet.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/JobContext.h"
#include "shapes/Tolerances.h"

namespace vardel {

using namespace geometry;

static constexpr float kLongestTaper = kOneFoot;
static constexpr double kSteepestTaper = degreesToRadians(30);

static bool leadAlike(Point from1, Point to1, Point from2, Point to2)
{
    return std::abs(std::remainder(from1.radiansTo(to1) - from2.radiansTo(to2), kTwoPi)) <= kSteepestTaper;
}

void followWall(
    Element &side, const FoundElement &found, const Element &other, Point hitPoint,
    const DrawingContext &page)
{
    const EdgeStyleSetEntity &styles = *page.job.edgeStyleSet;
    const Point drawnOn = cornerOf(side, other, hitPoint);
    if (!isLive(found) || !hasNonDefaultEdge(*found.element, styles) || side.type() != ElementType::Line
        || side.length() > kLongestTaper || !drawnOn.isValid())
        return;
    const Point tip = side.findClosestLineSegmentPoint(drawnOn),
                begin = side.findFarthestLineSegmentPoint(drawnOn),
                inside = other.findFarthestLineSegmentPoint(drawnOn);
    // Its tip may have been moved before, so that the wall now ends behind it.
    const auto isWall = [&](const LineElement &line) {
        const Point near = line.findClosestLineSegmentPoint(tip),
                    far = line.findFarthestLineSegmentPoint(tip);
        return line.shortestDistanceToPoint(tip) <= kLongestTaper && leadAlike(near, far, tip, begin)
            && line.project(tip).closeTo(tip, kWidestGap)
            && isLeft(begin, near, far) * isLeft(inside, near, far) > 0; // cabinets end below the stone
    };
    bool goesOn = false;
    Point corner = drawnOn;
    for (const ElementPtr &element : found.container ? *found.container->elements() : page.entity.elements) {
        const auto *line = as<LineElement>(element);
        if (!line || !isLive(*line) || element == found.element)
            continue;
        if (hasNonDefaultEdge(*line, styles)) {
            const Point far = line->findFarthestLineSegmentPoint(begin);
            goesOn |= line->isConnectedToEndpoint(begin) && leadAlike(far, begin, begin, tip);
        } else if (isWall(*line)) {
            const Point meeting = cornerOf(*line, other, hitPoint);
            if (meeting.closeTo(drawnOn, kLongestTaper) && meeting.distance(inside) < corner.distance(inside))
                corner = meeting;
        }
    }
    if (!goesOn || corner.equals(drawnOn))
        return;
    tip.equals(side.start()) ? side.setStart(corner) : side.setEnd(corner);
    side.finalizeGeometry();
}

} // namespace vardel
