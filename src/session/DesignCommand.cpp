/*
 * Gives commands their common ground: access to the page and its job, settings shared by type,
 * messages to the user, and the storing and logging of changes. The page is looked up through the
 * session when needed, so the answer follows the page shown now and can be null. The lists of
 * added and changed elements are filled before drawingUpdate, which works from the changed ones.
 */
#include "session/DesignCommand.h"

#include "core/TextOf.h"
#include "model/elements/Lists.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"

#include <QTimer>

namespace vardel {

// Session and row are kept by reference, so both must outlive the command.
DesignCommand::DesignCommand(SessionContext &session, const CommandRow &row)
    : _hintText(textOf(QString::fromLatin1(row.type) + "_Hint"))
    , _session(session)
    , _row(row)
{
}

DesignCommand::~DesignCommand() = default;

JobContext *DesignCommand::jobContext() const
{
    return _session.job.get();
}

DrawingContext *DesignCommand::drawingContext() const
{
    return _session.job ? _session.job->drawing().get() : nullptr;
}

DrawingEntity *DesignCommand::drawing() const
{
    DrawingContext *page = drawingContext();
    return page ? &page->entity : nullptr;
}

const EdgeStyleSetEntity *DesignCommand::edgeStyleSet() const
{
    return _session.job ? _session.job->edgeStyleSet.get() : nullptr;
}

QString DesignCommand::name() const
{
    return textOf(type());
}

QString DesignCommand::description() const
{
    return textOf(type() + "_Hint");
}

void DesignCommand::initializeWithPreviousCommand(DesignCommand *) { }

// Null or empty quickActionKeys give no keys, so nothing is set; "a b" gives two.
void DesignCommand::initializeWithAction(const QuickAction &action)
{
    for (const QString &key : QString(_row.quickActionKeys).split(' ', Qt::SkipEmptyParts))
        setSetting(key, action);
}

void DesignCommand::cancel()
{
    // Set before the factory is called, so that code run by the cancelling can already see it.
    _hasBeenCancelled = true;
    _session.commands.cancelCommand();
}

void DesignCommand::showSelection()
{
    designer().uxUpdate(UxDesignerUpdateType::Selection);
}

void DesignCommand::restartCommand()
{
    // As new work: the factory first drops the partial steps, which a restart after undo or redo
    // keeps.
    _session.commands.createCommand(type(), true);
}

SettingsGroup &DesignCommand::settings() const
{
    return _session.userSettings.command(type(), _row.settings());
}

QString DesignCommand::unitSystem() const
{
    return _session.units().system();
}

void DesignCommand::notifyParameterChanged(const QString &key)
{
    emit _session.events.commandParameterChanged(this, key);
}

bool DesignCommand::hasValidInputValue(const QString &key) const
{
    return std::abs(getSetting<float>(key)) > kEqualityTolerance;
}

void DesignCommand::resetSettingsToDefaults()
{
    if (keepsSettings())
        settings().reset();
}

QuickAction DesignCommand::createQuickAction() const
{
    QuickAction action;
    action.commandId = type();
    action.name = quickActionDescription();
    action.nameUnit = int(_session.units().type());
    for (const QString &key : QString(_row.quickActionKeys).split(' ', Qt::SkipEmptyParts))
        setAction(action, key);
    return action;
}

void DesignCommand::setSetting(const QString &key, const QuickAction &action)
{
    // A key that the action lacks leaves the setting as it is. Save without Notify stores the
    // value but emits no commandParameterChanged; onSettingSet still runs.
    if (action.values.contains(key))
        setSetting(key, action.values.value(key), Save);
}

void DesignCommand::setAction(QuickAction &action, const QString &key) const
{
    action.values[key] = getSetting<QVariant>(key);
}

Designer &DesignCommand::designer() const
{
    return _session.designer();
}

std::shared_ptr<SessionContext> DesignCommand::keepSession() const
{
    return _session.shared_from_this();
}

bool DesignCommand::isCurrent() const
{
    return _session.commands.current().get() == this;
}

void DesignCommand::updateUi()
{
    refreshVisualAid();
    updateInputRequirementAndHint();
    if (!isReadyToExecute())
        designer().uxUpdate(UxDesignerUpdateType::Selection);
    notifyUxBestFit(false);
}

QString DesignCommand::lengthText(const char *setting) const
{
    return _session.units().formatWithUnit(getSetting<float>(setting));
}

void DesignCommand::notifyHint(const QString &text, int step)
{
    // Text and step are stored before the call, since the designer gets the command and not the
    // text.
    _hintText = text;
    _currentStep = step;
    designer().hint(*this);
}

void DesignCommand::notifyError(const QString &message) const
{
    designer().popup(UxDesignerPopupType::Error, name(), message);
}

void DesignCommand::notifyWarning(const QString &message) const
{
    designer().popup(UxDesignerPopupType::Warning, name(), message);
}

void DesignCommand::notifySuccess(const QString &message) const
{
    designer().popup(UxDesignerPopupType::Success, name(), message);
}

void DesignCommand::notifyInformation(const QString &message) const
{
    designer().popup(UxDesignerPopupType::Information, name(), message);
}

void DesignCommand::notifyUxDebug(std::chrono::milliseconds time)
{
    designer().uxUpdate(UxDesignerUpdateType::Debug);
    if (time.count() == 0)
        return;
    // The weak pointer lets the command go before the time is up, and nothing happens then. With
    // the session's events as context, Qt drops the call once they are destroyed.
    QTimer::singleShot(time, &_session.events, [command = weak_from_this()] {
        if (const auto self = command.lock()) {
            self->_shownDebugElements.clear();
            self->designer().uxUpdate(UxDesignerUpdateType::Debug);
        }
    });
}

void DesignCommand::notifyUxBestFit(bool force) const
{
    const bool fits = force || _session.settings.designer.get<bool>("autoBestFitMode");
    designer().uxUpdate(fits ? UxDesignerUpdateType::BestFit : UxDesignerUpdateType::Redraw);
}

// The flags combine: GeometryBestFit is 11, that is 8 + 2 + 1, so the view is fitted by force and
// the geometry is followed up. GeometryBounds, 3, fits only if the user's setting says so, and
// Annotation, 4, just finalises and stores. _elementsChanged must be complete before the call,
// since the adornments to invalidate are taken from it. Without a page nothing happens.
void DesignCommand::drawingUpdate(DrawingChange change)
{
    DrawingContext *page = drawingContext();
    if (!page)
        return;
    _drawingChanges = change;
    page->entity.finalizeForRendering();
    if (contains(change, DrawingChange::Bounds))
        notifyUxBestFit(contains(change, DrawingChange::BestFit));
    if (contains(change, DrawingChange::Geometry)) {
        page->invalidateAdornments(_elementsChanged);
        page->geometryChanged();
    }
    page->save(); // last: what was asked for before works on the copy that is stored
}

void DesignCommand::addSelectedElementsToChanged()
{
    for (const DesignElementWrapper &entry : _selectedElements) {
        // An element chosen by two of its points is listed once; bare points have none to add.
        if (entry.element && !containsElement(_elementsChanged, *entry.element))
            _elementsChanged.push_back(entry.element);
    }
}

// Keeps the order given and drops what the page no longer has, so the result can be shorter than
// the input.
ElementList DesignCommand::findDrawingElements(const ElementList &elements) const
{
    ElementList found;
    for (const ElementPtr &wanted : elements)
        if (const ElementPtr element
            = drawingContext() ? drawingContext()->find(wanted->uuid).element : nullptr)
            found.push_back(element);
    return found;
}

QString DesignCommand::journalText(const ElementPtr &element)
{
    return element->toShortString();
}

LogProperties DesignCommand::buildJournalParams() const
{
    return parameters() + settings().properties();
}

void DesignCommand::journal(const char *category, const LogProperties &properties) const
{
    // type() returns a new string, so the removal does not touch the row. A type "LineCommand"
    // would be logged as "Line".
    logEvent(category, {{"Command", type().remove("Command")}}, properties);
}

} // namespace vardel
