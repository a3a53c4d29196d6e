#pragma once

#include "model/entities/MarkUp.h"

#include <QRectF>

namespace vardel {

// The part of a photo of this size that a mark covers.
QRectF boxOf(const MarkUp &markUp, QSizeF size);

// What a tap with the eraser takes away: its position in the list, or -1.
qsizetype findErased(const std::vector<MarkUp> &markUps, QPointF tap, QSizeF size);

// What the eraser end of a pen passes over: ink only.
qsizetype findRubbed(const std::vector<MarkUp> &markUps, QPointF at, QSizeF size);

} // namespace vardel
