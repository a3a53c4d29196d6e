/*
 * Drives the program's pages through a window as a user would, with mouse, touch and keys, and
 * checks what the session, the stored job and the view make of it. Three subjects run through the
 * tests: one session handed from page to page, the pointer going either to the command or to the
 * view, and what a tap hits on a drawing. PlainDesigner takes the place of a page and
 * ListeningCommand that of a command, so that events can be seen without other effects. Much is
 * answered later, so tests wait for a state before they go on.
 */
#include "ui/templating/OpenPage.h"

#include "exchange/OutputFile.h"
#include "model/elements/LineElement.h"
#include "session/DesignCommand.h"
#include "storage/LoadedJob.h"
#include "support/ScreenReader.h"
#include "ui/designer/ActionTable.h"
#include "ui/templating/DrawingSurface.h"

using namespace vardel;

namespace {

// A designer that shows nothing
class PlainDesigner : public DesignerPageModel
{
public:
    PlainDesigner()
        : DesignerPageModel(Photos, kRows, nullptr)
    {
    }
    CommandUndoRedo *undoRedo() const override { return nullptr; }
    void onSession(bool isTakenOver) override { hasTakenOver = isTakenOver; }

    bool hasTakenOver = false;

private:
    static inline const ActionRow kRows[] = {acts("start", "home", "home"), acts("start", "later", "")};
};

// Writes down what it hears of the pointer.
class ListeningCommand : public DesignCommand
{
public:
    // wantsDrags decides what isPointerInteractionEnabled answers: with true a drag reaches the
    // command as down, move and up, with false it moves the view unless panning is locked.
    ListeningCommand(SessionContext &session, const CommandRow &row, bool wantsDrags = false)
        : DesignCommand(session, row)
        , wantsDrags(wantsDrags)
    {
    }
    bool isPointerInteractionEnabled() const override { return wantsDrags; }
    void onPagePointClicked(Point) override { heard << "click"; }
    void onPointerDown(Point at, const HitResult *) override
    {
        heard << "down";
        pressedAt = at;
    }
    // The number of moves depends on how frames fall, so a run of them is kept as one word and can
    // be compared with a fixed text.
    void onPointerMove(Point, std::chrono::milliseconds) override
    {
        if (heard.isEmpty() || heard.last() != "move")
            heard << "move";
    }
    void onPointerUp(Point, std::chrono::milliseconds) override { heard << "up"; }
    void onPointerCancel() override { heard << "cancel"; }

    bool isReadyToExecute() const override { return false; }
    void executeCommand(bool) override { }
    void undo() override { }
    void redo() override { }
    void undoLastStep() override { }
    void updateUi() override { }

    const bool wantsDrags;
    QStringList heard;
    Point pressedAt;
};

} // namespace

TEST(Designer, TheSessionGoesAlongToTheNextOne)
{
    OpenPage open;
    const auto session = open.page->session();
    const QUuid job = session->job->entity.id;
    open.ui().click("pageSelector");
    open.ui().click("addBlankPage");
    ASSERT_EQ(session->job->drawings().size(), 1);

    PlainDesigner next;
    // The new page opens while the one before still holds the session; it must get that very
    // session and not load the job again.
    next.open();
    EXPECT_TRUE(next.hasTakenOver);
    EXPECT_EQ(next.session(), session);
    open.window.reset(); // the page before goes once the next one is there
    EXPECT_EQ(open.shell.session, session);
    EXPECT_FALSE(session->isHeadless());
    // This change is made after the old page has gone, so finding "Island" in the store below
    // proves that the session still saves.
    session->job->drawing()->entity.name = "Island";
    session->job->drawing()->save();

    static_cast<PageAction *>(next.action("home"))->trigger();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
    EXPECT_FALSE(open.shell.session);
    const auto stored = jobs::load(open.company.store, job);
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->drawings.front().name, "Island");
}

// The home page and all designers, as the program shows them
class AllPages : public PageWindow
{
public:
    // Without mayNest nobody is signed in and no feature is added, which is how the nesting tab
    // comes to be disabled.
    explicit AllPages(bool mayNest = true)
    {
        if (mayNest) {
            // In SQLite's JSON paths [#] is the place behind the last one, so 5 joins the features
            // that are there.
            EXPECT_TRUE(company.db.execute("update entity set attributes = json_insert(attributes, "
                                           "'$.features[#]', 5) where type_id = 12"));
            company.signIn();
            shell.setUser(company.store.user);
        }
        // The job may not be there yet when the constructor ends, so tests wait for page() before
        // they use shell.session.
        shell.openJob(add("Kitchen").toString());
        open("Pages", {1600, 1000});
    }
    DesignerPageModel *page(const char *type) // once it is there and the one before has gone
    {
        // During a change of pages both models may exist, and null for that time lets qWaitFor go
        // on waiting. The type needs its namespace, as inherits() compares full class names.
        const auto pages = window->findChildren<DesignerPageModel *>();
        return pages.size() == 1 && pages[0]->isOpen() && pages[0]->inherits(type) ? pages[0] : nullptr;
    }
};

TEST(Designer, TabsLeadFromPageToPageWithOneSession)
{
    AllPages open;
    Ui ui = open.ui();
    // Starting from templating, this visits nesting and photos twice and templating once more, so
    // that pages are also entered again after they were left.
    static constexpr struct {
        const char *tab, *name, *type;
    } pages[]
        = {{"tab1", "nesting", "vardel::NestingPageModel"},
           {"tab2", "photos", "vardel::PhotosPageModel"},
           {"tab1", "nesting", "vardel::NestingPageModel"},
           {"tab0", "templating", "vardel::TemplatingPageModel"},
           {"tab2", "photos", "vardel::PhotosPageModel"}};
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page("vardel::TemplatingPageModel"); }));
    // The weak pointer lets the window's destructor wait until nobody holds the job any longer.
    open.openedJob = open.shell.session;
    open.shell.session->job->createBlankDrawing();
    open.shell.session->commands.createCommand("DrawLineCommand", true);
    open.window->resize(1024, 640);
    // Taken once, as each page has to place its tabs where the one before had them.
    const QPoint photos = ui.settled("tab2");
    for (const auto &[tab, name, type] : pages) {
        ui.click(tab);
        DesignerPageModel *page = nullptr;
        ASSERT_TRUE(QTest::qWaitFor([&] { return (page = open.page(type)); })) << name;
        EXPECT_EQ(open.shell.page(), name);
        EXPECT_EQ(page->session(), open.openedJob.lock());
        EXPECT_EQ(ui.settled("tab2"), photos) << "the tabs stay in place on " << name;
        ui.key(Qt::Key_Z, Qt::ControlModifier); // also where nothing can be undone

        // Names may repeat from page to page, but each means one thing on each.
        std::set<std::string_view> known;
        // A code that does not fit the page ends the condition before the insert, so just the
        // names of fitting codes must differ.
        for (const ActionCode &code : actionCodes())
            EXPECT_TRUE(!code.fits(*page) || known.insert(code.name).second) << code.name << " on " << name;
    }
    ui.click("home");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
}

TEST(Designer, OnATabletTurnedUprightAllOfTheBarsIsInReach)
{
    AllPages open;
    open.add("Miller kitchen");
    Ui ui = open.ui();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page("vardel::TemplatingPageModel"); }));
    open.openedJob = open.shell.session;
    open.window->setMinimumSize({});
    open.window->resize(640, 1024);

    const auto page = open.shell.session->job->createBlankDrawing();
    // Looks for the colour of the mark for unsaved work along row 18 of the window's top bar, and
    // tells whether that agrees with what is expected. Waiting with false thus waits until the
    // mark is gone.
    const auto tellsOfUnsaved = [&](bool isUnsaved) {
        const QImage bar = open.window->grabWindow().copy(0, 0, 640, 48);
        bool isMarked = false;
        for (int x = 0; x < bar.width(); ++x)
            isMarked |= bar.pixelColor(x, 18) == QColor("#F0B04A");
        return isMarked == isUnsaved;
    };
    // With the database closed the save fails, which brings the mark; the save after opening it
    // again takes it away.
    open.company.db.close();
    page->save();
    EXPECT_TRUE(QTest::qWaitFor([&] { return tellsOfUnsaved(true); }));
    ASSERT_TRUE(open.company.db.open());
    page->save();
    EXPECT_TRUE(QTest::qWaitFor([&] { return tellsOfUnsaved(false); }));
    for (const auto &[tapped, opened] :
         {std::pair("pageSelector", "pages"), {"menuHelp", "openAboutDialog"}}) {
        ui.tap(tapped);
        EXPECT_TRUE(ui.item(opened)) << tapped;
        ui.key(Qt::Key_Escape);
        ASSERT_TRUE(ui.waitGone(opened));
    }

    open.settings.general.set("ShowNotWelcomeMessage", true);
    ui.tap("home");
    ASSERT_TRUE(ui.item("job:Miller kitchen"));
    ui.settled("job:Miller kitchen");
    const auto texts = ui.item("job:Miller kitchen")->findChildren<QQuickItem *>();
    // An item may hold the name and still be squeezed to no width or cut short, so all three are
    // asked of the same item.
    EXPECT_TRUE(std::ranges::any_of(texts, [](const QQuickItem *text) {
        return text->property("text") == "Miller kitchen" && text->width() > 0
            && !text->property("truncated").toBool();
    })) << "its name can be read";
    ui.tap("search");
    ui.type("Miller");
    EXPECT_GT(ui.item("search")->width(), 200) << "what is searched can be read";
    ui.tap("searchClear");
    EXPECT_TRUE(ui.item("company"));
}

TEST(Designer, ATabTappedBeforeTheJobIsOpenCanBeTappedAgain)
{
    AllPages open;
    Ui ui = open.ui();
    {
        // The open transaction keeps the job from loading while the tab is clicked. The inner
        // block ends it, and the load goes on.
        const Database::Transaction held(open.company.db); // the job waits for it
        ui.click("tab1");
        ASSERT_FALSE(open.shell.session);
    }
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page("vardel::TemplatingPageModel"); }));
    open.openedJob = open.shell.session;
    ui.click("tab1");
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.page("vardel::NestingPageModel"); }));
}

TEST(Designer, NestingIsForThoseWhoMay)
{
    AllPages open(false);
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page("vardel::TemplatingPageModel"); }));
    open.openedJob = open.shell.session;
    ASSERT_TRUE(open.ui().item("tab2"));
    EXPECT_FALSE(open.ui().item("tab1", 100)->isEnabled());
    const Toasts &toasts = *open.page("vardel::TemplatingPageModel")->toasts();
    // The tab is disabled, so the click is aimed at its place in the window.
    open.ui().click(open.ui().settled("tab1"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return toasts.rowCount() == 1; })) << "it says why";
}

TEST(Designer, APageThatIsLeftBeforeItIsThereTakesNothingAlong)
{
    AllPages open;
    const auto isBack = [&] { return open.page("vardel::TemplatingPageModel"); };
    ASSERT_TRUE(QTest::qWaitFor(isBack));
    open.openedJob = open.shell.session;
    // Waits from 0 to 110 ms catch each page at twelve stages of its coming; going back before it
    // is done must bring the same session.
    for (const char *page : {"nesting", "photos"})
        for (int ms = 0; ms < 120; ms += 10) {
            open.shell.showDesigner(page);
            QTest::qWait(ms);
            open.shell.showDesigner("templating");
            ASSERT_TRUE(QTest::qWaitFor(isBack)) << page << " after " << ms;
            EXPECT_EQ(isBack()->session(), open.openedJob.lock());
        }
}

TEST(Designer, OpenedFilesBecomePagesWhereverTheUserIs)
{
    AllPages open;
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page("vardel::TemplatingPageModel"); }));
    open.openedJob = open.shell.session;
    const QString file = open.company.folder.filePath("line.dxf");
    // DXF is made of pairs, a group code and its value: 8 names layer A, 10 and 20 give the start
    // (0, 0), 11 and 21 the end (9, 0).
    ASSERT_TRUE(writeFile(
        file, "0\nSECTION\n2\nENTITIES\n0\nLINE\n8\nA\n10\n0\n20\n0\n11\n9\n21\n0\n0\nENDSEC\n0\nEOF\n"));
    std::size_t pages = 0;
    for (const char *tab : {"tab1", "tab2"}) {
        open.ui().click(tab);
        // Either page will do, since what matters is that the files are opened away from
        // templating, to which the program must go by itself.
        ASSERT_TRUE(QTest::qWaitFor(
            [&] { return open.page("vardel::NestingPageModel") || open.page("vardel::PhotosPageModel"); }));
        open.shell.openFiles({file});
        ++pages;
        ASSERT_TRUE(open.ui().item("uses0")); // its layer
        open.ui().click("confirm");
        open.ui().click("confirm"); // its unit
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.session->job->drawings().size() == pages; }));
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.page("vardel::TemplatingPageModel"); }));
    }

    open.shell.session->commands.createCommand("LabelTextCommand", true);
    open.ui().click("text");
    ASSERT_TRUE(open.ui().item("labelText"));
    open.shell.openFiles({file});
    EXPECT_TRUE(open.shell.hasFiles()) << "they wait while the user types";
    open.ui().click("cancel");
    ASSERT_TRUE(open.ui().item("uses0"));
    open.ui().click("cancel");
    EXPECT_TRUE(open.ui().waitGone("uses0"));
}

TEST(Designer, TheWindowClosesOnceTheJobIsStored)
{
    OpenPage open;
    bool wantsToQuit = false;
    QObject::connect(&open.shell, &Shell::quit, [&] { wantsToQuit = true; });
    open.ui().click("pageSelector");
    open.ui().click("addBlankPage");
    // The closed database makes the save fail, so there is unsaved work when the window wants to
    // close.
    open.company.db.close();
    open.page->session()->job->drawing()->save();
    EXPECT_FALSE(open.shell.mayClose());
    open.ui().click("cancel"); // stays
    ASSERT_TRUE(open.ui().waitGone("cancel"));
    EXPECT_FALSE(wantsToQuit);

    // The first question was declined, so closing has to ask again. This time the store is open,
    // the retry succeeds and quit is sent, after which mayClose lets the window go.
    EXPECT_FALSE(open.shell.mayClose());
    ASSERT_TRUE(open.ui().item("confirm"));
    ASSERT_TRUE(open.company.db.open());
    open.ui().click("confirm"); // tries again
    ASSERT_TRUE(QTest::qWaitFor([&] { return wantsToQuit; }));
    EXPECT_TRUE(open.shell.mayClose());
}

TEST(Designer, ThePointerTellsWhatTheMouseDoes)
{
    AllPages open;
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page("vardel::TemplatingPageModel"); }));
    open.openedJob = open.shell.session;
    open.shell.session->job->showDrawing(open.shell.session->job->createBlankDrawing());
    Ui ui = open.ui();
    const auto isOver = [&](const char *item, Qt::CursorShape shape) {
        QTest::mouseMove(open.window.get(), ui.settled(item));
        return QTest::qWaitFor([&] { return open.window->cursor().shape() == shape; });
    };
    EXPECT_TRUE(isOver("canvas", Qt::ArrowCursor));
    QTest::keyPress(open.window.get(), Qt::Key_Space);
    EXPECT_TRUE(isOver("canvas", Qt::OpenHandCursor)) << "it moves the view";
    QTest::keyRelease(open.window.get(), Qt::Key_Space);
    ui.click("menuFile");
    ui.click("savePageJpg");
    EXPECT_TRUE(isOver("fileName", Qt::IBeamCursor));
    ui.click("cancel");
}

// A wheel turns in notches; two fingers on a touchpad go much further.
TEST(Designer, WheelAndTouchPadZoomByAsMuchAsAHandMeans)
{
    OpenPage open;
    auto *canvas = qobject_cast<DrawingSurface *>(open.ui().item("canvas"));
    const QPointF at = Ui::centre(canvas);
    // Sends the wheel events straight to the window and returns the ratio of zooms. Each carries
    // the 120 of one notch, so that only phase and pixels tell a touchpad from a mouse.
    const auto zoomedBy = [&](Qt::ScrollPhase phase, QPoint pixels, int turns) {
        const float before = canvas->zoom();
        for (int i = 0; i < turns; ++i) {
            QWheelEvent turn(
                at, open.window->mapToGlobal(at), pixels, {0, 120}, Qt::NoButton, Qt::NoModifier, phase,
                false);
            QCoreApplication::sendEvent(open.window.get(), &turn);
        }
        return canvas->zoom() / before;
    };
    canvas->viewport().centerZoomOnPoint(1, at);
    EXPECT_NEAR(zoomedBy(Qt::NoScrollPhase, {}, 1), 1.3, 0.01);
    canvas->viewport().centerZoomOnPoint(1, at);
    // Five turns of 10 pixels come to the same 1.3 as one notch. Counted as notches they would
    // give 1.3 to the fifth power, about 3.7.
    EXPECT_NEAR(zoomedBy(Qt::ScrollUpdate, {0, 10}, 5), 1.3, 0.01);
}

// A command hears of every press also the end, and never of one that moved the view.
TEST(Designer, PointersReachTheCommandOrMoveTheView)
{
    OpenPage open;
    open.ui().click("pageSelector");
    open.ui().click("addBlankPage");
    auto *canvas = qobject_cast<DrawingSurface *>(open.ui().item("canvas"));
    SessionContext &session = *open.page->session();
    static const CommandRow row = commandRow<ListeningCommand>("ListeningCommand", CommandGroup::Multi, "");
    Ui ui = open.ui();
    QPoint at = Ui::centre(canvas);
    const auto by = [&](int pixels) { return at + QPoint(pixels, 0); };

    // Else it hovers over the next command, too, whenever a frame comes.
    const auto putMouseAside = [&] { QTest::mouseMove(open.window.get(), {1, 1}); };
    putMouseAside();

    // The gestures hold this variable by reference, so each sees the command that the loop has
    // just made.
    std::shared_ptr<ListeningCommand> command;
    // The numbers in cases are positions in this list, so a new gesture belongs at the end.
    const std::pair<const char *, std::function<void()>> gestures[] = {
        {"tap",
         [&] {
             // 15 pixels still count as a tap, while the 30 of the next gesture begin a drag.
             ui.press(at);
             ui.move(by(15));
             ui.lift();
         }},
        {"drag",
         [&] {
             ui.press(at);
             ui.move(by(30));
             ui.move(by(60));
             ui.lift();
         }},
        {"pinch after a drag",
         [&] {
             ui.press(at);
             ui.move(by(30));
             // The second finger turns the drag into a pinch: the command hears cancel, and the
             // view moves from there on.
             ui.press(by(100), 1);
             ui.move(by(170), 1);
             ui.lift(1);
             ui.move(by(60));
             ui.lift();
         }},
        {"other command during a drag",
         [&] {
             ui.press(at);
             ui.move(by(30));
             ui.nextFrame(); // moves arrive with it
             session.commands.cancelCommand();
             ui.move(by(60));
             ui.lift();
         }},
        {"double tap",
         [&] {
             ui.tapAgain(at);
             ui.endDoubleTap(at);
         }},
        {"taken back by the system",
         [&] {
             ui.press(at);
             ui.drag(by(60));
             ui.takeTouchBack();
         }},
        {"wheel pressed during a drag",
         [&] {
             QTest::mousePress(open.window.get(), Qt::LeftButton, {}, at);
             command->heard.removeAll("move"); // it may have hovered before
             QTest::mouseMove(open.window.get(), by(30));
             QTest::mousePress(open.window.get(), Qt::MiddleButton, {}, by(30));
             QTest::mouseRelease(open.window.get(), Qt::MiddleButton, {}, by(30));
             QTest::mouseMove(open.window.get(), by(60));
             EXPECT_FALSE(command->heard.contains("up"));
             QTest::mouseRelease(open.window.get(), Qt::LeftButton, {}, by(60));
             putMouseAside();
             while (command->heard.endsWith("move")) // it may hover afterwards, too
                 command->heard.removeLast();
         }},
    };
    // What the command hears and whether the view moves. A drag that is not wanted moves the view
    // and stays unheard; with panning locked the view stays, and the command hears a move and a
    // click.
    const struct {
        bool wantsDrags;
        int gesture;
        const char *heard;
        bool movesView, isPanLocked = false;
    } cases[] = {
        {false, 0, "click", false},
        {false, 1, "", true},
        {true, 0, "click", false},
        {true, 1, "down move up", false},
        {true, 2, "down move cancel", true},
        {true, 3, "down move cancel", false},
        {false, 1, "move click", false, true},
        {false, 4, "click", false},
        {true, 5, "down move cancel", false},
        {true, 6, "down move up", false},
        {false, 0, "click", false},
    };
    for (const auto &[wantsDrags, gesture, heard, movesView, isPanLocked] : cases) {
        at += QPoint(0, 25); // taps on one spot would be a double one
        open.page->setPanLocked(isPanLocked);
        SCOPED_TRACE(std::string(gestures[gesture].first) + (wantsDrags ? ", wanted" : ""));
        command = std::make_shared<ListeningCommand>(session, row, wantsDrags);
        session.commands.createCommandAndActivate(command);
        const QTransform view = canvas->viewport().transform();
        // Taken before the gesture, which may move the view and with it the page point below the
        // finger.
        const Point pressed = canvas->viewport().toPage(canvas->mapFromScene(at));
        gestures[gesture].second();
        EXPECT_EQ(command->heard.join(' ').toStdString(), heard);
        EXPECT_EQ(canvas->viewport().transform() != view, movesView);
        // A command that heard no press has no valid pressedAt. Otherwise the point has to be the
        // place of the first touch, not one further on where the drag was noticed.
        const bool isWhereTheFingerCameDown
            = !command->pressedAt.isValid() || command->pressedAt.closeTo(pressed, 0.01);
        EXPECT_TRUE(isWhereTheFingerCameDown);
    }
}

TEST(Designer, ATapOnAMessageIsNotForTheDrawingBelow)
{
    OpenPage open;
    Ui ui = open.ui();
    ui.click("pageSelector");
    ui.click("addBlankPage");
    SessionContext &session = *open.page->session();
    static const CommandRow row = commandRow<ListeningCommand>("ListeningCommand", CommandGroup::Multi, "");
    const auto command = std::make_shared<ListeningCommand>(session, row);
    session.commands.createCommandAndActivate(command);
    open.page->toasts()->showIssue("Gap", "Edge", {}, Toasts::untilClosed);
    const QPoint message = ui.settled("closeToast") - QPoint(150, 0);
    ui.tap(message);
    ui.press(message);
    // The message goes while the finger is down. The press began on it, so lifting must not become
    // a click on the drawing that now lies free.
    open.page->toasts()->clear();
    ASSERT_TRUE(ui.waitGone("closeToast"));
    ui.lift();
    EXPECT_FALSE(command->heard.contains("click"));
    ui.tap(message);
    EXPECT_TRUE(command->heard.contains("click")) << "the drawing is free again";
}

TEST(Designer, ATextFollowsAMouseThatMovesLittle)
{
    OpenPage open;
    Ui ui = open.ui();
    ui.click("pageSelector");
    ui.click("addBlankPage");
    open.page->session()
        ->commands.createCommand("LabelTextCommand", true)
        ->setSetting("text", QString("Sink"));
    const ElementList &elements = open.page->drawing()->entity.elements;
    auto *canvas = qobject_cast<DrawingSurface *>(ui.item("canvas"));
    const QPoint at = Ui::centre(canvas);
    // At a zoom of 4 the 12 pixels are 3 units of the page; dragged() multiplies by the zoom
    // again, so its results are in pixels.
    canvas->viewport().centerZoomOnPoint(4, at);
    const auto dragged = [&](QPoint from) { // by how many pixels
        const float before = elements.front()->origin().x;
        QTest::qWait(70); // else it is a double click
        QTest::mousePress(open.window.get(), Qt::LeftButton, {}, from);
        QTest::mouseMove(open.window.get(), from + QPoint(12, 0));
        QTest::mouseRelease(open.window.get(), Qt::LeftButton, {}, from + QPoint(12, 0));
        return std::lround((elements.front()->origin().x - before) * canvas->zoom());
    };
    QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, at);
    ASSERT_EQ(elements.size(), 1u);
    EXPECT_EQ(dragged(at), 0) << "a click chooses it";
    EXPECT_EQ(dragged(at), 12);
    // The text has moved by 12 pixels, so the next press has to start there.
    EXPECT_EQ(dragged(at + QPoint(12, 0)), 12);
    EXPECT_EQ(dragged(at + QPoint(0, 100)), 0);
    EXPECT_EQ(elements.size(), 2u) << "a click beside it writes the next one";
}

// Radius and notch want both lines of a corner, where they lie close together.
TEST(Designer, TwoQuickTapsChooseTwoLinesButADoubleTapChoosesOne)
{
    OpenPage open;
    open.ui().click("pageSelector");
    open.ui().click("addBlankPage");
    auto *canvas = qobject_cast<DrawingSurface *>(open.ui().item("canvas"));
    DrawingContext &page = *open.page->drawing();
    page.entity.elements = ElementList{
        std::make_shared<LineElement>(Point{0, 0}, Point{100, 0}),
        std::make_shared<LineElement>(Point{0, 0}, Point{0, 100})};
    // The elements were set directly, so the page has to be told before it can work out the edges
    // that taps are compared with.
    page.geometryChanged();
    ASSERT_TRUE(QTest::qWaitFor([&] { return page.isAdorned(); })) << "lines are hit by their edges";
    open.ui().settled("canvas");
    canvas->bestFit();
    // Gives the point in the window that lies so many pixels from the corner at (0, 0); up is
    // subtracted, as y grows downwards there.
    const auto near = [&](int right, int up) {
        return canvas->mapToScene(canvas->viewport().toCanvas({0, 0})).toPoint() + QPoint(right, -up);
    };
    // The first tap is 13 pixels to the right, on the level line. A second one 13 pixels up lies
    // on the other line, so both are chosen; one at 16 to the right is only 3 pixels on and counts
    // as a double tap on one line.
    const std::pair<QPoint, int> seconds[] = {{near(0, 13), 2}, {near(16, 0), 1}};
    for (const auto &[second, chosen] : seconds) {
        const auto command = open.page->session()->commands.createCommand("DrawNotchCommand", true);
        open.ui().tap(near(13, 0));
        open.ui().endDoubleTap(second);
        EXPECT_EQ(command->selectedElements().size(), chosen);
    }
}

// Lines are found from half a metre away, which may be far beyond the border of a small view.
TEST(Designer, ATapFindsOnlyWhatIsInSight)
{
    OpenPage open;
    open.ui().click("pageSelector");
    open.ui().click("addBlankPage");
    auto *canvas = qobject_cast<DrawingSurface *>(open.ui().item("canvas"));
    DrawingContext &page = *open.page->drawing();
    page.entity.elements = ElementList{std::make_shared<LineElement>(Point{-50, 0}, Point{50, 0})};
    page.geometryChanged();
    ASSERT_TRUE(QTest::qWaitFor([&] { return page.isAdorned(); }));
    open.ui().settled("canvas");
    open.page->session()->commands.createCommand("EraseElementCommand", true);
    const QPointF middle = canvas->boundingRect().center();
    constexpr float kZoom = 40; // shows some 20 centimetres to each side
    // Both distances are within the reach of half a metre, but the line is in view just for 10.
    // The round with 30 must come first, as the other one erases the line.
    for (const double below : {30, 10}) {
        canvas->viewport().centerZoomOnPoint(kZoom, middle);
        const Point shown = canvas->viewport().toPage(middle);
        // Puts the middle of the view at x 0 and at the wanted distance from the line, which lies
        // on y 0.
        canvas->viewport().pan(shown.x, shown.y - below);
        canvas->viewMoved();
        open.ui().tap(canvas->mapToScene(middle).toPoint());
        EXPECT_EQ(page.entity.elements[0]->isDeleted, below == 10);
    }
}

// What rests on its page has nothing to go back to.
TEST(Designer, EscapeAndTheButtonEndACommandAsItsRowSays)
{
    OpenPage open;
    const struct {
        CommandEnd end;
        const char *button;
    } cases[] = {{CommandEnd::Cancel, "Cancel"}, {CommandEnd::Done, "Done"}, {CommandEnd::None, ""}};
    for (const auto &[end, button] : cases) {
        const CommandRow row
            = commandRow<ListeningCommand>("ListeningCommand", CommandGroup::Multi, "", {}, nullptr, end);
        SessionContext &session = *open.page->session();
        session.commands.createCommandAndActivate(std::make_shared<ListeningCommand>(session, row));
        EXPECT_EQ(open.page->command()->end(), button);
        EXPECT_EQ(open.page->command()->property("steps"), "") << "there is but one";
        // The key goes to the item with the focus, which has to be the page for its Escape to
        // count.
        open.ui().item("TemplatingPage")->forceActiveFocus();
        open.ui().key(Qt::Key_Escape);
        // Both sides are true just for None: Escape ends the other two, and the command that is
        // left is cancelled below.
        EXPECT_EQ(open.page->running() != nullptr, end == CommandEnd::None);
        session.commands.cancelCommand();
    }
}

TEST(Designer, AnOnScreenKeyboardHearsThatNoTextFieldHasTheFocus)
{
    // It must be there before the page to hear where the focus goes as the window opens.
    const ScreenReader keyboard;
    const OpenPage open;
    EXPECT_EQ(keyboard.focused, QAccessible::Pane);
}
