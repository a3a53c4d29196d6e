/*
 * Turns the summary of the active layout into the numbers and texts that are shown. No figure is
 * kept here: each getter reads the active layout anew, and the one signal tells the bindings to
 * ask for all of them again. Until setSession has been called there is no layout, and the getters
 * answer zero or empty values.
 */
#include "ui/nesting/LayoutFigures.h"

#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "ui/designer/EdgeStyleChoices.h"

namespace vardel {

void LayoutFigures::setSession(const std::shared_ptr<SessionContext> &session)
{
    _session = session;
    const SessionEvents &events = session->events;
    for (auto signal : {&SessionEvents::layoutActivated, &SessionEvents::layoutSummary})
        connect(&events, signal, this, &LayoutFigures::changed);
    connect(&events, &SessionEvents::edgeStyleActivated, this, &LayoutFigures::changed);
    connect(&events, &SessionEvents::layoutChanged, this, &LayoutFigures::changed);
    connect(&session->settings.general, &SettingsGroup::changed, this, [this](const QString &key) {
        if (layout() && AppSettings::isUnitKey(key))
            layout()->updateValidation(); // it holds sizes as they are shown
    });
    emit changed();
}

LayoutContext *LayoutFigures::layout() const
{
    // Null without a session as well as without an active layout, so callers test it first. The
    // pointer owns nothing and is meant for use at once, not for keeping.
    return _session ? _session->job->layouts().active().get() : nullptr;
}

bool LayoutFigures::hasSlabs() const
{
    return layout() && layout()->summary().slabCount > 0;
}

int LayoutFigures::percentUsed() const
{
    // The cast cuts a fraction off and does not round: 87.9 gives 87.
    return layout() ? int(layout()->summary().totalYield) : 0;
}

static QString counted(const char *one, const char *several, int count)
{
    // A count of 0 takes the plural text too, as with slabs that hold no shape yet.
    return textOf(count == 1 ? one : several).arg(count);
}

QString LayoutFigures::counts() const
{
    if (!hasSlabs())
        return {};
    const LayoutSummary &summary = layout()->summary();
    return counted("Nesting_Slab", "Nesting_Slabs", summary.slabCount) + ", "
        + counted("Nesting_Shape", "Nesting_Shapes", summary.shapeCount);
}

QString LayoutFigures::usage() const
{
    // Works on a copy, because replace changes the string in place and the summary must keep its
    // own.
    return hasSlabs() ? QString(layout()->summary().slabUsage).replace('\r', '\n') : QString();
}

QString LayoutFigures::area() const
{
    return hasSlabs() ? _session->units().formatAreaWithUnit(layout()->summary().totalArea, 2) : QString();
}

QVariantList LayoutFigures::edges() const
{
    if (!hasSlabs())
        return {};
    // Also a copy: sorting must not reorder the summary.
    StyleLengths lengths = layout()->summary().edgeStyleToLinearLength;
    std::ranges::sort(lengths); // whatever lies first on the slabs
    return edgeLengths(lengths, *_session->job->edgeStyleSet, _session->units());
}

QString LayoutFigures::unassigned() const
{
    // Counted from the entity and without asking hasSlabs, so that pieces waiting on a layout
    // without slabs are told as well.
    const int count = layout() ? int(layout()->entity.unassignedSlabShapes.size()) : 0;
    return count ? counted("Nesting_Unassigned", "Nesting_UnassignedMany", count) : QString();
}

} // namespace vardel
