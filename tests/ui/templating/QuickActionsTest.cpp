/*
 * Tests the list of quick actions beside the drawing: commands stored with their settings, started
 * again by a tap. The tests fill the list through the add button or by writing to the user
 * settings directly, operate it by mouse, touch or keyboard, and then compare the stored order and
 * names with what is shown. Stored actions are shared state between the page and the tests, and
 * where a test replaces them behind the page's back it calls open() on the page again. Rows move
 * and scroll with animation, so positions are taken after they have settled.
 */
#include "ui/templating/OpenPage.h"

#include "core/Colors.h"
#include "core/TextOf.h"
#include "session/DesignCommand.h"
#include "support/TouchPad.h"
#include "ui/templating/QuickActionsModel.h"

using namespace vardel;

namespace {

// Gives each test an open page with an empty list and a hold time of 100 ms, so that holding a
// finger takes little time. The hold time belongs to the whole application and is put back in the
// destructor.
class QuickActions : public testing::Test
{
protected:
    QuickActions()
    {
        QGuiApplication::styleHints()->setMousePressAndHoldInterval(100);
        open.userSettings.quickActions.clear(); // those of a new user
        open.page->open();
    }
    ~QuickActions() override { QGuiApplication::styleHints()->setMousePressAndHoldInterval(_usualHold); }

    // Joins the stored names in their order, so that one comparison covers order, number and
    // names. An empty list gives an empty string.
    std::string names() const
    {
        QStringList names;
        for (const QuickAction &action : open.userSettings.quickActions)
            names << action.name;
        return names.join(", ").toStdString();
    }
    // Keeps a line command of this length as a new last action. The button gives it a name of the
    // program's; the short name is then written straight into the settings, which is enough for
    // names() but is no renaming by the user.
    void keepLine(float length, const QString &name)
    {
        open.page->session()->commands.createCommand("DrawLineCommand", true)->setSetting("length", length);
        ui.click("addQuickAction");
        // back() on an empty list would be undefined. The assertion leaves this helper, not the
        // test that called it.
        ASSERT_FALSE(open.userSettings.quickActions.empty());
        open.userSettings.quickActions.back().name = name;
    }

    OpenPage open;
    Ui ui = open.ui();

private:
    // Initialized before the constructor's body runs, so it holds the value from before the change
    // to 100 ms.
    const int _usualHold = QGuiApplication::styleHints()->mousePressAndHoldInterval();
};

} // namespace

TEST_F(QuickActions, ThoseOfCommandsThatNoLongerExistGo)
{
    const QByteArray stored = R"({"QuickActions": [
        {"Id": "0b0c2f5e-4a3e-4f57-9d0b-0f8f0f3f7a01", "Name": "Old", "CommandId": "NoSuchCommand", "Values": {}, "Version": 1},
        {"Id": "0b0c2f5e-4a3e-4f57-9d0b-0f8f0f3f7a02", "Name": "Radius", "CommandId": "FilletRadiusCommand", "Values": {"radius": 5.08}, "Version": 1}]})";
    open.userSettings.setContent(stored);
    int saves = 0;
    QObject::connect(&open.userSettings, &UserSettings::saveWanted, [&] { ++saves; });
    // Opening the page is what sorts out the stored actions: the one with the unknown command
    // goes, the change is saved once and one message tells of it.
    open.page->open();
    EXPECT_EQ(names(), "Radius");
    EXPECT_EQ(saves, 1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return ui.has("quickAction0"); }));
    EXPECT_FALSE(ui.has("quickAction1"));
    const Toasts &toasts = *open.page->toasts();
    ASSERT_EQ(toasts.rowCount(), 1);
    EXPECT_EQ(
        toasts.index(0).data(toasts.roleNames().key("title")).toString(), textOf("QuickActions_Outdated"));

    // The list was already put in order, so a second opening finds nothing to drop and must not
    // ask for another save.
    open.page->open();
    EXPECT_EQ(saves, 1) << "told once";
}

TEST_F(QuickActions, KeepACommandAsItIsSetAndStartItAgain)
{
    EXPECT_FALSE(open.page->running());
    open.page->session()->job->showDrawing(open.page->session()->job->createBlankDrawing());
    keepLine(10, "Short");
    keepLine(200, "Long");
    open.page->cancelCommand();
    // Two actions of the same command differ just in their length; the first must bring back 10,
    // although 200 was set last.
    ui.tap("quickAction0");
    ASSERT_TRUE(open.page->running());
    EXPECT_EQ(open.page->running()->type(), "DrawLineCommand");
    EXPECT_EQ(open.page->running()->getSetting<float>("length"), 10);

    // The same button hides the list and shows it again.
    ui.click("quick");
    EXPECT_TRUE(ui.waitGone("quickActions"));
    ui.click("quick");
    EXPECT_TRUE(ui.item("quickActions"));
}

TEST_F(QuickActions, NameLengthsInTheUnitShown)
{
    open.page->session()->job->showDrawing(open.page->session()->job->createBlankDrawing());
    const auto command = open.page->session()->commands.createCommand("DrawRectangleCommand", true);
    // Lengths are stored in centimetres: 114.3 / 2.54 is 45 inches and 12.7 / 2.54 is 5, shown as
    // 1143 mm and 127 mm after the change of unit.
    command->setSetting("width", 114.3f); // 45
    command->setSetting("height", 12.7f); // 5
    // Kept twice on purpose: the first keeps the program's name and the second gets one from the
    // user, with the same values behind both.
    ui.click("addQuickAction");
    ui.click("addQuickAction");
    ui.click("quickActionsMenu");
    ui.click("editQuickActions");
    ui.click("editedAction1");
    ui.click("actionName");
    // Selects the old name, so that what is typed replaces it.
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.type("Bar 45\"");
    ui.click("renameAction");
    ui.click("cancel");
    const auto shown = [this](int row) {
        return ui.item("quickAction" + QString::number(row))->property("text").toString().toStdString();
    };
    EXPECT_EQ(shown(0), "Rectangle 45\" × 5\"");
    open.settings.general.set("uomMode", int(UnitType::Millimeters));
    EXPECT_EQ(shown(0), "Rectangle 1143 mm × 127 mm");
    // Writing the settings out and reading them back must preserve which name is the user's, or
    // the second one would turn into millimetres here.
    open.userSettings.setContent(open.userSettings.content()); // the next day
    open.page->open();
    EXPECT_EQ(shown(0), "Rectangle 1143 mm × 127 mm");
    EXPECT_EQ(shown(1), "Bar 45\"") << "the user's own words";
}

TEST_F(QuickActions, OfOlderVersionsFollowTheUnitWhereTheProgramNamedThem)
{
    // 6.35 cm are 2 1/2 inches, so the first name is the one the program would give and it becomes
    // 63.5 mm. The second fits its value as well, 3.81 cm being 1 1/2 inches, but "Nose" is the
    // user's word and the name stays.
    open.userSettings.setContent(R"({"QuickActions": [
        {"Name": "Radius 2 1/2\"", "CommandId": "FilletRadiusCommand", "Values": {"radius": 6.35}, "Version": 1},
        {"Name": "Nose 1 1/2\"", "CommandId": "FilletRadiusCommand", "Values": {"radius": 3.81}, "Version": 1}]})");
    open.settings.general.set("uomMode", int(UnitType::Millimeters));
    // One decimal place is needed to show 63.5.
    open.settings.general.set("uoMDecimalPlaces", 1);
    QuickActionsModel actions;
    actions.setPage(open.page);
    EXPECT_EQ(actions.nameOf(0), "Radius 63.5 mm");
    EXPECT_EQ(actions.nameOf(1), "Nose 1 1/2\"");
}

TEST_F(QuickActions, AreThoseOfANewUserAgainIfTheUserSaysSo)
{
    keepLine(1, "A");
    // The same question is answered twice. Cancel must leave "A" alone, and confirm must replace
    // it by the list of a new user.
    for (const auto &[answer, isReset] : {std::pair("cancel", false), std::pair("confirm", true)}) {
        ui.click("quickActionsMenu");
        ui.click("resetQuickActions");
        ui.click(answer);
        ASSERT_TRUE(ui.waitGone("confirm"));
        EXPECT_EQ(names() == "A", !isReset);
    }
    EXPECT_EQ(open.userSettings.quickActions.front().commandId, "FilletSharpCommand");
    const qsizetype count = open.userSettings.quickActions.size();
    EXPECT_GE(count, 12);
    EXPECT_TRUE(ui.item("quickAction1"));

    // Gives the add button a command to keep.
    open.page->session()->commands.createCommand("DrawLineCommand", true);
    const QPoint add = ui.settled("addQuickAction");
    QGuiApplication::styleHints()->setMouseDoubleClickInterval(5000); // a busy computer taps late
    ui.tap(add);
    ui.tapAgain(add);
    // Two taps in quick succession on the add button count as one wish and add a single action,
    // not two equal ones.
    EXPECT_EQ(open.userSettings.quickActions.size(), count + 1) << "a double tap";
}

TEST_F(QuickActions, SayWhatACommandLacks)
{
    open.page->session()->commands.createCommand("DropInAddCommand", true);
    ASSERT_TRUE(ui.item("searchDropIns"));
    // Leaves the command without a drop-in. It cannot be kept like that, so the list stays empty
    // and a message appears instead.
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("searchDropIns"));
    ui.click("addQuickAction");
    EXPECT_EQ(names(), "");
    EXPECT_EQ(open.page->toasts()->rowCount(), 1);
}

TEST_F(QuickActions, ChangeTheirOrderByDragging)
{
    keepLine(1, "A");
    keepLine(2, "B");
    keepLine(3, "C");
    open.page->cancelCommand();
    ui.settled("quickAction2"); // all rows lie still
    // Taken once, while the rows lie still. They stand for places in the list and not for actions,
    // so they remain usable after the order has changed.
    QPoint places[3];
    for (int i = 0; i < 3; ++i)
        places[i] = Ui::centre(ui.item(QString("quickAction%1").arg(i)));

    // Drags the first row over the second to the third. The stop in between makes it a movement in
    // steps, as from a hand.
    QTest::mousePress(open.window.get(), Qt::LeftButton, {}, places[0]);
    for (const QPoint way : {places[1], places[2]})
        QTest::mouseMove(open.window.get(), way, 20);
    QTest::mouseRelease(open.window.get(), Qt::LeftButton, {}, places[2]);
    EXPECT_EQ(names(), "B, C, A");
    EXPECT_FALSE(open.page->running()) << "a drag is no tap";

    // Static, so that a repeated run in the same process uses the device again instead of making
    // another.
    static QPointingDevice *device = QTest::createTouchDevice();
    // Each call makes a new sequence, which is sent when the temporary is destroyed at the end of
    // its statement. Press, move and release belong together through the point id 0.
    const auto finger = [&] { return QTest::touchEvent(open.window.get(), device); };
    // The flag sits on some item inside the row, so its children are searched for it.
    const auto isHeld = [&] {
        const auto parts = ui.item("quickAction2")->findChildren<QQuickItem *>();
        return std::ranges::any_of(parts, [](const auto *part) { return part->property("isHeld").toBool(); });
    };
    // Presses and waits until the row reports that it is held, lifting the finger between
    // attempts. Five attempts share kPatience. On success the finger is still down, and the caller
    // has to release it.
    const auto hold = [&] { // a press may only stop the list that the finger before has moved
        for (int i = 0; i < 5; ++i) {
            ui.settled("quickAction2");
            finger().press(0, places[2]);
            if (QTest::qWaitFor(isHeld, kPatience / 5))
                return true;
            finger().release(0, places[2]);
        }
        return false;
    };
    // The same movement is made twice. Without holding, it belongs to the list's scrolling and
    // must keep the order; after holding, it takes the row along.
    for (const bool holds : {false, true}) {
        auto expected = names();
        QElapsedTimer time;
        do { // a busy computer holds it, too
            ui.settled("quickAction2");
            // Read again for each attempt, because one that came too late may have been a hold and
            // changed the order.
            expected = names();
            time.start();
            if (holds)
                EXPECT_TRUE(hold());
            else
                finger().press(0, places[2]);
            for (const QPoint way : {(places[2] + places[1]) / 2, places[1]}) {
                finger().move(0, way);
                ui.nextFrame(); // it arrives with it
            }
            // The attempt without holding counts just when it stayed below the 100 ms hold time of
            // the fixture; otherwise it is repeated.
            finger().release(0, places[1]);
        } while (!holds && time.elapsed() >= 100);
        // Positions 3 and 6 are the letters C and A, so the expected order is "B, A, C": the last
        // row has moved up by one.
        if (holds)
            std::swap(expected[3], expected[6]); // of "B, C, A"
        EXPECT_EQ(names(), expected);
    }
    EXPECT_FALSE(ui.has("actionName"));

    // Holding and lifting without a movement opens the editor, which the drags above must not do.
    EXPECT_TRUE(hold());
    finger().release(0, places[2]);
    EXPECT_TRUE(ui.item("actionName")) << "held and not moved";
}

TEST_F(QuickActions, AreClickedAndDraggedByAMouseThatCountsAsTouchPad)
{
    keepLine(1, "A");
    keepLine(2, "B");
    open.page->cancelCommand();
    ui.settled("quickAction1"); // both rows lie still
    const QPoint first = Ui::centre(ui.item("quickAction0")), second = Ui::centre(ui.item("quickAction1"));
    // One point makes a click and several make a drag. The click must start the command without
    // opening the editor as a held finger does.
    useTouchPad(open.window.get(), {first});
    EXPECT_TRUE(open.page->running());
    EXPECT_FALSE(ui.has("actionName")) << "asked for no more";
    open.page->cancelCommand();
    ui.settled("quickAction1");
    useTouchPad(open.window.get(), {first, (first + second) / 2, second});
    EXPECT_EQ(names(), "B, A");
    EXPECT_FALSE(open.page->running());
}

TEST_F(QuickActions, ReachPlacesOutOfSight)
{
    keepLine(1, "A");
    for (int i = 0; i < 20; ++i) {
        QuickAction more = open.userSettings.quickActions.back();
        // The copies need ids of their own, as they stand beside the action they were copied from.
        more.id = QUuid::createUuid();
        more.name = "B";
        open.userSettings.quickActions.push_back(more);
    }
    open.page->cancelCommand();
    // The copies went straight into the settings, so the page has to take up the list anew.
    open.page->open();
    ui.settled("quickAction0");
    const QPoint from = Ui::centre(ui.item("quickAction0"));
    // Near the lower end of the list, where a dragged row makes it scroll. The button stays
    // pressed without further movement until "A" has passed the twenty others.
    const QPoint rim(from.x(), Ui::centre(ui.item("quickActionsMenu")).y() - 40); // above that button
    QTest::mousePress(open.window.get(), Qt::LeftButton, {}, from);
    for (const QPoint way : {(from + rim) / 2, rim})
        QTest::mouseMove(open.window.get(), way, 20);
    // The list takes seconds to scroll by, on a busy computer many.
    const auto isLast = [&] { return open.userSettings.quickActions.back().name == "A"; };
    EXPECT_TRUE(QTest::qWaitFor(isLast));
    QTest::mouseRelease(open.window.get(), Qt::LeftButton, {}, rim);

    ui.click("quickActionsMenu");
    ui.click("editQuickActions");
    ui.click("editedAction0");
    // Twelve steps bring the entry from row 0 to row 12. The list must scroll along, so that the
    // entry still lies above the name field.
    for (int i = 0; i < 12; ++i)
        ui.click("moveActionDown");
    ui.settled("editedAction12");
    EXPECT_LT(Ui::centre(ui.item("editedAction12")).y(), Ui::centre(ui.item("actionName")).y())
        << "what is moved stays in sight";
}

TEST_F(QuickActions, AreRenamedMovedAndDeletedInTheirEditor)
{
    keepLine(1, "A");
    keepLine(2, "B");
    keepLine(3, "C");
    const auto isEnabled = [&](const char *name) { return ui.item(name, 50)->isEnabled(); };

    // A right click opens the editor with the clicked action chosen.
    QTest::mouseClick(open.window.get(), Qt::RightButton, {}, Ui::centre(ui.item("quickAction1")));
    ASSERT_TRUE(ui.item("actionName"));
    EXPECT_EQ(ui.item("actionName")->property("text"), "B");
    const auto inList
        = [&] { return open.window->activeFocusItem()->objectName().startsWith("editedAction"); };
    // Tabs on until the focus is on an entry of the list, as the arrow keys choose there. The
    // limit of ten ends the loop if the focus does not get that far.
    for (int i = 0; i < 10 && !inList(); ++i)
        ui.key(Qt::Key_Tab);
    for (const auto &[key, name] : {std::pair(Qt::Key_Down, "C"), {Qt::Key_Up, "B"}}) {
        ui.key(key);
        EXPECT_EQ(ui.item("actionName")->property("text"), name) << "the arrows choose";
    }
    ui.click("actionName");
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.key(Qt::Key_Delete);
    // An action must not be given an empty name, so the button is off until something is typed.
    EXPECT_FALSE(isEnabled("renameAction"));
    ui.type("Wall");
    ui.click("renameAction");
    EXPECT_EQ(names(), "A, Wall, C");
    ui.click("moveActionDown");
    EXPECT_EQ(names(), "A, C, Wall");
    // The list follows the moved entry with its next frame.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !isEnabled("moveActionDown"); })) << "the last one";
    ui.click("moveActionUp");
    ui.click("moveActionUp");
    EXPECT_EQ(names(), "Wall, A, C");

    // Row 1 is "A" at this point. Declining the question keeps it, and the second round removes
    // it.
    ui.click("removeAction1");
    ui.click("cancel");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !ui.has("confirm"); }));
    EXPECT_EQ(names(), "Wall, A, C");
    ui.click("removeAction1");
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !ui.has("confirm"); }));
    EXPECT_EQ(names(), "Wall, C");
    EXPECT_FALSE(isEnabled("actionName")) << "none is chosen";
    ui.click("cancel");
    EXPECT_TRUE(ui.waitGone("actionName"));
}

TEST_F(QuickActions, ThoseThatGiveAnEdgeStyleShowItsColor)
{
    // One style of the job and one number that its set does not have. The second must still get a
    // row, with magenta in place of a color.
    for (const int style : {open.page->session()->job->edgeStyleSet->getFinishedStyle().styleId, 999}) {
        QuickAction action;
        action.commandId = "EdgeStyleReviseCommand";
        action.values["edgeStyleId"] = style;
        open.userSettings.quickActions.push_back(action);
    }
    open.page->open();
    const auto color = [this](const char *name) {
        return ui.item(name)->findChild<QQuickItem *>("quickActionStyle")->property("stored").value<QColor>();
    };
    EXPECT_EQ(
        color("quickAction0"),
        colorFromArgb(open.page->session()->job->edgeStyleSet->getFinishedStyle().color));
    EXPECT_EQ(color("quickAction1"), QColor(Qt::magenta)) << "no longer offered";
}

TEST_F(QuickActions, TheWheelOverThemIsNotForTheDrawing)
{
    open.userSettings.quickActions.emplace_back().commandId = "DrawLineCommand";
    open.page->open();
    const QQuickItem *canvas = ui.item("canvas");
    // Turns the wheel by two notches, 120 units to a notch, at a place in the window and returns
    // the zoom after it. sendEvent() delivers before it returns, so the zoom can be read at once.
    const auto zoomWithWheelAt = [&](QPointF at) {
        QWheelEvent turn(
            at, open.window->mapToGlobal(at), {}, {0, -240}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase,
            false);
        QCoreApplication::sendEvent(open.window.get(), &turn);
        return canvas->property("zoom").toFloat();
    };
    const float before = canvas->property("zoom").toFloat();
    // Over the list the zoom must stay exactly as it was; over the drawing the same turn makes it
    // smaller, which shows that the event does work.
    EXPECT_EQ(zoomWithWheelAt(Ui::centre(ui.item("quickAction0"))), before);
    EXPECT_LT(zoomWithWheelAt(Ui::centre(canvas)), before);
}
