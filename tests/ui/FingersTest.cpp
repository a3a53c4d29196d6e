/*
 * Sends touches, pen strokes and keys to the home window and to an opened page, then checks which
 * item took them and what they changed. The first three tests build a HomeWindow with jobs of
 * their own, the others work on `open` from their fixture. Ui numbers the fingers, so that one can
 * stay down while another taps. Their places are static in Ui and outlast a test, so a finger that
 * is pressed has to be lifted before the test ends.
 */
#include "session/DesignCommand.h"
#include "storage/Dropins.h"
#include "support/Pen.h"
#include "ui/designer/DrawingCanvas.h"
#include "ui/home/HomeWindow.h"
#include "ui/templating/DropInLibrary.h"

using namespace vardel;

// What people do with their fingers all day: they rest, overlap, tremble and come too soon.

TEST(Fingers, AThumbThatRestsHoldsUpNoDialog)
{
    HomeWindow home;
    home.add("Kitchen");
    home.show();
    Ui ui = home.ui();
    ASSERT_TRUE(ui.item("jobRow0"));
    const QPoint thumb = ui.settled("jobRow0");
    ui.tap("newJob");
    ASSERT_TRUE(ui.item("jobName"));
    ui.press(thumb, 1);
    ui.press("cancel");
    ui.lift();
    // Finger 1 is still down here: the dialog has to close without waiting for it.
    EXPECT_TRUE(ui.waitGone("jobName"));
    ui.lift(1);
    EXPECT_FALSE(home.shell.dialogs.isOpen());
    EXPECT_EQ(home.shell.page(), "home") << "the job below was not tapped";
}

TEST(Fingers, TheMenuOfAHeldJobComesWhereTheFingerIs)
{
    HomeWindow home;
    home.add("Kitchen");
    home.show();
    Ui ui = home.ui();
    ASSERT_TRUE(ui.item("jobRow0"));
    // Far left of the row's centre, so that a menu placed by the row and not by the finger would
    // be noticed.
    const QPoint finger = ui.settled("jobRow0") - QPoint(300, 0);
    ui.hold(finger, 900);
    ASSERT_TRUE(ui.item("editJob"));
    ui.settled("editJob");
    const QQuickItem *first = ui.item("editJob");
    // The first entry's corner has to be less than 60 pixels away: (30, 40) gives 50 and passes,
    // (50, 50) gives about 71 and fails.
    const QPointF corner = first->mapToScene({0, 0}) - finger;
    EXPECT_LT(std::hypot(corner.x(), corner.y()), 60) << corner.x() << ' ' << corner.y();

    Pen pen(home.window.get()); // held, or with a button on its side
    for (const auto &[button, ms] :
         {std::pair(Qt::LeftButton, 900), {Qt::MiddleButton, 0}, {Qt::RightButton, 0}}) {
        // Closes the menu of the round before, or the check below would find that one.
        ui.key(Qt::Key_Escape);
        ASSERT_TRUE(ui.waitGone("editJob"));
        pen.press(finger, 0.5, button);
        Ui::rest(ms);
        pen.lift();
        EXPECT_TRUE(ui.item("editJob")) << button;
    }
    EXPECT_EQ(home.shell.page(), "home") << "the job was not opened";
}

TEST(Fingers, ATapStopsTheListOfJobsAndTheNextOneOpensAJob)
{
    HomeWindow home;
    for (int i = 0; i < 70; ++i)
        home.add(QString("Job %1").arg(i));
    home.show();
    Ui ui = home.ui();
    ASSERT_TRUE(ui.item("jobRow5"));
    const QPoint at = ui.settled("jobRow5");
    const QQuickItem *list = ui.item("jobs");
    ASSERT_TRUE(ui.glide("jobRow5", {0, -200}));
    ui.tap(at);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !list->property("moving").toBool(); }));
    EXPECT_EQ(home.shell.page(), "home");
    // tap() first waits 65 ms if the last tap near here was that recent, so this is a second
    // single tap and no double one.
    ui.tap(at);
    EXPECT_TRUE(home.waitForJob());
}

class FingersOnAPage : public DropInLibrary
{
protected:
    void addPage()
    {
        open.ui().tap("pageSelector");
        open.ui().tap("addBlankPage");
        ASSERT_TRUE(open.ui().waitGone("addBlankPage"));
    }
};

TEST_F(FingersOnAPage, KeysCountInTheOrderInWhichTheyArePressed)
{
    Ui ui = open.ui();
    open.settings.general.set("uomMode", int(UnitType::Inches));
    open.page->session()->commands.createCommand("DrawRectangleCommand", true);
    ui.tap("height");
    ui.tap("keyClear");
    ui.tap("key1");
    // Finger 0 goes down first but up last. Keys counted on release would give 164 instead of 146.
    ui.press("key4");
    ui.press("key6", 1);
    ui.lift(1);
    ui.lift();
    ui.tap("keyEnter");
    EXPECT_TRUE(ui.waitGone("keyEnter"));
    EXPECT_EQ(ui.item("height")->property("text"), "146\"");
}

TEST_F(FingersOnAPage, TwoStarsInARowAreSetAndNoTipAppears)
{
    const QUuid ids[] = {addDropIn("Apron").id, addDropIn("Oval").id};
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    Ui ui = open.ui();
    ui.tap("dropIn1"); // below the favourites
    for (const char *star : {"star0", "star1"}) {
        ui.tap(star);
        EXPECT_FALSE(ui.item(star)->property("hovered").toBool()) << "a tip would follow";
    }
    for (const QUuid id : ids)
        EXPECT_TRUE(QTest::qWaitFor([&] { return dropins::get(open.company.store, id)->favorite; }));
}

TEST_F(FingersOnAPage, UndoDoesNotReachThePageUnderADialog)
{
    addPage();
    Ui ui = open.ui();
    open.page->session()->commands.createCommand("DrawRectangleCommand", true);
    const QPoint canvas = Ui::centre(ui.item("canvas"));
    ui.tap(canvas);
    ui.tap(canvas + QPoint(200, 100));
    const auto lines = [&] { return open.page->drawing()->entity.countElements(); };
    ASSERT_TRUE(QTest::qWaitFor([&] { return lines() == 4; }));
    open.page->cancelCommand();
    ui.click("menuHelp");
    ui.click("openAboutDialog");
    ASSERT_TRUE(ui.item("aboutVersion"));
    ui.key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(lines(), 4);
    ui.click("cancel");
    // The page does not get the key while the window is covered, so it is sent again only after
    // the dialog is gone.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !open.window->property("isCovered").toBool(); }));
    ui.key(Qt::Key_Z, Qt::ControlModifier);
    // All four lines go with one key press: a rectangle is a single step to undo.
    EXPECT_TRUE(QTest::qWaitFor([&] { return lines() == 0; }));
}

TEST_F(FingersOnAPage, AThumbOnThePanLockKeepsThePageWhileAFingerLooksForItsLine)
{
    addPage();
    Ui ui = open.ui();
    open.page->session()->commands.createCommand("DrawRectangleCommand", true);
    auto *canvas = static_cast<DrawingCanvas *>(ui.item("canvas"));
    const QPoint corner = Ui::centre(canvas);
    ui.tap(corner);
    ui.tap(corner + QPoint(200, 100));
    // The view has to be at rest before it is copied below, or its own movement would fail the
    // comparison at the end.
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->drawing()->isAdorned() && canvas->isSettled(); }));
    const auto onSide
        = [&](Point at) { return canvas->mapToScene(canvas->viewport().toCanvas(at)).toPoint(); };
    const ElementList &sides = open.page->drawing()->entity.elements;
    ASSERT_EQ(sides.size(), 4u);
    const auto command = open.page->session()->commands.createCommand("EraseElementCommand", true);
    const QTransform view = canvas->viewport().transform();
    ui.press("panLock");
    ui.press(onSide(sides[0]->mid()), 1);
    ui.drag(onSide(sides[2]->mid()), 1);
    // The finger began on another side: only the one now under it may count, not what it passed on
    // the way.
    ASSERT_EQ(command->rollOverElements().size(), 1);
    EXPECT_EQ(command->rollOverElements()[0].element, sides[2]);
    ui.lift(1);
    ui.lift();
    // An erased side is only marked and keeps its place in the list, so the index still holds.
    EXPECT_TRUE(sides[2]->isDeleted);
    EXPECT_EQ(canvas->viewport().transform(), view);
}

// A hold may tremble by as much as a tap, and is none wherever it ends.
TEST_F(FingersOnAPage, AHeldPageIsAskedForMore)
{
    open.settings.designerTemplate.set("drawingBar", true);
    addPage();
    addPage();
    Ui ui = open.ui();
    ASSERT_TRUE(ui.item("barPicture2"));
    const QString shown = open.page->pageName();
    const QPoint page = ui.settled("barPicture1");
    // 40 pixels are too far for a hold, and must not pass for a tap either, which would change the
    // page shown. The 15 pixels further down still count as trembling.
    ui.hold(page, 900, {40, 0});
    EXPECT_EQ(open.page->pageName(), shown);
    EXPECT_FALSE(open.shell.dialogs.isOpen());
    ui.hold(page, 900, {15, 0});
    EXPECT_TRUE(ui.item("pageName"));
}
