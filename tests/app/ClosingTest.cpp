/*
 * Closes the window while a job with a fresh change is open and watches what happens until the
 * window is gone. The program first goes to its home page and synchronises, and hides the window
 * afterwards. The tests slow the cloud down to look into that interval: a second close, a cloud
 * that does not answer in time, and a user who goes on working.
 */
#include "app/Program.h"

#include "session/JobContext.h"
#include "session/SessionContext.h"

#include <QSignalSpy>

namespace vardel {

// The window is closed in a job in the evening: the office has its last changes at once.
class ClosingTest : public ProgramWithJob
{
protected:
    bool isOpen() { return app->window()->isVisible(); }
    void changeJobAndClose(const QByteArray &notes)
    {
        Shell &shell = app->shell();
        shell.openJob(job.id.toString());
        // The canvas must be there too, so that the window is closed from a job that is fully
        // open.
        ASSERT_TRUE(QTest::qWaitFor([&] { return shell.session && ui->has("canvas"); }));
        shell.session->job->entity.description = notes;
        shell.session->job->save();
        app->window()->close();
    }
    bool isSent(const QByteArray &notes)
    {
        return cloud.record(job.id.toString(QUuid::WithoutBraces)).contains(notes);
    }
};

TEST_F(ClosingTest, TheJobIsSentBeforeTheProgramEnds)
{
    // The delay keeps the synchronisation running while the second close arrives.
    cloud.disturb({.request = "sync", .delayMs = 100});
    changeJobAndClose("Gap");
    ASSERT_TRUE(isHome());
    app->window()->close(); // the second half of a double click
    EXPECT_TRUE(isOpen());
    EXPECT_TRUE(QTest::qWaitFor([&] { return !isOpen(); }));
    EXPECT_TRUE(isSent("Gap"));
}

TEST_F(ClosingTest, NobodyWaitsForLongForACloudThatHangs)
{
    // A minute is far longer than the five seconds that qWaitFor allows by default, so the window
    // has to go without the answer.
    cloud.disturb({.request = "sync", .delayMs = 60'000});
    changeJobAndClose("Gap");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !isOpen(); }));
}

TEST_F(ClosingTest, WhoGoesOnMeanwhileIsNotThrownOut)
{
    Shell &shell = app->shell();
    const struct {
        const char *what;
        std::function<void()> goOn;
    } cases[]
        = {{"opens a job", [&] { shell.openJob(job.id.toString()); }},
           {"opens a dialog", [&] { shell.showDialog("HelpDialog"); }},
           {"starts the program again", [&] { shell.openFiles({}); }}};
    cloud.disturb({.request = "sync", .delayMs = 100});
    const QSignalSpy quits(&shell, &Shell::quit);
    for (const auto &[what, goOn] : cases) {
        SCOPED_TRACE(what);
        changeJobAndClose(what);
        ASSERT_TRUE(isHome());
        goOn();
        // Once the work is done, a quit that was still pending would come; the short wait after it
        // lets such an event through.
        ASSERT_TRUE(isIdle());
        QTest::qWait(20);
        EXPECT_TRUE(quits.empty());
        // The dialog of the second case must not cover the home page in the next one.
        shell.dialogs.abandonAll();
        if (!isOn("home", 0))
            ui->click("home");
        ASSERT_TRUE(isHome());
    }

    changeJobAndClose("starts it again at once");
    shell.openFiles({});
    ASSERT_TRUE(isHome() && isIdle());
    QTest::qWait(20);
    EXPECT_TRUE(quits.empty());
    // Going on cancels only the closing it interrupted: a later one ends the program again.
    changeJobAndClose("has finished");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !isOpen(); })) << "that was long ago";
}

} // namespace vardel
