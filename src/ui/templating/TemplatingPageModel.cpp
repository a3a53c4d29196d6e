#include "ui/templating/TemplatingPageModel.h"

#include "core/Logger.h"
#include "core/Notification.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/CaptureCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Jobs.h"
#include "storage/LoadedJob.h"
#include "ui/Shell.h"

#include <QCursor>
#include <QGuiApplication>
#include <QPointer>

namespace vardel {

using namespace std::chrono_literals;

TemplatingPageModel::TemplatingPageModel(QObject *parent)
    : QObject(parent)
    , _shell(*Shell::create(nullptr, nullptr))
    , _services(_shell.services)
    , _laser(_services.hardware, _services.settings, this)
{
    makeActions();
    updateActions();

    const HardwareManager &hardware = _services.hardware;
    connect(&_laser, &LaserModel::changed, this, &TemplatingPageModel::onLaserChanged);
    connect(&hardware, &HardwareManager::notification, this, [this](Device *, const Notification &notice) {
        _toasts.show(notice, "laser");
    });
    // What the notices asked for has been done.
    connect(&hardware, &HardwareManager::connected, this, [this] { _toasts.closeAll("laser"); });
    connect(&hardware, &HardwareManager::status, this, [this](const Device *device) {
        if (device->information().isCalibrated)
            _toasts.closeAll("laser");
    });
    connect(&hardware, &HardwareManager::connectFailure, this, [this](Device *device) {
        if (_services.settings.general.get<bool>("hardwareDeviceNotConnectedWarningEnabled"))
            _toasts.error(
                textOf("Laser_NotConnected").arg(_laser.displayName(*device)),
                textOf("Laser_NotConnectedHelp"));
    });
    connect(
        &hardware, &HardwareManager::measurement, this,
        [this](
            Device *, const Measurement &measurement, const ConfigurationSession &session,
            const DeviceInformation &information) {
            const auto command = running();
            if (CaptureCommand *capture = command && !_answer ? command->asCapture() : nullptr)
                capture->onRawMeasurement(measurement, session, information);
        });

    const AppSettings &settings = _services.settings;
    for (const SettingsGroup *group :
         {&settings.designer, static_cast<const SettingsGroup *>(&settings.designerTemplate)})
        connect(group, &SettingsGroup::changed, this, &TemplatingPageModel::updateActions);
    connect(
        &settings.designerTemplate, &SettingsGroup::changed, this, &TemplatingPageModel::edgeStyleChanged);
    connect(&_shell, &Shell::warned, &_toasts, &Toasts::warning);
    connect(&_shell, &Shell::closing, this, &TemplatingPageModel::close);
}

TemplatingPageModel::~TemplatingPageModel()
{
    answer(int(PopupResult::None));
    if (_session) {
        if (!_isLeft)
            close();
        _session->attach(nullptr);
    }
}

void TemplatingPageModel::open(const QString &jobId)
{
    logEvent("App.Navigate", {{"Template Designer", {}}});
    start("open job", [page = QPointer(this), id = QUuid(jobId)]() -> QCoro::Task<> {
        const Store store = page->_services.store;
        Response<LoadedJob> loaded = co_await onWorker(&SessionContext::loadJob, store, id);
        if (!page)
            co_return;
        if (loaded) {
            page->activate(SessionContext::open(page->_services, std::move(*loaded)));
            co_return;
        }
        const PromptText text(textOf("Job_NotOpened"), loaded.message, textOf("Action_home"));
        co_await page->prompt(text);
        if (page)
            page->_shell.showHome();
    });
}

void TemplatingPageModel::activate(const std::shared_ptr<SessionContext> &session)
{
    _session = session;
    _pages.setSession(session);
    _command.setSession(session);
    session->attach(this);

    const SessionEvents &events = session->events;
    for (auto signal : {&SessionEvents::jobActivated, &SessionEvents::jobChanged})
        connect(&events, signal, this, [this] {
            emit jobChanged();
            updateActions();
        });
    for (auto signal :
         {&SessionEvents::drawingUndoRedoHistoryChanged, &SessionEvents::drawingProjectionDefined})
        connect(&events, signal, this, &TemplatingPageModel::updateActions);
    connect(&events, &SessionEvents::drawingActivated, this, [this] {
        emit pageChanged();
        onLaserChanged();
    });
    for (auto signal :
         {&SessionEvents::drawingChanged, &SessionEvents::drawingThumbnail, &SessionEvents::drawingAdded,
          &SessionEvents::drawingRemoved})
        connect(&events, signal, this, &TemplatingPageModel::pageChanged);
    connect(&events, &SessionEvents::drawingSaved, this, [this](DrawingContext *page, bool isStored) {
        if (isStored)
            _unsaved.remove(page);
        else
            _unsaved.insert(page);
        emit savedChanged();
    });
    connect(&events, &SessionEvents::commandStarted, this, [this] {
        _command.update();
        emit commandChanged();
        updateActions();
    });

    JobContext &job = *session->job;
    _services.settings.designerTemplate.resetAndUpdateEdgeStyleShowing(*job.edgeStyleSet);
    resolveEdgeStyle();
    emit sessionChanged();
    emit pageChanged();
    job.activate();
    if (!job.drawings().empty())
        job.showDrawing(job.drawings().front());
}

// What the user has done is stored, and the job list shows it.
Response<> TemplatingPageModel::close()
{
    if (!_session)
        return {};
    const Response<> stored = _session->close();
    if (stored)
        jobs::updateSummary(_session->store, _session->job->entity.id);
    return stored;
}

static void finishJob(const Store &store, QUuid id)
{
    waitForStoredPages();
    jobs::updateSummary(store, id);
}

void TemplatingPageModel::goHome()
{
    start("leave job", [page = QPointer(this)]() -> QCoro::Task<> {
        const auto session = page->_session;
        Response<> stored;
        if (session) {
            session->commands.cancelCommand(); // it can change its page
            const QUuid id = session->job->entity.id;
            co_await onWorker(&finishJob, session->store, id);
            stored = session->close();
        }
        if (!page)
            co_return;
        auto answer = PopupResult::Primary;
        while (!stored && answer == PopupResult::Primary) {
            const PromptText text(
                textOf("Job_LeaveUnsaved"), stored.message, textOf("Job_TryAgain"),
                textOf("Job_LeaveAnyway"));
            answer = co_await page->prompt(text);
            if (!page || answer == PopupResult::None)
                co_return;
            for (const auto &drawing : page->_session->job->drawings())
                if (!drawing->waitUntilSaved())
                    drawing->save();
            stored = page->close();
        }
        page->_isLeft = true;
        page->_shell.showHome();
    });
}

DrawingContext *TemplatingPageModel::drawing() const
{
    return _session ? _session->job->drawing().get() : nullptr;
}

std::shared_ptr<DesignCommand> TemplatingPageModel::running() const
{
    return _session ? _session->commands.current() : nullptr;
}

QString TemplatingPageModel::jobTitle() const
{
    if (!_session)
        return {};
    QStringList parts{_session->job->entity.reference, _session->job->entity.name};
    parts.removeAll(QString());
    return parts.join(QStringLiteral(" – "));
}

QString TemplatingPageModel::pageName() const
{
    return drawing() ? drawing()->entity.displayName() : QString();
}

QString TemplatingPageModel::pageNote() const
{
    if (!drawing())
        return _session ? textOf("Page_None") : QString();
    const DrawingList &pages = _session->job->drawings();
    const auto place = std::find(pages.begin(), pages.end(), _session->job->drawing()) - pages.begin();
    return textOf("Page_Place").arg(place + 1).arg(pages.size());
}

QImage TemplatingPageModel::thumbnail() const
{
    return drawing() ? drawing()->thumbnail : QImage();
}

void TemplatingPageModel::showPage(int index)
{
    const auto page = _session->job->drawings().at(index);
    logEvent(
        "Template.Drawing", {{"Open", {}}},
        {{"drawingId", page->entity.id.toString(QUuid::WithoutBraces)},
         {"name", page->entity.displayName()}});
    show(page);
}

void TemplatingPageModel::show(const std::shared_ptr<DrawingContext> &page)
{
    _session->job->showDrawing(page);
    const auto command = running();
    if (command && command->asCapture() && !canMeasure()) {
        command->cancel(); // it went on from the last page, but this one takes no measured points
        onLaserChanged();
    }
}

static QVariantMap mapOf(const EdgeStyle &style)
{
    return {{"id", style.styleId}, {"name", style.name}, {"color", style.color}};
}

QString TemplatingPageModel::edgeStyleSet() const
{
    return _session ? _session->job->edgeStyleSet->name : QString();
}

QVariantList TemplatingPageModel::edgeStyles() const
{
    QVariantList styles;
    if (_session)
        for (const EdgeStyle &style : _session->job->edgeStyleSet->styles())
            if (style.isActive && !style.internalOnly())
                styles << mapOf(style);
    return styles;
}

QVariantMap TemplatingPageModel::edgeStyle() const
{
    const EdgeStyleSetEntity &styles
        = _session ? *_session->job->edgeStyleSet : EdgeStyleSetEntity::builtIn();
    const EdgeStyle *style = styles.getEdgeStyle(_services.settings.designerTemplate.get<int>("edgeStyleId"));
    return mapOf(style ? *style : styles.getUnfinishedStyle());
}

void TemplatingPageModel::chooseEdgeStyle(int id)
{
    _services.settings.designerTemplate.set("edgeStyleId", id);
    if (!running() && _session->commands.isBuilt("EdgeStyleReviseCommand"))
        _session->commands.createCommand("EdgeStyleReviseCommand", true);
}

// The style chosen in another job may be unknown in this one.
void TemplatingPageModel::resolveEdgeStyle()
{
    const EdgeStyleSetEntity &styles = *_session->job->edgeStyleSet;
    SettingsGroup &settings = _services.settings.designerTemplate;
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

void TemplatingPageModel::cancelCommand()
{
    if (const auto command = running())
        command->cancel();
}

bool TemplatingPageModel::canTemplate() const
{
    return _session && _session->job->canTemplate();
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

bool TemplatingPageModel::isSelfLeveling() const
{
    const Device *device = _laser.device();
    return device
        && (device->hardwareType() == HardwareType::Zarvo40 || device->hardwareType() == HardwareType::Mock);
}

bool TemplatingPageModel::canMeasure() const
{
    return canCapture() && isPageReady();
}

bool TemplatingPageModel::canCapture() const
{
    return hasLaser() && hasPage() && !drawing()->entity.isNonCalibratedDrawing;
}

bool TemplatingPageModel::canInsertLaserPage() const
{
    return hasLaser() && canTemplate() && _session->commands.isBuilt("CaptureProjectionCommand");
}

static bool isStepable(const std::shared_ptr<DesignCommand> &command)
{
    return command && command->asCapture() && command->asCapture()->isStepable();
}

bool TemplatingPageModel::canUndo() const
{
    if (!drawing())
        return false;
    const auto command = running();
    if (command && !isStepable(command) && command->canUndoLastStep())
        return true;
    return drawing()->undoRedo.canUndo() && (!command || command->canUndo());
}

bool TemplatingPageModel::canRedo() const
{
    return drawing() && drawing()->undoRedo.canRedo();
}

const char *TemplatingPageModel::undoText() const
{
    const auto command = running();
    const bool isStep = isStepable(command) ? drawing() && drawing()->undoRedo.canUndoStep()
                                            : command && command->canUndoLastStep();
    return isStep ? "Action_undoStep" : "Action_undo";
}

const char *TemplatingPageModel::redoText() const
{
    return isStepable(running()) && drawing() && drawing()->undoRedo.canRedoStep() ? "Action_redoStep"
                                                                                   : "Action_redo";
}

void TemplatingPageModel::undo()
{
    const auto command = running();
    if (command && !isStepable(command) && command->canUndoLastStep())
        return command->undoLastStep();
    drawing()->undoRedo.undo();
    if (const auto now = running(); now && !isStepable(now))
        now->restartCommand();
}

void TemplatingPageModel::redo()
{
    drawing()->undoRedo.redo();
    if (const auto now = running(); now && !isStepable(now))
        now->restartCommand();
}

void TemplatingPageModel::capture()
{
    if (const auto command = running(); command && command->type() == "CaptureLineCommand")
        _laser.measure();
    else if (drawing()->entity.hasProjector())
        _session->commands.createCommand("CaptureLineCommand", true);
    else
        startCalibration("CaptureRepositionLaserCommand");
}

void TemplatingPageModel::insertBlankPage()
{
    logEvent("Template.Drawing", {{"Add", "Blank"}});
    show(_session->job->createBlankDrawing());
}

void TemplatingPageModel::insertLaserPage()
{
    logEvent("Template.Drawing", {{"Add", "Calibrated"}});
    _session->commands.cancelCommand();
    if (const auto page = _session->job->createCalibratedDrawing()) {
        _session->job->showDrawing(page);
        _session->commands.createCommand("CaptureProjectionCommand", true);
    }
}

void TemplatingPageModel::insertLeveledPage()
{
    logEvent("Template.Drawing", {{"Add", "Calibrated Self Leveled"}});
    _session->commands.cancelCommand();
    if (const auto page = _session->job->createSelfLeveledDrawing()) {
        _session->job->showDrawing(page);
        emit _session->events.drawingProjectionDefined(page.get());
        _session->commands.createCommand("CaptureLineCommand", true);
    }
}

void TemplatingPageModel::insertDuplicatePage()
{
    logEvent("Template.Drawing", {{"Add", "Duplicate"}});
    show(_session->job->createDuplicateDrawing(drawing()->entity));
}

void TemplatingPageModel::insertMirroredPage()
{
    logEvent("Template.Drawing", {{"Add", "Mirror"}});
    show(_session->job->createHorizontalMirroredDrawing(drawing()->entity));
}

void TemplatingPageModel::onLaserChanged()
{
    const auto command = running();
    if (command && command->asCapture() && !hasLaser())
        command->cancel();
    if (!running() && canCapture() && !drawing()->entity.hasProjector())
        startCalibration("CaptureProjectionCommand");
    updateActions();
}

void TemplatingPageModel::startCalibration(const QString &command)
{
    if (_session->commands.isBuilt(command))
        _session->commands.createCommand(command, true);
    else if (!std::exchange(_hasSaidNotCalibrated, true))
        _toasts.warning(textOf("Page_NotCalibrated"), textOf("Page_InsertLevelledPage"));
}

void TemplatingPageModel::hint(const DesignCommand &)
{
    _command.update();
    updateActions();
}

void TemplatingPageModel::uxUpdate(UxDesignerUpdateType type)
{
    if (type == UxDesignerUpdateType::BestFit)
        emit bestFitWanted();
    else
        emit uxUpdated(type);
}

void TemplatingPageModel::popup(
    UxDesignerPopupType type, const QString &title, const QString &message, const QString &details)
{
    static constexpr struct {
        Toasts::Kind kind;
        std::chrono::seconds time;
    } looks[]
        = {{Toasts::Error, 8s},
           {Toasts::Warning, 3s},
           {Toasts::Success, 3s},
           {Toasts::Information, 3s},
           {Toasts::Warning, 8s}};
    const auto &look = looks[int(type)];
    const QString source = title + message;
    _toasts.closeAll(source); // what happens again replaces what was said before
    _toasts.show({look.kind, title, message, details, source}, look.time);
}

void TemplatingPageModel::busy(bool on)
{
    if (on)
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    else
        QGuiApplication::restoreOverrideCursor();
}

void TemplatingPageModel::showDrawing(DrawingContext &drawing)
{
    show(drawing.shared_from_this());
}

QCoro::Task<PopupResult> TemplatingPageModel::prompt(PromptText text)
{
    answer(int(PopupResult::None)); // an earlier one makes room
    _answer.emplace();
    _answer->start();
    auto answer = _answer->future();
    emit asked(text.title, text.text, text.primary, text.secondary);
    co_return co_await answer;
}

void TemplatingPageModel::answer(int popupResult)
{
    if (!_answer)
        return;
    QPromise<PopupResult> asked = std::move(*_answer);
    _answer.reset();
    asked.addResult(PopupResult(popupResult));
    asked.finish();
}

} // namespace vardel
