#pragma once

#include "exchange/Exports.h"
#include "exchange/PrintLabel.h"

#include <QPageSize>
#include <functional>

class QPainter;

namespace vardel {

// Draws one label; the painter counts in 1/96 inch.
void drawLabel(QPainter &painter, const ExportJob &job, const PrintLabel &label, PrintSlabLabelSize size);

// A page for each label, as large as it is and always upright: turned, 6 x 4 inches would become 4 x 6.
// Answers the labels that could not be drawn.
QPageSize labelPaper(PrintSlabLabelSize size);
QStringList drawLabels(
    const ExportJob &job, const PrintLabels &labels, PrintSlabLabelSize size, double dotsPerInch,
    const std::function<QPainter &()> &newPage);
ExportedFile labelsPdf(const ExportJob &job, const PrintLabels &labels, PrintSlabLabelSize size);

} // namespace vardel
