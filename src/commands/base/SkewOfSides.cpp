#include "commands/base/SkewOfSides.h"

#include "adornments/Adornments.h"
#include "core/Geometry.h"
#include "session/DrawingContext.h"

namespace vardel {

using namespace geometry;

// A short piece tells the direction only roughly: that of its whole wall counts, unless the wall bends. In a
// corner plaster is often thicker: beside a long piece the short one need not lie straight itself.
static Segment courseOf(const Element &side, const DrawingContext &page)
{
    const LineEdgePtr wall = side.length() < 2 * kOneFoot && page.adornments
        ? page.adornments->findEdgeContaining(side)
        : nullptr;
    const auto isOnWall
        = [&wall](Point point) { return distanceToLine(point, wall->start, wall->end) <= kOneEighthInch; };
    const auto isStraight
        = [&](const ElementPtr &piece) { return isOnWall(piece->start()) && isOnWall(piece->end()); };
    const auto isLong = [](const ElementPtr &piece) { return piece->length() >= 2 * kOneFoot; };
    const bool isCourse = wall && isOnWall(side.mid())
        && (std::ranges::all_of(wall->elements, isStraight) || std::ranges::any_of(wall->elements, isLong));
    return isCourse ? Segment{wall->start, wall->end} : Segment{side.start(), side.end()};
}

double skewOfSides(const DrawingContext &page, Point place, double way)
{
    // The side that one goes along counts, at a corner or bend the one ahead. Without such a side the way is
    // square to one. Those through the place come before those beside it, such as cabinets.
    const Point ahead = pointFromAngleDistance(place, float(way), kOneHalfInch);
    struct {
        double away = std::numeric_limits<double>::max(), skew = 0, length = 0;
    } along, across, longest;
    const auto linesWithin = [&](float reach) {
        ElementList lines = flattenElements(page.entity.elements);
        std::erase_if(lines, [&](const ElementPtr &line) {
            return line->isDeleted || line->type() != ElementType::Line
                || line->shortestDistanceToPoint(place) > reach;
        });
        return lines;
    };
    ElementList sides = linesWithin(kOneQuarterInch);
    if (sides.empty()) // what was set from a corner with thicker plaster lies beside its wall
        sides = linesWithin(kOneHalfInch);
    for (const ElementPtr &side : sides) {
        const Segment course = courseOf(*side, page);
        const double angle = course.a.radiansTo(course.b) - way, skew = std::remainder(angle, kPiOver2);
        const double away = side->shortestDistanceToPoint(ahead) + 4 * side->shortestDistanceToPoint(place);
        auto &nearest = std::abs(std::sin(angle)) > 0.5 ? across : along;
        if (away < nearest.away && std::abs(skew) <= 10 * kToRadians)
            nearest = {away, skew, course.length()};
        if (course.length() > longest.length)
            longest = {away, skew, course.length()};
    }
    // A mark tells no direction, and the page itself may lie askew: then one starts from the longest side.
    if (along.length + across.length == 0 && std::abs(longest.skew) > 10 * kToRadians)
        return longest.skew + skewOfSides(page, place, way + longest.skew);
    // A short side, such as that of a pillar, is square to the wall if it ends within a millimetre of that.
    const bool isSquare = along.length < std::min(across.length, double(kOneFoot))
        && std::abs(along.skew - across.skew) * along.length < 0.1;
    return isSquare ? across.skew : along.skew;
}

} // namespace vardel
