/*
 * Drives the drop-in list through clicks, taps and keys, and compares what it shows with the
 * running command and the stored rows. Most tests start DropInAddCommand, which brings up the
 * list, then open the folder and act on a row. Rows are addressed by position, so a name such as
 * "dropIn1" means another thing after each change of folder, deletion or renaming. Reads, writes
 * and fading dialogs take time, hence the many waits before a result is compared. One test does
 * without the page and asks a DropInPalette of its own directly.
 */
#include "ui/templating/DropInPalette.h"

#include "session/DesignCommand.h"
#include "ui/templating/DropInLibrary.h"

using namespace vardel;

namespace {

class DropInPaletteTest : public DropInLibrary
{
protected:
    // Both are created after the base constructor has stored the folder. Inside it Apron is row 0
    // and Oval row 1.
    const DropinEntity apron = addDropIn("Apron"), oval = addDropIn("Oval");
};

TEST_F(DropInPaletteTest, AsksForADropInWhenThereIsNone)
{
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    open.ui().click("dropIn1"); // below the favourites
    EXPECT_TRUE(QTest::qWaitFor([this] { return shown("chosenDropIn") == "Apron"; }));
    // After this pause the next click begins anew and cannot count as the second half of a double
    // click.
    Ui::rest(2 * QGuiApplication::styleHints()->mouseDoubleClickInterval());
    // At the top, row 0 holds the favourites and row 1 the folder; once the folder is open, row 1
    // is Oval.
    open.ui().click("dropIn1");
    EXPECT_EQ(shown("chosenDropIn"), "Oval");
    open.ui().key(Qt::Key_Return); // the search still has the keyboard
    const auto command = open.page->running();
    EXPECT_TRUE(QTest::qWaitFor([&] { return command->getSetting<QUuid>("resourceId") == oval.id; }));
}

TEST_F(DropInPaletteTest, TakesADoubleTapForWhatItWas)
{
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    open.ui().click("dropIn1");
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("chosenDropIn") == "Apron"; }));
    // Oval now lies where the folder was tapped. The late second tap must not choose it, so Apron
    // stays chosen.
    open.ui().endDoubleTap(Ui::centre(open.ui().item("dropIn1")));
    EXPECT_EQ(shown("chosenDropIn"), "Apron");
    // One step up must reach the top, where this button goes away. A folder opened twice would
    // need a second step.
    open.ui().click("dropInsUp");
    EXPECT_TRUE(open.ui().waitGone("dropInsUp")) << "the folder was opened once";
    open.ui().click("dropIn1");
    ASSERT_TRUE(open.ui().item("star1"));

    Ui::rest(2 * QGuiApplication::styleHints()->mouseDoubleClickInterval());
    for (int taps = 0; taps < 2; ++taps)
        open.ui().tapAgain(Ui::centre(open.ui().item("star1")));
    // A write still under way could come after the check, so the workers finish first. Two quick
    // taps must leave Oval without a star, as it was.
    EXPECT_TRUE(open.waitForWorkers());
    EXPECT_FALSE(dropins::get(open.company.store, oval.id)->favorite);
}

TEST_F(DropInPaletteTest, TheCommandLetsGoOfADeletedOne)
{
    const auto command = open.page->session()->commands.createCommand("DropInAddCommand", true);
    open.ui().click("dropIn1");
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("chosenDropIn") == "Apron"; }));
    confirm("Use");
    ASSERT_TRUE(open.ui().waitGone("dropIns"));
    // The preview has to exist before the deletion, otherwise its absence at the end would prove
    // nothing.
    ASSERT_TRUE(QTest::qWaitFor([&] { return command->previewElement() != nullptr; }));
    open.ui().click("resourceId");
    open.ui().click("dropInMenu0");
    open.ui().click("deleteDropIn");
    confirm("Delete");
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("dropIn0") == "Oval"; }));
    ASSERT_TRUE(QTest::qWaitFor([this] { // takes nothing while the question fades
        open.ui().click("cancel");
        return open.ui().waitGone("dropIns", 200);
    }));
    // The list was left by "cancel", with no other drop-in chosen; even so the setting must not
    // keep the id of the deleted one.
    EXPECT_TRUE(QTest::qWaitFor([&] { return command->getSetting<QUuid>("resourceId").isNull(); }));
    EXPECT_FALSE(command->previewElement());
    EXPECT_EQ(shown("resourceId"), "");
}

TEST_F(DropInPaletteTest, IsWalkedByKeys)
{
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    Ui ui = open.ui();
    const QQuickItem *folder = ui.item("dropIn1");
    // The limit of ten keeps the loop from running forever if the folder never gets the focus.
    for (int i = 0; i < 10 && !folder->hasActiveFocus(); ++i)
        ui.key(Qt::Key_Tab);
    ui.key(Qt::Key_Return);
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("chosenDropIn") == "Apron"; }));
    ui.settled("dropIn1");
    ui.key(Qt::Key_Down);
    ui.key(Qt::Key_Return);
    EXPECT_EQ(shown("chosenDropIn"), "Oval");
    // The first Return chose the row, this one takes the chosen drop-in into the command.
    ui.key(Qt::Key_Return);
    const auto command = open.page->running();
    EXPECT_TRUE(QTest::qWaitFor([&] { return command->getSetting<QUuid>("resourceId") == oval.id; }));
}

TEST_F(DropInPaletteTest, ShowsWhatIsStored)
{
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    open.ui().click("dropIn1");
    open.ui().click("star1");
    // Reads the row anew at each call, so the waits below see a write as soon as it is stored.
    const auto now = [this] { return *dropins::get(open.company.store, oval.id); };
    EXPECT_TRUE(QTest::qWaitFor([&] { return now().favorite; }));

    open.ui().click("dropInMenu1");
    open.ui().click("renameDropIn");
    const QQuickItem *name = open.ui().item("dropInName");
    ASSERT_TRUE(name && QTest::qWaitFor([&] { return name->hasActiveFocus(); }));
    open.ui().type("Oval 40"); // in place of the old name
    EXPECT_TRUE(open.shell.dialogs.hasUnsaved());
    confirm("Save");
    EXPECT_TRUE(open.ui().waitGone("dropInName"));
    EXPECT_FALSE(open.shell.dialogs.hasUnsaved());
    EXPECT_TRUE(QTest::qWaitFor([&] { return now().name == "Oval 40"; }));
    EXPECT_TRUE(QTest::qWaitFor([this] { return shown("dropIn1") == "Oval 40"; }));

    open.ui().click("dropInMenu0");
    open.ui().click("deleteDropIn");
    confirm("Delete");
    // With Apron gone, the renamed one moves up from row 1 to row 0.
    EXPECT_TRUE(QTest::qWaitFor([this] { return shown("dropIn0") == "Oval 40"; }));
    EXPECT_EQ(shown("chosenDropIn"), "") << "the deleted one was chosen";

    EXPECT_TRUE(QTest::qWaitFor([this] {
        open.ui().click("dropInsUp"); // takes nothing while the question fades
        return open.ui().waitGone("dropInsUp", 200);
    }));
    open.ui().click("dropIn0"); // the favourites
    EXPECT_TRUE(QTest::qWaitFor([this] { return shown("chosenDropIn") == "Oval 40"; }));
    open.ui().click("cancel");
    EXPECT_TRUE(open.ui().waitGone("searchDropIns"));
}

// The owner's next version must find its row unchanged, and leave the star where it is.
TEST_F(DropInPaletteTest, KeepsAStarOnWhatAnotherCompanyShares)
{
    const QUuid owner = QUuid::createUuid(), folder = QUuid::createUuid(), sink = QUuid::createUuid();
    // The first row names only the owner, the second ties this company to that folder.
    open.company.insert(1201, folder, {owner}, "{}");
    open.company.insert(1, QUuid::createUuid(), {open.company.companyId, folder}, R"({"capabilities":[1]})");
    // Replaces the row under the same id, as a new version would. Only the name differs between
    // the two arrivals.
    const auto arrive = [&](const QString &name) { // with the star of its owner
        EXPECT_TRUE(open.company.db.execute("delete from entity where id = @Id", {{"@Id", sink}}));
        DropinEntity dropIn = apron;
        dropIn.name = name;
        dropIn.favorite = true;
        open.company.insert(403, sink, {owner, folder}, dropIn.attributes());
    };
    arrive("Basin");
    open.company.signIn(); // with the rights on what is shared
    open.services.store.user = open.company.store.user;

    Toasts toasts;
    DropInPalette palette(SessionContext::openNewJob(open.services), toasts);
    // Gives the name, with " *" behind a favourite, or "nothing" for a row past the end. It first
    // waits for the reading to end, because the rows may still be the former ones.
    const auto listed = [&](int row) {
        EXPECT_TRUE(QTest::qWaitFor([&] { return !palette.property("isReading").toBool(); }));
        const QModelIndex index = palette.index(row);
        return palette.count() <= row ? "nothing"
                                      : palette.data(index, DropInList::Name).toString().toStdString()
                + (palette.data(index, DropInList::IsFavorite).toBool() ? " *" : "");
    };
    palette.open();
    // The shared folder was inserted with "{}", so its name is empty. Row 0 is the favourites.
    ASSERT_EQ(listed(1), ""); // before the company's own folder
    palette.activate(1);
    // No star is shown here although the arrived row has favorite set: that one is its owner's.
    ASSERT_EQ(listed(0), "Basin");
    palette.star(0, {});
    EXPECT_EQ(listed(0), "Basin *");
    EXPECT_FALSE(dropins::get(open.company.store, sink)->isDirty());

    arrive("Basin 2");
    palette.goUp();
    ASSERT_EQ(listed(0), "Favorites *");
    palette.activate(0);
    // The star outlives the replaced row and its new name, as the id is the same.
    EXPECT_EQ(listed(0), "Basin 2 *");
    palette.star(0, {50, 50});
    // Among the favourites, taking the star away also takes the row away, and the list is empty.
    EXPECT_EQ(listed(0), "nothing");
}

TEST_F(DropInPaletteTest, ListsNamesAsPeopleLookForThem)
{
    addDropIn("Basin 10");
    addDropIn("basin 9");
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    open.ui().click("dropIn1");
    ASSERT_TRUE(open.ui().item("dropIn3"));
    // Case does not count and digits compare as numbers: 9 comes before 10, though the character
    // "1" sorts before "9". The rows are Apron, basin 9, Basin 10, Oval.
    EXPECT_EQ(shown("dropIn1"), "basin 9");
    EXPECT_EQ(shown("dropIn2"), "Basin 10");
}

TEST_F(DropInPaletteTest, StaysInItsPlaceWhenOneGoes)
{
    // Makes 32 rows: Apron is row 0, Basin n is row n and Oval is row 31, the last one, which is
    // deleted below.
    for (int i = 1; i <= 30; ++i)
        addDropIn(QString("Basin %1").arg(i));
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    open.ui().click("dropIn1");
    ASSERT_TRUE(open.ui().item("dropInMenu0"));
    QQuickItem *list = open.ui().item("dropIns");
    QMetaObject::invokeMethod(list, "positionViewAtEnd");
    open.ui().click("dropInMenu31");
    open.ui().click("deleteDropIn");
    confirm("Delete");
    ASSERT_TRUE(QTest::qWaitFor([&] { return list->property("count") == 31; }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->property("atYEnd").toBool(); }));

    ASSERT_TRUE(QTest::qWaitFor([&] { // takes nothing while the question fades
        open.ui().click("dropIn30");
        return shown("chosenDropIn") == "Basin 30";
    }));
    confirm("Use");
    ASSERT_TRUE(open.ui().waitGone("dropIns"));
    open.ui().click("resourceId");
    const QQuickItem *again = open.ui().item("dropIns"), *chosen = open.ui().item("dropIn30");
    ASSERT_TRUE(chosen);
    // The list is opened afresh here and must scroll down to row 30 by itself. The centre of the
    // row is mapped into the list to see whether it lies within.
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return again->contains(again->mapFromItem(chosen, chosen->boundingRect().center()));
    })) << "the chosen one is in sight";
}

// While the user answers, the list is read anew and another one may lie in its row.
TEST_F(DropInPaletteTest, ChangesTheOneThatWasMeant)
{
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    open.ui().click("dropIn1");
    open.ui().click("dropInMenu1");
    open.ui().click("deleteDropIn");
    ASSERT_TRUE(QTest::qWaitFor([this] { return shown("confirm") == "Delete"; }));
    // Sorts between the two, so row 1, for which the question was asked, is now Basin and Oval is
    // row 2. Deleting by row would hit the wrong one.
    addDropIn("Basin");
    auto *list = open.ui().item("dropIns")->property("model").value<DropInPalette *>();
    list->open();
    // The question may be answered only after the new row is in the list, else the rows would not
    // have shifted yet.
    ASSERT_TRUE(QTest::qWaitFor([&] { return list->count() == 3; }));
    open.ui().click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return list->count() == 2; }));
    EXPECT_EQ(shown("dropIn0"), "Apron");
    EXPECT_EQ(shown("dropIn1"), "Basin");
}

} // namespace
