#pragma once

#include "model/entities/MarkUp.h"

#include <QPolygonF>
#include <optional>
#include <variant>
#include <vector>

namespace vardel {

using CleanShape = std::variant<MarkUpPolygon, MarkUpEllipse>;

// What a closed line drawn by a shaky hand was meant to be: a circle, an ellipse or a polygon with three to
// six corners. Nothing for all else, such as writing.
std::optional<CleanShape> recognizeShape(const QPolygonF &line);

// The same for a shape drawn in several strokes. The one drawn last belongs to it; `used` tells which of the
// others do.
struct DrawnShape {
    CleanShape shape;
    std::vector<std::size_t> used;
};
std::optional<DrawnShape> recognizeShape(const std::vector<QPolygonF> &others, const QPolygonF &last);

} // namespace vardel
