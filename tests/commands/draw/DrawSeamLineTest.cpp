/*
 * Exercises the seam line command through taps on small outlines and checks the seam's parts, the
 * divided sides and the messages shown. A typical test draws closed outlines, starts the command
 * in one mode and taps twice, first for the beginning and then for the target. Results are
 * compared as text made of coordinates rounded to two decimals, in the order of the element list,
 * so direction and order count. Edges are found with a delay, so the helpers that draw and tap
 * wait for them before they return.
 */
#include "commands/draw/DrawSeamLineCommand.h"

#include "core/TextOf.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/OpenJob.h"

#include <QTest>

using namespace vardel;

namespace {

class DrawSeamLineTest : public testing::Test
{
protected:
    DrawSeamLineTest() { open.job().showDrawing(open.job().createBlankDrawing()); }

    // The modulo joins the last corner back to the first, so sides[i] begins at corners[i]. Tests
    // rely on this when they move or replace a side by its index.
    static ElementList outline(const Points &corners)
    {
        ElementList sides;
        for (size_t i = 0; i < corners.size(); ++i) {
            sides.push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % corners.size()]));
            sides.back()->edgeStyle = 2;
        }
        return sides;
    }
    void draw(const ElementList &elements)
    {
        for (const ElementPtr &element : elements)
            open.page().entity.addElement(element);
        open.page().entity.finalizeForRendering();
        open.page().geometryChanged();
        waitForEdges();
    }
    // A failed ASSERT returns from this helper alone; the calling test runs on after a timeout.
    void waitForEdges()
    {
        ASSERT_TRUE(QTest::qWaitFor([this] { return open.page().isAdorned(); }));
    }
    void start(SeamLineMode mode) { open.start("DrawSeamLineCommand")->setSetting("seamLineMode", mode); }
    // Old messages are cleared first, so said() tells what this tap alone brought up. The move
    // comes before the click, as with a mouse.
    void tap(Point point)
    {
        open.designer.popups.clear();
        open.session->commands.current()->onPointerMove(point, {});
        open.session->commands.current()->onPagePointClicked(point);
        waitForEdges();
    }
    static std::string text(const ElementPtr &element)
    {
        // Adding 0.0 turns a negative zero into a plain one, so that -0.001 does not read as "-0".
        const auto number
            = [](float value) { return QString::number(std::round(value * 100) / 100 + 0.0).toStdString(); };
        const auto place = [&](Point p) { return number(p.x) + "," + number(p.y); };
        std::string result = place(element->start()) + "-" + place(element->end());
        if (const auto *arc = as<ArcElement>(element))
            result += "r" + number(arc->radius());
        return result + " ";
    }
    static std::string textOfAll(const ElementList &elements, ElementType type)
    {
        // Unknown stands for no filter here, so seam() gets arcs as well as lines. Deleted
        // elements stay in the list with a flag and have to be skipped.
        std::string result;
        for (const ElementPtr &element : elements)
            if (!element->isDeleted && (type == ElementType::Unknown || element->type() == type))
                result += text(element);
        return result;
    }
    std::string lines() { return textOfAll(open.page().entity.elements, ElementType::Line); }
    std::string seam() // its parts
    {
        for (const ElementPtr &element : open.page().entity.elements)
            if (element->type() == ElementType::SeamLine && !element->isDeleted)
                return textOfAll(*element->elements(), ElementType::Unknown);
        return "none";
    }
    std::string said() const
    {
        return open.designer.popups.join("; ").remove(textOf("DrawSeamLineCommand") + ": ").toStdString();
    }
    void drawFromInnerCornerBothWays() // of an L
    {
        // The targets are not where the seam arrives: for {0, 90} it ends at 0,60, straight across
        // from the corner.
        for (const auto &[target, expected] :
             {std::pair(Point{0, 90}, "60,60-0,60 "), std::pair(Point{90, 0}, "60,60-60,0 ")}) {
            start(SeamLineMode::StraightToEdge);
            tap({60, 60});
            tap(target);
            EXPECT_EQ(said(), "");
            EXPECT_EQ(seam(), expected);
            ASSERT_TRUE(open.page().undoRedo.undo());
            waitForEdges();
        }
    }

    OpenJob open;
    const ElementList counter = outline({{0, 0}, {200, 0}, {200, 60}, {0, 60}});
};

TEST_F(DrawSeamLineTest, RunsAcrossAndDividesBothSides)
{
    draw(counter);
    const std::string before = lines();
    start(SeamLineMode::StraightToEdge);
    // Both taps miss a little. {101, 1} becomes the middle of its side, 100,0, and {30, 59} merely
    // chooses the side across, which the seam reaches at 100,60.
    tap({101, 1});
    tap({30, 59});
    // A divided side keeps its place with its first half and the other half goes to the end of the
    // list: 200,60-0,60 becomes 200,60-100,60 in place and 100,60-0,60 at the end.
    const std::string after = "0,0-100,0 200,0-200,60 200,60-100,60 0,60-0,0 100,0-200,0 100,60-0,60 ";
    EXPECT_EQ(seam(), "100,0-100,60 ");
    EXPECT_EQ(lines(), after);
    tap({101, 1});
    tap({30, 59});
    EXPECT_EQ(said(), textOf("Command_Error_Repeated").toStdString());
    // One undo takes back the seam and both divisions, so the refused repeat must not have left a
    // step of its own.
    ASSERT_TRUE(open.page().undoRedo.undo());
    EXPECT_EQ(seam(), "none");
    EXPECT_EQ(lines(), before);
    ASSERT_TRUE(open.page().undoRedo.redo());
    EXPECT_EQ(seam(), "100,0-100,60 ");
    EXPECT_EQ(lines(), after);
}

TEST_F(DrawSeamLineTest, LeavesSidesWholeThatCrossRightBesideTheirEnds) // else a stub would stay there
{
    // Two pieces side by side whose sides end within 0.2 of the seam at x = 200. Dividing the
    // second one there would leave a stub from 199.8 to 200.
    draw(outline({{0, 0}, {200, -0.1f}, {200, 60.1f}, {0, 60}}));
    draw(outline({{199.8f, 0}, {350, 0}, {350, 60}, {199.8f, 60}}));
    const std::string before = lines();
    start(SeamLineMode::StraightToPoint);
    tap({200, 0});
    tap({200, 60});
    EXPECT_EQ(seam(), "200,0-200,60 ");
    EXPECT_EQ(lines(), before);
}

TEST_F(DrawSeamLineTest, AEuropeanOneHasARoundedCorner)
{
    // The seam leaves at 45 degrees, turns through an arc of radius 5.08 and runs on straight,
    // 2.25 beside its beginning: 0.76 from the slant and 5.08 * (1 - cos 45°) = 1.49 from the arc.
    // The arc is written in its own direction, which on the left runs back toward the beginning.
    const struct {
        SeamLineMode mode;
        const char *expected;
    } cases[] = {
        {SeamLineMode::EuropeanLeft, "100,0-99.24,0.76 97.75,4.35-99.24,0.76r5.08 97.75,4.35-97.75,60 "},
        {SeamLineMode::EuropeanRight,
         "100,0-100.76,0.76 100.76,0.76-102.25,4.35r5.08 102.25,4.35-102.25,60 "},
    };
    draw(counter);
    for (const auto &[mode, expected] : cases) {
        start(mode);
        tap({100, 0});
        tap({150, 60});
        EXPECT_EQ(seam(), expected);
        // The side across is divided where the seam arrives, at 97.75 or 102.25, not opposite the
        // beginning at 100.
        EXPECT_NE(
            lines().find(mode == SeamLineMode::EuropeanLeft ? "97.75,60" : "102.25,60"), std::string::npos);
        ASSERT_TRUE(open.page().undoRedo.undo());
        waitForEdges();
    }
}

// From the inner corner of an L it leaves the side that runs like the one tapped.
TEST_F(DrawSeamLineTest, FromACornerItCanGoBothWays)
{
    const ElementList sides = outline({{0, 0}, {200, 0}, {200, 60}, {60, 60}, {60, 200}, {0, 200}});
    sides[3]->setStart({60, 60.4f}); // as measured: it does not quite touch
    draw(sides);
    drawFromInnerCornerBothWays();
}

TEST_F(DrawSeamLineTest, ItDoesNotBeginAtTheSeamBeforeIt)
{
    open.job().edgeStyleSet = std::make_shared<EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
    draw(outline({{0, 0}, {305, 0}, {305, 64}, {66, 64}, {66, 240}, {0, 240}}));
    // The seam of the first round stays. The same taps must then find the same corner and be
    // refused as a repeat, rather than take the first seam for a new beginning.
    for (const char *key : {"", "Command_Error_Repeated"}) {
        start(SeamLineMode::EuropeanLeft);
        tap({67, 65});
        tap({100, 1});
        EXPECT_EQ(said(), textOf(key).toStdString());
    }
}

TEST_F(DrawSeamLineTest, ItLeavesTheCornerOfADiagonalTopWithWallsThatAreNotSquare)
{
    // Two walls lean by 4 in 200, and the turn by 45 degrees leaves no side along an axis. The
    // taps are turned as well, to stay on their sides.
    Points corners{{0, 0}, {200, 4}, {200, 60}, {60, 60}, {60, 200}, {-4, 200}};
    for (Point &corner : corners)
        corner = corner.rotated(M_PI_4);
    draw(outline(corners));
    for (const Point target : {Point(-2, 90), Point(90, 1.8f)}) {
        start(SeamLineMode::StraightToEdge);
        tap(Point(60, 60).rotated(M_PI_4));
        tap(target.rotated(M_PI_4));
        EXPECT_EQ(said(), "");
        ASSERT_TRUE(open.page().undoRedo.undo());
        waitForEdges();
    }
}

TEST_F(DrawSeamLineTest, ItRunsFromABowToTheSideAcross)
{
    const auto bow = std::make_shared<ArcElement>(Point{50, 0}, 50, -M_PI, 0);
    bow->edgeStyle = 2;
    ElementList shelf = outline({{100, 0}, {100, 60}, {0, 60}, {0, 0}});
    shelf.back() = bow;
    draw(shelf);
    start(SeamLineMode::StraightToEdge);
    tap({50, -50});
    tap({30, 60});
    EXPECT_EQ(seam(), "50,-50-50,60 ");
}

TEST_F(DrawSeamLineTest, ItLeavesTheInnerCornerBesideABowedFrontBothWays)
{
    // The ends meet the neighbouring sides: 381.477 * cos(0.18457) - 315 = 60, and 130 ± 381.477 *
    // sin(0.18457) gives 60 and 200.
    const auto bow = std::make_shared<ArcElement>(Point{-315, 130}, 381.477f, -0.18457f, 0.18457f);
    bow->edgeStyle = 2;
    ElementList sides = outline({{0, 0}, {200, 0}, {200, 60}, {60, 60}, {60, 200}, {0, 200}});
    sides[3] = bow;
    draw(sides);
    drawFromInnerCornerBothWays();
    start(SeamLineMode::StraightToEdge);
    tap({60, 200});
    tap({0, 90});
    EXPECT_NE(said(), "") << "a side leads there already";
}

TEST_F(DrawSeamLineTest, ATapThatCannotBeUsedIsExplainedAndChangesNothing)
{
    draw(counter);
    draw({std::make_shared<ArcElement>(Point{300, 0}, 20, 0, 2)});
    const std::string before = lines();
    const struct {
        SeamLineMode mode;
        Point target;
        const char *said;
    } cases[] = {
        {SeamLineMode::StraightToEdge, {20, 0}, "DrawSeamLineCommand_Error1"},
        {SeamLineMode::StraightToEdge, {0, 30}, "DrawSeamLineCommand_Error6"},
        {SeamLineMode::StraightToEdge, {310, 17}, "DrawSeamLineCommand_Error"},
        {SeamLineMode::StraightToPoint, {100, 0}, "DrawSeamLineCommand_SamePoint"},
    };
    for (const auto &[mode, target, key] : cases) {
        start(mode);
        tap({100, 0});
        tap(target);
        EXPECT_EQ(said(), textOf(key).toStdString());
        // One element still selected means that the beginning at 100,0 was kept, which the tap
        // after the loop relies on.
        EXPECT_EQ(open.session->commands.current()->selectedElements().size(), 1) << key;
        EXPECT_EQ(lines(), before) << key;
    }
    tap({200, 60}); // and goes on
    EXPECT_EQ(seam(), "100,0-200,60 ");

    // These settings are refused at the first tap, before there is a target. A length of 2 does
    // not go with a radius of 5, although neither is zero.
    for (const auto &[length, radius, key] :
         {std::tuple(0.f, 5.f, "DrawSeamLineCommand_Error3"),
          std::tuple(3.f, 0.f, "DrawSeamLineCommand_Error4"),
          std::tuple(2.f, 5.f, "DrawSeamLineCommand_Error5")}) {
        start(SeamLineMode::EuropeanLeft);
        open.session->commands.current()->setSetting("length", length);
        open.session->commands.current()->setSetting("radius", radius);
        tap({0, 0});
        EXPECT_EQ(said(), textOf(key).toStdString());
    }
}

TEST_F(DrawSeamLineTest, ARoundTopIsDivided)
{
    const auto top = std::make_shared<EllipseElement>(Point{0, 0}, 60);
    top->createArcElements();
    top->setEdgeStyle(2);
    draw({top});
    start(SeamLineMode::StraightToPoint);
    tap({1, 59});
    tap({1, -59});
    EXPECT_EQ(seam(), "0,60-0,-60 ");
    // Two polygons mean that the page now sees the circle as two pieces, not as one outline with a
    // line inside.
    EXPECT_EQ(open.page().adornments->polygons.size(), 2u);
}

TEST_F(DrawSeamLineTest, AnotherModeMayBeChosenBetweenTheTaps)
{
    draw(counter);
    start(SeamLineMode::StraightToPoint);
    tap({0, 0});
    tap({0, 0});
    open.session->commands.current()->setSetting("seamLineMode", SeamLineMode::StraightToEdge);
    EXPECT_EQ(open.designer.hintText, textOf("DrawSeamLineCommand_Hint1"));
    tap({50, 60});
    EXPECT_EQ(seam(), "0,0-0,60 ");
}

TEST_F(DrawSeamLineTest, APickThatUndoTakesAwayIsForgotten)
{
    draw(counter);
    start(SeamLineMode::StraightToEdge);
    tap({100, 0});
    tap({50, 60});
    start(SeamLineMode::StraightToPoint);
    // The first seam divided the far side at 100,60. Undo joins it again and removes the half
    // picked here, so the tap on 0,0 has to count as a first pick.
    tap({50, 60}); // the middle of a half
    ASSERT_TRUE(open.page().undoRedo.undo());
    tap({0, 0});
    EXPECT_EQ(seam(), "none");
    EXPECT_EQ(open.session->commands.current()->selectedElements().size(), 1);
}

TEST_F(DrawSeamLineTest, HalfASideOfASinkStaysWithTheSink)
{
    // A sink holds its sides in a list of its own, so the second half must be added there and not
    // to the page.
    const auto sink = std::make_shared<DropInElement>();
    *sink->elements() = outline({{80, 10}, {120, 10}, {120, 40}, {80, 40}});
    sink->finalizeDropInCreation();
    draw(counter);
    draw({sink});
    start(SeamLineMode::StraightToPoint);
    tap({100, 10});
    tap({100, 0});
    EXPECT_EQ(seam(), "100,10-100,0 ");
    EXPECT_EQ(
        textOfAll(*sink->elements(), ElementType::Line),
        "80,10-100,10 120,10-120,40 120,40-80,40 80,40-80,10 100,10-120,10 ");
    ASSERT_TRUE(open.page().undoRedo.undo());
    EXPECT_EQ(
        textOfAll(*sink->elements(), ElementType::Line),
        "80,10-120,10 120,10-120,40 120,40-80,40 80,40-80,10 ");
}

} // namespace
