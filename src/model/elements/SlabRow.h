#pragma once

#include "model/elements/SlabShapeElement.h"

namespace vardel {

// A slab as a grid of cells
struct SlabGrid {
    enum Cell { Available, Boundary, Contained, Vertex };
    int xMax = 0, yMax = 0, xCount = 0, yCount = 0;
    std::vector<int> map;
};

// Pieces side by side on a slab, from the left.
struct SlabRow {
    SlabRow(Point origin, float width, float height, bool isBacksplash);

    // Turns the piece upright where that saves length, and books room for it and the gap after it. On trial
    // it then lies at the origin, not in the row.
    bool placeShape(SlabShapeElement &shape, float gap, bool isTrial);
    float availableWidth() const { return width - (slabOrigin.x + xOffset); }
    void offset(float deltaX, float deltaY); // of the rectangles

    Point slabOrigin; // where the first piece goes
    float width, height;
    float xOffset = 0; // from the origin to the next piece
    bool isBacksplash;
    bool isRowOverloaded = false; // what lies in it cannot be cut out as one strip
    Rect rowRectangle, remainingRectangle; // the second is what is free on the right
    std::vector<std::shared_ptr<SlabShapeElement>> shapesInRow;
};

} // namespace vardel
