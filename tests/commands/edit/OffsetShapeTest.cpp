/*
 * Checks a command that parts a stone top at a seam and moves one piece away by a set distance.
 * The tests start from one rectangle on a page, add seams, openings or further tops, start
 * OffsetShapeCommand with an offset and then tap, first on a seam and then on the piece to move.
 * Results are read back partly from the drawn elements and partly from the shapes built from them,
 * and compared as texts or areas. Tests that run several cases share one page, so undo has to
 * restore the drawing before the case's own elements are marked as deleted.
 */
#include "EditedPage.h"
#include "adornments/Adornments.h"
#include "commands/base/SeamCourse.h"
#include "core/Polygon.h"
#include "model/elements/AnnotationLineMeasurementElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/elements/Make.h"
#include "model/elements/SeamLineElement.h"
#include "model/elements/TextElement.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/MaterialArea.h"
#include "shapes/ShapeBuilder.h"

#include <gmock/gmock.h>
#include <numeric>

using namespace vardel;

namespace {

// Gives the sides in order from the lower left corner, the modulo joining the last corner to the
// first. Nothing is on the page until the caller adds them.
ElementList box(float left, float bottom, float right, float top)
{
    const Point corners[] = {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
    ElementList sides;
    for (int i = 0; i < 4; ++i)
        sides.push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
    return sides;
}

// GoogleTest builds a new fixture for each test, so a test can rely on the plain rectangle. The
// readers below work from the current state of the page at each call, which lets a test compare
// before, after and undone.
class OffsetShapeTest : public EditedPage
{
protected:
    OffsetShapeTest() // 300 wide and 60 high
    {
        const Point corners[] = {{0, 0}, {300, 0}, {300, 60}, {0, 60}};
        for (int i = 0; i < 4; ++i)
            addLine(corners[i], corners[(i + 1) % 4]);
    }
    void addSeam(Point from, Point to)
    {
        // The seam style matters here: seams() and seamLengths() go by style and not by element
        // type, so they find a seam drawn as a line of its own as well as a side that became a
        // seam.
        add(makeStraightSeam(from, to, open.job().edgeStyleSet->getSeamEdgeStyle().styleId));
    }
    // Widths and heights of the closed pieces.
    std::string pieces() const
    {
        std::vector<std::string> texts;
        for (const auto &[polygon, edges] : open.page().adornments->polygons) {
            // Starts at a point of the polygon and grows from there, so the origin doesn't count
            // unless the piece touches it. The polygon needs at least one point.
            Rect box(polygon->points().front(), polygon->points().front());
            box.adjustRectangle(polygon->points());
            texts.push_back(
                QString("%1x%2 ").arg(std::round(box.width())).arg(std::round(box.height())).toStdString());
        }
        // Sorted as text, so 300x60 comes before 60x140, and expected strings must follow that
        // order. Sizes are rounded to whole numbers: a piece 150.3 wide counts as 150.
        std::ranges::sort(texts);
        return std::accumulate(texts.begin(), texts.end(), std::string());
    }
    // Of the stone that is left of each piece
    std::vector<double> areas() const
    {
        std::vector<double> found;
        const auto built = buildShapesFromDrawing(open.page().entity, *open.job().edgeStyleSet, {});
        for (const auto &shape : built.shapes) {
            // A cutout inside the piece is listed apart from the outline and has to be subtracted,
            // while an opening that was cut at the edge already shows in the outline. Both ways a
            // 150 by 60 piece that loses 25 by 35 gives 9000 - 875 = 8125.
            found.push_back(createPolygonFromClockwiseOutline(shape->finishedOutline)->area());
            for (const ElementPtr &cutout : shape->unfinishedCutouts)
                found.back() -= cutoutArea(*cutout);
        }
        return found;
    }
    void addOpening(const ElementList &sides, bool isGroup)
    {
        // Clones are drawn because a caller may pass the same sides again, after the elements of
        // the earlier run were marked as deleted.
        ElementList drawn = cloneTree(sides);
        for (const ElementPtr &side : drawn)
            side->setEdgeStyle(open.job().edgeStyleSet->findByName("Cut Out - No Offset")->styleId);
        if (isGroup)
            addSink(drawn);
        else
            for (const ElementPtr &side : drawn)
                add(side, "Cut Out - No Offset");
    }
    std::vector<double> seamLengths() const // along each piece
    {
        std::vector<double> found;
        for (const auto &shape :
             buildShapesFromDrawing(open.page().entity, *open.job().edgeStyleSet, {}).shapes) {
            // A piece without a seam still gets its entry of 0, so the number of entries also
            // tells the number of pieces.
            found.push_back(0);
            for (const ElementPtr &side : shape->finishedOutline)
                if (open.job().edgeStyleSet->is(side->edgeStyle, kSeam))
                    found.back() += side->length();
        }
        return found;
    }
    std::string seams() const // where they begin
    {
        std::vector<float> places;
        // Deleted elements stay in the list, so without this check seams that an undo or a move
        // has taken away would still be counted.
        for (const ElementPtr &element : open.page().entity.elements)
            if (!element->isDeleted && open.job().edgeStyleSet->is(element->edgeStyle, kSeam))
                places.push_back(std::round(std::min(element->start().x, element->end().x) * 100) / 100);
        // Sorted as numbers, unlike the texts in pieces(), so the places read from left to right.
        // The rounding to two decimals keeps float noise out of values such as 155.08.
        std::ranges::sort(places);
        std::string text;
        for (const float place : places)
            text += QString::number(place).toStdString() + " ";
        return text;
    }
};

TEST_F(OffsetShapeTest, ATopPartsAtItsSeam)
{
    addSeam({150, 0}, {150, 60});
    const std::string before = lengths();
    start("OffsetShapeCommand", "offset", 5.08f);
    tap({{150, 30}});
    ASSERT_FALSE(command()->highlightedElements().isEmpty());
    // The test reads which side the command has marked and taps on that side, so it holds
    // whichever one the command prefers.
    const Rect marked = command()->highlightedElements()[1].element->boundingBox();
    const float aside = marked.center().x > 150 ? 1 : -1;
    tap({{150 + 40 * aside, 30}});
    // Both pieces keep their size and have a side of 60 at the cut. One seam stays at 150, the
    // other lies at 150 + 5.08 = 155.08 or 150 - 5.08 = 144.92.
    EXPECT_EQ(lengths(), "60 60 60 60 150 150 150 150");
    EXPECT_EQ(seams(), aside > 0 ? "150 155.08 " : "144.92 150 ");
    EXPECT_EQ(pieces(), "150x60 150x60 ");
    EXPECT_TRUE(undo());
    EXPECT_EQ(lengths(), before);
    EXPECT_TRUE(redo());
    EXPECT_EQ(seams(), aside > 0 ? "150 155.08 " : "144.92 150 ");
}

TEST_F(OffsetShapeTest, AMeasuredLegLeavesTheTopWithTheSeamOfTheOtherLeg)
{
    // Two legs stand on the top, from 20 to 80 and from 220 to 280. Their seams start and end 0.2
    // inside those edges, and the corners of the legs lie up to 0.1 above the seams, so pieces and
    // seams only meet within a tolerance.
    const float legs[] = {20, 220};
    for (const float left : legs)
        addSeam({left + 0.2f, 60}, {left + 59.8f, 60});
    for (const float left : legs) { // whose corners miss the ends of their seams
        addLine({left + 0.2f, 60.02f}, {left + 59.8f, 60.02f});
        addLine({left + 60, 60.1f}, {left + 60, 200});
        addLine({left + 60, 200}, {left, 200});
        addLine({left, 200}, {left, 60.1f});
    }
    start("OffsetShapeCommand", "offset", 30);
    tap({{25, 60}, {50, 150}});
    // The tapped leg ended at 200 and has moved up by 30.
    EXPECT_NEAR(boundingBoxOf(open.page().entity.elements).height(), 230, 0.1);
    using testing::DoubleNear, testing::ElementsAre;
    // The top keeps a seam for both legs, 60 + 60 = 120 along one piece, and each leg has its own
    // of 60, also the one that wasn't moved.
    EXPECT_THAT(seamLengths(), ElementsAre(DoubleNear(120, 1), DoubleNear(60, 1), DoubleNear(60, 1)));
}

TEST_F(OffsetShapeTest, ASeamRightBesideACornerLeavesNoStubThere)
{
    // The lower side has a corner 0.3 to the right of the seam and the upper side one 0.3 to the
    // left of it.
    const Point corners[] = {{0, 100}, {150.3f, 100}, {300, 100}, {300, 160}, {149.7f, 160}, {0, 160}};
    for (int i = 0; i < 6; ++i)
        addLine(corners[i], corners[(i + 1) % 6]);
    addSeam({150, 100}, {150, 160});
    start("OffsetShapeCommand", "offset", 30);
    tap({{150, 130}, {280, 130}});
    // The cut goes to the corners that are there: the left piece measures 150.3 below and 149.7
    // above, the right one the reverse. A cut at exactly 150 would add sides of 0.3 to this list.
    // Two of the 60s and both 300s belong to the untouched rectangle.
    EXPECT_EQ(lengths(), "60 60 60 60 60 60 149.7 149.7 150.3 150.3 300 300");
    EXPECT_EQ(pieces(), "150x60 150x60 300x60 ");
}

TEST_F(OffsetShapeTest, WhatLiesInThePieceMovesAlong)
{
    addSeam({150, 0}, {150, 60});
    const auto hole = [this](float left) {
        const Point corners[] = {{left, 20}, {left + 30, 20}, {left + 30, 40}, {left, 40}};
        ElementList sides;
        for (int i = 0; i < 4; ++i)
            sides.push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
        return sides;
    };
    // Holds three parts for the left piece, then three for the right: the last side of a loose
    // hole, a sink and a text. The side stands for its hole, as its left edge is where the hole
    // begins.
    ElementList parts;
    for (const float left : {100.f, 200.f}) {
        for (const ElementPtr &side : hole(left))
            add(side, "Cut Out - No Offset");
        parts.push_back(open.page().entity.elements.back());
        parts.push_back(addSink(hole(left - 35)));
        const auto text = std::make_shared<TextElement>();
        text->text = "Island";
        text->setStart({left, 50});
        text->setTextFontSize(2);
        text->setWidthHeight(4, 2);
        parts.push_back(add(text));
    }
    // Reaches 10 into both pieces, so it belongs to neither and has to stay where it is.
    const ElementPtr acrossTheSeam = addLine({140, 5}, {160, 5});
    start("OffsetShapeCommand", "offset", 30);
    tap({{150, 30}});
    const bool isRight = command()->highlightedElements()[1].element->boundingBox().center().x > 150;
    const auto places = [&parts] {
        std::vector<float> found;
        for (const ElementPtr &part : parts)
            found.push_back(part->boundingBox().left);
        return found;
    };
    const std::vector<float> before = places();
    std::vector<float> after = before;
    // Only the three parts on the moved side shift, entries 3 to 5 by 30 to the right or entries 0
    // to 2 by 30 to the left.
    for (std::size_t i = 0; i < 3; ++i)
        after[i + (isRight ? 3 : 0)] += isRight ? 30 : -30;
    tap({{isRight ? 280.f : 20.f, 10}});
    EXPECT_EQ(places(), after);
    EXPECT_EQ(acrossTheSeam->start().x, 140);
    EXPECT_TRUE(undo());
    EXPECT_EQ(places(), before);
}

TEST_F(OffsetShapeTest, AnOpeningAcrossTheSeamPartsWithTheStone)
{
    const auto circle = [](Point center, float radius) {
        const auto ellipse = std::make_shared<EllipseElement>(center, radius);
        ellipse->createArcElements();
        return ellipse;
    };
    const auto join = [](ElementList one, const ElementList &other) {
        one.insert(one.end(), other.begin(), other.end());
        return one;
    };
    const ElementList sink = box(125, 12.5, 175, 47.5);
    // The openings lie evenly about the seam at 150, so both pieces of 9000 lose the same. The one
    // that sticks out counts only from 0 to 40 in height, 25 * 40 = 1000, and the circle loses
    // half of its area, 3.1416 * 20 * 20 / 2 = 628.3.
    const struct {
        const char *name;
        ElementList sides;
        bool isGroup;
        double area; // of each piece
    } openings[] = {
        {"sink", sink, true, 9000 - 25 * 35},
        {"sink of two bowls", join(box(120, 10, 145, 40), box(155, 10, 180, 40)), true, 9000 - 25 * 30},
        {"sink that sticks out", box(125, -5, 175, 40), true, 9000 - 25 * 40},
        {"round sink", {circle({150, 30}, 20)}, true, 9000 - 628.3},
        {"loose lines", sink, false, 9000 - 25 * 35},
        {"circle", {circle({150, 30}, 20)}, false, 9000 - 628.3},
    };
    addSeam({150, 0}, {150, 60});
    for (const auto &[name, sides, isGroup, area] : openings) {
        SCOPED_TRACE(name);
        const std::size_t drawn = open.page().entity.elements.size();
        addOpening(sides, isGroup);
        const std::string before = lengths();
        start("OffsetShapeCommand", "offset", 30);
        tap({{150, 55}, {280, 5}});
        EXPECT_THAT(
            areas(), testing::ElementsAre(testing::DoubleNear(area, 1), testing::DoubleNear(area, 1)));
        // The two bowls end 5 before the seam and start 5 after it, so neither is cut and their
        // one group becomes a group in each piece.
        const auto groups = std::ranges::count_if(open.page().entity.elements, [](const ElementPtr &element) {
            return !element->isDeleted && element->type() == ElementType::DropIn;
        });
        EXPECT_EQ(groups, name == std::string("sink of two bowls") ? 2 : 0); // one that was cut is a side
        EXPECT_TRUE(undo());
        EXPECT_EQ(lengths(), before);
        // The count was taken before the opening was drawn, so this clears the opening and
        // whatever the command appended, and leaves the rectangle and its seam for the next case.
        for (std::size_t i = drawn; i < open.page().entity.elements.size(); ++i)
            open.page().entity.elements[i]->isDeleted = true;
    }
}

TEST_F(OffsetShapeTest, AnOpeningAtTheEdgeOfAPieceGoesWithIt)
{
    // In the first case both pieces lose 50 * 40 of their 9000. In the second the opening reaches
    // 0.5 past the seam and goes wholly with the left piece, which grows to 150.5 * 60 = 9030
    // while the other shrinks to 149.5 * 60 = 8970. A straight cut at 150 would give 7020 and 8980
    // instead.
    const struct {
        const char *name;
        std::vector<ElementList> openings;
        std::vector<double> areas;
    } cases[]
        = {{"past the front", {box(60, -5, 110, 40), box(190, -5, 240, 40)}, {7000, 7000}},
           {"some millimetres past the seam", {box(100.5f, 10, 150.5f, 50)}, {9030 - 50 * 40, 8970}}};
    addSeam({150, 0}, {150, 60});
    const std::size_t drawn = open.page().entity.elements.size();
    for (const auto &[name, openings, expected] : cases)
        for (const bool isGroup : {true, false}) {
            SCOPED_TRACE(std::string(name) + (isGroup ? ", a group" : ""));
            for (const ElementList &sides : openings)
                addOpening(sides, isGroup);
            const std::string before = lengths();
            start("OffsetShapeCommand", "offset", 100);
            tap({{150, 55}});
            const bool isRight = command()->highlightedElements()[1].element->boundingBox().center().x > 150;
            tap({{isRight ? 280.f : 20.f, 55}});
            // Compared without order, since either side may be the one that moved.
            EXPECT_THAT(areas(), testing::UnorderedPointwise(testing::DoubleNear(1), expected));
            EXPECT_TRUE(undo());
            EXPECT_EQ(lengths(), before);
            for (std::size_t i = drawn; i < open.page().entity.elements.size(); ++i)
                open.page().entity.elements[i]->isDeleted = true;
        }
}

TEST_F(OffsetShapeTest, SeamsOnEitherSideOfASinkPartTheTop)
{
    // The two seams stop at the edges of the sink, which spans the 35 between them. Both are
    // tapped before the piece, because only together with the sink do they part the top.
    addSeam({150, 0}, {150, 12.5});
    addSeam({150, 47.5}, {150, 60});
    for (const bool isGroup : {true, false}) {
        SCOPED_TRACE(isGroup);
        ElementList sink{
            line(125, 12.5, 175, 12.5), line(175, 12.5, 175, 47.5), line(175, 47.5, 125, 47.5),
            line(125, 47.5, 125, 12.5)};
        for (const ElementPtr &side : sink)
            side->setEdgeStyle(open.job().edgeStyleSet->findByName("Cut Out - No Offset")->styleId);
        // The list then holds the group instead of its sides, so the loop at the end marks the
        // right element as deleted.
        if (isGroup)
            sink = {addSink(sink)};
        else
            for (const ElementPtr &side : sink)
                add(side, "Cut Out - No Offset");
        const std::string before = lengths();
        start("OffsetShapeCommand", "offset", 30);
        tap({{150, 5}, {150, 55}, {20, 5}});
        EXPECT_THAT(
            areas(), testing::ElementsAre(testing::DoubleNear(8125, 1), testing::DoubleNear(8125, 1)));
        EXPECT_TRUE(undo());
        EXPECT_EQ(lengths(), before);
        for (const ElementPtr &element : sink)
            element->isDeleted = true;
    }
}

TEST_F(OffsetShapeTest, LengthsGoWithWhatTheyMeasure)
{
    addSeam({150, 0}, {150, 60});
    // The first length measures the left piece and stays, the next two belong to the right piece
    // and move by 30. The last two run across the seam, so they no longer measure one piece and
    // disappear.
    const std::pair<Point, Point> places[]
        = {{{0, -5}, {150, -5}},
           {{150, -5}, {300, -5}},
           {{305, 0}, {305, 60}},
           {{0, -12}, {300, -12}},
           {{100, 30}, {200, 30}}};
    for (const auto &[from, to] : places) {
        const auto length = std::make_shared<AnnotationLineMeasurementElement>();
        length->setStart(from);
        length->setEnd(to);
        add(length);
    }
    const auto shown = [this] {
        std::string texts;
        for (const ElementPtr &element : open.page().entity.elements)
            if (element->type() == ElementType::AnnotationLineMeasurement && !element->isDeleted)
                texts += QString("%1-%2 ").arg(element->start().x).arg(element->end().x).toStdString();
        return texts;
    };
    const std::string before = shown();
    start("OffsetShapeCommand", "offset", 30);
    tap({{150, 30}, {280, 10}});
    EXPECT_EQ(shown(), "0-150 180-330 335-335 ");
    EXPECT_TRUE(undo());
    EXPECT_EQ(shown(), before);
}

TEST_F(OffsetShapeTest, ASinkInTheCornerOfTwoTopsPartsWithThem)
{
    const Point corners[] = {{300, 0}, {360, 0}, {360, 200}, {300, 200}}; // beside the first
    for (int i = 0; i < 4; ++i)
        addLine(corners[i], corners[(i + 1) % 4]);
    addSeam({300, 0}, {300, 60});
    ElementList sink{
        line(280, 10, 320, 10), line(320, 10, 320, 50), line(320, 50, 280, 50), line(280, 50, 280, 10)};
    for (const ElementPtr &side : sink)
        side->setEdgeStyle(open.job().edgeStyleSet->findByName("Cut Out - No Offset")->styleId);
    addSink(sink);
    start("OffsetShapeCommand", "offset", 30);
    tap({{300, 55}, {100, 30}});
    // The sink is 40 by 40 and lies half in each top, 20 to either side of the seam at 300.
    const double longer = 300 * 60 - 20 * 40, shorter = 60 * 200 - 20 * 40;
    EXPECT_THAT(
        areas(), testing::ElementsAre(testing::DoubleNear(longer, 1), testing::DoubleNear(shorter, 1)));
}

TEST_F(OffsetShapeTest, TopsDrawnAsOutlinesBothHaveTheirSeamAndTheirPartOfTheSink)
{
    const std::size_t drawn = open.page().entity.elements.size();
    for (const float miss : {0.f, 0.3f}) { // measured tops don't quite touch
        SCOPED_TRACE(miss);
        // With a miss of 0.3 the upper top is 59.7 wide and 139.7 high, and its lower side lies
        // 0.3 above the seam.
        const Point corners[] = {{miss, 60 + miss}, {miss, 200}, {60, 200}, {60, 60 + miss}};
        for (int i = 0; i < 4; ++i)
            addLine(corners[i], corners[(i + 1) % 4]);
        const ElementList sink{
            line(10, 45, 50, 45), line(50, 45, 50, 75), line(50, 75, 10, 75), line(10, 75, 10, 45)};
        for (const ElementPtr &side : sink)
            side->setEdgeStyle(open.job().edgeStyleSet->findByName("Cut Out - No Offset")->styleId);
        addSink(sink);
        addSeam({0, 60}, {60, 60});
        const std::string before = lengths();
        start("OffsetShapeCommand", "offset", 30);
        tap({{5, 60 + miss}}); // nearer to a side than to the seam
        ASSERT_FALSE(command()->highlightedElements().isEmpty());
        const bool isUpper = command()->highlightedElements()[1].element->boundingBox().bottom > 65;
        tap({{30, isUpper ? 150.f : 10.f}});
        using testing::DoubleNear, testing::ElementsAre, testing::UnorderedElementsAre;
        // The sink reaches 15 into both tops, less the miss in the upper one. For 0.3 that is 59.7
        // * 139.7 - 40 * 14.7, about 7752, so the gap isn't filled with stone.
        EXPECT_THAT(
            areas(),
            UnorderedElementsAre(
                DoubleNear(300 * 60 - 40 * 15, 1),
                DoubleNear((60 - miss) * (140 - miss) - 40 * (15 - miss), 1)));
        // The sink takes 40 out of the seam of 60, which leaves 10 on either side of it.
        EXPECT_THAT(seamLengths(), ElementsAre(DoubleNear(20, 0.5), DoubleNear(20, 0.5)));
        EXPECT_TRUE(undo());
        EXPECT_EQ(lengths(), before);
        for (std::size_t i = drawn; i < open.page().entity.elements.size(); ++i)
            open.page().entity.elements[i]->isDeleted = true;
    }
}

TEST_F(OffsetShapeTest, ThePieceEndsWhereAnotherSeamGoesOn)
{
    addSeam({100, 0}, {100, 60});
    addSeam({200, 0}, {200, 60});
    start("OffsetShapeCommand", "offset", 10);
    tap({{200, 30}});
    // Taking back the seam tap must clear the marks and let the same seam be tapped again within
    // the same run.
    command()->undoLastStep();
    EXPECT_TRUE(command()->highlightedElements().isEmpty());
    tap({{200, 30}, {280, 30}});
    // The seam at 100 wasn't tapped, so it remains a seam line inside a top of 200 and appears by
    // name at the end of the lengths. The tapped one has become a side at 200 and another at 210.
    EXPECT_EQ(seams(), "100 200 210 ");
    EXPECT_EQ(lengths(), "60 60 60 60 100 100 200 200 SeamLine");
}

TEST_F(OffsetShapeTest, OfThreeTopsThatMeetInACornerEachEndCanBePulledOff)
{
    for (const ElementList &sides : {box(240, 60, 300, 200), box(300, 0, 380, 60)})
        for (const ElementPtr &side : sides)
            add(side);
    addSeam({240, 60}, {300, 60});
    addSeam({300, 0}, {300, 60});
    start("OffsetShapeCommand", "offset", 30);
    // Two moves in one run: after the upper top has moved, the command takes the next seam tap
    // without a new start.
    tap({{270, 60}, {270, 190}, {300, 30}, {370, 30}});
    EXPECT_EQ(pieces(), "300x60 60x140 80x60 ");
    const Rect page = boundingBoxOf(open.page().entity.elements);
    // The right top ended at 380 and the upper one at 200, and both moved by 30.
    EXPECT_EQ(page.width(), 410);
    EXPECT_EQ(page.height(), 230);
}

TEST_F(OffsetShapeTest, ASeamThroughBothLegsOfATopPartsThemFromTheRest)
{
    // A top with two legs of 60 and a gap from 60 to 140 between them. The seam at 200 is one line
    // that also crosses the gap.
    const Point corners[]
        = {{0, 100}, {0, 250}, {60, 250}, {60, 160}, {140, 160}, {140, 250}, {200, 250}, {200, 100}};
    for (int i = 0; i < 8; ++i)
        addLine(corners[i], corners[(i + 1) % 8]);
    addSeam({0, 200}, {200, 200});
    const std::string before = lengths();
    start("OffsetShapeCommand", "offset", 10);
    tap({{30, 200}, {30, 120}});
    // One tap on the seam cuts both legs, leaving the body of 200 by 100 and two ends of 60 by 50.
    // The seams begin at 0 and 140, twice each, for the body and the leg; they keep these places
    // because the move is vertical.
    EXPECT_EQ(pieces(), "200x100 300x60 60x50 60x50 ");
    EXPECT_EQ(seams(), "0 0 140 140 ");
    EXPECT_TRUE(undo());
    EXPECT_EQ(lengths(), before);
}

TEST_F(OffsetShapeTest, ASeamWithoutAPieceAsksForAnother)
{
    addSeam({100, 0}, {100, 60});
    addSeam({200, 0}, {200, 60});
    addSeam({0, 30}, {300, 30});
    // One run goes through the messages in order, so each tap depends on the state left by the one
    // before. An offset of 0 is refused at the seam tap, and the setting can be changed without
    // starting again.
    start("OffsetShapeCommand", "offset", 0);
    tap({{100, 15}});
    EXPECT_EQ(told(), textOf("OffsetShapeCommand_Error"));
    command()->setSetting("offset", 5.f);
    tap({{150, 200}}); // no seam
    EXPECT_EQ(told(), textOf("OffsetShapeCommand_Hint"));
    tap({{100, 15}});
    EXPECT_EQ(open.designer.hintText, textOf("OffsetShapeCommand_Hint2"));
    // A seam is already chosen here, so these taps are taken as the choice of a piece. The same
    // seam again and a different seam get different messages.
    tap({{100, 15}});
    EXPECT_EQ(told(), textOf("OffsetShapeCommand_Error2"));
    tap({{200, 15}});
    EXPECT_EQ(told(), textOf("OffsetShapeCommand_Error1"));
}

} // namespace
