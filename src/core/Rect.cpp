/*
 * Builds, compares, grows and moves boxes given by four sides. Top may be the smaller or the
 * larger y, so functions either bring boxes into one order first or depend on the order they get.
 * Growing starts from setMinMax or an existing box and goes through the overload for a list of
 * points, which the others call after leaving out NaN.
 */
#include "core/Rect.h"

#include "core/Geometry.h"

#include <charconv>

namespace vardel {

// Unlike std::min and std::max these answer NaN whenever one of the two is.
static float smaller(float a, float b)
{
    // Comparisons with NaN are false, so a NaN in b is reached through the last branch; a != a
    // catches one in a.
    return a < b || a != a ? a : b;
}
static float larger(float a, float b)
{
    return a > b || a != a ? a : b;
}

Rect::Rect(float top, float left, float bottom, float right)
    : top(top)
    , bottom(bottom)
    , left(left)
    , right(right)
{
}

Rect::Rect(float width, float height)
    : Rect(0, 0, height, width)
{
}

Rect::Rect(Point topLeft, Point bottomRight)
    : Rect(topLeft.y, topLeft.x, bottomRight.y, bottomRight.x)
{
}

Rect::Rect(Point topLeft, float width, float height)
    : Rect(topLeft, topLeft.moved(width, height))
{
}

Rect::Rect(Point topLeft)
    : Rect(topLeft, 1, 1)
{
}

bool Rect::isValid() const
{
    return topLeft().isValid() && bottomRight().isValid();
}

bool Rect::equals(const Rect &other) const
{
    return topLeft().equals(other.topLeft()) && bottomRight().equals(other.bottomRight());
}

bool Rect::containedBy(const Rect &other) const
{
    // Two opposite corners carry all four sides, so this box may lie either way round; only the
    // other must be in order.
    return other.containsPoint(topLeft()) && other.containsPoint(bottomRight());
}

bool Rect::intersectRect(const Rect &other) const
{
    // Nearly all boxes lie this way, and large pages compare millions.
    if (top <= bottom && left <= right && other.top <= other.bottom && other.left <= other.right)
        return left <= other.right && other.left <= right && top <= other.bottom && other.top <= bottom;
    return createTopToBottomLeftToRightRectangle().intersectRect3(
        other.createTopToBottomLeftToRightRectangle());
}

bool Rect::intersectRect3(const Rect &other) const
{
    // Written as a negation on purpose of NaN: a NaN side makes its comparisons false and so does
    // not rule out an overlap, which the same test turned into <= and && would do.
    return !(other.left > right || left > other.right || bottom > other.top || other.bottom > top);
}

void Rect::setMinMax()
{
    // Inside out, so that the first point replaces all four sides.
    top = left = std::numeric_limits<float>::max();
    bottom = right = std::numeric_limits<float>::lowest();
}

void Rect::adjustRectangle(const Rect &rect)
{
    if (rect.isValid())
        adjustRectangle(std::array{rect.topLeft(), rect.bottomRight()});
}

void Rect::adjustRectangle(Point point)
{
    if (point.isValid())
        adjustRectangle(std::span(&point, 1));
}

// Needs top <= bottom and left <= right, or the state after setMinMax. NaN is not filtered here:
// once it gets into a side, it stays there.
void Rect::adjustRectangle(std::span<const Point> points)
{
    for (const Point point : points) {
        left = smaller(left, point.x);
        right = larger(right, point.x);
        top = smaller(top, point.y);
        bottom = larger(bottom, point.y);
    }
}

void Rect::inflate(float width, float height)
{
    left -= width / 2;
    right += width / 2;
    // Moves top away from bottom: with height 2, top 0 and bottom 10 become -1 and 11, top 10 and
    // bottom 0 become 11 and -1. Equal sides count as top >= bottom, so 5 and 5 become 6 and 4.
    const float up = top >= bottom ? height / 2 : -height / 2;
    top += up;
    bottom -= up;
}

void Rect::offsetByPoint(Point delta)
{
    if (delta.isValid())
        *this = Rect(topLeft().moved(delta.x, delta.y), bottomRight().moved(delta.x, delta.y));
}

// Both corners are turned before the box is overwritten, so they share one centre. A quarter turn
// makes a box 4 wide and 2 high one of 2 by 4, with one pair of sides swapped.
void Rect::rotate(double radians)
{
    *this = Rect(topLeft().rotated(center(), radians), bottomRight().rotated(center(), radians));
}

Rect Rect::createTopToBottomLeftToRightRectangle() const
{
    return {larger(top, bottom), smaller(left, right), smaller(top, bottom), larger(left, right)};
}

QString Rect::toString() const
{
    const auto text = [](float value) {
        char buffer[32];
        // to_chars gives the shortest digits that read back as the same float, with a point in any
        // locale. It writes no closing zero, hence the length.
        return QString::fromLatin1(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr - buffer);
    };
    return QString("top:%1, left:%2, bottom:%3, right:%4")
        .arg(text(top), text(left), text(bottom), text(right));
}

std::optional<Rect> Rect::buildRectangleFromRectangles(std::span<const Rect> rects)
{
    if (rects.empty())
        return {};
    // Taken over as it lies, so the first box must already be in order and free of NaN for the
    // rest to grow it.
    Rect all = rects.front();
    for (const Rect &rect : rects.subspan(1))
        all.adjustRectangle(rect);
    return all;
}

} // namespace vardel
