/*
 * Tests saving a page or an imported drawing as a drop-in, from the dialog to the rows in the
 * database and the command that then places it. The fixture prepares a page with four lines, the
 * tests open the dialog on the library and choose a folder or name, and afterwards compare the
 * store with the running command. Reading and writing go on in the background, so the dialog is
 * waited for before the store is read. Database triggers play the full disk. The last test asks
 * several dialogs whether they hold unsaved text.
 */
#include "ui/dropins/SaveDropIn.h"

#include "exchange/OutputFile.h"
#include "session/DesignCommand.h"
#include "ui/designer/FileQuestion.h"
#include "ui/templating/DropInLibrary.h"

using namespace vardel;

namespace {

// Starts with one saved page called "Bowl" that holds the four sides of a rectangle, so a count of
// 5 in the tests means that one line was added.
class SaveDropInTest : public DropInLibrary
{
protected:
    SaveDropInTest()
    {
        JobContext &job = *open.page->session()->job;
        DrawingEntity &page = job.createBlankDrawing()->entity;
        page.name = "Bowl";
        for (const ElementPtr &side : rectangle(50, 36))
            page.addElement(side);
        job.showDrawing(job.drawings().front());
        job.drawings().front()->save();
    }

    // Saves the page, in the library.
    void begin()
    {
        // Opens the dialog and enters the first row, which is the library. The folder's name may
        // appear before its content has been read, so both are waited for.
        static_cast<PageAction *>(open.page->action("dropInSavePage"))->trigger();
        open.ui().click("dropIn0");
        const auto *list = open.ui().item("dropIns")->property("model").value<DropInList *>();
        ASSERT_TRUE(QTest::qWaitFor(
            [&] { return shown("dropInFolder") == "Library" && !list->property("isReading").toBool(); }));
        // A click that follows too soon would make a double click with the one on the folder.
        Ui::rest(2 * QGuiApplication::styleHints()->mouseDoubleClickInterval()); // of the tap on the folder
    }
    void addFolder(const char *name)
    {
        open.ui().click("newFolderName");
        open.ui().type(name);
        open.ui().key(Qt::Key_Return);
    }
    std::vector<DropinFolderEntity> folders()
    {
        return *dropinFolders::query(open.company.store, library.id);
    }
    std::vector<DropinEntity> dropInsOf(QUuid folder) { return *dropins::query(open.company.store, folder); }
    // Gives the id of the drop-in being placed, or a null id while no such command runs, so that
    // it can be polled.
    QUuid placed() // by the running command
    {
        const auto command = open.page->running();
        return command && command->type() == "DropInAddCommand" ? command->getSetting<QUuid>("resourceId")
                                                                : QUuid();
    }
};

TEST_F(SaveDropInTest, ANewFolderTakesThePageWhichIsThenPlaced)
{
    // The page as it is, also when there was no room for its last line.
    ASSERT_TRUE(open.company.db.execute("create trigger full before update on entity when new.type_id = 401 "
                                        "begin select raise(abort, 'disk full'); end"));
    DrawingContext &page = *open.page->drawing();
    page.entity.addElement(std::make_shared<LineElement>(Point{0, 0}, Point{50, -36}));
    page.save();
    begin();
    EXPECT_EQ(shown("dropInName"), "Bowl (P1)");
    addFolder("Sinks");
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("dropInFolder") == "Sinks"; }));
    // The new folder was entered at once. Back in the library it is the first row, and the same
    // name is refused there; the count of one folder below shows that no second was made.
    open.ui().click("dropInsUp");
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("dropIn0") == "Sinks"; }));
    addFolder("Sinks");
    EXPECT_TRUE(QTest::qWaitFor([this] {
        return open.ui().shows("newFolderName", "There is already a folder “Sinks”");
    })) << "the same name again";
    open.ui().click("dropIn0");
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("dropInFolder") == "Sinks"; }));
    open.ui().click("confirm");
    EXPECT_TRUE(QTest::qWaitFor([this] { return !placed().isNull(); }));
    ASSERT_EQ(folders().size(), 1u);
    const auto saved = dropInsOf(folders().front().id);
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(saved.front().id, placed());
    EXPECT_EQ(saved.front().name, "Bowl (P1)");
    EXPECT_EQ(saved.front().dropInElement->elements()->size(), 5u);
    // The database must take changes again before the fixture is taken down.
    ASSERT_TRUE(open.company.db.execute("drop trigger full"));
}

TEST_F(SaveDropInTest, AFullDiskLeavesTheDialogOpenAndNoFolderBehind)
{
    // The folder can still be stored but the drop-in cannot, so the failure comes when a new
    // folder has already been made.
    ASSERT_TRUE(open.company.db.execute("create trigger full before insert on entity when new.type_id = 403 "
                                        "begin select raise(abort, 'disk full'); end"));
    begin();
    addFolder("Sinks");
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("dropInFolder") == "Sinks"; }));
    open.ui().click("confirm");
    const QQuickItem *name = open.ui().item("dropInName");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !name->property("error").toString().isEmpty(); }));
    EXPECT_EQ(shown("dropInName"), "Bowl (P1)");
    open.ui().click("cancel");
    EXPECT_TRUE(open.ui().waitGone("dropInName"));
    // Cancelling takes back the folder made in this dialog. Its row remains and is marked as
    // deleted, so front() still finds it.
    EXPECT_TRUE(QTest::qWaitFor([this] { return folders().front().isDeleted(); }));
    EXPECT_EQ(open.page->running(), nullptr);
}

TEST_F(SaveDropInTest, OneOfTheSameNameIsReplacedWhenTheUserSaysSo)
{
    DropinEntity old = addDropIn("Old bowl");
    // Marked as a favorite to show that replacing changes the content and leaves the rest of the
    // entry alone.
    old.favorite = true;
    ASSERT_TRUE(dropins::update(open.company.store, old));
    addDropIn("Oval");
    open.page->session()->job->drawings().front()->entity.addElement(
        std::make_shared<LineElement>(Point{0, 0}, Point{50, -36}));
    open.page->session()->job->drawings().front()->save();

    begin();
    open.ui().click("dropIn0"); // gives its name
    EXPECT_EQ(shown("dropInName"), "Old bowl");
    open.ui().click("confirm");
    confirm("Replace");
    // The old id stays in use, so there are still two drop-ins afterwards and not three.
    EXPECT_TRUE(QTest::qWaitFor([&] { return placed() == old.id; }));
    const auto stored = dropInsOf(library.id);
    ASSERT_EQ(stored.size(), 2u);
    EXPECT_EQ(stored.front().dropInElement->elements()->size(), 5u);
    EXPECT_TRUE(stored.front().favorite);
}

TEST_F(SaveDropInTest, AnImportedOneIsPlacedEvenWhenItIsNotSaved)
{
    const QString file = open.company.folder.filePath("sink.dxf");
    // DXF alternates a group code and its value: 8 is the layer, 10 and 20 the start, 11 and 21
    // the end. These are two lines, from (0, 0) to (20, 0) and on to (20, 10).
    ASSERT_TRUE(writeFile(
        file,
        "0\nSECTION\n2\nENTITIES\n0\nLINE\n8\n0\n10\n0\n20\n0\n11\n20\n21\n0\n"
        "0\nLINE\n8\n0\n10\n20\n20\n0\n11\n20\n21\n10\n0\nENDSEC\n0\nEOF\n"));
    static_cast<PageAction *>(open.page->action("dropInImportDxf"))->trigger();
    FileQuestion *question = open.waitForFileQuestion();
    ASSERT_TRUE(question);
    question->choose({QUrl::fromLocalFile(file)});
    ASSERT_TRUE(open.ui().item("styleFor0")); // of its layer
    open.ui().click("confirm");
    open.ui().click("unit1"); // inches
    open.ui().click("confirm");
    EXPECT_EQ(shown("dropInName"), "sink");
    // Declines the saving, not the import: the drawing must still be ready to place, though the
    // library stays empty.
    open.ui().click("cancel");
    const auto dropIn
        = [this] { return open.page->running() ? open.page->running()->previewElement() : nullptr; };
    ASSERT_TRUE(QTest::qWaitFor([&] { return dropIn() != nullptr; }));
    EXPECT_EQ(dropIn()->elements()->size(), 2u);
    // Two clicks place it once, and it counts as one element: four sides and one drop-in make 5,
    // then 6. The command goes on after each, with a preview for the next.
    for (int time = 1; time < 3; ++time) { // and once more
        open.page->running()->onPagePointClicked({float(time - 1) * 50, 0}); // a corner
        open.page->running()->onPagePointClicked({25, -10});
        EXPECT_EQ(open.page->drawing()->entity.countElements(), 4 + time);
        ASSERT_TRUE(dropIn());
    }
    EXPECT_TRUE(dropInsOf(library.id).empty());
}

TEST_F(SaveDropInTest, WhatIsTypedThereOrInOtherDialogsGoesWithTheWindowOnlyAfterAQuestion)
{
    Ui ui = open.ui();
    const Dialogs &dialogs = open.shell.dialogs;
    // An opener is the name of an action of the page or, where there is no such action, of a
    // dialog of the shell. In the cases marked false, typed text is not held back for a button, so
    // there is nothing to lose.
    const struct {
        const char *opener, *field;
        bool waits = true; // for the button of its dialog
    } cases[] = {
        {"dropInSavePage", "dropInName"},           {"jobProperties", "jobDescription"},
        {"ReportIssueView", "reportSummary"},       {"insertFromJob", "searchJobs", false},
        {"SettingsDialog", "jobPrefixName", false},
    };
    for (const auto &[opener, field, waits] : cases) {
        if (auto *action = static_cast<PageAction *>(open.page->action(opener)))
            action->trigger();
        else
            open.shell.showDialog(opener);
        ui.click(field);
        EXPECT_FALSE(dialogs.hasUnsaved()) << field;
        ui.type("x");
        EXPECT_EQ(dialogs.hasUnsaved(), waits) << field;
        // Taking the letter back must end the unsaved state: what counts is the difference from
        // the text at the start, not that a key was pressed.
        ui.key(Qt::Key_Backspace);
        EXPECT_FALSE(dialogs.hasUnsaved()) << field << " is as it was";
        ui.click("cancel");
        ASSERT_TRUE(ui.waitGone(field));
    }
}

} // namespace
