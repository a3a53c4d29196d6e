/*
 * Joins sides at their corners through taps, with a rounding, a chamfer or a sharp corner, and
 * compares what is left of them. A test puts lines and arcs on the page, starts a command with its
 * size and taps two sides; a longer list of taps makes one corner per pair. lengths() lists the
 * lengths in ascending order, new arcs and chamfers included. At a right angle a radius r adds an
 * arc of r * pi / 2 and takes r from both sides, while a chamfer of offset d adds d * sqrt(2) and
 * takes d. Sides that a test adds itself leave nothing to undo; a corner made by a command is one
 * step.
 */
#include "EditedPage.h"
#include "adornments/Adornments.h"
#include "commands/base/SeamCourse.h"
#include "core/Geometry.h"
#include "model/elements/ArcElement.h"
#include "shapes/ShapeBuilder.h"

using namespace vardel;

namespace {

// The middles of the four sides of the rectangle from (0, 0) to (100, 60), which addRectangle()
// draws. Tests with other outlines use them as plain points.
constexpr Point kBottom{50, 0}, kRight{100, 30}, kTop{50, 60}, kLeft{0, 30};

class CornerTest : public EditedPage
{
protected:
    // Builds the shapes on the spot from the page as it is now, without waiting for adornments. As
    // errors give 0, a test that expects one or more pieces also proves that the page has no
    // errors.
    std::size_t pieces() const // none where the page has errors
    {
        const BuildResult built = buildShapesFromDrawing(open.page().entity, *open.job().edgeStyleSet);
        return built.errors.empty() ? built.shapes.size() : 0;
    }
};

TEST_F(CornerTest, CornersAreRoundedAndCutOff)
{
    addRectangle();
    start("FilletRadiusCommand", "radius", 10);
    tap({kTop, kRight});
    start("FilletChamferCommand", "offset", 5);
    tap({kTop, kLeft});
    // The arc is 10 * pi / 2 = 15.71 and the chamfer 5 * sqrt(2) = 7.07. The top side loses to
    // both corners, 100 - 10 - 5 = 85, the right one becomes 50 and the left one 55.
    const std::string both = "7.07 15.71 50 55 85 100";
    EXPECT_EQ(lengths(), both);
    // A radius of 70 needs more than the right side has, which is 60 long even when sharp, so the
    // command has to refuse and leave the page alone.
    start("FilletRadiusCommand", "radius", 70);
    tap({kBottom, kRight});
    EXPECT_EQ(told(), textOf("FilletRadiusCommand_Error2"));
    EXPECT_EQ(lengths(), both);
    EXPECT_TRUE(undo());
    EXPECT_TRUE(undo());
    EXPECT_EQ(lengths(), "60 60 100 100");
    EXPECT_FALSE(undo()) << "what was refused is no step";
    EXPECT_TRUE(redo());
    EXPECT_TRUE(redo());
    EXPECT_EQ(lengths(), both);
}

TEST_F(CornerTest, AnotherCornerTakesThePlaceOfTheOld)
{
    addRectangle();
    // Joins the same two sides anew and returns the resulting lengths, so the calls below build on
    // each other.
    const auto join = [this](const char *type, const char *setting, float size) {
        start(type, setting, size);
        tap({kTop, kRight});
        return lengths();
    };
    EXPECT_EQ(join("FilletRadiusCommand", "radius", 10), "15.71 50 60 90 100");
    // The old arc goes and the sides are first brought back to the corner: 100 - 20 = 80 and 60 -
    // 20 = 40. Measured from the already shortened sides it would be 70 and 30.
    EXPECT_EQ(join("FilletRadiusCommand", "radius", 20), "31.42 40 60 80 100");
    EXPECT_EQ(join("FilletChamferCommand", "offset", 10), "14.14 50 60 90 100");
    EXPECT_EQ(join("FilletRadiusCommand", "radius", 10), "15.71 50 60 90 100");
    EXPECT_EQ(join("FilletSharpCommand", nullptr, 0), "60 60 100 100");
    join("FilletSharpCommand", nullptr, 0);
    EXPECT_EQ(told(), textOf("Command_Error_Repeated")) << "an undo would change nothing";
    // The refused repetition left no step, so the first undo takes back the sharp corner and the
    // second one the last rounding.
    EXPECT_TRUE(undo());
    EXPECT_EQ(lengths(), "15.71 50 60 90 100");
    undo();
    EXPECT_EQ(lengths(), "14.14 50 60 90 100");
}

TEST_F(CornerTest, NoOtherSideOfATopTakesTheCornerOfTheTappedOne)
{
    using Lines = std::vector<std::pair<Point, Point>>;
    // In the first case the tap is 0.2 from the chamfer and 0.5 from the end of the top side, so
    // the chamfer is meant, though its corner with the right side is at the other end. That corner
    // turns by 45 degrees: the arc is 5 * pi / 4 = 3.93, and both sides lose 5 * tan(22.5°) =
    // 2.07, which gives 14.14 - 2.07 = 12.07 and 50 - 2.07 = 47.93.
    const struct {
        const char *what;
        Lines lines;
        // In the second case the tap at (53, 0.1) is 0.5 from the slanting part of the front and 3
        // from the end of the level part. The slanting part loses 4.1, from 50.99 to 46.89, and
        // the level part keeps its 50.
        Point first, second;
        // In the third case two tops have a side each at x = 100. The tapped top gets 40 - 5 = 35
        // and 60 - 5 = 55; the neighbour keeps its 60 and 100, and the column its three sides of
        // 10.
        std::string lengths;
    } cases[]
        = {{"a chamfer, tapped at its other end",
            {{{0, 0}, {100, 0}},
             {{100, 0}, {100, 50}},
             {{100, 50}, {90, 60}},
             {{90, 60}, {0, 60}},
             {{0, 60}, {0, 0}}},
            {90.5f, 59.8f},
            {100, 20},
            "3.93 12.07 47.93 60 90 100"},
           {"a front that bends",
            {{{0, 0}, {50, 0}},
             {{50, 0}, {100, 10}},
             {{100, 10}, {100, 60}},
             {{100, 60}, {0, 60}},
             {{0, 60}, {0, 0}}},
            {53, 0.1f},
            kRight,
            "6.87 45.9 46.89 50 60 100"},
           {"a wall with a column, and another top",
            {{{0, 0}, {100, 0}},
             {{100, 0}, {100, 60}},
             {{100, 60}, {60, 60}},
             {{60, 60}, {60, 50}},
             {{60, 50}, {50, 50}},
             {{50, 50}, {50, 60}},
             {{49.7f, 60}, {0, 60}},
             {{0, 60}, {0, 0}},
             {{100, 0}, {200, 0}},
             {{200, 0}, {200, 60}},
             {{200, 60}, {100, 60}},
             {{100, 60}, {100, 0}}},
            {80, 60},
            kRight,
            "7.85 10 10 10 35 49.7 55 60 60 60 100 100 100"}};
    for (const auto &[what, lines, first, second, result] : cases) {
        SCOPED_TRACE(what);
        open.job().showDrawing(open.job().createBlankDrawing());
        for (const auto &[from, to] : lines)
            addLine(from, to);
        start("FilletRadiusCommand", "radius", 5);
        tap({first, second});
        EXPECT_EQ(lengths(), result);
    }
}

TEST_F(CornerTest, WhereACornerHasCutOffASideATapStillMeansThatSide)
{
    for (const bool hasCabinet : {false, true}) {
        SCOPED_TRACE(hasCabinet);
        open.job().showDrawing(open.job().createBlankDrawing());
        addRectangle();
        if (hasCabinet)
            add(std::make_shared<LineElement>(Point(0, 60), Point(100, 60)), "Default");
        // The cabinet's line lies exactly under the tapped top side and has to come out with its
        // full 100, whatever happens to the stone.
        const std::string cabinet = hasCabinet ? " 100" : "";
        start("FilletRadiusCommand", "radius", 10);
        tap({kTop, kRight});
        start("FilletChamferCommand", "offset", 10);
        // The top side now ends at 90, so this tap is nearer to the arc than to what is left of
        // the side. It has to mean the top side all the same, or the arc itself would get a
        // corner.
        tap({{93, 60}, kRight});
        EXPECT_EQ(lengths(), "14.14 50 60 90 100" + cabinet);
        start("FilletRadiusCommand", "radius", 5);
        // Likewise with the chamfer from (90, 60) to (100, 50): the tap is 4.2 from it and 6 from
        // the end of the top side.
        tap({{96, 60}, kRight});
        EXPECT_EQ(lengths(), "7.85 55 60 95 100" + cabinet);
    }
}

TEST_F(CornerTest, ARoundingThatWasMeasuredBesideItsSidesIsReplaced)
{
    addLine({0, 0}, {94.7f, 0});
    addLine({100, 5.3f}, {100, 60});
    // The arc runs from (95.2, -0.2) to (100.2, 4.8) and so misses both sides by about 0.5. It
    // must still be recognised as their old corner and vanish; three lengths remain, with 100 - 10
    // = 90 and 60 - 10 = 50.
    add(std::make_shared<ArcElement>(Point{95.2f, 4.8f}, 5, float(1.5 * geometry::kPi), 0));
    start("FilletRadiusCommand", "radius", 10);
    tap({kBottom, kRight});
    EXPECT_EQ(lengths(), "15.71 50 90");
}

TEST_F(CornerTest, ARoundingThatWasMeasuredPastItsSidesIsReplaced)
{
    for (const float radius : {10.f, 10.1f}) { // the larger one crosses them before it ends
        SCOPED_TRACE(radius);
        open.job().showDrawing(open.job().createBlankDrawing());
        addLine({0, 0}, {90, 0});
        addLine({100, 10}, {100, 60});
        addLine({100, 60}, {0, 60});
        addLine({0, 60}, {0, 0});
        // The arc goes 0.03 radians, about 0.3, too far at both ends. Five lengths in the result
        // show that it was removed and not kept beside the new one.
        add(std::make_shared<ArcElement>(Point{90, 10}, radius, float(1.5 * geometry::kPi) - 0.03f, 0.03f));
        start("FilletRadiusCommand", "radius", 5);
        tap({kBottom, kRight});
        EXPECT_EQ(lengths(), "7.85 55 60 95 100");
    }
}

TEST_F(CornerTest, WhereAFrontRunsOnAsAnArcTheTappedOneMakesTheCorner)
{
    // A tap on the arc gives a chamfer between the arc and the right side: 52.36 - 5 = 47.36 and
    // 46.6 - 5 = 41.6. A tap on the straight part makes that part run on to x = 150, where it
    // keeps 145, and the arc between them disappears.
    for (const auto &[at, result] :
         {std::pair(Point(110, 0.2f), "8.6 41.6 47.36 60 100 150"), {{60, 0}, "7.07 55 60 145 150"}}) {
        open.job().showDrawing(open.job().createBlankDrawing());
        addLine({0, 0}, {100, 0});
        add(std::make_shared<ArcElement>(Point{100, 100}, 100, float(1.5 * geometry::kPi), -1.0472f));
        addLine({150, 13.4f}, {150, 60});
        addLine({150, 60}, {0, 60});
        addLine({0, 60}, {0, 0});
        start("FilletChamferCommand", "offset", 5);
        tap({at, {150, 40}});
        EXPECT_EQ(lengths(), result);
    }
}

// As measured, the arc lies 1 mm beside the first side, 0.5 mm beside the second, and ends short of both.
TEST_F(CornerTest, ASideThatRunsSmoothlyIntoARoundEndMeetsItInASharpCorner)
{
    // The circle's lowest point is at 30.025 - 29.925 = 0.1 and its highest at 59.95, both at x =
    // 100. The bottom line has to grow from 98 to 100 and the top line to shrink from 102 to 100
    // to meet the arc there.
    const ElementPtr bottom = addLine({0, 0}, {98, 0}), top = addLine({0, 60}, {102, 60}),
                     end = add(std::make_shared<ArcElement>(Point{100, 30.025f}, 29.925f, -1.5f, 1.5f));
    addLine({0, 0}, {0, 60});
    add(std::make_shared<LineElement>(Point(120, 2), Point(0, 2)), "Default"); // a cabinet
    start("FilletRadiusCommand", "radius", 5);
    tap({{50, 0}, {129.9f, 30}});
    EXPECT_EQ(told(), textOf("FilletCommand_Error2")) << "there is no corner to round";
    start("FilletSharpCommand");
    // Two pairs: the bottom line with the arc, then the arc with the top line. The arc is tapped
    // on its upper half the second time, which tells its two ends apart.
    tap({{50, 0}, {129.9f, 30}, {125.9f, 45}, {50, 60}});
    EXPECT_TRUE(samePoint(bottom->end(), {100, 0.0995f})); // at the circle by which files draw the arc
    EXPECT_TRUE(samePoint(end->start(), {100, 0.0995f}));
    EXPECT_TRUE(samePoint(top->end(), {100, 59.9505f}));
    EXPECT_TRUE(samePoint(end->end(), {100, 59.9505f}));
    EXPECT_EQ(pieces(), 1u);
    // The tap is now on the lower half of the arc, where the corner has already been made sharp,
    // so there is nothing left to change.
    tap({{50, 0}, {125.9f, 15}});
    EXPECT_EQ(told(), textOf("Command_Error_Repeated"));
}

TEST_F(CornerTest, TwoCornersMayUseUpTheSideBetweenThem)
{
    addRectangle();
    start("FilletRadiusCommand", "radius", 30);
    // The right side is exactly 2 * 30 long. After the first corner its lower half remains, which
    // is why the second pair taps it at (100, 10); the second corner uses up that half, and the
    // side is gone from the result.
    tap({kTop, kRight, {100, 10}, kBottom});
    EXPECT_EQ(lengths(), "47.12 47.12 60 70 70");
    EXPECT_EQ(open.page().adornments->polygons.size(), 1u);
    // Undo has to bring back the side that was used up, here with the 30 it had after the first
    // corner.
    EXPECT_TRUE(undo());
    EXPECT_EQ(lengths(), "30 47.12 60 70 100");
    EXPECT_TRUE(redo());
    EXPECT_EQ(lengths(), "47.12 47.12 60 70 70");
}

TEST_F(CornerTest, HalfTheWidthRoundsAnEndAlsoWhenItsLengthWasRounded)
{
    // Two radii of 30.05 need 60.1 on a side of 60 and are accepted; two of 30.1 need 60.2 and are
    // not. The empty text marks the refusal, after which the lengths have to be those from after
    // the first corner.
    for (const auto &[radius, result] : {std::pair(30.05f, "47.2 47.2 60 69.95 69.95"), {30.1f, ""}}) {
        SCOPED_TRACE(radius);
        open.job().showDrawing(open.job().createBlankDrawing());
        addRectangle();
        start("FilletRadiusCommand", "radius", radius);
        tap({kTop, kRight});
        const std::string once = lengths();
        tap({{100, 10}, kBottom});
        EXPECT_EQ(lengths(), *result ? result : once);
        EXPECT_EQ(pieces(), 1u);
    }
}

TEST_F(CornerTest, WhatStaysOfCrossingLinesDecidesAboutRoom)
{
    addLine({0, 0}, {100, 0});
    addLine({50, -3}, {50, 80});
    start("FilletChamferCommand", "offset", 5);
    // The lines cross at (50, 0), and a tap tells which part is to stay. Below the crossing there
    // are 3, too few for an offset of 5.
    tap({{50, -2}, {20, 0}});
    EXPECT_EQ(told(), textOf("FilletChamferCommand_Error3"));
    EXPECT_EQ(lengths(), "83 100");
    // Above the crossing there are 80, so the corner fits: 80 - 5 = 75 and 50 - 5 = 45. The stub
    // below and the right half of the level line are dropped.
    tap({{50, 40}, {20, 0}});
    EXPECT_EQ(lengths(), "7.07 45 75");
}

TEST_F(CornerTest, LinesThatDoNotMeetAreBroughtTogether)
{
    const ElementPtr level = addLine({0, 0}, {80, 0}), upright = addLine({100, 20}, {100, 60});
    start("FilletSharpCommand");
    // Both lines are lengthened by 20 to the point where they would cross.
    tap({{40, 0}, {100, 40}});
    EXPECT_TRUE(samePoint(level->end(), {100, 0}));
    EXPECT_TRUE(samePoint(upright->start(), {100, 0}));
    addLine({0, 30}, {80, 30});
    // These two are parallel and never cross, so there is no corner to make.
    tap({{40, 0}, {40, 30}});
    EXPECT_EQ(told(), textOf("FilletCommand_Error2"));
}

TEST_F(CornerTest, OfASplitEdgeThePieceAtTheCornerCounts)
{
    addLine({0, 0}, {100, 0});
    addLine({100, 0}, {100, 60});
    addLine({100, 60}, {50, 60});
    addLine({50, 60}, {0, 60});
    addLine({0, 60}, {0, 0});
    start("FilletRadiusCommand", "radius", 10);
    // The tap is on the left half of the top edge, but the right half touches the corner and is
    // shortened from 50 to 40. The tapped half keeps its 50.
    tap({{20, 60}, kRight});
    EXPECT_EQ(lengths(), "15.71 40 50 50 60 100");
    // Both halves belong to one straight edge and make no corner with each other.
    tap({{20, 60}, {70, 60}});
    EXPECT_EQ(told(), textOf("FilletCommand_Error"));
}

TEST_F(CornerTest, ACornerInTheNextPieceOfASplitEdgeLeavesNoLinesOnEachOther)
{
    addLine({0, 0}, {60, 0});
    addLine({60, 0}, {100, 0});
    addLine({40, 10}, {40, 50});
    addLine({39.7f, 10}, {39.7f, 50}); // of a top that does not touch
    add(std::make_shared<LineElement>(Point(40, 10), Point(40, 50)), "Default"); // a cabinet's side
    start("FilletSharpCommand");
    // The corner falls at (40, 0), within the first piece, though the second was tapped. The first
    // is cut to 60 - 40 = 20 and the second keeps its 40; stretching the second to the corner
    // would put it on top of the first. The upright grows from 40 to 50, while its two neighbours
    // stay at 40.
    tap({{80, 0}, {40, 30}});
    EXPECT_EQ(lengths(), "20 40 40 40 50");
}

TEST_F(CornerTest, OfSidesOnEachOtherThoseOfOnePieceMakeTheCorner)
{
    // Two pieces meet along y = 60 and have a line each there, so a tap on kTop fits both. The
    // other tap decides: (0, 75) belongs to the upper piece, kLeft to the lower one. The order of
    // the taps must not matter.
    for (const bool isCommonFirst : {true, false}) { // is tapped
        open.job().showDrawing(open.job().createBlankDrawing());
        for (const auto &[from, to] : std::initializer_list<std::pair<Point, Point>>{
                 {{100, 90}, {100, 60}},
                 {{100, 60}, {100, 0}},
                 {{100, 0}, {0, 0}},
                 {{100, 60}, {0, 60}}, // of the upper piece
                 {{0, 60}, {0, 90}},
                 {{0, 90}, {100, 90}},
                 {{0, 0}, {0, 60}},
                 {{0, 60}, {100, 60}}})
            addLine(from, to);
        start("FilletChamferCommand", "offset", 10);
        isCommonFirst ? tap({kTop, {0, 75}}) : tap({{0, 75}, kTop});
        start("FilletRadiusCommand", "radius", 20);
        isCommonFirst ? tap({kTop, kLeft}) : tap({kLeft, kTop});
        // The upper piece gets the chamfer with 30 - 10 = 20 and 100 - 10 = 90, the lower one the
        // arc with 60 - 20 = 40 and 100 - 20 = 80.
        EXPECT_EQ(lengths(), "14.14 20 30 31.42 40 60 80 90 100 100");
    }
}

TEST_F(CornerTest, BesideATouchingTopAnotherCornerTakesThePlaceOfTheOld)
{
    const struct {
        const char *what;
        bool isNeighbourRounded, hasCabinets;
    } cases[] = {{"one", false, false}, {"both", true, false}, {"with cabinets", true, true}};
    for (const auto &[what, isNeighbourRounded, hasCabinets] : cases) {
        SCOPED_TRACE(what);
        open.job().showDrawing(open.job().createBlankDrawing());
        addRectangle();
        for (const auto &[from, to] : std::initializer_list<std::pair<Point, Point>>{
                 {{100, 0}, {200, 0}}, {{200, 0}, {200, 65}}, {{200, 65}, {100, 65}}, {{100, 65}, {100, 0}}})
            addLine(from, to);
        if (hasCabinets)
            for (const auto &[from, to] : std::initializer_list<std::pair<Point, Point>>{
                     {{0, 0}, {100, 0}}, {{100, 0}, {100, 60}}, {{100, 60}, {0, 60}}, {{0, 60}, {0, 0}}})
                add(std::make_shared<LineElement>(from, to), "Default");
        start("FilletRadiusCommand", "radius", 10);
        // This rounds the neighbour's own corner at (100, 0), at the same spot as the corner under
        // test. The later joins must not mistake its arc for theirs.
        if (isNeighbourRounded)
            tap({{150, 0}, kRight});
        const std::string sharp = lengths();
        tap({kBottom, kRight});
        // A cabinet line of 7 that starts where the arc of radius 10 begins. It has to survive the
        // joins unchanged, which is why 7 comes first in the sharp result.
        add(std::make_shared<LineElement>(Point(90, 0), Point(90, -7)), "Default");
        const std::string round = lengths();
        const auto join = [this](const char *type, const char *setting, float size) {
            start(type, setting, size);
            tap({kBottom, kRight});
            // Two tops touch here, so a join that moved a side of the wrong one would change the
            // number of pieces or cause an error.
            EXPECT_EQ(pieces(), 2u) << type << size << ": " << lengths();
            return lengths();
        };
        join("FilletRadiusCommand", "radius", 5);
        join("FilletRadiusCommand", "radius", 20);
        join("FilletChamferCommand", "offset", 10);
        EXPECT_EQ(join("FilletRadiusCommand", "radius", 10), round);
        EXPECT_NE(open.page().entity.elements.back()->edgeStyle, 0) << "the cabinet was rounded";
        EXPECT_EQ(join("FilletSharpCommand", nullptr, 0), "7 " + sharp);
        // One undo for each of the five joins above leads back to the first rounding.
        for (int i = 0; i < 5; ++i)
            EXPECT_TRUE(undo());
        EXPECT_EQ(lengths(), round);
    }
}

TEST_F(CornerTest, AlongAWallWhatLiesUnderTheTapMakesTheCorner)
{
    using Lines = std::vector<std::pair<Point, Point>>;
    // The wall runs along the backs of both tops, so a tap at y = 0 may mean the wall, a top or a
    // cabinet, depending on where it is.
    const Lines wall{{{0, 0}, {500, 0}}};
    const struct {
        const char *what;
        Lines references;
        // 0 stands for a sharp corner, as the choice of the command below shows.
        float radius;
        Point first, second;
        // In the first case both taps are beyond the tops, so the walls are joined: 500 - 300 =
        // 200 and 200 from the lengthened upright. In the second the cabinet gets 58 - 5 = 53 and
        // 60 - 5 = 55. In the third the shared side at x = 100 is tapped, and (50, 0) picks the
        // left top.
        std::string lengths;
    } cases[]
        = {{"two walls beyond the tops",
            {wall[0], {{300, 5}, {300, 200}}},
            0,
            {300, 150},
            {450, 0},
            "60 60 60 60 100 100 200 200 200 200"},
           {"a cabinet",
            {wall[0], {{20, 0}, {80, 0}}, {{80, 0}, {80, 58}}, {{80, 58}, {20, 58}}, {{20, 58}, {20, 0}}},
            5,
            {20, 40},
            {50, 0},
            "7.85 53 55 58 60 60 60 60 60 100 100 200 200 500"},
           {"one of two tops", wall, 10, {100, 30}, {50, 0}, "15.71 50 60 60 60 90 100 200 200 500"}};
    for (const auto &[what, references, radius, first, second, result] : cases) {
        SCOPED_TRACE(what);
        open.job().showDrawing(open.job().createBlankDrawing());
        addRectangle();
        for (const auto &[from, to] : Lines{
                 {{100, 0}, {300, 0}}, {{300, 0}, {300, 60}}, {{300, 60}, {100, 60}}, {{100, 60}, {100, 0}}})
            addLine(from, to);
        for (const auto &[from, to] : references)
            add(std::make_shared<LineElement>(from, to), "Default");
        radius > 0 ? start("FilletRadiusCommand", "radius", radius) : start("FilletSharpCommand");
        tap({first, second});
        EXPECT_EQ(lengths(), result);
    }
}

TEST_F(CornerTest, WhatWasTappedIsJoinedAndWhatLiesThereStays)
{
    using Lines = std::vector<std::pair<Point, Point>>;
    const struct {
        const char *what;
        // The references are lines in the "Default" style, the stone is drawn with addLine(). Both
        // often lie under the same tap, and the cases differ in which of them has to change.
        Lines references, stone;
        // Pairs of sides that are joined one after the other on the same page.
        std::vector<std::pair<Point, Point>> taps;
        // Above measured lines, the four stone sides meet from x = -2.5 to 99.8, which is 102.3,
        // and the references keep their lengths. Beside a touching top, the sides follow the moved
        // one to 105 and the other top keeps 40 and 140. Behind finished tops, the two walls grow
        // from 298 to 300 and the stone stays. Where one side is tapped twice, no length changes.
        std::string lengths;
    } cases[]
        = {{"above measured lines",
            {{{-0.2f, 0}, {100, -0.2f}}, {{100, 0}, {100, 60}}, {{100, 60}, {0, 60}}, {{0, 60}, {0, 0}}},
            {{{-0.2f, 0.3f}, {100, 0.1f}},
             {{99.8f, 0}, {99.8f, 60}},
             {{100, 62.5f}, {0, 62.5f}},
             {{-2.5f, 60}, {-2.5f, 0}}},
            {{{50, 0.2f}, {-2.5f, 30}},
             {{50, 0.2f}, {99.8f, 30}},
             {{99.8f, 30}, {50, 62.5f}},
             {{50, 62.5f}, {-2.5f, 30}}},
            "60 60 62.2 62.4 100 100.2 102.3 102.3"},
           {"beside a touching top",
            {},
            {{{0, 0}, {100, 0}},
             {{105, 0}, {105, 60}}, // was 5 cm farther left
             {{100, 60}, {0, 60}},
             {{0, 60}, {0, 0}},
             {{40, 60}, {0, 60}}, // of the other top
             {{40, 200}, {40, 60}},
             {{0, 200}, {40, 200}},
             {{0, 200}, {0, 60}}},
            {{{50, 0}, {105, 30}}, {{45, 60}, {105, 30}}},
            "40 40 60 60 105 105 140 140"},
           {"walls behind finished tops",
            {{{2, 0}, {300, 0}}, {{0, 2}, {0, 300}}},
            {{{30, 0}, {130, 0}},
             {{130, 0}, {130, 60}},
             {{130, 60}, {30, 60}},
             {{30, 60}, {30, 0}},
             {{0, 65}, {60, 65}},
             {{60, 65}, {60, 200}},
             {{60, 200}, {0, 200}},
             {{0, 200}, {0, 65}}},
            {{{70, 0}, {0, 100}}},
            "60 60 60 60 100 100 135 135 300 300"},
           {"one side twice",
            {{{40, 0}, {40, 55}}, {{70, 1}, {70, 55}}, {{70.5f, 0}, {90, 0}}}, // of cabinets
            {{{0, 0}, {100, 0}},
             {{100, 0}, {100, 60}},
             {{100, 60}, {0, 60}},
             {{0, 60}, {0, 0}},
             {{40, 60}, {40, 120}}, // of another top
             {{40, 120}, {0, 120}},
             {{0, 120}, {0, 60}},
             {{0, 60}, {40, 60}}},
            {{{40.3f, 0}, {39.8f, 0}}, {{69, 0}, {71, 0}}, {{41, 60}, {80, 60}}},
            "19.5 40 40 54 55 60 60 60 60 100 100"}};
    for (const auto &[what, references, stone, taps, result] : cases) {
        SCOPED_TRACE(what);
        open.job().showDrawing(open.job().createBlankDrawing());
        for (const auto &[from, to] : references)
            add(std::make_shared<LineElement>(from, to), "Default");
        for (const auto &[from, to] : stone)
            addLine(from, to);
        start("FilletSharpCommand");
        for (const auto &[first, second] : taps)
            tap({first, second});
        EXPECT_EQ(lengths(), result);
    }
}

TEST_F(CornerTest, BothTapsRightBesideACornerMeanIt)
{
    addRectangle();
    start("FilletRadiusCommand", "radius", 10);
    // The second point is 0.8 from the top side and 1.1 from the right one, so going by the
    // nearest side would give the top side for both taps. The pair has to mean the corner in
    // either order; undo makes it sharp again for the second round.
    for (const auto &taps : {std::pair(Point(97, 60), Point(98.9f, 59.2f)), {{98.9f, 59.2f}, {97, 60}}}) {
        tap({taps.first, taps.second}); // the top side is nearer to both
        EXPECT_EQ(lengths(), "15.71 50 60 90 100");
        EXPECT_TRUE(undo());
    }
    // With the first tap closer to the corner, the same second point no longer makes a pair, and
    // the command reports that. The same goes for two taps far apart on one side.
    tap({{98.5f, 60}, {98.9f, 59.2f}});
    EXPECT_EQ(told(), textOf("FilletCommand_Error"));
    tap({{30, 60}, {70, 60}});
    EXPECT_EQ(told(), textOf("FilletCommand_Error"));
}

TEST_F(CornerTest, WhatWasMeasuredRightBesideACornerGoesWithIt)
{
    // Two short pieces of 0.8 and 1 lie at the corner. A radius of 10 reaches past them, so they
    // have to go, and their longer neighbours are cut to 90 and 50.
    const Point corners[] = {{0, 0}, {99.2f, 0}, {100, 0}, {100, 1}, {100, 60}, {0, 60}};
    for (int i = 0; i < 6; ++i)
        addLine(corners[i], corners[(i + 1) % 6]);
    start("FilletRadiusCommand", "radius", 10);
    tap({kBottom, kRight});
    EXPECT_EQ(lengths(), "15.71 50 60 90 100");
    undo();
    // Tapping one of the short pieces itself must give the same result as tapping the long sides.
    tap({{99.6f, 0}, {100, 2}});
    EXPECT_EQ(lengths(), "15.71 50 60 90 100");
}

TEST_F(CornerTest, ASmallNotchBesideARoundedCornerStays)
{
    const Point corners[]
        = {{0, 0}, {100, 0}, {100, 60}, {51, 60}, {51, 59.4f}, {50, 59.4f}, {50, 60}, {0, 60}};
    for (int i = 0; i < 8; ++i)
        addLine(corners[i], corners[(i + 1) % 8]);
    // The notch is 1 wide and 0.6 deep, so its sides are as short as the pieces that may vanish
    // elsewhere. With 0.3 the tapped side keeps 0.6 - 0.3 = 0.3 and the edge 49 - 0.3 = 48.7; the
    // rest of the notch stays.
    for (const float radius : {0.2f, 0.3f}) {
        start("FilletRadiusCommand", "radius", radius);
        tap({{51, 59.6f}, {75, 60}});
    }
    EXPECT_EQ(lengths(), "0.3 0.47 0.6 1 48.7 50 60 60 100");
}

TEST_F(CornerTest, OfWallsInManyPiecesThoseAtTheCornerMeet)
{
    // Five pieces of 20 on each axis, from 2 to 102, which leaves a gap of 2 at the corner.
    for (float at = 2; at < 102; at += 20) {
        add(std::make_shared<LineElement>(Point(at, 0), Point(at + 20, 0)), "Default");
        add(std::make_shared<LineElement>(Point(0, at), Point(0, at + 20)), "Default");
    }
    add(std::make_shared<LineElement>(Point(30, 0), Point(90, 0)), "Default"); // a cabinet's back
    start("FilletSharpCommand");
    // The taps are on pieces farther along the walls, but those next to the corner are lengthened,
    // from 20 to 22. The cabinet's back under the first tap keeps its 60.
    tap({{62, 0.2f}, {0, 50}});
    EXPECT_EQ(lengths(), "20 20 20 20 20 20 20 20 22 22 60");
}

TEST_F(CornerTest, AtAMovedJointTheTappedFrontMakesTheCorner)
{
    for (const auto &[from, to] : std::initializer_list<std::pair<Point, Point>>{
             {{0, 0}, {100, 0}},
             {{95, 0}, {95, 60}}, // both were 5 cm farther right
             {{95, 60}, {95, 0}},
             {{100, 60}, {0, 60}},
             {{0, 60}, {0, 0}},
             {{100, 0}, {300, 0}},
             {{300, 0}, {300, 60}},
             {{300, 60}, {100, 60}}})
        addLine(from, to);
    start("FilletSharpCommand");
    // Four pairs that name the joint at x = 95 together with a front or back of the left or the
    // right top. The left sides shrink to 95 and the right ones grow to 300 - 95 = 205, so the
    // other tap has to decide which of the two lines at the joint is meant.
    tap({{50, 0}, {95, 30}, {200, 60}, {95, 30}, {95, 30}, {50, 60}, {200, 0}, {95, 30}});
    EXPECT_EQ(lengths(), "60 60 60 60 95 95 205 205");
}

TEST_F(CornerTest, AboveAGroupedCabinetTheStoneMakesTheCorner)
{
    addRectangle();
    const Point corners[] = {{0, 0}, {100, 0}, {100, 57}, {0, 57}};
    ElementList sides;
    for (int i = 0; i < 4; ++i)
        sides.push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
    // The cabinet is a group whose sides lie under the stone's along the bottom and the right. Its
    // 57, 57, 100 and 100 have to remain in the result.
    addSink(sides)->setEdgeStyle(open.job().edgeStyleSet->getReferenceEdgeStyle().styleId);
    settle();
    start("FilletRadiusCommand", "radius", 10);
    tap({kBottom, kRight});
    EXPECT_EQ(lengths(), "15.71 50 57 57 60 90 100 100 100");
}

TEST_F(CornerTest, ACornerWithAWallLeavesAnotherTopAtThatWallAlone)
{
    add(std::make_shared<LineElement>(Point(0, 0), Point(300, 0)), "Default");
    addRectangle();
    addLine({250, 10}, {250, 60});
    start("FilletSharpCommand");
    // The wall is cut at 250 and keeps the part that was tapped, while the line comes down to it
    // and grows from 50 to 60. The rectangle's back on the same wall keeps its 100.
    tap({{250, 40}, {180, 0}});
    EXPECT_EQ(lengths(), "60 60 60 100 100 250");
}

TEST_F(CornerTest, ABowedEndHasItsCornerWhereItEnds)
{
    const ElementPtr front = addLine({0, 0}, {200, 0});
    // The arc ends at 177.5 + 37.5 * 0.6 = 200 and y = 0, exactly at the end of the front, and is
    // 37.5 * 1.8546 = 69.5 long.
    const ElementPtr bow = add(std::make_shared<ArcElement>(Point(177.5f, 30), 37.5f, -0.9273f, 0.9273f));
    for (const float radius : {5, 10}) { // the bow's circle also crosses the front at 155
        start("FilletRadiusCommand", "radius", radius);
        tap({{215, 30}, {100, 0}});
        // The corner may take about the radius from either side, so that is the tolerance. A
        // corner at 155 would miss it by far.
        EXPECT_NEAR(front->end().x, 200, radius);
        EXPECT_NEAR(bow->linearLength(), 69.5, radius);
    }
}

TEST_F(CornerTest, OfBothCornersOfABowTheTappedOneIsRoundedAnew)
{
    const ElementPtr back = addLine({0, 0}, {100, 0});
    // The bow spans the back from (100, 0) to (0, 0), so the same two sides meet at two corners.
    add(std::make_shared<ArcElement>(Point(50, -11.25f), 51.25f, 0.2213f, 2.9203f));
    for (const float radius : {5, 10, 3}) {
        start("FilletRadiusCommand", "radius", radius);
        // Both taps are towards the left end, so the start of the back moves and its end stays at
        // exactly 100. The last radius is smaller than the one before, which requires the back to
        // be lengthened again first.
        tap({{15, 26.2f}, {20, 0}});
        EXPECT_GT(back->start().x, radius / 2);
        EXPECT_EQ(back->end().x, 100);
    }
}

TEST_F(CornerTest, ACornerBeyondASeamIsThatOfTheTop)
{
    for (const Point end : {Point(300, 0), Point(0, 300)})
        add(std::make_shared<LineElement>(Point(0, 0), end), "Default"); // walls
    const Point corners[] = {{0, 0}, {50, 0}, {100, 0}, {100, 60}, {50, 60}, {0, 60}};
    for (int i = 0; i < 6; ++i)
        addLine(corners[i], corners[(i + 1) % 6]);
    add(makeStraightSeam({50, 0}, {50, 60}, open.job().edgeStyleSet->getSeamEdgeStyle().styleId),
        "Seam Line");
    for (const float radius : {5, 10}) {
        start("FilletRadiusCommand", "radius", radius);
        // The first tap is right of the seam, on the second piece of the front, and the walls run
        // under both taps. The corner meant is the top's at (0, 0): the piece next to it goes from
        // 50 to 40 and the left side from 60 to 50, while both walls keep 300.
        tap({{90, 0}, kLeft});
    }
    EXPECT_EQ(lengths(), "15.71 40 50 50 50 50 60 300 300 SeamLine");
}

TEST_F(CornerTest, OfMeasuredPiecesInARowTheTappedOneHasTheCorner)
{
    // Two tops meet near x = 0, with ends that miss each other by a few hundredths. The first four
    // lines are the 200 wide top, the others the 10 wide one.
    addLine({200, 0.02f}, {0.01f, -0.01f});
    addLine({0, 0}, {0, 60});
    addLine({0, 60}, {200, 60});
    addLine({200, 60}, {200, 0});
    addLine({-0.02f, -0.04f}, {-10, 0.05f});
    addLine({-10, 0}, {-10, 60});
    addLine({-10, 60}, {-0.01f, 60});
    addLine({0.04f, 60}, {0.02f, -0.03f});
    start("FilletRadiusCommand", "radius", 2);
    // (0, 30) fits a side of either top, and (-5, 0) belongs to the narrow one, whose sides shrink
    // to about 8 and 58. Its angle is slightly off a right one, hence an arc of 3.16 and not 3.14.
    tap({{0, 30}, {-5, 0}});
    EXPECT_EQ(lengths(), "3.16 8 9.99 58.02 60 60 60 199.99 200");
}

TEST_F(CornerTest, WhatACornerHasLeftOfAMeasuredPieceBelongsToTheNextCorner)
{
    addLine({0, 0}, {100, 0});
    addLine({100, 0}, {100, 20});
    addLine({100, 20}, {100, 39.7f});
    addLine({100, 39.7f}, {100, 60});
    addLine({100, 60}, {0, 60});
    addLine({0, 60}, {0, 0});
    start("FilletRadiusCommand", "radius", 20);
    // The right side consists of 20, 19.7 and 20.3. The radius of 20 comes out of the uppermost
    // piece and leaves 0.3 of it, although the lowest piece was tapped.
    tap({kTop, {100, 10}});
    EXPECT_EQ(lengths(), "0.3 19.7 20 31.42 60 80 100");
    start("FilletSharpCommand", nullptr, 0);
    // The short rest has to grow back to 20.3. Dropping it as a leftover would lose the joint at
    // 39.7.
    tap({kTop, {100, 10}});
    EXPECT_EQ(lengths(), "19.7 20 20.3 60 100 100");
}

TEST_F(CornerTest, TheCornerOfASinkStaysInTheSink)
{
    const Point corners[] = {{0, 0}, {100, 0}, {100, 60}, {0, 60}};
    ElementList sides;
    for (int i = 0; i < 4; ++i)
        sides.push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
    const auto sink = addSink(sides);
    start("FilletRadiusCommand", "radius", 10);
    tap({kTop, kRight});
    // The arc has to become the fifth element of the sink and not one of the page, so that it
    // moves along with the sink.
    EXPECT_EQ(sink->elements()->size(), 5u);
    EXPECT_EQ(lengths(), "15.71 50 60 90 100");
    undo();
    EXPECT_EQ(lengths(), "60 60 100 100");

    start("MultiSelectCommand");
    tap({{100, 30}});
    start("MultiMoveCommand");
    // Moves the sink by 200 to the right, so the next taps look for its corner at (300, 60).
    command()->onPointerDown({0, 0}, nullptr);
    command()->onPointerMove({200, 0}, {});
    command()->onPointerUp({200, 0}, {});
    wait();
    start("FilletRadiusCommand", "radius", 10);
    tap({{250, 60}, {300, 30}});
    EXPECT_EQ(lengths(), "15.71 50 60 90 100");
    // Both steps, the move and the rounding, go back and forth in order; && stops at the first
    // that fails.
    EXPECT_TRUE(undo() && undo() && redo() && redo());
    EXPECT_EQ(lengths(), "15.71 50 60 90 100") << "the sink moved and rounded again";
    EXPECT_TRUE(undo() && undo());

    // A copy at x from 300 to 400, put into another group, so that the corner lies two levels
    // deep.
    const ElementPtr inGroup = sink->clone();
    inGroup->offset(300, 0);
    inGroup->finalizeGeometry();
    const auto group = addSink({inGroup});
    settle();
    for (const float radius : {10, 20}) {
        start("FilletRadiusCommand", "radius", radius);
        tap({{350, 60}, {400, 30}});
        EXPECT_EQ(group->elements()->size(), 1u);
        // Four sides and one arc have to remain after either radius. Replaced elements may stay in
        // the list marked as deleted, so they are not counted.
        EXPECT_EQ(std::ranges::count(*inGroup->elements(), false, &Element::isDeleted), 5) << radius;
    }
}

TEST_F(CornerTest, SeamsAtTheCornerStayJoinedToIt)
{
    // An L-shaped top with its inner corner at (65, 65), where the seams of the cases start or
    // end.
    const Point corners[] = {{0, 0}, {200, 0}, {200, 65}, {65, 65}, {65, 240}, {0, 240}};
    const struct {
        std::vector<std::pair<Point, Point>> seams; // from or to a corner that the next two sides make
        Point first, second;
    } cases[]
        = {{{{{65, 0}, {65, 65}}}, {65, 200}, {150, 65}},
           {{{{90, 0}, {65, 65}}}, {65, 200}, {150, 65}}, // askew
           {{{{65, 65}, {0, 0}}}, {150, 65}, {65, 200}},
           {{{{65, 65}, {0, 0}}}, {0, 200}, {150, 0}}, // from the outside
           {{{{65, 0}, {65, 65}}, {{0, 65}, {65, 65}}}, {65, 200}, {150, 65}},
           {{{{65.1f, 65}, {0, 64.8f}}, {{65, 65.1f}, {64.8f, 0}}}, {65, 200}, {150, 65}},
           {{{{90, 0}, {65, 65}}, {{0, 80}, {65, 65}}}, {150, 65}, {65, 200}}};
    for (const auto &[seams, first, second] : cases) {
        SCOPED_TRACE(testing::PrintToString(seams));
        open.job().showDrawing(open.job().createBlankDrawing());
        for (std::size_t i = 0; i < 6; ++i)
            addLine(corners[i], corners[(i + 1) % 6]);
        for (const auto &[from, to] : seams)
            add(makeStraightSeam(from, to, open.job().edgeStyleSet->getSeamEdgeStyle().styleId), "Seam Line");
        const std::string before = lengths();
        // Each seam divides the top once more, so n seams make n + 1 pieces. A seam that lost its
        // corner would no longer separate them.
        const std::size_t count = seams.size() + 1;
        ASSERT_EQ(pieces(), count);
        const std::tuple<const char *, const char *, float> steps[]
            = {{"FilletRadiusCommand", "radius", 0.5f},
               {"FilletRadiusCommand", "radius", 5.08f},
               {"FilletRadiusCommand", "radius", 20},
               {"FilletChamferCommand", "offset", 10},
               {"FilletSharpCommand", nullptr, 0}};
        // The steps replace one another at the same corner, from a tiny radius to a large one, and
        // the last makes it sharp. The seams have to follow in both directions, so the lengths end
        // up as they began.
        for (const auto &[type, setting, size] : steps) {
            start(type, setting, size);
            tap({first, second});
            EXPECT_EQ(pieces(), count) << type << size << ": " << lengths();
        }
        EXPECT_EQ(lengths(), before);
        for (std::size_t i = 0; i < std::size(steps); ++i) {
            EXPECT_TRUE(undo());
            EXPECT_EQ(pieces(), count);
        }
        EXPECT_EQ(lengths(), before);
        // Moving the seams adds no steps of its own: five corners take five undos, and a sixth
        // finds nothing.
        EXPECT_FALSE(undo());
    }
}

TEST_F(CornerTest, ASeamInTheGapOfAMeasuredCornerStays)
{
    addLine({0, 0}, {99.86f, 0});
    addLine({100, 0.14f}, {100, 60});
    // The sides stop 0.14 short of the corner, and the seam ends in that gap without touching
    // either. The rounding measures from the corner at (100, 0), 100 - 5 = 95 and 60 - 5 = 55, and
    // the seam must not be removed with the gap.
    add(makeStraightSeam({50, 60}, {99.96f, 0.04f}, 0), "Seam Line");
    start("FilletRadiusCommand", "radius", 5);
    tap({{50, 0}, {100, 30}});
    EXPECT_EQ(lengths(), "7.85 55 95 SeamLine");
}

TEST_F(CornerTest, ASizeOfNothingIsRefusedAtTheFirstTap)
{
    addRectangle();
    for (const auto &[type, setting, text] :
         {std::tuple("FilletRadiusCommand", "radius", "Command_Error_InvalidRadius"),
          {"FilletChamferCommand", "offset", "Command_Error_InvalidOffset"},
          {"OffsetElementCommand", "offset", "OffsetCommand_Error"},
          {"OffsetEdgeCommand", "offset", "OffsetCommand_Error"},
          {"OffsetPointCommand", "offset", "OffsetCommand_Error"}}) {
        start(type, setting, 0);
        // A single tap is enough: the size is checked before a side is taken, so the message
        // appears at once and nothing stays selected.
        tap({{98, 0}});
        EXPECT_EQ(told(), textOf(text)) << type;
        EXPECT_TRUE(command()->selectedElements().isEmpty()) << type;
    }
}

} // namespace
