/*
 * Holds the state that pages share and leads from page to page, to dialogs and out of the program.
 * Setters store a value and emit the signal on which QML reads it again. Leaving takes several
 * steps: mayClose() refuses while a job is open and emits leaving(), sendAndQuit() then shows the
 * home page and starts a timer, and quit() follows when the work is done or the time is up.
 * Opening files, a dialog or another page calls that off.
 */
#include "ui/Shell.h"

#include "cloud/Cloud.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/Importer.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/TaskQueue.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/UserState.h"
#include "ui/photos/PhotoSync.h"

#include <QFileInfo>
#include <QQmlEngine>

namespace vardel {

static constexpr std::chrono::seconds kSendingTime{5}; // that a user who leaves waits at most

static Shell *theShell = nullptr;

Shell::Shell(Services &services)
    : services(services)
    , photoSync(std::make_unique<PhotoSync>(*this))
{
    theShell = this;
    connect(photoSync.get(), &PhotoSync::changed, this, &Shell::syncChanged);
    connect(&dialogs, &Dialogs::changed, this, &Shell::tellUnknownFiles); // a question was answered
    connect(&services.settings.general, &SettingsGroup::changed, this, [this](const QString &key) {
        if (key == "themeMode")
            emit themeChanged();
    });
    _quitting.setSingleShot(true);
    connect(&_quitting, &QTimer::timeout, this, &Shell::quit);
    // Work done early ends the wait: a timer restarted with 0 fires on the next pass of the event
    // loop, not after the full five seconds.
    connect(&services.work, &TaskQueue::idle, this, [this] {
        if (_quitting.isActive())
            _quitting.start(0);
    });
    // sendAndQuit() itself goes to the home page, so that one must not stop the timer.
    connect(this, &Shell::pageChanged, this, [this] {
        if (_page != "home")
            _quitting.stop();
    });
    connect(&dialogs, &Dialogs::opened, &_quitting, &QTimer::stop);
}

Shell::~Shell()
{
    // Members are destroyed after this body, so instance() is already null while they go.
    theShell = nullptr;
}

Shell *Shell::instance()
{
    return theShell;
}

Shell *Shell::create(QQmlEngine *, QJSEngine *)
{
    QQmlEngine::setObjectOwnership(theShell, QQmlEngine::CppOwnership);
    return theShell;
}

void Shell::show(const QString &page, const QString &jobId)
{
    // Without a change pageChanged() is not emitted, so asking for the current page again does
    // nothing.
    if (_page == page && _jobId == jobId)
        return;
    _page = page;
    _jobId = jobId;
    // Before the signal, so that dialogs still loading for the old page are dropped before the new
    // one reacts.
    dialogs.pageChanged();
    emit pageChanged();
}

void Shell::showStart()
{
    show("start");
}

void Shell::showHome()
{
    show("home");
}

void Shell::openJob(const QString &id)
{
    show("templating", id);
}

void Shell::showDialog(const QString &type, const QString &page)
{
    const bool isSettings = type == "SettingsDialog", isHelp = type == "HelpDialog";
    // While a job is open the last six letters are cut: "SettingsDialog" is logged as "Settings",
    // "HelpDialog" as "Help".
    logEvent("App.Action", {{"Show", session && (isSettings || isHelp) ? type.chopped(6) : type}});
    if (session && (type == "SupportDialog" || type == "ReportIssueView"))
        logEvent(
            _page == "nesting" ? "Layout.Action" : "Template.Action",
            {{"Show", type == "SupportDialog" ? "Support" : "CreateIssueTicket"}});
    QVariantMap properties;
    if (!page.isEmpty())
        properties["page"] = page;
    dialogs.open(type, properties);
}

void Shell::showDesigner(const QString &page)
{
    show(page, _jobId);
}

void Shell::sendAndQuit()
{
    // Files were opened since the window was closed, so the user stays, on the home page.
    if (_isStartedAgain)
        return showHome();
    if (!_isCloudConnected)
        return emit quit();
    // Started before the page changes, so that isQuitting() already holds for whoever handles
    // pageChanged().
    _quitting.start(kSendingTime);
    showHome(); // which synchronises
}

QCoro::Task<> Shell::askToClose()
{
    PromptText question(textOf("Job_LeaveUnsaved"), textOf("Dialog_Unsaved"), textOf("Job_LeaveAnyway"));
    question.canBeCancelled = question.isDangerous = true;
    if (co_await dialogs.prompt(question, this) != PopupResult::Primary)
        co_return;
    // Empties the list of dialogs, so hasUnsaved() no longer holds up a further mayClose().
    dialogs.abandonAll();
    emit quit();
}

// Returns true only when no job is open, nothing is unsaved and the timer is not running.
// Otherwise the window stays, and the steps begun here lead to quit() later.
bool Shell::mayClose()
{
    if (_quitting.isActive())
        return false; // the second half of a double click
    if (dialogs.hasUnsaved()) {
        start("ask before closing", [this] { return askToClose(); });
        return false;
    }
    if (session) {
        // Reset before leaving() is emitted: if openFiles() sets it again before the designer
        // calls sendAndQuit(), the program goes on.
        _isStartedAgain = false;
        emit leaving();
        return false;
    }
    emit closing();
    return true;
}

bool Shell::isDark() const
{
    return services.settings.general.get<int>("themeMode") == 1;
}

QString Shell::userName() const
{
    return services.store.user->user.fullName().trimmed();
}

QString Shell::companyName() const
{
    const auto &company = services.store.user->company;
    return company ? company->name : QString();
}

void Shell::setUser(std::shared_ptr<const UserState> user)
{
    // Replaces the pointer, not the object, so a worker with a copy of the store keeps the user it
    // began with.
    services.store.user = user ? std::move(user) : std::make_shared<const UserState>();
    emit userChanged();
}

void Shell::setCloudConnected(bool isConnected)
{
    if (_isCloudConnected == isConnected)
        return;
    _isCloudConnected = isConnected;
    emit cloudChanged();
}

void Shell::setLastSync(const QDateTime &time)
{
    _lastSync = time;
    emit syncChanged();
}

bool Shell::isSyncingPhotos() const
{
    return photoSync->isRunning();
}

void Shell::setSyncing(bool isSyncing, double progress)
{
    _isSyncing = isSyncing;
    _syncProgress = progress;
    emit syncChanged();
}

bool Shell::canSync() const
{
    return services.store.user->access.canSyncJobs();
}

ExportOptions Shell::exportOptions() const
{
    ExportOptions options(services.settings);
    options.isTradeShow = cloudName.contains("TradeShow");
    if (!labelText.isEmpty())
        options.labelText = labelText;
    return options;
}

QString Shell::supportEmail(const QString &about) const
{
    const QString email = supportEmails.value(about).toString();
    // Without an entry of its own, "Tech" is looked up as the text "AboutDialogTechSupportEmail".
    return email.isEmpty() ? textOf("AboutDialog" + about + "SupportEmail") : email;
}

bool Shell::checkConfigured()
{
    if (fileForCloud.isEmpty())
        return true;
    const PromptText text(
        textOf("ConfigurationError_Title"), textOf("ConfigurationError_Message").arg(fileForCloud),
        textOf("Button_OK"));
    // The prompt runs on its own; the caller gets false without waiting for it to be closed.
    start("tell of the missing cloud", [this, text] { return dialogs.prompt(text); });
    return false;
}

// Goes from the general cause to the particular: a refused sign-in, no connection, missing rights,
// then the message of the failure. A message that textOf() gives back unchanged has no text for
// users, and a general one is shown.
QString Shell::whyNotSynced(const Response<> &failure) const
{
    if (services.cloud.isRefused())
        return textOf("Cloud_SignInNeededHelp");
    if (!services.cloud.isConnected())
        return textOf("Sync_NoCloud");
    if (failure.result == RequestResult::Unauthorized)
        return textOf("Sync_Forbidden");
    const QString text = textOf(failure.message);
    return text == failure.message ? textOf("Sync_Trouble") : text;
}

void Shell::openFiles(const QStringList &files)
{
    _isStartedAgain = true;
    _quitting.stop();
    const auto known = _files.size();
    for (const QString &path : files) {
        const QFileInfo file(path);
        if (kindOfFile(path) != FileKind::Other)
            _files << file.absoluteFilePath();
        else
            _unknownFiles << file.fileName();
    }
    // Before filesOpened(), whose receivers may take the files: the choice between toast and
    // prompt depends on whether some are still waiting.
    tellUnknownFiles();
    // One signal for the whole call: of three files with one unknown, two are added and
    // filesOpened() comes once; with none added it doesn't come.
    if (_files.size() > known)
        emit filesOpened();
}

void Shell::tellUnknownFiles()
{
    // The names are kept until a later call finds another page and no open question; each change
    // of the dialogs makes such a call.
    if (_page == "start" || _unknownFiles.isEmpty() || dialogs.isAsking())
        return;
    // Emptied before anything is shown, so the changed() of the prompt itself doesn't tell the
    // same names again.
    const QString title = textOf("Files_Unknown"), names = std::exchange(_unknownFiles, {}).join(", ");
    if (!dialogs.isOpen() && _files.isEmpty())
        return emit warned(title, names);
    const PromptText text(title, names, textOf("Button_Close")); // a toast would lie below the dialog
    start("tell of unknown files", [this, text] { return dialogs.prompt(text); });
}

} // namespace vardel
