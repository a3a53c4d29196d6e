/*
 * Takes the program from opening the local database through sign-in and loading records to an open
 * company and the home page, and turns failures on the way into problems on the start page. The
 * main chain is begin(), openDatabase(), signInAutomatically(), signIn(), enter() and
 * openCompany(); buttons and signals enter it again at a later or earlier step. Slow calls go
 * through onWorker(), and since the object may be gone when a co_await returns, its members are
 * touched again only after a look at a QPointer to it. _waitsForCloud, _resetTitle and the reset
 * flags carry what one step has decided to the slots and callbacks that run later.
 */
#include "app/StartUp.h"

#include "app/CompanyWork.h"
#include "app/UnhandledExceptions.h"
#include "cloud/Cloud.h"
#include "cloud/DataReset.h"
#include "cloud/Login.h"
#include "cloud/Synchronize.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/bootstrap/SystemBootstrap.h"
#include "session/Services.h"
#include "session/TaskQueue.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Bootstrap.h"
#include "storage/Database.h"
#include "storage/Events.h"
#include "storage/HeldJob.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/start/StartPage.h"

#include <QCoreApplication>
#include <QCoroTimer>
#include <QPointer>
#include <QTimer>
#include <nlohmann/json.hpp>

namespace vardel {

namespace {

// offerReset() compares _resetTitle with this by address, not by text, so a reset that the user
// wants must be marked with this very constant and not with an equal literal.
constexpr const char *kResetWanted = "Start_ResetWanted";
// How long offerReset() waits before it looks again whether a job is still held on the home page.
constexpr std::chrono::seconds kSoon{1};
constexpr std::chrono::milliseconds kPatience{3000}; // with a cloud that does not answer

using Records = std::pair<std::shared_ptr<const SystemBootstrap>, std::shared_ptr<const UserState>>;

// Those of the last synchronisation; asks for a new one before when the cloud can answer.
// The system's record stays as it is while a reset waits or may be due: its old fingerprint asks for it.
Response<Records> loadRecords(Cloud &cloud, Store store, bool askCloud, bool keepSystem, std::stop_token stop)
{
    // With keepSystem the system's record is not asked for, but the user's still is. Without it,
    // the user's records are asked for only when those of the system have come.
    if (askCloud && (keepSystem || synchronizeSystem(cloud, store, stop))) {
        // The store is a copy, so the new system record serves the next call only; the caller gets
        // it from the returned pair.
        if (const auto system = bootstrap::loadSystem(store.db))
            store.system = *system;
        synchronizeUser(cloud, store, stop);
    }
    // Read from the database whatever the cloud has answered: a failed synchronisation is no error
    // here as long as both records are stored.
    const auto system = bootstrap::loadSystem(store.db);
    if (!system)
        return system;
    const auto user = bootstrap::loadUser(store.db, store.user->user.id);
    if (!user)
        return user;
    return Records(*system, *user);
}

// The one that the user worked in last, else the last of the list; null when there is none.
QUuid chooseCompany(const UserBootstrap &user, QUuid lastActive)
{
    // With companies A, B and C, a last active B gives B; one that is null or no longer in the
    // list gives C. A list with nothing but the system's own entry leaves this null.
    QUuid chosen;
    for (const UserCompany &company : user.companies) {
        if (company.id == CompanyBootstrap::SystemId)
            continue;
        chosen = company.id;
        if (chosen == lastActive)
            break;
    }
    return chosen;
}

// Takes the user's state by value and changes the copy, so whoever shares the old state still sees
// the full list.
std::shared_ptr<const UserState> without(QUuid company, UserState user)
{
    user.user.companies.removeIf([company](const UserCompany &other) { return other.id == company; });
    return std::make_shared<const UserState>(std::move(user));
}

// A cloud that does not answer keeps nobody from working for as long as a sign-in may take.
Response<std::shared_ptr<const UserState>> loginIfConnected(
    Cloud &cloud, const QString &email, const QString &password, std::chrono::milliseconds patience)
{
    // The message ends in "failed", and explainSignIn() reads the last word of a message as its
    // status. Keep the two in step.
    if (!cloud.checkConnection(patience))
        return {RequestResult::Unavailable, QStringLiteral("Cloud request failed")};
    return loginCloud(cloud, email, password);
}

// Writes one line for each try: with the user's address and id when it worked, else with the kind
// of failure and its message.
void logLogin(const QString &kind, const Response<std::shared_ptr<const UserState>> &answer)
{
    // Indexed by the value of RequestResult, so the order must be that of the enumeration. The
    // assertion below finds a missing or surplus name, but not two that are swapped.
    static constexpr const char *kResults[] = {"Ok", "Unauthorized", "Invalid", "Unavailable", "Canceled"};
    static_assert(std::size(kResults) == int(RequestResult::Canceled) + 1);
    const QString text = kind + QStringLiteral(" login %1,%2,%3");
    logDebug(
        "Dev",
        answer
            ? text.arg("successful", (*answer)->user.email, (*answer)->user.id.toString(QUuid::WithoutBraces))
            : text.arg("failed", kResults[int(answer.result)], answer.message));
}

// What explainCompany() needs to choose its buttons: a company to work offline in, and whether
// only a reset can help.
struct StoredData {
    QUuid otherCompany; // whose record is on this device
    bool isDamaged = false; // the cloud sends what it changed, but not what was lost here
};

// Looks at the record of each of the user's companies. The one in "except" counts for damage too,
// but is not offered, as it is the one that has just failed to open.
StoredData findStoredData(Database &db, std::shared_ptr<const UserState> user, QUuid except)
{
    StoredData found;
    found.isDamaged = db.isDamaged();
    for (const UserCompany &company : user->user.companies) {
        if (company.id == CompanyBootstrap::SystemId)
            continue;
        const auto record = bootstrap::queryCompany(db, company.id);
        // Unavailable from a query of the local database is taken as damage; another failure only
        // keeps the company from being offered.
        found.isDamaged |= record.result == RequestResult::Unavailable;
        // The last match wins when several companies are stored.
        if (record && company.id != except)
            found.otherCompany = company.id;
    }
    return found;
}

} // namespace

// The shell, the page, the work and the configuration are held by reference and must outlive this
// object. Each connection has this object as its context, so Qt cuts it when the object is
// destroyed.
StartUp::StartUp(
    Shell &shell, StartPage &page, CompanyWork &work, Credentials credentials,
    const CloudConfiguration &configuration)
    : _shell(shell)
    , _services(shell.services)
    , _page(page)
    , _work(work)
    , _credentials(std::move(credentials))
    , _configuration(configuration)
{
    connect(&page, &StartPage::signIn, this, [this](QString email, QString password, bool isAutomatic) {
        _isAutomatic = isAutomatic;
        if (!isAutomatic) // also for who is refused: it lets nobody in
            _services.settings.cloud.set("autoLoginMode", false);
        // Kept so that showSignIn() can fill in the form again if the way to the home page ends in
        // a problem.
        _email = email;
        _password = password;
        // Taken back by explainSignIn() when the sign-in fails.
        _page.setSigningIn(true);
        start("sign-in", [=, this] { return signIn(email, password, false); });
    });
    connect(&page, &StartPage::forgotPassword, this, [this](QString email) {
        start("password mail", [=, this] { return sendPasswordMail(email); });
    });
    // Has an effect only while the page says that there is no cloud, see goOn().
    connect(&shell, &Shell::cloudChanged, this, [this] {
        if (_shell.isCloudConnected())
            goOn();
    });
    connect(&_services.cloud, &Cloud::signedIn, this, [this](const QString &email, const QString &password) {
        _credentials.set(email, password); // for the next weeks without the cloud
    });
    // The page is tested first, so the flag outlasts visits to other pages and is cleared just
    // when the home page is back and the reset can start.
    connect(&shell, &Shell::pageChanged, this, [this] {
        if (_shell.page() == "home" && std::exchange(_isResetLate, false))
            resetWanted();
    });
}

// Also the way back in after a reset and after a database that did not open, so the title and the
// time of the mark are set anew.
void StartUp::begin()
{
    _resetTitle = "Start_Reset";
    _markTime = QDeadlineTimer(_configuration.mark().time);
    start("start-up", [this] { return openDatabase(); });
}

QCoro::Task<> StartUp::openDatabase()
{
    const QPointer self(this);
    _page.showProgress("Start_Checking");
    const Database::Opened opened = co_await onWorker(&Database::open, &_services.store.db);
    if (!self)
        co_return;
    if (opened)
        co_await onWorker(&UnhandledExceptions::reportCrash, _services.store);
    if (!self)
        co_return;
    if (opened && opened.isNew) { // else the jobs of before would never come again
        // explainSignIn() uses it: without stored users nobody can sign in before the cloud has
        // been reached once. enter() clears it when records are there.
        _isNewDatabase = true;
        _services.userSettings.removeLastSyncAtTimes();
    }
    // A database that was set aside is told to the user first; the button there goes on with the
    // same sign-in.
    if (opened && opened.setAside.isEmpty())
        co_await signInAutomatically();
    else
        explainDatabase(opened);
}

void StartUp::explainDatabase(const Database::Opened &opened)
{
    // Trying again opens the database once more through begin(), while continuing goes straight to
    // the sign-in, as the new database is open already.
    const auto exit = [this] { emit _shell.quit(); };
    if (!opened)
        _page.showProblem(
            {"storage",
             "Start_NoDatabase",
             textOf(opened.isReadOnly ? "Start_ReadOnlyHelp" : "Start_NoDatabaseHelp").arg(opened.error),
             {{"Start_Exit", exit}, {"Start_TryAgain", [this] { begin(); }}}});
    else
        _page.showProblem(
            {"storage",
             "Start_SetAside",
             textOf("Start_SetAsideHelp").arg(opened.setAside),
             {{"Start_Exit", exit},
              {"Start_Continue", [this] { start("start-up", [this] { return signInAutomatically(); }); }}}});
}

QCoro::Task<> StartUp::waitForMark()
{
    // Waits for the rest only: if 1.2 of 2 seconds have passed, 0.8 are left. An expired timer
    // gives 0 and one that never expires -1, and neither waits.
    if (const auto rest = std::chrono::milliseconds(_markTime.remainingTime()); rest.count() > 0)
        co_await QCoro::sleepFor(rest);
}

// Ends at the form when automatic sign-in is off, when no address or password is kept, or when the
// quiet sign-in fails.
QCoro::Task<> StartUp::signInAutomatically()
{
    const QPointer self(this);
    const SettingsGroup &settings = _services.settings.cloud;
    const QString email = settings.get<QString>("credentialsUsed");
    _isAutomatic = settings.get<bool>("autoLoginMode");
    if (_isAutomatic && !email.isEmpty()) {
        _page.showProgress("Start_SigningIn");
        const Credentials::Entry cached = co_await _credentials.get(email);
        if (!self)
            co_return;
        const bool isSignedIn = !cached.password.isEmpty() && co_await signIn(email, cached.password, true);
        if (!self || isSignedIn)
            co_return;
    }
    // Only the form has to wait here; after a sign-in that worked, openCompany() waits for the
    // mark itself.
    co_await waitForMark();
    if (self)
        showSignIn();
}

void StartUp::showSignIn()
{
    // What was typed comes before the last user of the cloud, so a failed try does not change the
    // address in the form.
    const QString email
        = _email.isEmpty() ? _services.settings.cloud.get<QString>("credentialsUsed") : _email;
    _page.showSignIn(email, _isAutomatic, _password);
    // The entry "nobody" is asked for only to learn whether there is a key store; its password is
    // not looked at.
    start("look for a key store", [self = QPointer(this)]() -> QCoro::Task<> {
        const Credentials::Entry nobody = co_await self->_credentials.get("nobody");
        if (self)
            self->_page.setForgetful(nobody.isStoreMissing);
    });
}

// Tries the cloud first, then what is stored here. True means that enter() has been handed to
// start(), not that the home page is reached.
QCoro::Task<bool> StartUp::signIn(QString email, QString password, bool isQuiet)
{
    const QPointer self(this);
    const auto enterAs = [this](User user, bool askCloud) {
        SettingsGroup &settings = _services.settings.cloud;
        const QString next = settings.get<QString>("credentialsUsed"); // the last user of the cloud
        // If A was the last user of the cloud and B signs in locally, the automatic sign-in is
        // turned off, whatever B has chosen on the page.
        const bool isNext = user->user.email.compare(next, Qt::CaseInsensitive) == 0;
        settings.set("autoLoginMode", isNext && _isAutomatic); // nobody chooses it for somebody else
        start("start-up", [=, this] { return enter(user, askCloud); });
    };
    const auto patience = isQuiet ? kPatience : Cloud::Patience; // nobody has asked for the cloud yet
    const auto cloud
        = co_await onWorker(&loginIfConnected, std::ref(_services.cloud), email, password, patience);
    if (!self)
        co_return false;
    logLogin("Cloud", cloud);
    if (cloud) {
        // Must come before enterAs(), which compares the user with this setting to decide about
        // the automatic sign-in.
        _services.settings.cloud.set("credentialsUsed", email);
        enterAs(*cloud, true);
        co_return true;
    }

    const Credentials::Entry cached = co_await _credentials.get(email);
    if (!self)
        co_return false;
    const auto local = co_await onWorker(
        &loginLocal, std::ref(_services.cloud), std::ref(_services.store.db), email, password,
        cached.password, cached.expiry);
    if (!self)
        co_return false;
    logLogin("Local", local);
    if (local) {
        enterAs(*local, false);
        co_return true;
    }
    // A quiet try says nothing: signInAutomatically() shows the form instead.
    if (!isQuiet)
        explainSignIn(cloud, local, cached.isStoreMissing);
    co_return false;
}

void StartUp::explainNoCloud(StartPage::Problem::Answers more)
{
    // "more" stays without the two buttons added here, because trying again passes it on to this
    // method. With "Work offline" in it the page shows exit, work offline and try again; passing
    // on "answers" would double the outer two each time.
    StartPage::Problem::Answers answers = more;
    answers.emplace(answers.begin(), "Start_Exit", [this] { emit _shell.quit(); });
    answers.emplace_back(
        "Start_TryAgain", [=, this] { start("ask the cloud", [=, this] { return askCloud(more); }); });
    QString address = _configuration.baseUri.toDisplayString();
    address.chop(1); // the slash at its end
    _page.showProblem(
        {"cloud_off", "Start_NoCloud", textOf("Start_NoCloudFirst").arg(address), std::move(answers)});
    // From now on the return of the cloud leads away from this page, through cloudChanged or
    // askCloud().
    _waitsForCloud = true;
}

QCoro::Task<> StartUp::askCloud(StartPage::Problem::Answers more)
{
    const QPointer self(this);
    _page.showProgress("Start_Connecting");
    const bool isConnected = co_await onWorker(&Cloud::checkConnection, &_services.cloud, Cloud::Patience);
    // The flag is cleared when cloudChanged was faster or the user has begun to work offline. The
    // answer is then out of date and must not change the page.
    if (!self || !_waitsForCloud)
        co_return;
    isConnected ? goOn() : explainNoCloud(std::move(more));
}

void StartUp::goOn()
{
    // Clearing the flag in the same step lets only the first of several signs of the cloud show
    // the form.
    if (std::exchange(_waitsForCloud, false))
        showSignIn();
}

void StartUp::explainSignIn(const Response<> &cloud, const Response<> &local, bool isKeyStoreMissing)
{
    _page.setSigningIn(false);
    const bool isReached = _services.cloud.isConnected();
    // No cloud and no user in the database: another password would not help, so the whole page
    // explains it instead of a toast.
    if (!isReached && _isNewDatabase && !_configuration.baseUri.isEmpty()) {
        explainNoCloud();
        return;
    }
    if (_configuration.baseUri.isEmpty()) {
        _page.showProblem(
            {"settings",
             "ConfigurationError_Title",
             textOf("ConfigurationError_Message").arg(_configuration.userFile),
             {{"Start_TryAgain", [this] { showSignIn(); }}, {"Start_Exit", [this] { emit _shell.quit(); }}}});
        return;
    }
    // The last word of the message, so "Cloud request failed" gives "failed". The comparisons
    // below rely on the status standing at the end.
    const QString status = cloud.message.section(u' ', -1);
    QString reason;
    // Without the cloud the local answer counts, and its message is the key of a text. A missing
    // key store is named first, as it explains why no password was kept.
    if (!isReached)
        reason = textOf(isKeyStoreMissing ? "SignIn_NoKeyStore" : local.message);
    else if (cloud.result == RequestResult::Unauthorized)
        emit _page.refused(reason = textOf("SignIn_Wrong")); // the toast goes away
    else if (status == statusName(402) || status == statusName(403))
        reason = textOf("SignIn_Forbidden");
    else if (status == "failed") // it was no answer of the cloud
        reason = textOf("SignIn_OtherAnswer");
    else
        reason = textOf("SignIn_CloudTrouble").arg(status);
    _page.toasts()->show(
        {.kind = Toasts::Warning, .title = textOf("SignIn_Failed"), .synopsis = reason},
        std::chrono::seconds(10));
}

QCoro::Task<> StartUp::enter(User user, bool askCloud)
{
    const QPointer self(this);
    _page.showProgress("Start_GettingReady");
    logApp("App.Session", "User Authenticated", {{"email", user->user.email}});

    // Has the new user already, while the shell learns of the user only when the records are
    // loaded.
    const Store store(_services.store.db, user, _services.store.system);
    bool keepSystem = false;
    if (askCloud && _configuration.isDatabaseResettable) {
        const auto unsent = co_await onWorker(&dataReset::countUnsent, std::ref(_services.cloud), store);
        if (!self)
            co_return;
        // The answer holds an optional number. Empty means that no reset is due, and it does not
        // equal 0; 0 means that one is due and nothing would be lost, so it is done at once.
        if (unsent && *unsent == 0)
            co_return co_await resetData(store);
        // With 3 unsent changes, or when the question failed, the old system record is kept, so
        // that a later synchronisation still finds the reset due. Only an empty number lets the
        // record be renewed.
        keepSystem = !unsent || unsent->has_value();
    }
    // The network can fall silent at any time: who has worked here before begins with what is stored.
    const auto known = co_await onWorker(&bootstrap::loadUser, std::ref(store.db), user->user.id);
    std::stop_source late;
    // With a user stored here, the cloud has 8 seconds before the stop is requested and
    // loadRecords() goes on to what is stored. Without one nothing requests it, as there would be
    // nothing to begin with. The copy in the timer shares its state with "late".
    if (known)
        QTimer::singleShot(CompanyWork::Patience, this, [late]() mutable { late.request_stop(); });
    const std::stop_token stop = late.get_token();
    const Response<Records> records
        = co_await onWorker(&loadRecords, std::ref(_services.cloud), store, askCloud, keepSystem, stop);
    if (!self)
        co_return;
    // When the time has run out, the company is opened without insisting on the cloud, else the
    // user would wait a second time.
    askCloud = askCloud && !stop.stop_requested();
    QUuid company;
    if (records) {
        _isNewDatabase = false;
        _services.store.system = records->first;
        _shell.setUser(records->second);
        user = records->second;
        company = chooseCompany(user->user, _services.userSettings.activeCompany());
        // resetData() sets this to false, so the first start after a reset counts as new here too.
        if (!_services.settings.general.get<bool>("ShowNotWelcomeMessage")) { // new here, or a new version
            const Json detail = {{"patch", jsonOf(QCoreApplication::applicationVersion())}};
            const EventType type = EventType::ClientSystemPatchUpdated;
            co_await onWorker(&events::log, _services.store, type, detail);
            if (!self)
                co_return;
        }
    }
    // Records without a company give the fixed key that explainCompany() looks for; records that
    // did not load give their own message.
    const QString reason = records ? "Start_NoCompanyHelp" : records.message;
    if (company.isNull())
        co_await failCompany(company, user, reason);
    else
        openCompany(company, user, askCloud);
}

void StartUp::openCompany(QUuid id, User user, bool askCloud)
{
    _waitsForCloud = false; // "Work offline": a cloud that comes back meanwhile must not ask for the sign-in
    _page.showProgress("Start_NearlyDone");
    _work.activate(id, askCloud, [=, this](const Response<> &result) {
        // Only now are the typed address and password dropped; until here a problem could lead
        // back to the form.
        if (result) {
            forgetTyped();
            start("show home", [this]() -> QCoro::Task<> {
                const QPointer self(this);
                co_await waitForMark();
                if (!self)
                    co_return;
                _shell.showHome(); // its page asks for the jobs once it is made
                _work.refresh();
            });
            return;
        }
        // Unauthorized means that this company is closed to the user, so the next one is tried.
        // Any other failure stops here, as it says nothing about the user's rights.
        const bool isClosed = result.result == RequestResult::Unauthorized;
        const User others = isClosed ? without(id, *user) : user;
        // Each refusal shortens the list, so this comes to an end: with A, B and C, a refused C
        // leads to B, then to A, then to failCompany().
        if (const QUuid next = chooseCompany(others->user, {}); isClosed && !next.isNull())
            return openCompany(next, others, askCloud);
        const QString reason = isClosed ? "Start_NoCompanyHelp" : result.message;
        start("start-up", [=, this] { return failCompany(id, user, reason); });
    });
}

// The database stays as it is: what is wrong now may be right at the next try.
QCoro::Task<> StartUp::failCompany(QUuid id, User user, QString reason)
{
    logCritical("Service.Database", QStringLiteral("No company to work in: %1").arg(reason));
    const QPointer self(this);
    // Reads a record for each company, hence on the worker.
    const StoredData stored = co_await onWorker(&findStoredData, std::ref(_services.store.db), user, id);
    if (self)
        explainCompany(reason, stored.otherCompany, stored.isDamaged, user);
}

void StartUp::explainCompany(const QString &reason, QUuid storedCompany, bool isDamaged, User user)
{
    StartPage::Problem::Answers answers;
    // Opens the stored company without asking the cloud for its record.
    if (!storedCompany.isNull())
        answers.emplace_back("Start_WorkOffline", [=, this] { openCompany(storedCompany, user, false); });
    // Damage is handled before a missing cloud, since the return of the cloud would not bring back
    // what was lost here.
    if (!isDamaged && !_services.cloud.isConnected())
        return explainNoCloud(std::move(answers));
    // Somebody else may have one, but each start would sign in the same user.
    answers.emplace(answers.begin(), "Home_Menu_SignOut", [this] { emit _shell.signOut(); });
    if (isDamaged) {
        answers.emplace_back("Start_ResetNow", [this] { resetWanted(); });
        return _page.showProblem({"storage", "Start_Damaged", "Start_DamagedHelp", std::move(answers)});
    }
    answers.emplace_back(
        "Start_TryAgain", [=, this] { start("start-up", [=, this] { return enter(user, true); }); });
    // The reason is both the key of the text to show and the mark of a user without companies, so
    // it must stay the same key as in enter() and openCompany().
    const bool hasNone = reason == "Start_NoCompanyHelp";
    _page.showProblem(
        {hasNone ? "business" : "cloud_off", hasNone ? "Start_NoCompany" : "Start_NotArrived", reason,
         std::move(answers)});
}

void StartUp::resetWanted()
{
    // The user asks anew, so offerReset() may show its question again even if it was turned down
    // before.
    _hasAskedReset = false;
    _resetTitle = kResetWanted;
    _page.showProgress("Start_Sending"); // on the home page it is not seen
    _work.reset();
}

// The home page has sent what it could.
void StartUp::offerReset(int unsent)
{
    const auto reset = [this] { start("reset", [this] { return resetData(_services.store); }); };
    const auto keepWorking = [this] {
        // Makes later offers count as the cloud's again. _hasAskedReset stays set, so they do not
        // bring the question back.
        _resetTitle = "Start_Reset";
        _shell.showHome();
    };
    // With data that nobody can work with
    const bool isStarting = _shell.page() == "start" && _resetTitle == kResetWanted;
    const bool isHome = _shell.page() == "home";
    // Goes on only from the start page with a reset the user wants, or from the home page with no
    // job held. Otherwise the cases below drop the offer, look again in a second, or leave it
    // until the home page is back.
    if (!isStarting && (!isHome || HeldJob::isAny(_services.store.db))) {
        if (_resetTitle != kResetWanted)
            return; // it comes again with the next synchronisation there
        if (isHome) // the job is being stored
            return QTimer::singleShot(kSoon, this, [=, this] { offerReset(unsent); });
        // The flag lets the pageChanged slot call resetWanted() later, and keeps a repeated offer
        // from warning twice.
        if (!std::exchange(_isResetLate, true))
            emit _shell.warned(textOf(kResetWanted), textOf("Start_ResetLate"));
        return;
    }
    // Nothing would be lost, so nobody is asked.
    if (!unsent)
        return reset();
    if (std::exchange(_hasAskedReset, true))
        return;
    _shell.showStart();
    _page.showProblem(
        {"storage",
         _resetTitle,
         textOf("Start_ResetUnsent").arg(unsent),
         {{"Start_ResetNow", reset},
          isStarting ? std::pair<QString, std::function<void()>>("Start_Exit", [this] { emit _shell.quit(); })
                     : std::pair<QString, std::function<void()>>("Start_KeepWorking", keepWorking)}});
}

QCoro::Task<> StartUp::resetData(Store store)
{
    const QPointer self(this);
    // Waiting work is dropped and the user taken from the shell before the database is set aside,
    // so that neither goes on with the old data. The store was taken by value and still has the
    // user for setAside().
    _services.work.clear();
    _shell.showStart();
    _shell.setUser(nullptr);
    _page.showProgress("Start_Checking");
    const QString kept = co_await onWorker(&dataReset::setAside, std::ref(_services.cloud), store);
    if (!self)
        co_return;
    _services.settings.general.set("ShowNotWelcomeMessage", false);
    const auto exit = [this] { emit _shell.quit(); };
    // An empty answer means that nothing was set aside, and leaving is the only way on. Otherwise
    // it is shown to the user, and begin() opens the database anew.
    if (kept.isEmpty())
        _page.showProblem({"storage", _resetTitle, "Start_ResetFailed", {{"Start_Exit", exit}}});
    else
        _page.showProblem(
            {"storage",
             _resetTitle,
             textOf("Start_ResetHelp").arg(kept),
             {{"Start_Exit", exit}, {"Start_Continue", [this] { begin(); }}}});
}

QCoro::Task<> StartUp::sendPasswordMail(QString email)
{
    const QPointer self(this);
    const Response<> sent = co_await onWorker(&forgotPassword, std::ref(_services.cloud), email);
    if (!self)
        co_return;
    if (sent)
        _page.toasts()->success(textOf("SignIn_MailSent"), textOf("SignIn_MailSentHelp").arg(email));
    else
        _page.toasts()->warning(textOf("SignIn_MailNotSent"), textOf("SignIn_NoCloud"));
}

void StartUp::forgetTyped()
{
    _email.clear();
    _password.clear();
}

void StartUp::signOut()
{
    logEvent("Dashboard.Action", {{"Logout", {}}});
    // Sets the member as well, since showSignIn() below takes the choice on the page from it.
    _services.settings.cloud.set("autoLoginMode", _isAutomatic = false);
    // Must come before showSignIn(), which would otherwise put the old password into the form.
    forgetTyped();
    _resetTitle = "Start_Reset"; // one that was wanted may still wait for a job to be stored
    _services.work.clear();
    // Needs the store while the user is still in it, so it comes before setUser(nullptr).
    _work.tellUnsent(_services.store);
    _services.cloud.signOut();
    _shell.showStart();
    _shell.setUser(nullptr);
    showSignIn();
}

} // namespace vardel
