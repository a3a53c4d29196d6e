#pragma once

#include "model/elements/TextElement.h"

namespace vardel {

inline constexpr int kLargestText = 100;

// A text in the style for texts, measured, with its upper left corner at the start.
std::shared_ptr<TextElement> newText(
    const QString &text, float fontSize, Point start, const EdgeStyleSetEntity &styles);

void chooseFontSize(TextElement &text, float fontSize);

// Fits the box to the text, where its size is known.
void measure(TextElement &text);

} // namespace vardel
