#pragma once

#include "core/Point.h"

namespace vardel {

// The place of a text: a box that hangs below its start and is turned about it.
struct TextBox {
    Point start;
    float width = 100, height = 25;
    float angle = 0; // radians

    Points corners() const; // from the start along the upper side
    Point center() const;

    static float turned(float angle, double radians); // 0 to 2 pi, level where it nearly is
};

} // namespace vardel
