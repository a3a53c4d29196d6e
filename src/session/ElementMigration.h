#pragma once

#include "model/elements/TextElement.h"

namespace vardel {

// Brings elements that older versions stored into the form that is expected now.

// Every line runs from left to right, a vertical one downwards.
void orderLineStartEndPoints(const ElementList &elements);

// Seams had no edge style of their own. Answers whether there were any.
bool migrateSeamEdgeStyle(const ElementList &elements, int seamEdgeStyle);

// Old texts know their size in pixels only. All answer whether something has changed.
bool migrateElementsForTextFontSize(const ElementList &elements, const MeasureText &measureText);
bool migrateDropInForTextFontSize(const ElementList &elementsOfDropIn, const MeasureText &measureText);
bool migrateTextElement(TextElement &text, const MeasureText &measureText);
bool migrateDropInTextElement(TextElement &text, const MeasureText &measureText); // keeps its size

std::pair<ElementFontSizeStyle, float> convertTextFontSize(float size); // the nearest style and its size

} // namespace vardel
