/*
 * Brings elements of older drawings to present conventions: the direction of lines, the style of
 * seams and the size of texts. The elements are changed in place, and the migrations of seams and
 * texts report whether they changed something. The text functions differ in how they convert a
 * size and share setSize for the rest.
 */
#include "session/ElementMigration.h"

#include "core/Geometry.h"
#include "core/Logger.h"
#include "model/elements/LineElement.h"

namespace vardel {

void orderLineStartEndPoints(const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        if (!element->isValid())
            continue;
        if (const ElementList *children = element->elements()) {
            orderLineStartEndPoints(*children);
        } else if (element->type() == ElementType::Line) {
            const Point start = element->start(), end = element->end();
            const int order = geometry::compareFloatNumbers(start.x, end.x);
            // Lines run from left to right, and upright ones from the larger y to the smaller:
            // (4,1)-(2,3) becomes (2,3)-(4,1), and (2,1)-(2,3) becomes (2,3)-(2,1).
            if (order > 0 || (order == 0 && geometry::compareFloatNumbers(start.y, end.y) < 0)) {
                element->setStart(end);
                element->setEnd(start);
            }
        }
    }
}

bool migrateSeamEdgeStyle(const ElementList &elements, int seamEdgeStyle)
{
    bool isChanged = false;
    for (const ElementPtr &element : elements) {
        // Only style 0 is replaced, so a chosen style survives; members of containers are not
        // visited.
        if (element->type() != ElementType::SeamLine || element->edgeStyle != 0)
            continue;
        logInfo("Template.Drawing", QString("Replacing SeamLine EdgeStyle to %1").arg(seamEdgeStyle));
        element->edgeStyle = seamEdgeStyle;
        isChanged = true;
    }
    return isChanged;
}

std::pair<ElementFontSizeStyle, float> convertTextFontSize(float size)
{
    if (size == 0)
        return {ElementFontSizeStyle::Small, getFontSizeValue(ElementFontSizeStyle::Small)};
    const auto [matched, style] = findMatchedFontStyle(size);
    return {style, matched};
}

namespace {

bool setSize(
    TextElement &text, std::pair<ElementFontSizeStyle, float> (*convert)(float points),
    const MeasureText &measureText)
{
    const float points = text.fontSizeInPoints();
    // A text that has a size already is left alone, so a second pass does not scale it again. The
    // negated comparison also turns away NaN.
    if (text.textFontSize() != 0 || !(points >= 0))
        return false;
    const auto [style, size] = convert(points);
    text.fontSizeType = style;
    text.setTextFontSize(size);
    // Measured before the move, which depends on the new height.
    if (measureText)
        text.measure(measureText);
    // The old sizes left more room above the letters.
    const Point start = text.start();
    // The shift is a quarter of the height, turned about the old start so that it follows the
    // text's own direction: height 2 at angle 0 moves y by -0.5.
    text.setStart(start.moved(0, text.height * -0.25f).rotated(start, text.angle));
    text.finalizeGeometry();
    return true;
}

template <class F> bool migrateTexts(const ElementList &elements, F migrate)
{
    bool hasChanged = false;
    const auto visit = [&](const ElementPtr &element) {
        if (auto *text = as<TextElement>(element); text && text->isValid())
            hasChanged |= migrate(*text);
    };
    for (const ElementPtr &element : elements) {
        if (element->isDeleted)
            continue;
        visit(element);
        // Goes one level down and no further.
        if (const ElementList *children = element->elements())
            std::for_each(children->begin(), children->end(), visit);
    }
    return hasChanged;
}

} // namespace

bool migrateTextElement(TextElement &text, const MeasureText &measureText)
{
    const auto scaled = [](float points) {
        // Up to 2 points half a point is added, so 2 gives 2.5; above that 10 gives about 6. The
        // result is then matched to a font style. A size of 0 arrives there as 0.5 and misses the
        // special case for 0.
        return convertTextFontSize(
            points <= 2 ? points + 0.5f : float(geometry::roundToEven(points * 0.6f, 1)));
    };
    return setSize(text, scaled, measureText);
}

bool migrateDropInTextElement(TextElement &text, const MeasureText &measureText)
{
    // Keeps the size apart from the half point and matches no style; even 0 becomes 0.5 and so
    // counts as set.
    const auto kept = [](float points) { return std::pair(ElementFontSizeStyle::Custom, points + 0.5f); };
    return setSize(text, kept, measureText);
}

bool migrateElementsForTextFontSize(const ElementList &elements, const MeasureText &measureText)
{
    // Without a way to measure nothing is migrated, unlike in drop-ins, where setSize merely skips
    // the measuring.
    return measureText
        && migrateTexts(elements, [&](TextElement &text) { return migrateTextElement(text, measureText); });
}

bool migrateDropInForTextFontSize(const ElementList &elements, const MeasureText &measureText)
{
    return migrateTexts(
        elements, [&](TextElement &text) { return migrateDropInTextElement(text, measureText); });
}

} // namespace vardel
