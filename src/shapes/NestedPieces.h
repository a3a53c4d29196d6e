#pragma once

#include <QList>

namespace vardel {

class DrawingEntity;
class EdgeStyleSetEntity;
class LayoutEntity;

// Saw pages repeat the pieces of others, and pages for reference have none that are made.
bool hasOwnPieces(const DrawingEntity &page);

// Whether the page still draws the pieces that a layout holds of it, wherever they were moved and turned to.
bool areNestedAsDrawn(
    const LayoutEntity &layout, const DrawingEntity &page, const EdgeStyleSetEntity &styles);

// The numbers of the slabs on which a piece lies on another one. In the cutout of another one is room.
QList<int> slabsWithOverlaps(const LayoutEntity &layout);

} // namespace vardel
