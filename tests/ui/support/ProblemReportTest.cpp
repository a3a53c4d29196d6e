/*
 * Follows a problem report from the form to the event in the store and the zip beside it. The
 * lists of choices are filled before the dialog opens. The test then completes the form, attaches
 * a file, lets one attempt to send fail and expects the next to leave exactly one event with what
 * was entered.
 */
#include "ui/support/ProblemReport.h"
#include "exchange/OutputFile.h"
#include "exchange/Zip.h"
#include "storage/Events.h"
#include "ui/home/HomeWindow.h"

#include <QFile>

using namespace vardel;

namespace {

// The cloud's lists of what a problem can be
class Reporting : public HomeWindow
{
public:
    Reporting()
    {
        // A copy is changed and put in place of the old one, which stays as it was for whoever
        // still holds it.
        auto system = std::make_shared<SystemBootstrap>(*services.store.system);
        Lookup first, second;
        first.name = "Fault";
        second.name = "Unheard of";
        // The lists get this entry first, yet it has the higher order, so the dialog must sort
        // them: place 1 is "Fault" and place 2 "Unheard of".
        second.displayOrder = 1;
        system->issueTypes = system->issueSeverities = system->issueWorkabilities = system->issueOccurrences
            = {second, first};
        services.store.system = system;
        show({1280, 1000});
        shell.showDialog("ReportIssueView");
    }
    void choose(const char *field, int place) { ui().item(field)->setProperty("currentIndex", place); }
    std::vector<Event> events() { return *events::query(company.store); }
};

} // namespace

TEST(ProblemReport, IsKeptWithItsFilesUntilTheCloudHasIt)
{
    Reporting home;
    Ui ui = home.ui();
    ASSERT_TRUE(ui.item("reportSummary"));
    const auto canSend = [&] { return ui.item("confirm", 100)->isEnabled(); };
    // Nine characters with the space, one too few. The "s" further down makes ten, and only then
    // can the report be sent.
    ui.type("Nine char");
    for (const char *field : {"reportType", "reportSeverity", "reportWorkaround", "reportFrequency"})
        home.choose(field, 2);
    EXPECT_FALSE(canSend());
    ui.type("s");
    EXPECT_TRUE(canSend());
    home.choose("reportSeverity", 0); // nothing
    EXPECT_FALSE(canSend());
    home.choose("reportSeverity", 1);

    const QString file = home.company.folder.filePath("log.txt");
    ASSERT_TRUE(writeFile(file, "x"));
    auto *report = home.window->findChild<ProblemReport *>();
    ASSERT_TRUE(report);
    ui.click("reportFiles");
    ui.click("attachFiles"); // from dialog to dialog
    FileQuestion *question = home.waitForFileQuestion();
    ASSERT_TRUE(question);
    question->choose({QUrl::fromLocalFile(file)});
    ASSERT_TRUE(ui.item("attached0"));
    // Closes only the upper dialog; the report below keeps its fields and the attached file.
    ui.key(Qt::Key_Escape);
    ASSERT_TRUE(ui.waitGone("attachFiles"));

    // Nothing can be written: what was typed stays.
    const QString issues = home.company.folder.filePath("issues");
    // A plain file at this path blocks the report from being written. Once it is removed, the same
    // button works without typing anything again.
    ASSERT_TRUE(writeFile(issues, "in the way"));
    ui.click("confirm");
    ASSERT_TRUE(ui.item("dialogError"));
    EXPECT_EQ(ui.item("reportSummary")->property("text"), "Nine chars");
    EXPECT_TRUE(home.events().empty());

    ASSERT_TRUE(QFile::remove(issues));
    ui.click("confirm");
    ASSERT_TRUE(ui.waitGone("reportSummary"));
    const auto events = home.events();
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].typeId, EventType::ClientSessionIssue);
    // The event names the choices by their text: place 2 for the type, place 1 for the severity.
    EXPECT_TRUE(events[0].detail.contains(R"("type":"Unheard of")")) << events[0].detail.constData();
    EXPECT_TRUE(events[0].detail.contains(R"("severity":"Fault")"));
    const ZipReader zip(home.company.folder.filePath(events[0].attachmentPath));
    QStringList names;
    for (int i = 0; i < zip.count(); ++i)
        names << zip.name(i);
    // Compared as a whole list, so one more entry in the zip or another order fails too.
    const QStringList expected{
        "Settings/AppSettings.json", "Settings/UserSettings.json", "Attachments/log.txt"};
    EXPECT_EQ(names, expected) << "and nothing else of this computer";
}
