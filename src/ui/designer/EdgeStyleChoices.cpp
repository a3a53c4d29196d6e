#include "ui/designer/EdgeStyleChoices.h"

#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

QVariantMap choiceOf(const EdgeStyle &style)
{
    return {{"id", style.styleId}, {"name", style.name}, {"color", style.color}};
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
    return choicesWhere(styles, [=](const EdgeStyle &style) {
        return !style.internalOnly() && (!characteristics || style.edgeType & characteristics);
    });
}

} // namespace vardel
