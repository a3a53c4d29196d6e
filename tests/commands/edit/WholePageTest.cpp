/*
 * Runs the commands that flip, turn or combine whole pages and checks where the lines end up, what
 * a later measurement meets and how much one undo takes back. Flips and a turn by a tapped line
 * finish by themselves, while a turn by its setting stays open for further changes. What was done
 * to a page also applies to points measured afterwards, and undo has to keep both in step.
 */
#include "EditedPage.h"
#include "commands/page/CombinePagesCommand.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/Make.h"
#include "session/PageWriter.h"

using namespace vardel;

namespace {

class WholePageTest : public EditedPage
{
protected:
    // Combines into the open drawing and waits for the coroutine, so that a test can look at the
    // page right after. The result is false when there are no sources to combine or the copies
    // cannot be stored.
    bool combine(const DrawingList &sources, bool deletesSources = false)
    {
        const auto target = open.job().drawing();
        return QCoro::waitFor(CombinePagesCommand::combine(target, sources, deletesSources, true));
    }
};

TEST_F(WholePageTest, FlipsMirrorThePage)
{
    start("OffsetFlipVerticalCommand");
    EXPECT_FALSE(undo()) << "there was nothing to flip";
    const ElementPtr side = addLine({10, 5}, {100, 30});
    start("OffsetFlipHorizontalCommand");
    // The page is mirrored about its origin: this flip changes the sign of x, the vertical one
    // that of y.
    EXPECT_TRUE(samePoint(side->end(), {-100, 30}));
    EXPECT_EQ(command(), nullptr);
    start("OffsetFlipVerticalCommand");
    EXPECT_TRUE(samePoint(side->end(), {-100, -30}));
    undo();
    undo();
    EXPECT_TRUE(samePoint(side->end(), {100, 30}));
}

TEST_F(WholePageTest, WhatIsMeasuredLaterLiesWhereThePageWent)
{
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    const ElementPtr side = addLine({10, 5}, {100, 30});
    // {100, 30} is where the line's end was measured at first. Measured again, it must land on the
    // end as it lies now, whatever was done to the page since.
    const auto meets = [&](const char *what) {
        start("CaptureLineCommand");
        open.measure({100, 30});
        EXPECT_TRUE(samePoint(open.page().entity.capturedPoints.back()->origin(), side->end(), 1e-3f))
            << what;
        command()->cancel();
    };
    start("OffsetFlipHorizontalCommand");
    meets("flipped");
    start("RotatePageCommand", "rotatePage", 30);
    meets("turned after that");
    start("OffsetFlipVerticalCommand");
    meets("flipped again");
    EXPECT_TRUE(combine({open.job().createBlankDrawing()}));
    meets("centred");
    // Four steps were made: two flips, a turn and the combining, which moves the page although the
    // other one is blank.
    for (const char *what : {"first undo", "second", "third", "fourth"}) {
        EXPECT_TRUE(undo());
        meets(what);
    }
    EXPECT_TRUE(samePoint(side->end(), {100, 30}));
}

TEST_F(WholePageTest, ATappedLineIsLaidLevelOrUpright)
{
    // The nearer direction wins: 30 goes down to 0, while 60 and 120 both go to 90.
    for (const auto &[degrees, turned] : {std::pair(30, 0), {60, 90}, {120, 90}}) {
        const ElementPtr side = add(ray(100, degrees));
        start("RotatePageCommand");
        tap({side->mid()});
        EXPECT_TRUE(samePoint(side->end(), ray(100, turned)->end(), 1e-3f)) << degrees;
        EXPECT_EQ(command(), nullptr);
        start("RotatePageCommand");
        tap({side->mid()}); // lies as it should
        // Turning a line that is level or upright already leaves no step, so this undo takes back
        // the first turn and the next one finds nothing.
        EXPECT_TRUE(undo());
        EXPECT_TRUE(samePoint(side->end(), ray(100, degrees)->end()));
        EXPECT_FALSE(undo());
        side->isDeleted = true;
    }
}

TEST_F(WholePageTest, AnAngleThatChangesIsOneStep)
{
    const ElementPtr side = addLine({0, 0}, {100, 0});
    const auto turn = [&](float degrees) { command()->setSetting("rotatePage", degrees); };
    const auto lies = [&](double degrees) { return samePoint(side->end(), ray(100, degrees)->end(), 1e-3f); };
    start("RotatePageCommand");
    // The setting is the angle of the whole turn and is not added up: 10, 25 and 25 end at 25, not
    // at 60.
    for (const float degrees : {10.f, 25.f, 25.f})
        turn(degrees);
    EXPECT_TRUE(lies(25));
    command()->executeCommand(true); // the slider was released
    // Once the turn is executed, the setting counts from where the page lies now, so the same 25
    // leads to 50.
    turn(25);
    EXPECT_TRUE(lies(50));
    start("EraseElementCommand"); // the turn stays
    EXPECT_TRUE(lies(50));
    undo();
    EXPECT_TRUE(lies(25));
    undo();
    EXPECT_TRUE(lies(0));
    redo();
    EXPECT_TRUE(lies(25));

    start("RotatePageCommand");
    turn(10);
    // Takes back the open turn, from 35 to 25. The command goes on, and the 30 counts from 25
    // again.
    undo(); // in the middle of a turn
    EXPECT_TRUE(lies(25));
    turn(30);
    EXPECT_TRUE(lies(55));
    undo();
    EXPECT_TRUE(lies(25));
    EXPECT_NEAR(open.page().entity.rotation, 25 * kDegree, 1e-9);
}

TEST_F(WholePageTest, CombinedPagesLieSideBySideUntilUndone)
{
    const ElementPtr side = addLine({0, 0}, {100, 60});
    start("OffsetFlipVerticalCommand");
    const auto other = open.job().createBlankDrawing();
    other->entity.addElement(std::make_shared<LineElement>(Point{5, 5}, Point{55, 25}));
    other->entity.capturedPoints.push_back(std::make_shared<CapturedPointElement>(Point{55, 25}));
    other->entity.finalizeForRendering();
    const DrawingEntity &page = open.page().entity;
    // The pages are 100, 50 and 50 wide with 25.4 between them, 250.8 in all, so centred they run
    // from -125.4 to 125.4 and the second covers 0 to 50. The tallest is 60 high and reaches from
    // -30 to 30; the lower edges of the others lie at 30 too.
    const auto expectCombined = [&] {
        EXPECT_EQ(page.countElements(), 3);
        EXPECT_TRUE(samePoint(side->start(), {-125.4f, 30}, 1e-3f));
        EXPECT_TRUE(samePoint(page.elements[1]->end(), {50, 30}, 1e-3f));
        EXPECT_TRUE(samePoint(page.elements[2]->end(), {125.4f, 30}, 1e-3f));
        ASSERT_EQ(page.capturedPoints.size(), 2u);
        EXPECT_TRUE(samePoint(page.capturedPoints[1]->origin(), {125.4f, 30}, 1e-3f));
    };
    EXPECT_TRUE(combine({other, open.job().createDuplicateDrawing(other->entity)}));
    expectCombined();
    EXPECT_EQ(command(), nullptr);

    EXPECT_TRUE(undo());
    EXPECT_EQ(page.countElements(), 1);
    EXPECT_TRUE(page.capturedPoints.empty());
    EXPECT_TRUE(samePoint(side->end(), {100, -60}));
    EXPECT_TRUE(undo());
    EXPECT_TRUE(samePoint(side->end(), {100, 60}));
    redo();
    redo();
    expectCombined();
}

TEST_F(WholePageTest, CombinedPagesAreDeletedOnceTheirCopiesAreStored)
{
    addLine({0, 0}, {100, 60});
    const DrawingList others{open.job().createDuplicateDrawing(open.page().entity)};
    EXPECT_FALSE(combine({}, true));
    // Earlier changes have to be stored before the database closes, so that the failure below
    // concerns the combining alone.
    waitForStoredPages();
    open.company.db.close();
    EXPECT_FALSE(combine(others, true));
    EXPECT_EQ(open.job().drawings().size(), 2u);
    // Clears the page of the failed run: the 2 elements at the end are the line and one copy from
    // the second run.
    EXPECT_TRUE(undo());

    ASSERT_TRUE(open.company.db.open());
    EXPECT_TRUE(combine(others, true));
    EXPECT_EQ(open.job().drawings().size(), 1u);
    EXPECT_FALSE(undo()) << "the copies are all there is";
    open.reopen();
    EXPECT_EQ(open.job().drawings().at(0)->entity.countElements(), 2);
}

} // namespace
