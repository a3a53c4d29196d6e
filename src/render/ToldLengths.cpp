/*
 * Looks up whether the opposite side of a narrow strip has told the same length, with sides hashed
 * by grid cell and length text.
 */
#include "render/ToldLengths.h"

#include <algorithm>
#include <cmath>

namespace vardel {

QPoint ToldLengths::cellOf(QPointF point) const
{
    // Rounding towards zero would join the cells on both sides of it into one.
    return {int(std::floor(point.x() / _narrow)), int(std::floor(point.y() / _narrow))};
}

bool ToldLengths::isToldAcross(const Side &side) const
{
    const auto isAcross = [&](const Side &other) {
        const QPointF way = other.middle - side.middle;
        // How far the other side lies behind this one, against its outward direction.
        const double across = -QPointF::dotProduct(way, side.outward);
        return across > 0 && std::hypot(way.x(), way.y()) < _narrow
            && across > 0.9 * std::hypot(way.x(), way.y())
            && QPointF::dotProduct(side.outward, other.outward) < -0.9;
    };
    const QPoint cell = cellOf(side.middle);
    // Cells are _narrow wide, so a side nearer than that is at most one cell away.
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y) {
            const auto [begin, end] = _sides.equal_range({cell + QPoint(x, y), side.length});
            if (std::any_of(begin, end, isAcross))
                return true;
        }
    return false;
}

} // namespace vardel
