/*
 * Drives the nesting page by clicks, taps and keys and compares its texts, enabled actions, toasts
 * and stored jobs with what is expected. The fixture can turn drawings into pieces and lay them on
 * slabs without the assistant, so that a test begins with a filled layout; the tests of the
 * assistant go through its dialogs. Results that come later, from worker threads or the event
 * loop, are awaited instead of being read at once. Where a test edits entities directly,
 * updateValidation() or save() often follows to bring the page up to date.
 */
#include "ui/nesting/OpenNesting.h"

#include "core/TextOf.h"
#include "session/DesignCommand.h"
#include "session/DrawingContext.h"
#include "shapes/SlabBuilder.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/PrintDialog.h"
#include "ui/nesting/SlabChoice.h"

#include <QFile>
#include <QSemaphore>
#include <QTimer>

using namespace vardel;

namespace {

// Each test gets its own instance, so no layouts or toasts carry over. An ASSERT inside one of the
// void helpers leaves only the helper, and the calling test goes on.
class NestingPage : public testing::Test
{
protected:
    NestingPage() { open.settings.designerLayout.set("summaryDetails", true); }

    // Makes a page of each drawing and lays their pieces on grey slabs of 320 x 160.
    void nest(const std::vector<std::pair<QString, ElementList>> &drawings)
    {
        // Called again, it adds pieces to the same layout and leaves the earlier ones in place.
        // The test of halves that lie apart relies on this and fills the layout three times.
        SlabProduct grey;
        grey.productUuid = "quartz";
        grey.name = grey.description = "Grey";
        grey.thickness = "3 cm";
        grey.width = 320, grey.height = 160;
        open.layout().addSlabProduct(grey);
        SlabShapes shapes;
        std::vector<DrawingEntity> pages;
        for (const auto &[name, elements] : drawings) {
            DrawingEntity drawing;
            drawing.name = name;
            drawing.elements = elements;
            drawing.finalizeForRendering();
            // The drawing is moved into the job here, so the steps after it read added->entity.
            const auto added = job().addDrawing(std::move(drawing), true);
            const BuildResult built = buildShapesFromDrawing(added->entity, *job().edgeStyleSet, {});
            shapes.insert(shapes.end(), built.shapes.begin(), built.shapes.end());
            pages.push_back(added->entity);
        }
        (void)layoutShapesOnSlab(open.layout(), grey, shapes, {pages, *job().edgeStyleSet});
        for (const auto &slab : open.layout().slabs)
            slab->completeShapeSetup(*job().edgeStyleSet);
        LayoutContext &layout = *open.page->layout();
        layout.processLayoutChange(LayoutChange::CreateLayout);
        layout.updateValidation();
        layout.save(LayoutChange::CreateLayout);
        layout.updateThumbnail();
    }
    JobContext &job() { return *open.page->session()->job; }

    // The large top fits on no slab.
    void nestKitchen()
    {
        // Island and Sill share one slab and the Kitchen piece stays unassigned, which the page
        // shows as 1 slab, 3 pieces and 1 unassigned shape. The drawings are pages 1 to 3, so a
        // page added next is Page 4.
        nest(
            {{"Kitchen", lShape()},
             {"Island", rectangle(0, 0, 210, 100)},
             {"Sill", rectangle(0, 0, 120, 20)}});
    }
    // Its halves lie on two slabs.
    void separateTop()
    {
        // The seam at x = 150 cuts the 300 x 60 top into two halves of 150 x 60.
        const auto seam = std::make_shared<SeamLineElement>(kSeamEdge);
        *seam->elements() = chain({{150, 0}, {150, 60}}, kSeamEdge);
        ElementList top = rectangle(0, 0, 300, 60);
        top.push_back(seam);
        nest({{"Bar", top}});
        const auto slab = open.layout().slabs.back();
        const auto shape = slab->shapes.front();
        ASSERT_TRUE(shape->isSplitSeamedShape());
        slab->unassignShapeFromSlab(shape);
        open.layout().slabs.front()->assignShapeToSlab(shape);
        // A quarter turn makes the half 60 wide and 150 high. Brought to the origin and moved by
        // (250, 4), it spans 250 to 310 and 4 to 154, which is inside the slab of 320 x 160.
        shape->rotate(geometry::kPiOver2);
        shape->setTopLeftToZeroOrigin();
        shape->offset(250, 4); // beside the others
        open.page->layout()->updateValidation();
    }
    QString text(const char *name)
    {
        const QQuickItem *item = ui.item(name);
        return item ? item->property("text").toString() : "nothing";
    }
    bool isEnabled(const char *action)
    {
        return qobject_cast<PageAction *>(open.page->action(action))->isEnabled();
    }
    // Reads the last row through the role named synopsis. Without toasts the row is -1, which
    // gives an invalid index and so an empty text.
    QString toast()
    {
        const Toasts &toasts = *open.page->toasts();
        return toasts.index(toasts.rowCount() - 1).data(toasts.roleNames().key("synopsis")).toString();
    }
    // Toasts are cleared before the click, because an older one would end the wait at once and be
    // returned as the result of this check.
    QString check()
    {
        open.page->toasts()->clear();
        ui.click("check");
        EXPECT_TRUE(QTest::qWaitFor([&] { return open.page->toasts()->rowCount() > 0; }));
        return toast();
    }
    QString names()
    {
        QStringList names;
        for (const auto &layout : job().layouts().list())
            names << (layout.get() == open.page->layout() ? "*" : "") + layout->entity.name;
        return names.join(", ");
    }
    QString running() { return open.page->running() ? open.page->running()->type() : QString(); }

    // Has to stand before ui, which is made from it: members are initialised in the order of their
    // declaration.
    OpenNesting open{0, {1600, 1000}};
    Ui ui = open.ui();
};

} // namespace

TEST_F(NestingPage, TellsWhatTheSlabsAreUsedFor)
{
    EXPECT_TRUE(ui.item("emptyLayout"));
    EXPECT_FALSE(ui.has("summary")) << "no zeros";
    nestKitchen();
    // The figures include the piece that lies on no slab. Island and Sill have 21,000 + 2,400 =
    // 23,400 sq cm, less than half of the slab's 320 x 160 = 51,200. The 4.86 sq m below are
    // 48,600 sq cm, just under 95 % of it.
    EXPECT_EQ(text("summaryYield"), "94 %");
    EXPECT_EQ(text("summaryCounts"), "1 slab, 3 pieces");
    EXPECT_EQ(text("summaryUnassigned"), "1 Shape Unassigned");
    EXPECT_FALSE(ui.has("emptyLayout"));
    EXPECT_EQ(open.page->figures()->area(), "52.30 sq ft");
    open.settings.general.set("uomMode", 1);
    EXPECT_EQ(open.page->figures()->area(), "4.86 sq m");
}

// A field that has the keyboard brings the one on the screen, which hides half of a dialog.
TEST_F(NestingPage, AFingerGetsTheKeyboardWithItsTapOnTheNameOfTheStone)
{
    ui.tap("nest");
    ASSERT_TRUE(ui.item("slabName"));
    EXPECT_FALSE(ui.item("slabName")->hasActiveFocus());
    ui.tap("slabName");
    EXPECT_TRUE(ui.item("slabName")->hasActiveFocus());
}

TEST_F(NestingPage, LayoutsAreAddedNamedAndDeleted)
{
    nestKitchen();
    ui.click("layoutSelector");
    ui.click("addLayout");
    ASSERT_TRUE(QTest::qWaitFor([&] { return names() == "Layout 1, *Layout 2"; })) << names().toStdString();
    ui.click("cancel"); // the assistant
    ASSERT_TRUE(ui.waitGone("cancel"));
    EXPECT_EQ(text("layoutSelector"), "Layout 2");
    EXPECT_TRUE(ui.item("emptyLayout"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return running().isEmpty(); })) << "there is nothing to edit";

    QTest::mouseClick(open.window.get(), Qt::RightButton, {}, Ui::centre(ui.item("barPicture2")));
    ASSERT_TRUE(ui.item("layoutName"));
    // Confirm is off until something differs from the stored layout. The purpose is switched once
    // and then back, so that afterwards the new name is the only change.
    EXPECT_FALSE(ui.item("confirm", 0)->isEnabled());
    ui.click("layoutIsToManufacture");
    EXPECT_TRUE(ui.item("confirm", 0)->isEnabled()) << "another purpose alone";
    ui.click("layoutIsToManufacture");
    ui.click("layoutName");
    // Selects the old name, so that the typed text replaces it. The space at the end of that text
    // is trimmed, as the list of names shows.
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.type("layout 3 ");
    ui.click("confirm");
    ASSERT_TRUE(ui.waitGone("layoutName"));
    ASSERT_TRUE(QTest::qWaitFor([&] { return names() == "Layout 1, *layout 3"; })) << names().toStdString();
    // New layouts take the lowest free number, and case does not matter. Layout 2 is free again
    // after the renaming, while Layout 3 is passed over because of "layout 3", so the second new
    // one becomes Layout 4.
    open.page->addLayout();
    open.page->addLayout();
    EXPECT_EQ(names(), "Layout 1, layout 3, Layout 2, *Layout 4");
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("cancel"));

    // The layout dialog and the question after it both have a confirm button. Waiting until
    // removeLayout is gone makes sure that the click reaches the question.
    const auto remove = [&](const char *tile) {
        QTest::mouseClick(open.window.get(), Qt::RightButton, {}, Ui::centre(ui.item(tile)));
        ui.click("removeLayout");
        ASSERT_TRUE(ui.waitGone("removeLayout"));
        ui.click("confirm");
        ASSERT_TRUE(ui.waitGone("confirm"));
    };
    EXPECT_EQ(running(), "") << "Layout 4 is empty";
    // The third tile is Layout 2, not the shown Layout 4. Deleting it still brings Layout 1 to the
    // front.
    remove("barPicture3");
    EXPECT_TRUE(QTest::qWaitFor([&] { return names() == "*Layout 1, layout 3, Layout 4"; }))
        << names().toStdString();
    EXPECT_EQ(running(), "ShapeEditCommand") << "pieces can be moved at once";
    ui.click("barPicture2");
    EXPECT_EQ(names(), "Layout 1, *layout 3, Layout 4");
    ui.click("barPicture1");
    EXPECT_EQ(running(), "ShapeEditCommand");
}

TEST_F(NestingPage, WhatCannotBeDoneIsOff)
{
    for (const char *action :
         {"edit", "addSlab", "deleteSlab", "resetLayout", "saveLayoutManifest", "moveSlab"})
        EXPECT_FALSE(isEnabled(action)) << action;
    EXPECT_TRUE(isEnabled("nest"));
    nestKitchen();
    for (const char *action :
         {"edit", "addSlab", "deleteSlab", "resetLayout", "saveLayoutManifest", "saveManufacturingZip",
          "printSlabCountertops"})
        EXPECT_TRUE(isEnabled(action)) << action;
    // The slab is only marked as deleted, and updateValidation() makes the actions follow. The
    // mark is taken back below, so that the next steps start from the full layout again.
    const auto slab = open.layout().slabs.front();
    slab->isDeleted = true;
    open.page->layout()->updateValidation();
    EXPECT_TRUE(isEnabled("edit") && isEnabled("addSlab")) << "pieces still wait for a slab";
    EXPECT_FALSE(isEnabled("deleteSlab"));
    slab->isDeleted = false;
    open.page->layout()->updateValidation();

    job().layouts().addLayout({});
    open.layout().willManufacturer = false;
    ui.click("menuPrint");
    EXPECT_FALSE(toast().isEmpty()) << "it is not the one to be manufactured";
    EXPECT_FALSE(isEnabled("saveManufacturingZip"));

    ui.key(Qt::Key_Escape);
    // The point is taken while the button is still on, because the last click of the test goes to
    // a place and not to a named item.
    const QPoint nest = Ui::centre(ui.item("nest"));
    job().updateJobStatus({}); // which allows nothing
    emit open.page->session()->events.jobChanged();
    for (const char *action : {"nest", "edit", "addSlab", "addLayout"})
        EXPECT_FALSE(isEnabled(action)) << action;
    EXPECT_EQ(running(), "");
    ui.click(nest);
    EXPECT_TRUE(toast().contains("status")) << "why it is grey";
}

TEST_F(NestingPage, TheAssistantAsksForStoneAndPages)
{
    for (const auto &[name, elements] :
         {std::pair("Kitchen", lShape()), std::pair("Island", rectangle(0, 0, 210, 100)),
          std::pair("Saw page", lShape())}) {
        DrawingEntity drawing;
        drawing.name = name;
        // Three pages are added but only two are picked below, as the assistant leaves saw pages
        // out by itself.
        drawing.isCNCSawPage = name == QString("Saw page"); // its pieces would be there twice
        drawing.elements = elements;
        drawing.finalizeForRendering();
        job().addDrawing(std::move(drawing), true);
    }
    ui.click("nest");
    ASSERT_TRUE(ui.item("slabFields"));
    auto &choice = *ui.item("slabFields")->property("model").value<SlabChoice *>();
    const auto isReady = [&] { return choice.property("isReady").toBool(); };
    EXPECT_FALSE(isReady()) << "the stone has no name yet";
    ui.click("slabName");
    ui.type("Grey");
    EXPECT_TRUE(isReady());
    choice.setProperty("width", 2600);
    EXPECT_FALSE(isReady()) << "too wide";
    EXPECT_FALSE(choice.property("widthError").toString().isEmpty());
    choice.setProperty("width", 320);
    ui.click("confirm");
    EXPECT_EQ(choice.pages()->pickedCount(), 2);
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->figures()->counts() == "1 slab, 2 pieces"; }))
        << open.page->figures()->counts().toStdString();
    EXPECT_EQ(running(), "ShapeEditCommand");

    ui.click("addSlab"); // of the same stone
    EXPECT_EQ(text("slabName"), "Grey");
    ui.click("moreSlabs");
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->figures()->counts() == "3 slabs, 2 pieces"; }));
    EXPECT_EQ(open.layout().slabProducts.size(), 2u) << "beside the one of these tests";

    ui.click("nest");
    EXPECT_TRUE(ui.item("slabProduct1"));
    ui.click("slabName");
    ui.type("2"); // another stone: slabs are made of the first
    ui.click("removeProduct1");
    ASSERT_TRUE(QTest::qWaitFor([&] { return ui.has("question"); })) << "it is used";
    ui.click("confirm");
    ASSERT_TRUE(ui.waitGone("question"));

    // The model is fetched again, since choice was taken from the dialog opened first. The removal
    // is looked up in the stored job, where one of the two products is left.
    ui.item("slabFields")->property("model").value<SlabChoice *>()->remove("grey");
    ui.click("confirm");
    EXPECT_TRUE(QTest::qWaitFor([&] {
        const auto stored = jobs::load(open.company.store, job().entity.id);
        return stored->layouts.at(0).slabProducts.size() == 1;
    })) << "also when the dialog is cancelled now";
}

TEST_F(NestingPage, UndoEndsTheNestingThatRunsAndNothingElse)
{
    nestKitchen();
    const auto piece = open.layout().slabs.front()->shapes.front();
    const float left = piece->boundingBox().left;
    open.session().commands.createCommand("ShapeEditCommand", true);
    open.running()->shapeSelectionAdd(piece);
    // Keys go to the item that has the focus. The nudge is the undo step that must outlast the
    // nesting.
    open.canvas->forceActiveFocus();
    ui.key(Qt::Key_Right);
    const float moved = piece->boundingBox().left;
    EXPECT_GT(moved, left);
    ui.click("nest");
    ASSERT_TRUE(ui.item("slabFields"));
    ui.click("slabName");
    ui.type("Grey");
    ui.click("confirm");
    QSemaphore isDone; // until then every worker is busy
    const int count = workers().maxThreadCount();
    // Each task waits for one permit and there are as many tasks as threads, so the nesting is
    // queued behind them and NestingCommand still runs when undo is pressed.
    for (int i = 0; i < count; ++i)
        workers().start([&] { isDone.acquire(); });
    ui.click("confirm");
    EXPECT_TRUE(ui.waitGone("confirm"));
    EXPECT_EQ(running(), "NestingCommand");
    // The first undo ends only the nesting, and the piece keeps its nudge. The second one, at the
    // end, takes the nudge back.
    ui.key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(running(), "ShapeEditCommand");
    // The tasks refer to the local semaphore, so they must be finished before the test returns.
    // Since their start there are only EXPECTs: an ASSERT that failed would leave the test before
    // this release and keep the workers waiting.
    isDone.release(count);
    EXPECT_TRUE(open.waitForWorkers());
    EXPECT_FALSE(ui.has("confirm")) << "it does not ask again";
    EXPECT_EQ(piece->boundingBox().left, moved);
    ui.key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(piece->boundingBox().left, left);
}

// They lead to another page, which ends what runs here.
TEST_F(NestingPage, OpenedFilesWaitUntilThePiecesLieOnTheirSlabs)
{
    job().createBlankDrawing()->entity.elements = rectangle(0, 0, 200, 60);
    ui.click("nest");
    ASSERT_TRUE(ui.item("slabFields"));
    ui.click("slabName");
    ui.type("Grey");
    ui.click("confirm");
    // The file arrives while the assistant is still open. Had the page changed at once, the
    // nesting would have been ended and the layout would have no slab.
    open.shell.showDesigner("nesting");
    open.shell.openFiles({"/island.trovip"});
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "templating"; }));
    EXPECT_EQ(open.layout().slabs.size(), 1u) << toast().toStdString();
}

TEST_F(NestingPage, HalvesThatLieApartAndPiecesThatOverlapAreFound)
{
    nest({{"Island", rectangle(0, 0, 210, 100)}});
    EXPECT_EQ(check(), textOf("Nesting_AllWell"));
    nestKitchen(); // of which the large top fits on no slab
    EXPECT_EQ(check(), "1 Shape Unassigned");
    separateTop();
    // The messages are joined by line breaks: an overlap comes before a split top, and that before
    // the unassigned shapes.
    EXPECT_EQ(check(), "1 seamed top is split across slabs.\n1 Shape Unassigned");
    EXPECT_FALSE(isEnabled("printSlabCountertops"));
    // Moves the half that was added last from 250 to 210, onto the piece beside it.
    open.layout().slabs.front()->shapes.back()->offset(-40, 0);
    EXPECT_EQ(check(), "Pieces overlap on slab 1.\n1 seamed top is split across slabs.\n1 Shape Unassigned");
    const auto latest = job().drawings().back();
    latest->entity.elements.front()->setEdgeStyle(kWall);
    latest->geometryChanged();
    latest->save();
    const QString told = check();
    EXPECT_TRUE(told.contains("Changed since nesting: Bar")) << told.toStdString();
}

TEST_F(NestingPage, PagesThatNoSawCutsAreNamed)
{
    nestKitchen();
    const auto page = job().createBlankDrawing();
    // Sets the elements and both flags each time, so no call depends on the one before, and saves
    // the page before the check.
    const auto checkWith = [&](const ElementList &elements, bool isReferenceOnly, bool isSawPage) {
        page->entity.elements = elements;
        page->entity.isReferenceOnly = isReferenceOnly;
        page->entity.isCNCSawPage = isSawPage;
        page->save();
        return check();
    };
    const ElementList top = rectangle(0, 0, 200, 60);
    const QString others = "1 Shape Unassigned", named = others + "\nNot nested yet: Page 4.";
    EXPECT_EQ(checkWith(top, false, false), named);
    EXPECT_EQ(checkWith(top, true, false), others);
    EXPECT_EQ(checkWith(top, false, true), others);
    EXPECT_EQ(checkWith(chain({{0, 0}, {200, 0}}, 0), false, false), others) << "a line for reference";

    LayoutEntity draft;
    // Copies a piece that is already placed and ties the copy to Page 4, so that this layout holds
    // a piece of that page without a nesting. It counts only once willManufacturer is set.
    draft.unassignedSlabShapes = {std::make_shared<SlabShapeElement>(*open.layout().slabs[0]->shapes[0])};
    draft.unassignedSlabShapes[0]->jobDrawingUuid = page->entity.id;
    const auto other = job().layouts().addLayout(draft);
    other->save();
    EXPECT_EQ(checkWith(top, false, false), named) << "no draft is cut";
    other->entity.willManufacturer = true;
    other->save();
    EXPECT_EQ(checkWith(top, false, false), others) << "it lies beside the slabs of another layout";
    open.layout().willManufacturer = false; // the one that is shown is checked all the same
    open.page->layout()->save();
    const auto latest = job().createBlankDrawing();
    latest->entity.elements = top;
    latest->save();
    EXPECT_EQ(check(), others + "\nNot nested yet: Page 5.");
    // Page 4 becomes a saw page while the other layout still holds its piece, and with that Page 5
    // is no longer missed.
    EXPECT_EQ(checkWith(top, false, true), others) << "a saw page that was nested has the pieces of all";
}

TEST_F(NestingPage, NewNumbersOfSlabsAreToldForLongerThanSuccess)
{
    nest({{"Kitchen", rectangle(0, 0, 310, 150)}, {"Island", rectangle(0, 0, 310, 150)}}); // a slab each
    ui.click("nest");
    ui.click("slabName");
    ui.type("Grey");
    const auto choice = ui.item("slabFields")->property("model").value<SlabChoice *>();
    ui.click("confirm");
    choice->pages()->pick({job().drawings()[0]});
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->toasts()->rowCount() == 2; }));
    EXPECT_EQ(toast(), textOf("NestingCommand_NewNumbers"));
    // Child objects are listed in the order in which they were added, so front() is the timer of
    // the first toast and back() that of the last.
    const auto timers = open.page->toasts()->findChildren<QTimer *>();
    EXPECT_GT(timers.back()->interval(), timers.front()->interval());
}

TEST_F(NestingPage, WhatIsWrongWithALayoutShowsUntilTheNextPress)
{
    nestKitchen();
    BuildError problem;
    for (const char *text : {"ShapeBuilder_CrossingOut", "ShapeBuilder_PossibleMissingSeams"}) {
        problem.error = text;
        emit open.session().events.layoutError(open.page->layout(), problem);
        EXPECT_EQ(toast(), textOf(text));
    }
    EXPECT_EQ(open.page->toasts()->rowCount(), 1);
    open.session().commands.createCommand("ShapeEditCommand", true);
    ui.click(open.at(open.layout().slabs.front()->shapes.front()));
    EXPECT_EQ(open.page->toasts()->rowCount(), 0);
}

TEST_F(NestingPage, FilesAreMadeOfTheLayoutShown)
{
    nestKitchen();
    const auto save = [&](const char *action, const QString &file) {
        ui.click("menuFile");
        ui.click(action);
        FileQuestion *question = open.waitForFileQuestion();
        ASSERT_TRUE(question) << action;
        question->choose({QUrl::fromLocalFile(file)});
        // Cleared after the choice, so that the wait ends with the toast about this file and not
        // with an older one.
        open.page->toasts()->clear();
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->toasts()->rowCount() > 0; })) << action;
    };
    for (const char *action : {"saveLayoutManifest", "saveManufacturingZip"}) {
        const QString file = open.company.folder.filePath(action);
        save(action, file);
        EXPECT_EQ(toast(), "Finished exporting.\r\n" + file);
        EXPECT_TRUE(QFile::exists(file));
    }
    save("saveLayoutManifest", "/nowhere/a.pdf");
    EXPECT_TRUE(toast().contains("/nowhere/a.pdf")) << toast().toStdString();
}

TEST_F(NestingPage, WhoeverCutsLearnsWhichPagesHaveChanged)
{
    nestKitchen();
    separateTop();
    // Returns the question that comes before the files or labels, or an empty text if the file
    // dialog opens at once. Either way it is left without going on, so the next call starts from
    // the plain page.
    const auto askedBefore = [&](const char *menu, const char *action) {
        ui.click(menu);
        ui.click(action);
        if (action == QString("printSlabCountertops"))
            ui.click("confirm");
        EXPECT_TRUE(QTest::qWaitFor([&] { return ui.has("question") || ui.has("files"); })) << action;
        const QString asked = ui.has("question") ? text("question") : QString();
        ui.click(ui.has("question") ? "secondary" : "cancel");
        EXPECT_TRUE(ui.waitGone("question") && ui.waitGone("files"));
        return asked;
    };
    const auto pages = job().drawings();
    // A new name is saved without geometryChanged() and raises no question; the new edge style
    // below does.
    pages[1]->entity.name = "Bar top";
    pages[1]->save();
    EXPECT_EQ(askedBefore("menuFile", "saveLayoutManifest"), "");

    pages[1]->entity.elements.front()->setEdgeStyle(kWall);
    pages[1]->geometryChanged();
    pages[1]->save();
    const QString changed
        = "Changed since nesting: Bar top (P2). The slabs still have the old pieces.\nContinue anyway?";
    EXPECT_EQ(askedBefore("menuFile", "saveLayoutManifest"), changed);
    EXPECT_EQ(
        askedBefore("menuFile", "saveManufacturingZip"),
        "Halves of a seamed top are on different slabs.\n" + changed);

    // Of Kitchen, Island, Sill and Bar the second and third page go, so Bar moves from fourth
    // place to P2. Island and Sill still have pieces on the slabs, which brings the line about
    // deleted pages.
    QCoro::waitFor(job().deleteDrawings({pages[1], pages[2]}));
    // Takes the second half off the last slab. Bar's drawing is untouched, yet the page counts as
    // changed, as only one of its two halves is left.
    open.layout().slabs.back()->shapes.clear(); // with one half, or no labels are printed
    open.page->layout()->updateValidation();
    open.page->layout()->save();
    EXPECT_EQ(
        askedBefore("menuPrint", "printSlabCountertops"),
        "Changed since nesting: Bar (P2). The slabs still have the old pieces.\nThere are pieces of deleted "
        "pages on the "
        "slabs.\nContinue anyway?");
}

TEST_F(NestingPage, LabelsArePrintedForChosenSlabs)
{
    nestKitchen();
    // Switches the given tiles in the choice of slabs and returns the number of labels, or -1 if
    // no print dialog comes.
    const auto countLabels = [&](const char *action, const std::vector<const char *> &toggled) {
        ui.click("menuPrint");
        ui.click(action);
        for (const char *tile : toggled)
            ui.click(tile);
        ui.click("confirm");
        if (!ui.item("printPages"))
            return -1;
        const int count = open.page->findChild<PrintDialog *>()->count();
        ui.click("cancel");
        EXPECT_TRUE(ui.waitGone("printPages"));
        return count;
    };
    // Tile page1 is the slab with Island and Sill, page2 the piece on no slab: 2 + 1 = 3 labels.
    EXPECT_EQ(countLabels("printSlabCountertops", {}), 3);
    EXPECT_EQ(countLabels("printSlabCountertops", {"page2"}), 2) << "without the piece on no slab";
    EXPECT_EQ(countLabels("printSmallEdges", {}), 2) << "the same choice again";
    EXPECT_EQ(countLabels("printRemnants", {"page1"}), 1) << "which begins without one";

    // One of the three pieces becomes a backsplash, which leaves two for the countertops: one on
    // the slab and one on none. The count of 2 below therefore also shows that page2 is switched
    // on again.
    open.layout().slabs.front()->shapes.back()->isBacksplashShape = true;
    open.page->layout()->save();
    EXPECT_EQ(countLabels("printSlabBacksplashes", {}), 1);
    EXPECT_EQ(countLabels("printSlabCountertops", {}), 2) << "also where there was no backsplash";

    ui.click("menuPrint");
    ui.click("printSlabCountertops");
    ASSERT_TRUE(ui.item("page1"));
    // The file is opened while the slabs are still being chosen, and the page must stay until the
    // print dialog has come.
    open.shell.showDesigner("nesting");
    open.shell.openFiles({"/island.trovip"});
    ui.click("confirm");
    ASSERT_TRUE(ui.item("printPages"));
    EXPECT_EQ(open.shell.page(), "nesting") << "opened files wait for the labels, too";
}
