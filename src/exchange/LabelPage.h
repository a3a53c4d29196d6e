#pragma once

#include "exchange/Exports.h"
#include "exchange/PrintLabel.h"

class QPainter;

namespace vardel {

// Draws one label; the painter counts in 1/96 inch.
void drawLabel(QPainter &painter, const ExportJob &job, const PrintLabel &label, PrintSlabLabelSize size);

// A page for each label, as large as it is.
ExportedFile labelsPdf(const ExportJob &job, const PrintLabels &labels, PrintSlabLabelSize size);

} // namespace vardel
