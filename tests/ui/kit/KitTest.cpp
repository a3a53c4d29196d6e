/*
 * Runs the controls of the kit in a real window and plays mouse, touch, pen and keys on them. A
 * test typically gives Stage a few lines of QML whose handlers call log(), acts through stage.ui,
 * and compares what happened() returns with the exact text expected. As happened() also empties
 * the record, a check covers what came since the one before, and a handler that runs twice, too
 * early or in another order shows in the text.
 */
#include "support/Pen.h"
#include "support/ScreenReader.h"
#include "support/Ui.h"
#include "ui/Ui.h"
#include "ui/kit/Toasts.h"

#include <QClipboard>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQmlIncubationController>
#include <QRegularExpression>
#include <gtest/gtest.h>

using namespace vardel;

namespace {

// A window around a few lines of QML. What happens in it is written down: log("what").
class Stage
{
public:
    // The window is asked to become active because keys go to the active window. The result of the
    // wait is dropped, so a window that stays inactive shows only in the checks that follow.
    explicit Stage(const QByteArray &content)
        : window(open(content))
        , ui(window.get())
    {
        window->requestActivate();
        (void)QTest::qWaitForWindowActive(window.get(), kPatience);
    }
    // Returns what was logged since the last call and clears the record. trimmed() drops the space
    // that log() puts after each entry, so two entries come back as "a b" and none as an empty
    // string.
    std::string happened()
    {
        const auto text = window->property("happened").toString().trimmed().toStdString();
        window->setProperty("happened", "");
        return text;
    }

    // Declared before the window, and so made before it and destroyed after it: the window's
    // objects and bindings live in this engine.
    QQmlEngine engine;
    std::unique_ptr<QQuickWindow> window;
    Ui ui;

private:
    QQuickWindow *open(const QByteArray &content)
    {
        prepareEngine(engine);
        QQmlComponent component(&engine);
        // The lines stand inside the window's own braces, so they can call log(), add properties
        // to the window, such as isShown, and handle its signals, such as onClosing.
        component.setData(
            "import QtQuick; import Vardel.Ui; AppWindow { width: 800; height: 700; visible: true;"
            "property string happened; function log(what) { happened += what + ' ' }"
                + content + "}",
            {});
        // create() gives null for text with errors, and the exception then carries the messages of
        // QML into the failed test. The window has no parent, so whoever calls open() has to own
        // it.
        auto *window = qobject_cast<QQuickWindow *>(component.create());
        if (!window)
            throw std::runtime_error(component.errorString().toStdString());
        return window;
    }
};

} // namespace

TEST(Kit, ButtonsTakeMouseTouchAndKeys)
{
    Stage stage(R"(
        Column {
            InputField { objectName: "field"; focus: true }
            PushButton { objectName: "push"; text: "Push"; onClicked: log("push") }
            Tile { objectName: "tile"; text: "Quick"; checkable: true; onToggled: log(checked ? "on" : "off") }
            PushButton { objectName: "off"; enabled: false; onClicked: log("impossible") }
            TickBox { objectName: "tick"; text: "Snap"; onToggled: log(checked ? "ticked" : "cleared") }
        }
    )");
    stage.ui.item("field")->forceActiveFocus();
    // Each is used once by mouse and once by finger, so the two that can be checked end as they
    // began.
    for (const char *name : {"push", "tile", "tick"}) {
        stage.ui.click(name);
        stage.ui.tap(name);
    }
    EXPECT_EQ(stage.happened(), "push push on off ticked cleared");
    EXPECT_TRUE(stage.ui.item("field")->hasActiveFocus()) << "a click leaves the keyboard where it was";

    // Tab goes from the field to push, to tile, and past the disabled button to tick. Space and
    // Return both work a button, so the tile goes on and off again. The tick box takes only Space,
    // and the last Return leaves it ticked.
    stage.ui.key(Qt::Key_Tab);
    EXPECT_TRUE(stage.ui.item("push")->property("ringed").toBool());
    stage.ui.key(Qt::Key_Space);
    stage.ui.key(Qt::Key_Return);
    stage.ui.key(Qt::Key_Tab);
    stage.ui.key(Qt::Key_Space);
    stage.ui.key(Qt::Key_Return);
    stage.ui.key(Qt::Key_Tab);
    stage.ui.key(Qt::Key_Space);
    stage.ui.key(Qt::Key_Return); // would confirm a dialog
    EXPECT_EQ(stage.happened(), "push push on off ticked");
}

TEST(Kit, DialogTakesReturnAndEscape)
{
    Stage stage(R"(
        DialogCard {
            id: dialog
            title: "New job"
            confirmText: "Create"
            confirmEnabled: name.text !== ""
            onConfirmed: log("confirmed")
            onCancelled: log("cancelled")
            Column {
                width: parent.width
                InputField { id: name; objectName: "name"; width: parent.width; focus: true }
                InputArea { objectName: "note"; width: parent.width }
                ChoiceField { objectName: "status"; model: ["To template", "Templated"]; onActivated: index => log("chosen" + index) }
            }
        }
        Item { id: canvas; focus: true; Keys.onPressed: log("canvas") }
        onActiveChanged: if (active) dialog.open()
    )");
    auto &ui = stage.ui;
    ui.item("name");
    ui.key(Qt::Key_Return);
    EXPECT_EQ(stage.happened(), "") << "nothing to confirm yet";
    ui.type("Kitchen");
    // Confirming leaves the dialog open, since the handler does not close it, and it can be
    // confirmed again below. Cancelling closes it without the handler's help.
    ui.key(Qt::Key_Return);
    EXPECT_EQ(stage.happened(), "confirmed");

    // The note keeps Return for itself, and Tab leaves it instead of writing a tab. In the list
    // Down goes from entry 0 to entry 1, hence chosen1. Had either Return reached the dialog as
    // well, the record would hold "confirmed" too.
    ui.key(Qt::Key_Tab);
    ui.type("By");
    ui.key(Qt::Key_Return); // a new line
    ui.key(Qt::Key_Tab);
    ui.key(Qt::Key_Space); // opens the list
    ui.key(Qt::Key_Down);
    ui.key(Qt::Key_Return);
    EXPECT_EQ(stage.happened(), "chosen1") << "Return belongs to the open list";
    ui.key(Qt::Key_Return);
    EXPECT_EQ(stage.happened(), "confirmed") << "and to the dialog once that is closed";

    ui.key(Qt::Key_Escape);
    EXPECT_EQ(stage.happened(), "cancelled");
    EXPECT_TRUE(ui.waitGone("name"));
    ui.key(Qt::Key_A);
    EXPECT_EQ(stage.happened(), "canvas") << "the page has the keyboard again";
}

// As an on-screen keyboard does, which then waits for the next letter.
static void compose(const QString &word)
{
    // Only the preedit text is set and nothing is committed, so the field shows the word while its
    // text property does not hold it yet.
    QInputMethodEvent event(word, {});
    QCoreApplication::sendEvent(QGuiApplication::focusObject(), &event);
}

TEST(Kit, AWordThatIsStillBeingComposedIsText)
{
    // entered counts the word in progress and decides whether the dialog can be confirmed, while
    // the handlers read text. The word must therefore be taken over into text before onConfirmed
    // or onClosing runs. The window refuses to close, so that the test can go on with it.
    Stage stage(R"(
        DialogCard {
            id: dialog
            confirmText: "Create"
            confirmEnabled: name.entered !== "" && notes.entered !== ""
            onConfirmed: log("[" + name.text + "|" + notes.text + "]")
            Column {
                width: parent.width
                InputField {
                    id: name; objectName: "name"; width: parent.width; focus: true; clearable: true
                    placeholder: "As the customer calls it"
                }
                InputArea { id: notes; objectName: "notes"; width: parent.width; placeholder: "What to mind" }
            }
        }
        Component.onCompleted: dialog.open()
        onClosing: close => { log(name.text); close.accepted = false }
    )");
    Ui &ui = stage.ui;
    ASSERT_TRUE(ui.item("name"));
    const auto canConfirm = [&] { return ui.item("confirm", 0)->isEnabled(); };
    ui.click("notes");
    EXPECT_TRUE(ui.shows("notes", "What to mind") && ui.shows("name", "As the customer calls it"));
    compose("Bar");
    EXPECT_FALSE(canConfirm());
    EXPECT_FALSE(ui.shows("notes", "What to mind"));
    ui.click("name");
    compose("Big");
    EXPECT_FALSE(ui.shows("name", "As the customer calls it"));
    EXPECT_TRUE(canConfirm());
    // Click, tap and Return each confirm while a word is unfinished: Big, then kitchen, then one.
    ui.click("confirm");
    EXPECT_EQ(stage.happened(), "[Big|Bar]");
    compose(" kitchen");
    ui.tap("confirm");
    compose(" one");
    ui.key(Qt::Key_Return);
    EXPECT_EQ(stage.happened(), "[Big kitchen|Bar] [Big kitchen one|Bar]");
    compose("s");
    stage.window->close();
    EXPECT_EQ(stage.happened(), "Big kitchen ones");
    compose(" or two");
    stage.happened();
    // The click moves the cursor to the front while " or two" is still being composed. The words
    // have to be taken over at the end, where they were typed, and not where the cursor goes.
    const QQuickItem *name = ui.item("name");
    ui.click(name->mapToScene({12, name->height() - 20}).toPoint()); // before the first word
    stage.window->close();
    EXPECT_EQ(stage.happened(), "Big kitchen ones or two");
    ui.click("nameClear");
    // Clearing also drops a word in progress. Notes still holds Bar, so only the empty name keeps
    // the dialog from being confirmed.
    compose("Oak");
    ui.click("nameClear");
    EXPECT_FALSE(canConfirm());
}

TEST(Kit, AFieldOutOfSightTakesNoKeys)
{
    Stage stage(R"(
        FocusScope {
            focus: true
            Keys.onPressed: log("page")
            Column {
                id: part
                InputField { objectName: "name"; width: 200; onEditingFinished: log(text) }
                InputArea { objectName: "notes"; width: 200; onEditingFinished: log(text) }
            }
            PushButton {
                objectName: "more"; x: 300; text: "More"; onClicked: menu.open()
                FlyoutMenu { id: menu; MenuEntry { objectName: "fold"; text: "Fold"; onTriggered: part.visible = false } }
            }
            PushButton { objectName: "foldAtOnce"; x: 500; text: "Fold"; onClicked: part.visible = false }
            PushButton { objectName: "unfold"; x: 300; y: 300; text: "Unfold"; onClicked: part.visible = true }
        }
    )");
    Ui &ui = stage.ui;
    // In the first round the field holds "a": hiding it ends the editing, which logs the text, and
    // the key b goes to the page. In the second it holds "aa", logged twice, since the menu takes
    // the keyboard first and the field loses it again when it is hidden.
    for (const char *field : {"name", "notes"})
        for (const bool isByMenu : {false, true}) {
            ui.click(field);
            ui.type("a");
            if (isByMenu) // which then gives the keys back
                ui.click("more");
            ui.click(isByMenu ? "fold" : "foldAtOnce");
            ASSERT_TRUE(ui.waitGone(field) && ui.waitGone("fold"));
            QCoreApplication::processEvents();
            ui.key(Qt::Key_B);
            EXPECT_EQ(stage.happened(), isByMenu ? "aa aa page" : "a page") << field;
            ui.click("unfold");
        }
}

TEST(Kit, ALongNoteLeavesRoomForTheTitleOfADialog)
{
    Stage stage(R"(
        DialogCard {
            id: dialog
            title: "Job details"
            note: "A-104 - " + "The kitchen of a large family ".repeat(9)
            noteLabel.objectName: "note"
        }
        Component.onCompleted: dialog.open()
    )");
    const QQuickItem *note = stage.ui.item("note");
    // The note has about 280 letters and cannot fit a window 800 wide. It must begin right of 100,
    // which leaves room for the title, and still be wider than 200, so neither pushes the other
    // out.
    EXPECT_GT(note->x(), 100);
    EXPECT_GT(note->width(), 200);
}

TEST(Kit, PageKeysScrollADialog)
{
    Stage stage(R"(
        DialogCard {
            id: dialog
            title: "Laser"
            cancelText: "Close"
            Column {
                Repeater { model: 50; TextLabel { required property int index; objectName: "fact" + index; height: 40; text: "Fact " + index } }
            }
        }
        Component.onCompleted: dialog.open()
    )");
    const auto *first = stage.ui.item("fact0"), *last = stage.ui.item("fact49");
    const auto place
        = [](const QQuickItem *item) { return item->mapToScene(QPointF(0, item->height())).y(); };
    const double top = place(first);
    for (int i = 0; i < 6; ++i)
        stage.ui.key(Qt::Key_PageDown);
    // Fifty labels of 40 make 2000, far more than the window's 700. At the end the lower edge of
    // the last one must lie between 400 and 700 - 24 - 24 - 48 = 604: clear of the button, but not
    // scrolled too far.
    EXPECT_LT(place(last), 700 - 24 - 24 - 48) << "above the button";
    EXPECT_GT(place(last), 400);
    for (int i = 0; i < 6; ++i)
        stage.ui.key(Qt::Key_PageUp);
    EXPECT_EQ(place(first), top);
}

TEST(Kit, PromptAnswersOnce)
{
    Stage stage(R"(
        MessagePrompt {
            id: prompt
            title: "Reshoot?"; message: "The points differ."; confirmText: "Reshoot"; secondaryText: "Keep"
            onAnswered: answer => log(answer)
        }
        PushButton { objectName: "ask"; text: "Ask"; onClicked: prompt.open() }
    )");
    // The record is read after the prompt has gone, so a second answer sent while it closes would
    // be seen. The same prompt is opened three times, so nothing may be left over from the round
    // before.
    for (const auto &[button, answer] : {std::pair("confirm", "1"), {"secondary", "2"}, {"cancel", "0"}}) {
        stage.ui.tap("ask");
        stage.ui.tap(button);
        EXPECT_TRUE(stage.ui.waitGone(button));
        EXPECT_EQ(stage.happened(), answer);
    }
}

TEST(Kit, MenusByKeys)
{
    Stage stage(R"(
        Item { focus: true; Keys.onPressed: log("canvas") }
        TitleBar {
            width: 800
            menus: TitleMenus {
                FlyoutMenu {
                    title: "File"
                    MenuEntry { objectName: "open"; text: "Open"; onTriggered: log("open") }
                    MenuEntry { text: "Close"; enabled: false; onTriggered: log("impossible") }
                    FlyoutMenu { title: "Export"; MenuEntry { objectName: "dxf"; text: "DXF"; onTriggered: log("dxf") } }
                }
                FlyoutMenu {
                    title: "View"
                    MenuEntry { objectName: "angles"; text: "Angles"; checkable: true; onTriggered: log(checked) }
                }
            }
        }
    )");
    auto &ui = stage.ui;
    const QPoint file(70, 24);
    ui.tap(file);
    ui.item("open");
    ui.key(Qt::Key_Right); // to the next menu
    ui.item("angles");
    ui.key(Qt::Key_Down);
    ui.key(Qt::Key_Return);
    EXPECT_TRUE(ui.waitGone("angles"));
    EXPECT_EQ(stage.happened(), "true");

    ui.tap(file);
    ui.item("open");
    // Up in a menu just opened goes to the last entry, Export. Right now opens its submenu, while
    // above it led to the next menu, and Return takes the submenu's first entry without a Down.
    ui.key(Qt::Key_Up); // to the last entry
    ui.key(Qt::Key_Right);
    ui.item("dxf");
    ui.key(Qt::Key_Return);
    EXPECT_TRUE(ui.waitGone("open"));
    EXPECT_EQ(stage.happened(), "dxf");

    ui.tap(file);
    ui.item("open");
    ui.tap(file);
    EXPECT_TRUE(ui.waitGone("open")) << "a second tap closes the menu";
    ui.key(Qt::Key_A);
    EXPECT_EQ(stage.happened(), "canvas");
}

TEST(Kit, TapThatClosesDoesNothingElse)
{
    Stage stage(R"(
        MouseArea { anchors.fill: parent; onPressed: log("canvas") }
        PushButton { id: opener; objectName: "opener"; x: 100; y: 100; text: "Open"; onClicked: flyout.openBelow(opener) }
        Flyout { id: flyout; contentWidth: 200; contentHeight: 100; PushButton { objectName: "inside"; text: "Close"; onClicked: flyout.close() } }
        ChoiceField { objectName: "choice"; x: 400; y: 100; model: ["One", "Two"] }
    )");
    auto &ui = stage.ui;
    const QPoint beside(600, 500);
    for (const char *opener : {"opener", "choice"}) {
        ui.tap(opener);
        ui.tap(beside);
        EXPECT_EQ(stage.happened(), "") << opener;
        // Taps again and again until one gets through, as the popup may still take some while it
        // closes.
        const auto reachesCanvas = [&] {
            ui.tap(beside);
            return stage.happened() == "canvas";
        };
        EXPECT_TRUE(QTest::qWaitFor(reachesCanvas)) << opener << " is gone";
        ui.tap(opener);
        ui.click(beside);
        EXPECT_EQ(stage.happened(), "") << "the mouse too: " << opener;
    }
    // A double tap does what one tap does.
    ui.tap("opener");
    // Read while the button is still there. The second half of the double tap lands on the same
    // place, where the canvas now lies, and must not count; a new tap there does.
    const QPoint close = Ui::centre(ui.item("inside"));
    ui.tap("inside");
    EXPECT_TRUE(ui.waitGone("inside"));
    ui.endDoubleTap(close);
    EXPECT_EQ(stage.happened(), "");
    ui.tap(close);
    EXPECT_EQ(stage.happened(), "canvas");
}

TEST(Kit, SecondHalfOfADoubleTapDoesNotReachTheNextPage)
{
    // The area stays through the change of page and logs each press it gets. The first tap sets
    // the page, and the second half of that double tap must be held back. The last tap shows that
    // no more than this half is lost.
    Stage stage("MouseArea { anchors.fill: parent; onPressed: { log('tap'); Window.window.page = 'next' } }");
    const QPoint at(300, 300);
    stage.ui.tap(at);
    stage.ui.endDoubleTap(at);
    EXPECT_EQ(stage.happened(), "tap");
    stage.ui.tap(at);
    EXPECT_EQ(stage.happened(), "tap");
}

TEST(Kit, ClosingDialogTakesNothing)
{
    Stage stage(R"(
        DialogCard { id: dialog; confirmText: "Create"; onConfirmed: { log("created"); close() } }
        Component.onCompleted: dialog.open()
    )");
    // Found first, because the dialog begins to close with the first tap. The second tap and
    // Return come while it closes; if either counted, the record would read "created created".
    const QPoint create = Ui::centre(stage.ui.item("confirm"));
    stage.ui.tap("confirm");
    stage.ui.tap(create);
    stage.ui.key(Qt::Key_Return);
    EXPECT_TRUE(stage.ui.waitGone("confirm"));
    EXPECT_EQ(stage.happened(), "created");
}

TEST(Kit, WhatTheTabKeyReachesScrollsIntoSight)
{
    Stage stage(R"(
        Flickable {
            objectName: "view"; width: 200; height: 120; contentWidth: 400; contentHeight: 600; clip: true
            Repeater {
                model: 10
                PushButton { required property int index; objectName: "push" + index; x: index * 30; y: index * 55 }
            }
        }
    )");
    const auto *view = stage.ui.item("view");
    // The buttons lie on a diagonal down to x 270 and y 495, and the view shows 200 by 120, so it
    // must scroll both ways. The focus runs round: Backtab from the first leads to the last, and
    // Tab from the last to the first.
    for (const auto &[key, name] :
         {std::pair(Qt::Key_Tab, "push0"),
          {Qt::Key_Backtab, "push9"},
          {Qt::Key_Backtab, "push8"},
          {Qt::Key_Tab, "push9"},
          {Qt::Key_Tab, "push0"}}) {
        stage.ui.key(key);
        const auto *button = stage.ui.item(name);
        EXPECT_TRUE(button->hasActiveFocus()) << name;
        EXPECT_TRUE(view->boundingRect().contains(button->mapRectToItem(view, button->boundingRect())))
            << name;
    }
}

TEST(Kit, AnIconOfAnotherKindTakesThePlaceOfTheOneBefore)
{
    Stage stage(R"(Icon { objectName: "icon"; name: "home"; size: 48 })");
    // Takes a picture of the corner that the icon fills. That the last one equals the first shows
    // that nothing of the other icon is left.
    const auto look = [&] { return stage.window->grabWindow().copy(0, 0, 48, 48); };
    const QImage home = look();
    stage.ui.item("icon")->setProperty("name", "backsplash"); // our own drawing
    EXPECT_NE(look(), home);
    stage.ui.item("icon")->setProperty("name", "home");
    EXPECT_EQ(look(), home);
}

TEST(Kit, FavoritesAreRemovedOneAfterTheOther)
{
    Stage stage(R"(
        FavoriteList {
            objectName: "list"; height: 300; focus: true
            rows: Array.from({ length: 200 }, (none, at) => ({ text: at + " cm" }))
            onChosen: row => log(row.text)
            onRemoved: index => rows = rows.filter((row, at) => at !== index)
        }
    )");
    // The first Down goes to row 0, so fifty lead to row 49, "49 cm". Right reaches the button
    // that removes it, and Space presses it. Now "50 cm" is in row 49 and goes the same way, and
    // "51 cm" follows with the focus on it. Each removal sets rows to a new array, and the focus
    // must outlast that.
    for (int i = 0; i < 50; ++i)
        stage.ui.key(Qt::Key_Down);
    for (int i = 0; i < 2; ++i) {
        stage.ui.key(Qt::Key_Right);
        stage.ui.key(Qt::Key_Space);
    }
    const auto *next = stage.ui.item("favorite49");
    ASSERT_TRUE(next);
    EXPECT_TRUE(next->hasActiveFocus());
    auto *list = stage.ui.item("list");
    EXPECT_TRUE(list->boundingRect().contains(next->mapRectToItem(list, next->boundingRect())));
    stage.ui.key(Qt::Key_Space);
    EXPECT_EQ(stage.happened(), "51 cm");

    // Two rows have gone already, so row 102 holds "104 cm". Once that is removed, "105 cm" is in
    // its place and takes the next tap.
    list->setProperty("contentY", 5400);
    stage.ui.tap("removeFavorite102");
    QCoreApplication::processEvents();
    stage.ui.tap("favorite102");
    EXPECT_EQ(stage.happened(), "105 cm");
    EXPECT_EQ(list->property("contentY").toInt(), 5400) << "the others stay where they are";
}

TEST(Kit, SearchFieldIsEmptiedByButtonAndEscape)
{
    Stage stage(
        "InputField { objectName: 'search'; focus: true; clearable: true; onEdited: log('[' + text + ']') }");
    stage.ui.item("search");
    stage.ui.type("a");
    stage.ui.tap("searchClear");
    stage.ui.type("b");
    stage.ui.key(Qt::Key_Escape);
    EXPECT_EQ(stage.happened(), "[a] [] [b] []");
    stage.ui.type("c");
    // Tab leads to the button and Space presses it. With the field empty the button goes and the
    // keyboard returns to the field, where the next Space is a letter like the others: "d ", then
    // "d e".
    stage.ui.key(Qt::Key_Tab);
    stage.ui.key(Qt::Key_Space);
    stage.ui.type("d");
    stage.ui.key(Qt::Key_Space);
    stage.ui.type("e");
    EXPECT_EQ(stage.happened(), "[c] [] [d] [d ] [d e]") << "the button has gone, and takes no key";
}

TEST(Kit, PastedLinesBecomeOne)
{
    Stage stage("InputField { objectName: 'name'; focus: true; onEdited: log('[' + text + ']') }");
    stage.ui.item("name");
    // Carriage return and line feed together become one space, as does the tab, and the line break
    // at the end leaves nothing. The paste is one edit, hence one pair of brackets.
    QGuiApplication::clipboard()->setText("Kitchen\r\nIsland\tBar\n");
    stage.ui.key(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(stage.happened(), "[Kitchen Island Bar]");
}

TEST(Kit, LongTextsEndBeforeTheirRoomDoes)
{
    // The raw string needs a delimiter of its own, because the bracket and quote after P12 would
    // end a plain one.
    Stage stage(R"QML(
        PictureTile { text: "Kitchen, north wall with window return and sink (P12)"; nameLabel.objectName: "long" }
        PictureTile { y: 200; text: "Island (P2)"; nameLabel.objectName: "short" }
        InputField { objectName: "field"; y: 400; text: "Harbour view, the kitchen with its island"; input.objectName: "input" }
    )QML");
    const QQuickItem *name = stage.ui.item("long");
    // The text itself is shortened: its beginning, an ellipsis, then the number. A label that cut
    // it once more would take the number, which stands last, so truncated must be false.
    const QRegularExpression cutBeforeItsNumber("^Kitchen, north wall.*\\x{2026} \\(P12\\)$");
    EXPECT_TRUE(cutBeforeItsNumber.match(name->property("text").toString()).hasMatch());
    EXPECT_FALSE(name->property("truncated").toBool()) << "the number is in sight";
    EXPECT_EQ(stage.ui.item("short")->property("text").toString(), "Island (P2)");

    const QQuickItem *input = stage.ui.item("input");
    // Without the focus the input is hidden by a colour with alpha 0, and the shortened text is
    // seen instead.
    const auto isWhole = [input] { return input->property("color").value<QColor>().alpha() > 0; };
    EXPECT_FALSE(isWhole()) << "one that ends in an ellipsis stands in its place";
    stage.ui.click("field");
    EXPECT_TRUE(isWhole()) << "it is edited";
}

TEST(Kit, DialTakesTheNearestMarkOrTheOneBefore)
{
    Stage stage("AngleDial { id: dial; objectName: 'dial'; x: 100; y: 100; onPicked: angle => log(angle) }");
    auto *dial = stage.ui.item("dial");
    const QPoint centre = Ui::centre(dial);
    struct Case {
        double degrees;
        QPoint at;
        const char *picked;
    };
    // Angles run anticlockwise from the right: 120 above the centre is 90, and 90 left with 80
    // below is about 222, which goes to the mark 225. A tap near the centre takes no direction
    // from its place but steps down from the present angle: 0 goes round to 315, and 100, nearest
    // to 90, goes to 45. The tap at (30, 30) is still near enough, or it would give 315.
    for (const auto &[degrees, at, picked] : {
             Case{0, {0, 0}, "315"},
             Case{100, {0, 0}, "45"},
             Case{112.5, {0, 0}, "90"},
             Case{67.5, {30, 30}, "0"},
             Case{0, {10, -120}, "90"},
             Case{0, {-90, 80}, "225"},
             Case{90, {110, 5}, "0"},
         }) {
        dial->setProperty("degrees", degrees);
        stage.ui.tap(centre + at);
        EXPECT_EQ(stage.happened(), picked) << degrees << " tapped at " << at.x() << ", " << at.y();
    }
}

TEST(Kit, ToastsLeaveWhenTheirTimeIsUp)
{
    using namespace std::chrono_literals;
    Toasts toasts;
    const auto titles = [&] {
        QStringList list;
        for (int row = 0; row < toasts.rowCount(); ++row)
            list += toasts.data(toasts.index(row), Qt::UserRole + 2).toString();
        return list.join(' ').toStdString();
    };
    const int saved = toasts.show({Toasts::Success, "Saved"}, 30ms);
    for (int i = 0; i < 10; ++i)
        toasts.error("Not found"); // a text, though there is a key of this name
    toasts.showIssue("Gap", "Edge", {}, 8s);
    toasts.showIssue("Overlap", "Edge", {}, 8s);
    EXPECT_EQ(titles(), "Saved Not found Overlap")
        << "an equal toast replaces the one before, as does a new issue";

    toasts.setUnseen(true); // the window is minimised
    // Twice the time that the first toast was given, yet all three are there: time does not count
    // while they are unseen. Afterwards Saved leaves and two remain.
    QTest::qWait(60);
    EXPECT_EQ(toasts.rowCount(), 3);
    toasts.setUnseen(false);
    EXPECT_TRUE(QTest::qWaitFor([&] { return toasts.rowCount() == 2; }));
    toasts.close(saved); // once more does no harm
    toasts.clearIssue();
    EXPECT_EQ(titles(), "Not found");
}

TEST(Kit, ToastIsClosedByTouch)
{
    Stage stage(R"(
        Toasts { id: toasts }
        ToastStack { toasts: toasts; anchors { right: parent.right; bottom: parent.bottom; margins: 16 } }
        Component.onCompleted: toasts.error("Not saved", "Disk is full")
    )");
    stage.ui.tap("closeToast");
    EXPECT_TRUE(stage.ui.waitGone("closeToast"));
}

TEST(Kit, AssistantGoesStepByStep)
{
    Stage stage(R"(
        AssistantDialog {
            name: "Import"
            visible: true
            onFinished: { log("finished"); close() }
            onCancelled: log("cancelled")
            AssistantStep {
                title: "Layers"
                isReady: tick.checked
                onEntered: log("layers")
                onExited: log("left")
                TickBox { id: tick; objectName: "tick"; text: "Include" }
            }
            AssistantStep {
                title: "Units"
                onEntered: log("units")
                InputField { objectName: "unit" }
            }
        }
    )");
    ASSERT_TRUE(stage.ui.item("tick"));
    stage.ui.key(Qt::Key_Return);
    EXPECT_EQ(stage.happened(), "layers") << "not ready yet";
    stage.ui.click("tick");
    stage.ui.click("confirm");
    ASSERT_TRUE(stage.ui.item("unit"));
    EXPECT_EQ(stage.happened(), "left units");
    stage.ui.click("back");
    ASSERT_TRUE(stage.ui.item("tick"));
    EXPECT_TRUE(stage.ui.item("tick")->property("checked").toBool()) << "what was entered stays";
    // Return on the focused button could count twice, as a press of the button and as the dialog's
    // own confirmation. That would go past Units and log "finished" as well.
    stage.ui.item("confirm")->forceActiveFocus();
    stage.ui.key(Qt::Key_Return);
    EXPECT_EQ(stage.happened(), "layers left units") << "one key, one step";
    // The last step sets no isReady and counts as ready; confirming it finishes the assistant.
    stage.ui.click("confirm");
    EXPECT_EQ(stage.happened(), "finished");
}

TEST(Kit, TheChosenValueKeepsItsTick)
{
    Stage stage(R"(
        ValueChoice { id: choice; objectName: "sort"; names: ["Name", "Date"]; index: 0; onPicked: at => index = at }
    )");
    // The index is 0 at first, so the first round picks the value already chosen, which must not
    // lose its tick by that. A pick closes the menu, so it is opened again to look at both
    // entries.
    for (const bool isFirst : {true, true, false, true}) { // the current one, too
        const char *wanted = isFirst ? "sort0" : "sort1";
        stage.ui.tap("sort");
        stage.ui.tap(wanted);
        ASSERT_TRUE(stage.ui.waitGone(wanted));
        stage.ui.tap("sort");
        EXPECT_EQ(stage.ui.item("sort0")->property("checked").toBool(), isFirst);
        EXPECT_EQ(stage.ui.item("sort1")->property("checked").toBool(), !isFirst);
        stage.ui.key(Qt::Key_Escape);
        ASSERT_TRUE(stage.ui.waitGone("sort0"));
    }
}

TEST(Kit, EntriesAreInOrderHoweverOftenThePageWasInterruptedWhileItWasMade)
{
    Stage stage(R"(
        Loader {
            objectName: "page"; active: false; asynchronous: true; visible: true
            sourceComponent: Column { ValueChoice { objectName: "sort"; names: ["Name", "Date", "Size", "Place"] } }
        }
    )");
    // Takes the making of objects away from the window, so that the test alone decides how far it
    // gets. Declared after stage, it goes before the engine does.
    QQmlIncubationController maker;
    stage.engine.setIncubationController(&maker);
    QQuickItem *page = stage.ui.item("page");
    page->setProperty("active", true);
    // The flag is false from the start, so each call makes as little as it can and stops. The page
    // is thus made in many small pieces, until nothing is left to make.
    for (std::atomic<bool> goesOn = false; maker.incubatingObjectCount() > 0;)
        maker.incubateWhile(&goesOn);
    stage.ui.tap("sort");
    for (int i = 1; i < 4; ++i)
        EXPECT_LT(
            stage.ui.settled(QString("sort%1").arg(i - 1)).y(),
            stage.ui.settled(QString("sort%1").arg(i)).y());
}

TEST(Kit, FlyoutsLeaveTheirButtonInSight)
{
    Stage stage(R"(
        PushButton { id: upper; objectName: "upper"; y: 40; text: "Upper"; onClicked: list.openBelow(upper) }
        PushButton { id: lower; objectName: "lower"; y: 600; text: "Lower"; onClicked: list.openBelow(lower) }
        ListFlyout { id: list; names: ["A", "B", "C"] }
        ValueChoice { objectName: "value"; x: 300; y: 600; names: ["A", "B"]; index: 0 }
    )");
    const auto place = [](const QQuickItem *item) { return item->mapRectToScene(item->boundingRect()); };
    // The buttons at 600 leave less than 100 below them in a window 700 high, so their lists may
    // have to open elsewhere. One list serves both lower and upper and has to find its place anew
    // each time.
    for (const auto &[name, opened] :
         {std::pair("lower", "choices"), {"upper", "choices"}, {"value", "value1"}}) {
        const auto *button = stage.ui.item(name);
        stage.ui.tap(name);
        EXPECT_FALSE(place(stage.ui.item(opened)).intersects(place(button))) << name;
        stage.ui.key(Qt::Key_Escape);
        EXPECT_TRUE(stage.ui.waitGone(opened));
    }
}

TEST(Kit, ListsTakeOneOrSeveral)
{
    Stage stage(R"(
        PushButton { id: one; objectName: "one"; text: "One"; onClicked: single.openBelow(one) }
        PushButton { id: more; objectName: "more"; x: 400; text: "More"; onClicked: several.openBelow(more) }
        ListFlyout { id: single; names: ["A", "B"]; chosen: [0]; onPicked: log(chosen.join('+')) }
        ListFlyout { id: several; names: ["A", "B", "C"]; several: true; onPicked: log(chosen.join('+') || "none") }
    )");
    stage.ui.tap("one");
    EXPECT_EQ(stage.happened(), "") << "showing a choice is none";
    stage.ui.tap("choice1");
    EXPECT_TRUE(stage.ui.waitGone("choice1"));
    EXPECT_EQ(stage.happened(), "1");
    stage.ui.tap("one");
    stage.ui.item("choice1");
    for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Down, Qt::Key_Up, Qt::Key_Return})
        stage.ui.key(key);
    EXPECT_TRUE(stage.ui.waitGone("choice1"));
    EXPECT_EQ(stage.happened(), "0");
    stage.ui.tap("more");
    // The list stays open through all five taps and tells the choice after each. Rows stand in the
    // order in which they were chosen, so 2 comes before 0. chooseAll drops the choice while there
    // is one and takes all rows when there is none.
    for (const char *row : {"choice2", "choice0", "choice2", "chooseAll", "chooseAll"})
        stage.ui.tap(row);
    EXPECT_EQ(stage.happened(), "2 2+0 0 none 0+1+2");
}

// One holds a tablet with a thumb on the screen, or lays a hand on it.
TEST(Kit, WhatIsOpenTakesEachFingerThatMissesItAndNoneHoldsUpTheOthers)
{
    Stage stage(R"(
        PushButton { objectName: "below"; width: 800; height: 700; onClicked: log("below") }
        PushButton { objectName: "ask"; text: "Ask"; onClicked: dialog.open() }
        PushButton { objectName: "show"; x: 200; text: "Show"; onClicked: flyout.open() }
        DialogCard {
            id: dialog
            confirmText: "Create"
            onConfirmed: { log("confirmed"); close() }
            InputField { objectName: "name"; width: parent.width }
        }
        Flyout {
            id: flyout
            x: 300; y: 300
            PushButton { objectName: "inside"; text: "Inside"; onClicked: log("inside") }
        }
    )");
    Ui &ui = stage.ui;
    const QPoint corner(20, 680), card(300, 320);
    for (const QPoint thumb : {corner, card}) {
        SCOPED_TRACE(thumb == corner ? "on the shade" : "on the card");
        ui.tap("ask");
        ui.item("confirm");
        // Finger 1 comes down on the open dialog and rests there while the other finger gives the
        // field the focus and confirms. It lifts when the dialog has gone and the large button
        // lies under it: as the press was not made on that button, the release must not click it.
        ui.press(thumb, 1);
        ui.press("name");
        ui.lift();
        EXPECT_TRUE(ui.item("name")->hasActiveFocus());
        ui.press("confirm");
        ui.lift();
        EXPECT_TRUE(ui.waitGone("name"));
        ui.lift(1);
        EXPECT_EQ(stage.happened(), "confirmed") << "the thumb opens nothing";
    }
    for (const bool byMouse : {false, true}) {
        ui.tap("show");
        ui.tap("inside");
        EXPECT_EQ(stage.happened(), "inside");
        byMouse ? ui.click(corner) : ui.tap(corner);
        EXPECT_TRUE(ui.waitGone("inside"));
        EXPECT_EQ(stage.happened(), "") << "a tap that closes does nothing else";
        byMouse ? ui.click(corner) : ui.tap(corner);
        EXPECT_EQ(stage.happened(), "below");
    }
    ui.tap(QPoint(2, 400));
    EXPECT_EQ(stage.happened(), "below") << "only a mouse grips the rim of the window";
}

TEST(Kit, AClickClosesAllThatItMissesUpToADialog)
{
    Stage stage(R"(
        PushButton { objectName: "below"; width: 800; height: 700; onClicked: log("below") }
        DialogCard {
            id: dialog
            PushButton { id: button; objectName: "outer"; text: "Outer"; onClicked: outer.openBelow(button) }
            Flyout {
                id: outer
                padding: 40
                PushButton { id: more; objectName: "inner"; text: "Inner"; onClicked: inner.openBelow(more) }
                Flyout { id: inner; PushButton { objectName: "innermost"; text: "Innermost" } }
            }
        }
        Component.onCompleted: dialog.open()
    )");
    Ui &ui = stage.ui;
    ui.click("outer");
    ui.click("inner");
    ASSERT_TRUE(ui.item("innermost"));
    // The padding of 40 leaves a strip of the outer flyout around its button. A click there misses
    // the inner flyout but not the outer one, so only the inner one closes, and its button can be
    // clicked again.
    ui.click(ui.settled("inner") - QPoint(0, 40));
    EXPECT_TRUE(ui.waitGone("innermost"));
    ui.click("inner");
    ASSERT_TRUE(ui.item("innermost"));
    // This misses both flyouts, and both go. The dialog stays, to be cancelled next, and the
    // button below it gets nothing.
    ui.click(QPoint(20, 680));
    EXPECT_TRUE(ui.waitGone("inner"));
    ui.click("cancel");
    EXPECT_TRUE(ui.waitGone("outer"));
    EXPECT_EQ(stage.happened(), "");
}

// Who types fast waits for no keypad.
TEST(Kit, TabLeadsFromNumberToNumber)
{
    Stage stage(R"(
        DialogCard {
            id: dialog
            confirmText: "Create"
            onConfirmed: log("confirmed")
            Column {
                InputField { objectName: "name"; focus: true }
                NumberField { objectName: "length"; kind: KeypadModel.Length; unitType: 1 }
                NumberField { objectName: "angle"; kind: KeypadModel.Angle }
                IconButton { text: "Sizes" } // no field
                NumberField { objectName: "count"; decimals: 0; onClosed: log("closed") }
            }
        }
        Component.onCompleted: dialog.open()
    )");
    Ui &ui = stage.ui;
    const auto type = [&ui](const char *keys) {
        for (const char key : QByteArray(keys))
            if (key == '>' || key == '<')
                ui.key(key == '>' ? Qt::Key_Tab : Qt::Key_Backtab);
            else
                ui.type(QString(QChar(key)));
    };
    const auto texts = [&ui] {
        QStringList texts;
        for (const char *field : {"name", "length", "angle", "count"})
            texts << ui.item(field)->property("text").toString();
        return texts.join(", ").toStdString();
    };
    ui.item("name");
    // Tab passes the icon button. The count has no decimals, so the point in 1.2 is refused and 12
    // is left. Back in the angle, 45 replaces 120, because the first key in a number field begins
    // a new number.
    type("Top>25.5>120>1.2<45<");
    EXPECT_EQ(texts(), "Top, 25.5 cm, 45\u00b0, 12");
    EXPECT_FALSE(ui.has("keyEnter"));
    ui.click("count");
    // A comma works as the decimal point, and a zero is put before it: 0.5. In the text field
    // nothing is replaced, and Kitchen goes after Top.
    type("7<90<,5<Kitchen");
    EXPECT_EQ(texts(), "TopKitchen, 0.5 cm, 90\u00b0, 7");
    EXPECT_EQ(stage.happened(), "closed closed");
    type(">>30");
    // Two Returns confirm once, as one of them only ends the number being typed.
    ui.key(Qt::Key_Return);
    EXPECT_FALSE(ui.has("keyEnter"));
    ui.key(Qt::Key_Return);
    EXPECT_EQ(stage.happened(), "confirmed");
    EXPECT_EQ(texts(), "TopKitchen, 0.5 cm, 30\u00b0, 7");
}

// Qt 6.4 takes each second tap of a pen on the same place for half of a double one, however late it comes.
TEST(Kit, EachTapOfAPenCounts)
{
    Stage stage(R"(
        PushButton { objectName: "add"; text: "Add"; onClicked: log("added"); onDoubleClicked: log("twice") }
    )");
    const QPoint button = stage.ui.settled("add");
    Pen pen(stage.window.get());
    for (int i = 0; i < 3; ++i)
        pen.tap(button);
    EXPECT_EQ(stage.happened(), "added added added");
    // Moved 20 aside, so that this tap starts afresh and the press after it is the second half of
    // a real double tap. That gives "twice" in place of another "added".
    pen.tap(button + QPoint(20, 0));
    pen.press(button + QPoint(20, 0)); // at once
    pen.lift();
    EXPECT_EQ(stage.happened(), "added twice");
}

// What the window itself offers stays in reach, but no menu of the page.
TEST(Kit, ADialogLeavesTheWindowFree)
{
    Stage stage(R"(
        TitleBar {
            id: bar
            width: parent.width
            menus: TitleMenus { FlyoutMenu { objectName: "menu"; title: "File"; MenuEntry { objectName: "entry"; text: "New" } } }
        }
        DialogCard { id: dialog; InputField { objectName: "name"; focus: true } }
        Shortcut { enabled: !isCovered; sequences: ["Ctrl+Z"]; onActivated: log("undone") }
        onClosing: close => { log("closing"); close.accepted = false }
        Component.onCompleted: dialog.open()
    )");
    Ui &ui = stage.ui;
    ASSERT_TRUE(ui.item("name"));
    // While the dialog is open the menu does not open, and isCovered switches the shortcut off.
    // Once the dialog is cancelled both work again.
    ui.tap("menu");
    EXPECT_FALSE(ui.has("entry"));
    ui.key(Qt::Key_Z, Qt::ControlModifier);
    for (int i = 0; i < 3; ++i)
        ui.key(Qt::Key_Tab);
    EXPECT_EQ(stage.happened(), "");
    ui.tap("closeWindow");
    EXPECT_EQ(stage.happened(), "closing");
    ui.tap("minimizeWindow");
    EXPECT_TRUE(QTest::qWaitFor([&] { return stage.window->visibility() == QWindow::Minimized; }));
    stage.window->showNormal();
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("name"));
    ui.tap("menu");
    EXPECT_TRUE(ui.item("entry"));
    ui.key(Qt::Key_Escape);
    ui.key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(stage.happened(), "undone");
}

// The system keeps the release of the drag to itself.
TEST(Kit, AWindowCanBeMovedAndResizedAgainAndAgain)
{
    Stage stage("TitleBar { width: parent.width }");
    const QPointingDevice pen(
        "pen", 1, QInputDevice::DeviceType::Stylus, QPointingDevice::PointerType::Pen,
        QInputDevice::Capability::Position, 1, 3);
    // Sends one mouse event as coming from the given device and returns the object that then holds
    // the point exclusively, or null.
    const auto pressed = [&](const QPointingDevice *device, QEvent::Type type, QPoint at) {
        const bool isPress = type == QEvent::MouseButtonPress;
        QMouseEvent event(
            type, at, stage.window->mapToGlobal(at), isPress ? Qt::LeftButton : Qt::NoButton, Qt::LeftButton,
            {}, device);
        QCoreApplication::sendEvent(stage.window.get(), &event);
        return event.exclusiveGrabber(event.point(0));
    };
    // The handle takes the press; with the move the system takes over, and nothing in the window
    // may hold the point any longer. (300, 20) lies in the title bar and moves the window, (798,
    // 300) on the right rim resizes it. Each comes twice in a row, since the second press would
    // fail if the first drag had left something behind.
    for (const QPointingDevice *device : {QPointingDevice::primaryPointingDevice(), &pen})
        for (const QPoint handle : {QPoint(300, 20), QPoint(300, 20), QPoint(798, 300), QPoint(798, 300)}) {
            EXPECT_TRUE(pressed(device, QEvent::MouseButtonPress, handle));
            EXPECT_FALSE(pressed(device, QEvent::MouseMove, handle + QPoint(10, 10)));
        }
}

TEST(Kit, WordsOfNotesGiveWayToTheTitleOneAfterTheOther)
{
    Stage stage(R"(
        TitleBar {
            objectName: "bar"
            title: "A-104 – Miller kitchen"
            menus: TitleMenus { FlyoutMenu { objectName: "menu"; title: "File"; MenuEntry { objectName: "entry"; text: "New" } } }
            notes: [
                Item { width: 60; height: 48 },
                TitleNote { objectName: "saved"; icon.name: "check_circle"; text: "Saved" },
                TitleNote { objectName: "laser"; icon.name: "link_off"; text: "Laser not connected" }
            ]
        }
    )");
    QQuickItem *bar = stage.ui.item("bar");
    const auto hasWords = [&](const char *note) { return stage.ui.item(note)->width() > 48; };
    const std::pair<bool, bool> all{true, true}, last{false, true}, none{false, false};
    std::vector<std::pair<bool, bool>> seen;
    // Narrows the bar by one at a time and keeps each state only when it differs from the one
    // before. The three expected, and no more, mean that Saved loses its words first, the laser's
    // follow, and none come back in between. A note of 48 or less has only its icon.
    for (int width = 900; width >= 450; --width) {
        bar->setWidth(width);
        const std::pair now(hasWords("saved"), hasWords("laser"));
        if (seen.empty() || seen.back() != now)
            seen.push_back(now);
    }
    EXPECT_EQ(seen, (std::vector{all, last, none}));

    for (const int width : {250, 180}) {
        bar->setWidth(width);
        stage.ui.tap("menu");
        EXPECT_TRUE(stage.ui.item("entry")) << "no note lies over it, nor a button of the window";
        stage.ui.key(Qt::Key_Escape);
        EXPECT_TRUE(stage.ui.waitGone("entry"));
    }
}

TEST(Kit, AScreenReaderMayAskAboutAListThatGoes)
{
    const ScreenReader reader;
    Stage stage(R"(
        Loader {
            active: isShown
            sourceComponent: ChoiceField {
                objectName: "status"
                model: ["To template", "Templated"]
                currentIndex: 1
                onActivated: log("activated")
                onCurrentIndexChanged: log(currentIndex)
            }
        }
        property bool isShown: false
    )");
    for (const bool isOpen : {false, true}) {
        stage.window->setProperty("isShown", true);
        if (isOpen)
            stage.ui.click("status");
        stage.happened();
        stage.window->setProperty("isShown", false);
        // The Loader leaves its item to be deleted later, so this deletes it at once, before the
        // record is read. The current index could change as the model goes, and neither that nor
        // "activated" may be told.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        EXPECT_EQ(stage.happened(), "") << "nothing was chosen";
    }
}

TEST(Kit, FromOneMenuToTheNextTakesOneTap)
{
    Stage stage(R"(
        TitleBar {
            width: parent.width
            menus: TitleMenus {
                FlyoutMenu { objectName: "menuFile"; title: "File"; MenuEntry { objectName: "new"; text: "New" } }
                FlyoutMenu { objectName: "menuView"; title: "View"; MenuEntry { objectName: "zoom"; text: "Zoom" } }
            }
        }
    )");
    stage.ui.tap("menuFile");
    ASSERT_TRUE(stage.ui.item("new"));
    // One tap closes File and opens View. There is no wait before the check for "new": it must be
    // gone once "zoom" is there.
    stage.ui.tap("menuView");
    EXPECT_TRUE(stage.ui.item("zoom"));
    EXPECT_FALSE(stage.ui.has("new"));
    stage.ui.tap("menuView");
    EXPECT_TRUE(stage.ui.waitGone("zoom"));

    // The second half of a double tap closes nothing.
    const QPoint view = Ui::centre(stage.ui.item("menuView"));
    // The first tap opens the menu, and its second half must not close it; in the next round the
    // tap closes it, and the second half must not open it again.
    for (int i = 0; i < 2; ++i) {
        stage.ui.tap(view);
        stage.ui.endDoubleTap(view);
        EXPECT_EQ(stage.ui.has("zoom"), i == 0);
    }

    // The mouse has changed the menu before it clicks.
    stage.ui.click("menuFile");
    ASSERT_TRUE(stage.ui.item("new"));
    // Moving onto View while File is open changes the menu. A tap on the title of an open menu
    // closes it, as above, but this click comes just after the mouse opened it, and it must stay.
    QTest::mouseMove(stage.window.get(), view);
    ASSERT_TRUE(stage.ui.item("zoom"));
    stage.ui.click(view);
    EXPECT_TRUE(stage.ui.has("zoom"));
}

TEST(Kit, TheTapThatStopsAListChoosesNothing)
{
    Stage stage(R"(
        ListView {
            objectName: "list"
            width: 300; height: 700
            model: 200
            maximumFlickVelocity: 300; flickDeceleration: 200 // a busy computer taps late
            delegate: ListRow {
                required property int index
                objectName: "row" + index
                width: 300
                text: index
                onClicked: log(text)
            }
        }
    )");
    Ui &ui = stage.ui;
    QQuickItem *list = ui.item("list");
    const auto isMoving = [&] { return list->property("moving").toBool(); };
    const QPoint at(150, 600);
    // Rows are 64 high. With contentY 100 the point at 600 lies 700 down the list, 60 into its
    // row; 32 - 60 moves it up by 28 to 572, the middle of that row.
    const auto row = [&] { // its middle: a finger that rolls over to the next one chooses neither
        return at + QPoint(0, 32 - int(std::fmod(list->property("contentY").toReal() + at.y(), 64)));
    };
    for (const bool byMouse : {false, true}) {
        SCOPED_TRACE(byMouse ? "mouse" : "finger");
        ASSERT_TRUE(ui.glide("list", {0, -200}));
        // Each round needs a list in motion. The first tap stops it and chooses nothing, the next
        // one, on the resting list, chooses, and glide() sets it moving for the following round.
        // The last glide runs out below before the mouse has its turn.
        for (const int speed : {0, 1}) { // as it is now, and when it has almost stopped
            const auto isSlow = [&] { return list->property("verticalVelocity").toReal() < 100; };
            ASSERT_TRUE(QTest::qWaitFor([&] { return !speed || isSlow(); }));
            ASSERT_TRUE(isMoving());
            byMouse ? ui.click(at) : ui.tap(at);
            EXPECT_TRUE(QTest::qWaitFor([&] { return !isMoving(); }));
            EXPECT_EQ(stage.happened(), "");
            byMouse ? ui.click(row()) : ui.tap(row());
            EXPECT_NE(stage.happened(), "");
            ASSERT_TRUE(ui.glide("list", {0, -200}));
        }
        ASSERT_TRUE(QTest::qWaitFor([&] { return !isMoving(); }));
    }

    // Who presses the wheel turns it a little.
    const auto turnWheel = [&] {
        QWheelEvent turn(
            at, stage.window->mapToGlobal(at), {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase,
            false);
        turn.setTimestamp(1'000'000'000); // later than all before, however long the tests have run
        QCoreApplication::sendEvent(stage.window.get(), &turn);
        return QTest::qWaitFor(isMoving, 1000);
    };
    for (const bool isFlicked : {false, true}) {
        SCOPED_TRACE(isFlicked ? "flicked" : "turned");
        EXPECT_TRUE(isFlicked ? ui.glide("list", {0, -200}) : turnWheel());
        // Pressing the wheel on the moving list chooses no row, whether a flick or the wheel set
        // it going. Once it rests, an ordinary click does.
        QTest::mouseClick(stage.window.get(), Qt::MiddleButton, {}, at);
        EXPECT_EQ(stage.happened(), "");
        ASSERT_TRUE(QTest::qWaitFor([&] { return !isMoving(); }));
        ui.click(row());
        EXPECT_NE(stage.happened(), "");
    }
}

TEST(Kit, FingersThatSlipOrRollOffChangeNothingElse)
{
    Stage stage(R"(
        TurnSlider { id: slider; objectName: "slider"; width: 400; onMoved: log(value) }
        AngleDial { objectName: "dial"; y: 60; onPicked: degrees => log("picked" + degrees) }
        InputArea { objectName: "note"; y: 420; width: 400; text: "Line of a long note\n".repeat(30) }
    )");
    Ui &ui = stage.ui;
    QQuickItem *slider = ui.item("slider");
    ui.press("slider");
    ui.drag(Ui::centre(slider) + QPoint(100, 0));
    ui.nextFrame(); // with which moves arrive
    // Read after the frame in which the last move arrives, and the record is emptied. The finger
    // then lifts at the same place, which must neither change the value nor log anything.
    const QVariant turned = slider->property("value");
    stage.happened();
    ui.lift();
    EXPECT_EQ(slider->property("value"), turned);
    EXPECT_EQ(stage.happened(), "");

    // The mark for 90 lies 110 above the centre. The finger comes down on it and rolls 12 towards
    // the centre before it lifts, and the mark is picked once all the same.
    const QPoint mark = Ui::centre(ui.item("dial")) - QPoint(0, 110);
    ui.press(mark);
    ui.move(mark + QPoint(0, 12));
    ui.lift();
    EXPECT_EQ(stage.happened(), "picked90");

    const auto parts = ui.item("note")->findChildren<QQuickItem *>();
    const auto found
        = std::ranges::find_if(parts, [](auto *part) { return part->inherits("QQuickFlickable"); });
    ASSERT_NE(found, parts.end());
    const QQuickItem *list = *found;
    const QPoint note = Ui::centre(list);
    const auto at = [&] { return list->property("contentY").toReal(); };
    ui.tap(note);
    for (const int by : {-60, -60, 60}) {
        const qreal before = at();
        ui.flick(note, {0, by});
        ASSERT_TRUE(QTest::qWaitFor([&] { return !list->property("moving").toBool(); }));
        // A flick upwards (-60) makes contentY grow and one downwards makes it shrink, so the
        // product is positive whenever the text followed the finger.
        EXPECT_GT((before - at()) * by, 0);
    }
    // More than the text has room for. It must rest exactly at contentHeight less the visible
    // height, and still be there right after one more flick.
    for (int i = 0; i < 12; ++i) // and on, where the text ends
        ui.flick(note, {0, -60});
    ASSERT_TRUE(QTest::qWaitFor([&] { return !list->property("moving").toBool(); }));
    const qreal end = list->property("contentHeight").toReal() - list->height();
    EXPECT_EQ(at(), end);
    ui.flick(note, {0, -60});
    EXPECT_EQ(at(), end);
}
