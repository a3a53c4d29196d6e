#pragma once

#include <QString>
#include <memory>

namespace vardel {

class EdgeStyleSetEntity;
class PaperPainter;
class SlabShapeElement;
class Units;
struct PaperText;

// A copy of a piece as the shop reads it: its longest edge level, its corner at the origin.
std::shared_ptr<SlabShapeElement> levelledPiece(
    const SlabShapeElement &piece, const EdgeStyleSetEntity &styles);

// What the lengths of its upright sides need to its left and right: they may stand there level.
double sideRim(
    const SlabShapeElement &piece, const EdgeStyleSetEntity &styles, const Units &units,
    const PaperText &font);

enum class PieceMeasures { None, Edges, OverallSize };
void drawPiece(
    PaperPainter &paper, const SlabShapeElement &piece, PieceMeasures measures, bool hasEdgeStyleLabels,
    const QString &name = {});

} // namespace vardel
