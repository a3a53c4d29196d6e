/*
 * Measures arcs, circles, reference points, centre lines and openings point by point, and compares
 * the elements that are not deleted with an expected string. The elements appear in the order of
 * the page list, so the strings also fix the order in which a command adds its results. Some
 * commands need a tapped edge besides the points, and the tests try both orders. Most cases then
 * step through undo and redo, or check that refused points leave neither element nor mark behind.
 * The opening tests build on the same fixture and add a countertop whose front edge is cut.
 */
#include "session/OpenJob.h"

#include "commands/base/MeasuredOpening.h"
#include "commands/capture/CaptureCircleCommand.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/SeamLineElement.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <QTest>

using namespace vardel;

namespace {

class CaptureShapesTest : public testing::Test
{
protected:
    CaptureShapesTest() { open.job().showDrawing(open.job().createSelfLeveledDrawing()); }

    void measure(std::initializer_list<Point> points)
    {
        for (const Point point : points)
            open.measure(point);
    }
    // Goes straight into the page and past the commands, so it makes no undo step. The tests that
    // expect an empty history rely on this.
    ElementPtr addLine(Point start, Point end, int style = 2)
    {
        const auto line = std::make_shared<LineElement>(start, end);
        line->edgeStyle = style;
        open.page().entity.addElement(line);
        return line;
    }
    std::shared_ptr<DesignCommand> command() { return open.session->commands.current(); }
    CommandUndoRedo &undoRedo() { return open.page().undoRedo; }

    // Indexes into this list count only what is not deleted, so they shift when a command replaces
    // an element by its pieces.
    ElementList live() const
    {
        ElementList live;
        for (const ElementPtr &element : open.page().entity.elements)
            if (!element->isDeleted)
                live.push_back(element);
        return live;
    }
    static std::string text(Point point)
    {
        // Five significant digits keep 111.9 and 57.15 exact enough to compare, and the g format
        // drops trailing zeros, so 300 stays 300.
        return QString("%1,%2").arg(point.x, 0, 'g', 5).arg(point.y, 0, 'g', 5).toStdString();
    }
    static const char *kind(ElementType type)
    {
        switch (type) {
        case ElementType::Arc:
            return "arc ";
        case ElementType::Ellipse:
            return "circle ";
        case ElementType::DropIn:
            return "mark ";
        case ElementType::ReferencePoint:
            return "point ";
        case ElementType::SeamLine:
            return "seam ";
        default:
            // Plain lines get no name, so a pair of points without a word before it is a line.
            return "";
        }
    }
    // What is to be seen, told by its ends or its middle
    std::string shown() const
    {
        std::string result;
        for (const ElementPtr &element : live()) {
            // Arcs count as linear here and are told by their ends, while seams have to be named
            // besides. For the rest the origin is written.
            const bool hasEnds = element->isLinear() || element->type() == ElementType::SeamLine;
            result += (result.empty() ? "" : " | ") + std::string(kind(element->type()))
                + (hasEnds ? text(element->start()) + " " + text(element->end()) : text(element->origin()));
        }
        return result;
    }
    // Goes one step back and one forward, so the page ends as it was and the caller can undo once
    // more. A failed ASSERT leaves only this helper, not the test that called it.
    void expectUndoAndRedo(const std::string &before)
    {
        const std::string after = shown();
        ASSERT_TRUE(undoRedo().undo());
        EXPECT_EQ(shown(), before);
        ASSERT_TRUE(undoRedo().redo());
        EXPECT_EQ(shown(), after);
    }

    OpenJob open;
};

} // namespace

TEST_F(CaptureShapesTest, ArcsThroughThreePointsEach)
{
    open.start("CaptureArcCommand");
    // Seven readings make two arcs of three points, because the repeated 1,1 is dropped. Counting
    // it would end the first arc without its point 2,0.
    measure({{0, 0}, {1, 1}, {1, 1}, {2, 0}, {10, 0}, {11, 1}, {12, 0}}); // one place measured twice
    // The points ran clockwise over the top, from 0,0 to 2,0, so the stored arc begins at the last
    // one.
    EXPECT_EQ(shown(), "arc 2,0 0,0 | arc 12,0 10,0") << "anticlockwise";
    EXPECT_TRUE(live()[0]->origin().closeTo({1, 0}, 0.001));
    EXPECT_NEAR(as<ArcElement>(live()[0])->radius(), 1, 0.001);
    EXPECT_TRUE(live()[0]->containsPoint({1, 1}));
}

TEST_F(CaptureShapesTest, ContinuousArcsGoOnAtTheEnd)
{
    open.start("CaptureArcCommand");
    command()->setSetting("continuousArcsMode", true);
    // Five points are enough for two arcs, as 20,0 ends the first and begins the second.
    measure({{0, 0}, {10, 10}, {20, 0}, {30, 10}, {40, 0}});
    EXPECT_EQ(shown(), "arc 20,0 0,0 | arc 40,0 20,0");
    undoRedo().undo(); // the carried point goes with the arc that it came from
    EXPECT_EQ(shown(), "arc 20,0 0,0");
    // One point completes the arc again, so undo must have left 20,0 and 30,10 with the command.
    measure({{40, 0}});
    EXPECT_EQ(shown(), "arc 20,0 0,0 | arc 40,0 20,0");

    open.start("CaptureArcCommand");
    // The new command needs three points of its own; the 40,0 carried by the former one is not
    // used.
    measure({{100, 0}, {110, 10}, {120, 0}});
    EXPECT_EQ(shown(), "arc 20,0 0,0 | arc 40,0 20,0 | arc 120,0 100,0");
}

TEST_F(CaptureShapesTest, WhatWasBrokenOffGoesOnWithItsPoints)
{
    open.start("CaptureArcCommand");
    command()->setSetting("continuousArcsMode", true);
    measure({{0, 0}, {10, 10}, {20, 0}, {30, 10}});
    // This pointer keeps the cancelled command alive, since its points are needed below.
    const auto brokenOff = command();
    brokenOff->cancel();
    // Four readings were taken. Cancelling removes the one at 30,10, but 20,0 belongs to the
    // finished arc and stays.
    EXPECT_EQ(open.page().entity.rawMeasurements.size(), 3);
    open.start("CaptureArcCommand")->asCapture()->goOnFrom(*brokenOff->asCapture());
    // The new command takes over the held points and puts the removed reading back.
    EXPECT_EQ(open.page().entity.rawMeasurements.size(), 4);
    measure({{40, 0}});
    EXPECT_EQ(shown(), "arc 20,0 0,0 | arc 40,0 20,0");
}

TEST_F(CaptureShapesTest, PointsOnALineMakeNoArc)
{
    open.start("CaptureArcCommand");
    measure({{0, 0}, {10, 0}, {20, 0}});
    EXPECT_EQ(open.designer.popups.size(), 1);
    EXPECT_EQ(shown(), "");
    EXPECT_TRUE(open.page().entity.capturedPoints.empty());
    EXPECT_FALSE(undoRedo().canUndo());
    // A bow of 0.04 over 300 would need a radius of about 281000 and counts as straight; 0.1, a
    // radius of about 112500, is accepted below.
    measure({{0, 0}, {150, 0.04f}, {300, 0}}); // a straight wall
    // The bow of 1 is large enough here. It is refused because the second point does not lie
    // between the other two.
    measure({{0, 0}, {300, 0}, {150, 1}}); // its other end before its middle
    EXPECT_EQ(open.designer.popups.size(), 3);
    measure({{0, 0}, {150, 0.1f}, {300, 0}});
    EXPECT_EQ(shown(), "arc 300,0 0,0") << "a millimetre is a bow";
}

TEST_F(CaptureShapesTest, Circles)
{
    open.start("CaptureCircleCommand");
    const auto use = [this](CircleMode mode) { command()->setSetting("circleMode", mode); };
    const auto width = [this] { return as<EllipseElement>(live().back())->width(); };
    // Both 20,0 and 20,0.03 are refused in turn while 0,0 and 10,0 stay, so 10,10 completes a
    // circle about 5,5. The arc command drops all three points instead.
    measure({{0, 0}, {10, 0}, {20, 0}, {20, 0.03f}}); // on a line: only the last ones are refused
    EXPECT_EQ(shown(), "");
    measure({{10, 10}});
    EXPECT_EQ(shown(), "circle 5,5");

    use(CircleMode::TwoPoint);
    measure({{50, 0}});
    command()->setSetting("radius", 7.f); // keeps the point
    // The first point is the centre and the second lies on the rim: 3 across and 4 up is a radius
    // of 5 and a width of 10. The radius setting of 7 has no say in this mode.
    measure({{53, 4}});
    EXPECT_EQ(shown(), "circle 5,5 | circle 50,0");
    EXPECT_NEAR(width(), 10, 0.001);

    use(CircleMode::OnePoint);
    measure({{80, 0}});
    EXPECT_NEAR(width(), 14, 0.001);
    expectUndoAndRedo("circle 5,5 | circle 50,0");
    // A radius of 0 makes no circle, so the count stays at three.
    command()->setSetting("radius", 0.f);
    measure({{90, 0}});
    EXPECT_EQ(live().size(), 3);

    use(CircleMode::ThreePoint);
    measure({{100, 0}, {110, 0}});
    use(CircleMode::TwoPoint);
    // Two points on a rim would mean something else in the new mode, so changing it drops them.
    EXPECT_TRUE(command()->asCapture()->capturePoints().empty());
}

TEST_F(CaptureShapesTest, EachReferencePointIsUndoneByItself)
{
    open.start("CaptureReferencePointCommand");
    measure({{10, 0}, {20, 0}, {30, 0}});
    EXPECT_EQ(shown(), "point 10,0 | point 20,0 | point 30,0");
    expectUndoAndRedo("point 10,0 | point 20,0");
}

TEST_F(CaptureShapesTest, ACentreLinePointsToTheSideThatWasTapped)
{
    const std::string wall = "0,0 300,0";
    addLine({0, 0}, {300, 0});
    // The axis is the first part inside the mark, which comes right after the wall in the list.
    const auto axis = [this] { return live()[1]->elements()->front(); };
    for (const float side : {20.f, -20.f}) {
        open.start("CaptureCenterlineCommand");
        // This tap picks the wall, 3 away from it; the next one tells the side.
        command()->onPagePointClicked({100, 3});
        EXPECT_EQ(command()->visualAidInfo()->type, DesignCommandVisualAidType::TopBottomQuadrants);
        command()->onPagePointClicked({100, side});
        EXPECT_EQ(command()->currentStep(), 3);
        measure({{150, 60}});
        EXPECT_EQ(shown(), wall + " | mark 150,60 | point 150,60");
        EXPECT_EQ(text(axis()->start()), "150,60");
        // The axis starts at the measured point and is 30 long, so it ends at y = 90 or y = 30.
        EXPECT_EQ(text(axis()->end()), side > 0 ? "150,90" : "150,30");
        ASSERT_TRUE(undoRedo().undo());
        // One undo takes the mark, its reference point and the captured point, so the second pass
        // starts from the bare wall.
        EXPECT_EQ(shown(), wall);
        EXPECT_TRUE(open.page().entity.capturedPoints.empty());
    }

    open.start("CaptureCenterlineCommand"); // measured first
    measure({{150, 60}, {160, 60}});
    // Of two points measured before the taps the first one counts, as the result at 150,60 shows.
    EXPECT_EQ(command()->asCapture()->capturePoints().size(), 1);
    command()->onPagePointClicked({100, 3});
    ASSERT_TRUE(undoRedo().undo()); // only the tap
    EXPECT_EQ(open.page().entity.capturedPoints.size(), 1);
    command()->onPagePointClicked({100, 3});
    // The point is already there, so the tap for the side completes the mark.
    command()->onPagePointClicked({100, 20});
    EXPECT_EQ(shown(), wall + " | mark 150,60 | point 150,60");
}

namespace {

// A countertop with its front at the bottom and its back at y = 60
class CaptureOpeningTest : public CaptureShapesTest
{
protected:
    CaptureOpeningTest()
    {
        open.job().edgeStyleSet = std::make_shared<EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
        addLine({0, 0}, {300, 0}, 4);
        addLine({0, -30}, {300, -30}); // an island before it
        addLine({0, 50}, {300, 50}, 0); // a reference
        open.start("CaptureOpeningCommand");
    }
    void begin(OpeningMode mode)
    {
        command()->setSetting("openingMode", mode);
        // The tap is 5 from the front edge and 25 from the island, so the front edge is chosen.
        command()->onPagePointClicked({150, -5});
    }
    // The island and the reference are cut by no opening and come first in the list, so they begin
    // the expected strings.
    static constexpr const char *kRest = "0,-30 300,-30 | 0,50 300,50";
};

} // namespace

TEST_F(CaptureOpeningTest, GapsAndNotches)
{
    addLine({0, 60}, {300, 60});
    // The measured sides 100 and 200 have their middle at 150, and an opening 76.2 wide reaches
    // 38.1 to each side of it: 111.9 to 188.1.
    const std::string before = shown(), fronts = " | 0,0 111.9,0 | 188.1,0 300,0";
    const std::string sides = " | 111.9,0 111.9,57.15 | 188.1,0 188.1,57.15 | 111.9,57.15 188.1,57.15";
    const std::string wall = std::string(kRest) + " | 0,60 300,60";
    const struct {
        OpeningMode mode;
        std::string result;
    } rows[]
        = {{OpeningMode::Width,
            kRest + fronts + " | 0,60 111.9,60 | 188.1,60 300,60 | 111.9,0 111.9,60 | 188.1,0 188.1,60"},
           {OpeningMode::WidthDepth, wall + fronts + sides},
           {OpeningMode::WidthDepthWithAutoSeam,
            wall + fronts + " | seam 111.9,57.15 111.9,60 | seam 188.1,57.15 188.1,60" + sides}};
    for (const auto &[mode, result] : rows) {
        begin(mode);
        measure({{100, 30}, {200, 30}});
        // The third point bounds the depth but does not set it: measured at 59, the notch still
        // ends at 57.15.
        if (mode != OpeningMode::Width)
            measure({{150, 59}});
        EXPECT_EQ(shown(), result);
        // A gap also cuts the wall, which leaves the front pieces at index 2. With a notch the
        // whole wall keeps index 2 and they follow at 3.
        EXPECT_EQ(live()[mode == OpeningMode::Width ? 2 : 3]->edgeStyle, 4) << "as the edge was";
        expectUndoAndRedo(before);
        // The helper ended with a redo, so this clears the opening away for the next row.
        ASSERT_TRUE(undoRedo().undo());
    }
}

TEST_F(CaptureOpeningTest, ThePieceTellsWhereItsInsideIs)
{
    addLine({0, 60}, {300, 60});
    addLine({0, 0}, {0, 60});
    addLine({300, 0}, {300, 60});
    open.page().geometryChanged();
    // The outline is worked out while events are handled, so the test has to let them run until
    // the page has it.
    ASSERT_TRUE(QTest::qWaitFor([this] { return open.page().isAdorned(); }));
    for (const float beside : {0.05f, -0.05f, -2.f}) { // measured at the front corners of the cabinets
        begin(OpeningMode::Width);
        // So close to the edge, or 2 before it, the points cannot tell where the inside is. The
        // closed outline does, and the gap is the same for all three.
        measure({{100, beside}, {200, beside}});
        EXPECT_TRUE(shown().ends_with("| 111.9,0 111.9,60 | 188.1,0 188.1,60")) << shown();
        ASSERT_TRUE(undoRedo().undo());
    }
}

TEST_F(CaptureOpeningTest, WhereTheWallHasAStep)
{
    // Drawn from right to left, and the piece that remains keeps that direction: 111.9,60 to 0,60.
    addLine({150, 60}, {0, 60});
    addLine({150, 60}, {150, 70});
    addLine({150, 70}, {300, 70});
    begin(OpeningMode::Width);
    // The two sides end at different backs, at y = 70 on the right and y = 60 on the left. The
    // step at 150 lies between them and vanishes.
    measure({{200, 30}, {100, 30}}); // from right to left
    EXPECT_EQ(
        shown(),
        std::string(kRest)
            + " | 188.1,0 300,0 | 0,0 111.9,0 | 188.1,70 300,70 | 111.9,60 0,60 | 188.1,0 188.1,70 | "
              "111.9,0 111.9,60");
}

TEST_F(CaptureOpeningTest, WhatStandsBehindABowedBackStaysWhole)
{
    // The bow reaches from about x = 0 to x = 300, with its top at y = 60 and its ends near 54.4.
    const auto bow = std::make_shared<ArcElement>(Point{150, -1940}, 2000, 1.4957f, 1.6459f);
    bow->edgeStyle = 2;
    open.page().entity.addElement(bow);
    addLine({0, 90}, {300, 90});
    const std::string before = shown();
    for (const OpeningMode mode : {OpeningMode::Width, OpeningMode::WidthDepthWithAutoSeam}) {
        begin(mode);
        measure({{100, 30}, {200, 30}});
        if (mode != OpeningMode::Width)
            measure({{150, 59}});
        // The cut must not pass over the bow to the straight line at y = 90, so the page stays as
        // it was.
        EXPECT_EQ(shown(), before);
        EXPECT_EQ(open.designer.popups.size(), 1);
        open.designer.popups.clear();
    }
}

TEST_F(CaptureOpeningTest, RefusesWhatMakesNoOpeningAndSaysWhy)
{
    addLine({0, 60}, {300, 60});
    const std::string before = shown();
    const struct {
        const char *fault;
        OpeningMode mode;
        std::vector<Point> points;
    } rows[]
        = {{"too narrow", OpeningMode::Width, {{100, 30}, {170, 30}}},
           {"too flat", OpeningMode::WidthDepth, {{100, 30}, {200, 30}, {150, 40}}},
           {"over the end of the edge", OpeningMode::Width, {{-20, 30}, {80, 30}}},
           {"on the front edge", OpeningMode::Width, {{100, 0}, {200, 0}}},
           {"no back edge", OpeningMode::WidthDepthWithAutoSeam, {{100, 30}, {200, 30}, {150, 90}}}};
    command()->setSetting("openingDepthValue", 57.15f);
    for (const auto &[fault, mode, points] : rows) {
        SCOPED_TRACE(fault);
        // The depth stays at 70 from here on, so a row added after this one would have to set it
        // back.
        if (mode == OpeningMode::WidthDepthWithAutoSeam)
            command()->setSetting("openingDepthValue", 70.f);
        begin(mode);
        open.designer.popups.clear();
        for (const Point point : points)
            open.measure(point);
        EXPECT_EQ(open.designer.popups.size(), 1);
        EXPECT_EQ(shown(), before);
        // A refusal also forgets the tapped edge, which is why each row taps again.
        EXPECT_EQ(command()->currentStep(), 1);
        EXPECT_TRUE(open.page().entity.capturedPoints.empty());
        EXPECT_FALSE(undoRedo().canUndo());
    }
}

TEST_F(CaptureOpeningTest, PointsMeasuredBeforeTheTapCount)
{
    addLine({0, 60}, {300, 60});
    const std::string before = shown();
    measure({{100, 30}, {200, 30}, {250, 30}}); // one too many
    EXPECT_EQ(shown(), before);
    command()->onPagePointClicked({150, 200}); // nothing there
    // A tap that hits nothing is reported, but the measured points are kept for the next one.
    EXPECT_EQ(open.designer.popups.size(), 1);
    command()->onPagePointClicked({150, -5});
    // The island, the reference, two pieces each of the front and the back, and the two sides of
    // the gap.
    EXPECT_EQ(live().size(), 8);
    expectUndoAndRedo(before);
    // The third reading was not taken, and redo has brought back the marks of the first two.
    EXPECT_EQ(open.page().entity.capturedPoints.size(), 2);
}
