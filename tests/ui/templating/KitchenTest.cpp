/*
 * Works the templating page through its buttons and through taps on the canvas, then compares what
 * is drawn. One test goes from measured points to walls, seam, notch and sink; the other splits an
 * island put straight into the page and moves a part of it. Taps are given in drawing coordinates
 * and turned into points on the screen. A command may finish some time after its last tap, so the
 * tests wait for the undo list to reach the expected length before they start the next tool.
 */
#include "ui/templating/DropInLibrary.h"

#include "core/Geometry.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "session/DesignCommand.h"
#include "ui/designer/DrawingCanvas.h"

using namespace vardel;

namespace {

// A kitchen from the first calibration point to its sink, by what a templater touches.
class Kitchen : public DropInLibrary
{
protected:
    DrawingEntity &page() { return open.page->drawing()->entity; }
    void measure()
    {
        // Counted before the tap, so that the wait ends with a new measurement and not with one
        // taken earlier.
        const auto before = page().rawMeasurements.size();
        open.ui().tap(Ui::centre(open.ui().item("canvas")));
        ASSERT_TRUE(QTest::qWaitFor([&] { return page().rawMeasurements.size() > before; }));
    }
    // Takes drawing coordinates. The viewport is read at the time of the tap, so a zoom since the
    // last one is taken into account.
    void tap(Point at)
    {
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->drawing()->isAdorned(); }));
        auto *canvas = static_cast<DrawingCanvas *>(open.ui().item("canvas"));
        open.ui().tap(canvas->mapToScene(canvas->viewport().toCanvas(at)).toPoint());
    }
    void start(const char *group, const char *tool)
    {
        open.ui().click(group);
        open.ui().click(tool);
    }
    std::vector<QByteArray> drawn() const
    {
        // Purged on a copy, so that looking at the page does not change it. The byte arrays let
        // two states be compared by content.
        DrawingEntity copy = open.page->drawing()->entity;
        copy.purgeDeletedOrBadElements();
        return backup(copy.elements);
    }
};

} // namespace

TEST_F(Kitchen, IsMeasuredDrawnTakenBackAndBroughtAgain)
{
    addDropIn("Sink");
    auto ui = open.ui();
    ui.click("menuLaser");
    ui.click("laser0");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->laser()->isConnected(); }));
    ui.click("menuInsert");
    ui.click("insertLaserPage");
    for (int point = 1; point <= 3; ++point) {
        ui.tap("laserPanel");
        ASSERT_TRUE(QTest::qWaitFor([&] { return int(page().rawMeasurements.size()) == point; }));
    }
    ASSERT_TRUE(ui.waitGone("laserPanel"));
    // Three points from the panel and seven from the canvas make ten measurements, from which six
    // walls are expected.
    for (int point = 0; point < 7; ++point)
        measure();
    ui.click("commandCancel");
    ASSERT_EQ(page().elements.size(), 6);
    const ElementList walls = page().elements; // round an L, its inner corner between the first two
    const auto middle = [&](int wall) {
        return geometry::midPoint(walls[std::size_t(wall)]->start(), walls[std::size_t(wall)]->end());
    };
    const Point inside = geometry::midPoint(middle(1), middle(3));
    // The list may hold commands from measuring already, so the drawing steps are counted from
    // here.
    const std::size_t measured = open.page->undoRedo()->undoCommands().size();
    const auto isDone = [&](std::size_t count) {
        return QTest::qWaitFor(
            [&] { return open.page->undoRedo()->undoCommands().size() == measured + count; });
    };

    start("draw", "drawSeamLine");
    tap(middle(0));
    tap(middle(4));
    ASSERT_TRUE(isDone(1)) << "seam";
    start("draw", "drawNotch");
    tap(middle(3));
    // A quarter of the way along wall 4: half way between its start and its middle.
    tap(geometry::midPoint(walls[4]->start(), middle(4)));
    tap(inside);
    ASSERT_TRUE(isDone(2)) << "notch";
    ui.click("dropIn");
    ui.click("dropIn1"); // asks for one; below the favourites
    ui.click("confirm");
    const auto command = open.page->running();
    // The taps that place the sink must wait until the command has its resource id, which may come
    // after the dialog is confirmed.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !command->getSetting<QUuid>("resourceId").isNull(); }));
    tap(middle(3));
    tap(inside);
    ASSERT_TRUE(isDone(3)) << "sink";

    const auto whole = drawn();
    // Undone to the very beginning, walls included, hence the empty page below.
    while (open.page->undoRedo()->canUndo())
        ui.click("undo");
    EXPECT_TRUE(drawn().empty());
    while (open.page->undoRedo()->canRedo())
        ui.click("redo");
    EXPECT_EQ(drawn(), whole);
}

TEST_F(Kitchen, ThePartOfAnIslandThatMovesTakesItsCutOutAlong)
{
    JobContext &job = *open.page->session()->job;
    job.showDrawing(job.createBlankDrawing());
    // The modulo joins the last corner to the first: with four corners, side 3 runs from corner 3
    // to corner 0. The lines go in without a command, so the undo counts below start from zero.
    const auto draw = [&](const Points &corners, const char *style) {
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const auto side = std::make_shared<LineElement>(corners[i], corners[(i + 1) % corners.size()]);
            side->edgeStyle = job.edgeStyleSet->findByName(style)->styleId;
            page().addElement(side);
        }
    };
    draw({{0, 0}, {244, 0}, {244, 107}, {0, 107}}, "Eased And Polished");
    draw({{92, 18}, {150, 18}, {150, 58}, {92, 58}}, "Cut Out - No Offset");
    page().finalizeForRendering();
    open.page->drawing()->geometryChanged();
    const auto whole = drawn();
    auto ui = open.ui();
    ui.click("bestFit");

    const auto begin = [&](const char *group, const char *tool, float offset) {
        start(group, tool);
        // The offset belongs to the running command, so the tool has to be started first.
        open.page->running()->setSetting("offset", offset);
    };
    const auto isDone = [&](std::size_t count) {
        return QTest::qWaitFor([&] { return open.page->undoRedo()->undoCommands().size() == count; });
    };
    // 193.2, where the split is expected.
    constexpr float kSeam = 244 - 50.8f;
    begin("draw", "drawSplitLine", 50.8f);
    tap({238, 107}); // the front's right end
    ASSERT_TRUE(isDone(1)) << "split";
    start("draw", "drawSeamLine");
    tap({kSeam, 107});
    tap({100, 0});
    ASSERT_TRUE(isDone(2)) << "seam";
    begin("offset", "offsetShape", 30.48f);
    tap({kSeam, 80});
    tap({40, 80});
    ASSERT_TRUE(isDone(3)) << "apart";
    // Greatest right edge among the undeleted elements of a type that end left of the limit, or 0
    // if there are none.
    const auto rightEnd = [this](ElementType type, float below) {
        float right = 0;
        for (const ElementPtr &element : page().elements)
            if (!element->isDeleted && element->type() == type && element->boundingBox().right < below)
                right = std::max(right, element->boundingBox().right);
        return right;
    };
    // The limit of 192.2 leaves out what still ends at the split. The moved part should end at
    // 193.2 - 30.48 = 162.72.
    const float edge = rightEnd(ElementType::Line, kSeam - 1);
    EXPECT_NEAR(edge, kSeam - 30.48f, 0.01);
    // The cut out ended at 150, which is 43.2 from the split. Moved along, it ends at 119.52, and
    // 162.72 - 119.52 is 43.2 again.
    EXPECT_NEAR(edge - rightEnd(ElementType::Line, edge - 1), 43.2, 0.01) << "as before";
    while (open.page->undoRedo()->canUndo())
        ui.click("undo");
    EXPECT_EQ(drawn(), whole);
}
