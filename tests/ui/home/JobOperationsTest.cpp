/*
 * Works the menus of the job rows by mouse, finger and keys, to delete, duplicate and export jobs.
 * JobsToManage stores two jobs, shows the home page and clears away the greeting; the tests then
 * find items by name and check the outcome in the database, the list or the toasts. The newest job
 * comes first, so Bath is row 0 and Kitchen row 1, and the numbers in names such as jobMenu1 rest
 * on that.
 */
#include "model/entities/LayoutEntity.h"
#include "shapes/Page.h"
#include "storage/Layouts.h"
#include "support/TouchPad.h"
#include "ui/designer/FileQuestion.h"
#include "ui/home/HomeWindow.h"

#include <QFile>
#include <QSemaphore>

using namespace vardel;

namespace {

class JobsToManage : public HomeWindow
{
public:
    // The letters are the rights of the user: with "cr" the entries to edit and delete a job are
    // disabled.
    explicit JobsToManage(const QByteArray &letters = "crud")
        : HomeWindow(letters)
    {
        // Each status grants everything on jobs, so what a menu offers depends on the letters
        // alone. This is done on copies, which replace the user before the page is shown.
        auto ofCompany = std::make_shared<CompanyBootstrap>(*services.store.user->company);
        for (JobStatus &status : ofCompany->jobStatuses)
            status.entityPermissions = {{int(EntityType::Job), "crud"}};
        auto user = std::make_shared<UserState>(*services.store.user);
        user->company = ofCompany;
        services.store.user = user;
        // Both jobs need different times. With equal ones the order of the rows would be open, and
        // jobMenu1 could belong to Bath.
        first = add("Kitchen", "A-1");
        QTest::qWait(2); // times are stored in milliseconds
        second = add("Bath", "A-2");
        settings.general.set("ShowNotWelcomeMessage", true);
        show();
        // Both greetings must have come before they are cleared, as a late one would cover a menu
        // in the middle of a test. It is an EXPECT because ASSERT returns, which a constructor
        // does not allow.
        EXPECT_TRUE(QTest::qWaitFor([this] { return page()->toasts()->rowCount() == 2; })) << "it greets";
        clearToasts();
    }
    void clearToasts() // which lie over the menus of the jobs
    {
        // Clearing the model is not enough: the items on the screen go a little later, and until
        // then they would catch clicks.
        page()->toasts()->clear();
        EXPECT_TRUE(ui().waitGone("closeToast"));
    }
    HomePage *page() { return ui().item("HomePage")->property("home").value<HomePage *>(); }
    bool isEnabled(const char *entry) { return ui().item(entry, 300)->isEnabled(); }
    bool waitForToast(const QString &title)
    {
        const Toasts &toasts = *page()->toasts();
        // Looks through all rows at each try, since other toasts may lie before the wanted one. It
        // gives false when the time runs out.
        return QTest::qWaitFor([&] {
            for (int row = 0; row < toasts.rowCount(); ++row)
                if (toasts.index(row).data(toasts.roleNames().key("title")) == title)
                    return true;
            return false;
        });
    }
    // Counts without regard to the status, so a job that is only marked as deleted would still be
    // counted.
    int rows() { return company.db.value("select count(*) from entity where type_id = 400")->toInt(); }

    QUuid first, second;
};

} // namespace

TEST(JobOperations, DeletesByKeysAloneAfterAQuestion)
{
    JobsToManage home;
    Ui ui = home.ui();
    ASSERT_TRUE(ui.item("job:Bath"));
    ui.item("jobs")->forceActiveFocus(Qt::TabFocusReason);
    ui.key(Qt::Key_Down); // Kitchen
    // The same keys twice: Escape at the question must keep the job, Return must delete it.
    for (const bool isMeant : {false, true}) {
        ui.key(Qt::Key_Menu);
        ASSERT_TRUE(ui.item("deleteJob"));
        // Up in a menu just opened goes to its last entry. Should another entry follow deleteJob,
        // these keys would choose that one.
        ui.key(Qt::Key_Up); // the last entry
        ui.key(Qt::Key_Return);
        ASSERT_TRUE(ui.item("confirm"));
        ui.key(isMeant ? Qt::Key_Return : Qt::Key_Escape);
        ASSERT_TRUE(ui.waitGone("confirm"));
        const JobListModel &list = *home.page()->jobs();
        // When the question was declined the wait is meant to run out, so it is kept to 100 ms;
        // the real deletion gets up to 3 seconds.
        EXPECT_EQ(QTest::qWaitFor([&] { return list.rowCount() == 1; }, isMeant ? 3000 : 100), isMeant);
    }
    // The row stays in the database and only its status changes.
    EXPECT_EQ(jobs::get(home.company.store, home.first)->status, EntityStatus::Deleted);
}

TEST(JobOperations, ACopyIsStoredWhenItIsConfirmed)
{
    JobsToManage home;
    Ui ui = home.ui();
    const auto duplicate = [&] {
        ui.click("jobMenu1");
        ui.click("duplicateJob");
        ASSERT_TRUE(ui.item("jobName"));
        EXPECT_EQ(ui.item("jobName")->property("text"), "Kitchen");
        EXPECT_FALSE(ui.has("jobCalibrated"));
        EXPECT_EQ(home.rows(), 2);
    };
    // While the dialog is open and after it is cancelled there are still two rows, so the copy
    // exists only in the dialog until then.
    duplicate();
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("jobName"));
    EXPECT_EQ(home.rows(), 2);

    // The search leaves Kitchen alone in the list, which makes it row 0. A copy with the reference
    // B-7 does not match the search, hence the toast that it was added but is not shown.
    home.page()->jobs()->setSearch("A-1");
    ASSERT_TRUE(ui.waitGone("job:Bath"));
    ui.click("jobMenu0");
    ui.click("duplicateJob");
    ui.tap("jobReference");
    // Selects the old reference, so that typing replaces it.
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.type("B-7");
    ui.click("confirm");
    EXPECT_TRUE(home.waitForToast("Added, but not in this list"));
    EXPECT_EQ(home.rows(), 3);
    EXPECT_EQ(home.shell.page(), "home");
    const auto copy = jobs::summaries(home.company.store, {.text = "B-7"});
    ASSERT_EQ(copy->size(), 1u);
    EXPECT_EQ(copy->front().name, "Kitchen");
}

TEST(JobOperations, AMenuOffersWhatTheUserMayDo)
{
    for (const QByteArray letters : {"crud", "cr"}) {
        SCOPED_TRACE(letters.toStdString());
        JobsToManage home(letters);
        const bool mayAll = letters == "crud";
        const QPoint row = home.ui().settled("jobRow0");
        // One round opens the menu by a right click, the other by a long press. In both the page
        // must still be home at the end, as the press may not open the job too.
        if (mayAll)
            QTest::mouseClick(home.window.get(), Qt::RightButton, {}, row);
        else
            home.ui().hold(row, 1000);
        EXPECT_TRUE(home.isEnabled("duplicateJob"));
        EXPECT_TRUE(home.isEnabled("exportJob"));
        EXPECT_EQ(home.isEnabled("editJob"), mayAll);
        EXPECT_EQ(home.isEnabled("deleteJob"), mayAll);
        EXPECT_EQ(home.shell.page(), "home");
    }
}

TEST(JobOperations, AClickThatCountsAsAFingerOnATouchPadDoesOneThing)
{
    JobsToManage home;
    Ui ui = home.ui();
    const QPoint row = ui.settled("jobRow0");
    // The right button must open the menu without opening the job; the plain click further down
    // must do the reverse.
    useTouchPad(home.window.get(), {row}, Qt::RightButton);
    ASSERT_TRUE(ui.item("editJob"));
    EXPECT_EQ(home.shell.page(), "home");
    ui.key(Qt::Key_Escape);
    ASSERT_TRUE(ui.waitGone("editJob"));
    useTouchPad(home.window.get(), {row});
    EXPECT_FALSE(ui.has("editJob"));
    EXPECT_TRUE(home.waitForJob());
}

TEST(JobOperations, MenusCloseWhenAnotherPageComes)
{
    JobsToManage home;
    Ui ui = home.ui();
    QQuickItem *page = ui.item("HomePage");
    for (const auto &[menu, entry] : {std::pair("jobMenu0", "deleteJob"), {"menuFile", "signOut"}}) {
        ui.click(menu);
        ASSERT_TRUE(ui.item(entry));
        // Hiding the page has to close the menu by itself. The page is shown again for the next
        // round.
        page->setVisible(false);
        EXPECT_TRUE(ui.waitGone(entry));
        page->setVisible(true);
    }
}

TEST(JobOperations, ExportsAJobOrTellsWhyNot)
{
    JobsToManage home;
    Ui ui = home.ui();
    const auto piece = std::make_shared<SlabShapeElement>();
    piece->unfinishedOutline = rectangle(0, 0, 60, 60);
    // No drawing of the job has this random id, which is what brings up the question about deleted
    // pages.
    piece->jobDrawingUuid = QUuid::createUuid(); // of a page that was deleted
    LayoutEntity layout;
    layout.addSlab(std::make_shared<SlabElement>());
    layout.slabs[0]->assignShapeToSlab(piece);
    ASSERT_TRUE(layouts::create(home.company.store, *jobs::get(home.company.store, home.first), layout));
    // The second path lies in a folder that does not exist, so writing fails there after the same
    // question and the same suggested name.
    const QString file = home.company.folder.filePath("out.zip"), nowhere = "/nowhere/out.zip";
    for (const QString &path : {file, nowhere}) {
        // Toasts left from the first round could otherwise cover the menu or be taken for those of
        // the second.
        home.clearToasts();
        ui.click("jobMenu1");
        ui.click("exportJob");
        ASSERT_TRUE(ui.item("question"));
        EXPECT_TRUE(ui.item("question")->property("text").toString().contains("deleted pages"));
        ui.click("confirm");
        FileQuestion *question = home.waitForFileQuestion();
        ASSERT_TRUE(question);
        EXPECT_TRUE(question->name().endsWith("A-1.zip")) << question->name().toStdString();
        question->choose({QUrl::fromLocalFile(path)});
        EXPECT_TRUE(home.waitForToast(path == file ? "Zip Export" : "Kitchen was not saved"));
    }
    EXPECT_TRUE(QFile::exists(file));
}

TEST(JobOperations, WhoeverHasLeftThePageLearnsThatAnExportFailed)
{
    JobsToManage home;
    QString told;
    QObject::connect(&home.shell, &Shell::warned, [&told](const QString &title) { told = title; });
    home.page()->exportJob(home.first.toString());
    FileQuestion *question = home.waitForFileQuestion();
    ASSERT_TRUE(question);
    QSemaphore isLeft;
    // Each thread of the pool gets a task that waits at the semaphore, so the export cannot be
    // written until the window is gone.
    const int count = workers().maxThreadCount();
    for (int i = 0; i < count; ++i)
        workers().start([&isLeft] { isLeft.acquire(); });
    question->choose({QUrl::fromLocalFile("/nowhere/out.zip")});
    EXPECT_TRUE(home.waitForToast("Saving Kitchen"));
    // With the window goes the page that would show the toast, so the failure has to arrive
    // through the signal of the shell. Releasing one permit for each blocked task comes after
    // this; the other way round, the export might fail while the page is still there.
    home.window.reset();
    isLeft.release(count);
    EXPECT_TRUE(QTest::qWaitFor([&told] { return told == "Kitchen was not saved"; })) << told.toStdString();
}
