#pragma once

#include "adornments/Adornments.h"
#include "model/elements/ElementFontSizeStyle.h"

namespace vardel {

using EdgeStyleLabelPtr = std::shared_ptr<EdgeStyleLabel>;
using EdgeStyleLabels = std::vector<EdgeStyleLabelPtr>;

struct LabelLook {
    float fontSize = getFontSizeValue(ElementFontSizeStyle::ExtraSmall);
    float scale = 1; // of the view: the larger, the nearer labels stand to their edges
    float gap = 0.5f; // between edge and label, in centimetres
    float shortestEdge = 0; // that gets one
};

// The labels of a page for paper, in a look of their own.
EdgeStyleLabels edgeStyleLabelsOf(
    const AdornmentContext &context, const Adornments &adornments, const LabelLook &look);

// The labels of a shape that lies on a slab.
EdgeStyleLabels edgeStyleLabelsOf(
    const SlabShapeElement &shape, const EdgeStyleSetEntity &styles, const MeasureText &measureText,
    const LabelLook &look);

// The text that stands beside an element; null when there is none.
ElementPtr findClosestTextLabelToElement(
    const ElementList &page, const Element &element, float offset, const QString &text);

} // namespace vardel
