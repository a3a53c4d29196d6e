/*
 * Drives the notch, bump-out, backsplash and scribe line commands by taps on a page and compares
 * the lines that result. A test draws its edges, starts a command with its settings and taps the
 * picks in the order the command asks for them. The lines left afterwards are held against
 * expected segments, without regard to direction. Refusals are read from the messages shown, and
 * several tests check that earlier picks outlast them. Where undo is tested, the page is compared
 * byte for byte before the command, after undo and after redo.
 */
#include "core/Geometry.h"
#include "core/Segment.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/DisplayList.h"
#include "session/OpenJob.h"

#include <QTest>

using namespace vardel;

namespace {

// A piece 200 by 60 whose front along y = 0 consists of two lines that meet at 80, so a command
// has to follow the edge across a joint.
constexpr Point kPieceWithTwoFronts[] = {{0, 0}, {80, 0}, {200, 0}, {200, 60}, {0, 60}};

// Taps on a page as the user does, and looks at its lines.
class EdgeWorkTest : public testing::Test
{
protected:
    EdgeWorkTest()
    {
        open.job().edgeStyleSet = std::make_shared<EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
        open.job().showDrawing(open.job().createBlankDrawing());
    }
    DrawingContext &page() const { return open.page(); }
    std::shared_ptr<DesignCommand> command() const { return open.session->commands.current(); }
    int style(const char *name) const { return open.job().edgeStyleSet->findByName(name)->styleId; }

    ElementPtr draw(Point start, Point end, const char *edgeStyle = "Unfinished")
    {
        const auto line = std::make_shared<LineElement>(start, end);
        line->edgeStyle = style(edgeStyle);
        page().entity.addElement(line);
        page().entity.finalizeForRendering();
        page().geometryChanged();
        return line;
    }
    void drawPiece(std::span<const Point> corners, const char *edgeStyle = "Unfinished")
    {
        for (size_t i = 0; i < corners.size(); ++i)
            draw(corners[i], corners[(i + 1) % corners.size()], edgeStyle);
    }
    void start(
        const char *type, const std::vector<std::pair<const char *, float>> &lengths = {}, int mode = -1)
    {
        open.start(type);
        // Lengths are set in the order given, so a later entry replaces an earlier one with the
        // same key. A test can append {"height", 0} to the usual values to override one of them.
        for (const auto &[key, value] : lengths)
            command()->setSetting(key, value);
        // A negative mode leaves the command's own choice alone. qstrcmp gives zero for equal
        // names, so the scribe line command gets "scribeLineMode" and any other type
        // "backsplashMode".
        if (mode >= 0)
            command()->setSetting(
                qstrcmp(type, "DrawScribeLineCommand") ? "backsplashMode" : "scribeLineMode", mode);
    }
    void tap(std::initializer_list<Point> points)
    {
        // Only a click is sent; a test that wants a preview first moves the pointer itself. The
        // wait matters because the next point may fall on an edge this one has just made.
        for (const Point point : points) {
            command()->onPagePointClicked(point);
            ASSERT_TRUE(QTest::qWaitFor([this] { return page().isAdorned(); }));
        }
    }

    ElementList live() const
    {
        // Deleted elements stay in the page's list, marked, and are left out here. The pointers
        // are shared with the page, so changing an element of the result changes the drawing.
        ElementList elements;
        for (const ElementPtr &element : page().entity.elements)
            if (!element->isDeleted)
                elements.push_back(element);
        return elements;
    }
    // Which of the lines are missing and which are there beside them. Directions do not count.
    std::string differenceTo(std::vector<Segment> expected) const
    {
        // An expected segment is erased once it is found, so a doubled line is reported as "also"
        // unless it is listed twice. What remains in the end is reported as "no". Arcs are not
        // compared.
        std::string result;
        const auto near = [](Point a, Point b) { return a.closeTo(b, 0.002); };
        for (const ElementPtr &line : live()) {
            if (line->type() != ElementType::Line)
                continue;
            const auto found = std::ranges::find_if(expected, [&](const Segment &each) {
                return (near(each.a, line->start()) && near(each.b, line->end()))
                    || (near(each.b, line->start()) && near(each.a, line->end()));
            });
            if (found == expected.end())
                result += "also " + Segment{line->start(), line->end()}.toString().toStdString() + "\n";
            else
                expected.erase(found);
        }
        for (const Segment &each : expected)
            result += "no " + each.toString().toStdString() + "\n";
        return result;
    }
    // Undoes the last command, does it again, and compares with what was there to the last digit.
    void expectExactUndo(const std::vector<QByteArray> &before)
    {
        // Equality is exact here, where differenceTo allows 0.002. The command must have made a
        // single undo step, and it is left done at the end.
        const auto after = backup(live());
        ASSERT_TRUE(page().undoRedo.undo());
        EXPECT_EQ(backup(live()), before);
        ASSERT_TRUE(page().undoRedo.redo());
        EXPECT_EQ(backup(live()), after);
    }
    // Drawing through this fixture adds no undo step, so a possible undo means that a command has
    // changed the page.
    bool isDone() const { return page().undoRedo.canUndo(); }
    std::string refusal()
    {
        // Reading empties the list, so the next call reports only later messages. An empty result
        // means that nothing was refused since the last call.
        const QStringList popups = std::exchange(open.designer.popups, {});
        return popups.isEmpty() ? "" : popups.last().toStdString();
    }

    OpenJob open;
};

TEST_F(EdgeWorkTest, ANotchIsAddedOrCutOutAtTheCorner)
{
    // far and near are the ends of the second line; without near it ends at {100, 0}. side is the
    // last tap: beyond the corner the notch is added, before it the notch is cut out.
    struct {
        Point far, side;
        std::vector<Segment> expected;
        Point near{100, 0};
    } const cases[]
        = {{{100, 60},
            {130, 30},
            {{{0, 0}, {105, 0}}, {{105, 0}, {105, 20}}, {{105, 20}, {100, 20}}, {{100, 20}, {100, 60}}}},
           {{100, 60},
            {50, 30},
            {{{0, 0}, {95, 0}}, {{95, 0}, {95, 20}}, {{95, 20}, {100, 20}}, {{100, 20}, {100, 60}}}},
           // Not quite at a right angle: the notch still runs beside the second line.
           {{106, 60},
            {50, 30},
            {{{0, 0}, {95, 0}},
             {{95, 0}, {96.990f, 19.901f}},
             {{96.990f, 19.901f}, {101.990f, 19.901f}},
             {{101.990f, 19.901f}, {106, 60}}}},
           // Measuring began and ended there.
           {{100.2f, 60},
            {50, 30},
            {{{0, 0}, {95.2f, 0}},
             {{95.2f, 0}, {95.2f, 20}},
             {{95.2f, 20}, {100.2f, 20}},
             {{100.2f, 20}, {100.2f, 60}}},
            {100.2f, 0.4f}}};
    for (const auto &[far, side, expected, near] : cases) {
        page().entity.elements.clear();
        draw({0, 0}, {100, 0});
        // In the slanted case 20 along this line from the corner is 100 + 20 * 6 / 60.299 =
        // 101.990 and 20 * 60 / 60.299 = 19.901; 5 less in x gives 96.990. In the last case the
        // corner is where the two lines would meet, at 100.2,0.
        draw(far, near);
        const auto before = backup(live());
        start("DrawNotchCommand", {{"depth", 5.f}, {"offset", 20.f}});
        tap({{40, 0}, {100, 30}});
        command()->onPointerMove(side, {});
        DisplayList shown;
        command()->preview(shown);
        EXPECT_EQ(shown.labels.size(), 2u) << "its two new sides, with their lengths";
        tap({side});
        EXPECT_EQ(differenceTo(expected), "");
        expectExactUndo(before);
    }
}

TEST_F(EdgeWorkTest, ANotchNeedsTwoLinesThatLeaveRoomForIt)
{
    draw({0, 0}, {100, 0});
    draw({100, 0}, {100, 60});
    draw({0, 100}, {100, 100});
    draw({100, 0}, {160, 0}, "Seam Line");
    start("DrawNotchCommand", {{"depth", 5.f}, {"offset", 70.f}});
    tap({{40, 0}, {50, 100}});
    EXPECT_NE(refusal(), "");
    tap({{150, 0}});
    EXPECT_NE(refusal(), "");
    EXPECT_EQ(command()->currentStep(), 2) << "the first line is kept";
    tap({{100, 40}, {130, 30}});
    EXPECT_NE(refusal(), "") << "longer than the second line";
    // Both lines stay picked through the refusal and the new setting, so one tap for the side
    // finishes the notch.
    command()->setSetting("offset", 20.f);
    tap({{50, 30}});
    EXPECT_TRUE(isDone());
    EXPECT_EQ(live().size(), 6u);
}

TEST_F(EdgeWorkTest, PicksOnLinesThatAreGoneAreDropped)
{
    draw({0, 0}, {100, 0});
    draw({100, 0}, {100, 60});
    start("DrawNotchCommand", {{"depth", 5.f}, {"offset", 20.f}});
    tap({{40, 0}, {100, 30}, {130, 30}});
    // This picks the notch's new side, from {105, 0} to {105, 20}, as the first line of another
    // notch. Undo removes that side, so the next tap must lead to step 2 again, not 3.
    tap({{105, 10}});
    EXPECT_EQ(command()->currentStep(), 2);
    page().undoRedo.undo();
    tap({{100, 30}});
    EXPECT_EQ(command()->currentStep(), 2) << "the first line again";
}

TEST_F(EdgeWorkTest, ABumpOutTakesThePlaceOfTheEdgeBetweenTwoPoints)
{
    // front lists what is left of the front once the bump-out is in; the other three sides are
    // added in the loop. The arc is not looked at here, since differenceTo skips it.
    struct {
        std::vector<Point> corners;
        Point first, second;
        std::vector<Segment> front;
    } const cases[]
        = {{{{0, 0}, {80, 0}, {200, 0}}, {40, 0}, {140, 0}, {{{0, 0}, {40, 0}}, {{140, 0}, {200, 0}}}},
           {{{0, 0}, {80, 0}, {200, 0}}, {140, 0}, {40, 0}, {{{0, 0}, {40, 0}}, {{140, 0}, {200, 0}}}},
           // From end to end of a line nothing is left of it.
           {{{0, 0}, {80, 0}, {200, 0}}, {0, 0}, {80, 0}, {{{80, 0}, {200, 0}}}},
           // A line between goes, a short one beside the bump-out stays.
           {{{0, 0}, {79, 0}, {80, 0}, {120, 0}, {200, 0}},
            {80, 0},
            {160, 0},
            {{{0, 0}, {79, 0}}, {{79, 0}, {80, 0}}, {{160, 0}, {200, 0}}}}};
    for (const auto &[corners, first, second, front] : cases) {
        page().entity.elements.clear();
        std::vector<Point> piece = corners;
        piece.insert(piece.end(), {{200, 60}, {0, 60}});
        drawPiece(piece);
        const auto before = backup(live());
        start("DrawBumpoutCommand", {{"size", 10.16f}});
        tap({first, second, {90, -30}});
        std::vector<Segment> expected = front;
        expected.insert(expected.end(), {{{200, 0}, {200, 60}}, {{200, 60}, {0, 60}}, {{0, 60}, {0, 0}}});
        EXPECT_EQ(differenceTo(expected), "");
        expectExactUndo(before);
    }
}

TEST_F(EdgeWorkTest, ABumpOutBendsByItsSizeTowardTheTap)
{
    drawPiece(kPieceWithTwoFronts);
    start("DrawBumpoutCommand", {{"size", 10.16f}});
    tap({{40, 0}, {100, 60}});
    EXPECT_NE(refusal(), "") << "on another edge";
    tap({{40, 0}});
    EXPECT_NE(refusal(), "") << "the same point";
    tap({{140, 0}, {90, -30}});
    const ElementList elements = live();
    const auto arc = std::ranges::find(elements, ElementType::Arc, &Element::type);
    ASSERT_NE(arc, elements.end());
    // For a chord of 100 and a rise of 10.16 the radius is (50² + 10.16²) / (2 * 10.16) =
    // 128.1115. The middle of the arc lies beside the middle of the chord, x = 90, on the tapped
    // side.
    EXPECT_NEAR(as<ArcElement>(*arc)->radius(), 128.1115, 0.001);
    EXPECT_NEAR((*arc)->mid().distance({90, -10.16f}), 0, 0.001);
}

TEST_F(EdgeWorkTest, ABumpOutBeginsAtACornerThatDoesNotQuiteTouch)
{
    draw({0, 0}, {100, 0});
    // The tap at {0, 1} lies on this line, while the bump-out has to run along the other one, so
    // the corner must be recognised across the gap of 0.05.
    draw({0, 0.05f}, {0, 60});
    start("DrawBumpoutCommand", {{"size", 5.f}});
    tap({{0, 1}, {100, 0}, {50, 30}});
    EXPECT_EQ(refusal(), "");
    EXPECT_TRUE(isDone());
}

TEST_F(EdgeWorkTest, ABumpOutBeginsWhereARoundCornerEnds)
{
    draw({10, 0}, {100, 0});
    // From pi to 3/2 pi this runs from {0, 10} to {10, 0}, where the straight line begins. The tap
    // at {9, 0} is 1 away from that joint.
    const auto corner = std::make_shared<ArcElement>(Point{10, 10}, 10, float(geometry::kPi), 4.712389f);
    page().entity.addElement(corner);
    page().geometryChanged();
    start("DrawBumpoutCommand", {{"size", 5.f}});
    tap({{9, 0}, {100, 0}, {50, 30}});
    EXPECT_EQ(refusal(), "");
    EXPECT_TRUE(isDone());
}

TEST_F(EdgeWorkTest, ABumpOutOnASinkBelongsToTheSink)
{
    const auto sink = std::make_shared<DropInElement>();
    const Point corners[] = {{50, 20}, {100, 20}, {100, 50}, {50, 50}};
    for (size_t i = 0; i < 4; ++i) {
        sink->elements()->push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
        sink->elements()->back()->edgeStyle = style("Unfinished");
    }
    sink->finalizeDropInCreation();
    page().entity.addElement(sink);
    page().entity.finalizeForRendering();
    page().geometryChanged();
    start("DrawBumpoutCommand", {{"size", 5.f}});
    tap({{50, 20}, {75, 20}, {60, 0}});
    EXPECT_TRUE(isDone());
    EXPECT_EQ(live().size(), 1u);
    // The side tapped is cut back to begin at 75 and the arc joins it in the sink's own list, so 4
    // become 5, while the page still holds the sink alone.
    EXPECT_EQ(sink->elements()->size(), 5u);
}

TEST_F(EdgeWorkTest, ABacksplashLiesBesideTheWholeEdgeOrTheWayBetweenTwoPoints)
{
    drawPiece(kPieceWithTwoFronts);
    std::vector<Segment> piece;
    for (const ElementPtr &line : live())
        piece.push_back({line->start(), line->end()});
    // left and right are the ends along x. near and far are the two long sides, 10 and 10 + 15
    // from the edge, negative outside the piece. In mode 1 one tap takes the whole edge, across
    // the joint at 80; in mode 0 two points and a side are tapped.
    struct {
        int mode;
        std::vector<Point> taps;
        float left, right, near, far;
    } const cases[]
        = {{1, {{40, -2}}, 0, 200, -10, -25},
           {1, {{40, 2}}, 0, 200, 10, 25},
           {0, {{40, 0}, {80, 0}, {60, -40}}, 40, 80, -10, -25}};
    for (const auto &[mode, taps, left, right, near, far] : cases) {
        const auto before = backup(live());
        start("DrawBacksplashCommand", {{"offset", 10.f}, {"height", 15.f}}, mode);
        for (const Point point : taps)
            tap({point});
        std::vector<Segment> expected = piece;
        expected.insert(
            expected.end(),
            {{{left, far}, {right, far}},
             {{right, far}, {right, near}},
             {{right, near}, {left, near}},
             {{left, near}, {left, far}}});
        EXPECT_EQ(differenceTo(expected), "");
        for (const Point point : taps)
            tap({point});
        EXPECT_NE(refusal(), "") << "the same again";
        expectExactUndo(before);
        // expectExactUndo leaves the backsplash done, so it has to go before the next case, which
        // starts from the bare piece.
        page().undoRedo.undo();
    }
}

TEST_F(EdgeWorkTest, ABacksplashTappedOnTheEdgeStandsBesideTheStone)
{
    drawPiece(kPieceWithTwoFronts);
    // With a finger 3 wide, a tap 2 inside the edge counts as on the edge and the backsplash goes
    // outside. In the test before, which leaves the width alone, the same tap puts it inside.
    open.designer.fingerWidthOnPage = 3;
    start("DrawBacksplashCommand", {{"offset", 10.f}, {"height", 15.f}}, 1);
    tap({{40, 2}});
    EXPECT_NEAR(page().entity.boundingBox().top, -25, 0.01);
}

TEST_F(EdgeWorkTest, ABacksplashTappedAtAHollowWallStandsBesideTheStoneBeforeIt)
{
    open.designer.fingerWidthOnPage = 3;
    // The wall bows away from the stone, up to 3 behind its edge at y = 0. At x = 80 it lies at
    // -2.4, so the tap at -2 falls between wall and stone.
    const Point wall[] = {{0, 0}, {100, -3}, {200, 0}};
    for (const auto &[hasStone, isMeasuredBack] :
         {std::pair(true, false), {true, true}, {false, false}, {false, true}}) {
        page().entity.elements.clear();
        if (hasStone)
            drawPiece(kPieceWithTwoFronts);
        for (const int i : {0, 1})
            draw(wall[i + isMeasuredBack], wall[i + !isMeasuredBack], "Default");
        start("DrawBacksplashCommand", {{"offset", 10.f}, {"height", 15.f}}, 1);
        tap({{80, -2}}); // a little on the side of the stone
        const Rect &box = page().entity.boundingBox();
        // With a stone the far side lies 10 + 15 outside its edge at y = 0, not behind the hollow
        // of the wall. Without one the backsplash goes to the tapped side, down to 25.
        EXPECT_NEAR(hasStone ? box.top : box.bottom, hasStone ? -25 : 25, 0.01);
    }
}

TEST_F(EdgeWorkTest, ABacksplashTappedAtACenterlineLiesBesideTheWall)
{
    drawPiece(kPieceWithTwoFronts);
    // The mark runs across the piece and sticks out 0.5 behind it. A tap near its end must still
    // find the edge at y = 60, so the page then reaches 60 + 10 + 15 = 85.
    const auto mark = std::make_shared<DropInElement>();
    mark->elements()->push_back(std::make_shared<LineElement>(Point(90, 60.5f), Point(90, 0)));
    mark->finalizeDropInCreation();
    mark->initialOriginSnapPoint = {90, 60.5f};
    page().entity.addElement(mark);
    page().geometryChanged();
    start("DrawBacksplashCommand", {{"offset", 10.f}, {"height", 15.f}}, 1);
    tap({{90.2f, 62}});
    EXPECT_TRUE(page().entity.boundingBox().equals({0, 0, 85, 200}));
    const auto walls = std::make_shared<DropInElement>();
    walls->elements()->push_back(std::make_shared<LineElement>(Point(0, 120), Point(300, 120)));
    walls->elements()->push_back(std::make_shared<LineElement>(Point(300, 120), Point(300, 0)));
    walls->finalizeDropInCreation();
    page().entity.addElement(walls);
    page().geometryChanged();
    tap({{150, 121}});
    EXPECT_TRUE(page().entity.boundingBox().equals({0, 0, 145, 300})) << "at a wall that was grouped";
}

TEST_F(EdgeWorkTest, ABacksplashNeedsASizeAndAnEdgeWithoutFinish)
{
    drawPiece(kPieceWithTwoFronts, "Eased And Polished");
    start("DrawBacksplashCommand", {{"offset", 10.f}, {"height", 15.f}}, 1);
    tap({{40, -2}});
    EXPECT_NE(refusal(), "");
    for (const char *length : {"height", "offset"}) {
        start("DrawBacksplashCommand", {{"offset", 10.f}, {"height", 15.f}, {length, 0.f}}, 0);
        tap({{40, 0}, {80, 0}, {60, -40}});
        EXPECT_NE(refusal(), "") << length;
        EXPECT_EQ(command()->currentStep(), 3) << "the points are kept";
    }
    // Unlike the notch, which keeps its lines, a backsplash drops its picks when a length is set
    // and is back at step 1.
    command()->setSetting("offset", 5.f);
    EXPECT_EQ(command()->currentStep(), 1);
    EXPECT_FALSE(isDone());
}

// Modes of scribe lines
enum { Straight, OnLines, OnEdge };

TEST_F(EdgeWorkTest, ScribedLinesMoveBetweenTipsThatStay)
{
    // Moved lines lie d beside the old ones, and a stub of length o stays at each tip. On the
    // slanted line, with direction 0.6, 0.8, the stub begins at 130 - 0.6 * 2.54 = 128.476 and 40
    // - 0.8 * 2.54 = 37.968; d to the side of that is 127.968, 38.349.
    constexpr float d = 0.635f, o = 2.54f;
    struct {
        const char *name;
        int mode;
        std::vector<Point> corners; // of an open chain, or of a piece
        bool isPiece;
        // With OnLines these are the lines, the two tips and then the side for the outer lines.
        // With OnEdge they are one point on the edge and the two tips, then a side only where
        // there is no piece.
        std::vector<Point> taps;
        std::vector<Segment> expected; // beside what was not picked
        // Counts the sides, from the first one on, that the command replaces. The later ones must
        // stay as drawn and are added to the expected lines in the loop.
        size_t picked;
    } const cases[]
        = {{"two lines at an angle",
            OnLines,
            {{0, 0}, {100, 0}, {130, 40}},
            false,
            {{40, 0}, {115, 20}, {0, 0}, {130, 40}, {50, 30}, {60, 30}},
            {{{0, 0}, {o, 0}},
             {{o, 0}, {o, d}},
             {{o, d}, {99.6825f, d}},
             {{99.6825f, d}, {127.968f, 38.349f}},
             {{127.968f, 38.349f}, {128.476f, 37.968f}},
             {{128.476f, 37.968f}, {130, 40}}},
            2},
           {"a line in the middle follows the others, also outward",
            OnLines,
            {{0, 60}, {0, 0}, {100, 0}, {100, 60}},
            false,
            {{0, 30}, {50, 0}, {100, 30}, {0, 60}, {100, 60}, {-20, 30}, {120, 30}},
            {{{0, 60}, {0, 60 - o}},
             {{0, 60 - o}, {-d, 60 - o}},
             {{-d, 60 - o}, {-d, -d}},
             {{-d, -d}, {100 + d, -d}},
             {{100 + d, -d}, {100 + d, 60 - o}},
             {{100 + d, 60 - o}, {100, 60 - o}},
             {{100, 60 - o}, {100, 60}}},
            3},
           {"one line with both tips",
            OnLines,
            {{0, 0}, {100, 0}},
            false,
            {{40, 0}, {100, 0}, {50, 0}, {50, 30}},
            {{{0, 0}, {50 + o, 0}},
             {{50 + o, 0}, {50 + o, d}},
             {{50 + o, d}, {100 - o, d}},
             {{100 - o, d}, {100 - o, 0}},
             {{100 - o, 0}, {100, 0}}},
            1},
           {"a line farther along the edge takes the one before it along",
            OnLines,
            {{0, 0}, {30, 0}, {60, 0}, {100, 0}, {100, 60}, {0, 60}},
            true,
            {{15, 0}, {80, 0}, {0, 0}, {100, 0}, {50, 30}, {50, 30}},
            {{{0, 0}, {o, 0}},
             {{o, 0}, {o, d}},
             {{o, d}, {30, d}},
             {{30, d}, {60, d}},
             {{60, d}, {100 - o, d}},
             {{100 - o, d}, {100 - o, 0}},
             {{100 - o, 0}, {100, 0}}},
            3},
           {"an edge on no piece, where the side is asked for",
            OnEdge,
            {{0, 0}, {50, 0}, {100, 0}},
            false,
            {{20, 0}, {0, 0}, {100, 0}, {50, -30}},
            {{{0, 0}, {o, 0}},
             {{o, 0}, {o, -d}},
             {{o, -d}, {50, -d}},
             {{50, -d}, {100 - o, -d}},
             {{100 - o, -d}, {100 - o, 0}},
             {{100 - o, 0}, {100, 0}}},
            2},
           {"an edge of two lines",
            OnEdge,
            {{0, 0}, {50, 0}, {100, 0}, {100, 60}, {0, 60}},
            true,
            {{20, 0}, {0, 0}, {100, 0}},
            {{{0, 0}, {o, 0}},
             {{o, 0}, {o, d}},
             {{o, d}, {50, d}},
             {{50, d}, {100 - o, d}},
             {{100 - o, d}, {100 - o, 0}},
             {{100 - o, 0}, {100, 0}}},
            2}};
    for (const auto &[name, mode, corners, isPiece, taps, expected, picked] : cases) {
        SCOPED_TRACE(name);
        page().entity.elements.clear();
        std::vector<Segment> lines = expected;
        // An open chain has one line fewer than it has corners; a piece also gets the one that
        // closes it.
        for (size_t i = 0; i + !isPiece < corners.size(); ++i) {
            const Segment line{corners[i], corners[(i + 1) % corners.size()]};
            draw(line.a, line.b);
            if (i >= picked)
                lines.push_back(line);
        }
        const auto before = backup(live());
        start("DrawScribeLineCommand", {{"depth", d}, {"offset", o}}, mode);
        for (const Point point : taps) {
            command()->onPointerMove(point, {});
            // Once the command waits for a point on the page, moving the pointer must already show
            // as many lines as expected lists. At other steps nothing is highlighted.
            const bool isLast = command()->requiredCommandInput() == DesignCommandInputTypes::PagePoint;
            EXPECT_EQ(command()->highlightedElements().size(), isLast ? expected.size() : 0) << "the preview";
            tap({point});
        }
        EXPECT_EQ(refusal(), "");
        EXPECT_EQ(differenceTo(lines), "");
        expectExactUndo(before);
    }
}

TEST_F(EdgeWorkTest, ScribingOverASeamLeadsIntoThePiece)
{
    for (const float wall : {0.f, 60.f}) {
        page().entity.elements.clear();
        drawPiece(kPieceWithTwoFronts);
        start("DrawSeamLineCommand");
        tap({{80, 0}, {100, 60}});
        start("DrawScribeLineCommand", {{"depth", 0.635f}, {"offset", 2.54f}}, OnEdge);
        tap({{20, wall}, {0, wall}, {200, wall}});
        // The seam divides the far side, which makes six sides and the seam itself. Scribing adds
        // a step and a stub at both tips: 7 + 4 = 11. A height above 60 would mean that something
        // moved outward.
        EXPECT_EQ(live().size(), 11u);
        EXPECT_NEAR(page().entity.boundingBox().height(), 60, 0.001);
    }
}

TEST_F(EdgeWorkTest, ScribingKeepsThePicksWhenATapDoesNotFit)
{
    draw({0, 0}, {100, 0});
    draw({100, 0}, {130, 40});
    // Being 3 long, this line has room for the offset of 2.54 from a tip at its end, but not from
    // one at 41.5, which leaves 1.5.
    draw({130, 40}, {130, 43});
    draw({0, 100}, {100, 100});
    start("DrawScribeLineCommand", {{"depth", 0.635f}, {"offset", 2.54f}}, OnLines);
    tap({{40, 0}, {50, 100}});
    EXPECT_NE(refusal(), "") << "not connected";
    tap({{115, 20}, {130, 41.5f}, {100, 0}});
    EXPECT_NE(refusal(), "") << "a tip in the middle of the chain";
    tap({{0, 0}, {130, 43}});
    EXPECT_EQ(refusal(), "");
    EXPECT_EQ(command()->currentStep(), 5);
    command()->undoLastStep();
    EXPECT_EQ(command()->currentStep(), 3) << "the first tip is kept";
    tap({{130, 41.5f}});
    EXPECT_NE(refusal(), "") << "the last line is too short";
    // The two steps taken back are the first tip and the third line, so two lines stay selected.
    // Setting a new depth then drops those as well.
    command()->undoLastStep();
    command()->undoLastStep();
    EXPECT_EQ(command()->selectedElements().size(), 2);
    command()->setSetting("depth", 1.f);
    EXPECT_FALSE(command()->canUndoLastStep());
    EXPECT_FALSE(isDone());
}

TEST_F(EdgeWorkTest, AStraightScribeLineRunsThroughTheHighPointOfItsEdge)
{
    constexpr Point corners[] = {{0, 0}, {80, 0.8f}, {200, 0}, {200, 60}, {0, 60}};
    drawPiece(corners);
    const auto before = backup(live());
    start("DrawScribeLineCommand", {{"maxDepth", 0.7f}, {"taperLength", 5.08f}}, Straight);
    tap({{40, 0}});
    EXPECT_NE(refusal(), "") << "deeper than allowed";
    EXPECT_FALSE(command()->enableDoneButton());
    command()->setSetting("maxDepth", 2.54f);
    command()->setSetting("taperLength", 101.f);
    tap({{40, 0}});
    EXPECT_NE(refusal(), "") << "tapers longer than half the edge";
    command()->setSetting("taperLength", 5.08f);
    const auto shown = [this] { return command()->highlightedElements().size(); };
    command()->onPointerMove({40, 0}, {});
    EXPECT_EQ(shown(), 3) << "the line between its tapers";
    command()->onPointerCancel();
    EXPECT_EQ(shown(), 0);
    tap({{40, 0}});
    EXPECT_EQ(shown(), 3) << "also for a finger";
    EXPECT_EQ(refusal(), "");
    command()->done();
    // A taper is 5.08 long along its slant, so it takes sqrt(5.08² - 0.8²) = 5.0166 of the edge,
    // and the line between runs from there to 200 - 5.0166 = 194.9834. The five sides of the piece
    // stay.
    EXPECT_EQ(
        differenceTo(
            {{{0, 0}, {80, 0.8f}},
             {{80, 0.8f}, {200, 0}},
             {{200, 0}, {200, 60}},
             {{200, 60}, {0, 60}},
             {{0, 60}, {0, 0}},
             {{5.0166f, 0.8f}, {194.9834f, 0.8f}},
             {{0, 0}, {5.0166f, 0.8f}},
             {{194.9834f, 0.8f}, {200, 0}}}),
        "");
    const ElementList lines = live();
    const int reference = open.job().edgeStyleSet->getReferenceEdgeStyle().styleId;
    EXPECT_EQ(std::ranges::count(lines, reference, &Element::edgeStyle), 2);
    expectExactUndo(before);
}

TEST_F(EdgeWorkTest, StraightScribeLinesMeetWhateverTheOrderOfTheirEdges)
{
    // Front, back and left side each bulge 1 into the piece, so their lines lie at y = 1, y = 59
    // and x = 1. Neighbours must end where they cross, at {1, 1} and {1, 59}, whichever was tapped
    // first.
    constexpr Point corners[] = {{0, 0}, {50, 1}, {100, 0}, {100, 60}, {50, 59}, {0, 60}, {1, 30}};
    const std::vector<Point> orders[] = {{{25, 0}, {0, 15}, {25, 60}}, {{0, 15}, {25, 60}, {25, 0}}};
    for (const auto &taps : orders) {
        page().entity.elements.clear();
        drawPiece(corners);
        // The last line drawn now ends 0.4 short of the first corner. It is changed after
        // drawPiece, so the page has to be told before the command looks at it.
        live().back()->setEnd({0, 0.4f}); // measuring began and ended there
        page().geometryChanged();
        start("DrawScribeLineCommand", {{"maxDepth", 2.54f}, {"taperLength", 0.f}}, Straight);
        for (const Point point : taps)
            tap({point});
        tap({taps[0]});
        EXPECT_NE(refusal(), "") << "the same edge again";
        command()->done();
        std::vector<Segment> expected{{{100, 1}, {1, 1}}, {{1, 1}, {1, 59}}, {{1, 59}, {100, 59}}};
        for (size_t i = 0; i < std::size(corners); ++i)
            expected.push_back({corners[i], corners[(i + 1) % std::size(corners)]});
        expected.back().b = {0, 0.4f};
        EXPECT_EQ(differenceTo(expected), "");
    }
}

TEST_F(EdgeWorkTest, WallsWithoutAPieceAreScribedTowardTheTappedSide)
{
    // An open run of four walls: left, front, right and a ledge beyond {200, 60}. Their farthest
    // points toward the tapped side are 1, 0.5, 199 and 61, which place the expected lines; the
    // hollow at {80, -1} has no effect.
    Points way{{0, 60},  {1, 30},   {0, 0},    {80, -1},  {140, 0.5f},
               {200, 0}, {199, 30}, {200, 60}, {230, 61}, {260, 60}};
    std::vector<Segment> expected{
        {{1, 60}, {1, 0.5f}},
        {{1, 0.5f}, {199, 0.5f}},
        {{199, 0.5f}, {199, 61}},
        {{199, 61}, {260, 61}},
        {{0, 0}, {200, 0}}};
    for (size_t i = 1; i < way.size(); ++i)
        expected.push_back({way[i - 1], way[i]});
    for (const char *direction : {"counterclockwise", "clockwise"}) {
        SCOPED_TRACE(direction);
        page().entity.elements.clear();
        for (size_t i = 1; i < way.size(); ++i)
            draw(way[i - 1], way[i]);
        draw({0, 0}, {200, 0}, "Default");
        start("DrawScribeLineCommand", {{"maxDepth", 2.54f}, {"taperLength", 0.f}}, Straight);
        tap({{70, -0.9f}, {0, 15}});
        EXPECT_NE(refusal(), "") << "a wall is no side";
        command()->done();
        EXPECT_EQ(command()->currentStep(), 2) << "the side is needed first";
        tap({{100, 30}});
        command()->undoLastStep();
        EXPECT_FALSE(command()->enableDoneButton());
        command()->onPointerMove({100, 30}, {});
        EXPECT_EQ(command()->highlightedElements().size(), 1);
        open.designer.fingerWidthOnPage = 2; // zoomed in, one taps nearer to the wall
        // The side is given once, by the first of these taps. The three after it choose the other
        // walls, which take the side over along the run.
        tap({{100, 2}, {200, 15}, {0, 15}, {245, 60.5f}});
        EXPECT_EQ(refusal(), "");
        command()->done();
        EXPECT_EQ(differenceTo(expected), "");
        // The second round draws the same walls from the other end, while expected stays, since
        // the result must not depend on the direction.
        std::ranges::reverse(way);
    }
}

TEST_F(EdgeWorkTest, AStraightScribeLineTapersToWhereARoundCornerBegins)
{
    std::vector<Segment> lines{
        {{0, 0}, {80, 0.8f}},
        {{80, 0.8f}, {190, 0}},
        {{200, 10}, {200, 60}},
        {{200, 60}, {0, 60}},
        {{0, 60}, {0, 0}}};
    for (const Segment &side : lines)
        draw(side.a, side.b);
    // This quarter circle joins {190, 0} to {200, 10}. The front therefore ends at 190, and its
    // right taper starts at 190 - 5.0166 = 184.9834.
    page().entity.addElement(
        std::make_shared<ArcElement>(Point{190, 10}, 10, 4.712389f, float(geometry::kTwoPi)));
    page().geometryChanged();
    start("DrawScribeLineCommand", {{"maxDepth", 2.54f}, {"taperLength", 5.08f}}, Straight);
    tap({{40, 0}});
    command()->done();
    lines.insert(
        lines.end(),
        {{{0, 0}, {5.0166f, 0.8f}}, {{5.0166f, 0.8f}, {184.9834f, 0.8f}}, {{184.9834f, 0.8f}, {190, 0}}});
    EXPECT_EQ(differenceTo(lines), "");
}

} // namespace
