/*
 * Drives the command that places a drop-in by tapping on an open page and checks where the bowl
 * lands. The fixture stores a bowl of 50 by 36 in a company database and opens a blank drawing; a
 * test then draws sides, starts the command, taps a spot on an edge or a point, and taps again for
 * the side on which the bowl is to lie. Loading and adorning run in the background, so helpers
 * wait for them before the next step. Along an edge at y 60 the bowl's top comes to 54.96, which
 * is 5.04 lower.
 */
#include "commands/dropin/DropInAddCommand.h"

#include "adornments/Adornments.h"
#include "core/ExpectPoint.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/DropinEntity.h"
#include "session/OpenJob.h"
#include "session/Worker.h"
#include "storage/Dropins.h"

#include <QTest>

using namespace vardel;

namespace {

class DropInAddTest : public testing::Test
{
protected:
    DropInAddTest()
    {
        const QUuid library = QUuid::createUuid();
        open.company.insert(1003, library, {open.company.companyId}, R"({"name":"Library"})");
        DropinFolderEntity folder
            = dropinFolders::queryRoot(
                  open.company.store, open.company.companyId, {EntityType::ContainerDropins})
                  ->front();
        folder.name = "Library";
        const auto bowl = std::make_shared<DropInElement>(); // its upper left corner is the origin
        *bowl->elements() = outline({{0, 0}, {50, 0}, {50, -36}, {0, -36}});
        sink.name = "Bowl";
        sink.dropInElement = bowl;
        const Response<> made = dropins::create(open.company.store, folder, sink);
        EXPECT_TRUE(made) << made.message.toStdString();
        open.job().showDrawing(open.job().createBlankDrawing());
    }

    ~DropInAddTest() override // what still waits for a worker holds the session
    {
        // Waiting comes first, so that the events processed next include those the workers posted
        // on finishing. The fixture's members still exist while this body runs.
        workers().waitForDone();
        QCoreApplication::processEvents();
    }

    // The modulo closes the ring: with four corners the last side runs from corner 3 back to
    // corner 0. Without corners the list stays empty.
    static ElementList outline(const Points &corners, int edgeStyle = 2)
    {
        ElementList sides;
        for (size_t i = 0; i < corners.size(); ++i) {
            sides.push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % corners.size()]));
            sides.back()->edgeStyle = edgeStyle;
        }
        return sides;
    }
    void draw(const ElementList &elements)
    {
        for (const ElementPtr &element : elements)
            open.page().entity.addElement(element);
        open.page().entity.finalizeForRendering();
    }
    void start()
    {
        open.start("DropInAddCommand")->setSetting("resourceId", sink.id);
        waitForDropIn();
    }
    void waitForDropIn()
    {
        // A timeout fails the test but leaves this function alone, so start() and the test body
        // still carry on after it.
        ASSERT_TRUE(QTest::qWaitFor(
            [this] { return open.session->commands.current()->previewElement() != nullptr; }));
    }
    void tap(Point point)
    {
        // The command gets the move before the click and at the same point, as it would from a
        // real pointer.
        open.session->commands.current()->onPointerMove(point, {});
        open.session->commands.current()->onPagePointClicked(point);
    }
    std::size_t pieces()
    {
        // The adornments are built in the background, so their shapes are counted once the page
        // reports that it is adorned.
        EXPECT_TRUE(QTest::qWaitFor([this] { return open.page().isAdorned(); }));
        return open.page().adornments->shapes.size();
    }
    std::string placed() // left, bottom, right and top of each
    {
        std::string result;
        for (const ElementPtr &element : open.page().entity.elements) {
            // A turned or mirrored box may have its sides swapped, hence min and max. Adding 0.0
            // turns a negative zero into a plain one, so -0.001 is written as 0 and not as -0.
            const Rect &box = element->boundingBox();
            if (element->type() == ElementType::DropIn && !element->isDeleted)
                for (const float side :
                     {std::min(box.left, box.right), std::min(box.top, box.bottom),
                      std::max(box.left, box.right), std::max(box.top, box.bottom)})
                    result += QString::number(std::round(side * 100) / 100 + 0.0).toStdString() + " ";
        }
        return result;
    }

    OpenJob open;
    DropinEntity sink;
};

TEST_F(DropInAddTest, LiesBesideAnEdgeHoweverThatWasDrawn)
{
    draw(outline({{0, 0}, {200, 0}, {200, 60}, {0, 60}})); // the back runs from right to left
    start();
    tap({100, 60});
    tap({125, 30}); // into the piece, though not straight
    // The bowl starts at the middle of the 200 long back and runs 50 to the right, although the
    // line runs to the left; 54.96 - 36 = 18.96. The second tap decides about the side and not
    // about an angle, so the box stays upright.
    EXPECT_EQ(placed(), "100 18.96 150 54.96 ");
    ASSERT_TRUE(open.page().undoRedo.undo());
    EXPECT_EQ(placed(), "");
    ASSERT_TRUE(open.page().undoRedo.redo());
    EXPECT_EQ(placed(), "100 18.96 150 54.96 ");
}

TEST_F(DropInAddTest, LiesAlongTheEdgeThatEndsInARoundCorner)
{
    // The arc starts at (10, 60), where the line starts too. The tap at (9, 60) is about 0.05 from
    // the arc and 1 from the line, yet the bowl has to follow the line from their common end.
    draw(
        {std::make_shared<LineElement>(Point{10, 60}, Point{200, 60}),
         std::make_shared<ArcElement>(Point{10, 50}, 10, float(geometry::kPiOver2), float(geometry::kPi))});
    start();
    tap({9, 60}); // rather on the arc
    tap({12, 30});
    EXPECT_EQ(placed(), "10 18.96 60 54.96 ");
}

TEST_F(DropInAddTest, ASeamAndASinkAreTakenBackAndDoneAgain)
{
    draw(outline({{0, 0}, {306, 0}, {306, 66}, {0, 66}}, 4));
    open.page().geometryChanged();
    EXPECT_EQ(pieces(), 1u);
    open.start("DrawSeamLineCommand");
    tap({153, 0});
    tap({153, 66});
    EXPECT_EQ(pieces(), 2u);
    start();
    tap({76.5f, 66}); // the middle of the left half
    tap({76.5f, 30});
    EXPECT_EQ(placed(), "76.5 24.96 126.5 60.96 ");
    // Undoing to the end takes away the bowl and the seam. The outline stays as one piece, because
    // draw() adds it without an undo step.
    while (open.page().undoRedo.undo()) { }
    EXPECT_EQ(placed(), "");
    EXPECT_EQ(pieces(), 1u);
    while (open.page().undoRedo.redo()) { }
    EXPECT_EQ(placed(), "76.5 24.96 126.5 60.96 ");
    EXPECT_EQ(pieces(), 2u);
}

TEST_F(DropInAddTest, APickThatUndoTakesAwayIsForgotten)
{
    draw(outline({{0, 0}, {200, 0}, {200, 60}, {0, 60}}));
    open.page().geometryChanged();
    EXPECT_EQ(pieces(), 1u);
    open.start("DrawSeamLineCommand");
    tap({100, 60});
    tap({100, 0});
    EXPECT_EQ(pieces(), 2u);
    start();
    tap({50, 60}); // the middle of a half
    // (50, 60) is the middle of an edge as long as the seam splits the back at 100. Once undo
    // removes the seam the pick is void, so the next tap counts as a first one and places nothing.
    ASSERT_TRUE(open.page().undoRedo.undo());
    tap({50, 30});
    EXPECT_EQ(placed(), "");
}

TEST_F(DropInAddTest, AtAReferencePointALineGivesTheDirection)
{
    draw(outline({{0, 0}, {200, 0}, {200, 60}, {0, 60}}));
    draw({std::make_shared<ReferencePointElement>(Point{100, 40})});
    start();
    tap({100, 40});
    tap({200, 20}); // runs downwards: the bowl is turned by a quarter
    EXPECT_EQ(open.designer.hintText, textOf("DropInAddCommand_Hint2"));
    // One step back drops the direction and keeps the reference point, so the command asks for the
    // line again before it asks for the side.
    open.session->commands.current()->undoLastStep();
    EXPECT_EQ(open.designer.hintText, textOf("DropInAddCommand_Hint1"));
    tap({200, 20});
    tap({60, 40});
    // The bowl's 50 run down from the point, 40 - 50 = -10, and its 36 run left from 100 - 5.04 =
    // 94.96.
    EXPECT_EQ(placed(), "58.96 -10 94.96 40 ");

    ASSERT_TRUE(open.page().undoRedo.undo());
    for (const float x : {102, 110}) // the first beside the middle of the back
        draw({std::make_shared<ReferencePointElement>(Point{x, 60})});
    start();
    // The first tap is 0.5 from the middle of the back and 1.5 from the point at 102, yet the
    // point wins and the bowl starts at 102.
    for (const Point at : {Point(100.5f, 60), Point(40, 60), Point(100, 30)})
        tap(at);
    EXPECT_EQ(placed(), "102 18.96 152 54.96 ");
}

TEST_F(DropInAddTest, LiesAlongAWallThatIsAskewAlsoAtAMark)
{
    const Point middle{100, 60};
    // The wall is turned by 0.07 radians, about 4 degrees, around its own middle, so that (100,
    // 60) stays the spot to tap. The expected corners are turned likewise, since an upright box
    // would not show the angle.
    const auto turned = [middle](Point point) { return point.rotated(middle, 0.07); };
    draw({std::make_shared<LineElement>(turned({0, 60}), turned({200, 60}))});
    for (const bool isMark : {false, true}) {
        if (isMark)
            open.page().entity.capturedPoints.push_back(std::make_shared<CapturedPointElement>(middle));
        start();
        tap(middle);
        tap({100, 30});
        const ElementPtr bowl = open.page().entity.elements.back();
        ASSERT_EQ(bowl->type(), ElementType::DropIn);
        EXPECT_TRUE(samePoint(bowl->elements()->front()->start(), turned({100, 54.96f}), 0.01f));
        EXPECT_TRUE(samePoint(bowl->elements()->front()->end(), turned({150, 54.96f}), 0.01f));
        open.page().undoRedo.undo();
    }
}

TEST_F(DropInAddTest, OnAnEmptyPageItLiesOnTheMeasuredPoint)
{
    open.page().entity.capturedPoints.push_back(std::make_shared<CapturedPointElement>(Point{10, 10}));
    start();
    tap({10, 10});
    tap({90, 10});
    // With no edge to keep away from, the upper left corner lies on the point itself: 10 - 36 =
    // -26.
    EXPECT_EQ(placed(), "10 -26 60 10 ");
    waitForDropIn();
    tap({10, 10}); // the designer answers that it is to be replaced
    tap({10, 90});
    EXPECT_EQ(placed(), "10 -20.96 60 15.04 ");
    // Replacing is a single step: one undo takes the new bowl away and brings the old one back.
    ASSERT_TRUE(open.page().undoRedo.undo());
    EXPECT_EQ(placed(), "10 -26 60 10 ");
    ASSERT_TRUE(open.page().undoRedo.redo());
    EXPECT_EQ(placed(), "10 -20.96 60 15.04 ");
}

TEST_F(DropInAddTest, AnotherOneTakesItsPlaceAfterThePageWasMoved)
{
    draw(outline({{0, 0}, {200, 0}, {200, 60}, {0, 60}}));
    start();
    tap({100, 60});
    tap({100, 30});
    open.page().entity.rotateElements(geometry::kPiOver2);
    // The quarter turn takes the middle of the back from (100, 60) to (-60, 100), and the shift
    // takes it to (0, -100), where the next tap looks for it.
    open.page().entity.zeroZeroAlignElements(60, -200);
    start();
    tap({0, -100}); // the designer answers that it is to be replaced
    tap({30, -100});
    // Four sides and one bowl; a sixth element would be the old bowl left behind.
    EXPECT_EQ(open.page().entity.countElements(), 5);
}

TEST_F(DropInAddTest, ATapBeforeTheDropInWasReadIsNotLost)
{
    draw(outline({{0, 0}, {200, 0}, {200, 60}, {0, 60}}));
    // start() is avoided here because it waits for the preview. Both taps have to be kept until
    // the drop-in is loaded and then place it.
    open.start("DropInAddCommand")->setSetting("resourceId", sink.id);
    tap({100, 60});
    tap({100, 30});
    EXPECT_TRUE(QTest::qWaitFor([this] { return !placed().empty(); }));
}

TEST_F(DropInAddTest, OneThatIsGoneIsNoLongerChosen)
{
    start();
    const QuickAction action = open.session->commands.current()->createQuickAction();
    EXPECT_EQ(action.name, "Bowl, 2\" set back, 0°");
    ASSERT_TRUE(dropins::remove(open.company.store, sink.id));
    // The action still carries the id of the removed drop-in. The new command finds that out while
    // loading, clears the setting and tells the user once.
    const auto command = open.session->commands.createQuickAction(action);
    EXPECT_TRUE(QTest::qWaitFor([&] { return command->getSetting<QUuid>("resourceId").isNull(); }));
    EXPECT_EQ(open.designer.popups.size(), 1);
}

} // namespace
