#pragma once

#include "model/entities/MarkUp.h"

#include <QFont>
#include <QSizeF>
#include <vector>

class QPainter;

namespace vardel {

// Paints what was drawn on a photo over one that is shown in this size. However small it is, lines stay wide
// enough to be seen. Callable from any thread.
void paintMarkUps(QPainter &painter, const std::vector<MarkUp> &markUps, QSizeF size);

// How much larger a mark is on a photo of this size than on the one that it was drawn on.
double scaleOf(const MarkUp &markUp, QSizeF size);

QColor highlighterColor(QColor color); // the photo stays visible under it
QFont markUpFont(double size);
QSizeF textSizeOf(const MarkUp &markUp); // of one that is a text, as it was drawn

} // namespace vardel
