#pragma once

#include "commands/base/PieceAtSeams.h"
#include "core/Segment.h"

#include <QHash>

namespace vardel {

class DrawingEntity;
class ElementChanges;

// What becomes of a page when a piece is pulled off at its seams. The piece and what it lay against get
// closed outlines of their own, with lines in the style of the seam.
struct PulledPiece {
    void apply(DrawingEntity &page, ElementChanges &changes) const;

    std::optional<BuildError> error = {}; // why nothing is to be done
    Point way = {}; // on which the piece goes
    QSet<QUuid> moved = {}, gone = {}; // of the page's elements
    QHash<QUuid, Segment> cut = {}; // lines and arcs that end elsewhere from now on
    ElementList added = {}; // where they belong
};

// On a worker. The page is as it was when the seams were chosen; they bound a piece.
PulledPiece pullOff(
    std::shared_ptr<const DrawingEntity> page, std::shared_ptr<const EdgeStyleSetEntity> styles,
    QList<QUuid> seams, Point way);

} // namespace vardel
