/*
 * Reads and flips the visibility of the listed edge styles straight in the settings, keeping no
 * state of its own besides the list.
 */
#include "ui/templating/ShownEdgeStyles.h"

#include "session/settings/AppSettings.h"

namespace vardel {

ShownEdgeStyles::ShownEdgeStyles(const QVariantList &styles, DesignerTemplateSettings &settings)
    : _styles(styles)
    , _settings(settings)
{
}

QList<int> ShownEdgeStyles::shown() const
{
    QList<int> shown;
    for (const QVariant &style : _styles)
        if (const int id = style.toMap()["id"].toInt(); _settings.isEdgeStyleShowing(id))
            shown << id;
    return shown;
}

void ShownEdgeStyles::toggle(int id)
{
    _settings.toggleEdgeStyleShowing(id);
    emit changed();
}

void ShownEdgeStyles::toggleAll()
{
    // Taken before the first toggle, as the loop changes what shown() returns. With styles 1, 2, 3
    // and only 1 shown, hides is false and just 2 and 3 are toggled.
    const QList<int> before = shown();
    const bool hides = before.size() == _styles.size();
    for (const QVariant &style : _styles)
        if (const int id = style.toMap()["id"].toInt(); before.contains(id) == hides)
            _settings.toggleEdgeStyleShowing(id);
    if (hides)
        _settings.clearEdgeStyleShowing(); // also those that are not listed
    emit changed();
}

} // namespace vardel
