/*
 * Tests what can be done with the pages of a job: choosing, ordering, renaming, deleting,
 * combining and checking them, and the summary of the page shown. The tests act through the page
 * bar, the selector and the menus, and then look at the job, the stored records or the newest
 * toast. Lines are put straight into a page where a test needs a shape, without the drawing tools.
 * Much of the work ends after the click that starts it, so results are mostly waited for and not
 * read at once.
 */
#include "ui/templating/OpenPage.h"

#include "core/TextOf.h"
#include "model/elements/LineElement.h"
#include "session/DesignCommand.h"
#include "storage/LoadedJob.h"
#include "ui/designer/DesignerSurface.h"

using namespace vardel;

namespace {

// Starts with three named pages, the first of them shown, and with the page bar switched on, which
// the barPicture items need.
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
    // The display names in the order of the job. They contain the page number, so one comparison
    // covers names, order and numbering.
    std::string names()
    {
        QStringList names;
        for (const auto &page : job().drawings())
            names << page->entity.displayName();
        return names.join(", ").toStdString();
    }
    std::string shown() { return open.page->pageName().toStdString(); }
    // Joins the points one after the other, so n points give n - 1 lines. The outline is closed
    // only if the last point repeats the first: a rectangle takes five points.
    void draw(int page, const Points &points, int edgeStyle = 4)
    {
        DrawingContext &drawing = *job().drawings()[page];
        for (std::size_t i = 1; i < points.size(); ++i) {
            const auto line = std::make_shared<LineElement>(points[i - 1], points[i]);
            line->setEdgeStyle(edgeStyle);
            drawing.entity.addElement(line);
        }
        // The lines did not come from a command, so the page has to be finalized and its change
        // announced here.
        drawing.entity.finalizeForRendering();
        drawing.geometryChanged();
    }
    // The newest toast is the last row. The role is given by name and looked up in the model,
    // which knows it by number.
    QString toast(const char *role) // of the newest
    {
        const Toasts &toasts = *open.page->toasts();
        return toasts.index(toasts.rowCount() - 1).data(toasts.roleNames().key(role)).toString();
    }

    // Has to stay above ui, which is made from it: members are built in the order of their
    // declaration.
    OpenPage open;
    Ui ui = open.ui();
};

} // namespace

TEST_F(Pages, TheSelectorOpensAtThePageShown)
{
    // With the three pages of the fixture this makes 43, more than the selector can be expected to
    // show without scrolling.
    for (int i = 0; i < 40; ++i)
        job().addDrawing({}, true);
    job().showDrawing(job().drawings().back());
    // Opened twice, since a list that was scrolled right the first time may be wrong when it is
    // opened again.
    for (int i = 0; i < 2; ++i) {
        ui.click("pageSelector");
        const auto *tile = ui.item("page43"), *pages = ui.item("pages");
        ASSERT_TRUE(tile && pages);
        // The tile must lie wholly inside the visible part of the list, so its frame is brought
        // into the list's coordinates. Being found is not enough.
        EXPECT_TRUE(pages->boundingRect().contains(tile->mapRectToItem(pages, tile->boundingRect())));
        ui.key(Qt::Key_Escape);
        ASSERT_TRUE(ui.waitGone("pages"));
    }
}

TEST_F(Pages, ADraggedPageChangesItsPlaceEverywhere)
{
    const QPoint from = Ui::centre(ui.item("barPicture3")), to = Ui::centre(ui.item("barPicture1"));
    QTest::mousePress(open.window.get(), Qt::LeftButton, {}, from);
    // The pointer moves in steps with the button held, first 20 pixels up, then to the middle,
    // then to the target. A single jump would leave out the movement by which a drag is told from
    // a click.
    for (const QPoint at : {from - QPoint(0, 20), (from + to) / 2, to})
        QTest::mouseMove(open.window.get(), at, 20);
    QTest::mouseRelease(open.window.get(), Qt::LeftButton, {}, to);
    // The third page goes to the front and the other two move back by one. Kitchen is still shown,
    // now as page 2.
    EXPECT_EQ(names(), "Window sill (P1), Kitchen (P2), Island (P3)");
    EXPECT_EQ(shown(), "Kitchen (P2)") << "dragging chooses no page";
    EXPECT_EQ(ui.item("pageSelector")->property("note"), "Page 2 of 3");
    EXPECT_EQ(ui.item("barPicture1")->property("text"), "Window sill (P1)") << "the bar has the new numbers";

    ui.click("pageSelector");
    ui.click("page1");
    EXPECT_EQ(shown(), "Window sill (P1)") << "the selector has the same order";
    // Read again from the store, so that the new order is known to be saved and not just shown.
    const auto stored = jobs::load(open.company.store, job().entity.id);
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->job.drawingSequence, job().entity.drawingSequence);
}

TEST_F(Pages, AFingersTapOnlyShowsThePage)
{
    ui.tap("barPicture2");
    EXPECT_EQ(shown(), "Island (P2)");
    EXPECT_FALSE(open.shell.dialogs.isOpen()) << "that is for a held finger or the right button";
}

TEST_F(Pages, TheTapThatStopsTheBarShowsNoOtherPage)
{
    for (int i = 0; i < 40; ++i)
        job().addDrawing({}, true);
    // The place on the screen is kept, not the item. After the glide another picture may lie
    // there, and the tap must stop the bar without choosing it.
    const QPoint at = ui.settled("barPicture3");
    QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, at); // the device of the press before
    ASSERT_EQ(shown(), "Window sill (P3)");
    ASSERT_TRUE(ui.glide("barPicture3", {0, -150}));
    ui.tap(at);
    EXPECT_EQ(shown(), "Window sill (P3)");
}

TEST_F(Pages, PropertiesAreSavedOnceOneIsNew)
{
    ui.click("pageSelector");
    QTest::mouseClick(open.window.get(), Qt::RightButton, {}, ui.settled("page3"));
    ASSERT_TRUE(ui.item("pageName"));
    EXPECT_EQ(ui.item("pageName")->property("text"), "Window sill");
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("pageName"));

    QTest::mouseClick(open.window.get(), Qt::RightButton, {}, Ui::centre(ui.item("barPicture2")));
    ASSERT_TRUE(ui.item("pageNotes"));
    // Nothing has been changed yet, so there is nothing to save and nothing to ask about on
    // closing.
    EXPECT_FALSE(ui.item("confirm", 100)->isEnabled());
    EXPECT_FALSE(open.shell.dialogs.hasUnsaved());
    ui.click("pageNotes");
    ui.type("Oak below");
    EXPECT_TRUE(ui.item("confirm", 100)->isEnabled()) << "notes alone";
    ui.key(Qt::Key_Escape); // which must not lose them
    EXPECT_FALSE(open.shell.mayClose());
    ASSERT_TRUE(ui.item("question"));
    // Answers the question alone. The dialog of the page stays open with the notes typed so far,
    // as the next steps use it.
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("question"));
    ui.click("pageName");
    EXPECT_EQ(ui.item("pageName")->property("placeholder"), "Page 2") << "what it is called without a name";
    ui.key(Qt::Key_A, Qt::ControlModifier);
    // The space at the end is typed on purpose: the name is expected as "Bar" without it.
    ui.type("Bar ");
    ui.click("confirm");
    ASSERT_TRUE(ui.waitGone("pageName"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return names() == "Kitchen (P1), Bar (P2), Window sill (P3)"; }))
        << names();
    EXPECT_EQ(job().drawings()[1]->entity.notes, "Oak below");
}

TEST_F(Pages, DeletingAsksOnceMore)
{
    ui.click("menuEdit");
    ui.click("deletePages");
    ui.click("selectAll");
    EXPECT_TRUE(ui.item("deletesJob"));
    ui.click("confirm");
    ASSERT_TRUE(ui.item("question"));
    ui.click("cancel"); // No
    ASSERT_TRUE(ui.waitGone("question"));
    // All three were selected, so this click takes the third out again. Pages 1 and 2 are deleted,
    // and the job is no longer at stake.
    ui.click("page3");
    EXPECT_FALSE(ui.has("deletesJob"));
    ui.click("confirm");
    ASSERT_TRUE(ui.item("question"));
    ui.click("confirm"); // Yes
    ASSERT_TRUE(QTest::qWaitFor([&] { return job().drawings().size() == 1; }));
    EXPECT_EQ(shown(), "Window sill (P1)") << "the number is free for the next page";
}

TEST_F(Pages, PickedPagesAreCombinedIntoTheOneShown)
{
    draw(1, {{0, 0}, {50, 20}});
    draw(2, {{0, 0}, {50, 20}});
    ui.click("menuEdit");
    ui.click("combinePages");
    // Kitchen is shown and therefore not in the list, which makes Window sill its second entry.
    // Island stays, as the names below prove.
    ui.click("page2"); // of those that are not shown
    ui.click("deletesPages");
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return job().drawings().size() == 2; }));
    EXPECT_EQ(names(), "Kitchen (P1), Island (P2)");
    EXPECT_EQ(shown(), "Kitchen (P1)");
    // Kitchen was empty, so its one element is the line from Window sill. The equal line on Island
    // must not be counted in.
    EXPECT_EQ(job().drawing()->entity.countElements(), 1);
}

TEST_F(Pages, TheLastPageGoesWithTheJob)
{
    // Kept for the end of the test, when the page of the job has been left and the job can be
    // asked for in the store alone.
    const QUuid id = job().entity.id;
    const auto deleteAll = [this] {
        ui.click("menuEdit");
        ui.click("deletePages");
        ui.click("selectAll");
        ui.click("confirm");
        ASSERT_TRUE(ui.item("question"));
        ui.click("confirm"); // Yes
    };
    deleteAll();
    // The first try is refused with a toast, since the status of the job does not permit deleting
    // it.
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->toasts()->rowCount() == 1; }));
    EXPECT_EQ(job().drawings().size(), 3u) << "as its status wants it";

    JobStatus status = job().jobStatus();
    // Gives the status the full rights over the job, after which the same steps succeed and lead
    // back to the home page.
    status.entityPermissions = {{int(EntityType::Job), "crud"}};
    job().updateJobStatus(status);
    deleteAll();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
    const auto stored = jobs::load(open.company.store, id);
    // Either the record is gone or it is marked as deleted; both count.
    EXPECT_TRUE(!stored || stored->job.isDeleted());
}

TEST_F(Pages, WhatOnlyALaterVersionReadsKeepsTheJob)
{
    const QUuid later = QUuid::createUuid();
    // A page with an element type that this program does not know. It cannot be shown or selected,
    // but its record belongs to the job.
    open.company.insert(
        401, later, {open.company.companyId, open.company.workId, job().entity.id},
        R"({"elements":[{"type":"Hologram"}]})");
    // Runs the event loop until the loading is done, so the job has taken note of the new record
    // before the pages are deleted.
    ASSERT_TRUE(QCoro::waitFor(job().loadDrawings()));
    const QUuid before = job().drawing()->entity.id;
    ui.click("menuEdit");
    ui.click("deletePages");
    ui.click("selectAll");
    EXPECT_FALSE(ui.has("deletesJob"));
    ui.click("confirm");
    ASSERT_TRUE(ui.item("question"));
    ui.click("confirm"); // Yes
    // The pages that can be read are replaced by a blank one. A changed id shows this, as some
    // page is shown both before and after.
    ASSERT_TRUE(QTest::qWaitFor([&] { return job().drawing()->entity.id != before; }));
    EXPECT_EQ(names(), "Page 1");
    const auto stored = jobs::load(open.company.store, job().entity.id);
    ASSERT_TRUE(stored);
    // The unreadable page must still be listed in the stored job, or a program that can read it
    // would not find it there.
    EXPECT_TRUE(stored->job.drawingSequence.contains(later));
}

TEST_F(Pages, TheLastPageMakesRoomForANewOne)
{
    ASSERT_TRUE(QCoro::waitFor(job().deleteDrawings({job().drawings()[1], job().drawings()[2]})));
    const QUuid before = job().drawing()->entity.id;
    ui.click("menuEdit");
    ui.click("pageProperties");
    ui.click("removePage");
    // The dialog of the page has a confirm button too. Without this wait the next click could hit
    // that one and not the question.
    ASSERT_TRUE(ui.waitGone("pageName"));
    ui.click("confirm");
    // A job does not stay without a page: a new one with another id takes the place of the last.
    ASSERT_TRUE(QTest::qWaitFor([&] { return job().drawing()->entity.id != before; }));
    EXPECT_EQ(names(), "Page 1");
}

TEST_F(Pages, TheBarFollowsToThePageShown)
{
    for (int i = 0; i < 9; ++i)
        job().createBlankDrawing();
    ui.item("barPicture1");
    job().showDrawing(job().drawings().back());
    // Three pages from the fixture and nine new ones make twelve, so this is the picture of the
    // page just shown.
    EXPECT_TRUE(ui.item("barPicture12"));
}

TEST_F(Pages, ChecksSayWhereTheFaultsAre)
{
    for (const int page : {0, 1})
        draw(page, {{0, 0}, {200, 0}, {200, 60}, {0, 60}, {0, 0}});
    draw(1, {{250, 0}, {250, 60}}); // belongs to no piece
    // Checks just the page shown, Kitchen. The stray line on Island therefore goes unmentioned
    // here.
    ui.click("check");
    ASSERT_TRUE(QTest::qWaitFor([&] { return toast("title") == textOf("Check_NoIssues"); }));
    EXPECT_EQ(toast("synopsis"), "Kitchen (P1): 1 closed piece");
    // The last line drawn is the fourth side of the rectangle. Marked as deleted it leaves the
    // outline open, and it can be brought back by the same flag.
    const ElementPtr side = job().drawings()[0]->entity.elements.back();
    side->isDeleted = true;
    job().drawings()[0]->save();
    ui.click("check");
    ASSERT_TRUE(QTest::qWaitFor([&] { return toast("synopsis") == textOf("Check_OpenOutline"); }));
    side->isDeleted = false;
    job().drawings()[0]->save();

    ui.click("menuFile");
    ui.click("checkJob");
    ASSERT_TRUE(QTest::qWaitFor([&] { return toast("title") == textOf("Check_JobIssues"); }));
    EXPECT_EQ(toast("synopsis"), "Island (P2)");
    // Reads the marks of a row from the page list as one string, empty if the page has none.
    const auto marks = [&](int row) {
        return open.page->pages()
            ->index(row)
            .data(PageListModel::Marks)
            .toStringList()
            .join(' ')
            .toStdString();
    };
    EXPECT_EQ(marks(0), "");
    EXPECT_EQ(marks(1), "error");
    EXPECT_TRUE(ui.shows("barPicture2", "error"));
    const ElementPtr stray = job().drawings()[1]->entity.elements.back();
    stray->isDeleted = true;
    // A change to the geometry is enough to take the mark away. For the mark to come back after
    // the next change, a new check is asked for.
    job().drawings()[1]->geometryChanged();
    EXPECT_TRUE(QTest::qWaitFor([&] { return marks(1).empty(); })) << "mended";
    stray->isDeleted = false;
    job().drawings()[1]->save();
    open.page->check(job().drawings());
    ASSERT_TRUE(QTest::qWaitFor([&] { return marks(1) == "error"; }));

    open.page->showPage(job().drawings()[1]->entity.id.toString());
    EXPECT_NE(toast("title"), textOf("Check_JobIssues")) << "it goes with its page";
    ui.click("check");
    EXPECT_TRUE(QTest::qWaitFor([&] { return toast("title") == textOf("Check_PageIssue"); }));
}

TEST_F(Pages, ACheckOfTheJobTellsWhenNoPageHasStone)
{
    const Points outline{{0, 0}, {200, 0}, {200, 60}, {0, 60}, {0, 0}};
    // Style 0 makes no stone piece, unlike the default of draw(). Here the page is also marked as
    // reference, so the lack of stone is intended.
    draw(0, outline, 0);
    job().drawings()[0]->entity.isReferenceOnly = true;
    open.page->check(job().drawings());
    EXPECT_TRUE(QTest::qWaitFor([&] { return toast("title") == textOf("Check_NoIssues"); }))
        << "as it was meant";
    // A second page without stone, this time not marked as reference, turns the same lack into an
    // issue of the job. The expected titles alternate, so no wait can be met by the toast before
    // it.
    draw(1, outline, 0);
    open.page->check(job().drawings());
    EXPECT_TRUE(QTest::qWaitFor([&] { return toast("title") == textOf("Check_NoStoneInJob"); }));
    // Drawn over the first outline, which stays. One page with stone is enough for the job.
    draw(1, outline);
    open.page->check(job().drawings());
    EXPECT_TRUE(QTest::qWaitFor([&] { return toast("title") == textOf("Check_NoIssues"); }))
        << "beside a top a page may be for reference";
}

TEST_F(Pages, TheSummaryFollowsThePageShown)
{
    const auto text
        = [&](const char *name) { return ui.item(name)->property("text").toString().toStdString(); };
    open.settings.designerTemplate.set("summaryDetails", true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return text("summaryNotice") == "No closed pieces yet"; }));
    draw(0, {{0, 100}, {50, 100}, {50, 150}, {0, 150}, {0, 100}}, 0); // a cabinet is no stone
    draw(0, {{0, 0}, {200, 0}, {200, 50}, {0, 50}, {0, 0}});
    // 200 by 50 centimetres is 1 square metre, or 10.76 square feet. With the 50 by 50 cabinet
    // counted in it would be 13.45.
    EXPECT_TRUE(QTest::qWaitFor([&] { return text("summaryArea") == "10.76 sq ft"; })) << text("summaryArea");

    auto *canvas = static_cast<DesignerSurface *>(ui.item("canvas"));
    // Brings a corner of the drawing into the coordinates of the summary card and asks the card
    // whether it covers that point.
    const auto isUnderTheCard = [&](Point corner) {
        return ui.item("summary")->contains(
            ui.item("summary")->mapFromItem(canvas, canvas->viewport().toCanvas(corner)));
    };
    // Three points give two lines and no closed piece, so the area stays as it was. Their far
    // corner stretches the drawing to where the card lies.
    draw(0, {{0, -2300}, {4000, -2300}, {4000, 0}});
    ui.click("bestFit");
    EXPECT_FALSE(isUnderTheCard({4000, -2300})) << "a best fit leaves room for it";

    open.settings.general.set("uomMode", 1);
    // The same area in the other unit, read without waiting: the text follows the setting at once.
    EXPECT_EQ(text("summaryArea"), "1.00 sq m");
    open.page->showPage(job().drawings()[1]->entity.id.toString());
    // The page now shown has no pieces, so the notice takes the place of the figures again.
    EXPECT_TRUE(ui.item("summaryNotice"));
}
