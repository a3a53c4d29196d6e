/*
 * Works out the material area and edge lengths of the page shown, on a worker, and turns them into
 * values for the view. update() runs when the page or its adornments change; it stores the new
 * figures and emits changed(), upon which the view asks the getters again. Units are applied only
 * in these getters, so a change of units needs no new figures.
 */
#include "ui/templating/PageSummary.h"

#include "adornments/Adornments.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "ui/designer/EdgeStyleChoices.h"

#include <QPointer>

namespace vardel {

static const char kShown[] = "summaryDetails";

void PageSummary::setSession(const std::shared_ptr<SessionContext> &session)
{
    _session = session;
    const SessionEvents &events = session->events;
    for (auto signal :
         {&SessionEvents::drawingActivated, &SessionEvents::drawingAdornments,
          &SessionEvents::drawingRemoved})
        connect(&events, signal, this, &PageSummary::update);
    // From here on the figures stay as they are and the view only asks again, except when the user
    // shows or hides the summary.
    connect(&events, &SessionEvents::drawingSummary, this, &PageSummary::changed);
    connect(&events, &SessionEvents::edgeStyleActivated, this, &PageSummary::changed);
    connect(&session->settings.general, &SettingsGroup::changed, this, &PageSummary::changed);
    connect(&session->settings.designerTemplate, &SettingsGroup::changed, this, [this](const QString &key) {
        if (key == kShown)
            update();
    });
    update();
}

static DrawingSummary summarize(AdornmentsPtr adornments, std::shared_ptr<const EdgeStyleSetEntity> styles)
{
    return DrawingSummary(*adornments, *styles);
}

// While a changed page is worked out again, its figures from before stay.
void PageSummary::update()
{
    const auto page = _session->job->drawing();
    const QUuid id = page ? page->entity.id : QUuid();
    // Figures of another page must not stand for this one, so they go as soon as the id changes.
    if (std::exchange(_page, id) != id) {
        _figures.reset();
        emit changed();
    }
    if (!page || !page->adornments || !page->isAdorned()
        || !_session->settings.designerTemplate.get<bool>(kShown))
        return;
    start(
        "page summary",
        [self = QPointer(this), adornments = page->adornments,
         styles = _session->job->edgeStyleSet]() -> QCoro::Task<> {
            DrawingSummary figures = co_await onWorker(&summarize, adornments, styles);
            const auto page = self ? self->_session->job->drawing() : nullptr;
            // The page may have been left or changed meanwhile. The capture still holds the old
            // adornments, so new ones cannot have the same address and comparing the pointers is
            // enough.
            if (!page || page->adornments != adornments)
                co_return;
            self->_figures = std::move(figures);
            emit self->changed();
        });
}

bool PageSummary::hasErrors() const
{
    const auto page = _session ? _session->job->drawing() : nullptr;
    return page && page->hasErrors();
}

QString PageSummary::notice() const
{
    if (_page.isNull())
        return textOf("Page_None");
    if (_figures && _figures->shapeCount > 0)
        return {};
    // Errors count before an empty result: a page with errors and 0 shapes gives Summary_Issue,
    // not Summary_NoPieces.
    return textOf(hasErrors() ? "Summary_Issue" : _figures ? "Summary_NoPieces" : "Summary_Working");
}

QString PageSummary::area() const
{
    return _figures ? _session->units().formatAreaWithUnit(_figures->totalMaterialArea, 2) : QString();
}

QVariantList PageSummary::edges() const
{
    if (!_figures)
        return {};
    return edgeLengths(_figures->edgeStyleToLinearLength, *_session->job->edgeStyleSet, _session->units());
}

} // namespace vardel
