/*
 * Lists the edge styles in use as rows to be mapped to others, and hands the mapping back once the
 * dialog was accepted. Changing the scope between page and job builds the rows anew from the job.
 */
#include "ui/templating/StyleReplacements.h"

#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

static std::vector<MappedStyle> stylesIn(const JobContext &job, bool isForThisPage)
{
    std::vector<MappedStyle> styles;
    for (const int id : usedStyles(isForThisPage ? DrawingList{job.drawing()} : job.drawings()))
        styles.push_back(unmappedStyle(job.edgeStyleSet.get(), id));
    return styles;
}

// The base class is initialised first, so it still reads the job through the session before the
// pointer is moved into the member.
StyleReplacements::StyleReplacements(std::shared_ptr<const SessionContext> session, bool isForThisPage)
    : StyleMap(session->job->edgeStyleSet, stylesIn(*session->job, isForThisPage))
    , _session(std::move(session))
    , _isForThisPage(isForThisPage)
{
}

QString StyleReplacements::setName() const
{
    const QString &name = _session->job->edgeStyleSet->name;
    return name.isEmpty() ? textOf("Page_EdgeStyles") : name;
}

void StyleReplacements::setForThisPage(bool isForThisPage)
{
    _isForThisPage = isForThisPage;
    setRows(stylesIn(*_session->job, isForThisPage));
    emit scopeChanged();
}

// A dialog closed without accept() gives a default EdgeStyleChoice, whatever was mapped in the
// rows.
EdgeStyleChoice StyleReplacements::result() const
{
    return _isAccepted ? EdgeStyleChoice(replacements(), _isForThisPage) : EdgeStyleChoice();
}

QCoro::Task<EdgeStyleChoice> TemplatingPageModel::replaceEdgeStyles(bool wholeJob)
{
    // The object stays in the coroutine's frame until the dialog has closed, so its result can be
    // read afterwards. The flag is turned round: wholeJob true means not for this page.
    StyleReplacements styles(session(), !wholeJob);
    co_await showDialog("ReplaceEdgeStylesDialog", styles);
    co_return styles.result();
}

} // namespace vardel
