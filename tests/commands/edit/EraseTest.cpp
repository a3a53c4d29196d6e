/*
 * Checks the commands that erase one element, a segment between two points, or everything. Most
 * tests follow one pattern: draw, start the command, tap, compare the lengths left, then go back
 * and forth through undo and redo. The expected texts are sorted, so they tell which lengths
 * remain but not where they lie.
 */
#include "EditedPage.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Make.h"

using namespace vardel;

namespace {

// The arcs are made here because the circle goes onto the page, or into a sink, as one finished
// element.
std::shared_ptr<EllipseElement> circle(float radius)
{
    const auto circle = std::make_shared<EllipseElement>(Point(0, 0), radius);
    circle->createArcElements();
    return circle;
}

using EraseTest = EditedPage;

TEST_F(EraseTest, TheUserSaysWhetherTheSinkGoes)
{
    // Answers the prompt at once from a field, so the loop below can choose the reply before each
    // tap.
    struct : Designer {
        QCoro::Task<PopupResult> prompt(PromptText) override { co_return answer; }
        PopupResult answer = PopupResult::None;
    } designer;
    addSink({line(0, 0, 50, 0), line(50, 0, 50, 30), line(50, 30, 0, 0)});
    open.session->attach(&designer);
    start("EraseElementCommand");
    // The tap meets the side of 50. No answer keeps the triangle, Primary takes that side alone,
    // and Secondary takes the sink with all its sides.
    const std::pair<PopupResult, const char *> cases[] = {
        {PopupResult::None, "30 50 58.31"}, {PopupResult::Primary, "30 58.31"}, {PopupResult::Secondary, ""}};
    for (const auto &[answer, left] : cases) {
        designer.answer = answer;
        tap({{25, 0}});
        EXPECT_EQ(lengths(), left);
        undo();
        EXPECT_EQ(lengths(), "30 50 58.31");
    }
    // The local designer dies with this test while the session lives on in the fixture, so the
    // session has to be given back its old one.
    open.session->attach(&open.designer);
}

TEST_F(EraseTest, ASegmentOfALineGoes)
{
    addLine({0, 0}, {100, 0});
    for (const float x : {25.f, 75.f})
        addLine({x, -10}, {x, 30}); // their crossings can be tapped
    // The crossings split the line at 25 and 75. Erasing from 25 to 75 leaves 25 on either side,
    // and erasing from 0 to 25 leaves one piece of 75. Both directions are tried, since the order
    // of the taps must not matter.
    const struct {
        float from, to;
        const char *left;
    } cases[] = {{0, 100, "40 40"},       {100, 0, "40 40"},   {25, 75, "25 25 40 40"},
                 {75, 25, "25 25 40 40"}, {0, 25, "40 40 75"}, {75, 100, "40 40 75"}};
    start("EraseLineSegmentCommand");
    for (const auto &[from, to, left] : cases) {
        tap({{from, 0}, {to, 0}});
        EXPECT_EQ(lengths(), left) << from << " to " << to;
        undo();
        EXPECT_EQ(lengths(), "40 40 100");
        redo();
        EXPECT_EQ(lengths(), left) << from << " to " << to;
        undo();
        wait();
    }
    // The second point lies on a crossing line but not on the line of the first.
    tap({{0, 0}, {25, 30}});
    EXPECT_EQ(told(), textOf("EraseLineSegmentCommand_Error1"));
    tap({{0, 0}});
    EXPECT_EQ(told(), textOf("EraseLineSegmentCommand_Error3"));
}

TEST_F(EraseTest, ASideGoesBetweenLinesThatWereMeasuredAfterIt)
{
    addLine({0, 0}, {100, 0});
    addLine({0.3f, 0.2f}, {0.3f, 30});
    addLine({60, -0.4f}, {60, 30});
    start("EraseLineSegmentCommand");
    tap({{0.3f, 0.2f}, {0, 0}});
    EXPECT_EQ(told(), textOf("EraseLineSegmentCommand_Error1")) << "there is nothing between them";
    // The first point survived the refusal, so this single tap completes the pair. The piece from
    // 60 to 100 stays, while the 0.3 before the first crossing goes as well.
    tap({{60, -0.4f}});
    EXPECT_EQ(lengths(), "29.8 30.4 40") << "nothing is left of the other end";
}

TEST_F(EraseTest, TheRestOfALongArcDoesNotOverlap)
{
    const ElementPtr bow = add(arc(0, 0, 50, 0, 270), "Unfinished");
    const Point out{float(std::cos(250 * kDegree)), float(std::sin(250 * kDegree))};
    addLine({45 * out.x, 45 * out.y}, {60 * out.x, 60 * out.y});
    start("EraseLineSegmentCommand");
    // The middle of the bow is at 135 degrees and the crossing at 250. What remains is 135
    // degrees, or 117.81 at radius 50, and 20 degrees, or 17.45.
    tap({bow->mid(), {50 * out.x, 50 * out.y}});
    EXPECT_EQ(lengths(), "15 17.45 117.81");
    EXPECT_EQ(open.page().entity.elements.back()->edgeStyle, bow->edgeStyle);
}

TEST_F(EraseTest, AQuarterOfACircleGoesWithoutAHover)
{
    for (const bool isInSink : {false, true}) {
        ElementPtr sink;
        if (isInSink)
            sink = addSink({circle(50)});
        else
            add(circle(50));
        start("EraseLineSegmentCommand");
        // Two points on a circle leave two ways round, so the third tap, outside the first
        // quarter, picks the one to erase. No pointer move comes before it.
        tap({{50, 0}, {0, 50}, {60, 60}});
        EXPECT_EQ(lengths(), "78.54 78.54 78.54");
        // Four are the deleted circle and the three arcs that replace it.
        EXPECT_EQ(sink ? sink->elements()->size() : 4u, 4u) << "the arcs are not in the sink";
        undo();
        EXPECT_EQ(lengths(), " Ellipse");
        redo();
        EXPECT_EQ(lengths(), "78.54 78.54 78.54");
        undo();
        // Empties the page for the second round, whose lengths would otherwise include this
        // circle.
        start("EraseAllElementsCommand");
        wait();
    }
}

TEST_F(EraseTest, AHoleToDrillIsNotCut)
{
    add(circle(1.75f), "Drill Hole");
    start("EraseLineSegmentCommand");
    tap({{1.75f, 0}, {0, 1.75f}});
    command()->onPointerMove({3, 3}, {});
    EXPECT_EQ(lengths(), " Ellipse");
    tap({{3, 3}});
    EXPECT_EQ(lengths(), " Ellipse");
    EXPECT_EQ(told(), textOf("EraseLineSegmentCommand_Error4"));
    // A refused cut must not leave an empty step behind.
    EXPECT_FALSE(undo());
}

TEST_F(EraseTest, ErasingAllTwiceIsOneStepAndStaysOnItsPage)
{
    addRectangle();
    open.page().entity.capturedPoints.push_back(std::make_shared<CapturedPointElement>(Point(5, 5)));
    for (int i = 0; i < 2; ++i) {
        start("EraseAllElementsCommand");
        EXPECT_EQ(command()->type(), "EraseElementCommand");
        EXPECT_EQ(lengths(), "");
        EXPECT_TRUE(open.page().entity.capturedPoints.empty());
        // The second run finds nothing to erase, so it stays silent, and the single undo below
        // brings everything back.
        EXPECT_EQ(told(), i ? QString() : textOf("EraseAllElementsCommand_Done"));
    }
    undo();
    EXPECT_EQ(lengths(), "60 60 100 100");
    EXPECT_EQ(open.page().entity.capturedPoints.size(), 1u);
    redo();
    EXPECT_TRUE(open.page().entity.capturedPoints.empty());

    const auto emptied = open.job().drawing();
    open.job().showDrawing(open.job().createBlankDrawing());
    addRectangle();
    const auto drawn = open.job().drawing();
    open.job().showDrawing(emptied);
    // The page is switched right after the start, without a wait, so the erasing must not reach
    // the drawing that is shown next.
    start("EraseAllElementsCommand");
    open.job().showDrawing(drawn);
    EXPECT_EQ(lengths(), "60 60 100 100");
}

} // namespace
