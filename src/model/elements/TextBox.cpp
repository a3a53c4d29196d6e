/*
 * Works out the corners and the middle of a turned text box.
 */
#include "model/elements/TextBox.h"

#include "core/Geometry.h"

namespace vardel {

using namespace geometry;

Points TextBox::corners() const
{
    Points corners = {start, start.moved(width, 0), start.moved(width, -height), start.moved(0, -height)};
    if (angle != 0)
        for (Point &corner : corners)
            corner = corner.rotated(start, angle);
    return corners;
}

// The diagonals of a rectangle cross in its middle, whatever its angle.
Point TextBox::center() const
{
    const Points c = corners();
    return findLineIntersection(c[0], c[2], c[1], c[3]);
}

// Snapping a tiny remainder to exactly 0 lets tests such as angle != 0 recognize a level text.
float TextBox::turned(float angle, double radians)
{
    const float sum = float(normalizeAngleRadians(radians + angle));
    const bool isLevel = sum <= kDoubleEqualityTolerance || kTwoPi - sum <= kDoubleEqualityTolerance;
    return isLevel ? 0 : sum;
}

} // namespace vardel
