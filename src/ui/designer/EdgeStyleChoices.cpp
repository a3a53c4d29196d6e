/*
 * Turns edge styles into lists of maps with a name and a color, either to choose from or to go
 * with a length. The choices share one filter, which leaves out inactive styles before it applies
 * the caller's own test.
 */
#include "ui/designer/EdgeStyleChoices.h"

#include "core/Colors.h"
#include "core/Units.h"
#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

QVariantMap choiceOf(const EdgeStyle &style)
{
    return {{"id", style.styleId}, {"name", style.name}, {"color", storedColor(style.color)}};
}

template <class F> static QVariantList choicesWhere(const EdgeStyleSetEntity &styles, F isOffered)
{
    QVariantList choices;
    for (const EdgeStyle &style : styles.styles())
        if (style.isActive && isOffered(style))
            choices << choiceOf(style);
    return choices;
}

QVariantList styleChoices(const EdgeStyleSetEntity &styles)
{
    return choicesWhere(styles, [](const EdgeStyle &) { return true; });
}

QVariantList edgeStyleChoices(const EdgeStyleSetEntity &styles, int characteristics)
{
    // With 0 every type will do, otherwise one common bit is enough: 6 admits the types 2 and 4,
    // but not 1.
    return choicesWhere(styles, [=](const EdgeStyle &style) {
        return !style.internalOnly() && (!characteristics || style.edgeType & characteristics);
    });
}

QVariantList edgeLengths(const StyleLengths &lengths, const EdgeStyleSetEntity &styles, const Units &units)
{
    QVariantList edges;
    // A length whose style is not found is left out, while one of an inactive style is still
    // listed.
    for (const auto &[id, length] : lengths)
        if (const EdgeStyle *style = styles.getEdgeStyle(id))
            edges << QVariantMap{
                {"name", style->name},
                {"color", storedColor(style->color)},
                {"length", units.formatLinearWithUnit(length, 2)}};
    return edges;
}

} // namespace vardel
