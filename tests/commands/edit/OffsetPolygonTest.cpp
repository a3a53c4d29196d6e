/*
 * Checks how closed outlines are moved inwards or outwards, on two levels. The OutlineOffsetTest
 * cases hand bare lists of sides to offsetOutline, which changes them in place, marks sides
 * without room as deleted and returns false when it refuses. The OffsetPolygonTest cases run the
 * whole command on a page: the first tap picks an outline, the second says toward which side it
 * moves, and lengths, messages and marked places show the outcome. On the lower level a positive
 * distance means outwards, whichever way the outline was drawn.
 */
#include "EditedPage.h"
#include "commands/base/OutlineOffset.h"
#include "commands/base/SeamCourse.h"
#include "core/Geometry.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Make.h"
#include "shapes/ShapeBuilder.h"

using namespace vardel;

namespace {

// Joins each corner to the next and the last one back to the first, so side i starts at corner i.
// Tests rely on this when they replace sides by index.
ElementList outline(const Points &corners)
{
    ElementList sides;
    for (std::size_t i = 0; i < corners.size(); ++i)
        sides.push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % corners.size()]));
    return sides;
}

// The corners that are left, from the lowest left one on, in the direction drawn.
std::string cornersOf(const ElementList &sides)
{
    // Each remaining side gives only its start, which is enough for a closed outline. Adding 0.
    // turns a negative zero into a plain one, which would otherwise be printed as -0.
    std::string text;
    for (const ElementPtr &side : sides)
        if (!side->isDeleted)
            text += QString("%1,%2 ")
                        .arg(std::round(side->start().x * 100) / 100 + 0.)
                        .arg(std::round(side->start().y * 100) / 100 + 0.)
                        .toStdString();
    return text;
}

TEST(OutlineOffsetTest, SidesWithoutRoomGoAndTheOthersMeet)
{
    // Inwards, a shape needs more than twice the distance: the strip 8 high is refused at 5, as is
    // the square of 60 at 35. A narrow part may vanish by itself, though. The bump-out from 46 to
    // 54 is 8 wide, its flanks would pass each other at 51 and 49, and so the top closes over it.
    // At the cut corner the short side goes, because its neighbours already meet at 10,10 before
    // they reach it.
    const struct {
        const char *what;
        Points corners;
        float distance;
        std::string result; // empty: refused
    } cases[] = {
        {"a rectangle", {{0, 0}, {100, 0}, {100, 60}, {0, 60}}, -5, "5,5 95,5 95,55 5,55 "},
        {"drawn the other way", {{0, 0}, {0, 60}, {100, 60}, {100, 0}}, -5, "5,5 5,55 95,55 95,5 "},
        {"a strip, outwards", {{0, 0}, {100, 0}, {100, 4}, {0, 4}}, 5, "-5,-5 105,-5 105,9 -5,9 "},
        {"a strip, inwards", {{0, 0}, {100, 0}, {100, 8}, {0, 8}}, -5, ""},
        {"a square, by more than half", {{0, 0}, {60, 0}, {60, 60}, {0, 60}}, -35, ""},
        {"a corner cut off", {{2, 0}, {60, 0}, {60, 60}, {0, 60}, {0, 2}}, -10, "10,10 50,10 50,50 10,50 "},
        {"a side in two pieces",
         {{0, 0}, {50, 0}, {100, 0}, {100, 60}, {0, 60}},
         5,
         "-5,-5 50,-5 105,-5 105,65 -5,65 "},
        {"a step beside a corner, on which its neighbour comes to lie",
         {{0, 0}, {100, 0}, {100, 60}, {0, 60}, {0, 58}, {2, 58}, {2, 30}, {0, 30}},
         -1,
         "1,1 99,1 99,59 3,59 3,29 1,29 "},
        {"a bump-out narrower than twice the offset",
         {{0, 0}, {100, 0}, {100, 60}, {54, 60}, {54, 65}, {46, 65}, {46, 60}, {0, 60}},
         -5,
         "5,5 95,5 95,55 49,55 5,55 "},
        {"one that was measured wider at its end",
         {{0, 0}, {100, 0}, {100, 60}, {54, 60}, {54.2f, 75}, {45.8f, 75}, {46, 60}, {0, 60}},
         -5,
         "5,5 95,5 95,55 48.93,55 5,55 "},
        {"the same, deeper than the top, drawn the other way",
         {{0, 60}, {46, 60}, {46, 165}, {54, 165}, {54, 60}, {100, 60}, {100, 0}, {0, 0}},
         -5,
         "5,55 51,55 95,55 95,5 5,5 "},
        {"a narrow bump-out in the corner of a step",
         {{0, 0}, {100, 0}, {100, 60}, {54, 60}, {54, 85}, {46, 85}, {46, 40}, {0, 40}},
         -5,
         "5,5 95,5 95,55 51,55 51,35 5,35 "},
        {"a strip, inwards, drawn the other way", {{0, 0}, {0, 8}, {100, 8}, {100, 0}}, -5, ""},
        {"two tops and a narrow way between them",
         {{0, 0},
          {60, 0},
          {60, 26},
          {100, 26},
          {100, 0},
          {160, 0},
          {160, 60},
          {100, 60},
          {100, 34},
          {60, 34},
          {60, 60},
          {0, 60}},
         -5,
         ""},
    };
    for (const auto &[what, corners, distance, result] : cases) {
        // The sides are built anew for each case because the offset changes them.
        ElementList sides = outline(corners);
        const bool isDone = offsetOutline(sides, distance);
        // After a refusal the sides are not looked at; only the refusal itself counts.
        EXPECT_EQ(isDone ? cornersOf(sides) : "", result) << what;
    }
}

// Measures the result against the drawn outline instead of listing corners, so many mixtures of
// rounding, short edge, slant and bump can be tried. Only a lower bound is checked: a side may end
// up farther away, as where a bump vanishes, but not nearer.
TEST(OutlineOffsetTest, EachSideKeepsItsDistance) // also where a short edge beside a rounded corner vanishes
{
    const auto nearest = [](const ElementList &sides, Point point) {
        double distance = 1000;
        for (const ElementPtr &side : sides)
            distance = std::min(distance, side->shortestDistanceToPoint(point));
        return distance;
    };
    for (const float radius : {0.5f, 1.27f, 5.08f})
        for (const float edge : {0.5f, 1.27f, 2.54f})
            for (const float slant : {0.f, 5.f, 10.f})
                for (const float bump : {-10.f, -2.f, 5.f, 15.f})
                    for (const float distance : {-1.27f, 2.54f, 6.35f, 10.f}) {
                        SCOPED_TRACE(
                            testing::Message()
                            << radius << ' ' << edge << ' ' << slant << ' ' << bump << ' ' << distance);
                        // The short edge lies between the rounding and the bump. With a radius and
                        // an edge of 0.5 the bump begins at 199 and ends at 169.
                        const float from = 200 - radius - edge, to = from - 30;
                        ElementList drawn = outline(
                            {{200 - radius, 60},
                             {from, 60},
                             {from - slant, 60 + bump},
                             {to + slant, 60 + bump},
                             {to, 60},
                             {0, 60},
                             {0, 0},
                             {200, 0},
                             {200, 60 - radius}});
                        // The last side ran straight from the right side to the top. The quarter
                        // arc has the same two ends, so the outline stays closed.
                        drawn.back() = arc(200 - radius, 60 - radius, radius, 0, 90);
                        ElementList moved;
                        // Clones are moved so that the drawn sides remain as the measure.
                        for (const ElementPtr &side : drawn)
                            moved.push_back(side->clone());
                        if (!offsetOutline(moved, distance)) {
                            // Only an inward offset may be refused.
                            EXPECT_LT(distance, 0) << "there is room outside";
                            continue;
                        }
                        for (const ElementPtr &side : moved)
                            for (float along = 0; !side->isDeleted && along < side->length(); along += 2) {
                                // Straight sides are sampled every 2 units from their start, but
                                // an arc is judged by its middle alone.
                                const Point point = side->type() == ElementType::Arc
                                    ? side->mid()
                                    : geometry::calculatePoint(side->start(), side->end(), along);
                                // The hundredth allows for rounding in the float coordinates.
                                EXPECT_GT(nearest(drawn, point), std::abs(distance) - 0.01);
                            }
                    }
}

// The centers of the roundings are shifted by up to 0.1, so their ends miss the sides a little.
// After the offset the outline has to be closed exactly all the same.
TEST(OutlineOffsetTest, RoundingsThatWereMeasuredBesideTheSidesCloseWithThem)
{
    for (const float radius : {1.f, 5.f, 30.f}) // two of the last are a round end
        for (const float x : {-0.1f, 0.05f, 0.1f})
            for (const float y : {-0.1f, 0.f, 0.1f})
                for (const float distance : {-5.08f, -0.9f, 2.f, 20.f}) {
                    SCOPED_TRACE(testing::Message() << radius << ' ' << x << ' ' << y << ' ' << distance);
                    const float from = 200 - radius;
                    ElementList sides = outline(
                        {{0, 0}, {from, 0}, {200, radius}, {200, 60 - radius}, {from, 60}, {0, 60}});
                    // These two replace the slanted sides at the right corners. They have to be
                    // set before the erasing below, which shifts the indices.
                    sides[1] = arc(from + x, radius - y, radius, 270, 360);
                    sides[3] = arc(from + x, 60 - radius + y, radius, 0, 90);
                    // At radius 30 the two arcs take up the whole height of 60, so the side
                    // between them has no length and is taken out.
                    if (radius == 30)
                        sides.erase(sides.begin() + 2);
                    // Stops the test here, because the checks below make sense only for an outline
                    // that was moved.
                    ASSERT_TRUE(offsetOutline(sides, distance));
                    // Deleted sides are still in the list. Without them, neighbours in the list
                    // are also neighbours in the outline, as the loop below needs.
                    std::erase_if(sides, [](const ElementPtr &side) { return side->isDeleted; });
                    // The left side was at 0 and ends up at 5.08 for an offset of -5.08, and at
                    // -20 for one of 20. The errors of the arcs on the right must not reach it.
                    EXPECT_NEAR(sides.back()->start().x, -distance, 1e-4);
                    EXPECT_NEAR(sides.front()->end().y, -distance, 1e-4);
                    for (std::size_t i = 0; i < sides.size(); ++i) {
                        const auto *round = as<ArcElement>(sides[i]);
                        // An arc may change its radius but must not be stretched into an ellipse
                        // to reach its neighbours. A straight side gives null here.
                        EXPECT_TRUE(!round || round->isCircular());
                        EXPECT_TRUE(samePoint(sides[i]->end(), sides[(i + 1) % sides.size()]->start()));
                    }
                }
}

// Adds to the page a count of the places that the session reports as errors, which the lengths
// cannot show.
class OffsetPolygonTest : public EditedPage
{
protected:
    OffsetPolygonTest()
    {
        // Counts places and not errors, so one report with four locations adds four.
        QObject::connect(
            &open.session->events, &SessionEvents::drawingError,
            [this](DrawingContext *, const BuildError &error) { _marks += error.locations.size(); });
    }
    // Hides the inherited start, so a test that needs another command has to name
    // EditedPage::start in full.
    void start(float offset, bool keepsOriginal)
    {
        EditedPage::start("OffsetPolygonCommand", "offset", offset);
        command()->setSetting("duplicateMode", keepsOriginal);
    }
    // What was marked on the page since the last time.
    std::size_t marks() { return std::exchange(_marks, 0); }

private:
    std::size_t _marks = 0;
};

TEST_F(OffsetPolygonTest, RoundCornersBecomeSharpWhereThereIsNoRoom)
{
    addRectangle();
    EditedPage::start("FilletRadiusCommand", "radius", 2.54f);
    // Each pair of taps names two sides that meet, and so rounds one corner. The four pairs go
    // once around.
    tap({{50, 0}, {100, 30}, {100, 30}, {50, 60}, {50, 60}, {0, 30}, {0, 30}, {50, 0}});
    // A quarter of radius 2.54 is 3.99 long, and each side loses 2.54 at both ends: 60 becomes
    // 54.92 and 100 becomes 94.92.
    const std::string round = "3.99 3.99 3.99 3.99 54.92 54.92 94.92 94.92";
    ASSERT_EQ(lengths(), round);
    for (const bool keepsOriginal : {false, true}) {
        start(5.08f, keepsOriginal);
        tap({{50, 0}, {50, 30}});
        // The offset of 5.08 is more than the radius, so nothing is left of the arcs and the sides
        // meet sharply: 60 - 10.16 is 49.84 and 100 - 10.16 is 89.84.
        const std::string sharp = "49.84 49.84 89.84 89.84";
        EXPECT_EQ(
            lengths(),
            keepsOriginal ? "3.99 3.99 3.99 3.99 49.84 49.84 54.92 54.92 89.84 89.84 94.92 94.92" : sharp);
        // One mark for each rounding that was lost.
        EXPECT_EQ(marks(), 4u);
        EXPECT_TRUE(undo());
        EXPECT_EQ(lengths(), round);
        redo();
        undo();
        EXPECT_EQ(lengths(), round);
        wait();
    }
    start(5.08f, false);
    tap({{50, 0}, {50, -30}});
    // Outwards the radii grow from 2.54 to 7.62, which makes arcs of 11.97, while the straight
    // sides keep their lengths.
    EXPECT_EQ(lengths(), "11.97 11.97 11.97 11.97 54.92 54.92 94.92 94.92");
}

TEST_F(OffsetPolygonTest, ANotchWithARoundCornerCloses)
{
    for (const ElementPtr &side :
         outline({{0, 0}, {200, 0}, {200, 65}, {100, 65}, {100, 62}, {95, 62}, {95, 65}, {0, 65}}))
        add(side);
    EditedPage::start("FilletRadiusCommand", "radius", 2);
    // Rounds the right upper corner of the notch. The top loses 2 there and the flank of 3 keeps
    // 1.
    tap({{150, 65}, {100, 62.5f}});
    ASSERT_EQ(lengths(), "1 3 3.14 5 65 65 95 98 200");
    start(3.81f, false);
    tap({{100, 0}, {100, -30}});
    // The notch is 5 wide and the offset takes 3.81 from both flanks, so it has to close. Sides
    // whose middle is above 40 belong to the upper edge, and none of them may still dip to the old
    // height of 65.
    float deepest = 1000;
    for (const ElementPtr &element : open.page().entity.elements)
        if (!element->isDeleted && element->mid().y > 40)
            deepest = std::min(deepest, element->boundingBox().top);
    EXPECT_GT(deepest, 65) << lengths();
    EXPECT_EQ(told(), "");
}

TEST_F(OffsetPolygonTest, AHalfRoundShelfIsAPiece)
{
    addLine({0, 0}, {100, 0});
    add(std::make_shared<ArcElement>(Point{50, 0}, 50, 0, float(geometry::kPi)));
    start(5, false);
    tap({{50, 0}, {50, -30}});
    // The straight side moves to -5 and the radius grows to 55. They meet 54.77 to either side of
    // the middle, which gives 109.54, and the arc reaches a little beyond a half circle, which
    // gives 182.8.
    EXPECT_EQ(lengths(), "109.54 182.8");
    EXPECT_EQ(marks(), 0u);
}

TEST_F(OffsetPolygonTest, CutoutsAndSinksAreOutlinesToo)
{
    addRectangle();
    for (const ElementPtr &side : outline({{10, 20}, {40, 20}, {40, 40}, {10, 40}}))
        add(side, "Cut Out - No Offset");
    addSink(outline({{60, 20}, {90, 20}, {90, 40}, {60, 40}}));
    start(5, false);
    tap({{25, 20}, {50, 10}});
    // The second tap is outside the cutout, so 30 by 20 grows to 40 by 30. The top and the sink
    // stay as they were.
    EXPECT_EQ(lengths(), "20 20 30 30 30 30 40 40 60 60 100 100");
    // The command is still active and takes the next outline without a new start. This time the
    // tap is inside, so the sink shrinks to 20 by 10.
    tap({{75, 20}, {75, 30}});
    EXPECT_EQ(lengths(), "10 10 20 20 30 30 40 40 60 60 100 100");
    EXPECT_EQ(told(), "");
}

// Apron sinks, ranges and pipes stay open to the edges over which they were drawn.
TEST_F(OffsetPolygonTest, OpeningsAtTheEdgesMoveAlong)
{
    // A side of the opening at or beyond an edge moves with that edge and keeps its overhang,
    // while the others stay. The apron sink reaches from -3 to 40: inwards its front goes to 2 and
    // leaves 38, outwards it goes to -8 and makes 48. The pipe from 57 lies wholly beyond the edge
    // once that has moved to 55, and disappears.
    const struct {
        const char *what;
        float left, bottom, right, top; // of the opening in a top of 100 x 60
        std::string inward, outward; // all sides after an offset by 5
    } cases[]
        = {{"apron sink", 30, -3, 70, 40, "38 38 40 40 50 50 90 90", "40 40 48 48 70 70 110 110"},
           {"cooktop up to the front", 30, 0, 70, 40, "35 35 40 40 50 50 90 90", "40 40 45 45 70 70 110 110"},
           {"range", 30, -3, 70, 63, "40 40 50 50 56 56 90 90", "40 40 70 70 76 76 110 110"},
           {"corner post", 80, -3, 103, 20, "18 18 18 18 50 50 90 90", "28 28 28 28 70 70 110 110"},
           {"pipe that has no room left", 40, 57, 50, 63, "50 50 90 90", "10 10 11 11 70 70 110 110"},
           {"pipe mostly beside the top", 40, 53, 50, 67, "50 50 90 90", "10 10 19 19 70 70 110 110"},
           {"the same, a group", 40, 53, 50, 67, "9 9 10 10 50 50 90 90", "10 10 19 19 70 70 110 110"}};
    for (const auto &[what, left, bottom, right, top, inward, outward] : cases)
        for (const bool isGroup : {false, true}) {
            // The two rows that begin at 53 share one opening with different results. The row
            // whose inward text begins with 50 runs only with loose lines, the other only as a
            // group.
            if (bottom == 53 && isGroup == inward.starts_with("50"))
                continue; // loose lines would become a piece of stone
            SCOPED_TRACE(testing::Message() << what << (isGroup ? ", a group" : ""));
            open.job().showDrawing(open.job().createBlankDrawing());
            addRectangle();
            const ElementList opening = outline({{left, bottom}, {right, bottom}, {right, top}, {left, top}});
            // addSink does not style its members one by one, so they are given the style of the
            // top beforehand.
            for (const ElementPtr &side : opening)
                side->edgeStyle = open.page().entity.elements.front()->edgeStyle;
            if (isGroup)
                addSink(opening);
            else
                for (const ElementPtr &side : opening)
                    add(side);
            const std::string before = lengths();
            // The left side is tapped first in both rounds. The point 10,50 is inside the top and
            // 10,90 outside it.
            for (const auto &[toward, result] : {std::pair(Point(10, 50), inward), {{10, 90}, outward}}) {
                start(5, false);
                tap({{0, 30}, toward});
                EXPECT_EQ(lengths(), result);
                EXPECT_TRUE(undo());
                EXPECT_EQ(lengths(), before);
                wait();
            }
            // Drops the marks of the rounds above, so that the check below counts only the offset
            // that keeps the original.
            marks();
            start(5, true);
            tap({{0, 30}, {10, 90}});
            // The kept original gains one outline of 110 by 70. Only the length of the text is
            // compared, because the new numbers are sorted in among the old ones.
            EXPECT_EQ(lengths().size(), before.size() + std::string(" 70 70 110 110").size());
            EXPECT_EQ(marks(), 0u);
            EXPECT_EQ(told(), textOf("OffsetCommand_KeptOriginal"));
        }
}

TEST_F(OffsetPolygonTest, ARoundOpeningStaysAroundItsPipe)
{
    // Both centers lie just inside the upper edge at 60, so the pipe is cut by it.
    for (const float center : {59.f, 59.9f}) {
        open.job().showDrawing(open.job().createBlankDrawing());
        addRectangle();
        const ElementList pipe{add(arc(50, center, 10, 0, 180)), add(arc(50, center, 10, 180, 360))};
        start(5, false);
        tap({{0, 30}, {-30, 30}});
        EXPECT_EQ(lengths(), "31.42 31.42 70 70 110 110");
        for (const ElementPtr &side : pipe)
            EXPECT_TRUE(samePoint(as<ArcElement>(side)->origin(), {50, center}));
        EXPECT_TRUE(undo());
        wait();
        start(5, false);
        tap({{0, 30}, {10, 30}});
        // The upper edge comes down to 55 and leaves the center of the pipe outside, so both arcs
        // go.
        EXPECT_EQ(lengths(), "50 50 90 90") << "the pipe stands beside the top";
    }
    open.job().showDrawing(open.job().createBlankDrawing());
    addRectangle();
    const auto circle = std::make_shared<EllipseElement>(Point(50, 59), 10);
    circle->createArcElements();
    add(circle);
    // A full circle is one element instead of two arcs, and is held to the same rule: with the
    // edge at 52 its center at 59 is well outside.
    start(8, false);
    tap({{0, 30}, {10, 30}});
    EXPECT_TRUE(circle->isDeleted) << "it would come back when the job is opened again";
    EXPECT_TRUE(undo());
    EXPECT_FALSE(circle->isDeleted);
    wait();
    // The edge stops at 58.7, only 0.3 past the center. The circle stays, and at its place.
    start(1.3f, false); // past its middle
    tap({{0, 30}, {10, 30}});
    EXPECT_FALSE(circle->isDeleted);
    EXPECT_TRUE(samePoint(circle->origin(), {50, 59}));
    start(8, false);
    // The left side now stands at 1.3, where the last offset put it, so the tap has to follow it
    // there.
    tap({{1.3f, 30}, {20, 30}});
    EXPECT_TRUE(circle->isDeleted) << "it would become a piece of stone";
}

// As in blocks of a DXF page
TEST_F(OffsetPolygonTest, BesideATopInAGroupAPipeLeavesNoStoneAndPiecesStay)
{
    // The numbers are group sizes in drawing order. First the top and its pipe share a group
    // beside that of the small square, then each of the three has its own.
    for (const std::vector<long> &groups : {std::vector<long>{6, 4}, {4, 2, 4}}) {
        open.job().showDrawing(open.job().createBlankDrawing());
        addRectangle();
        add(arc(50, 59, 10, 0, 180));
        add(arc(50, 59, 10, 180, 360));
        for (const ElementPtr &side : outline({{-7, 20}, {3, 20}, {3, 30}, {-7, 30}}))
            add(side);
        // Takes the elements off the page before they are grouped, or they would be on it both
        // loose and in a sink.
        const ElementList drawn = std::exchange(open.page().entity.elements, {});
        auto at = drawn.begin();
        for (const long size : groups) {
            addSink({at, at + size});
            at += size;
        }
        start(5, false);
        tap({{50, 0}, {50, 30}});
        // The pipe is gone, but the square from -7 to 3 stays whole at 10 by 10, although the edge
        // moved away from it to 5.
        EXPECT_EQ(lengths(), "10 10 10 10 50 50 90 90") << groups.size() << " groups";
    }
}

TEST_F(OffsetPolygonTest, CornersThatWereMeasuredApartMeet)
{
    // Ends 0.3 short of the corner. The offset still has to give a full 90, as if the sides had
    // met at 100.
    addLine({0, 0}, {99.7f, 0});
    addLine({100, 0}, {100, 60});
    addLine({100, 60}, {0, 60});
    addLine({0, 60}, {0, 0});
    for (const ElementPtr &side : outline({{30, -3}, {70, -3}, {70, 40}, {30, 40}}))
        add(side);
    start(5, false);
    tap({{50, 60}, {10, 50}});
    EXPECT_EQ(lengths(), "38 38 40 40 50 50 90 90");
    // The sink measures 40 by 38 after the first offset and shrinks to 30 by 28, while the top
    // keeps its 90 by 50.
    tap({{30, 20}, {50, 20}}); // the sink by itself
    EXPECT_EQ(lengths(), "28 28 30 30 50 50 90 90");
    EXPECT_EQ(told(), "");
}

TEST_F(OffsetPolygonTest, LinesDrawnBeyondTheirCornerEndInIt)
{
    // Three of the corners' ends overshoot by 0.5. They must count neither as loose ends nor in
    // the result, which is that of a clean rectangle.
    addLine({-0.5f, 0}, {100.5f, 0});
    addLine({100, -0.5f}, {100, 60});
    addLine({100, 60}, {0, 60});
    addLine({0, 60}, {0, -0.5f});
    start(5, false);
    tap({{50, 60}, {10, 50}});
    EXPECT_EQ(lengths(), "50 50 90 90");
}

TEST_F(OffsetPolygonTest, LinesForReferenceStayWhereTheyAre)
{
    addRectangle();
    // The two reference lines run from one upper corner to the other and so offer a second way
    // round the outline. They must not be taken for it: they keep their 40.01 and 60.01 while the
    // top grows to 110 by 70.
    add(std::make_shared<LineElement>(Point(0, 60), Point(40, 59)), "Default");
    add(std::make_shared<LineElement>(Point(40, 59), Point(100, 60)), "Default");
    start(5, false);
    tap({{50, 0}, {50, -30}});
    EXPECT_EQ(lengths(), "40.01 60.01 70 70 110 110");
    EXPECT_EQ(marks(), 0u);
}

TEST_F(OffsetPolygonTest, WhereCabinetsLieOnItsSidesTheTopIsMeant)
{
    const struct {
        float front; // of the cabinets, behind that of the top
        bool isTopMeant; // by a tap at the cabinets
    } cases[] = {{0, true}, {0.05f, true}, {-0.05f, true}, {3, false}};
    // Whichever outline is meant grows from 100 by 60 to 110 by 70, so the lengths are the same in
    // all cases. Only the first element drawn, the front side of the top, tells which one moved.
    for (const auto &[front, isTopMeant] : cases) {
        open.job().showDrawing(open.job().createBlankDrawing());
        addRectangle();
        for (const ElementPtr &side : outline({{0, front}, {100, front}, {100, 60 + front}, {0, 60 + front}}))
            add(side, "Default");
        start(5, false);
        tap({{50, front}, {50, -30}});
        EXPECT_EQ(lengths(), "60 60 70 70 100 100 110 110");
        const ElementPtr &top = open.page().entity.elements.front();
        EXPECT_EQ(top->linearLength() > 105, isTopMeant) << front;
    }
}

TEST_F(OffsetPolygonTest, ASeamIsToldAlsoAboveCabinets)
{
    const Points corners{{0, 0}, {240, 0}, {240, 65}, {65, 65}, {65, 200}, {0, 200}};
    // The second stone shares the front edge of the first, and the cabinets repeat its whole
    // outline, so there are several lines to follow along the same places. The seam must be found
    // in spite of them.
    for (const Points &stone : {corners, Points{{0, 0}, {240, 0}, {240, -10}, {0, -10}}})
        for (const ElementPtr &side : outline(stone))
            add(side);
    add(makeStraightSeam({65, 0}, {65, 65}, open.job().edgeStyleSet->getSeamEdgeStyle().styleId),
        "Seam Line");
    for (const ElementPtr &side : outline(corners))
        add(side, "Default");
    start(3, false);
    // One point lies on either side of the seam. A single tap is enough to be refused.
    for (const Point side : {Point(0, 100), Point(240, 30)}) {
        tap({side});
        EXPECT_EQ(told(), textOf("OffsetPolygonCommand_Error3"));
    }
}

TEST_F(OffsetPolygonTest, ASeamOfTheTopBesideItDoesNotMatter)
{
    // The three tops touch, and the seam belongs to the middle one. It ends at 150,0, which is
    // also a corner of the right top, the one that is tapped.
    for (const Points &top :
         {Points{{0, 0}, {70, 0}, {70, 60}, {0, 60}},
          {{70, -20}, {150, -20}, {150, 60}, {70, 60}},
          {{150, 0}, {240, 0}, {240, 60}, {150, 60}}})
        for (const ElementPtr &side : outline(top))
            add(side);
    add(makeStraightSeam({70, 0}, {150, 0}, open.job().edgeStyleSet->getSeamEdgeStyle().styleId),
        "Seam Line");
    start(5, false);
    tap({{240, 30}, {270, 30}});
    EXPECT_EQ(told(), "");
    // Only the right top grows, from 90 by 60 to 100 by 70. The seam has no length in this text
    // and is named at the end.
    EXPECT_EQ(lengths(), "60 60 70 70 70 70 80 80 80 80 100 100 SeamLine");
}

TEST_F(OffsetPolygonTest, AStripNarrowerThanTheOffsetCanGrow)
{
    for (const ElementPtr &side : outline({{0, 0}, {100, 0}, {100, 4}, {0, 4}}))
        add(side);
    start(5.08f, false);
    tap({{50, 0}, {50, -30}});
    // Both measures gain twice 5.08, so the height of 4 becomes 14.16. That the strip has no room
    // inwards must not matter here.
    EXPECT_EQ(lengths(), "14.16 14.16 110.16 110.16");
    EXPECT_EQ(told(), "");
    EXPECT_TRUE(undo());
    EXPECT_EQ(lengths(), "4 4 100 100");
}

TEST_F(OffsetPolygonTest, WhatCannotBeOffsetIsRefused)
{
    for (const ElementPtr &side : outline({{0, 0}, {100, 0}, {100, 8}, {0, 8}}))
        add(side);
    start(5.08f, false);
    // The second tap is inside the strip, where 8 would have to give up 10.16.
    tap({{50, 0}, {50, 4}});
    EXPECT_EQ(told(), textOf("OffsetPolygonCommand_Error4"));
    EXPECT_EQ(lengths(), "8 8 100 100");
    // A refusal changes nothing and so records no step.
    EXPECT_FALSE(undo());
    EXPECT_EQ(marks(), 0u);

    addLine({0, 200}, {100, 200});
    addLine({100, 200}, {100, 250});
    // The command goes on after the refusal and takes this tap as a new first one. Two lines that
    // meet in one corner do not close, so the ends at 0,200 and 100,250 are marked and nothing
    // stays selected.
    tap({{50, 200}});
    EXPECT_EQ(marks(), 2u) << "the loose ends";
    EXPECT_TRUE(command()->selectedElements().isEmpty());
}

} // namespace
