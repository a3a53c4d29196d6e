/*
 * Runs the whole program against the test's own cloud and follows what a start can lead to:
 * signing in with and without the cloud, damaged or outdated data, a change of company and
 * synchronisations that fail midway. A test usually calls launch() and signIn() and waits for
 * isHome() or hasJobs() before it touches the shell or the store. It acts through the window or by
 * emitting the shell's signals, while the cloud object is stopped, edited or disturbed to shape
 * the answers. What arrives later through the event loop is polled or awaited with a signal spy,
 * so the order of disturbing, acting and waiting matters.
 */
#include "app/Program.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobEntity.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/TaskQueue.h"
#include "storage/HeldJob.h"
#include "storage/Jobs.h"
#include "storage/UserState.h"

#include <QElapsedTimer>
#include <QRegularExpression>
#include <nlohmann/json.hpp>
#include <sys/stat.h>

namespace vardel {

// Adds the two places where a start tells its user something: the toasts and the title of the
// start page.
class StartUpTest : public Program
{
protected:
    // Waits until there is a toast at all and then reads the last one, which can still be that of
    // an earlier step. Without a toast in time the text is empty, so a comparison fails instead of
    // the test hanging.
    QString said() // by the last toast
    {
        const Toasts &toasts = *app->startPage().toasts();
        if (!QTest::qWaitFor([&] { return toasts.rowCount() > 0; }))
            return {};
        const QModelIndex last = toasts.index(toasts.rowCount() - 1);
        return last.data(toasts.roleNames().key("synopsis")).toString();
    }
    // Empty unless the page shows its error item, so that the title of another state isn't taken
    // for a problem.
    QString problem() { return ui->item("startError") ? app->startPage().title() : QString(); }
};

TEST_F(StartUpTest, SignsInFetchesTheJobsAndKeepsThemForTheNextStart)
{
    launch();
    signIn();
    ASSERT_TRUE(isHome());
    Shell &shell = app->shell();
    EXPECT_FALSE(shell.companyName().isEmpty());
    EXPECT_FALSE(shell.userName().isEmpty());
    EXPECT_TRUE(shell.isCloudConnected());
    ASSERT_TRUE(QTest::qWaitFor([&] { return shell.lastSync().isValid(); })); // the page asked for it
    const int count = *jobs::queryCount(shell.services.store);
    EXPECT_GT(count, 5);
    QByteArray told; // what the cloud hears of this start
    QHash<QString, qint64> days; // how far back it is asked, by type
    // Reading the calls takes them away from the cloud, so each poll adds what it finds to told
    // and days. An event found once therefore stays found, while a later query for the same type
    // overwrites the number of days.
    const auto hears = [&](const QByteArray &event) {
        for (const DevCloud::Call &call : cloud.takeCalls()) {
            if (call.path.endsWith("event/upload2"))
                told += call.body;
            // The cloud is asked for changes since a time in milliseconds; the distance to now
            // gives the days that the checks compare.
            const auto since
                = QDateTime::fromMSecsSinceEpoch(call.query.queryItemValue("epoch").toLongLong());
            for (const QString &type : call.query.allQueryItemValues("types"))
                if (call.path.endsWith("/query"))
                    days[type] = since.daysTo(QDateTime::currentDateTime());
        }
        return told.contains("\"typeId\":" + event);
    };
    for (const char *event : {"2000", "3030"})
        EXPECT_TRUE(QTest::qWaitFor([&] { return hears(event); }));
    EXPECT_EQ(days["403"], 3650); // old drop-ins are still in use
    emit shell.sync();
    // The same type is asked for one day back by a plain synchronisation and 45 days back by a
    // full one. As days keeps the latest value, each check waits for its own request.
    EXPECT_TRUE(QTest::qWaitFor([&] { return hears("3032") && days["400"] == 1; }));
    emit shell.resync();
    EXPECT_TRUE(QTest::qWaitFor([&] { return hears("3010") && days["400"] == 45; }));

    // Quitting hides the window but leaves the test running, so the next launch() can start on the
    // same folder and find the email and the jobs there.
    emit shell.quit();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !app->window()->isVisible(); }));
    launch();
    EXPECT_EQ(ui->item("email")->property("text"), account.email);
    signIn();
    ASSERT_TRUE(isHome());
    EXPECT_TRUE(app->shell().lastSync().isValid());
    EXPECT_EQ(*jobs::queryCount(app->shell().services.store), count);
}

// What nobody has changed for long is not on every computer.
TEST_F(StartUpTest, AJobThatTheSearchDoesNotFindIsFetchedWhateverItsAge)
{
    launch();
    signIn();
    ASSERT_TRUE(isHome() && ui->item("job:Miller kitchen"));
    Shell &shell = app->shell();
    const Store &store = shell.services.store;
    // Both parts are needed: the queue can also be idle before the first synchronisation has
    // begun.
    const auto isIdle = [&] { return shell.lastSync().isValid() && shell.services.work.isIdle(); };
    ASSERT_TRUE(QTest::qWaitFor(isIdle));
    JobEntity inQuestion = *jobs::get(store, jobs::summaries(store, {.text = "Castillo"})->front().id);
    inQuestion.name = "Dental practice";
    ASSERT_TRUE(jobs::update(store, inQuestion));
    // The job now has a new name here and a new description in the cloud, so the next
    // synchronisation meets two changes and marks a conflict.
    cloud.edit(inQuestion.id.toString(QUuid::WithoutBraces), R"({"description":"Theirs"})");
    emit shell.sync();
    ASSERT_TRUE(QTest::qWaitFor(isIdle));
    // Removes the job from this computer only. The cloud still has it, as with a job too old to
    // have been fetched.
    ASSERT_TRUE(store.db.execute("delete from entity where name = 'Dental clinic reception'"));
    ui->click("search");
    ui->type("dental");
    ui->key(Qt::Key_Return);
    ASSERT_TRUE(ui->item("job:Dental practice")->property("isInConflict").toBool());
    // The old row has to leave the list first, or else the last check could find it instead of the
    // fetched job.
    ASSERT_TRUE(ui->waitGone("job:Dental clinic reception"));
    emit shell.sync();
    EXPECT_TRUE(ui->item("job:Dental clinic reception"));
}

TEST_F(StartUpTest, RefusesAWrongPasswordAndSaysWhatIsMissing)
{
    launch();
    // Throws away what launch() asked of the cloud, so that the check below sees only the calls of
    // this sign-in.
    cloud.takeCalls();
    // Neither an email address nor a password: both fields report it, and the cloud isn't asked at
    // all.
    signIn("demo", " ");
    EXPECT_FALSE(ui->item("email")->property("error").toString().isEmpty());
    EXPECT_FALSE(ui->item("password")->property("error").toString().isEmpty());
    EXPECT_TRUE(cloud.takeCalls().empty());

    signIn(account.email, "granite");
    EXPECT_EQ(said(), textOf("SignIn_Wrong"));
    EXPECT_EQ(ui->item("password")->property("error"), textOf("SignIn_Wrong")) << "longer than the toast";
    cloud.disturb({.request = "login", .status = 403, .times = 1});
    signIn(account.email, "granite");
    // The toast of the refusal before can still be the last one, so said() is asked again until
    // the new text comes.
    EXPECT_TRUE(QTest::qWaitFor([&] { return said() == textOf("SignIn_Forbidden"); }));
    // A web page in place of the expected answer, as a guest network sends it. It must not count
    // as a sign-in, nor be reported as a wrong password.
    cloud.disturb({.request = "login", .text = "<html>Welcome, guest</html>", .times = 1});
    signIn(account.email, "granite");
    EXPECT_TRUE(QTest::qWaitFor([&] { return said() == textOf("SignIn_OtherAnswer"); }));
    EXPECT_EQ(app->shell().page(), "start");
    ui->click("forgotPassword");
    ui->click("confirm");
    EXPECT_TRUE(QTest::qWaitFor([&] { return said() == textOf("SignIn_MailSentHelp").arg(account.email); }));
    // The dialog has to be gone before signIn() types into the fields of the page behind it.
    ui->waitGone("confirm");
    signIn();
    EXPECT_TRUE(isHome());
}

TEST_F(StartUpTest, SignsInWithoutTheCloudOnceItKnowsTheUser)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    const QString company = app->shell().companyName();
    const QDateTime lastSync = app->shell().lastSync();

    cloud.stop();
    QSignalSpy warned(&app->shell(), &Shell::warned);
    const UserState &user = *app->shell().services.store.user;
    // Picks a company other than the current one and the system's own. Its data was never fetched,
    // so without the cloud the change can only end in a warning.
    for (const UserCompany &other : user.user.companies)
        if (other.id != user.company->id && other.id != CompanyBootstrap::SystemId)
            emit app->shell().activateCompany(other.id); // it is not on this device
    ASSERT_TRUE(warned.wait(kPatience));
    // A copy, because the test goes on reading and changing jobs after the sign-out.
    const Store store = app->shell().services.store;
    emit app->shell().signOut();
    EXPECT_EQ(app->shell().companyName(), "");
    // With the cloud stopped, the wrong password is refused by what this device knows of the user.
    signIn(account.email, "Countertop");
    EXPECT_EQ(said(), textOf("Invalid login/password"));
    JobEntity job = *jobs::get(store, jobs::summaries(store)->front().id);
    job.name = "Changed right before the program was killed";
    // Changes the job but not its summary, the state that a killed program leaves behind. The next
    // sign-in has to bring the summary up to date.
    ASSERT_TRUE(jobs::update(store, job));
    signIn();
    ASSERT_TRUE(isHome());
    EXPECT_EQ(app->shell().companyName(), company);
    EXPECT_FALSE(app->shell().isCloudConnected());
    EXPECT_TRUE(QTest::qWaitFor([&] { return jobs::summary(store, job.id)->isDirty; })) << "the list tells";

    emit app->shell().sync();
    // The synchronisation fails with a warning and must also end, or else isSyncing() would stay
    // true and the next attempt would have nothing to show.
    EXPECT_TRUE(warned.wait(kPatience));
    EXPECT_FALSE(app->shell().isSyncing());
    ASSERT_TRUE(cloud.start());
    emit app->shell().sync(); // asks the cloud again and signs in there
    // Compared with the time noted before the cloud was stopped, as a valid time alone would also
    // be that of the old synchronisation.
    EXPECT_TRUE(QTest::qWaitFor([&] { return app->shell().lastSync() > lastSync; }));

    launch(); // no key store has kept the password
    cloud.stop();
    signIn();
    // Knowing the user isn't enough in a new program: without the cloud it needs the password from
    // a key store, and the message names that as the reason.
    EXPECT_EQ(said(), textOf("SignIn_NoKeyStore"));
}

// After a start that follows a crash, the first synchronisation can take minutes.
TEST_F(StartUpTest, TheListTellsOfUnsentWorkBeforeItIsSent)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    const Store store = app->shell().services.store;
    emit app->shell().signOut();
    // Work left over from the sign-out has to end first, so that it is the next sign-in which
    // notices the changed job.
    ASSERT_TRUE(QTest::qWaitFor([&] { return app->shell().services.work.isIdle(); }));
    JobEntity job = *jobs::get(store, jobs::summaries(store)->front().id);
    job.name = "Changed right before the program was killed";
    ASSERT_TRUE(jobs::update(store, job));
    // Slows each query by 100 ms, so that the mark can be seen before the job is sent and the mark
    // is taken away again.
    cloud.disturb({.request = "/query", .delayMs = 100});
    signIn();
    EXPECT_TRUE(QTest::qWaitFor([&] { return jobs::summary(store, job.id)->isDirty; }));
}

TEST_F(StartUpTest, TheFirstStartNeedsTheCloud)
{
    launch();
    cloud.stop();
    ui->click("automatic");
    signIn();
    EXPECT_EQ(problem(), textOf("Start_NoCloud"));
    // The authority is host and port, so the message names the very cloud that didn't answer.
    EXPECT_TRUE(app->startPage().message().contains(QUrl(cloud.baseUri()).authority()));
    // The second attempt fails with the same title as the first, so only the end of isBusy() tells
    // that it has run.
    const auto tryAgain = [&] {
        ui->click("answer1");
        ASSERT_TRUE(QTest::qWaitFor([&] { return !app->startPage().isBusy(); }));
    };
    tryAgain();
    EXPECT_EQ(problem(), textOf("Start_NoCloud"));
    ASSERT_TRUE(cloud.start());
    tryAgain();
    ui->click("signInButton"); // with what was typed
    EXPECT_TRUE(isHome());
    // The box was ticked before the first, failed attempt; the choice must survive until somebody
    // gets in.
    EXPECT_TRUE(app->shell().services.settings.cloud.get<bool>("autoLoginMode"));
}

// Else whoever mistypes a password gets in as the one before him at the next start.
TEST_F(StartUpTest, OnlyWhoGetsInIsSignedInAutomaticallyFromThenOn)
{
    const QString colleague = "l.ortiz@vardel.example";
    launch();
    SettingsGroup &settings = app->shell().services.settings.cloud;
    // The order counts: account.email comes last and is thus the last user whom the cloud let in
    // when the cases begin.
    for (const QString &email : {colleague, account.email}) {
        signIn(email, account.password);
        ASSERT_TRUE(isHome());
        emit app->shell().signOut();
    }
    // The rows build on each other. Without the cloud the colleague gets in but isn't remembered
    // for the next start, while account.email is, even in capitals. Only the last row, with the
    // cloud running, makes the colleague the one who is remembered.
    const struct {
        const char *who;
        QString email, password;
        bool hasCloud, isIn, isNext;
    } cases[] = {
        {"who is refused", colleague, "granite", true, false, false},
        {"who is not the last user of the cloud", colleague, account.password, false, true, false},
        {"who is", account.email.toUpper(), account.password, false, true, true},
        {"who becomes it", colleague, account.password, true, true, true},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.who);
        cloud.stop();
        // The cloud was stopped just before, so a row doesn't depend on how the one before it left
        // the cloud.
        ASSERT_TRUE(!test.hasCloud || cloud.start());
        // A click toggles the box, so it is made only when the box isn't ticked yet.
        if (!ui->item("automatic")->property("checked").toBool())
            ui->click("automatic");
        signIn(test.email, test.password);
        // An attempt ends in one of two ways: the start page is no longer busy after a refusal, or
        // the home page has come up.
        ASSERT_TRUE(QTest::qWaitFor([&] { return !app->startPage().isBusy() || isOn("home", 0); }));
        EXPECT_EQ(app->shell().page() == "home", test.isIn);
        EXPECT_EQ(settings.get<bool>("autoLoginMode"), test.isNext);
        if (test.isIn)
            emit app->shell().signOut();
        // Holds for each row: a refused sign-in never switches it on, and signing out switches it
        // off.
        EXPECT_FALSE(settings.get<bool>("autoLoginMode"));
    }
    settings.set("autoLoginMode", true); // as it stays when the key store was locked at the start
    signIn(account.email, "granite");
    EXPECT_FALSE(settings.get<bool>("autoLoginMode")) << "whoever switches it off";
}

TEST_F(StartUpTest, WhoSignsOutIsOutBeforeAnythingElseHappens)
{
    launch();
    ui->click("automatic");
    signIn();
    // Reads the file itself, since the setting in memory changes before it is stored.
    const auto isStored = [this](const QByteArray &choice) {
        QFile file(folder.filePath("Settings/AppSettings.json"));
        return file.open(QFile::ReadOnly) && file.readAll().contains("\"autoLoginMode\":" + choice);
    };
    // The choice has to be on disk as true first. Otherwise a file that had said false from the
    // beginning would pass the check at the end.
    ASSERT_TRUE(isHome() && QTest::qWaitFor([&] { return isStored("true"); }));
    emit app->shell().signOut();
    // Sleeping instead of waiting with qWaitFor() keeps the event loop still, so a store that
    // relies on a timer would never happen and the deadline would end the loop.
    for (const QDeadlineTimer patience(kPatience); !isStored("false") && !patience.hasExpired();)
        QThread::msleep(5); // no timer goes off meanwhile, as when the computer does
    EXPECT_TRUE(isStored("false"));
}

TEST_F(StartUpTest, TriesAgainWhenTheCompanyDoesNotArrive)
{
    launch();
    // Has no number of times, so each such request fails until calm() is called.
    cloud.disturb({.request = "api/client2/sync/", .status = 500});
    signIn();
    EXPECT_EQ(problem(), textOf("Start_NotArrived"));
    cloud.calm();
    ui->click("answer1");
    EXPECT_TRUE(isHome());
}

TEST_F(StartUpTest, WhoLostHisCompanyGoesToHisOtherOneOrMakesWay)
{
    // Signs in so that the relation is in the local database, changes it in the cloud alone, and
    // signs in again to let the program find out.
    const auto loseCompany = [this](const QString &email) {
        signIn(email, account.password);
        ASSERT_TRUE(isHome());
        const UserState &user = *app->shell().services.store.user;
        // The path of a relation is the user's id, a dot and the company's id, so this finds the
        // tie between these two and leaves the user's other companies alone.
        const auto relations = app->shell().services.store.db.list<Entity>(
            "select id from entity where type_id = @Relation and path = @Path",
            {{"@Relation", int(EntityType::Relation)},
             {"@Path", formatCanonical(user.user.id) + '.' + formatCanonical(user.company->id)}});
        for (const Entity &relation : *relations)
            cloud.edit(relation.id.toString(QUuid::WithoutBraces), R"({"status":10})");
        emit app->shell().signOut();
        signIn(email, account.password);
    };
    launch();
    loseCompany(account.email);
    ASSERT_TRUE(isHome());
    // This user has a second company and lands there without being asked.
    EXPECT_EQ(app->shell().companyName(), "Birchwood Stone");
    emit app->shell().signOut();

    loseCompany("l.ortiz@vardel.example");
    EXPECT_EQ(problem(), textOf("Start_NoCompany"));
    EXPECT_EQ(app->startPage().message(), textOf("Start_NoCompanyHelp"));
    // This answer leads back to the sign-in, where somebody else can take over.
    ui->click("answer0");
    signIn();
    EXPECT_TRUE(isHome());
}

TEST_F(StartUpTest, TellsWhereUnreadableSettingsLie)
{
    // Broken off in the middle, so it can't be parsed. It has to be written before launch(), which
    // reads the settings.
    write("Settings/UserSettings.json", R"({"Home":)");
    launch();
    EXPECT_EQ(problem(), textOf("Settings_NotRead"));
    EXPECT_TRUE(app->startPage().message().contains("/Settings/UserSettings.json."));
    ui->click("answer1");
    signIn();
    EXPECT_TRUE(isHome());
}

TEST_F(StartUpTest, SetsAnUnreadableDatabaseAside)
{
    const QByteArray content = "no database, but perhaps all that is left of a day's work";
    write("Database/tarsk.v5.db", content);
    launch();
    EXPECT_EQ(problem(), textOf("Start_SetAside"));
    ui->click("answer1");
    signIn();
    EXPECT_TRUE(isHome());

    // The old file must lie beside the new database under another name, exactly once and with each
    // byte unchanged.
    const auto kept = QDir(folder.filePath("Database")).entryInfoList({"*unreadable*"});
    ASSERT_EQ(kept.size(), 1);
    QFile file(kept[0].filePath());
    ASSERT_TRUE(file.open(QFile::ReadOnly));
    EXPECT_EQ(file.readAll(), content);
}

TEST_F(StartUpTest, ACloudThatWasSetUpAnewGetsAllWorkBeforeTheDataIsFetchedAgain)
{
    launch(false, true);
    signIn();
    ASSERT_TRUE(hasJobs());
    emit app->shell().signOut();
    // With the cloud stopped, the change below can't be sent and is still waiting when the cloud
    // comes back with another fingerprint.
    cloud.stop();
    signIn();
    ASSERT_TRUE(isHome());
    const Store store = app->shell().services.store;
    const QUuid jobId = jobs::summaries(store)->front().id;
    JobEntity job = *jobs::get(store, jobId);
    job.name = "Changed in a basement";
    ASSERT_TRUE(jobs::update(store, job));
    // The fingerprint is how the program notices that the cloud isn't the one from which its data
    // came.
    cloud.setFingerprint("anew");
    ASSERT_TRUE(cloud.start());
    emit app->shell().sync();

    EXPECT_EQ(problem(), textOf("Start_Reset"));
    // The job must have gone up before the old database was put aside, since the data fetched
    // afterwards comes from this cloud.
    EXPECT_TRUE(cloud.record(jobId.toString(QUuid::WithoutBraces)).contains("Changed in a basement"));
    EXPECT_EQ(QDir(folder.filePath("Database")).entryInfoList({"*.old-*"}).size(), 1);
    ui->click("answer1");
    signIn();
    ASSERT_TRUE(hasJobs());
    // Asks the shell for its store again, because the copy taken above belongs to the database
    // that was put aside.
    EXPECT_EQ(jobs::get(app->shell().services.store, jobId)->name, "Changed in a basement");
    // Gives a second reset time to show itself. It would come if the new fingerprint hadn't been
    // noted.
    QTest::qWait(300);
    EXPECT_EQ(app->shell().page(), "home"); // once is enough
}

TEST_F(StartUpTest, AsksOnceBeforeChangesThatTheCloudRefusesStayBehind)
{
    launch(false, true);
    signIn();
    ASSERT_TRUE(hasJobs());
    const Store store = app->shell().services.store;
    JobEntity job = *jobs::get(store, jobs::summaries(store)->front().id);
    job.name += " b";
    ASSERT_TRUE(jobs::update(store, job));
    // The upload is answered but its rows are refused, so the change can't be brought to the new
    // cloud before the reset.
    cloud.disturb({.request = "sync/updated", .refusesRows = true});
    cloud.setFingerprint("anew");
    emit app->shell().sync();
    EXPECT_EQ(problem(), textOf("Start_Reset"));
    ui->click("answer1"); // keep working
    ASSERT_TRUE(isHome());
    // Once all work has ended the home page must still be there, so the question isn't asked a
    // second time. The job stays marked as changed and isn't lost.
    EXPECT_TRUE(QTest::qWaitFor([&] { return app->shell().services.work.isIdle(); }));
    EXPECT_EQ(app->shell().page(), "home");
    EXPECT_TRUE(jobs::get(store, job.id)->isDirty());
}

TEST_F(StartUpTest, AllDataCanBeFetchedAnew)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    const Store store = app->shell().services.store;
    const int count = *jobs::queryCount(store);
    JobEntity job = *jobs::get(store, jobs::summaries(store)->front().id);
    job.name = "Not sent yet";
    // The new name exists only here when the reset begins. Finding it in the data fetched anew
    // shows that the reset saved it first.
    ASSERT_TRUE(jobs::update(store, job));
    emit app->shell().resetData();
    EXPECT_EQ(problem(), textOf("Start_ResetWanted"));
    ui->click("answer1");
    signIn();
    ASSERT_TRUE(isHome());
    // The jobs arrive in the background after the home page, so their number is polled until it is
    // the old one again.
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return jobs::queryCount(app->shell().services.store).value == count; }));
    EXPECT_EQ(jobs::get(app->shell().services.store, job.id)->name, "Not sent yet");
}

// The problem that was shown last must not take its place: "Try again" opens the jobs of whoever had it.
TEST_F(StartUpTest, TheSignInStaysForWhoSignsOutDuringAReset)
{
    // Runs once with a start that failed before and once without, since the page left over from
    // the failure is what could come back.
    for (const bool hadProblem : {true, false}) {
        SCOPED_TRACE(hadProblem);
        launch();
        if (hadProblem)
            cloud.disturb({.request = "api/client2/sync/", .status = 500});
        signIn();
        if (hadProblem) {
            EXPECT_EQ(problem(), textOf("Start_NotArrived"));
            cloud.calm();
            ui->click("answer1");
        }
        ASSERT_TRUE(hasJobs() && isIdle());

        app->shell().showDialog("SettingsDialog", "sync");
        ui->click("reset");
        // Atomic, so that it may be set by another thread than the one that polls it.
        std::atomic<bool> isAsked = false;
        cloud.disturb({.request = "/query", .cut = true});
        // Holds the reset for a second at its question to the cloud and then cuts the answer. The
        // flag tells when it has got there, and the sign-out below falls into that gap.
        cloud.disturb(
            {.request = "fingerprint", .delayMs = 1000, .cut = true, .meanwhile = [&] { isAsked = true; }});
        ui->click("confirm");
        // The dialog must be gone too, or the clicks on the menu wouldn't reach it.
        ASSERT_TRUE(QTest::qWaitFor([&] { return isAsked.load(); }) && ui->waitGone("reset"));
        ui->click("menuFile");
        ui->click("signOut");
        ASSERT_TRUE(isIdle());
        EXPECT_TRUE(ui->has("email"));
        cloud.calm();
    }
    signIn();
    ASSERT_TRUE(hasJobs() && isIdle());
    const HeldJob stored(store().db, jobs::summaries(store())->front().id); // the reset waits for its end
    emit app->shell().resetData();
    ASSERT_TRUE(isIdle());
    emit app->shell().signOut();
    // Long enough for a reset that outlived the sign-out to replace the page.
    QTest::qWait(1200);
    EXPECT_TRUE(ui->has("email"));
}

TEST_F(StartUpTest, ADamagedCompanyIsFetchedAgain)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    emit app->shell().signOut();
    // A lone brace is no complete JSON, so the company's record is there but can't be read.
    ASSERT_TRUE(app->shell().services.store.db.execute(
        "update entity set attributes = '{' where type_id = @Type",
        {{"@Type", int(EntityType::BootstrapCompany)}}));
    cloud.stop();
    signIn();
    EXPECT_EQ(problem(), textOf("Start_Damaged")) << "also without the cloud";
    // Without the cloud nothing could replace the data, so this attempt only tells so and leaves
    // the problem standing.
    ui->click("answer1");
    EXPECT_EQ(said(), textOf("Sync_NoCloud"));
    EXPECT_EQ(problem(), textOf("Start_Damaged"));
    ASSERT_TRUE(cloud.start());
    ui->click("answer1");
    ASSERT_TRUE(QTest::qWaitFor([&] { return problem() == textOf("Start_ResetWanted"); }));
    // Exactly one: the attempt without the cloud put nothing aside.
    EXPECT_EQ(QDir(folder.filePath("Database")).entryInfoList({"*.old-*"}).size(), 1);
    ui->click("answer1");
    signIn();
    EXPECT_TRUE(isHome());
}

TEST_F(StartUpTest, ASilentCloudHoldsUpNobodyWhoseSignInIsKnown)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    launch();
    app->shell().services.settings.cloud.set("autoLoginMode", true);
    // A single slash fits any request, and 600,000 ms are ten minutes. The cloud accepts calls but
    // in effect never answers, which is harder to notice than a stopped one.
    cloud.disturb({.request = "/", .delayMs = 600'000});

    // Supplies the password that a key store would hold, and builds the start by hand so that it
    // uses these credentials.
    Credentials credentials("Vardel");
    credentials.set(account.email, account.password);
    CompanyWork work(app->shell(), CloudConfiguration());
    const CloudConfiguration configuration;
    StartUp start(app->shell(), app->startPage(), work, credentials, configuration);
    start.begin();
    EXPECT_TRUE(isHome());
    EXPECT_FALSE(app->shell().isCloudConnected());
    EXPECT_GT(*jobs::queryCount(app->shell().services.store), 5);
}

TEST_F(StartUpTest, ACloudThatFallsSilentAfterTheSignInHoldsUpNobodyEither)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    emit app->shell().signOut();
    // Unlike in the test before, the sign-in itself is answered and only the queries hang. The
    // jobs already on this computer must show all the same.
    cloud.disturb({.request = "/query", .delayMs = 600'000});
    signIn();
    EXPECT_TRUE(isHome());
    EXPECT_GT(*jobs::queryCount(app->shell().services.store), 5);
}

TEST_F(StartUpTest, TheMarkOfATestCloudIsSeen)
{
    write("Settings/CloudSettings.json", R"({"Name":"Test","BaseUri":"http://127.0.0.1:9/"})");
    // Built from the folder alone, so that the cloud comes from the file just written.
    app = std::make_unique<Application>(Application::Options{folder.path()});
    QElapsedTimer timer;
    timer.start();
    ASSERT_TRUE(app->open());
    ui.emplace(app->window());
    EXPECT_TRUE(ui->item("cloudMark"));
    EXPECT_TRUE(app->startPage().version.endsWith(" - Test"));
    EXPECT_TRUE(ui->item("email"));
    // Measured from before open() until the email field is there: the mark holds the sign-in back
    // for more than 4.5 seconds, so that nobody overlooks it.
    EXPECT_GT(timer.elapsed(), 4500);
}

TEST_F(StartUpTest, ABrokenCloudFileIsTold)
{
    // Well-formed JSON with a usable address, but the last value is a text where a true or false
    // belongs. One such value discards the whole file.
    write("Settings/CloudSettings.json", R"({"BaseUri":"http://127.0.0.1:9/","IsDatabaseResettable":"no"})");
    app = std::make_unique<Application>(Application::Options{folder.path()});
    EXPECT_EQ(said(), textOf("Cloud_FileBrokenHelp"));
    EXPECT_FALSE(app->shell().checkConfigured()); // nothing of the file counts
    EXPECT_EQ(app->shell().fileForCloud, folder.filePath("Settings/CloudSettings.json"));
}

TEST_F(StartUpTest, NobodyElseOnThisComputerReadsTheData)
{
    const QByteArray path = QFile::encodeName(folder.path());
    // Of 0755 only the owner's rights stay, giving 0700. In 02775 the set-group-ID bit marks a
    // folder shared with a group, so the group keeps its 7 and only the last digit falls to 0,
    // giving 02770.
    const std::pair<mode_t, mode_t> cases[]
        = {{0755, 0700}, {02775, 02770}}; // as made before, shared on purpose
    for (const auto &[before, after] : cases) {
        ASSERT_EQ(::chmod(path, before), 0);
        // Constructing the program is enough to set the rights; it need not be opened.
        const Application program({folder.path()});
        struct stat now;
        ASSERT_EQ(::stat(path, &now), 0);
        // The mask keeps the rights and the set-group-ID bit and drops the bits that tell the kind
        // of file.
        EXPECT_EQ(now.st_mode & 07777, after);
    }
}

TEST_F(StartUpTest, OnASmallScreenTheWindowStaysWithinIt)
{
    launch();
    signIn();
    ASSERT_TRUE(isHome());
    QWindow &window = *app->window();
    EXPECT_EQ(window.windowStates(), Qt::WindowMaximized);
    ui->click("minimizeWindow");
    // Tests a single bit, because a minimised window can keep its maximised state beside it.
    // Coming to the front must then give exactly that state back.
    EXPECT_TRUE(window.windowStates() & Qt::WindowMinimized);
    app->comeToFront();
    EXPECT_EQ(window.windowStates(), Qt::WindowMaximized);
    ui->click("crop_squareWindow");
    EXPECT_TRUE(QTest::qWaitFor([&] { return window.windowStates() == Qt::WindowNoState; }));
    const QSize room = window.screen()->availableSize();
    // boundedTo() takes the smaller width and the smaller height, so the size stays equal only if
    // it fits. A window of 1000 x 500 in a room of 960 x 600 would become 960 x 500 and fail.
    EXPECT_EQ(window.size().boundedTo(room), window.size());
}

TEST_F(StartUpTest, TheLogTellsOfTheWindowAndWhatTheProgramUses)
{
    launch();
    // The lines looked for below are written at this level. The logger is shared by the whole
    // process, so its level is set again once they are written.
    Logger::instance().setLevel(LoggerLevel::Info);
    QSignalSpy left(&app->shell(), &Shell::enteringBackground),
        back(&app->shell(), &Shell::leavingBackground);
    app->window()->setWindowStates(Qt::WindowMinimized);
    EXPECT_TRUE(QTest::qWaitFor([&] { return left.size() == 1; }));
    app->comeToFront();
    EXPECT_TRUE(QTest::qWaitFor([&] { return back.size() == 1; }));
    Logger::instance().setLevel(LoggerLevel::Error);
    QFile file(Logger::instance().filePath());
    ASSERT_TRUE(file.open(QFile::ReadOnly));
    const QString log = file.readAll();
    for (const char *text : {"Entering Background", "Leaving Background"})
        EXPECT_TRUE(log.contains(text)) << text;
    // One line for going to the background and one for coming back. The pattern also wants a
    // number after "ws:" that doesn't begin with 0, so an unmeasured value fails.
    EXPECT_EQ(
        log.count(QRegularExpression("System Info,kt:[0-9.]+s,ut:.*,ws:[1-9][0-9]*MB,.*,wo:[0-9]+\\r")), 2);
}

TEST_F(StartUpTest, TheFirstUserIsWelcomedOnce)
{
    isWelcomed = true;
    launch();
    signIn();
    ASSERT_TRUE(ui->item("htmlPage"));
    EXPECT_EQ(app->shell().page(), "home");
    const SettingsGroup &settings = app->shell().services.settings.general;
    // Stored some time after the page has come up, hence the wait.
    EXPECT_TRUE(QTest::qWaitFor([&] { return settings.get<bool>("ShowNotWelcomeMessage"); }));
}

TEST_F(StartUpTest, FetchingAllAnewWaitsForAnOpenJob)
{
    launch();
    signIn();
    ASSERT_TRUE(isHome());
    Shell &shell = app->shell();
    ASSERT_TRUE(QTest::qWaitFor([&] { return shell.lastSync().isValid(); }));
    shell.openJob(jobs::summaries(shell.services.store)->front().id.toString(QUuid::WithoutBraces));
    QSignalSpy warned(&shell, &Shell::warned);
    emit shell.resetData();
    // The open job holds the reset up, and the user is told instead of losing the page. The second
    // argument of the signal is the text, the first the title.
    ASSERT_TRUE(warned.wait(kPatience));
    EXPECT_EQ(warned[0][1], textOf("Start_ResetLate"));
    // Leaving the job is enough: the reset asked for earlier goes on without being asked for
    // again.
    shell.showHome();
    EXPECT_EQ(problem(), textOf("Start_ResetWanted"));
}

TEST_F(StartUpTest, WhatTheCloudNoLongerAllowsIsToldInWords)
{
    cloud.setTokenLife(60); // so each call signs in
    launch();
    signIn();
    ASSERT_TRUE(isHome());
    Shell &shell = app->shell();
    const Store &store = shell.services.store;
    const auto isIdle = [&] { return shell.lastSync().isValid() && shell.services.work.isIdle(); };
    ASSERT_TRUE(QTest::qWaitFor(isIdle));
    JobEntity job = *jobs::get(store, jobs::summaries(store)->front().id);
    job.name += " b";
    ASSERT_TRUE(jobs::update(store, job));

    const QString refused = textOf("Sync_RefusedHelp").arg(job.name), forbidden = textOf("Sync_Forbidden"),
                  signInAgain = textOf("Cloud_SignInNeededHelp");
    // The order counts, as all rows share one changed job. The first row tells of the refusal and
    // the second, with the same refusal, must stay silent; the others fail at the query or the
    // sign-in, each with its own words.
    const std::pair<DevCloud::Disturbance, QStringList> cases[] = {
        {{.request = "sync/updated", .refusesRows = true}, {refused}},
        {{.request = "sync/updated", .refusesRows = true}, {}}, // that is known by now
        {{.request = "/query", .status = 403}, {forbidden}},
        {{.request = "auth/login", .status = 403}, {forbidden}},
        {{.request = "auth/login", .status = 401}, {signInAgain}},
    };
    for (const auto &[disturbance, told] : cases) {
        QSignalSpy warnings(&shell, &Shell::warned);
        // Takes back the disturbance of the row before, which would otherwise last.
        cloud.calm();
        cloud.disturb(disturbance);
        emit shell.sync();
        ASSERT_TRUE(QTest::qWaitFor(isIdle));
        QStringList texts;
        for (const QVariantList &warning : warnings)
            texts << warning[1].toString();
        // Several requests of one synchronisation can fail in the same way, so only different
        // texts are compared.
        texts.removeDuplicates(); // equal ones show as one
        EXPECT_EQ(texts, told) << disturbance.request.toStdString() << disturbance.status;
    }
    EXPECT_TRUE(jobs::get(store, job.id)->isDirty());
}

TEST_F(StartUpTest, WhoLeavesACompanyLearnsHowManyJobsWaitThere)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    Shell &shell = app->shell();
    // A reference, so store.user follows the change of company below.
    const Store &store = shell.services.store;
    const auto isIdle = [&] { return shell.services.work.isIdle(); };
    ASSERT_TRUE(QTest::qWaitFor(isIdle));
    // Keeps the job from being sent when the company is left, so that exactly one is waiting.
    cloud.disturb({.request = "sync/updated", .refusesRows = true});
    JobEntity job = *jobs::get(store, jobs::summaries(store)->front().id);
    job.name = "Not sent yet";
    ASSERT_TRUE(jobs::update(store, job));

    const QUuid first = store.user->company->id;
    const QString told = textOf("Company_UnsentHelp").arg(1);
    QSignalSpy warned(&shell, &Shell::warned);
    for (const UserCompany &other : store.user->user.companies)
        if (other.id != first && other.id != CompanyBootstrap::SystemId)
            emit shell.activateCompany(other.id);
    ASSERT_TRUE(warned.wait(kPatience));
    EXPECT_EQ(warned[0][1], told);
    ASSERT_TRUE(QTest::qWaitFor(isIdle));
    EXPECT_NE(store.user->company->id, first);
    EXPECT_EQ(shell.services.userSettings.activeCompany(), store.user->company->id) << "for the next start";
    // Counts over the whole database, so the job is found although another company is active.
    EXPECT_EQ(*jobs::queryUnsentCount(store.db), 1) << "wherever they are";

    // Back in the first company, the sign-out has to tell of the same job once more.
    emit shell.activateCompany(first);
    ASSERT_TRUE(QTest::qWaitFor([&] { return store.user->company->id == first; }));
    emit shell.signOut();
    EXPECT_EQ(said(), told);
}

// The work in the company before goes up when it is chosen again.
TEST_F(StartUpTest, TheCompanyCanBeChangedWhileASynchronisationRuns)
{
    launch();
    signIn();
    ASSERT_TRUE(isHome());
    Shell &shell = app->shell();
    const Store &store = shell.services.store;
    const auto isIdle = [&] { return shell.services.work.isIdle(); };
    ASSERT_TRUE(QTest::qWaitFor([&] { return shell.lastSync().isValid() && isIdle(); }));
    const QSignalSpy warnings(&shell, &Shell::warned);
    const QList<UserCompany> companies = store.user->user.companies;
    // Takes a company from the other end of the list: with three of them and the first one in
    // front, index 2, otherwise index 0.
    const QUuid first = store.user->company->id,
                second = companies[companies.front().id == first ? companies.size() - 1 : 0].id;
    const qint64 lastSync = shell.services.userSettings.cloudLastSyncAt(first);

    // Each round stops the synchronisation at another of its requests, so that the change of
    // company meets it in a different state.
    for (const char *phase : {"sync/new", "/query", "sync/batch", "sync/updated"}) {
        SCOPED_TRACE(phase);
        const auto known = jobs::summaries(store);
        // The last job of the list, while the first is changed here, so that the two changes don't
        // meet in one job and conflict.
        const QUuid incoming = known->back().id;
        JobEntity made, changed = *jobs::get(store, known->front().id);
        made.name = changed.name = QString("During ") + phase;
        // The new job borrows the edge styles of an existing one, so that it refers to a set which
        // is there.
        made.edgeStyleSetId = changed.edgeStyleSetId;
        ASSERT_TRUE(jobs::create(store, made) && jobs::update(store, changed));
        cloud.edit(incoming.toString(QUuid::WithoutBraces), R"({"description":"Theirs"})");

        std::atomic<bool> isAsked = false;
        // Delays one request by 300 ms and tells when it has begun. The change of company is sent
        // within that time, so it falls into the middle of the request.
        cloud.disturb({.request = phase, .delayMs = 300, .times = 1, .meanwhile = [&] { isAsked = true; }});
        emit shell.sync();
        ASSERT_TRUE(QTest::qWaitFor([&] { return isAsked.load(); }));
        emit shell.activateCompany(second);
        ASSERT_TRUE(QTest::qWaitFor([&] { return store.user->company->id == second && isIdle(); }));
        // The other company has three jobs; one more would be a job of the first company that the
        // interrupted synchronisation put in the wrong place.
        EXPECT_EQ(jobs::summaries(store)->size(), 3u);
        EXPECT_FALSE(shell.isSyncing());

        emit shell.activateCompany(first);
        ASSERT_TRUE(QTest::qWaitFor([&] { return store.user->company->id == first && isIdle(); }));
        // Both the new and the changed job must have reached the cloud and be unmarked here,
        // wherever the synchronisation was broken off.
        for (const JobEntity &job : {made, changed}) {
            EXPECT_TRUE(cloud.record(job.id.toString(QUuid::WithoutBraces)).contains(job.name.toUtf8()));
            EXPECT_FALSE(jobs::get(store, job.id)->isDirty());
        }
        EXPECT_EQ(jobs::get(store, incoming)->description, "Theirs");
    }
    EXPECT_GT(shell.services.userSettings.cloudLastSyncAt(first), lastSync);
    // Leaving with unsent work may be told. An interrupted synchronisation must not add a warning
    // of its own.
    for (const QVariantList &warning : warnings)
        EXPECT_EQ(warning[0], textOf("Company_Unsent").arg(shell.companyName()));
}

// The form without braces in which the cloud is asked for a record.
static QByteArray textOfId(QUuid id)
{
    return id.toByteArray(QUuid::WithoutBraces);
}

// Gives the id of the record that describes the current company, not its content. The record is
// found by its type and by the company's id as its path, so somebody has to be signed in.
static QByteArray recordOfCompany(const Store &store)
{
    return store.db
        .value(
            "select id from entity where type_id = @Type and path = @Path",
            {{"@Type", int(EntityType::BootstrapCompany)},
             {"@Path", formatCanonical(store.user->company->id)}})
        ->toByteArray();
}

// What a colleague has set up since the sign-in, or a company that shares its edge styles, and what was then
// given to a job.
TEST_F(StartUpTest, WhoOpensAJobLeavesItsNewEdgeStylesAndStatus)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    Shell &shell = app->shell();
    const Store &store = shell.services.store;
    const auto isIdle = [&] { return shell.services.work.isIdle(); };
    ASSERT_TRUE(QTest::qWaitFor(isIdle));

    const QByteArray company = recordOfCompany(store);
    Json record = parseJson(cloud.record(company));
    Json &statuses = record["attributes"]["jobStatuses"];
    // A copy of an existing status under the new id 7. It is added in the cloud alone, so this
    // computer doesn't know it yet.
    statuses.push_back(statuses[0]);
    statuses.back()["id"] = 7;
    cloud.edit(company, dumpJson(record));
    // The table gives the names; id and before are filled in by the loop below, and each case gets
    // a new id for its edge styles.
    struct Case {
        const char *job, *likeStyles, *styles;
        QUuid id = {}, before = {};
        QByteArray stylesId = textOfId(QUuid::createUuid());
    };
    Case cases[] = {
        {"Miller kitchen", "Shop standard", "Mitered"},
        {"Castillo laundry room", "Birchwood for partners", "Mitered for partners"},
    };
    for (Case &test : cases) {
        const QByteArray like
            = store.db
                  .value(
                      "select id from entity where type_id = @Type and name = @Name",
                      {{"@Type", int(EntityType::EdgeStyleSet)}, {"@Name", test.likeStyles}})
                  ->toByteArray();
        // Copies an existing set in the cloud by replacing its id and its name in the text of the
        // record. All else stays, so the copy is as usable as the set it was made from.
        cloud.edit(
            test.stylesId,
            cloud.record(like).replace(like, test.stylesId).replace(test.likeStyles, test.styles));
        test.id = jobs::summaries(store, {.text = test.job})->front().id;
        test.before = jobs::get(store, test.id)->edgeStyleSetId;
        cloud.edit(
            textOfId(test.id),
            R"({"attributes":{"jobStatusId":7,"edgeStyleSetId":")" + test.stylesId + "\"}}");
    }

    // One failed query makes the jobs arrive without the edge styles they refer to. The job has to
    // keep its former set until the next synchronisation brings the new one.
    cloud.disturb({.request = "/query", .status = 503, .times = 1});
    emit shell.sync();
    ASSERT_TRUE(QTest::qWaitFor(isIdle));
    for (const Case &test : cases)
        EXPECT_EQ(jobs::get(store, test.id)->edgeStyleSetId, test.before) << "it came before them";
    emit shell.sync();
    ASSERT_TRUE(QTest::qWaitFor(isIdle));
    for (const Case &test : cases) {
        SCOPED_TRACE(test.job);
        ui->click(QString("job:") + test.job);
        ASSERT_TRUE(isOn("templating") && QTest::qWaitFor([&] { return shell.session != nullptr; }));
        EXPECT_EQ(shell.session->job->edgeStyleSet->name, test.styles);
        EXPECT_TRUE(shell.session->job->canTemplate());
        ui->click("home");
        ASSERT_TRUE(isHome() && QTest::qWaitFor(isIdle));
        // Opening and leaving the job can send it. The cloud must still hold the new set and not
        // the one from before.
        EXPECT_TRUE(cloud.record(textOfId(test.id)).contains(test.stylesId)) << "for everybody";
    }
}

// Else the day's work would stay here for good, and that of the others would never come.
TEST_F(StartUpTest, WhatTheCloudCannotHandOutOfTheCompanyHoldsTheJobsUpOnce)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    Shell &shell = app->shell();
    const Store &store = shell.services.store;
    const auto isIdle = [&] { return shell.services.work.isIdle(); };
    ASSERT_TRUE(QTest::qWaitFor(isIdle));
    const QByteArray company = recordOfCompany(store);
    const auto known = jobs::summaries(store);

    int round = 0;
    // Three ways of failing around the company's data. The first two name the company's record in
    // .body, so batches without it are still answered.
    for (const DevCloud::Disturbance &failure :
         {DevCloud::Disturbance{.request = "sync/batch", .body = company, .status = 500},
          DevCloud::Disturbance{.request = "sync/batch", .body = company, .status = 403},
          DevCloud::Disturbance{.request = "query-relations", .status = 500}}) {
        // Differs in each round, so that a text left from the round before can't pass for one that
        // has travelled.
        const QString text = QString("Round %1").arg(++round);
        SCOPED_TRACE(text.toStdString());
        JobEntity mine = *jobs::get(store, known->front().id);
        mine.description = text;
        ASSERT_TRUE(jobs::update(store, mine));
        const QUuid theirs = known->back().id;
        for (const QByteArray &id : {company, textOfId(theirs)})
            cloud.edit(id, R"({"description":")" + text.toUtf8() + "\"}");
        cloud.disturb(failure);
        // Synchronises once and tells whether the change made here has gone up. It also checks
        // that the colleague's change has come down exactly when it has, so neither direction runs
        // ahead of the other.
        const auto haveTravelled = [&] {
            emit shell.sync();
            EXPECT_TRUE(QTest::qWaitFor(isIdle));
            const bool isSent = cloud.record(textOfId(mine.id)).contains(text.toUtf8());
            EXPECT_EQ(jobs::get(store, theirs)->description == text, isSent);
            return isSent;
        };
        EXPECT_FALSE(haveTravelled()) << "the edge styles may come next time";
        // The failure still lasts, yet the second attempt goes through: the company's data holds
        // the jobs up once and not for good.
        EXPECT_TRUE(haveTravelled());
        cloud.calm();
        EXPECT_TRUE(haveTravelled());
    }

    cloud.disturb({.request = "/query", .cut = true});
    // With each query cut off, a synchronisation must still come to an end, also when it is
    // repeated.
    for (int i = 0; i < 3; ++i) {
        emit shell.sync();
        ASSERT_TRUE(QTest::qWaitFor(isIdle)) << "it goes on without end";
    }
}

TEST_F(StartUpTest, TheJobsComeBeforeOldPhotosAreRemoved)
{
    write("Store/acme/photo.jpg", "of last year");
    QFile photo(folder.filePath("Store/acme/photo.jpg"));
    // The time of a file can be set only while it is open.
    ASSERT_TRUE(photo.open(QFile::ReadWrite));
    ASSERT_TRUE(
        photo.setFileTime(QDateTime::currentDateTime().addYears(-1), QFileDevice::FileModificationTime));
    launch();
    bool isFirst = false;
    const Shell &shell = app->shell();
    // Connected before the sign-in, so that the first change isn't missed. The flag stays true
    // once a finished synchronisation was seen with the photo still there.
    QObject::connect(
        &shell, &Shell::syncChanged, [&] { isFirst |= shell.lastSync().isValid() && photo.exists(); });
    signIn();
    ASSERT_TRUE(hasJobs());
    EXPECT_TRUE(isFirst);
    // The photo goes later, in its own time, so its end is awaited and not expected at once.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !photo.exists(); }));
}

} // namespace vardel
