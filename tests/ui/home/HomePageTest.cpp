/*
 * Tests the job list and the home page against a real store: paging, sorting and searching,
 * creating and editing jobs, opening files, synchronising and telling news. A HomeWindow supplies
 * the company, the shell and the services; tests act through its Ui or the shell and then read the
 * store or the shell's page. Much of the work finishes later, so the tests wait for a row count,
 * an item or a signal before they check. Several also act while a job is open or a dialog is still
 * being made, where the order of the calls is what is tested.
 */
#include "exchange/OutputFile.h"
#include "storage/Drawings.h"
#include "storage/HeldJob.h"
#include "storage/LoadedJob.h"
#include "ui/home/HomeWindow.h"

using namespace vardel;

namespace {

// Reads the names through the model's own interface, as a view does: the role is looked up by its
// name, then each row is asked in the order shown.
QStringList names(const JobListModel &list)
{
    const int role = list.roleNames().key("name");
    QStringList names;
    for (int i = 0; i < list.rowCount(); ++i)
        names << list.data(list.index(i), role).toString();
    return names;
}

} // namespace

// The list first reads 100 of 130 jobs and the rest on request. After that, reloading, sorting and
// searching have to work on what is already there.
TEST(JobList, ReadsPagesAndFollowsWhatIsStored)
{
    HomeWindow home;
    {
        Database::Transaction transaction(home.company.db);
        // Gives 65 jobs with "even" (0 to 128) and 64 with "odd". "Latest" makes 65 of the latter,
        // the number that the search for "odd" expects.
        for (int i = 0; i < 129; ++i)
            home.add(QString("Job %1").arg(i, 3, 10, QChar('0')), i % 2 ? "odd" : "even");
        ASSERT_TRUE(transaction.commit());
    }
    // The newest job comes first, so "Latest" needs a later time than the others.
    QTest::qWait(2); // times are stored in milliseconds
    home.add("Latest", "odd");
    JobListModel list(home.services);
    const auto waitFor = [&](int count) { return QTest::qWaitFor([&] { return list.rowCount() == count; }); };
    EXPECT_FALSE(list.isEmpty()); // not known yet
    list.reload();
    ASSERT_TRUE(waitFor(100));
    // All matching jobs are counted, although only 100 rows have been read.
    EXPECT_EQ(list.found(), 130);
    list.readOn();
    // The second call has to do nothing, or the remaining 30 rows could be read twice.
    list.readOn(); // it is being read
    ASSERT_TRUE(waitFor(130));
    EXPECT_EQ(names(list).first(), "Latest");

    // A reload changes only what is new, so that nothing jumps under the finger.
    QSignalSpy resets(&list, &QAbstractItemModel::modelReset);
    QSignalSpy inserted(&list, &QAbstractItemModel::rowsInserted);
    // The job to be removed is not among the newest, so the change touches both the top and the
    // middle of the list.
    const QUuid old = jobs::summaries(home.company.store, {.text = "Job 050"})->front().id;
    home.add("New");
    ASSERT_TRUE(jobs::remove(home.company.store, old));
    list.reload();
    ASSERT_TRUE(QTest::qWaitFor([&] { return names(list).first() == "New"; }));
    EXPECT_FALSE(names(list).contains("Job 050"));
    EXPECT_EQ(inserted.size(), 1);
    EXPECT_EQ(resets.size(), 0);

    list.sort(JobListModel::Name);
    ASSERT_TRUE(QTest::qWaitFor([&] { return names(list).first() == "Job 000"; }));
    EXPECT_TRUE(list.isAscending());
    // Sorting by the same column again turns the order round: "New" comes after "Latest" and
    // "Latest" after any "Job".
    list.sort(JobListModel::Name);
    ASSERT_TRUE(QTest::qWaitFor([&] { return names(list).first() == "New"; }));

    list.setSearch("0");
    list.setSearch("odd"); // the answer to the first search is dropped
    ASSERT_TRUE(waitFor(65));
    // The total ignores the search: 130 jobs, less the removed one, plus "New".
    EXPECT_EQ(list.total(), 130);
    list.setSearch("nothing");
    ASSERT_TRUE(QTest::qWaitFor([&] { return list.isEmpty(); }));
}

// Creates a job once by touch, with only a reference, and once by keyboard, with only a name.
// Either is enough, and each job starts with one page.
TEST(HomePage, CreatesAJob)
{
    for (const bool byTouch : {false, true}) {
        SCOPED_TRACE(byTouch ? "touch" : "keyboard");
        HomeWindow home;
        home.show();
        Ui ui = home.ui();
        ASSERT_TRUE(ui.item("noJobs"));
        if (byTouch) {
            ui.tap("newJob");
            ASSERT_TRUE(ui.item("jobName"));
            ui.tap("jobReference");
            ui.type("A-119");
            ui.tap("jobCalibrated");
            ui.tap("confirm");
        } else {
            ui.click("newJob");
            ASSERT_TRUE(ui.item("jobName"));
            ui.key(Qt::Key_Return); // refused: a job needs a name or a reference
            // Nothing was clicked inside the dialog, so this also relies on the name field having
            // the focus.
            ui.type("Kitchen");
            ui.key(Qt::Key_Escape); // refused, too: only the button gives up what was typed
            ui.key(Qt::Key_Return);
        }
        ASSERT_TRUE(home.waitForJob());
        const auto job = jobs::load(home.company.store, QUuid(home.shell.jobId()));
        ASSERT_TRUE(job);
        EXPECT_EQ(job->job.name, byTouch ? "" : "Kitchen");
        EXPECT_EQ(job->job.reference, byTouch ? "A-119" : "");
        EXPECT_EQ(job->job.jobStatusId, 1); // the first one by display order
        EXPECT_EQ(job->job.edgeStyleSetId, home.company.stylesId);
        ASSERT_EQ(job->drawings.size(), 1);
        // Only the touch run taps jobCalibrated, and that tap makes the first page a
        // non-calibrated one.
        EXPECT_EQ(job->drawings[0].isNonCalibratedDrawing, byTouch);

        home.shell.showHome();
        ASSERT_TRUE(ui.item("jobRow0"));
        EXPECT_EQ(jobs::summaries(home.company.store)->front().drawingCount, 1);
    }
}

TEST(HomePage, ANewJobIsAskedForAlsoWhenItsDialogIsNotThereYet)
{
    HomeWindow home;
    bool isAsked = false;
    // Runs as soon as a window gets the focus, so the request comes during show. The focus can
    // also go to no window, hence the check, and the exchange lets only the first change ask.
    const auto ask = [&](QWindow *window) {
        if (window && !std::exchange(isAsked, true))
            Ui(qobject_cast<QQuickWindow *>(window))
                .item("HomePage", 0)
                ->property("home")
                .value<HomePage *>()
                ->createJob("File");
    };
    const auto asking = QObject::connect(qGuiApp, &QGuiApplication::focusWindowChanged, ask);
    home.show();
    EXPECT_TRUE(home.ui().item("jobName"));
    EXPECT_TRUE(isAsked);
    // The lambda refers to a local variable, so it has to be disconnected before the test ends.
    QObject::disconnect(asking);
}

// The database may be busy for a while, and the user open another job meanwhile.
TEST(HomePage, ANewJobIsAskedForOnThisPageOnly)
{
    // A job is opened right after a new one was asked for. The dialog has to close instead of
    // appearing over that job, and has to open normally once the user is back.
    HomeWindow home;
    home.show();
    auto *page = home.ui().item("HomePage")->property("home").value<HomePage *>();
    QSignalSpy closed(page->dialog(), &JobDialog::closed);
    page->createJob("Show");
    home.shell.openJob("a job");
    EXPECT_TRUE(QTest::qWaitFor([&] { return closed.count() > 0; }));
    home.shell.showHome();
    home.ui().tap("newJob");
    EXPECT_TRUE(home.ui().item("jobName"));
}

// With the letter "r" alone the store refuses the new job. The dialog shows why and keeps what was
// typed, and nothing is stored.
TEST(HomePage, ARefusedJobStaysInTheDialog)
{
    HomeWindow home("r");
    home.show();
    Ui ui = home.ui();
    ui.click("newJob");
    ASSERT_TRUE(ui.item("jobName"));
    ui.type("Kitchen");
    ui.click("confirm");
    QQuickItem *error = ui.item("dialogError");
    ASSERT_TRUE(error);
    EXPECT_EQ(error->property("text"), "You don't have permission to do this");
    EXPECT_EQ(ui.item("jobName")->property("text"), "Kitchen");
    EXPECT_EQ(home.shell.page(), "home");
    EXPECT_EQ(*jobs::queryCount(home.company.store), 0);
    ui.click("cancel");
    EXPECT_TRUE(ui.waitGone("jobName"));
}

// The company's only status is a default one, which does not let a job be created. The dialog has
// to say so at once: the signals are counted without waiting.
TEST(HomePage, ANewJobNeedsAnActiveStatus)
{
    HomeWindow home;
    // The user's state is copied and the copy put in its place, so whoever holds the former state
    // sees no change.
    const auto user = std::make_shared<UserState>(*home.services.store.user);
    const auto company = std::make_shared<CompanyBootstrap>();
    company->jobStatuses = {JobStatus()};
    user->company = company;
    home.services.store.user = user;
    JobDialog dialog(home.services);
    const QSignalSpy opened(&dialog, &JobDialog::opened), refused(&dialog, &JobDialog::notOpened);
    dialog.create();
    EXPECT_EQ(opened.size(), 0);
    EXPECT_EQ(refused.size(), 1);
}

// Changes only the name and expects the reference and the style set to survive, although the set
// is no longer among those to choose from.
TEST(HomePage, EditingKeepsWhatIsNotChosen)
{
    HomeWindow home;
    const QUuid id = home.add("Kitchen", "A-104");
    // The company's own sets are gone; the job keeps the one that it has.
    auto user = std::make_shared<UserState>(*home.company.store.user);
    user->edgeStyleSets.clear();
    home.services.store.user = user;
    home.shell.setCloudConnected(true); // else a toast slides over the menu
    home.show();
    Ui ui = home.ui();
    ui.click("jobMenu0");
    ui.click("editJob");
    ASSERT_TRUE(ui.item("jobName"));
    EXPECT_TRUE(HeldJob::isAny(home.company.store.db)); // no synchronisation changes it meanwhile
    ui.click("jobName");
    // The click may put the cursor anywhere in the name; End makes sure that the text is added
    // behind it.
    ui.key(Qt::Key_End);
    ui.type(" and pantry");
    ui.click("confirm");
    ASSERT_TRUE(ui.item("job:Kitchen and pantry"));
    // The hold lasts as long as the dialog and has to end with it, or the job would stay held.
    EXPECT_FALSE(HeldJob::isAny(home.company.store.db));
    const auto job = jobs::get(home.company.store, id);
    EXPECT_EQ(job->reference, "A-104");
    EXPECT_EQ(job->edgeStyleSetId, home.company.stylesId);
}

// The job is stored without a drawing, and opening it adds the first.
TEST(HomePage, AJobWithoutPagesGetsOneWhenItOpens)
{
    HomeWindow home;
    const QUuid id = home.add("Kitchen");
    home.show();
    home.ui().tap("job:Kitchen");
    ASSERT_TRUE(home.waitForJob());
    EXPECT_EQ(QUuid(home.shell.jobId()), id);
    EXPECT_EQ(*drawings::queryCount(home.company.store, id), 1);
}

// Who nests and saws has a job open for long: he has to hear of what the office changes.
TEST(HomePage, SynchronizationGoesOnWhileAJobIsOpen)
{
    // The job's id names no stored job; it is enough that the shell leaves the home page.
    // Synchronisation has to start after sleep, when the cloud returns and by the timer.
    HomeWindow home;
    home.shell.setCloudConnected(true);
    home.show();
    auto *page = home.ui().item("HomePage")->property("home").value<HomePage *>();
    home.shell.openJob("a job");
    QSignalSpy syncs(&home.shell, &Shell::sync);
    // Resuming must not synchronise at once, but has to within six seconds.
    emit home.shell.resuming();
    EXPECT_TRUE(syncs.isEmpty()) << "the network may not be back yet";
    EXPECT_TRUE(syncs.wait(6000)) << "after sleep";

    syncs.clear();
    page->toasts()->clear();
    home.shell.setCloudConnected(false);
    EXPECT_EQ(page->toasts()->rowCount(), 0) << "nobody sees this page";
    home.shell.setCloudConnected(true);
    EXPECT_EQ(syncs.size(), 1) << "the cloud is back";

    syncs.clear();
    // Shortens the page's timer so that the regular synchronisation comes within the spy's waiting
    // time.
    page->findChild<QTimer *>()->setInterval(1); // not half an hour
    EXPECT_TRUE(syncs.wait());
}

// Both views are dropped before the window is shown, so reading the jobs fails and the page offers
// to fetch the data again. The click has to ask the shell for it exactly once.
TEST(HomePage, ADamagedDatabaseCanBeFetchedAnew)
{
    HomeWindow home;
    ASSERT_TRUE(home.company.db.execute("drop view temp.job_summary; drop view main.job_summary"));
    home.show();
    QSignalSpy wanted(&home.shell, &Shell::resetData);
    home.ui().click("fetchAgain");
    EXPECT_EQ(wanted.size(), 1);
}

// A home window with two files in the company's folder: a single page and a job without pages. The
// paths are set by their initialisers after the base has made the folder and before the
// constructor's body writes the files.
class OpenedFiles : public HomeWindow
{
public:
    explicit OpenedFiles(const QByteArray &letters = "crud")
        : HomeWindow(letters)
    {
        EXPECT_TRUE(writeFile(page, R"({"name":"Bar","drawingEntity":{"name":"Bar","elements":[]}})"));
        EXPECT_TRUE(
            writeFile(job, R"({"fileVersion":"2.0.0.0","name":"Smith","jobStatusId":1,"documents":[]})"));
    }
    void showPage() // as in the program, where the window is there before the page
    {
        open("HomePage", {1280, 800});
        shell.showHome();
    }
    QString page = company.folder.filePath("bar.kvd"), job = company.folder.filePath("smith.kvdc");
};

// Files opened before the page exists become jobs once it is shown. Later ones become jobs at
// once, but open only if the user is neither in a dialog nor gone to another job.
TEST(HomePage, FilesThatWaitedBecomeJobs)
{
    OpenedFiles home;
    // Keeps the welcome from coming between the questions.
    home.settings.general.set("ShowNotWelcomeMessage", true);
    // Two files that can be read, one that does not exist and one of an unknown kind. The last is
    // asked about first, the missing one in a second question, and two jobs result.
    home.shell.openFiles({home.page, home.job, "/gone.trovip", "notes.txt"});
    home.showPage();
    ASSERT_TRUE(home.ui().item("question"));
    EXPECT_EQ(home.ui().item("question")->property("text"), "notes.txt")
        << "a toast would lie below the next one";
    home.ui().click("confirm");
    ASSERT_TRUE(home.ui().waitGone("question"));
    home.ui().click("confirm"); // the one that could not be read is named
    ASSERT_TRUE(home.waitForJob()) << "the pages are shown";
    const auto made = jobs::load(home.company.store, QUuid(home.shell.jobId()));
    EXPECT_EQ(made->drawings.size(), 1u);
    // The job made from the single page is the one that opens, not Smith, which came as a job of
    // its own.
    EXPECT_EQ(made->job.description, "Added bar.kvd");
    EXPECT_EQ(*jobs::queryCount(home.company.store), 2);
    EXPECT_TRUE(home.shell.takeFiles().isEmpty());

    home.shell.showHome();
    home.ui().click("newJob");
    ASSERT_TRUE(home.ui().item("jobName"));
    home.shell.openFiles({home.page});
    EXPECT_TRUE(QTest::qWaitFor([&] { return *jobs::queryCount(home.company.store) == 3; }));
    // Gives a wrong change of page the time to happen; without the wait the check would pass too
    // early.
    QTest::qWait(100);
    EXPECT_EQ(home.shell.page(), "home") << "the user is busy";
    home.ui().click("cancel");
    EXPECT_TRUE(home.waitForJob());

    home.shell.showHome();
    home.shell.openFiles({home.page});
    home.shell.openJob("another job"); // before they are read
    EXPECT_TRUE(QTest::qWaitFor([&] { return *jobs::queryCount(home.company.store) == 4; }));
    QTest::qWait(100);
    home.shell.showHome();
    QTest::qWait(100);
    EXPECT_EQ(home.shell.page(), "home") << "the new one waits in the list";
}

// Without the right to create, the file gives a toast that stays until it is closed, and no job is
// stored.
TEST(HomePage, WhoMayCreateNoJobsIsTold)
{
    OpenedFiles home("r");
    home.show();
    home.shell.openFiles({home.page});
    EXPECT_TRUE(home.ui().item("closeToast"));
    EXPECT_EQ(*jobs::queryCount(home.company.store), 0);
}

// A newer version first, then the welcome. When a job is opened before, they wait until the user is back.
TEST(HomePage, TellsNewsOneAfterTheOther)
{
    // The version is set for the whole program and is lower than the release added below, so that
    // one counts as newer.
    QCoreApplication::setApplicationVersion("1.0.0");
    HomeWindow home;
    home.settings.general.set("ShowNotWelcomeMessage", false);
    auto system = std::make_shared<SystemBootstrap>(*home.services.store.system);
    system->releases.append(SystemBootstrap::Release());
    system->releases.last().latestVersion = "9.9.9.9";
    system->releases.last().targetId = SystemBootstrap::TargetId;
    home.services.store.system = system;
    home.shell.setCloudConnected(true);
    const auto openJob = [&] { home.shell.openJob("a job"); }; // while the dialog is being made
    // Opens a job at the first change of the dialogs, and only then, so that the first attempt to
    // tell the news is interrupted.
    QObject::connect(&home.shell.dialogs, &Dialogs::changed, &home.shell, openJob, Qt::SingleShotConnection);
    home.show();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !home.shell.dialogs.isOpen(); }));
    EXPECT_FALSE(home.ui().has("releaseTitle"));
    home.shell.sendAndQuit();
    EXPECT_FALSE(QTest::qWaitFor([&] { return home.shell.dialogs.isOpen(); }, 50)) << "who leaves wants none";
    // Going to a job and back brings the news again: first the release, and the welcome once that
    // is closed.
    openJob();
    home.shell.showHome();
    ASSERT_TRUE(home.ui().item("releaseTitle"));
    home.ui().key(Qt::Key_Escape);
    EXPECT_TRUE(home.ui().item("htmlPage"));
}
