/*
 * Tests the bars around the drawing: where they lie, which tools they mark, what they say and how
 * the keyboard reaches them. Each test gets a window with a blank page, starts commands through
 * the session's factory or by clicks, and then reads the places and properties of the items by
 * their object names. Settings are changed while the window is open, so the bars have to follow at
 * once.
 */
#include "ui/templating/OpenPage.h"

#include "model/elements/LineElement.h"
#include "session/CommandUndoRedo.h"
#include "session/DesignCommand.h"
#include "ui/designer/DrawingCanvas.h"

using namespace vardel;

namespace {

class Bars : public testing::Test
{
protected:
    Bars()
    {
        JobContext &job = *open.page->session()->job;
        job.showDrawing(job.createBlankDrawing());
    }
    CommandFactory &commands() { return open.page->session()->commands; }
    // In coordinates of the scene, so that items from different bars can be compared. An item that
    // isn't found gives an empty rectangle.
    QRectF place(const char *name)
    {
        const QQuickItem *item = ui.item(name);
        return item ? item->mapRectToScene(item->boundingRect()) : QRectF();
    }

    // Must stand before ui, which is made from it: members are set up in the order of their
    // declaration.
    OpenPage open;
    Ui ui = open.ui();
};

} // namespace

TEST_F(Bars, LieAsTheSettingsSay)
{
    commands().createCommand("DrawRectangleCommand", true);
    // Measured before any setting changes, as the measure for all that follows. The field has to
    // move right by more than 100 and later return to exactly this place.
    const qreal before = place("width").left(), tile = place("draw").width();
    open.settings.designer.set("uxActionBarSize", 0);
    open.settings.designer.set("uxCommandBarJustification", 1);
    EXPECT_GT(place("draw").width(), tile);
    EXPECT_EQ(place("bestFit").top(), place("rotatePage").top()) << "side by side";
    EXPECT_GT(place("width").left(), before + 100);
    EXPECT_LT(place("snappingMode").right(), place("commandCancel").left());
    open.settings.designer.set("uxCommandBarJustification", 0);
    EXPECT_EQ(place("width").left(), before);
}

// Down to a height of 768 the last tool still ends within the window, with tools at least 50 high.
// At 640 it no longer fits, and then the tools have to be at least 56 high instead of shrinking
// further.
TEST_F(Bars, AllToolsAreInSightWhereTheyFitAFinger)
{
    commands().createCommand("DrawLineCommand", true);
    const struct {
        int height;
        bool isLastInSight;
    } cases[] = {{1000, true}, {864, true}, {768, true}, {640, false}};
    for (const auto &[height, isLastInSight] : cases) {
        open.window->resize(1280, height);
        ui.settled("drawSeamLine");
        EXPECT_EQ(place("drawSeamLine").bottom() <= height, isLastInSight) << height;
        EXPECT_GE(place("drawLine").height(), isLastInSight ? 50 : 56) << height;
    }
}

TEST_F(Bars, HintsOfAllStepsStandInTheBar)
{
    open.window->resize(1280, 800);
    DrawingContext &page = *open.page->drawing();
    page.entity.addElement(std::make_shared<LineElement>(Point{0, 0}, Point{100, 0}));
    // The line was put straight into the entity, so the page has to be told before a command can
    // be expected to find it.
    page.geometryChanged();
    for (const char *type : {"OffsetElementCommand", "FilletRadiusCommand"}) {
        const auto command = commands().createCommand(type, true);
        // The click lies on the middle of the line and takes either command on to step 2, where
        // the hint still has to be in the bar.
        command->onPagePointClicked({50, 0});
        ASSERT_EQ(command->currentStep(), 2) << type;
        EXPECT_TRUE(ui.item("commandHint")) << type << ": it lies on the drawing";
    }
}

// The focus must start outside the bar whether or not the canvas was clicked. Four tabs then lead
// through the fields to the cancel button, where Space ends the command, so the second round
// starts with none running.
TEST_F(Bars, TabGoesFromTheCanvasToTheRunningCommand)
{
    for (const bool isTapped : {false, true}) {
        commands().createCommand("DrawRectangleCommand", true);
        if (isTapped)
            ui.click("canvas");
        const QQuickItem *before = open.window->activeFocusItem();
        EXPECT_FALSE(ui.item("commandBar")->isAncestorOf(before)) << "the canvas keeps its keys";
        for (const char *field : {"snappingMode", "height", "width", "commandCancel"}) {
            ui.key(Qt::Key_Tab);
            EXPECT_EQ(open.window->activeFocusItem()->objectName(), field);
        }
        ui.key(Qt::Key_Space);
        EXPECT_FALSE(open.page->running());
    }
}

TEST_F(Bars, SayWhyTheToolsOfAJobAreGrey)
{
    // Kept as a point, so both taps land on the same spot after the tool has turned grey.
    const QPoint tile = Ui::centre(ui.item("draw"));
    open.page->session()->job->updateJobStatus(open.company.store.user->company->getJobStatus(2));
    // Two taps give the same reason twice, yet only one toast may stand there.
    for (int tap = 0; tap < 2; ++tap)
        ui.click(tile);
    EXPECT_FALSE(open.page->running());
    const Toasts &toasts = *open.page->toasts();
    ASSERT_EQ(toasts.rowCount(), 1);
    // The model is asked by number, so the role is looked up by the name that QML uses.
    const QString reason = toasts.index(0).data(toasts.roleNames().key("synopsis")).toString();
    EXPECT_TRUE(reason.contains("Templated")) << reason.toStdString();
}

TEST_F(Bars, OfferEdgeStylesWithTheChosenOneInSight)
{
    // The last style is the one most likely to lie below the visible part, so the list has to
    // scroll to show it.
    const int last = open.page->edgeStyles().back().toMap()["id"].toInt();
    open.settings.designerTemplate.set("edgeStyleId", last);
    ui.click("edgeStyle");
    const QString name = QString("edgeStyle%1").arg(last);
    ui.settled(name);
    // The tile lies in the content that the grid moves, and the content in the grid, hence two
    // steps up. Measured against the grid itself, the tile's bottom shows whether it is in sight.
    const QQuickItem *tile = ui.item(name), *grid = tile->parentItem()->parentItem();
    EXPECT_LE(tile->mapRectToItem(grid, tile->boundingRect()).bottom(), grid->height());
}

// Also for commands that have no tool of their own.
TEST_F(Bars, MarkTheGroupOfTheRunningCommand)
{
    // A null means that nothing is marked there: capturing a projection marks its group but no
    // tool, and rotating the page marks neither.
    const struct {
        const char *command, *group, *tool;
    } cases[] = {
        {"DrawArcCommand", "draw", "drawArc"},
        {"DrawExtendTrimCommand", "extend", "extendTrim"},
        {"LabelSegmentMeasurementCommand", "label", "labelEdge"},
        {"CaptureProjectionCommand", "capture", nullptr},
        {"RotatePageCommand", nullptr, nullptr},
    };
    for (const auto &[command, group, tool] : cases) {
        commands().createCommand(command, true);
        QStringList marked, expected;
        // Groups come first, so the name of a marked group stands before that of its tool, as in
        // the expected list.
        for (const char *place : {"groups", "draw", "extend", "label", "capture"})
            for (const QObject *action : open.page->actions(place))
                if (action->property("checked").toBool())
                    marked << action->objectName();
        for (const char *name : {group, tool})
            if (name)
                expected << name;
        EXPECT_EQ(marked.join(' ').toStdString(), expected.join(' ').toStdString()) << command;
    }
}

// Each pull adds a quarter turn to what is there: the end of the line goes from {100, 0} to {0,
// 100} and then to {-100, 0}. One undo takes back only the second turn.
TEST_F(Bars, ASliderTurnsThePage)
{
    DrawingContext &page = *open.page->drawing();
    const auto line = std::make_shared<LineElement>(Point{0, 0}, Point{100, 0});
    page.entity.addElement(line);
    page.geometryChanged();
    ui.click("rotatePage");
    const QRectF slider = place("turnSlider");
    for (int turn = 1; turn <= 2; ++turn) {
        const QPoint from = slider.center().toPoint();
        QTest::mousePress(open.window.get(), Qt::LeftButton, {}, from);
        for (const int step : {40, 400})
            QTest::mouseMove(open.window.get(), from + QPoint(step, 0), 20);
        // The page turns while the button is still down. Letting go keeps the turn and sets the
        // slider back to 0°, so the next pull starts from there.
        EXPECT_EQ(ui.item("turnDegrees")->property("text").toString(), "90°");
        EXPECT_TRUE(line->end().closeTo(turn == 1 ? Point{0, 100} : Point{-100, 0}, 0.01)) << turn;
        QTest::mouseRelease(open.window.get(), Qt::LeftButton, {}, from + QPoint(400, 0));
        EXPECT_EQ(ui.item("turnDegrees")->property("text").toString(), "0°");
    }
    ui.click("rotatePage"); // once more ends it
    EXPECT_TRUE(ui.waitGone("turnPage"));
    page.undoRedo.undo();
    EXPECT_TRUE(line->end().closeTo({0, 100}, 0.01)) << "each turn is a step";
}

TEST_F(Bars, ShowWorkThatTakesLong)
{
    SessionEvents &events = open.page->session()->events;
    const WorkProgress &work = *open.page->work();
    // The session's own work sends the same events and would mix with those sent here.
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->session()->work.isIdle(); }));
    emit events.workStarted();
    emit events.workCompleted();
    emit events.workStarted();
    emit events.workProgress(2, 3);
    // Read right after the signals, with no time in between; the next line then waits for the item
    // to appear.
    EXPECT_FALSE(work.isShown()) << "most work is done at once";
    EXPECT_TRUE(ui.item("workState"));
    // Two of three steps are 66.7 percent, shown without the fraction.
    EXPECT_TRUE(ui.shows("workState", "66%"));
    // Starts and ends are counted: this pair leaves the outer work running, and only the last end
    // lets the display go.
    emit events.workStarted(); // within it
    emit events.workCompleted();
    EXPECT_TRUE(work.isShown());
    emit events.workCompleted();
    EXPECT_TRUE(ui.waitGone("workState"));
}

// What was fitted beside the preview stays there when the tool ends.
TEST_F(Bars, TheViewStaysWhenAToolWithAPreviewEnds)
{
    DrawingContext &page = *open.page->drawing();
    for (const auto &[start, end] :
         {std::pair(Point{0, 0}, Point{420, 0}), std::pair(Point{420, 0}, Point{420, 240})})
        page.entity.addElement(std::make_shared<LineElement>(start, end));
    page.entity.finalizeForRendering();
    page.geometryChanged();
    auto *canvas = static_cast<DrawingCanvas *>(ui.item("canvas"));
    // Reads the view anew on each call, so the copies below can be compared with it.
    const auto view = [&] { return canvas->viewport().transform(); };
    ui.click("bestFit");
    const QTransform alone = view();
    commands().createCommand("LabelTextCommand", true);
    ASSERT_TRUE(ui.item("preview"));
    // Opening the preview alone must not move the drawing; only bestFit makes room for it.
    EXPECT_EQ(view(), alone);
    ui.click("bestFit");
    const QTransform beside = view();
    EXPECT_NE(beside, alone);
    ui.click("commandCancel");
    ASSERT_TRUE(ui.waitGone("preview"));
    EXPECT_EQ(view(), beside);
    // With the preview gone, the same button leads back to the first view, so the space is free
    // again.
    ui.click("bestFit");
    EXPECT_EQ(view(), alone);
}

// Toasts come beside the preview, wherever the tools lie.
TEST_F(Bars, ToastsLeaveThePreviewFree)
{
    commands().createCommand("DrawLineCommand", true)->setSetting("lineMode", 0);
    // Stays until it is closed, so one toast serves all four layouts below.
    open.page->toasts()->showIssue("Gap", "Edge", {}, Toasts::untilClosed);
    ui.settled("closeToast"); // slides in
    for (const int side : {0, 1}) {
        open.settings.designer.set("uxActionBarLocation", side);
        for (const int corner : {4, 6}) {
            open.settings.designer.set("uxPreviewPopupLocation", corner);
            // Looked up again in each layout, since its place depends on both settings.
            const QQuickItem *toast = ui.item("closeToast")->parentItem();
            for (const char *card : {"preview", "quickActions"})
                EXPECT_FALSE(toast->mapRectToScene(toast->boundingRect()).intersects(place(card)))
                    << card << side << corner;
        }
    }
}
