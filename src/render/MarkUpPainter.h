#pragma once

#include "model/entities/MarkUp.h"

#include <QSizeF>
#include <vector>

class QPainter;

namespace vardel {

// Paints what was drawn on a photo over one that is shown in this size. Callable from any thread.
void paintMarkUps(QPainter &painter, const std::vector<MarkUp> &markUps, QSizeF size);

} // namespace vardel
