/*
 * Drives the mark-up screen with clicks, taps and keys and checks what it shows, what the running
 * command has as its settings and what ends up on the photos. The fixture opens a window with two
 * photos and starts marking up the first one. Each test then finds items by their object names and
 * compares them with the command or with the job's list of photos, so a setting that only looks
 * changed on screen does not pass.
 */
#include "commands/photos/MarkUpPhotoCommand.h"
#include "ui/photos/PhotosWindow.h"

using namespace vardel;

namespace {

// While the first of two photos is marked up
class MarkingUp : public PhotosWindow
{
public:
    explicit MarkingUp(QSize size = {1600, 1000})
        : PhotosWindow({{"Sink"}, {"Window"}}, size)
    {
        shell.showDesigner("photos");
        ui().click("markUp");
        ui().item("markupSinglePhotoView");
    }
    const JobPhotos::List &all() { return page->session()->job->photos.all(); }
    std::shared_ptr<MarkUpPhotoCommand> command()
    {
        // The cast gives null when some other command is current. The tests use the result
        // unchecked, so they may call this only while a photo is being marked up.
        return std::dynamic_pointer_cast<MarkUpPhotoCommand>(page->session()->commands.current());
    }
};

} // namespace

TEST(MarkUpView, EachToolHasItsSettings)
{
    MarkingUp open;
    auto ui = open.ui();
    const QStringList fields{"markupPenSize",       "markupHighlightSize",  "markupTextSize",
                             "markupArrowSize",     "markupStencilName",    "markupStencilWidth",
                             "markupStencilHeight", "markupShapeDetection", "markupSinglePhotoView"};
    const struct {
        const char *tool;
        // Positions in the list of names above. For the pen, {0, 7, 8} means its size, shape
        // detection and the single-photo switch; every field not listed has to be absent.
        QList<int> fields;
    } cases[] = {
        {nullptr, {8}},
        {"markUpPen", {0, 7, 8}},
        {"markUpHighlighter", {1, 7, 8}},
        {"markUpEraser", {8}},
        {"markUpText", {2, 8}},
        {"markUpArrow", {3, 8}},
        {"markUpStencil", {4, 5, 6, 8}},
    };
    // The case without a tool has to stay first, because nothing in this loop lets go of a tool
    // once it was clicked.
    for (const auto &[tool, expected] : cases) {
        SCOPED_TRACE(tool ? tool : "none");
        if (tool)
            ui.click(tool);
        for (int i = 0; i < fields.size(); ++i)
            EXPECT_EQ(ui.has(fields[i]), expected.contains(i)) << fields[i].toStdString();
    }

    const QQuickItem *facts = ui.item("markedPhoto"), *tool = ui.item("markUpPen");
    // Both points are in scene coordinates: the right end of the caption has to lie left of where
    // the tools begin.
    EXPECT_LT(facts->mapToScene({facts->width(), 0}).x(), tool->mapToScene({}).x()) << "it lies over nothing";
    ui.click("markUpPen");
    ui.click("markupPenSize");
    ui.item("markupPenSizeSlider")->forceActiveFocus();
    // One step on the focused slider has to reach the command as 5 at once, while the flyout is
    // still open. The button further down then reads "5 pt" from the same value.
    ui.key(Qt::Key_Right);
    EXPECT_EQ(open.command()->getSetting<int>("markupPenSize"), 5);
    ui.click("color6");
    ASSERT_TRUE(ui.waitGone("color6")) << "a colour closes the flyout, a size does not";
    EXPECT_EQ(open.command()->getSetting<QColor>("markupPenColor"), QColor("#FE2712"));
    EXPECT_EQ(ui.item("markupPenSize")->property("text"), "5 pt");

    for (const bool isFinger : {false, true}) {
        // The flyout is opened anew for each kind of input, and finding a colour in it proves that
        // it was open before the canvas is touched.
        ui.click("markupPenSize");
        ui.item("color6");
        isFinger ? ui.tap("markUpCanvas") : ui.click("markUpCanvas");
        ASSERT_TRUE(ui.waitGone("color6"));
        EXPECT_TRUE(open.all()[0]->entity.markUps.empty()) << "what closes the flyout draws nothing";
    }

    ui.click("markUpStencil");
    ui.click("markupStencilName");
    ui.click("Flag");
    ASSERT_TRUE(ui.waitGone("Flag"));
    EXPECT_EQ(open.command()->getSetting<QString>("markupStencilName"), "Flag");
}

TEST(MarkUpView, GoesFromPhotoToPhoto)
{
    MarkingUp open;
    auto ui = open.ui();
    EXPECT_EQ(ui.item("markedPhoto")->property("text"), "Sink");
    ui.click("markUpText");
    ui.click("markUpCanvas");
    ui.type("15 mm");
    // The text box is still open here. Its text has to go to the photo being left, so the mark is
    // counted on photo 0 although the command already works on photo 1.
    ui.click("stripPhoto2");
    EXPECT_EQ(ui.item("markedPhoto")->property("text"), "Window");
    EXPECT_EQ(open.command()->photoContext(), open.all()[1]);
    ASSERT_EQ(open.all()[0]->entity.markUps.size(), 1u) << "what stood in the box";

    const double oneColumn = ui.item("photoStrip")->width();
    ui.click("markupSinglePhotoView");
    EXPECT_TRUE(QTest::qWaitFor([&] { return ui.item("photoStrip")->width() > oneColumn + 100; }));

    ui.click("markUpCanvas");
    ui.type("Lamp");
    ui.click("menuJob"); // ends the text, which then must not get the keys back
    ui.item("jobDetails");
    // The first Escape is meant for the job details and the second for the mark-up. A text that
    // took the focus back would get the key instead, and one of the two waits would fail.
    ui.key(Qt::Key_Escape);
    ASSERT_TRUE(ui.waitGone("jobDetails"));
    ui.key(Qt::Key_Escape);
    ASSERT_TRUE(ui.waitGone("markUpCanvas"));
    EXPECT_EQ(open.selected(), QStringList("Window")) << "one goes on with it";

    ui.click("markUp");
    EXPECT_EQ(ui.item("markedPhoto")->property("text"), "Window");
    // The photo being marked up is itself deleted, so the command has to move to the one that is
    // left instead of holding on to a photo outside the list.
    ASSERT_TRUE(QCoro::waitFor(open.page->session()->job->photos.deletePhoto(open.all()[1])));
    EXPECT_EQ(ui.item("markedPhoto")->property("text"), "Sink");
    EXPECT_EQ(open.command()->photoContext(), open.all()[0]);
}
