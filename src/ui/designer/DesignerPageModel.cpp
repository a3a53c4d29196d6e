/*
 * Ties a session to the page that shows it and keeps the page's menu and tool actions up to date.
 * After construction open() must follow; it finds the codes of the actions and leads to
 * activate(), directly for a session that the shell holds or after loading the job on a worker.
 * From then on session events, settings and hints lead to updateActions(), while trigger() carries
 * out what the user picks. leave() tries to store everything before the session ends, whereas
 * showDesigner() leaves the session in the shell for the next page.
 */
#include "ui/designer/DesignerPageModel.h"

#include "core/Logger.h"
#include "core/Notification.h"
#include "core/TextOf.h"
#include "session/DesignCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/PhotoContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Jobs.h"
#include "storage/LoadedJob.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/designer/ActionTable.h"
#include "ui/designer/BluetoothSettings.h"
#include "ui/designer/MovedLaser.h"

#include <QCursor>
#include <QGuiApplication>
#include <QPointer>

namespace vardel {

using namespace std::chrono_literals;

static constexpr const char *kPages[] = {"templating", "nesting", "photos"};
static_assert(std::size(kPages) == int(DesignerPageModel::Photos) + 1);

// The actions keep pointers into rows, so the table behind it must outlive the page. The codes are
// not looked up yet, because while a base class is being constructed a dynamic_cast cannot see the
// derived page.
DesignerPageModel::DesignerPageModel(Tab tab, std::span<const ActionRow> rows, QObject *parent)
    : QObject(parent)
    , tab(tab)
    , _shell(*Shell::instance())
    , _services(_shell.services)
    , _user(_services.store.user)
    , _laser(_services.hardware, _services.settings, this)
    , _rows(rows)
{
    for (const ActionRow &row : rows) {
        const auto command = std::ranges::find_if(_services.commands, [&](const CommandRow &known) {
            return row.command && !qstrcmp(known.type, row.command);
        });
        auto *action = new PageAction(row.name, this);
        action->isCheckable = row.setting;
        action->startsGroup = row.startsGroup;
        // The index is taken before the entry is added, so the first row gets 0; it stays right
        // while the list grows.
        connect(action, &PageAction::triggered, this, [this, i = _actions.size()] { trigger(_actions[i]); });
        _actions.push_back(
            {&row, nullptr, command == _services.commands.end() ? nullptr : &*command, action});
    }

    const AppSettings &settings = _services.settings;
    // Some actions show a setting as their check mark, so they follow its group. The cast gives
    // the list one element type.
    for (const SettingsGroup *group :
         {&settings.designer, &settings.designerLayout,
          static_cast<const SettingsGroup *>(&settings.designerTemplate)})
        connect(group, &SettingsGroup::changed, this, &DesignerPageModel::updateActions);
    followHead();
    followShell();
}

// Notices of the hardware are shown with the source "laser", so that a connection, a calibrated
// status or a valid measurement can close them together.
void DesignerPageModel::followHead()
{
    const HardwareManager &hardware = _services.hardware;
    connect(&hardware, &HardwareManager::notification, this, [this](Device *, const Notification &notice) {
        _toasts.show(notice, "laser");
    });
    // What the notices asked for has been done.
    connect(&hardware, &HardwareManager::connected, this, [this] {
        _toasts.closeAll("laser");
        play(UxDesignerAudioType::DeviceConnect);
    });
    connect(&hardware, &HardwareManager::disconnected, this, [this] {
        play(UxDesignerAudioType::DeviceDisconnect);
    });
    connect(&hardware, &HardwareManager::status, this, [this](const Device *device) {
        if (device->information().isCalibrated)
            _toasts.closeAll("laser");
    });
    connect(&hardware, &HardwareManager::measurement, this, [this](Device *, const Measurement &shot) {
        if (shot.isValid())
            _toasts.closeAll("laser");
    });
}

void DesignerPageModel::followShell()
{
    connect(&_shell, &Shell::warned, &_toasts, &Toasts::warning);
    connect(&_shell, &Shell::informed, &_toasts, [this](const QString &title, const QString &message) {
        _toasts.show({Toasts::Information, title, message}, 5s);
    });
    _toasts.follow(_shell);
    static constexpr const char *names[] = {"Templating", "Layout", "Photos"}; // in the log
    static_assert(std::size(names) == int(Photos) + 1);
    const std::pair<void (Shell::*)(), const char *> states[]
        = {{&Shell::suspending, "%1, Suspending"},
           {&Shell::resuming, "%1, Resuming"},
           {&Shell::enteringBackground, "%1, EnteringBackground"},
           {&Shell::leavingBackground, "%1, LeavingBackground"}};
    for (const auto &[signal, text] : states)
        connect(&_shell, signal, this, [entry = QString(text).arg(names[tab])] {
            logDebug("App.Session", entry);
        });
    connect(&_shell, &Shell::leaving, this, [this] {
        if (isAttached())
            leave(&Shell::sendAndQuit);
    });
    // What keeps files waiting can end in several ways, so each of these signals leads to another
    // look.
    connect(&_shell, &Shell::filesOpened, this, &DesignerPageModel::lookForFiles);
    connect( // who has asked, or opened the session, goes on first
        &_shell.dialogs, &Dialogs::changed, this, &DesignerPageModel::lookForFiles, Qt::QueuedConnection);
    connect(&_laser, &LaserModel::changed, this, &DesignerPageModel::askAboutLaser);
    connect(
        &_shell.dialogs, &Dialogs::changed, this, &DesignerPageModel::askAboutLaser, Qt::QueuedConnection);
    connect(
        this, &DesignerPageModel::sessionChanged, this, &DesignerPageModel::lookForFiles,
        Qt::QueuedConnection);
}

DesignerPageModel::~DesignerPageModel()
{
    // Another page may have taken over the session, or leave() has let go of it; then there is
    // nothing to store here.
    if (!isAttached())
        return;
    // Detached first, so that nothing that close() sets off reaches the page while it is being
    // destroyed.
    _session->attach(nullptr);
    _session->events.disconnect(this);
    (void)close(); // the user cannot be asked any more; failures are logged
    _shell.session.reset();
}

bool DesignerPageModel::isAttached() const
{
    // A page keeps its _session after another one took over, so the session is asked whose it is.
    return _session && &_session->designer() == this;
}

void DesignerPageModel::open()
{
    // Only now is the page fully constructed, as findActionCode() needs. Rows with a setting are
    // left without code, since trigger() would prefer it to the toggle.
    for (Action &action : _actions)
        if (!action.row->setting)
            action.code = findActionCode(action.row->name, *this);
    updateActions();
    // The session of the page before is used as it is, without loading the job again.
    if (_shell.session)
        return activate(_shell.session, true);
    start("open job", [page = QPointer(this), id = QUuid(_shell.jobId())]() -> QCoro::Task<> {
        const Store store = page->_services.store;
        Response<LoadedJob> loaded = co_await onWorker(&SessionContext::loadJob, store, id);
        if (!page)
            co_return;
        if (loaded) {
            page->activate(SessionContext::open(page->_services, std::move(*loaded)), false);
            co_return;
        }
        const PromptText text(textOf("Job_NotOpened"), loaded.message, textOf("Action_home"));
        co_await page->prompt(text);
        if (page)
            page->_shell.showHome();
    });
}

void DesignerPageModel::activate(const std::shared_ptr<SessionContext> &session, bool isTakenOver)
{
    _session = _shell.session = session;
    _command.setSession(session);
    _work.setSession(*session);
    session->attach(this);

    const SessionEvents &events = session->events;
    // A change of the job can change what is allowed, so the actions follow.
    for (auto signal : {&SessionEvents::jobActivated, &SessionEvents::jobChanged})
        connect(&events, signal, this, [this] {
            emit jobChanged();
            updateActions();
        });
    connect(&events, &SessionEvents::recordSaved, this, &DesignerPageModel::savedChanged);
    connect(&events, &SessionEvents::drawingRemoved, this, &DesignerPageModel::savedChanged);
    connect(&events, &SessionEvents::layoutRemoved, this, &DesignerPageModel::savedChanged);
    connect(&events, &SessionEvents::photoRemoved, this, &DesignerPageModel::savedChanged);
    connect(&events, &SessionEvents::commandStarted, this, [this] {
        _command.update();
        emit commandChanged();
        updateActions();
    });
    emit sessionChanged();
    emit savedChanged();
    // Comes after the connections, so that events it raises reach them; onSession() has its turn
    // last, when the job has been activated.
    session->job->activate();
    onSession(isTakenOver);
}

Response<> DesignerPageModel::close()
{
    // The summary is updated just from what has been stored, so not after a failure. This runs in
    // the calling thread, while leave() uses a worker.
    const Response<> stored = _session->close();
    if (stored)
        jobs::updateSummary(_session->store, _session->job->entity.id);
    return stored;
}

// Goes on when everything is stored, or when the user says so. What waits holds no session: that would
// outlive the database if the program ends meanwhile.
void DesignerPageModel::leave(std::function<void(Shell &)> next)
{
    // A second request during the wait is dropped, along with its next.
    if (std::exchange(_isLeaving, true))
        return;
    start("leave job", [page = QPointer(this), next]() -> QCoro::Task<> {
        auto answer = PopupResult::Primary;
        // Each round is one try to store. Primary is the answer "try again", and the first round
        // begins with it too; a page without the session goes straight on.
        while (page->isAttached() && answer == PopupResult::Primary) {
            page->_session->commands.cancelCommand(); // it can change its page
            co_await page->endImports();
            if (!page)
                co_return;
            const std::weak_ptr<SessionContext> session = page->_session;
            const Response<> stored = co_await SessionContext::whenSaved(session);
            if (!page)
                co_return;
            if (stored) {
                const Store store = page->_services.store;
                const QUuid id = page->_session->job->entity.id;
                co_await onWorker(&jobs::updateSummary, store, id); // which the job list shows
                if (!page)
                    co_return;
                // A command can have been started during the waits and have changed the page
                // again.
                page->_session->commands.cancelCommand();
                const JobContext &job = *page->_session->job;
                // answer is still Primary, so continue stores once more.
                if (job.isSaving() || job.photos.imports.running) // the user has gone on meanwhile
                    continue;
                break;
            }
            // After a failure Primary tries again, None stays with the job, and the other answer
            // leaves it unsaved.
            const PromptText text(
                textOf("Job_LeaveUnsaved"), textOf("Job_LeaveHelp").arg(stored.message),
                textOf("Job_TryAgain"), textOf("Job_LeaveAnyway"));
            answer = co_await page->prompt(text);
            if (!page)
                co_return;
        }
        // Cleared on both ways out, so that leaving can be asked for again if the page stays.
        page->_isLeaving = false;
        if (answer == PopupResult::None)
            co_return page->rest();
        // Detached here, so that the destructor finds nothing left to store.
        if (page->isAttached())
            page->_session->attach(nullptr);
        Shell &shell = page->_shell;
        shell.session.reset();
        next(shell);
    });
}

// Several signals lead here, and each time the conditions are tested again; files that must wait
// stay with the shell.
void DesignerPageModel::lookForFiles()
{
    // They may bring dialogs of their own, which wait for the one that is open, and another page.
    if (_shell.hasFiles() && isStaying() && !_session->isBusy() && !_shell.dialogs.isOpen()
        && _shell.page() == QLatin1String(kPages[tab]))
        importOpenedFiles();
}

// It may have to be prepared by hand, or did not connect. Other dialogs come first.
void DesignerPageModel::askAboutLaser()
{
    if (!_shell.dialogs.isOpen() && (_laser.hasFailed() || !_laser.preparation().isEmpty()))
        showLaserDialog(_laser.hasFailed() ? "LaserHelpDialog" : "ConnectDialog");
}

void DesignerPageModel::showLaserDialog(const QString &type)
{
    start("dialog of the laser", [this, type]() -> QCoro::Task<> {
        const QVariantMap properties{{"laser", QVariant::fromValue(&_laser)}};
        co_await _shell.dialogs.show(type, properties, this);
    });
}

void DesignerPageModel::goHome()
{
    leave(&Shell::showHome);
}

bool DesignerPageModel::showDesigner(int tab)
{
    // False leaves everything as it is: the tab is shown already, the session is not attached
    // here, or the command may not end.
    if (tab == this->tab || !isAttached() || !canEndCommand(*this))
        return false;
    _session->commands.cancelCommand();
    // The session stays in the shell, where open() of the next page finds it.
    _shell.showDesigner(kPages[tab]);
    return true;
}

void DesignerPageModel::navigateTo(UxDesignerPage page)
{
    // Every page but Templating leads to Nesting.
    showDesigner(page == UxDesignerPage::Templating ? Templating : Nesting);
}

DrawingContext *DesignerPageModel::drawing() const
{
    return _session ? _session->job->drawing().get() : nullptr;
}

std::shared_ptr<DesignCommand> DesignerPageModel::running() const
{
    return _session ? _session->commands.current() : nullptr;
}

QString DesignerPageModel::jobTitle() const
{
    if (!_session)
        return {};
    QStringList parts{_session->job->entity.reference, _session->job->entity.name};
    // An empty part brings no dash: "A12" and "Kitchen" give "A12 – Kitchen", without a name just
    // "A12".
    parts.removeAll(QString());
    return parts.join(QStringLiteral(" – "));
}

bool DesignerPageModel::isSaved() const
{
    return !_session || _session->isSaved();
}

bool DesignerPageModel::may(FeatureType feature) const
{
    return _user->access.hasFeature(feature);
}

bool DesignerPageModel::takesFiles()
{
    if (_session && _session->job->canTemplate())
        return true;
    const QString status = _session ? _session->job->jobStatus().name : QString();
    _toasts.show({Toasts::Warning, textOf("Import_Title"), textOf("Import_NotAllowed").arg(status)}, 5s);
    return false;
}

void DesignerPageModel::showBluetoothSettings()
{
    if (!openBluetoothSettings())
        _toasts.info(textOf("Laser_RadioOff"), textOf("Laser_RadioOffHelp"));
}

static bool isMenu(const ActionRow &row)
{
    return std::string_view(row.place).starts_with("menu");
}

static bool isToolGroup(const ActionRow &row)
{
    return std::string_view(row.place) == "groups";
}

// A second tap on one of its tiles ends what the first began.
static bool isInActionBar(const ActionRow &row)
{
    return isToolGroup(row) || std::string_view(row.place) == "view";
}

static bool isToolOf(const ActionRow &row, const DesignCommand &command)
{
    return command.type() == row.command || (row.otherCommand && command.type() == row.otherCommand);
}

QList<QObject *> DesignerPageModel::actions(const QString &place) const
{
    QList<QObject *> actions;
    for (const Action &action : _actions)
        if (place == action.row->place)
            actions << action.action;
    return actions;
}

static bool addsPages(const ActionRow &row)
{
    return std::string_view(row.place) == "addPage" || std::string_view(row.place) == "menuInsert";
}

void DesignerPageModel::trigger(const Action &action)
{
    const ActionRow &row = *action.row;
    // An action's code runs beside the command unless it adds pages, while starting a command
    // always asks whether the running one may end. A toggle asks nothing.
    if ((action.code ? addsPages(row) : row.command != nullptr) && !canEndCommand(*this))
        return;
    if (action.code)
        return action.code->run(*this);
    if (row.setting)
        return row.settings(_services.settings).toggle(row.setting);
    const auto command = running();
    // A bar tile works as a switch, while a tool of the same command starts it anew.
    if (isInActionBar(row) && command && command->type() == row.command)
        _session->commands.cancelCommand();
    else
        _session->commands.createCommand(row.command, true);
}

// The tools shown are those beside which the running command stands.
QString DesignerPageModel::toolGroup() const
{
    const auto command = running();
    // The place of a tool is the name of its group. Rows of menus and bar are skipped, as their
    // place does not name a group of tools.
    for (const ActionRow &row : _rows)
        if (command && isToolOf(row, *command) && !isMenu(row) && !isInActionBar(row))
            return row.place;
    return {};
}

// Some commands have no tool, but belong to a group all the same. A tile that has no tools stands for its own
// command alone.
QString DesignerPageModel::groupInUse() const
{
    const QString shown = toolGroup();
    const auto command = running();
    if (!shown.isEmpty() || !command)
        return shown;
    const auto hasTools = [this](const char *group) {
        return std::ranges::any_of(_rows, [&](const ActionRow &row) { return !qstrcmp(row.place, group); });
    };
    // Holds the first group that fits by its kind alone. The search goes on, as a later tile may
    // stand for the command itself and then wins.
    QString group;
    for (const auto &[row, code, starts, action] : _actions) {
        if (!isToolGroup(*row))
            continue;
        if (isToolOf(*row, *command))
            return row->name;
        if (group.isEmpty() && starts && starts->group == command->row().group && hasTools(row->name))
            group = row->name;
    }
    return group;
}

void DesignerPageModel::updateActions()
{
    const auto command = running();
    const QString group = groupInUse();
    const auto holds = [this](const OnPage<bool> &rule) { return !rule || rule(*this); };
    for (const auto &[row, code, starts, action] : _actions) {
        PageAction::State state;
        // A code's text key can change with the state, as for undo; else the name gives the key,
        // so "home" becomes "Action_home".
        state.text = textOf(code && code->text ? code->text(*this) : QString("Action_") + row->name);
        // An empty icon, as toggles have, counts as set; only null falls back to the icon of the
        // command.
        state.icon = row->icon ? row->icon : starts ? starts->icon : "";
        // The first rule that applies decides: the code's own, the group in use, the stored
        // setting, then the running command.
        state.isChecked = code && code->isChecked ? code->isChecked(*this)
            : isToolGroup(*row)                   ? group == row->name
            : row->setting                        ? row->settings(_services.settings).get<bool>(row->setting)
                                                  : command && isToolOf(*row, *command);
        // A row with neither code nor setting nor known command stays visible but disabled.
        const bool isOffered = code || row->setting || starts;
        state.isEnabled = isOffered && holds(row->isEnabled) && (!code || holds(code->isEnabled));
        state.isVisible = !code || holds(code->isVisible);
        action->setState(state);
    }
}

void DesignerPageModel::hint(const DesignCommand &)
{
    // The command bar reads the hint from the running command, so the argument is not needed.
    _command.update();
    updateActions();
}

void DesignerPageModel::uxUpdate(UxDesignerUpdateType type)
{
    if (type == UxDesignerUpdateType::BestFit)
        emit bestFitWanted();
    else
        emit uxUpdated(type);
}

void DesignerPageModel::explainLock(const QString &action)
{
    const QString status = _session->job->jobStatus().name;
    popup(
        UxDesignerPopupType::Information, textOf("Action_" + action),
        status.isEmpty() ? textOf("Job_LockedWithoutStatus") : textOf("Job_Locked").arg(status), {});
}

void DesignerPageModel::popup(
    UxDesignerPopupType type, const QString &title, const QString &message, const QString &details)
{
    // In the order of UxDesignerPopupType, whose value is the index; the assertion below catches a
    // wrong number of entries but not a wrong order.
    static constexpr struct {
        Toasts::Kind kind;
        std::chrono::seconds time;
    } looks[]
        = {{Toasts::Error, 8s},
           {Toasts::Warning, 3s},
           {Toasts::Success, 3s},
           {Toasts::Information, 3s},
           {Toasts::Warning, 8s}};
    static_assert(std::size(looks) == int(UxDesignerPopupType::Issue) + 1);
    const auto &look = looks[int(type)];
    // Title and message together tell toasts apart, so one with the same title but another message
    // stays.
    const QString source = title + message;
    _toasts.closeAll(source); // what happens again replaces what was said before
    // A success settles earlier errors of the same title.
    if (type == UxDesignerPopupType::Success)
        _toasts.closeErrors(title);
    _toasts.show({look.kind, title, message, details, source}, look.time);
}

void DesignerPageModel::busy(bool on)
{
    // Qt stacks override cursors, so each busy(true) needs its own busy(false).
    if (on)
        return QGuiApplication::setOverrideCursor(QCursor(Qt::WaitCursor));
    QGuiApplication::restoreOverrideCursor();
    QMetaObject::invokeMethod(this, &DesignerPageModel::lookForFiles, Qt::QueuedConnection); // they waited
}

void DesignerPageModel::play(UxDesignerAudioType sound)
{
    if (sound == UxDesignerAudioType::StartCapture && !hasLaser())
        return; // nothing is measured
    if (_services.settings.general.get<bool>("audioEnabled"))
        _sounds.play(sound);
}

void DesignerPageModel::showDrawing(DrawingContext &drawing)
{
    _session->job->showDrawing(drawing.shared_from_this());
}

QCoro::Task<PopupResult> DesignerPageModel::prompt(PromptText text)
{
    const QPointer self(this);
    // A counter, since questions can overlap. The page may be gone after the wait, and then its
    // counter must not be touched.
    ++_questions;
    const PopupResult answer = co_await _shell.dialogs.prompt(text, this);
    if (self)
        --_questions;
    co_return answer;
}

// Counts as a question like prompt(). model is only referenced, so the caller must keep it until
// the dialog has ended.
QCoro::Task<bool> DesignerPageModel::showDialog(const char *type, QObject &model)
{
    const QPointer self(this);
    ++_questions;
    const bool isShown = co_await _shell.dialogs.showDialog(type, model, this);
    if (self)
        --_questions;
    co_return isShown;
}

} // namespace vardel
