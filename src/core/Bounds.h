/*
 * Keeps four edges as plain floats and derives corners, sizes and comparison from them on demand;
 * nothing here puts the edges in order.
 */
#pragma once

#include "core/Point.h"

#include <cmath>

namespace vardel {

// A box as it is stored beside what it surrounds, in centimetres.
struct Bounds {
    float top = 0, left = 0, bottom = 0, right = 0;

    Bounds() = default;
    Bounds(float top, float left, float bottom, float right)
        : top(top)
        , left(left)
        , bottom(bottom)
        , right(right)
    {
    }
    // Points hold x first but the edges start with top, so each y goes in before its x.
    Bounds(Point topLeft, Point bottomRight)
        : Bounds(topLeft.y, topLeft.x, bottomRight.y, bottomRight.x)
    {
    }
    template <class Archive> void fields(Archive &ar)
    {
        ar("top", top), ar("left", left), ar("bottom", bottom), ar("right", right);
    }

    Point topLeft() const { return {left, top}; }
    Point topRight() const { return {right, top}; }
    Point bottomLeft() const { return {left, bottom}; }
    Point bottomRight() const { return {right, bottom}; }
    // Absolute, so a box stored from 5 to 2 is still 3 wide.
    float width() const { return std::abs(right - left); }
    float height() const { return std::abs(bottom - top); }
    bool equals(const Bounds &other) const
    {
        return topLeft().equals(other.topLeft()) && bottomRight().equals(other.bottomRight());
    }
};

} // namespace vardel
