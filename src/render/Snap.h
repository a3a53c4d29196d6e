#pragma once

#include "core/Rect.h"
#include "core/Segment.h"

#include <vector>

namespace vardel {

// What dragged pieces line up with when they are let go.
struct Snap {
    struct Guide {
        Segment edge, neighbour; // the side of what is dragged, and the one that it meets
        Segment connection; // between both, where they are nearest
    };
    Point by = {0, 0}; // how far the pieces still move
    std::vector<Guide> guides; // at most one for each direction; none: nothing is near enough
};

// All in centimetres of the canvas: the box around what is dragged, the work area of the slab on which it
// lies, and the boxes of the other pieces there.
Snap snap(const Rect &moved, const Rect &workArea, const std::vector<Rect> &others);

} // namespace vardel
