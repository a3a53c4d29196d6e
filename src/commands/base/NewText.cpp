/*
 * Builds text elements for the page; text, style and font size are set before the box is measured,
 * and the geometry is finalized last.
 */
#include "commands/base/NewText.h"

#include "model/entities/EdgeStyleSetEntity.h"
#include "render/TextMeasure.h"

namespace vardel {

std::shared_ptr<TextElement> newText(
    const QString &text, float fontSize, Point start, const EdgeStyleSetEntity &styles)
{
    const auto element = std::make_shared<TextElement>();
    element->setStart(start);
    element->text = text;
    element->edgeStyle = styles.getTextEdgeStyle().styleId;
    chooseFontSize(*element, fontSize);
    measure(*element);
    element->finalizeGeometry();
    return element;
}

void chooseFontSize(TextElement &text, float fontSize)
{
    text.setTextFontSize(fontSize);
    text.fontSizeType = findMatchedFontStyle(fontSize).second;
}

void measure(TextElement &text)
{
    // A text without a positive size keeps the box it has.
    if (text.textFontSize() > 0)
        text.measure(&measureText);
}

} // namespace vardel
