#include "ui/templating/OpenPage.h"

#include "core/TextOf.h"
#include "session/DesignCommand.h"
#include "storage/LoadedJob.h"

using namespace vardel;

namespace {

class Pages : public testing::Test
{
protected:
    Pages()
    {
        for (const char *name : {"Kitchen", "Island", "Window sill"}) {
            DrawingEntity page;
            page.name = name;
            job().addDrawing(page, true);
        }
        job().showDrawing(job().drawings().front());
        open.settings.designerTemplate.set("drawingBar", true);
    }

    JobContext &job() { return *open.page->session()->job; }
    std::string names()
    {
        QStringList names;
        for (const auto &page : job().drawings())
            names << page->entity.displayName();
        return names.join(", ").toStdString();
    }
    std::string shown() { return open.page->pageName().toStdString(); }

    OpenPage open;
    Ui ui = open.ui();
};

} // namespace

TEST_F(Pages, ADraggedPageChangesItsPlaceEverywhere)
{
    const QPoint from = Ui::centre(ui.item("barPage3")), to = Ui::centre(ui.item("barPage1"));
    QTest::mousePress(open.window.get(), Qt::LeftButton, {}, from);
    for (const QPoint at : {from - QPoint(0, 20), (from + to) / 2, to})
        QTest::mouseMove(open.window.get(), at, 20);
    QTest::mouseRelease(open.window.get(), Qt::LeftButton, {}, to);
    EXPECT_EQ(names(), "Window sill (P1), Kitchen (P2), Island (P3)");
    EXPECT_EQ(shown(), "Kitchen (P2)") << "dragging chooses no page";

    ui.click("pageSelector");
    ui.click("page1");
    EXPECT_EQ(shown(), "Window sill (P1)") << "the selector has the same order";
    const auto stored = jobs::load(open.company.store, job().entity.id);
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->job.drawingSequence, job().entity.drawingSequence);
}

TEST_F(Pages, PropertiesAreSavedOnceNameOrPurposeIsNew)
{
    QTest::mouseClick(open.window.get(), Qt::RightButton, {}, Ui::centre(ui.item("barPage2")));
    ui.click("pageNotes");
    ui.type("Oak below");
    EXPECT_FALSE(ui.item("confirm", 100)) << "notes alone";
    ui.click("pageName");
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.type("Bar ");
    ui.click("confirm");
    ASSERT_TRUE(ui.waitGone("pageName"));
    EXPECT_EQ(names(), "Kitchen (P1), Bar (P2), Window sill (P3)");
    EXPECT_EQ(job().drawings()[1]->entity.notes, "Oak below");
}

TEST_F(Pages, DeletingAsksOnceMore)
{
    ui.click("menuEdit");
    ui.click("deletePages");
    ui.click("selectAll");
    EXPECT_TRUE(ui.item("deletesJob"));
    ui.click("confirm");
    ui.click("cancel"); // No
    ASSERT_TRUE(QTest::qWaitFor([&] { return ui.item("deletesJob"); }));
    QTest::qWait(300);
    ui.click("page3");
    EXPECT_FALSE(ui.has("deletesJob"));
    ui.click("confirm");
    QTest::qWait(300);
    ui.click("confirm"); // Yes
    ASSERT_TRUE(QTest::qWaitFor([&] { return job().drawings().size() == 1; }));
    EXPECT_EQ(shown(), "Window sill (P3)");
}

TEST_F(Pages, TheLastPageGoesWithTheJob)
{
    const QUuid id = job().entity.id;
    ui.click("menuEdit");
    ui.click("deletePages");
    ui.click("selectAll");
    ui.click("confirm");
    QTest::qWait(300);
    ui.click("confirm"); // Yes
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
    EXPECT_FALSE(jobs::load(open.company.store, id));
}
