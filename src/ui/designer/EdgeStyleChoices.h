#pragma once

#include <QVariant>

namespace vardel {

struct EdgeStyle;
class EdgeStyleSetEntity;

// Edge styles as lists show them: maps of id, name and color, in the order of the set.
QVariantMap choiceOf(const EdgeStyle &style);
QVariantList styleChoices(const EdgeStyleSetEntity &styles); // all that are active
// Those for edges, so none for texts and measurements. If characteristics are given, one of them is needed.
QVariantList edgeStyleChoices(const EdgeStyleSetEntity &styles, int characteristics = 0);

} // namespace vardel
