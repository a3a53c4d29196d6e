/*
 * Drives the settings, help and notice dialogs of a signed-in program through its window and then
 * checks the settings, jobs and signals behind them. Each test starts with begin(), which leaves
 * the program on its home page with the menus in place. From there choose() opens an entry, and
 * close() sends Escape and waits until the content has gone, so that the next dialog opens over a
 * clear page. Where clicks can't bring about a state, such as an unsent job or a new release, the
 * test writes it straight into the shell's services.
 */
#include "app/Program.h"

#include "model/bootstrap/SystemBootstrap.h"
#include "model/entities/JobEntity.h"
#include "storage/Jobs.h"
#include "ui/support/ProgramFacts.h"

namespace vardel {

class ProgramDialogs : public Program
{
protected:
    void begin()
    {
        QCoreApplication::setApplicationVersion("1.0.0");
        launch();
        signIn();
        ASSERT_TRUE(isHome());
        ASSERT_TRUE(ui->item("menuSettings"));
    }
    void choose(const QString &menu, const QString &entry)
    {
        ui->click(menu);
        ui->click(entry);
    }
    void close(const QString &content)
    {
        ui->key(Qt::Key_Escape);
        EXPECT_TRUE(ui->waitGone(content)) << content.toStdString();
    }
};

TEST_F(ProgramDialogs, SettingsCountAtOnceAndShowingThemStoresNothing)
{
    begin();
    AppSettings &settings = app->shell().services.settings;
    settings.cloud.set("daysToSynchronize", 40); // nothing that the list offers
    const QByteArray before = settings.content();
    choose("menuSettings", "openSettingsDialoggeneral");
    ASSERT_TRUE(ui->item("themeMode"));
    // Goes from tab 5 down to 0, so that the dialog ends on the tab whose controls are clicked
    // next.
    for (int tab = 5; tab >= 0; --tab) {
        ui->click("tab" + QString::number(tab));
        // Lets the event loop run, so that a control which writes its value back on appearing does
        // so before the comparison.
        QTest::qWait(50);
    }
    EXPECT_EQ(settings.content(), before);

    ui->click("themeMode");
    EXPECT_TRUE(app->shell().isDark());
    ui->click("jobPrefixReference");
    ui->type("A-");
    EXPECT_EQ(app->shell().services.userSettings.company.get<QString>("jobPrefixReference"), "A-");
    close("settingsTabs");
    choose("menuSettings", "openSettingsDialoglayout");
    ui->click("uxPreviewPopupLocation5");
    EXPECT_EQ(settings.designer.get<int>("uxPreviewPopupLocation"), 5);
    close("settingsTabs");
}

TEST_F(ProgramDialogs, SettingsTellOfUnsentJobsOnlyUntilTheyAreSent)
{
    begin();
    ASSERT_TRUE(hasJobs());
    const Store store = app->shell().services.store;
    JobEntity job = *jobs::get(store, jobs::summaries(store)->front().id);
    job.name = "Not sent yet";
    ASSERT_TRUE(jobs::update(store, job) && jobs::updateSummary(store, job.id));
    ProgramFacts facts;
    // Polls, because the count follows a change or a synchronisation only after some turns of the
    // event loop.
    const auto tells
        = [&](int unsent) { return QTest::qWaitFor([&] { return facts.property("unsentJobs") == unsent; }); };
    EXPECT_TRUE(tells(1));
    emit app->shell().sync();
    EXPECT_TRUE(tells(0));
}

TEST_F(ProgramDialogs, HelpAndNewsOpenFromEachPage)
{
    begin();
    // The element type is deduced from the first pair alone; the other entries are converted to
    // it.
    for (const auto &[entry, content] :
         {std::pair("openSupportDialog", "supportTabs"),
          {"openHelpDialog", "helpTabs"},
          {"openReleaseNotes", "htmlPage"},
          {"openAboutDialog", "aboutVersion"},
          {"openUpdateDialog", "noUpdate"}}) {
        choose("menuHelp", entry);
        ASSERT_TRUE(ui->item(content));
        close(content);
    }
    ui->click("notices");
    ASSERT_TRUE(ui->item("noNotices"));
    close("noNotices");
}

TEST_F(ProgramDialogs, NoticesShowAndARequiredVersionEndsTheProgramWhenRefused)
{
    begin();
    // Works on a copy of the system's record, which offer() then puts in the store as a whole.
    auto system = std::make_shared<SystemBootstrap>(*app->shell().services.store.system);
    system->releases.append(SystemBootstrap::Release());
    SystemBootstrap::Release &release = system->releases.last();
    release.title = "Summer";
    release.latestVersion = "9.9.9.9";
    release.minimumVersion = "9.0.0.0";
    release.url = "http://example.com"; // not safe: it is not opened
    release.targetId = SystemBootstrap::TargetId;
    system->appNotices = {SystemBootstrap::Notice()};
    system->appNotices.last().type = "Urgent";
    system->appNotices.last().activeTo = std::numeric_limits<qint64>::max();
    // The program fetches the system's record after signing in, at some time.
    const auto offer = [&] { app->shell().services.store.system = system; };
    offer();
    QObject::connect(&app->shell(), &Shell::noticesChanged, &app->shell(), offer);

    ui->click("notices");
    ASSERT_TRUE(ui->item("noticeIcon0"));
    EXPECT_EQ(ui->item("noticeIcon0")->property("name"), "error");
    close("noticeIcon0");
    choose("menuHelp", "openUpdateDialog");
    ASSERT_TRUE(ui->item("releaseTitle"));
    EXPECT_EQ(ui->item("releaseTitle")->property("text"), "Summer");
    // Kept for comparison: confirming must replace this text with another.
    const QString problem = ui->item("updateProblem")->property("text").toString();
    ui->click("confirm");
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return ui->item("updateProblem")->property("text").toString() != problem; }));
    EXPECT_FALSE(app->shell().services.settings.general.get<bool>("ShowNotWelcomeMessage"));
    // Created only now, so that it counts nothing but what Escape sets off.
    const QSignalSpy quits(&app->shell(), &Shell::quit);
    ui->key(Qt::Key_Escape);
    EXPECT_EQ(quits.size(), 1);
}

} // namespace vardel
