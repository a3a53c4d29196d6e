/*
 * Runs the offset commands on small drawings and checks where lines, arcs, cutouts and seams come
 * to lie. The tests on a page start a command with an offset and tap twice: the first tap picks
 * what is to move, the second shows to which side. They then look at the elements, at the lengths
 * on the page or at the message that was told. Cases that share a page undo their change, so that
 * the next one begins with the same drawing. The other tests hand a chain of pieces straight to
 * OffsetEdgeCommand::offsetEdge, without page or taps.
 */
#include "EditedPage.h"
#include "commands/base/SeamCourse.h"
#include "commands/offset/OffsetEdgeCommand.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/elements/Make.h"
#include "model/elements/SeamLineElement.h"

using namespace vardel;

namespace {

class OffsetTest : public EditedPage
{
protected:
    // The mode is a setting of the running command, so it can be set only after
    // EditedPage::start() and has to be set before the first tap.
    void start(const char *type, float offset, bool keepsOriginal)
    {
        EditedPage::start(type, "offset", offset);
        command()->setSetting("duplicateMode", keepsOriginal);
    }
};

// A copy becomes the last element of the page while the line stays at y = 0. Without a copy the
// line itself goes to y = -5, and undo has to bring back that same object, which the test still
// holds.
TEST_F(OffsetTest, ACopyOrTheElementItselfMoves)
{
    const ElementPtr side = addLine({0, 0}, {100, 0});
    start("OffsetElementCommand", 5, true);
    tap({{50, 0}});
    command()->undoLastStep();
    EXPECT_TRUE(command()->selectedElements().isEmpty());
    tap({{50, 0}, {50, 80}});
    EXPECT_TRUE(samePoint(side->start(), {0, 0}));
    EXPECT_TRUE(samePoint(open.page().entity.elements.back()->start(), {0, 5}));
    undo();
    EXPECT_EQ(lengths(), "100");
    wait();
    start("OffsetElementCommand", 5, false);
    tap({{50, 0}, {50, -80}});
    EXPECT_EQ(lengths(), "100");
    EXPECT_TRUE(samePoint(side->start(), {0, -5}));
    undo();
    EXPECT_TRUE(samePoint(side->start(), {0, 0}));
}

TEST_F(OffsetTest, ItIsToldWhereTheStoneStillEndsAtTheOriginal)
{
    addRectangle();
    const Point corners[] = {{10, 10}, {40, 10}, {40, 40}, {10, 40}};
    for (int i = 0; i < 4; ++i)
        addLine(corners[i], corners[(i + 1) % 4]);
    const auto sink = std::make_shared<EllipseElement>(Point(80, 30), 10);
    sink->createArcElements();
    add(sink);
    add(makeStraightSeam({55, 0}, {55, 60}, 0), "Seam Line");
    add(line(0, 100, 100, 100), "Default");
    addLine({0, 200}, {100, 200});
    // Told is only what leaves the stone bounded by the original although a copy was drawn. A
    // smaller copy of a cutout lies within the old hole, while a larger one encloses it and tells
    // nothing. Seams, reference lines and lone lines bound no stone here.
    const struct {
        const char *what, *type;
        Point at, toward;
        bool isTold;
    } cases[]
        = {{"a wall", "OffsetElementCommand", {30, 60}, {30, 50}, true},
           {"an edge, outward", "OffsetEdgeCommand", {0, 30}, {-20, 30}, true},
           {"a cutout that shrinks", "OffsetPolygonCommand", {25, 10}, {25, 20}, true},
           {"a cutout that grows", "OffsetPolygonCommand", {25, 10}, {25, 5}, false},
           {"a round sink that shrinks", "OffsetElementCommand", {80, 20}, {80, 30}, true},
           {"a round sink that grows", "OffsetElementCommand", {80, 20}, {80, 15}, false},
           {"a seam", "OffsetElementCommand", {55, 30}, {58, 30}, false},
           {"a line for reference", "OffsetElementCommand", {50, 100}, {50, 90}, false},
           {"a lone line", "OffsetElementCommand", {50, 200}, {50, 190}, false}};
    for (const auto &[what, type, at, toward, isTold] : cases)
        for (const bool keepsOriginal : {true, false}) {
            start(type, 0.2f, keepsOriginal);
            tap({at, toward});
            EXPECT_EQ(told(), isTold && keepsOriginal ? textOf("OffsetCommand_KeptOriginal") : QString())
                << what;
            EXPECT_TRUE(undo());
            wait();
        }
}

TEST_F(OffsetTest, RoundElementsGrowAndShrinkByTheWholeOffset)
{
    const auto bow = add(arc(0, 0, 10, 0, 90));
    const auto hole = std::make_shared<EllipseElement>(Point(200, 0), 10);
    hole->createArcElements();
    add(hole);
    // The offset goes to the radius: 10 + 4 = 14 outward and 10 - 4 = 6 inward. Inward by 10 no
    // radius would be left, so the command tells an error, the radius stays 10 and there is
    // nothing to undo.
    const struct {
        Point at, toward;
        float offset, radius; // 0: refused
    } cases[] = {{{7, 7}, {20, 20}, 4, 14},   {{7, 7}, {2, 2}, 4, 6},     {{7, 7}, {2, 2}, 10, 0},
                 {{210, 0}, {230, 0}, 4, 14}, {{210, 0}, {203, 0}, 4, 6}, {{210, 0}, {203, 0}, 10, 0}};
    for (const auto &[at, toward, offset, radius] : cases) {
        start("OffsetElementCommand", offset, false);
        tap({at, toward});
        const float found = at.x < 100 ? static_cast<ArcElement &>(*bow).radius() : hole->width() / 2;
        EXPECT_FLOAT_EQ(found, radius == 0 ? 10 : radius);
        EXPECT_EQ(told(), radius == 0 ? textOf("OffsetCommand_Error2") : QString());
        EXPECT_EQ(undo(), radius != 0);
        wait();
    }
}

TEST_F(OffsetTest, AnEdgeMovesWithAllItsPieces)
{
    addLine({0, 0}, {100, 0});
    addLine({100, 0}, {100, 60});
    // Only the right half is tapped, at x = 70, yet both halves of the upper edge go from y = 60
    // to 65 and still meet.
    const ElementPtr right = addLine({100, 60}, {50, 60}), left = addLine({50, 60}, {0, 60});
    addLine({0, 60}, {0, 0});
    start("OffsetEdgeCommand", 5, false);
    tap({{70, 60}, {50, 90}});
    EXPECT_TRUE(samePoint(left->end(), {0, 65}));
    EXPECT_TRUE(samePoint(right->end(), left->start()));
    EXPECT_TRUE(samePoint(right->start(), {100, 65}));
}

TEST(OffsetEdgeTest, AllPiecesOfABentEdgeGoToTheTappedSide)
{
    const struct {
        Point toward;
        float radius;
    } cases[] = {{{-50, 130}, 105}, {{90, 90}, 105}, {{-50, 60}, 95}, {{70, 50}, 95}};
    for (const auto &[toward, radius] : cases) {
        // The right line leaves the arc along its tangent at 70 degrees, so the edge has no corner
        // in it. The points to go to lie beside one line or the other, and the arc must follow in
        // both cases: 100 + 5 outside, 100 - 5 inside.
        const ElementPtr bow = arc(0, 0, 100, 70, 90), left = line(-60, 100, 0, 100),
                         right
            = line(bow->start().x, bow->start().y, bow->start().x + 56.38f, bow->start().y - 20.52f);
        EXPECT_TRUE(OffsetEdgeCommand::offsetEdge({left, bow, right}, toward, 5).empty());
        EXPECT_FLOAT_EQ(static_cast<ArcElement &>(*bow).radius(), radius) << toward.toString().toStdString();
        EXPECT_TRUE(samePoint(left->end(), {0, radius}, 0.01f));
        EXPECT_TRUE(samePoint(right->start(), bow->start(), 0.01f));
    }
}

TEST(OffsetEdgeTest, LinesThatMissEachOtherByAHairGoOnInEachOther)
{
    // Lines this close to parallel cross far from where they meet: the first two of the wall do so
    // near x = -192 instead of 90. Ends moved to such a crossing would be far off, so each may
    // differ by 0.3 at most from its old place moved straight up or down.
    const struct {
        const char *what;
        ElementList lines;
    } cases[] = {
        {"a wall in three lines",
         {line(0, 0, 90, 0.02f), line(200, 0.1f, 90.05f, 0.06f), line(200, 0.05f, 300, 0.4f)}},
        {"where two tops touch", {line(0, 0, 90, 0.02f), line(0, 0.05f, 200, 0), line(200, 0.02f, 90, 0)}}};
    for (const auto &[what, lines] : cases)
        for (const float offset : {64.77f, -64.77f}) {
            const ElementList moved = cloneTree(lines);
            OffsetEdgeCommand::offsetEdge(moved, {120, offset / 2}, 64.77f);
            for (std::size_t i = 0; i < lines.size(); ++i) {
                EXPECT_TRUE(samePoint(moved[i]->start(), lines[i]->start().moved(0, offset), 0.3f)) << what;
                EXPECT_TRUE(samePoint(moved[i]->end(), lines[i]->end().moved(0, offset), 0.3f)) << what;
            }
        }
}

TEST(OffsetEdgeTest, AnEdgeThatRunsAllRoundStaysClosed)
{
    constexpr int kSides = 30; // no corner is sharp enough to end an edge
    const auto corner = [](int i) { return ray(50, 360. * i / kSides)->end(); };
    for (const float x : {90.f, 10.f}) {
        ElementList sides;
        for (int i = 0; i < kSides; ++i)
            sides.push_back(std::make_shared<LineElement>(corner(i), corner(i + 1)));
        OffsetEdgeCommand::offsetEdge(sides, {x, 0}, 5);
        for (int i = 0; i < kSides; ++i) {
            const Point end = sides[i]->end();
            EXPECT_TRUE(samePoint(end, sides[(i + 1) % kSides]->start(), 0.01f)) << i;
            // Each corner turns by 360 / 30 = 12 degrees, so it moves by 5 / cos(6°) = 5.03 along
            // its radius, to 55.03 or 44.97. The modulo above checks the joint of the last side
            // with the first, too.
            EXPECT_NEAR(end.distance({0, 0}), x > 50 ? 55.03 : 44.97, 0.01) << i;
        }
    }
}

TEST(OffsetEdgeTest, WhereAnArcHasNoRoomItsNeighboursMeet)
{
    // An arc of radius 5 cannot go inward by 10. It is marked as deleted and returned, and the
    // lines, now at y = 10 and x = 40, are joined where they cross.
    const ElementPtr bottom = line(0, 0, 45, 0), corner = arc(45, 5, 5, 270, 360),
                     right = line(50, 5, 50, 50);
    EXPECT_EQ(OffsetEdgeCommand::offsetEdge({bottom, corner, right}, {10, 30}, 10), ElementList{corner});
    EXPECT_TRUE(corner->isDeleted);
    EXPECT_TRUE(samePoint(bottom->end(), {40, 10}));
    EXPECT_TRUE(samePoint(right->start(), {40, 10}));
}

TEST_F(OffsetTest, ALineTurnsAboutItsOtherEnd)
{
    const ElementPtr side = addLine({0, 0}, {100, 0});
    start("OffsetPointCommand", 10, false);
    tap({{99, 1}, {90, 50}});
    EXPECT_TRUE(samePoint(side->start(), {0, 0}));
    EXPECT_EQ(lengths(), "100");
    EXPECT_GT(side->end().y, 9.9f);
    // The line has turned, so its middle now lies near (50, 5).
    tap({{50, 5}});
    EXPECT_EQ(told(), textOf("OffsetPointCommand_Error1")) << "the middle is no end";
}

TEST_F(OffsetTest, ASeamThatLiesAskewStaysParallel)
{
    const auto seam = std::make_shared<SeamLineElement>(open.job().edgeStyleSet->getSeamEdgeStyle().styleId);
    seam->elements()->push_back(line(0, 0, 30, 40));
    add(seam);
    start("OffsetElementCommand", 5, false);
    // The seam is 50 long and runs along (30, 40), so 5 at right angles to it on the tapped side
    // is (4, -3).
    tap({{15, 20}, {60, 0}});
    EXPECT_TRUE(samePoint(seam->start(), {4, -3}));
    EXPECT_TRUE(samePoint(seam->end(), {34, 37}));
}

// The slanted piece goes by (5, 0) like the tapped upright one, not at right angles to itself,
// which keeps the shape of the seam.
TEST_F(OffsetTest, ABentSeamMovesAsAWhole)
{
    const auto seam = std::make_shared<SeamLineElement>(open.job().edgeStyleSet->getSeamEdgeStyle().styleId);
    *seam->elements() = {line(0, 0, 10, 10), line(10, 10, 10, 60)};
    add(seam);
    for (const char *type : {"OffsetElementCommand", "OffsetEdgeCommand"}) {
        start(type, 5, false);
        tap({{10, 30}, {40, 30}});
        EXPECT_TRUE(samePoint(seam->elements()->front()->start(), {5, 0})) << type;
        EXPECT_TRUE(samePoint(seam->elements()->back()->end(), {15, 60})) << type;
        undo();
        wait();
    }
}

TEST_F(OffsetTest, TheEndOfASeamMovesWhereverItIsTapped)
{
    const auto seam = std::make_shared<SeamLineElement>(open.job().edgeStyleSet->getSeamEdgeStyle().styleId);
    seam->elements()->push_back(line(0, 0, 60, 0));
    add(seam);
    start("OffsetPointCommand", 10, false);
    // Beyond the end and before it, on either side of the line.
    for (const Point at : {Point(61, 1), Point(61, -1), Point(59, 1), Point(59, -1)}) {
        tap({at, {55, 40}});
        EXPECT_GT(seam->end().y, 9.f) << at.x << "," << at.y;
        EXPECT_TRUE(undo());
        EXPECT_TRUE(samePoint(seam->end(), {60, 0}));
        wait();
    }
}

} // namespace
