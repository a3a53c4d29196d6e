/*
 * Builds the program's long-lived objects, connects their signals and takes them down again in
 * order. The constructor prepares the data folder, loads configuration and settings and does the
 * wiring; open() then makes the window and lets the start-up begin, or first asks the user when
 * settings could not be read. Notices of sleep and of the window's state go through tell() to
 * signals of the shell, and from there to a connected device. Database and cloud work goes to
 * workers, and the destructor waits for them before the members go. comeToFront() needs the window
 * that a successful open() has set.
 */
#include "app/Application.h"

#include "app/platform/ProcessInfo.h"
#include "commands/CommandTable.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "hardware/Device.h"
#include "session/PageWriter.h"
#include "session/Worker.h"
#include "storage/Events.h"
#include "storage/UserState.h"
#include "ui/Ui.h"

#include <QDir>
#include <QPointer>
#include <QQuickWindow>
#include <filesystem>
#include <nlohmann/json.hpp>

namespace vardel {

static constexpr std::chrono::seconds kRetryCloud{30};

// Others of this computer must not read it, but for a group that somebody lets write there on purpose.
static void closeToOthers(const QString &dataFolder)
{
    using std::filesystem::perms;
    const bool isShared = QFile::permissions(dataFolder) & QFile::WriteGroup;
    std::error_code failure; // not every file system knows owners
    // A folder with mode 0755 becomes 0700; with 0775 its group may write, so it becomes 0770. A
    // failure lands in the error code instead of an exception, and the start goes on.
    std::filesystem::permissions(
        dataFolder.toStdString(), isShared ? perms::others_all : perms::others_all | perms::group_all,
        std::filesystem::perm_options::remove, failure);
}

// Makes the folders of the program, opens its log and reads which cloud it belongs to.
static CloudConfiguration prepare(const QString &dataFolder)
{
    // The folders come first: the settings files lie in one of them, and the data folder itself
    // may not exist before. The log is not open yet, so a failure goes to Qt's messages.
    for (const char *folder : {"Logging", "Validation", "Internal", "Settings", "Database"})
        if (!QDir(dataFolder).mkpath(folder))
            qWarning("cannot make the folder %s in %s", folder, qPrintable(dataFolder));
    closeToOthers(dataFolder);
    Logger::instance().openFile(dataFolder);
    logApp("App.Session", "Started", {{"Build", VARDEL_VERSION}});
    return CloudConfiguration::load(dataFolder);
}

static QString versionLine(const CloudConfiguration &configuration)
{
    const QString version = textOf("Start_Version").arg(VARDEL_VERSION);
    return configuration.name.isEmpty() ? version : version + " - " + configuration.name;
}

// Members are made in the order of the header, not of this list. _configuration stands first
// there, so prepare() has made the folders before the database gets their path, and what _services
// refers to comes before it. Whoever moves a member in the header must keep this.
Application::Application(const Options &options)
    : _configuration(prepare(options.dataFolder))
    , _database(options.dataFolder)
    , _cloud(_configuration.baseUri)
    , _settingsFile(options.dataFolder + "/Settings/AppSettings.json", [this] { return _settings.content(); })
    , _userSettingsFile(
          options.dataFolder + "/Settings/UserSettings.json", [this] { return _userSettings.content(); })
    , _services{{Store(_database), _settings, _userSettings, commandTable()}, _cloud, _hardware, _work}
    , _shell(_services)
    , _startPage(versionLine(_configuration), _configuration.mark().text)
    , _companyWork(_shell, _configuration)
    , _startUp(_shell, _startPage, _companyWork, Credentials("Vardel"), _configuration)
{
    _unreadSettings << _settingsFile.load([this](const QByteArray &text) {
        _settings.setContent(text);
    }) << _userSettingsFile.load([this](const QByteArray &text) { _userSettings.setContent(text); });
    // Files that were read leave an empty text, which goes out here: open() takes a list with
    // entries for a problem.
    _unreadSettings.removeAll(QString());
    // Connected only after loading, so nothing that the settings signal while they are filled
    // writes the files again.
    connect(&_settings, &AppSettings::saveWanted, &_settingsFile, &SettingsFile::save);
    connect(&_userSettings, &UserSettings::saveWanted, &_userSettingsFile, &SettingsFile::save);
    for (const SettingsFile *file : {&_settingsFile, &_userSettingsFile})
        connect(file, &SettingsFile::failed, this, [this](const QString &reason) {
            emit _shell.warned(textOf("Settings_NotSaved"), reason);
        });
    const auto applyLogging = [this] { // switched off, it ends with the next start
        if (!_settings.debug.get<bool>("enhancedLogging"))
            return;
        logApp("Dev", "Enhanced Logging Enabled");
        Logger::instance().setLevel(LoggerLevel::Debug);
    };
    // Run once by hand, since the signal connected below tells only of later changes, not of what
    // was loaded above.
    applyLogging();
    connect(&_settings.debug, &SettingsGroup::changed, this, [applyLogging](const QString &key) {
        if (key == "enhancedLogging")
            applyLogging();
    });

    _shell.cloudName = _configuration.name;
    _shell.remoteSupport = _configuration.remoteSupport;
    _shell.supportEmails = _configuration.supportEmails;
    _shell.labelText = _configuration.labelText;
    connect(&_shell, &Shell::sync, &_companyWork, &CompanyWork::synchronize);
    connect(&_shell, &Shell::syncDropins, &_companyWork, &CompanyWork::syncDropins);
    connect(&_shell, &Shell::resetData, &_startUp, &StartUp::resetWanted);
    connect(&_shell, &Shell::resync, &_companyWork, &CompanyWork::resync);
    connect(&_shell, &Shell::sendEvents, &_companyWork, &CompanyWork::sendEvents);
    connect(&_shell, &Shell::activateCompany, &_companyWork, &CompanyWork::switchTo);
    connect(&_companyWork, &CompanyWork::resetNeeded, &_startUp, &StartUp::offerReset);
    connect(&_companyWork, &CompanyWork::resetPutOff, &_startPage, &StartPage::showLastProblem);
    connect(&_shell, &Shell::signOut, &_startUp, &StartUp::signOut);
    // Slots run in the order in which they were connected: what StartUp::signOut changes in the
    // settings at once is part of this save.
    connect(&_shell, &Shell::signOut, &_settingsFile, &SettingsFile::saveNow); // the power may fail next
    connect(&_shell, &Shell::closing, this, &Application::saveSettings);
    connect(&_startPage, &StartPage::quit, &_shell, &Shell::quit);
    connect(&_shell, &Shell::warned, &_startPage, [this](const QString &title, const QString &message) {
        if (_shell.page() == "start")
            _startPage.toasts()->warning(title, message);
    });
    connect(&_startPage, &StartPage::pagesFailed, this, [this] { emit incomplete(_lastWarning); });
    if (_configuration.baseUri.isEmpty())
        _shell.fileForCloud = _configuration.userFile;
    if (_configuration.isUserFileBroken)
        _startPage.toasts()->show(
            {Toasts::Warning, textOf("Cloud_FileBroken"), textOf("Cloud_FileBrokenHelp")},
            Toasts::untilClosed);
    watchCloud();
    connect(&_hardware, &HardwareManager::connected, this, [this](const Device *device) {
        logDevice(EventType::ClientHardwareLaserConnect, *device);
    });
    connect(&_hardware, &HardwareManager::connectFailure, this, [this](const Device *device) {
        logDevice(EventType::ClientHardwareLaserFailure, *device);
    });
    // Binds a notice of the shell to a hook of the device. The device is looked up at each notice,
    // not now: it may come, change or go, and without one nothing happens.
    const auto tellHead = [this](void (Shell::*notice)(), void (Device::*hook)()) {
        connect(&_shell, notice, this, [this, hook] {
            if (Device *head = _hardware.connectedDevice())
                (head->*hook)();
        });
    };
    tellHead(&Shell::suspending, &Device::appSuspending);
    tellHead(&Shell::resuming, &Device::appResuming);
    tellHead(&Shell::enteringBackground, &Device::appEnteringBackground);
    tellHead(&Shell::leavingBackground, &Device::appLeavingBackground);
    if (options.mockDevices) {
        _hardware.setupDebugMocks();
        _hardware.startDebugMockDiscovery();
    }
}

Application::~Application()
{
    // The pages go first, while the shell and the start page still live; what they change in the
    // settings on their way out is then part of the save below.
    _engine.reset(); // pages store what is open
    saveSettings(); // now: a worker may never end
    // Whatever still runs on a worker uses the services.
    _work.clear();
    _cloud.close();
    // Members are destroyed only after this body, so a worker that still runs finds the database
    // and the cloud in place until it ends.
    workers().waitForDone();
    waitForStoredPages(); // also of a job that something still held: its session has not waited
}

bool Application::open()
{
    _engine = std::make_unique<QQmlApplicationEngine>();
    prepareEngine(*_engine);
    connect(_engine.get(), &QQmlEngine::warnings, this, [this](const QList<QQmlError> &chain) {
        _lastWarning = chain.constLast().description(); // the cause
    });
    _engine->setInitialProperties({{"start", QVariant::fromValue(&_startPage)}});
    _engine->load(QUrl("qrc:/qml/Vardel/Ui/Main.qml"));
    if (_engine->rootObjects().isEmpty()) {
        emit incomplete(_lastWarning);
        return false;
    }
    _window = qobject_cast<QQuickWindow *>(_engine->rootObjects().constFirst());
    _shell.dialogs.setWindow(_window);
    // It can come while the window asks whether it may close, and would then be ignored.
    connect(&_shell, &Shell::quit, _window, &QWindow::close, Qt::QueuedConnection);
    connect(_window, &QWindow::windowStateChanged, this, &Application::onWindowState);
    // Each frame sends this signal, perhaps from the render thread. Queued, it arrives on this
    // object's thread; single-shot, it runs watchSystem() once, as a second run would replace the
    // watcher and connect the screen keeper twice.
    connect( // not before the first frame
        _window, &QQuickWindow::frameSwapped, this, &Application::watchSystem,
        Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
    if (_unreadSettings.isEmpty()) {
        _startUp.begin();
        return true;
    }
    // The start-up waits for the user here: begin() runs only when he chooses to continue. The
    // window exists, so open() still returns true.
    _startPage.showProblem(
        {"settings",
         "Settings_NotRead",
         textOf("Settings_NotReadHelp").arg(_unreadSettings.join(", ")),
         {{"Start_Exit", [this] { emit _shell.quit(); }}, {"Start_Continue", [this] { _startUp.begin(); }}}});
    return true;
}

void Application::comeToFront()
{
    // Takes away only the minimised bit: a window that is both minimised and maximised comes back
    // maximised.
    if (_window->windowStates() & Qt::WindowMinimized)
        _window->setWindowStates(_window->windowStates() & ~Qt::WindowMinimized);
    _window->raise();
    _window->requestActivate();
}

void Application::saveSettings()
{
    _settingsFile.flush();
    _userSettingsFile.flush();
}

// What happens to the program: the log hears of it with what the process uses, and the pages do.
void Application::tell(const char *what, void (Shell::*notice)())
{
    logInfo("System.Event", what);
    logDebug("App.Session", what, {{"Started", {}}});
    emit(_shell.*notice)();
    logProcessInfo(true);
    logDebug("App.Session", what, {{"Finished", {}}});
}

static void storeAll(Database &db)
{
    // Waits first, so that the flush also covers what the pages were still storing. This blocks,
    // so suspend() runs it on a worker.
    waitForStoredPages();
    (void)db.flush(); // a failure is logged there
}

// The computer waits with its sleep until the disk has everything.
void Application::suspend()
{
    tell("Suspending", &Shell::suspending);
    // Comes after the notice, so that settings which its receivers change at once are saved, too.
    for (SettingsFile *file : {&_settingsFile, &_userSettingsFile})
        file->saveNow();
    start("store all before sleep", [self = QPointer(this)]() -> QCoro::Task<> {
        co_await onWorker(&storeAll, std::ref(self->_database));
        if (!self)
            co_return;
        self->saveSettings(); // is written by now
        // The last step, as the computer may sleep from here on. _system is set, since only its
        // own signal leads to suspend().
        self->_system->letSleep();
    });
}

void Application::onWindowState(Qt::WindowState state)
{
    const bool isMinimised = state == Qt::WindowMinimized;
    // Stores the new state and compares it with the former. From maximised to normal both are
    // false and nothing is told; from normal to minimised it goes from false to true, and the
    // notice goes out.
    if (std::exchange(_isInBackground, isMinimised) == isMinimised)
        return;
    if (isMinimised)
        tell("Entering Background", &Shell::enteringBackground);
    else
        tell("Leaving Background", &Shell::leavingBackground);
}

// Every answer of the cloud tells its state. While there is none it is asked again now and then, and at once
// when the network comes back.
void Application::watchCloud()
{
    connect(&_cloud, &Cloud::connectionChanged, &_shell, &Shell::setCloudConnected);
    connect(&_shell, &Shell::cloudChanged, this, [this] {
        logDebug(
            "Dev",
            QStringLiteral("OnNetworkStatusChanged: %1").arg(_shell.isCloudConnected() ? "True" : "False"));
    });
    connect(&_cloud, &Cloud::signInNeeded, &_shell, [this] {
        emit _shell.warned(textOf("Cloud_SignInNeeded"), textOf("Cloud_SignInNeededHelp"));
    });
    connect(&_cloudTimer, &QTimer::timeout, this, &Application::checkCloud);
    _cloudTimer.start(kRetryCloud);
}

void Application::watchSystem()
{
    _system.emplace();
    connect(&*_system, &SystemWatcher::suspending, this, &Application::suspend);
    connect(&*_system, &SystemWatcher::resuming, this, [this] { tell("Resuming", &Shell::resuming); });
    connect(&*_system, &SystemWatcher::networkChanged, this, &Application::checkCloud);
    connect(&_shell, &Shell::screenNeeded, &_screen, &ScreenKeeper::keep);
}

void Application::logDevice(EventType type, const Device &device)
{
    const DeviceInformation &information = device.information();
    const Json detail
        = {{"modelName", jsonOf(device.modelName())},
           {"serialId", jsonOf(device.serialId())},
           {"hardwareVersion", jsonOf(information.hardwareVersion)},
           {"softwareVersion", jsonOf(information.softwareVersion)},
           {"batteryLevel", std::to_string(device.batteryLevel())},
           {"connectionType", nameOf(device.connectionType())}};
    // The coroutine gets copies of the store and the details, not the device, which may be gone
    // when the worker writes.
    start("device event", [store = _services.store, type, detail]() -> QCoro::Task<> {
        co_await onWorker(&events::log, store, type, detail);
    });
}

void Application::checkCloud()
{
    // There is nothing to ask without an address or while connected. The timer and a network
    // change can also come while a check still runs, and must not start a second one.
    if (_configuration.baseUri.isEmpty() || _shell.isCloudConnected() || _isCheckingCloud)
        return;
    _isCheckingCloud = true;
    start("cloud check", [self = QPointer(this)]() -> QCoro::Task<> {
        co_await onWorker(&Cloud::checkConnection, &self->_cloud, Cloud::Patience);
        if (self)
            self->_isCheckingCloud = false;
    });
}

} // namespace vardel
