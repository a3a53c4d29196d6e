#pragma once

#include "model/elements/Element.h"

namespace vardel {

// Writes elements to the log while a developer looks into a build.

enum ShapeBuilderLog { kLogLines = 1, kLogArcs = 2, kLogAll = 63 }; // other kinds are always written

void dumpElement(const Element &element, int kinds = kLogAll);
void dumpElements(const QString &title, const ElementList &elements, int kinds = kLogAll);

} // namespace vardel
