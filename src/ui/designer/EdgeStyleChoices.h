#pragma once

#include "model/edges/EdgeAdornments.h"

#include <QVariant>

namespace vardel {

struct EdgeStyle;
class EdgeStyleSetEntity;
class Units;

// Edge styles as lists show them: maps of id, name and color, in the order of the set.
QVariantMap choiceOf(const EdgeStyle &style);
QVariantList styleChoices(const EdgeStyleSetEntity &styles); // all that are active
// Those for edges, so none for texts and measurements. If characteristics are given, one of them is needed.
QVariantList edgeStyleChoices(const EdgeStyleSetEntity &styles, int characteristics = 0);

// How much there is of each style, as summaries show it: maps of name, color and length.
QVariantList edgeLengths(const StyleLengths &lengths, const EdgeStyleSetEntity &styles, const Units &units);

} // namespace vardel
