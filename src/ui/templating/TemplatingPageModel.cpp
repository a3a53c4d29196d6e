/*
 * Ties the page for measuring and drawing a job to the session, the laser and the running command.
 * Events of the session and changes of the laser refresh what the UI reads, and through
 * onLaserChanged() they start, break off or resume capture commands. A shot that takeMeasurement()
 * asks for is remembered in _shotTarget until the measurement comes, which then counts for the
 * same page and tool alone. show() ends what must not outlive a change of page and lets any other
 * command go on.
 */
#include "ui/templating/TemplatingPageModel.h"

#include "commands/capture/CaptureProjectionCommand.h"
#include "commands/capture/CaptureRepositionLaserCommand.h"
#include "commands/draw/DrawLineCommand.h"
#include "commands/page/RotatePageCommand.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "ui/Shell.h"
#include "ui/designer/EdgeStyleChoices.h"
#include "ui/templating/DropInPalette.h"
#include "ui/templating/TemplatingMenus.h"

#include <QPointer>

namespace vardel {

TemplatingPageModel::TemplatingPageModel(QObject *parent)
    : DesignerPageModel(Templating, templatingMenus(), parent)
{
    connect(laser(), &LaserModel::changed, this, &TemplatingPageModel::onLaserChanged);
    // A target marks a shot that was asked for here, and the first measurement to arrive uses it
    // up. If the page or tool has changed since, or the command is just asking something, the user
    // is told and the value is dropped. Without a target the shot came from the head's own trigger
    // and goes to whatever capture runs.
    connect(
        &services().hardware, &HardwareManager::measurement, this,
        [this](
            Device *, const Measurement &measurement, const ConfigurationSession &session,
            const DeviceInformation &information) {
            const QString target = std::exchange(_shotTarget, {});
            const auto command = running();
            CaptureCommand *capture = command && !isAsking() ? command->asCapture() : nullptr;
            if (!target.isEmpty() && (!capture || target != shotTarget()))
                return toasts()->info(textOf("FailedMeasurementTitle"), textOf("Laser_ShotTooLate"));
            if (capture)
                capture->onRawMeasurement(measurement, session, information);
        });
    connect(&services().hardware, &HardwareManager::notification, this, [this] {
        _shotTarget.clear(); // the shot was refused, and the head's own trigger has no target
    });
    connect(
        &services().settings.designerTemplate, &SettingsGroup::changed, this,
        &TemplatingPageModel::edgeStyleChanged);
    connect(this, &TemplatingPageModel::pageChanged, this, &TemplatingPageModel::laserStepChanged);
    connect(this, &DesignerPageModel::commandChanged, this, &TemplatingPageModel::laserStepChanged);
    // Any command that begins ends the chance to resume, but a change to no command, as after a
    // cancel, must leave _brokenOff alone.
    connect(this, &DesignerPageModel::commandChanged, this, [this] {
        if (running())
            _brokenOff = {};
    });
}

void TemplatingPageModel::onSession(bool isTakenOver)
{
    logEvent("App.Navigate", {{"Template Designer", {}}});
    const SessionEvents &events = session()->events;
    for (auto signal :
         {&SessionEvents::drawingUndoRedoHistoryChanged, &SessionEvents::drawingProjectionDefined})
        connect(&events, signal, this, &TemplatingPageModel::updateActions);
    connect(&events, &SessionEvents::drawingValidation, this, &TemplatingPageModel::onChecked);
    connect(&events, &SessionEvents::drawingError, this, [this](DrawingContext *, const BuildError &error) {
        showIssue(error);
    });
    connect(&events, &SessionEvents::drawingActivated, this, [this] {
        toasts()->clearIssue();
        emit pageChanged();
        onLaserChanged();
    });
    for (auto signal :
         {&SessionEvents::drawingChanged, &SessionEvents::drawingThumbnail, &SessionEvents::drawingAdded,
          &SessionEvents::drawingRemoved, &SessionEvents::drawingValidation})
        connect(&events, signal, this, &TemplatingPageModel::pageChanged);
    connect(&events, &SessionEvents::jobChanged, this, [this] {
        if (!canTemplate()) // its new status forbids it
            session()->commands.cancelCommand();
    });
    connect(&events, &SessionEvents::drawingRemoved, this, [this](DrawingContext *page) {
        _unchecked.removeOne(page->entity.id);
    });

    JobContext &job = *session()->job;
    _pages.setSession(session());
    _summary.setSession(session());
    _preview.setSession(session());
    connect(this, &DesignerPageModel::uxUpdated, &_preview, [this](UxDesignerUpdateType type) {
        if (type == UxDesignerUpdateType::Preview)
            _preview.update();
    });
    if (!isTakenOver)
        services().settings.designerTemplate.resetAndUpdateEdgeStyleShowing(*job.edgeStyleSet);
    resolveEdgeStyle();
    emit pageChanged();
    // This comes last so that the events it raises meet the connections and models set up above.
    if (!job.drawing() && !job.drawings().empty())
        job.showDrawing(job.drawings().front());
}

CommandUndoRedo *TemplatingPageModel::undoRedo() const
{
    return drawing() ? &drawing()->undoRedo : nullptr;
}

QString TemplatingPageModel::pageName() const
{
    return drawing() ? drawing()->entity.displayName() : session() ? textOf("Page_None") : QString();
}

// It stays while "Draw" waits for the first point of a line, but not beside any other tool.
QString TemplatingPageModel::notice() const
{
    if (!drawing())
        return session() ? textOf("Page_NoneHelp") : QString();
    const auto command = running();
    const bool isBegun = command
        && (command->type() != DrawLineCommand::kRow.type || !command->selectedElements().isEmpty());
    const bool isEmpty = drawing()->entity.countElements() == 0 && laserPanel() == NoPanel;
    return hasPage() && isEmpty && !isBegun ? textOf("Page_EmptyHelp") : QString();
}

// One mark is told in words.
static QString toldMark(const QStringList &marks)
{
    return marks.contains("error") ? "error" : marks.value(0);
}

// Leaves out the one mark that pageNote() spells out: if there is an error beside another mark,
// the note tells the error and the other stays as an icon.
QStringList TemplatingPageModel::pageMarks() const
{
    QStringList marks = drawing() ? PageListModel::marksOf(*drawing()) : QStringList();
    marks.removeOne(toldMark(marks));
    return marks;
}

QString TemplatingPageModel::pageNote() const
{
    if (!drawing())
        return {};
    const DrawingList &pages = session()->job->drawings();
    // Counted from zero, so the third of five pages has place 2 and its note gets the numbers 3
    // and 5.
    const auto place = std::find(pages.begin(), pages.end(), session()->job->drawing()) - pages.begin();
    const auto note = [&](const char *text) { return textOf(text).arg(place + 1).arg(pages.size()); };
    QString mark = toldMark(PageListModel::marksOf(*drawing()));
    if (drawing()->entity.name.isEmpty()) // which page it is says its name
        return note("Page_ShortPlace") + (mark.isEmpty() ? QString() : " · " + textOf("PageMark_" + mark));
    if (mark.isEmpty())
        return note("Page_Place");
    mark = QStringLiteral(" · ") + textOf("PageMark_" + mark);
    // The variants have to go from long to short, since a longer one behind a shorter one would
    // not be taken. Each carries the mark, so it is told in a narrow space too.
    constexpr QChar kOrShorter(0x9c); // Text takes the first of these that fits
    return note("Page_Place") + mark + kOrShorter + note("Page_ShortPlace") + mark + kOrShorter
        + note("Page_ShortestPlace") + mark;
}

QImage TemplatingPageModel::thumbnail() const
{
    return drawing() ? drawing()->thumbnail : QImage();
}

// The plane of a page or the place of the laser is being measured.
static bool isMeasuringPlace(const std::shared_ptr<DesignCommand> &command)
{
    return command && command->asCapture() && !command->asCapture()->isStepable();
}

// After the move laserPoints() counts from zero again, though the points from before it would be
// lost as well, so that panel alone is enough.
bool TemplatingPageModel::isPlaceHalfMeasured() const
{
    return isMeasuringPlace(running()) && (laserPoints() > 0 || laserPanel() == AfterMove);
}

void TemplatingPageModel::showPage(const QString &id)
{
    if (isPlaceHalfMeasured())
        return popup(
            UxDesignerPopupType::Error, running()->name(), textOf("DesignerPage_CalibrationSwitchPageError"),
            {});
    const auto page = session()->job->findDrawing(QUuid(id));
    logEvent(
        "Template.Drawing", {{"Open", {}}},
        {{"drawingId", page->entity.id.toString(QUuid::WithoutBraces)},
         {"name", page->entity.displayName()}});
    show(page);
}

void TemplatingPageModel::reorderPages()
{
    int place = 0;
    for (const auto &page : _pages.pages())
        page->entity.sequenceIndex = ++place;
    session()->job->updateJobDrawingSequence();
    emit pageChanged();
}

// Measuring a place ends before the change, while other captures go on to the next page if it
// takes measured points.
void TemplatingPageModel::show(const std::shared_ptr<DrawingContext> &page)
{
    if (isMeasuringPlace(running()))
        session()->commands.cancelCommand(); // it belongs to the page before
    session()->job->showDrawing(page);
    const auto command = running();
    if (command && command->asCapture() && !isMeasuringPlace(command) && !canMeasure()) {
        command->cancel(); // it went on from the last page, but this one takes no measured points
        // When the page was activated a command was still running, which kept onLaserChanged()
        // from starting the calibration. Now it can.
        onLaserChanged();
    }
}

void TemplatingPageModel::showNew(const std::shared_ptr<DrawingContext> &page)
{
    if (!isPlaceHalfMeasured())
        show(page);
}

QString TemplatingPageModel::edgeStyleSet() const
{
    return session() ? session()->job->edgeStyleSet->name : QString();
}

QVariantList TemplatingPageModel::edgeStyles() const
{
    return session() ? edgeStyleChoices(*session()->job->edgeStyleSet) : QVariantList();
}

// Falls back twice: to the built-in set without a session, and to the unfinished style for an id
// that the set doesn't know. An unknown id is not marked as a reference.
QVariantMap TemplatingPageModel::edgeStyle() const
{
    const EdgeStyleSetEntity &styles
        = session() ? *session()->job->edgeStyleSet : EdgeStyleSetEntity::builtIn();
    const EdgeStyle *style
        = styles.getEdgeStyle(services().settings.designerTemplate.get<int>("edgeStyleId"));
    QVariantMap choice = choiceOf(style ? *style : styles.getUnfinishedStyle());
    choice["isReference"] = style && style->is(kReference);
    return choice;
}

void TemplatingPageModel::chooseEdgeStyle(int id)
{
    services().settings.designerTemplate.set("edgeStyleId", id);
    if (!running())
        session()->commands.createCommand("EdgeStyleReviseCommand", true);
}

// The style chosen in another job may be unknown in this one.
void TemplatingPageModel::resolveEdgeStyle()
{
    const EdgeStyleSetEntity &styles = *session()->job->edgeStyleSet;
    SettingsGroup &settings = services().settings.designerTemplate;
    if (!styles.isEdgeStyleActive(settings.get<int>("edgeStyleId")))
        settings.set("edgeStyleId", styles.getReferenceEdgeStyle().styleId);
}

void TemplatingPageModel::setPanLocked(bool isLocked)
{
    if (isLocked == _isPanLocked)
        return;
    _isPanLocked = isLocked;
    if (isLocked)
        logEvent("Template.Action", {{"PanLock", {}}});
    emit panChanged();
}

bool TemplatingPageModel::canTemplate() const
{
    return session() && session()->job->canTemplate();
}

bool TemplatingPageModel::isPageReady() const
{
    return hasPage() && drawing()->entity.hasProjector();
}

bool TemplatingPageModel::hasSelection() const
{
    const auto command = running();
    return command && command->row().group == CommandGroup::Multi && !command->selectedElements().isEmpty();
}

bool TemplatingPageModel::canCapture() const
{
    return hasLaser() && hasPage() && !drawing()->entity.isNonCalibratedDrawing;
}

// A locked job is explained first, whatever the action. Otherwise only capture has words here: one
// text without a laser, another with a laser and a page. With a laser but no page nothing is
// shown.
void TemplatingPageModel::explain(const QString &action)
{
    if (session() && !canTemplate() && !action.isEmpty())
        return explainLock(action);
    if (action == "capture" && (hasPage() || !hasLaser()))
        toasts()->info(
            textOf("Action_capture"), textOf(hasLaser() ? "Laser_PageByHand" : "Laser_ChooseFirst"));
}

// Two equal values mean the same page with the same last command, so it stands as it did. Holding
// the command by shared pointer keeps its address from being reused by a later one.
TemplatingPageModel::Progress TemplatingPageModel::progress() const
{
    if (!drawing())
        return {};
    const CommandUndoRedo::Stack &done = drawing()->undoRedo.undoCommands();
    return {drawing()->entity.id, done.empty() ? nullptr : done.back()};
}

// Losing the laser breaks off a capture of points, and getting one resumes it unless the page has
// to be calibrated first. A command that still runs prevents both calibrating and resuming.
void TemplatingPageModel::onLaserChanged()
{
    const auto command = running();
    if (command && command->asCapture() && !isMeasuringPlace(command) && !hasLaser()) {
        command->cancel();
        // Stored after cancel(), whose change of command could otherwise clear it, and with the
        // progress that is left by then.
        _brokenOff = {command, progress()};
    }
    // Without a laser the capture stays stored for a later call. With one it is used up, even if
    // calibration takes precedence below or another command runs.
    const auto [capture, before] = hasLaser() ? std::exchange(_brokenOff, {}) : BrokenOff();
    if (!running() && canCapture() && !drawing()->entity.hasProjector()) {
        startCalibration();
    } else if (!running() && canMeasure() && capture) { // who looks at the walls goes on tapping
        const auto next = session()->commands.createCommand(capture->type(), true);
        // The new command takes over from the old one only if the page stands as it was left.
        // After an undo or on another page it begins afresh.
        if (before == progress())
            next->asCapture()->goOnFrom(*capture->asCapture());
    }
    updateActions();
}

void TemplatingPageModel::startCalibration()
{
    session()->commands.createCommand("CaptureProjectionCommand", true);
}

static const CaptureRepositionLaserCommand *asReposition(const std::shared_ptr<DesignCommand> &command)
{
    return command && command->type() == CaptureRepositionLaserCommand::kRow.type
        ? static_cast<const CaptureRepositionLaserCommand *>(command.get())
        : nullptr;
}

TemplatingPageModel::LaserPanel TemplatingPageModel::laserPanel() const
{
    // Phases and panels have to keep the same order: BeforeMove is 2, so phase 0 gives BeforeMove,
    // 1 gives Move and 2 gives AfterMove.
    if (const auto *reposition = asReposition(running()))
        return LaserPanel(BeforeMove + int(reposition->phase()));
    return hasPage() && !isPageReady() ? Calibration : NoPanel;
}

int TemplatingPageModel::laserPoints() const
{
    // In the second phase the points of the first are left out, so with three to a phase the
    // fourth point counts as 1.
    if (const auto *reposition = asReposition(running()))
        return int(reposition->points().size())
            - (reposition->phase() == RepositionPhase::SecondPhase ? reposition->kPointsOfPhase : 0);
    return drawing() ? drawing()->entity.calibrationPoints.count() : 0;
}

void TemplatingPageModel::measureLaserPoint()
{
    if (!isMeasuringPlace(running()))
        startCalibration(); // the panel shows beside any tool
    measure();
}

// Needs both a page and a running command. The text changes as soon as either the id or the type
// does.
QString TemplatingPageModel::shotTarget() const
{
    return drawing()->entity.id.toString() + running()->type();
}

void TemplatingPageModel::takeMeasurement()
{
    // While a shot is under way its target stays, so a second press on another page can't claim
    // the measurement for that one.
    if (!laser()->isShotAwaited())
        _shotTarget = shotTarget();
    DesignerPageModel::takeMeasurement();
}

void TemplatingPageModel::measure()
{
    logEvent("Template.Action", {{"TakeLaserMeasurement", {}}});
    running()->onPagePointClicked({});
}

void TemplatingPageModel::drawByHand()
{
    // Measuring a place is only cancelled here. Otherwise, if drawByHand() reports success, the
    // page is activated again so that pageChanged() goes out and onLaserChanged() decides anew.
    if (isMeasuringPlace(running()))
        running()->cancel();
    else if (CaptureProjectionCommand::drawByHand(*drawing())) // whatever runs goes on
        emit session()->events.drawingActivated(drawing());
}

static bool isRotation(const std::shared_ptr<DesignCommand> &command)
{
    return command && command->type() == RotatePageCommand::kRow.type;
}

bool TemplatingPageModel::isTurning() const
{
    return isRotation(running());
}

void TemplatingPageModel::turn(double degrees)
{
    // Values from the slider that arrive when no rotation runs are ignored instead of reaching
    // another command.
    if (const auto command = running(); isRotation(command))
        command->setSetting("rotatePage", float(degrees));
}

void TemplatingPageModel::endTurn()
{
    if (const auto command = running(); isRotation(command))
        command->executeCommand(true);
}

void TemplatingPageModel::hint(const DesignCommand &command)
{
    DesignerPageModel::hint(command);
    emit laserStepChanged();
}

void TemplatingPageModel::uxUpdate(UxDesignerUpdateType type)
{
    DesignerPageModel::uxUpdate(type);
    const bool has = hasSelection();
    // The exchange runs only for an update of the selection. Going from one to two selected
    // elements leaves the actions as they are, while going from none to one refreshes them.
    if (type == UxDesignerUpdateType::Selection && std::exchange(_hadSelection, has) != has)
        updateActions();
}

QCoro::Task<QUuid> TemplatingPageModel::selectDropIn()
{
    if (!_dropIns)
        _dropIns = std::make_shared<DropInPalette>(session(), *toasts());
    _dropIns->open();
    // The model may be gone when the dialog closes, so self is tested before the member _dropIns
    // is touched. A null id means that nothing was chosen.
    const QPointer self(this);
    const bool isShown = co_await showDialog("DropInPaletteDialog", *_dropIns);
    co_return !self || !isShown ? QUuid() : _dropIns->accepted();
}

void TemplatingPageModel::showDrawing(DrawingContext &drawing)
{
    show(drawing.shared_from_this());
}

} // namespace vardel
