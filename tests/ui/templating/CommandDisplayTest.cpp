/*
 * Tests what a running command draws over the page and in its preview. Some tests fill a display
 * list and count or measure what is in it; the others open a window, move the mouse and compare
 * pictures of the canvas. Following is the command that most of them start: it remembers the
 * pointer and notes when it was drawn. Pictures are taken only after the page has its lengths and
 * the canvas has settled, as drawing goes on after a change.
 */
#include "ui/templating/CommandDisplay.h"

#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/ReferencePointElement.h"
#include "render/DisplayList.h"
#include "session/TemplatingCommand.h"
#include "ui/templating/DrawingSurface.h"
#include "ui/templating/OpenPage.h"

#include <numbers>

using namespace vardel;
using Input = DesignCommandInputTypes;
using Aid = DesignCommandVisualAidType;

namespace {

// Shows where the pointer is.
class Following : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;
    // A span only points at its rows, so they have to be static to outlive the call.
    static std::span<const SettingRow> settingRows()
    {
        static const SettingRow rows[] = {{"angle", 0.f}};
        return rows;
    }
    void want(Input input) { _requiredCommandInput = input; }
    // Only remembers the place. It reaches shown when the preview is drawn, so a test that reads
    // shown checks the whole way from the mouse to the drawing.
    void onPointerMove(Point at, std::chrono::milliseconds) override { _pointer = at; }
    // A default point isn't valid, which the tests read as no pointer on the page.
    void onPointerCancel() override { _pointer = {}; }
    void preview(DisplayList &) const override { shown = _pointer; }
    ElementPtr previewElement() const override
    {
        return std::make_shared<LineElement>(Point{0, 0}, Point{100, 0});
    }

    // Written while drawing, in a const method, hence mutable.
    mutable Point shown;

private:
    Point _pointer;
};

// Hands the session a command that is already made, as the factory has no name for it. The caller
// keeps the pointer to set its input and to read what it has drawn.
std::shared_ptr<Following> startFollowing(OpenPage &open)
{
    static constexpr CommandRow row = commandRow<Following>("Following", CommandGroup::Draw, "");
    SessionContext &session = *open.page->session();
    session.job->showDrawing(session.job->createBlankDrawing());
    const auto command = std::make_shared<Following>(session, row);
    session.commands.createCommandAndActivate(command);
    return command;
}

} // namespace

TEST(CommandDisplay, ShowsWhatTheChoiceIsAbout)
{
    OpenPage open;
    const auto command = startFollowing(open);
    const auto line = std::make_shared<LineElement>(Point{0, 0}, Point{100, 0});
    // This line is on no page that would do it.
    line->finalizeGeometry();
    const struct {
        Input input;
        bool isPoint;
        std::size_t lines, markers;
    } cases[] = {
        {Input::Element, false, 1, 0},
        {Input::SnapPoint, true, 0, 1},
        {Input::ElementOrElementPoint, true, 1, 1},
        {Input::SnapPointWithElementOverlay, true, 1, 4}, // with the points to choose from
    };
    // Each case runs twice with the same expected counts: first with the pointer over the line,
    // then with the line or its start chosen. What is under the pointer must look like the choice
    // it would become.
    for (const auto &[input, isPoint, lines, markers] : cases) {
        SCOPED_TRACE(int(input));
        command->want(input);
        // The command is shared by all cases, so the choice of the case before has to go first.
        command->selectionClear(false);
        command->clearRolloverElements();
        for (const bool isChosen : {false, true}) {
            if (!isChosen)
                command->selectionRollOverElement(
                    line, isPoint ? ElementPointType::Start : ElementPointType::None,
                    isPoint ? line->start() : Point());
            else if (isPoint)
                command->selectionAddElementPoint(line, ElementPointType::Start, line->start());
            else
                command->selectionAddElement(line);
            // Otherwise the line under the pointer would still be there, and the counts wouldn't
            // show that the choice is drawn by itself.
            if (isChosen)
                command->clearRolloverElements();
            DisplayList list;
            addCommand(list, *command);
            EXPECT_EQ(list.lines.size(), lines);
            EXPECT_EQ(list.markers.size(), markers);
        }
    }
}

// Top and bottom lie across the line and left and right along it, so both turn with the element:
// for the upright line, top and bottom point sideways. Between the axes the same 31.5 is split
// evenly, 31.5 times 0.707 being 22.27 each way.
TEST(CommandDisplay, MarksTheDirectionsToChooseFrom)
{
    const auto level = std::make_shared<LineElement>(Point{0, 0}, Point{100, 0});
    const auto upright = std::make_shared<LineElement>(Point{0, 0}, Point{0, 100});
    const auto spot = std::make_shared<ReferencePointElement>(Point{0, 0});
    const struct {
        Aid type;
        ElementPtr element;
        Points tips; // around the point, for a pixel of half a centimetre
        bool isBetweenAxes = false;
    } cases[] = {
        {Aid::AllQuadrants, level, {{31.5f, 0}, {-31.5f, 0}, {0, 31.5f}, {0, -31.5f}}},
        {Aid::AllQuadrants, spot, {{31.5f, 0}, {-31.5f, 0}, {0, 31.5f}, {0, -31.5f}}},
        {Aid::TopBottomQuadrants, level, {{0, 30}, {0, -30}}},
        {Aid::LeftRightQuadrants, upright, {{0, 30}, {0, -30}}},
        {Aid::TopBottomQuadrants, upright, {{-30, 0}, {30, 0}}},
        {Aid::ListOfPoints, level, {}},
        {Aid::AllQuadrants,
         upright,
         {{-22.27f, 22.27f}, {22.27f, -22.27f}, {-22.27f, -22.27f}, {22.27f, 22.27f}},
         true},
    };
    for (const auto &[type, element, tips, isBetweenAxes] : cases) {
        SCOPED_TRACE(int(type));
        DisplayList list;
        // The return value tells whether anything was drawn; a list of points has no directions
        // and gives false.
        EXPECT_EQ(
            addDirections(list, {type, element, {10, 20}, ElementPointType::Start, {}, isBetweenAxes}, 0.5f),
            !tips.empty());
        ASSERT_EQ(list.fills.size(), tips.size());
        // The second point of each outline is its tip. The point itself is at {10, 20}, so the tip
        // {31.5, 0} is expected at {41.5, 20}. The order of the arrows counts too.
        for (std::size_t i = 0; i < tips.size(); ++i)
            EXPECT_TRUE(list.fills[i].outline[1].closeTo(tips[i].moved(10, 20), 0.01)) << i;
    }
}

TEST(CommandDisplay, ThePreviewFollowsThePointer)
{
    OpenPage open;
    const auto command = startFollowing(open);
    auto *canvas = qobject_cast<DrawingSurface *>(open.ui().item("canvas"));
    for (const int step : {80, 60}) // from wherever the test before has left the mouse, onto the canvas
        QTest::mouseMove(open.window.get(), Ui::centre(canvas) + QPoint(step, 0));
    for (const int step : {0, 40}) {
        const QPoint at = Ui::centre(canvas) + QPoint(step, 0);
        QTest::mouseMove(open.window.get(), at);
        // From the window to the canvas, then through its current view to the page, which is what
        // the command is told.
        const Point expected = canvas->viewport().toPage(canvas->mapFromScene(at));
        EXPECT_TRUE(QTest::qWaitFor([&] { return command->shown.closeTo(expected, 0.01); })) << step;
    }
    const QPoint clicked = Ui::centre(canvas);
    QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, clicked);
    command->onPointerCancel(); // the page may be shown anew at any time
    // Emptied by hand, so a valid point can only come from a drawing made after the click.
    command->shown = {};
    QTest::mouseMove(open.window.get(), clicked + QPoint(1, 0));
    QTest::mouseMove(open.window.get(), clicked + QPoint(2, 0));
    EXPECT_FALSE(command->shown.isValid()) << "what was drawn stands alone";
    // One or two pixels don't count as leaving the clicked place, but 30 do, and the preview comes
    // back.
    QTest::mouseMove(open.window.get(), clicked + QPoint(30, 0));
    EXPECT_TRUE(QTest::qWaitFor([&] { return command->shown.isValid(); }));
    QTest::mouseMove(open.window.get(), Ui::centre(open.ui().item("commandBar")));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !command->shown.isValid(); })) << "a bar lies over the page";
}

TEST(CommandDisplay, LengthsStayReadableOnWhatIsMarked)
{
    OpenPage open;
    const auto command = startFollowing(open);
    DrawingContext &page = *open.page->drawing();
    // The remainder closes the ring: side 3 runs from the last corner back to the first. Side 1 is
    // the upper one, from {0, 100} to {200, 100}, with its length in the middle.
    const Points corners{{0, 0}, {0, 100}, {200, 100}, {200, 0}};
    for (std::size_t i = 0; i < 4; ++i) {
        const auto side = std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]);
        side->setEdgeStyle(4);
        page.entity.addElement(side);
    }
    page.entity.finalizeForRendering();
    page.geometryChanged();
    auto *canvas = qobject_cast<DrawingSurface *>(open.ui().item("canvas"));
    canvas->bestFit();
    // Cuts a piece of the given size in pixels from a new picture of the window, with the place on
    // the page at its centre.
    const auto around = [&](Point place, QSize size) { // on the upper side
        const QPoint at = canvas->mapToScene(canvas->viewport().toCanvas(place)).toPoint();
        return open.window->grabWindow().copy(QRect(at - QPoint(size.width(), size.height()) / 2, size));
    };
    const auto length = [&] { return around({100, 100}, {40, 12}); };
    // A narrow strip away from the middle, so it shows the line without the length.
    const auto line = [&] { return around({40, 100}, {4, 12}); };
    ASSERT_TRUE(QTest::qWaitFor([&] { return page.isAdorned() && canvas->isSettled(); }));
    const QImage lengthBefore = length(), lineBefore = line();
    // Makes sure that the first piece holds the text, as otherwise comparing it later would prove
    // nothing.
    EXPECT_NE(lengthBefore, around({60, 100}, {40, 12})) << "it stands on its line";

    command->selectionAddElement(page.entity.elements[1]);
    // The strip tells when the mark has been drawn; only then does an unchanged length mean that
    // it stayed readable.
    ASSERT_TRUE(QTest::qWaitFor([&] { return line() != lineBefore; }));
    EXPECT_EQ(length(), lengthBefore);
    command->cancel();
    ASSERT_TRUE(QTest::qWaitFor([&] { return line() == lineBefore; }));

    canvas->highlight({page.entity.elements[1]});
    EXPECT_TRUE(QTest::qWaitFor([&] { return line() != lineBefore; }));
    // The same page comes back after the blank one, so a mark that belonged to the page would
    // still be there.
    page.job.showDrawing(page.job.createBlankDrawing());
    page.job.showDrawing(page.shared_from_this());
    EXPECT_TRUE(QTest::qWaitFor([&] { return line() == lineBefore; })) << "until another page shows";
}

TEST(CommandDisplay, WhatChangesInADropInStandsOut)
{
    OpenPage open;
    SessionContext &session = *open.page->session();
    session.job->showDrawing(session.job->createBlankDrawing());
    DrawingContext &page = *open.page->drawing();
    const auto dropIn = std::make_shared<DropInElement>();
    for (const float y : {0, 100})
        dropIn->elements()->push_back(std::make_shared<LineElement>(Point{0, y}, Point{200, y}));
    // One of the two lines has style 4 from the start. The command gives it to the other, so in
    // the end only the change can make them look different.
    dropIn->elements()->front()->setEdgeStyle(4);
    dropIn->finalizeDropInCreation();
    page.entity.addElement(dropIn);
    page.entity.finalizeForRendering();
    page.geometryChanged();
    auto *canvas = qobject_cast<DrawingSurface *>(open.ui().item("canvas"));
    canvas->bestFit();
    const auto colorAt = [&](Point place) {
        return open.window->grabWindow().pixelColor(
            canvas->mapToScene(canvas->viewport().toCanvas(place)).toPoint());
    };
    ASSERT_TRUE(QTest::qWaitFor([&] { return page.isAdorned() && canvas->isSettled(); }));
    // Set before the command starts, which then gives this style to the line that is clicked.
    open.settings.designerTemplate.set("edgeStyleId", 4);
    session.commands.createCommand("EdgeStyleReviseCommand", true);
    open.page->running()->onPagePointClicked({40, 100});
    ASSERT_TRUE(QTest::qWaitFor([&] { return page.isAdorned() && canvas->isSettled(); }));
    EXPECT_EQ(dropIn->elements()->back()->edgeStyle, 4);
    EXPECT_NE(colorAt({60, 100}), colorAt({60, 0})) << "of the same style, but it was there before";
}

// The angle goes to the nearest eighth and then one further: 10 counts as 0 and becomes 45, 30
// counts as 45 and becomes 90, and -30 counts as -45 and becomes 0. The text stays from 0 up to
// below 360, so -45 reads 315° and 360 reads 0°.
TEST(CommandDisplay, WhatIsPlacedTurnsByEighths)
{
    OpenPage open;
    const auto command = startFollowing(open);
    constexpr float kDegree = std::numbers::pi_v<float> / 180;
    const std::pair<float, const char *> turns[]
        = {{10, "45°"}, {30, "90°"}, {-30, "0°"}, {-90, "315°"}, {315, "0°"}};
    for (const auto &[before, after] : turns) {
        // The setting is in radians, the text on the button in degrees.
        command->setSetting("angle", before * kDegree);
        open.ui().click("previewAngle");
        EXPECT_EQ(open.ui().item("previewAngle")->property("text").toString().toStdString(), after) << before;
    }
    command->cancel();
    EXPECT_TRUE(open.ui().waitGone("preview"));
}

TEST(CommandDisplay, HiddenEdgeStylesStayHidden)
{
    OpenPage open;
    auto ui = open.ui();
    const DesignerTemplateSettings &settings = open.settings.designerTemplate;
    ui.click("menuView");
    ui.click("viewEdgeStyles");
    ui.click("showsStyle4");
    EXPECT_FALSE(settings.isEdgeStyleShowing(4));
    ui.click("allStyles");
    EXPECT_TRUE(settings.isEdgeStyleShowing(4));
    // The first click has shown every style, this one hides them again. Resetting for a set of
    // styles must keep that, and the lines drawn below depend on it.
    ui.click("allStyles");
    open.settings.designerTemplate.resetAndUpdateEdgeStyleShowing(EdgeStyleSetEntity::builtIn());
    EXPECT_FALSE(settings.isEdgeStyleShowing(4)) << "also in the next job";

    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("allStyles"));
    JobContext &job = *open.page->session()->job;
    job.showDrawing(job.createBlankDrawing());
    DrawingContext &page = *job.drawing();
    const auto dropIn = std::make_shared<DropInElement>();
    for (const float y : {0, 50})
        dropIn->elements()->push_back(std::make_shared<LineElement>(Point{0, y}, Point{100, y}));
    dropIn->finalizeDropInCreation();
    page.entity.addElement(dropIn);
    page.entity.finalizeForRendering();
    page.geometryChanged();
    auto *canvas = qobject_cast<DrawingSurface *>(ui.item("canvas"));
    canvas->bestFit();
    // Empty means that all of a square of 30 by 30 pixels has the colour of its first corner, so a
    // line through it is noticed wherever it runs.
    const auto isEmptyAt = [&](Point place) {
        const QPoint at = canvas->mapToScene(canvas->viewport().toCanvas(place)).toPoint();
        const QImage shown = open.window->grabWindow().copy(at.x() - 15, at.y() - 15, 30, 30);
        QImage empty = shown;
        empty.fill(shown.pixel(0, 0));
        return shown == empty;
    };
    // On the second line of the drop-in, away from its ends, where points could be drawn.
    const Point onLine{30, 50};
    ASSERT_TRUE(QTest::qWaitFor([&] { return page.isAdorned() && canvas->isSettled(); }));
    EXPECT_TRUE(isEmptyAt(onLine)) << "a line of a drop-in";
    // With the points on, the origin of the drop-in shows although its lines are hidden.
    open.settings.designerTemplate.set("snapPoints", true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !isEmptyAt(dropIn->origin()); }))
        << "a drop-in can be picked all the same";
    EXPECT_TRUE(isEmptyAt(onLine));
    // The lines were given no style of their own, and showing style 0 brings them back.
    open.settings.designerTemplate.toggleEdgeStyleShowing(0);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !isEmptyAt(onLine); }));
}
