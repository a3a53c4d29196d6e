#include "ui/templating/OpenPage.h"

#include "model/elements/LineElement.h"
#include "session/Worker.h"

using namespace vardel;

namespace {

constexpr int kUnknown = 999;

} // namespace

// Two pages: the first has finished edges, the second, which is shown, unfinished ones and some of a style
// that the set lacks.
TEST(StyleReplacements, AreChosenForThePageOrTheJob)
{
    OpenPage open;
    auto ui = open.ui();
    JobContext &job = *open.page->session()->job;
    const int finished = job.edgeStyleSet->getFinishedStyle().styleId;
    const int unfinished = job.edgeStyleSet->getUnfinishedStyle().styleId;
    const auto addPage = [&](std::initializer_list<int> styles) {
        job.showDrawing(job.createBlankDrawing());
        for (const int style : styles) {
            const auto line = std::make_shared<LineElement>(Point(0, 0), Point(100, 0));
            line->edgeStyle = style;
            job.drawing()->entity.addElement(line);
        }
    };
    addPage({finished});
    addPage({unfinished, kUnknown});
    const auto row = [](int style) { return "styleFor" + QString::number(style); };

    const struct {
        bool wholeJob, switches;
        const char *button;
        bool isReplaced;
    } cases[] = {
        {true, false, "confirm", true},
        {false, false, "confirm", true},
        {true, true, "confirm", false}, // what was chosen before counts no more
        {false, false, "cancel", false},
    };
    for (const auto &[wholeJob, switches, button, isReplaced] : cases) {
        SCOPED_TRACE(testing::Message() << wholeJob << switches << button);
        std::optional<EdgeStyleChoice> choice;
        start("replace", [&]() -> QCoro::Task<> {
            choice = co_await open.page->session()->designer().replaceEdgeStyles(wholeJob);
        });
        ASSERT_TRUE(ui.item(row(kUnknown)));
        EXPECT_TRUE(ui.item(row(unfinished)));
        EXPECT_TRUE(wholeJob ? ui.item(row(finished)) != nullptr : !ui.has(row(finished)));
        ui.click(row(kUnknown));
        ui.key(Qt::Key_Down);
        ui.key(Qt::Key_Return);
        if (switches)
            ui.click("tab0"); // this page
        ui.click(button);
        ASSERT_TRUE(QTest::qWaitFor([&] { return choice.has_value(); }));
        const int first = job.edgeStyleSet->styles().front().styleId;
        const QHash<int, int> expected{{kUnknown, first}};
        EXPECT_EQ(choice->replacements, isReplaced ? expected : (QHash<int, int>()));
        EXPECT_EQ(choice->isForThisPage, button == std::string("confirm") && (!wholeJob || switches));
        ASSERT_TRUE(ui.waitGone(row(kUnknown)));
    }
}

TEST(StyleReplacements, ReachTheEdges)
{
    OpenPage open;
    auto ui = open.ui();
    JobContext &job = *open.page->session()->job;
    job.showDrawing(job.createBlankDrawing());
    const auto line = std::make_shared<LineElement>(Point(0, 0), Point(100, 0));
    line->edgeStyle = kUnknown;
    job.drawing()->entity.addElement(line);
    open.page->session()->commands.createCommand("EdgeStyleReplaceCommand", true);
    ui.click("styleFor" + QString::number(kUnknown));
    ui.key(Qt::Key_Down);
    ui.key(Qt::Key_Return);
    ui.click("confirm");
    const int first = job.edgeStyleSet->styles().front().styleId;
    EXPECT_TRUE(QTest::qWaitFor([&] { return line->edgeStyle == first; }));
}
