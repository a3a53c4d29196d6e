/*
 * Drives the layout commands of an open session and checks what they leave: slabs with their
 * pieces, messages to the user and the undo history. Pages are added to a job and nested, which
 * gives the other commands pieces to act on. Results are read as short texts, such as "1: 3" for
 * three pieces on slab 1, or as bytes where the exact state counts. Undo, redo and reopening hold
 * memory and storage to the same result. At the end a random walk mixes the commands and compares
 * the layout with the state noted for the latest history entry.
 */
#include "commands/layout/AddSlabCommand.h"
#include "commands/layout/MoveSlabCommand.h"
#include "commands/layout/NestingCommand.h"
#include "commands/layout/OptimizeShapesOnSlabForJobCommand.h"
#include "commands/layout/OptimizeSlabCommand.h"
#include "commands/layout/RemoveSlabCommand.h"
#include "commands/layout/ResetShapesAndSlabForJobCommand.h"
#include "commands/layout/RotateShapeToEdgesCommand.h"
#include "commands/layout/ShapeEditCommand.h"
#include "core/TextOf.h"
#include "render/LayoutScene.h"
#include "session/OpenLayout.h"
#include "support/Option.h"

#include <QElapsedTimer>
#include <QSemaphore>
#include <set>

using namespace vardel;

namespace {

// The left list is taken by value, so joining leaves both operands as they were and also works on
// temporaries.
ElementList operator+(ElementList page, const ElementList &more)
{
    add(page, more);
    return page;
}

class LayoutCommandsTest : public testing::Test
{
protected:
    using Shape = LayoutEntity::Shape;

    // Three tops on two pages, nested on one slab
    void nestKitchen()
    {
        // The order matters to the tests: drawing 0 has the two 150 by 60 tops, with elements 0
        // and 4 each belonging to a different one, and drawing 1 has the single top.
        addPage(rectangle(0, 0, 150, 60) + rectangle(200, 0, 350, 60));
        addPage(rectangle(0, 0, 100, 60));
        nest(open.job().drawings());
    }
    void addPage(const ElementList &elements) { open.addPage(elements); }
    // Puts the answer in place before the command asks the designer for it. The assertion ends
    // only this helper, so a test goes on after a failed nesting.
    void nest(const DrawingList &pages)
    {
        open.designer.layoutChoice = {pages, "grey"};
        ASSERT_TRUE(open.run<NestingCommand>());
    }
    // The piece by value: the caller's may be the slab's own entry, which goes.
    void move(Shape shape, int from, int to, float x, float y, float turn = 0)
    {
        // Needs the edit command to be the current one, as it is after nesting or adding a slab;
        // with another command the cast gives null and nothing is moved.
        const auto edit = std::dynamic_pointer_cast<ShapeEditCommand>(open.session->commands.current());
        ASSERT_TRUE(edit);
        edit->shapeSelectionClear();
        edit->shapeSelectionAdd(shape);
        // Comes before the piece is touched: the places at this moment are the ones an undo has to
        // restore.
        edit->modifySelection();
        shape->offset(x, y);
        shape->rotate(turn);
        open.slabs()[from]->unassignShapeFromSlab(shape);
        open.slabs()[to]->assignShapeToSlab(shape);
        edit->offset(x, y);
        edit->executeCommand(true);
    }
    // Holds a nesting between its start and its result. The command uses the layoutChoice already
    // set, its work queues behind the blocked workers, and doMeanwhile runs on this thread before
    // they are let go.
    void nestAnd(const std::function<void()> &doMeanwhile)
    {
        QSemaphore isDone; // until then every worker is busy
        const int count = workers().maxThreadCount();
        for (int i = 0; i < count; ++i)
            workers().start([&] { isDone.acquire(); });
        open.start("NestingCommand");
        doMeanwhile();
        // One permit for each blocked job: with four threads, four jobs wait and four permits free
        // them all.
        isDone.release(count);
        // Runs the event loop, so that a result handed back to this thread can arrive before the
        // test checks.
        QTest::qWait(100);
    }
    // Goes through the slabs in order and through the pieces in list order, so a changed order
    // shows as well as a changed number. Each entry ends with a space, the last one too.
    std::string parts() const
    {
        std::string text;
        for (const auto &slab : open.slabs())
            for (const Shape &shape : slab->shapes)
                text += std::to_string(shape->partSequence) + "/" + std::to_string(shape->totalParts) + " ";
        return text;
    }
    // Every point of every piece on its slab, as stored
    QByteArray places() const
    {
        // Both outlines go in, so a change that shifted just one of them would show. Equal bytes
        // also mean the same order of slabs and pieces.
        QByteArray text;
        for (const auto &slab : open.slabs())
            for (const Shape &shape : slab->shapes)
                for (const ElementPtr &element : shape->unfinishedOutline + shape->finishedOutline)
                    text += element->backup();
        return text;
    }

    OpenLayout open;
};

TEST_F(LayoutCommandsTest, PagesBecomePiecesOnSlabs)
{
    nestKitchen();
    EXPECT_EQ(open.designer.popups.size(), 1) << "how many pieces there are";
    EXPECT_EQ(open.print(), "1: 3");
    EXPECT_EQ(parts(), "1/2 2/2 1/1 ");
    const LayoutSummary &summary = open.layout().summary();
    // As drawn, the tops have an area of 9000 + 9000 + 6000 = 24000 and edges of 420 + 420 + 320 =
    // 1160. Both expected figures fit tops grown by 0.4572 on each side: the edges gain 24 ×
    // 0.4572 = 10.97, the area 1160 × 0.4572 + 12 × 0.4572² = 532.86.
    EXPECT_NEAR(summary.totalArea, 24532.86, 0.01);
    EXPECT_EQ(summary.totalYield, 33);
    float edges = 0;
    for (const auto &[style, length] : summary.edgeStyleToLinearLength)
        edges += length;
    EXPECT_NEAR(edges, 1170.97, 0.01);

    const QByteArray before = open.layout().entity.attributes();
    // Nests the first page alone. Its two pieces are replaced and come after the one of the other
    // page, which stays: "1/2 2/2 1/1" becomes "1/1 1/2 2/2".
    nest({open.job().drawings()[0]});
    EXPECT_EQ(open.print(), "1: 3");
    EXPECT_EQ(parts(), "1/1 1/2 2/2 ");
    EXPECT_TRUE(open.layout().undoRedo.undo());
    EXPECT_EQ(open.layout().entity.attributes(), before);
    open.layout().undoRedo.redo();
    // After the redo, so it is the redone layout that must have been stored, not the undone one.
    open.reopen();
    EXPECT_EQ(open.print(), "1: 3");
}

// Replaced slabs go to the end, so slabs behind a removed one move up and get a lower number. The
// message is due only if a slab that stays is renumbered.
TEST_F(LayoutCommandsTest, SlabsThatGetNewNumbersAreTold)
{
    for (int i = 0; i < 3; ++i)
        addPage(rectangle(0, 0, 370, 180)); // a slab each
    const DrawingList pages = open.job().drawings();
    const auto isTold = [&](const DrawingList &nested) {
        // Messages pile up in the list; without this an earlier one would answer for the present
        // nesting.
        open.designer.popups.clear();
        nest(nested);
        return open.designer.popups.contains("Nesting: " + textOf("NestingCommand_NewNumbers"));
    };
    EXPECT_FALSE(isTold(pages)) << "no slab was there before";
    EXPECT_FALSE(isTold({pages[2]})) << "the others keep their numbers";
    // The slabs hold pages 0, 1 and 2. Replacing that of page 0 turns slabs 2 and 3 into 1 and 2,
    // whereas replacing the last one, as before, moves none.
    EXPECT_TRUE(isTold({pages[0]}));
    EXPECT_FALSE(isTold(pages)) << "all slabs are new";
    // An emptied page yields no new slab, yet taking away its old one can still renumber those
    // that stay.
    for (const ElementPtr &element : pages[0]->entity.elements)
        element->isDeleted = true;
    EXPECT_TRUE(isTold({pages[0]})) << "its slab has gone";
}

// Five pages, of which the first gives a piece that fits. The messages come in order: the count of
// pieces, the pages with something wrong, then the number of pieces left without a slab.
TEST_F(LayoutCommandsTest, PagesWithoutPiecesAreNamed)
{
    addPage(rectangle(0, 0, 150, 60));
    addPage(chain({{0, 0}, {100, 0}, {100, 60}}));
    addPage({});
    // A valid outline, but too long for a slab: it becomes a piece and ends among the unassigned
    // ones instead of being reported as a faulty page.
    addPage(rectangle(0, 0, 600, 60));
    // Closed, but with edge style 0, which makes it reference lines and no top.
    addPage(chain({{0, 0}, {100, 0}, {100, 60}, {0, 0}}, 0));
    nest(open.job().drawings());
    ASSERT_EQ(open.designer.popups.size(), 3);
    EXPECT_TRUE(open.designer.popups[1].contains("Page 2: The outline isn't closed."));
    EXPECT_TRUE(open.designer.popups[1].contains("Page 3: "));
    EXPECT_TRUE(open.designer.popups[1].contains("is for reference lines."));
    EXPECT_FALSE(open.designer.popups[1].contains("Page 1"));
    EXPECT_EQ(open.designer.popups[2], "Nesting: " + textOf("NestingCommand_Unplaced").arg(1)) << "no error";
    EXPECT_EQ(open.layout().entity.unassignedSlabShapes.size(), 1u);
}

// A page whose outlines are broken keeps its old pieces, since the drawing may be half finished. A
// page that has no outline left at all loses them.
TEST_F(LayoutCommandsTest, APageThatGivesNoPiecesAnyMoreKeepsThoseLaidOut)
{
    nestKitchen();
    const auto page = open.job().drawings()[0];
    page->entity.elements[0]->isDeleted = true; // both of its tops stand open
    page->entity.elements[4]->isDeleted = true;
    open.designer.popups.clear();
    nest({page});
    EXPECT_EQ(open.designer.popups.size(), 1) << "what is wrong with it";
    EXPECT_EQ(open.print(), "1: 3");

    for (const ElementPtr &element : page->entity.elements)
        element->setEdgeStyle(0); // nothing but a reference is left
    nest({page});
    // The two pieces of this page are gone and the one of the other page remains.
    EXPECT_EQ(open.print(), "1: 1");
}

// Tells apart two pages that are both absent after reopening: the one deleted through the job
// loses its pieces at the next nesting, the one whose row is merely not there keeps them.
TEST_F(LayoutCommandsTest, PiecesOfADeletedPageGoWhenOthersAreNestedAgain)
{
    nestKitchen();
    addPage(rectangle(0, 0, 80, 60));
    nest({open.job().drawings()[2]});
    EXPECT_EQ(open.print(), "1: 4");
    const QUuid late = open.job().drawings()[2]->entity.id; // its row has yet to come from the cloud
    // The row must have been written first, or the delete below would find nothing and not return
    // 1.
    waitForStoredPages();
    EXPECT_EQ(open.company.db.execute("delete from entity where id = @Id", {{"@Id", late}}), 1);
    ASSERT_TRUE(QCoro::waitFor(open.job().deleteDrawing(open.job().drawings()[0])));
    open.reopen();
    EXPECT_EQ(open.print(), "1: 4");
    nest(open.job().drawings());
    // Of the four pieces, the two of the deleted page go. One piece of the page nested anew and
    // one of the page without a row remain.
    EXPECT_EQ(open.print(), "1: 2");
    open.layout().undoRedo.undo();
    EXPECT_EQ(open.print(), "1: 4");
    open.layout().undoRedo.redo();
    open.reopen();
    EXPECT_EQ(open.print(), "1: 2");
}

// Interrupts a nesting at its two waits, for the designer's answer and for the workers, by a
// cancel, a change of layout and a reopening. The late result must not reach the layout in any of
// these cases.
TEST_F(LayoutCommandsTest, WhatComesBackTooLateChangesNothing)
{
    addPage(rectangle(0, 0, 150, 60));
    open.designer.layoutChoice = {open.job().drawings(), "grey"};
    const QByteArray before = open.layout().entity.attributes();
    // Lets the designer answer at last and gives the event loop time to carry that answer to
    // whatever still waits for it.
    const auto finish = [&] {
        open.designer.isThinking = false;
        QTest::qWait(100);
    };
    // Has to be set before the start and again for each round, as finish clears it.
    open.designer.isThinking = true;
    open.start("NestingCommand");
    open.session->commands.cancelCommand();
    finish();
    EXPECT_EQ(open.layout().entity.attributes(), before);

    // This time the choice is answered at once, and the cancel falls into the time when the work
    // is queued.
    nestAnd([&] { open.session->commands.cancelCommand(); });
    EXPECT_EQ(open.layout().entity.attributes(), before);
    // Holds only if there is neither anything to redo nor anything to undo: a dropped nesting
    // leaves no entry.
    EXPECT_FALSE(open.layout().undoRedo.canRedo() || !open.layout().undoRedo.undoCommands().empty());

    JobLayouts &layouts = open.job().layouts();
    const auto first = layouts.active(), second = layouts.addLayout(first->entity);
    open.designer.isThinking = true;
    open.start("NestingCommand");
    layouts.layoutActivate(second);
    EXPECT_FALSE(open.session->commands.current()) << "it is empty";
    finish();
    EXPECT_TRUE(open.slabs().empty());
    layouts.layoutActivate(first);

    open.designer.isThinking = true;
    open.start("NestingCommand");
    open.reopen();
    finish();
    EXPECT_TRUE(open.slabs().empty());
}

// A nesting is worked out from the layout as it was at the start. If slabs or pieces change before
// the result arrives, it is dropped with a message; another change, such as the name, lets it
// through.
TEST_F(LayoutCommandsTest, OnlyChangesOfSlabsAndPiecesKeepFromNesting)
{
    nestKitchen();
    open.designer.popups.clear();
    nestAnd([&] { open.layout().save(LayoutChange::SlabMove); });
    EXPECT_EQ(open.designer.popups.size(), 1) << "why nothing was laid out";
    // Still the single entry of nestKitchen; the dropped nesting has added none.
    EXPECT_EQ(open.layout().undoRedo.undoCommands().size(), 1u);
    nestAnd([&] { open.layout().save(); }); // its name
    EXPECT_EQ(open.layout().undoRedo.undoCommands().size(), 2u);
}

// Numbers follow the position in the list, so adding, moving and removing renumber the slabs. Undo
// must bring back the slabs themselves and not just the same numbers.
TEST_F(LayoutCommandsTest, SlabsComeAndGoInOrder)
{
    nestKitchen();
    UserSettings &settings = open.userSettings;
    settings.command("AddSlabCommand", AddSlabCommand::settingRows()).set("count", 2);
    ASSERT_TRUE(open.run<AddSlabCommand>());
    EXPECT_EQ(open.print(), "1: 3, 2: 0, 3: 0");

    const auto move = std::dynamic_pointer_cast<MoveSlabCommand>(open.start("MoveSlabCommand"));
    // The first slab goes to the place of the third and the two between move up, so its three
    // pieces are then listed under number 3.
    move->source = open.slabs()[0];
    move->target = open.slabs()[2];
    move->executeCommand(true);
    EXPECT_EQ(open.print(), "1: 0, 2: 0, 3: 3");
    open.layout().undoRedo.undo();
    EXPECT_EQ(open.print(), "1: 3, 2: 0, 3: 0");

    // Kept as bytes because the text can't tell: after one slab is removed and a new one added,
    // print reads just as it did before.
    const QByteArray before = open.layout().entity.attributes();
    ASSERT_TRUE(open.tap<RemoveSlabCommand>(open.slabs()[1]));
    EXPECT_EQ(open.print(), "1: 3, 2: 0");
    // The count of 2 set above would otherwise still hold and add two slabs.
    settings.command("AddSlabCommand", AddSlabCommand::settingRows()).set("count", 1);
    ASSERT_TRUE(open.run<AddSlabCommand>());
    EXPECT_EQ(open.print(), "1: 3, 2: 0, 3: 0");
    open.layout().undoRedo.undo();
    open.layout().undoRedo.undo();
    EXPECT_EQ(open.print(), "1: 3, 2: 0, 3: 0");
    EXPECT_EQ(open.layout().entity.attributes(), before);

    open.designer.popups.clear();
    // A slab with pieces on it is refused with a message, and the layout stays as it is.
    EXPECT_FALSE(open.tap<RemoveSlabCommand>(open.slabs()[0]));
    EXPECT_EQ(open.designer.popups.size(), 1);
    EXPECT_EQ(open.print(), "1: 3, 2: 0, 3: 0");
}

TEST_F(LayoutCommandsTest, WhatLiesOnNoSlabMakesRoomForSlabsAndReturns)
{
    nestKitchen();
    // A copy of the pointer, which keeps the piece alive once the slab has let go of it.
    const Shape piece = open.slabs()[0]->shapes[0];
    open.slabs()[0]->unassignShapeFromSlab(piece);
    open.layout().entity.unassignedSlabShapes = {piece};
    const float where = piece->boundingBox().top;
    ASSERT_TRUE(open.run<AddSlabCommand>());
    EXPECT_LT(piece->boundingBox().top, where);
    open.layout().undoRedo.undo();
    // Compared without tolerance: the old place itself must return, not one calculated back to
    // nearly the same value.
    EXPECT_EQ(piece->boundingBox().top, where);

    ASSERT_TRUE(open.run<AddSlabCommand>() && open.run<AddSlabCommand>());
    open.slabs()[2]->height = 50; // with it in the first row, the second one reaches further down
    // Settles the loose piece for the present rows first, so that the move below has to shift it
    // again if the rows reach further.
    LayoutScene(open.layout().entity).arrangeUnassigned();
    const auto move = std::dynamic_pointer_cast<MoveSlabCommand>(open.start("MoveSlabCommand"));
    move->source = open.slabs()[2];
    move->target = open.slabs()[0];
    move->isPagePointLeftHalf = true;
    move->executeCommand(true);
    EXPECT_FALSE(LayoutScene(open.layout().entity).slabAround(piece->boundingBox()));
}

// Follows one piece to another slab and back, with its outlines, its part number and its place in
// the slab's list.
TEST_F(LayoutCommandsTest, APieceReturnsToItsSlabAndPlace)
{
    nestKitchen();
    ASSERT_TRUE(open.run<AddSlabCommand>());
    const QByteArray before = places();
    move(open.slabs()[0]->shapes[0], 0, 1, 10, -5, 0.1f);
    const QByteArray after = places();
    EXPECT_EQ(open.print(), "1: 2, 2: 1");
    // The moved piece was 1/2. It now lies on the second slab, so its sibling on the first becomes
    // 1/2 and it becomes 2/2 itself.
    EXPECT_EQ(parts(), "1/2 1/1 2/2 ") << "along the slabs";
    CommandUndoRedo &history = open.layout().undoRedo;
    history.undo();
    EXPECT_EQ(places(), before);
    history.redo();
    EXPECT_EQ(places(), after);
    history.undo();
    EXPECT_EQ(parts(), "1/2 2/2 1/1 ");
    open.reopen();
    EXPECT_EQ(open.print(), "1: 3, 2: 0");
    EXPECT_EQ(places(), before);
}

// An edit begun by modifySelection but not executed is taken back when another command starts.
TEST_F(LayoutCommandsTest, ADragThatIsNotFinishedLeavesNothing)
{
    nestKitchen();
    const QByteArray before = places();
    const auto edit = std::dynamic_pointer_cast<ShapeEditCommand>(open.session->commands.current());
    const Shape shape = open.slabs()[0]->shapes[0];
    edit->shapeSelectionAdd(shape);
    edit->executeCommand(true);
    EXPECT_EQ(open.session->commands.current(), edit) << "nothing has moved yet";
    edit->modifySelection();
    shape->offset(10, 10);
    ASSERT_TRUE(open.run<AddSlabCommand>());
    // The added slab is empty and puts nothing into places(), so the comparison concerns the
    // dragged piece alone.
    EXPECT_EQ(places(), before);
}

// The seam at 150 cuts the 300 wide top into two pieces. Moving one to another slab, without
// shifting it, is enough to mark both, and undo has to clear both marks.
TEST_F(LayoutCommandsTest, HalvesOfASeamedTopOnTwoSlabsAreMarked)
{
    const auto seam = std::make_shared<SeamLineElement>(kSeamEdge);
    *seam->elements() = chain({{150, 0}, {150, 60}}, kSeamEdge);
    addPage(rectangle(0, 0, 300, 60) + ElementList{seam});
    nest(open.job().drawings());
    ASSERT_TRUE(open.run<AddSlabCommand>());
    ASSERT_EQ(open.print(), "1: 2, 2: 0");
    // Both are fetched before the move, since the indexes mean other pieces afterwards.
    const Shape moved = open.slabs()[0]->shapes[0], left = open.slabs()[0]->shapes[1];
    move(moved, 0, 1, 0, 0);
    EXPECT_TRUE(moved->isSeparatedSeamShape && left->isSeparatedSeamShape);
    EXPECT_EQ(moved->seamedSplitSequence + left->seamedSplitSequence, 2);
    open.layout().undoRedo.undo();
    EXPECT_FALSE(moved->isSeparatedSeamShape || left->isSeparatedSeamShape || open.layout().hasIssues());
}

// Needs two picks, an edge of the piece to turn and then an edge of a different piece on the same
// slab.
TEST_F(LayoutCommandsTest, APieceIsTurnedToAnEdge)
{
    nestKitchen();
    ASSERT_TRUE(open.run<AddSlabCommand>());
    const auto slab = open.slabs()[0];
    const Shape other = slab->shapes[0], shape = std::make_shared<SlabShapeElement>();
    shape->finishedOutline = shape->unfinishedOutline = rectangle(100, 50, 140, 70);
    shape->completeShapeSetup(*open.job().edgeStyleSet);
    slab->assignShapeToSlab(shape);

    const auto turn
        = std::dynamic_pointer_cast<RotateShapeToEdgesCommand>(open.start("RotateShapeToEdgesCommand"));
    // Rises 20 over 34.641, which is 30 degrees. The picked edge lies at 0 degrees and is to face
    // the target, so half a turn is added: 30 + 180 = 210.
    const Segment target{{160, 50}, {194.641f, 70}};
    turn->shapeSelectionAdd(slab, shape, {{100, 70}, {140, 70}});
    // Refused, as this slab is not the one of the first pick; the next pick is refused because it
    // names the same piece again.
    turn->shapeSelectionAdd(open.slabs()[1], other, target);
    turn->shapeSelectionAdd(slab, shape, target);
    EXPECT_FALSE(turn->isReadyToExecute());
    EXPECT_EQ(open.designer.popups.size(), 3) << "one for each refusal, beside that of the nesting";
    turn->shapeSelectionAdd(slab, other, target);
    EXPECT_TRUE(turn->isReadyToExecute());
    EXPECT_TRUE(open.layout().undoRedo.undo());
    EXPECT_FALSE(turn->isReadyToExecute()) << "what was picked may lie elsewhere";
    EXPECT_TRUE(open.layout().undoRedo.redo());
    // Undo has dropped the picks and redo doesn't restore them, so both are made again.
    turn->shapeSelectionAdd(slab, shape, {{100, 70}, {140, 70}});
    turn->shapeSelectionAdd(slab, other, target);
    ASSERT_TRUE(turn->isReadyToExecute());
    EXPECT_NEAR(turn->radiansDelta(), 210 * M_PI / 180, 1e-4);
    const QByteArray before = places();
    turn->executeCommand(false);
    const Point middle = shape->unfinishedOutline[1]->mid();
    EXPECT_NEAR(middle.x, 125, 0.01);
    EXPECT_NEAR(middle.y, 51.34, 0.01);
    open.layout().undoRedo.undo();
    EXPECT_EQ(places(), before);
}

// A quarter turn sets the 300 long piece upright, where it no longer fits. It must leave the slab
// for the unassigned pieces, and undo must put it back.
TEST_F(LayoutCommandsTest, APieceThatSticksOutAfterItsTurnLiesOnNoSlab)
{
    ASSERT_TRUE(open.run<AddSlabCommand>());
    const auto slab = open.slabs()[0];
    // Puts a piece on the slab directly, without a command, so the history knows nothing of it and
    // undo returns to a slab with both pieces.
    const auto add = [&](const ElementList &outline) {
        const auto shape = std::make_shared<SlabShapeElement>();
        shape->finishedOutline = shape->unfinishedOutline = outline;
        shape->completeShapeSetup(*open.job().edgeStyleSet);
        slab->assignShapeToSlab(shape);
        return shape;
    };
    const Shape shape = add(rectangle(0, 0, 300, 20)), other = add(rectangle(310, 0, 330, 100));
    const QByteArray before = places();
    const auto turn
        = std::dynamic_pointer_cast<RotateShapeToEdgesCommand>(open.start("RotateShapeToEdgesCommand"));
    turn->shapeSelectionAdd(slab, shape, {{0, 20}, {300, 20}});
    turn->shapeSelectionAdd(slab, other, {{310, 0}, {310, 100}});
    turn->executeCommand(false);
    EXPECT_EQ(open.print(), "1: 1");
    // Compares pointers: it has to be the same piece object and not a copy.
    EXPECT_EQ(open.layout().entity.unassignedSlabShapes, std::vector{shape});
    open.layout().undoRedo.undo();
    EXPECT_EQ(open.print(), "1: 2");
    EXPECT_EQ(places(), before);
    open.layout().undoRedo.redo();
    open.reopen();
    EXPECT_EQ(open.print(), "1: 1");
    EXPECT_EQ(open.layout().entity.unassignedSlabShapes.size(), 1u);
}

// Three ways to lay out anew: all slabs, one slab, and a reset that removes everything. Each has
// to be undone to the same bytes.
TEST_F(LayoutCommandsTest, PiecesAreLaidOutAnewAndBack)
{
    nestKitchen();
    ASSERT_TRUE(open.run<AddSlabCommand>());
    const Shape shape = open.slabs()[0]->shapes[2];
    move(shape, 0, 1, 100, 60, 0.3f);
    // Asks whichever command is current at the time of the call; it must be a layout command, or
    // the cast gives null.
    const auto selection = [&] {
        return std::dynamic_pointer_cast<LayoutCommand>(open.session->commands.current())->shapeSelection();
    };
    ASSERT_EQ(selection().size(), 1u);
    const QByteArray before = open.layout().entity.attributes();

    ASSERT_TRUE(open.run<OptimizeShapesOnSlabForJobCommand>());
    EXPECT_EQ(open.print(), "1: 3");
    ASSERT_EQ(selection().size(), 1u) << "the piece made anew is selected as the old one was";
    EXPECT_NE(selection()[0], shape);
    open.layout().undoRedo.undo();
    EXPECT_EQ(open.layout().entity.attributes(), before);

    ASSERT_TRUE(open.tap<OptimizeSlabCommand>(open.slabs()[1]));
    // Only the second slab is optimized: its piece, shifted by 100 before, goes back to the left
    // edge.
    EXPECT_NEAR(open.slabs()[1]->shapes[0]->boundingBox().left, 0, 0.01);
    open.layout().undoRedo.undo();
    EXPECT_EQ(open.layout().entity.attributes(), before);

    open.start("ResetShapesAndSlabForJobCommand");
    EXPECT_EQ(open.print(), "");
    EXPECT_EQ(open.layout().summary().shapeCount, 0);
    EXPECT_FALSE(open.session->commands.current());
    // Copied, because removing it takes away the list entry a reference would point to. With all
    // slabs gone the product is unused and can be removed, yet undo must bring it back as well.
    const SlabProduct unused = open.layout().entity.slabProducts.front();
    EXPECT_TRUE(open.layout().entity.removeSlabProduct(unused));
    EXPECT_TRUE(open.layout().undoRedo.undo());
    EXPECT_EQ(open.layout().entity.attributes(), before);
    EXPECT_TRUE(open.session->commands.current()) << "pieces can be moved again";
}

// Whatever is done, the layout is the same whenever the same entry is on top of the history.
class RandomLayout : public LayoutCommandsTest
{
protected:
    // Gives 0 to count - 1. The count must be above zero, as the remainder of a division by zero
    // is undefined.
    int pick(int count) { return int(random() % unsigned(count)); }
    // Needs at least one slab; change() nests first when there is none.
    const LayoutEntity::Slab &anySlab() { return open.slabs()[pick(int(open.slabs().size()))]; }

    // Does one random thing and checks the layout. Choices 0 to 2 undo, or redo if nothing can be
    // undone; 3 and 4 redo; the rest, and those that found nothing to do, go to change().
    void step()
    {
        CommandUndoRedo &history = open.layout().undoRedo;
        const int choice = pick(12);
        const bool isUndo = choice < 3 && history.undo(), isRedo = !isUndo && choice < 5 && history.redo();
        // Counted after undo or redo, so only a new command can make the history longer than this.
        const std::size_t entries = history.undoCommands().size();
        if (!isUndo && !isRedo)
            change(choice);
        const DesignCommand *latest
            = history.undoCommands().empty() ? nullptr : history.undoCommands().back().get();
        const QByteArray state = open.layout().entity.attributes();
        // A longer history means a new entry, whose state is noted. If the history hasn't grown,
        // the layout must match what was noted before, so a command that was refused must not have
        // altered anything.
        if (history.undoCommands().size() > entries)
            states[latest] = state;
        ASSERT_EQ(states[latest], state) << "after " << (latest ? latest->type().toStdString() : "all");
        // Whatever can be redone has been undone before; the test runs on until each type has been
        // seen here.
        for (const auto &command : history.redoCommands())
            undone.insert(command->type().toStdString());
    }
    // Choice 9 is shared: a third resets, a third optimizes all slabs and a third nests one of the
    // two pages. Choices without a branch of their own move a piece.
    void change(int choice)
    {
        if (open.slabs().empty())
            nest(open.job().drawings());
        else if (choice == 5)
            open.run<AddSlabCommand>();
        else if (choice == 6)
            moveSlab();
        else if (choice == 7)
            open.tap<RemoveSlabCommand>(anySlab());
        else if (choice == 8)
            open.tap<OptimizeSlabCommand>(anySlab());
        else if (choice == 9 && pick(3) == 0)
            open.start("ResetShapesAndSlabForJobCommand");
        else if (choice == 9 && pick(2))
            open.run<OptimizeShapesOnSlabForJobCommand>();
        else if (choice == 9)
            nest({open.job().drawings()[pick(2)]});
        else if (choice == 10)
            turnPiece();
        else
            movePiece();
        // Commands may leave themselves or nothing as the current one, but movePiece needs the
        // edit command for the next step.
        if (!open.session->commands.current()
            || open.session->commands.current()->type() != "ShapeEditCommand")
            open.start("ShapeEditCommand");
    }
    // Source and target may be the same slab, which step() then checks like any other move.
    void moveSlab()
    {
        const auto move = std::dynamic_pointer_cast<MoveSlabCommand>(open.start("MoveSlabCommand"));
        move->source = anySlab();
        move->target = anySlab();
        move->isPagePointLeftHalf = pick(2);
        move->executeCommand(true);
    }
    void movePiece()
    {
        LayoutScene scene(open.layout().entity);
        const auto edit = std::dynamic_pointer_cast<ShapeEditCommand>(open.session->commands.current());
        if (!edit || scene.shapes().empty() || scene.slabs().empty())
            return;
        const Shape shape = scene.shapes()[pick(int(scene.shapes().size()))];
        edit->shapeSelectionClear();
        edit->shapeSelectionAdd(shape);
        edit->modifySelection();
        shape->rotate(float(pick(100)) / 17);
        // Read after the turn, which changes the box around the piece. Its corner then lands up to
        // 999 / 7, about 143, from the slab's origin in both directions, so it may overlap others
        // or stick out.
        const Point to = scene.slabs()[pick(int(scene.slabs().size()))].origin,
                    from = scene.boxOf(*shape).topLeft();
        shape->offset(to.x - from.x + float(pick(1000)) / 7, to.y - from.y + float(pick(1000)) / 7);
        scene.settle({shape});
        edit->offset(1, 1);
        edit->executeCommand(true);
    }
    // Picks two edges on one slab, possibly of the same piece. The second pick is then refused and
    // the command executed unready, which must leave the layout as it was.
    void turnPiece()
    {
        const auto turn
            = std::dynamic_pointer_cast<RotateShapeToEdgesCommand>(open.start("RotateShapeToEdgesCommand"));
        const auto slab = anySlab();
        for (int i = 0; i < 2 && !slab->shapes.empty(); ++i) {
            const Shape shape = slab->shapes[pick(int(slab->shapes.size()))];
            const ElementPtr edge = shape->unfinishedOutline[pick(int(shape->unfinishedOutline.size()))];
            turn->shapeSelectionAdd(slab, shape, {edge->start(), edge->end()});
        }
        turn->executeCommand(false);
    }

    std::mt19937 random;
    std::map<const DesignCommand *, QByteArray> states; // of the layout, with each on top of the history
    std::set<std::string> undone;
};

// For a longer hunt: test_commands --gtest_filter='RandomLayout*' --seconds 600 [--seed 1]
TEST_F(RandomLayout, UndoBringsBackWhatWasThere)
{
    const unsigned seed = option("--seed", 1);
    random.seed(seed);
    nestKitchen();
    nest({open.job().drawings()[0]});

    // The null key stands for an empty history. The history is cleared next, so undoing can't go
    // back further than this state.
    states[nullptr] = open.layout().entity.attributes();
    open.layout().undoRedo.resetAll();
    QElapsedTimer timer;
    timer.start();
    const std::set<std::string> all
        = {"AddSlabCommand",
           "MoveSlabCommand",
           "NestingCommand",
           "OptimizeShapesOnSlabForJobCommand",
           "OptimizeSlabCommand",
           "RemoveSlabCommand",
           "ResetShapesAndSlabForJobCommand",
           "RotateShapeToEdgesCommand",
           "ShapeEditCommand"};
    // With the default of one second the walk lasts at least 1000 ms, and up to 21000 ms if some
    // type of command hasn't been undone by then.
    const qint64 wanted = 1000 * qint64(option("--seconds", 1)), longest = wanted + 20000;
    while (timer.elapsed() < wanted || (undone != all && timer.elapsed() < longest)) {
        step();
        // An assertion in step() ends only that call, so the failure is looked up here to stop the
        // walk and name the seed that repeats its choices.
        ASSERT_FALSE(HasFailure()) << "seed " << seed;
    }
    EXPECT_EQ(undone, all);
}

} // namespace
