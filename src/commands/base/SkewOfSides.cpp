#include "commands/base/SkewOfSides.h"

#include "adornments/Adornments.h"
#include "core/Geometry.h"
#include "session/DrawingContext.h"

namespace vardel {

using namespace geometry;

// A short piece tells the direction only roughly: that of its whole wall counts, unless the wall bends.
static double directionOf(const Element &side, const DrawingContext &page)
{
    const LineEdgePtr wall = side.length() < 2 * kOneFoot && page.adornments
        ? page.adornments->findEdgeContaining(side)
        : nullptr;
    const auto isStraight = [&wall](const ElementPtr &piece) {
        return distanceToLine(piece->start(), wall->start, wall->end) <= kOneEighthInch
            && distanceToLine(piece->end(), wall->start, wall->end) <= kOneEighthInch;
    };
    return wall && std::ranges::all_of(wall->elements, isStraight) ? wall->start.radiansTo(wall->end)
                                                                   : side.start().radiansTo(side.end());
}

double skewOfSides(const DrawingContext &page, Point place, double way)
{
    // The side that one goes along counts, at a corner or bend the one ahead. Without such a side the way is
    // square to one. Those through the place come before those beside it, such as cabinets.
    const Point ahead = pointFromAngleDistance(place, float(way), kOneHalfInch);
    double skew = 0;
    std::pair nearest(true, std::numeric_limits<double>::max());
    for (const ElementPtr &side : flattenElements(page.entity.elements)) {
        if (side->type() != ElementType::Line || side->shortestDistanceToPoint(place) > kOneQuarterInch)
            continue;
        const double angle = directionOf(*side, page) - way, turn = std::remainder(angle, kPiOver2);
        const std::pair away(
            std::abs(std::sin(angle)) > 0.5,
            side->shortestDistanceToPoint(ahead) + 4 * side->shortestDistanceToPoint(place));
        if (away < nearest && std::abs(turn) <= 10 * kToRadians)
            skew = turn, nearest = away;
    }
    return skew;
}

} // namespace vardel
