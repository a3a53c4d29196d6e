#include "ui/templating/StyleReplacements.h"

#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "ui/templating/TemplatingPageModel.h"

#include <set>

namespace vardel {

StyleReplacements::StyleReplacements(std::shared_ptr<const SessionContext> session, bool isForThisPage)
    : _session(std::move(session))
    , _isForThisPage(isForThisPage)
{
}

QString StyleReplacements::setName() const
{
    const QString &name = _session->job->edgeStyleSet->name;
    return name.isEmpty() ? textOf("Page_EdgeStyles") : name;
}

static QVariantMap mapOf(int id, const QString &name, const QString &color)
{
    return {{"id", id}, {"name", name}, {"color", color}};
}

QVariantList StyleReplacements::choices() const
{
    QVariantList choices;
    for (const EdgeStyle &style : _session->job->edgeStyleSet->styles())
        if (style.isActive)
            choices << mapOf(style.styleId, style.name, style.color);
    return choices;
}

QVariantList StyleReplacements::used() const
{
    const JobContext &job = *_session->job;
    std::set<int> ids;
    for (const auto &page : job.drawings())
        if (!_isForThisPage || page == job.drawing())
            for (const int id : page->entity.getAllElementEdgeStyles())
                ids.insert(id);
    QVariantList used;
    for (const int id : ids) {
        const EdgeStyle *style = job.edgeStyleSet->getEdgeStyle(id);
        used
            << (style ? mapOf(id, style->name, style->color)
                      : mapOf(id, textOf("ReplaceStyles_Unknown").arg(id), "#ff7b7b7b"));
    }
    return used;
}

void StyleReplacements::setForThisPage(bool isForThisPage)
{
    _isForThisPage = isForThisPage;
    _replacements.clear();
    emit usedChanged();
}

void StyleReplacements::replace(int id, int by)
{
    if (by == id)
        _replacements.remove(id);
    else
        _replacements[id] = by;
}

EdgeStyleChoice StyleReplacements::result() const
{
    return _isAccepted ? EdgeStyleChoice(_replacements, _isForThisPage) : EdgeStyleChoice();
}

QCoro::Task<EdgeStyleChoice> TemplatingPageModel::replaceEdgeStyles(bool wholeJob)
{
    StyleReplacements styles(session(), !wholeJob);
    co_await showDialog("ReplaceEdgeStylesDialog", styles);
    co_return styles.result();
}

} // namespace vardel
