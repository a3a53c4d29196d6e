#pragma once

#include "core/Polygon.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "shapes/ShapeBuilder.h"
#include "shapes/Tolerances.h"

#include <QSet>

namespace vardel {

class DrawingEntity;

// A piece of stone as it is built from its page
struct Piece {
    ElementList outline; // as drawn, clockwise
    Polygon polygon;
    float area; // without its cutouts
};

struct BuiltPage {
    std::vector<Piece> pieces; // those that close, whatever is wrong elsewhere
    std::vector<BuildError> errors;
};
BuiltPage buildPieces(const ElementList &page, const BuildContext &context, BuildOptions options);

// Seams as a user sees them: each of these may be tapped, and each is a side of the pieces beside it.
bool isSeam(const Element &element, const EdgeStyleSetEntity &styles);
ElementList linesOfSeams(const ElementList &elements, const QSet<QUuid> &seams);
// Whether the side of a piece is its part of one of these lines. Seams that end just before an edge are drawn
// on to it.
bool leadsAlong(const Element &side, const ElementList &lines, float reach = kSeamReach);

// The piece that the seams bound and no other one does; -1 when there is none. Where they leave several it is
// the one that one walks round from the end of the first seam.
int findPieceAtSeams(
    const std::vector<Piece> &pieces, const ElementList &page, const QList<QUuid> &seams,
    const EdgeStyleSetEntity &styles);

struct PieceAtSeams {
    ElementList outline; // from its seam on; empty: there is none
    std::optional<BuildError> error; // that may be why
};
PieceAtSeams showPieceAtSeams( // on a worker
    std::shared_ptr<const DrawingEntity> page, std::shared_ptr<const EdgeStyleSetEntity> styles,
    QList<QUuid> seams);

} // namespace vardel
