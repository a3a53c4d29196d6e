/*
 * Tests making saw pages from the pages of a job: choose the pages, set the options, then wait
 * while workers compute them. One test checks the number of new pages and the messages, the other
 * that cancelling leaves the job as it was. The dialog closes independently of the workers, so the
 * second test waits for both before it counts.
 */
#include "ui/templating/OpenPage.h"

#include "model/elements/LineElement.h"

using namespace vardel;

namespace {

// A job with pages of that many square pieces
class SawPagesDialog : public testing::Test
{
protected:
    void addPage(int pieces)
    {
        DrawingEntity page;
        for (int i = 0; i < pieces; ++i) {
            // Thirty squares to a row, 20 apart and 10 wide, so that neighbours do not touch and
            // remain separate pieces. Piece 31 lies at (20, 20).
            const Point at(float(i % 30) * 20, float(i / 30) * 20);
            const Points corners{at, at.moved(0, 10), at.moved(10, 10), at.moved(10, 0)};
            for (std::size_t side = 0; side < 4; ++side) {
                page.elements.push_back(
                    std::make_shared<LineElement>(corners[side], corners[(side + 1) % 4]));
                page.elements.back()->setEdgeStyle(4);
            }
        }
        job().addDrawing(std::move(page), true);
    }
    void openDialog()
    {
        ui.click("menuInsert");
        ui.click("insertSawPages");
    }

    JobContext &job() { return *open.page->session()->job; }
    int pages() { return int(job().drawings().size()); }

    OpenPage open;
    Ui ui = open.ui();
};

} // namespace

TEST_F(SawPagesDialog, MakesWhatWasChosen)
{
    addPage(2);
    addPage(1);
    addPage(0);
    openDialog();
    // Takes the second page out of the choice. The first has two pieces and the third none, so one
    // piece per page gives two new pages, 3 + 2 = 5.
    ui.click("page2");
    ui.click("confirm");
    ui.click("hasOnePiecePerPage");
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return pages() == 5; }));
    ASSERT_TRUE(ui.waitGone("confirm"));
    EXPECT_EQ(open.page->pageName(), "CNC Saw Page (P4)");
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.page->toasts()->rowCount() == 2; }))
        << "what was made, and that the empty page gave nothing";

    openDialog();
    EXPECT_TRUE(ui.item("page3"));
    EXPECT_FALSE(ui.has("page4")) << "saw pages are not made of saw pages";
}

TEST_F(SawPagesDialog, CancelEndsTheWork)
{
    for (int i = 0; i < 8; ++i)
        addPage(600);
    openDialog();
    ui.click("confirm");
    ui.click("replacesEarlierPages");
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([] { return workers().activeThreadCount() > 0; }));
    ui.key(Qt::Key_Escape);
    ASSERT_TRUE(ui.waitGone("cancel"));
    // A result that arrived after the dialog had closed would show up now, before the pages are
    // counted.
    ASSERT_TRUE(open.waitForWorkers());
    EXPECT_EQ(pages(), 8);
    EXPECT_EQ(open.page->toasts()->rowCount(), 0);
}
