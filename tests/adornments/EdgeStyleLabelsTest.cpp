/*
 * Checks where edge style labels stand, what they say and how many there are, both on the canvas
 * and on paper, along with the dimensions and angles that depend on the same grouping of lines
 * into sides. A test draws a page, hands it to the fixture's adorn(), and then reads the
 * adornments that this leaves in the fixture. Paper labels come from edgeStyleLabelsOf(), which
 * takes the adornments or a single shape, so adorn() must run before the first kind. Text is sized
 * by a fixed formula, which lets the expected distances be worked out by hand.
 */
#include "adornments/EdgeStyleLabels.h"

#include "adornments/Adorned.h"
#include "adornments/ShapeEdgeLines.h"
#include "core/Geometry.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/entities/DrawingEntity.h"

#include <gmock/gmock.h>

using namespace vardel;
using namespace testing;

// Size depends only on the number of characters and the font size, not on installed fonts. At 3.5,
// "EP" is 4.2 wide and 4.55 high, so a label whose middle is 0.5 plus half its height from the
// edge stands 2.775 away. That distance returns in many checks below.
static Rect measure(const QString &text, float fontSize, const QString &)
{
    return Rect(float(text.size()) * fontSize * 0.6f, fontSize * 1.3f);
}

static std::shared_ptr<TextElement> note(const char *text, Point at)
{
    const auto element = std::make_shared<TextElement>();
    element->text = text;
    element->setStart(at);
    element->setWidthHeight(6, 3);
    element->finalizeGeometry();
    return element;
}

class EdgeStyleLabelsTest : public Test
{
protected:
    // Replaces the page and the adornments of an earlier call, so a test can go through several
    // pages. It returns void because fatal assertions need that.
    void adorn(const ElementList &page)
    {
        drawing.elements = page;
        // The drawing is finalized with its new elements before the adornments are calculated from
        // it.
        drawing.finalizeForRendering();
        adornments = calculateAdornments({drawing, EdgeStyleSetEntity::builtIn(), &measure});
        ASSERT_TRUE(adornments);
    }
    QStringList texts() const
    {
        QStringList list;
        for (const auto &label : adornments->allEdgeStyleLabels())
            list << label->text;
        // Sorted so that comparisons don't depend on the order of the labels. Repeated texts stay
        // in the list, which is what lets tests count them.
        list.sort();
        return list;
    }

    DrawingEntity drawing;
    AdornmentsPtr adornments;
};

TEST_F(EdgeStyleLabelsTest, StandInsideTheirEdgesAndReadFromLeftToRight)
{
    ElementList page = lShape();
    page[0]->setEdgeStyle(kWall);
    adorn(page);
    EXPECT_EQ(texts(), QStringList({"EP", "EP", "EP", "EP", "EP", "X"}));
    for (const auto &label : adornments->allEdgeStyleLabels()) {
        EXPECT_TRUE(adornments->polygons[0].first->containsPoint(label->start));
        // A cosine that isn't negative means the text is not upside down. The small slack admits
        // vertical labels, whose cosine may come out just below zero.
        EXPECT_GE(std::cos(label->angle), -1e-5);
        const double away
            = label->start.distance(geometry::midPoint(label->baseLineStart, label->baseLineEnd));
        EXPECT_NEAR(away, 0.5 + 3.5 * 1.3 / 2, 0.01);
    }
}

TEST_F(EdgeStyleLabelsTest, StandBesideTheMiddleOfArcs)
{
    ElementList page = chain({{200, 0}, {0, 0}, {0, 60}, {200, 60}});
    // The half circle closes the open right end from (200, 0) to (200, 60), so its middle lies at
    // (230, 30), from where the distance of the label is taken.
    add(page, styled({arc(200, 30, 30, -90, 90)}, kWall));
    adorn(page);
    EXPECT_EQ(texts(), QStringList({"EP", "EP", "EP", "X"}));
    for (const auto &label : adornments->allEdgeStyleLabels())
        if (label->text == "X") {
            EXPECT_NEAR(label->start.distance({230, 30}), 0.5 + 3.5 * 1.3 / 2, 0.01);
        }
    const AdornmentContext context{drawing, EdgeStyleSetEntity::builtIn(), &measure};
    EXPECT_EQ(edgeStyleLabelsOf(context, *adornments, {}).size(), 4u) << "on paper, too";
    // Two half circles form a closed circle of radius 50, and a label inside it must be nearer to
    // the center than that.
    adorn(styled({arc(50, 50, 50, 0, 180), arc(50, 50, 50, 180, 360)}, kWall)); // a round table
    for (const EdgeStyleLabelPtr &label : edgeStyleLabelsOf(context, *adornments, {}))
        EXPECT_LT(label->start.distance({50, 50}), 50);
}

TEST_F(EdgeStyleLabelsTest, OnPaperRoundedCornersHaveTheirNamesWithinTheStone)
{
    ElementList page = chain({{65, 115}, {65, 0}, {0, 0}, {0, 200}, {200, 200}, {200, 165}});
    add(page, chain({{170, 135}, {85, 135}}));
    add(page, styled({arc(170, 165, 30, 270, 360), arc(85, 115, 20, 90, 180)}, kWall));
    adorn(page);
    const AdornmentContext context{drawing, EdgeStyleSetEntity::builtIn(), &measure};
    int count = 0;
    for (const EdgeStyleLabelPtr &label : edgeStyleLabelsOf(context, *adornments, {}))
        if (label->text == "X") {
            ++count;
            // The two arcs bend in opposite ways. The center of the inner corner, (85, 115), lies
            // outside the stone, so its label must be farther away than the radius of 20. The
            // center of the outer corner, (170, 165), lies within the stone, so there the label
            // must be nearer than 30.
            const bool isInnerCorner = label->start.x < 100;
            EXPECT_TRUE(
                isInnerCorner ? label->start.distance({85, 115}) > 20
                              : label->start.distance({170, 165}) < 30);
        }
    EXPECT_EQ(count, 2);
}

TEST_F(EdgeStyleLabelsTest, SidesOfASinkAreNamedInsideIt)
{
    constexpr float kMissed = 0.03f; // measured lines never quite meet the arcs
    ElementList page = rectangle(0, 0, 300, 65);
    // The straight sides are shifted outward by 0.03 and thus miss the ends of the arcs. The sink
    // must still be taken as one closed outline, with names for its four sides and none for its
    // corners.
    ElementList sink{line(102, 10 - kMissed, 168, 10 - kMissed), arc(168, 12, 2, 270, 360),
                     line(170 + kMissed, 12, 170 + kMissed, 48), arc(168, 48, 2, 0, 90),
                     line(168, 50 + kMissed, 102, 50 + kMissed), arc(102, 48, 2, 90, 180),
                     line(100 - kMissed, 48, 100 - kMissed, 12), arc(102, 12, 2, 180, 270)};
    add(page, styled(sink, kWall));
    adorn(page);
    EXPECT_EQ(texts().count("X"), 4);
    for (const auto &label : adornments->allEdgeStyleLabels())
        if (label->text == "X") {
            EXPECT_TRUE(Rect(Point{100, 10}, Point{170, 50}).containsPoint(label->start)) << label->start.y;
        }
}

TEST_F(EdgeStyleLabelsTest, AnApplianceWithinASideHasItsOwnName)
{
    // The side of 300 is drawn in three pieces, and the middle one, from 100 to 160, gets another
    // style. That makes three labels on this side, with X at 130, and three more on the other
    // sides.
    ElementList page = closed({{0, 0}, {100, 0}, {160, 0}, {300, 0}, {300, 60}, {0, 60}});
    page[1]->setEdgeStyle(kWall);
    adorn(page);
    EXPECT_EQ(texts(), QStringList({"EP", "EP", "EP", "EP", "EP", "X"}));
    for (const auto &label : adornments->allEdgeStyleLabels())
        if (label->text == "X") {
            EXPECT_NEAR(label->start.x, 130, 0.01);
        }
}

TEST_F(EdgeStyleLabelsTest, TouchingPiecesEachNameTheirOwnSide)
{
    constexpr int kMitered = 11;
    for (const bool isMitredFirst : {true, false}) { // the top of an island and the leg at its end
        ElementList page = rectangle(0, 0, 200, 65), leg = rectangle(200, 0, 290, 65);
        (isMitredFirst ? page[2] : leg[0])->setEdgeStyle(kMitered);
        add(page, leg);
        adorn(page);
        const AdornmentContext context{drawing, EdgeStyleSetEntity::builtIn(), &measure};
        const auto onCanvas = adornments->allEdgeStyleLabels();
        const EdgeStyleLabels onPaper = edgeStyleLabelsOf(context, *adornments, {});
        // The paper labels are copied into the container type of the canvas labels so that one
        // loop can check both.
        for (const auto &labels : {onCanvas, {onPaper.begin(), onPaper.end()}}) {
            QStringList between;
            for (const auto &label : labels)
                if (std::abs(label->start.x - 200) < 10 && label->start.y > 5 && label->start.y < 60)
                    between << (label->start.x < 200 ? "top " : "leg ") + label->text;
            EXPECT_THAT(
                between,
                isMitredFirst ? UnorderedElementsAre("top MTR", "leg EP")
                              : UnorderedElementsAre("top EP", "leg MTR"));
            // Two labels where the pieces touch, one at either far end, and one for each long
            // side, which runs through both pieces.
            EXPECT_EQ(labels.size(), 6u) << "those of the long sides are shared";
        }
    }
}

TEST_F(EdgeStyleLabelsTest, ARoundedCornerSharesTheNamesOfItsSides)
{
    ElementList page = chain({{10, 0}, {200, 0}, {200, 60}, {0, 60}, {0, 10}});
    // The arc has the style of the sides it joins, so it needs no label of its own and four
    // remain.
    add(page, styled({arc(10, 10, 10, 180, 270)}, page.front()->edgeStyle));
    adorn(page);
    EXPECT_EQ(texts(), QStringList({"EP", "EP", "EP", "EP"}));
}

TEST_F(EdgeStyleLabelsTest, ATextBesideTheEdgeReplacesItsLabel)
{
    ElementList page = rectangle(0, 0, 300, 100);
    // Lies 5 from the side at y = 0 and takes the place of that side's label, although it is
    // written in lower case.
    page.push_back(note("ep", {150, 5}));
    page.push_back(note("EP", {150, 55})); // too far from all
    adorn(page);
    EXPECT_EQ(texts(), QStringList({"EP", "EP", "EP"}));
    // The four lines of the rectangle come first, so page[3] is the side at y = 0 and page[4] the
    // first note. The search ignores case as well.
    EXPECT_EQ(findClosestTextLabelToElement(page, *page[3], 6, "Ep"), page[4]);
    EXPECT_FALSE(findClosestTextLabelToElement(page, *page[3], 2, "X"));
}

TEST_F(EdgeStyleLabelsTest, ASeamIsNamedOnBothSidesAndCutsTheEdges)
{
    // of the front, and where the seam ends, as measured
    for (const auto &[bend, end] : {std::pair(0.f, 0.f), {0.05f, 0.f}, {0.f, 0.02f}, {0.6f, 0.6f}}) {
        // The front consists of two lines that meet at x = 100, while the back is a single line
        // that the seam has to cut. Two pieces of each plus the two ends make six EP labels, even
        // where the bend and the end of the seam miss each other by a few hundredths.
        ElementList page = chain({{100, bend}, {0, 0}, {0, 60}, {300, 60}, {300, 0}, {100, bend}});
        page.push_back(seam({100, 60}, {100, end}));
        adorn(page);
        EXPECT_EQ(texts().count("SEAM"), 2);
        EXPECT_EQ(texts().count("EP"), 6) << bend << ' ' << end;
    }
}

TEST_F(EdgeStyleLabelsTest, ASeamAlongAPartOfASideIsNamedForBothPieces)
{
    ElementList page = rectangle(0, 0, 300, 60);
    // The second piece touches the first along y = 0 from 0 to 60 only, where the seam lies. The
    // remaining 240 of that side still need their EP.
    add(page, rectangle(0, -170, 60, 0));
    page.push_back(seam({0, 0}, {60, 0}));
    adorn(page);
    EXPECT_EQ(texts().count("SEAM"), 2);
    EXPECT_EQ(texts().count("EP"), 7) << "none beside the seam";
    // Taken piece by piece, the larger one has four EP sides, including the rest of its divided
    // side, and the smaller one three. Together these are the seven counted above, and either
    // piece names the seam once.
    for (const auto &piece : build(page).shapes) {
        QStringList onItsLabel;
        for (const auto &label : edgeStyleLabelsOf(*piece, EdgeStyleSetEntity::builtIn(), &measure, {}))
            onItsLabel << label->text;
        EXPECT_EQ(onItsLabel.count("SEAM"), 1);
        EXPECT_EQ(onItsLabel.count("EP"), piece->origin().y > 0 ? 4 : 3);
    }
}

TEST_F(EdgeStyleLabelsTest, ASplashThatWasDrawnFirstLeavesTheWallsNamesToTheTop)
{
    // The side at y = 60 is drawn twice, first by the splash and then by the top, and only the
    // line of the top is a wall. The seam divides it, which gives two labels, and both must stand
    // on the side of the top.
    ElementList page = rectangle(0, 60, 300, 70), top = rectangle(0, 0, 300, 60);
    top[1]->setEdgeStyle(kWall);
    add(page, top);
    page.push_back(seam({100, 60}, {100, 0}));
    adorn(page);
    EXPECT_EQ(texts().count("X"), 2);
    for (const auto &label : adornments->allEdgeStyleLabels())
        if (label->text == "X") {
            EXPECT_LT(label->start.y, 60);
        }
}

TEST_F(EdgeStyleLabelsTest, PiecesThatWereMovedApartHaveEachTheNameOfTheirSeam)
{
    constexpr int kForReference = 0;
    for (const float gap : {1.f, 5.f, 100.f})
        for (const auto &[hasOtherSeam, hasCabinets] :
             {std::pair(false, false), {true, false}, {false, true}}) {
            // The facing sides lie at 200 and 200 + gap. Their labels belong inside their own
            // pieces, about 3 from the seam, so a gap of 1 must not merge them into one.
            ElementList page = rectangle(0, 0, 200, 60), other = rectangle(200 + gap, 0, 300 + gap, 60);
            page[2]->setEdgeStyle(kSeamEdge);
            other[0]->setEdgeStyle(kSeamEdge);
            add(page, other);
            if (hasOtherSeam)
                page.push_back(seam({80, 60}, {80, 0}));
            if (hasCabinets)
                add(page, rectangle(0, 0, 300 + gap, 57, kForReference));
            adorn(page);
            std::vector<float> places;
            for (const auto &label : adornments->allEdgeStyleLabels())
                if (label->text == "SEAM" && label->start.x > 100)
                    places.push_back(label->start.x);
            const auto about = [](float place) { return FloatNear(place, 3); };
            EXPECT_THAT(places, UnorderedElementsAre(about(197), about(203 + gap))) << gap << hasCabinets;
        }
}

TEST_F(EdgeStyleLabelsTest, LabelsThatMeetInACornerMoveApart)
{
    // With a side of only 12, labels near its ends get in each other's way. Left alone, the first
    // would stand at (2.775, 6), which is 2.775 in from the middle of its side, so a larger
    // distance shows that it has moved.
    ElementList page = closed({{0, 0}, {0, 12}, {12, 12}, {60, 0}});
    page[0]->setEdgeStyle(kWall);
    adorn(page);
    const auto labels = adornments->allEdgeStyleLabels();
    ASSERT_GE(labels.size(), 2u);
    EXPECT_GT(labels[0]->start.distance({2.775f, 6}), 0.5) << "nothing was in its way";
    for (size_t i = 0; i < labels.size(); ++i)
        for (size_t k = 0; k < i; ++k)
            EXPECT_FALSE(labels[i]->isOverlapped(*labels[k])) << i << ' ' << k;
}

TEST_F(EdgeStyleLabelsTest, PaperHasALookOfItsOwn)
{
    adorn(rectangle(0, 0, 300, 60));
    const AdornmentContext context{drawing, EdgeStyleSetEntity::builtIn(), &measure};
    const EdgeStyleLabels labels = edgeStyleLabelsOf(context, *adornments, {.fontSize = 9});
    ASSERT_EQ(labels.size(), 4u);
    for (const EdgeStyleLabelPtr &label : labels) {
        EXPECT_EQ(label->textFontSize, 9);
        EXPECT_TRUE(adornments->polygons[0].first->containsPoint(label->start));
    }
    const auto shape = build(rectangle(0, 0, 300, 60)).shapes.at(0);
    EXPECT_EQ(edgeStyleLabelsOf(*shape, EdgeStyleSetEntity::builtIn(), &measure, {}).size(), 4u);
    // Two lines don't close an outline, so there is no inside for the labels to stand in and the
    // result must be empty.
    shape->finishedOutline = shape->unfinishedOutline = chain({{0, 0}, {300, 0}, {300, 60}});
    EXPECT_TRUE(edgeStyleLabelsOf(*shape, EdgeStyleSetEntity::builtIn(), &measure, {}).empty()) << "damaged";
}

TEST_F(EdgeStyleLabelsTest, PaperNamesAnEllipseOnce)
{
    const auto ellipse = std::make_shared<EllipseElement>(Point(100, 50), 0.0f, 120.0f, 80.0f);
    ellipse->createArcElements();
    ellipse->setEdgeStyle(kWall);
    adorn({ellipse});
    // The canvas keeps an edge for each arc, so the single label on paper has to come from joining
    // them.
    ASSERT_GT(adornments->edges.size(), 4u) << "one for each arc";
    const AdornmentContext context{drawing, EdgeStyleSetEntity::builtIn(), &measure};
    EXPECT_EQ(edgeStyleLabelsOf(context, *adornments, {}).size(), 1u);
}

// Old files have curves as many short lines. The sides before them were told longer than they are.
TEST_F(EdgeStyleLabelsTest, AFrontOfManyLinesHasOneNameAndOneLength)
{
    for (const int facets : {90, 180}) {
        // Half an ellipse from (0, 0) over (120, -30) to (240, 0), in steps of 2 degrees or 1. The
        // finer steps give more and shorter lines, and the results must not change with them.
        Points corners;
        for (int i = 0; i <= facets; ++i)
            corners.push_back(Point(120, 0).moved(
                float(-120 * std::cos(geometry::kPi * i / facets)),
                float(-30 * std::sin(geometry::kPi * i / facets))));
        ElementList page = chain({{0, 0}, {0, 60}, {240, 60}, {240, 0}});
        add(page, chain(corners, kWall));
        adorn(page);
        EXPECT_EQ(texts(), QStringList({"EP", "EP", "EP", "X"})) << facets;
        std::vector<float> lengths;
        for (const DimensionMeasurement &dimension : adornments->dimensions)
            lengths.push_back(dimension.length);
        const auto about = [](float length) { return FloatNear(length, 0.01f); };
        // The front counts as 240, the distance between its ends, rather than the longer way along
        // the curve.
        EXPECT_THAT(lengths, UnorderedElementsAre(about(60), about(240), about(60), about(240))) << facets;
        EXPECT_NEAR(adornments->dimensions.back().start.y, -30, 0.2) << "outside";
        EXPECT_EQ(measuredEdgesOf(*adornments->shapes.at(0), EdgeStyleSetEntity::builtIn()).size(), 4u);
        const auto areRight = [&](size_t count) {
            const std::vector<LineAngle> angles = adornments->allLineAngles();
            return angles.size() == count && std::ranges::all_of(angles, [](const LineAngle &angle) {
                       return std::abs(angle.angle - 90) < 0.01;
                   });
        };
        // Two right angles at the back. Angles between the short lines of the curve would raise
        // the count, and so would those where the curve meets the sides.
        EXPECT_TRUE(areRight(2)) << "none within the curve";

        // Without the left side the outline is open, so one EP and one right angle fewer are
        // expected, while the curve must still be one side with its dimension outside.
        page.erase(page.begin());
        adorn(page); // while it is measured
        EXPECT_EQ(texts(), QStringList({"EP", "EP", "X"})) << facets;
        EXPECT_LT(adornments->dimensions.back().outside.y, -30);
        EXPECT_TRUE(areRight(1));

        // A closed shape next to the open one must not draw the name of the curve to the wrong
        // side: the label stays below the top of the bow at y = -30.
        add(page, rectangle(0, 70, 240, 80, kSplashEdge)); // which is closed already
        adorn(page);
        for (const auto &label : adornments->allEdgeStyleLabels())
            if (label->text == "X") {
                EXPECT_GT(label->start.y, -30);
            }
        EXPECT_EQ(texts().count("X"), 1);
    }
    adorn(chain(
        {{0, 0}, {40, 1}, {80, 3}, {120, 4}, {160, 3}, {200, 1}, {240, 0}})); // a wall, measured in parts
    EXPECT_EQ(adornments->dimensions.size(), 1u);
}

// Its lines lie straight or on a bow of 14 cm, as one arc, many arcs or many lines.
static ElementList front(int parts, bool isOfArcs, double to = 1)
{
    // Radius of a circle through both ends of a 240 chord with a bow of 14: (120² + 14²) / 28 is
    // about 521.3. Half the opening angle is then about 13.3 degrees, and the center lies at y =
    // 507.3, which puts the top of the bow at y = -14.
    constexpr double kRadius = (120 * 120 + 14 * 14) / 28., kToDegrees = 180 / geometry::kPi;
    const double half = std::asin(120 / kRadius) * kToDegrees;
    // The angles run from 270 - half towards 270 + half. A value of to below 1 ends the bow early,
    // leaving room for a rounded corner.
    const auto angleAt = [&](int part) { return 270 - half + 2 * half * to * part / parts; };
    ElementList arcs;
    Points corners{{0, 0}};
    for (int i = 0; i < parts; ++i) {
        arcs.push_back(arc(120, float(kRadius - 14), float(kRadius), angleAt(i), angleAt(i + 1)));
        // The corners are the ends of the arcs, so the version made of lines follows the same bow
        // as the one made of arcs.
        corners.push_back(arcs.back()->end());
    }
    return isOfArcs ? styled(arcs, kWall) : chain(corners, kWall);
}

TEST_F(EdgeStyleLabelsTest, AnApronSinkLeavesTheFrontANameOnEitherSide)
{
    const ElementList fronts[]
        = {chain({{0, 0}, {240, 0}}, kWall), front(1, true), front(12, true), front(40, false)};
    for (const ElementList &front : fronts)
        for (const float left : {80.f, 130.f}) { // over the middle or beside it
            ElementList page = chain({{0, 0}, {0, 60}, {240, 60}, {240, 0}});
            add(page, front);
            // The sink reaches from y = -20 to 40 and so cuts right through the front, whose bow
            // goes no farther than -14.
            add(page, rectangle(left, -20, left + 80, 40));
            adorn(page);
            std::vector<float> places;
            for (const auto &label : adornments->allEdgeStyleLabels())
                if (label->text == "X")
                    places.push_back(label->start.x);
            const auto about = [](float place) { return FloatNear(place, 1); };
            // What is left of the front runs from 0 to left and from left + 80 to 240. With left =
            // 80 the middles are at 40 and 200, with 130 at 65 and 225.
            EXPECT_THAT(places, UnorderedElementsAre(about(left / 2), about((left + 320) / 2)));
            // The closed page must come first, since the open case erases the left side from the
            // page for good.
            for (const bool isOpen : {false, true}) {
                if (isOpen)
                    page.erase(page.begin());
                adorn(page);
                for (const auto &shape : adornments->shapeAdornments)
                    for (const auto &edge : shape->toldEdges)
                        if (edge->elements[0]->edgeStyle == kWall) {
                            // The dimension is drawn outside, above the front, and tells the full
                            // 240 as if the sink had not cut it.
                            EXPECT_LT(edge->refDrawPoint.y, edge->measurementStart.y) << isOpen;
                            EXPECT_NEAR(edge->edgeLength(), 240, 0.1);
                        }
            }
        }
}

TEST_F(EdgeStyleLabelsTest, ABowedFrontIsMeasuredToWhereItWouldMeetTheSide)
{
    constexpr double kRadius = (120 * 120 + 14 * 14) / 28., kCorner = 20;
    // The corner touches the bow from within, so their centers are 521.3 - 20 = 501.3 apart. The
    // center of the corner must also lie 20 left of the side at 240, and both conditions together
    // fix turn at about 11.5 degrees and center.y at about 16.
    const double half = std::asin(120 / kRadius), away = kRadius - kCorner; // of the centers
    const auto turn = float(std::asin((120 - kCorner) / away));
    const Point center(240 - kCorner, float(kRadius - 14 - away * std::cos(turn)));
    for (const bool isOfArcs : {true, false}) {
        // The bow ends where the corner begins, which is about 93 percent of its whole angle.
        ElementList page = front(isOfArcs ? 1 : 30, isOfArcs, (half + turn) / (2 * half));
        add(page, styled({arc(center.x, center.y, kCorner, 270 + turn * 180 / geometry::kPi, 360)}, kWall));
        add(page, chain({{240, center.y}, {240, 60}, {0, 60}, {0, 0}}, kWall));
        adorn(page);
        std::vector<float> lengths;
        for (const DimensionMeasurement &dimension : adornments->dimensions)
            lengths.push_back(dimension.length);
        const auto about = [](float length) { return FloatNear(length, 0.5f); };
        // The straight part of the right side is only about 44 long, yet it counts as 60, because
        // sides are measured to the point where they would meet without the rounding.
        EXPECT_THAT(lengths, UnorderedElementsAre(about(60), about(240), about(60), about(240)));
    }
}

TEST_F(EdgeStyleLabelsTest, AFlatFrontBetweenRoundedCornersHasItsNameWhileTheTopIsOpen)
{
    // The flat arc shares its end angles, 265.8445 and 273.3723, with the corners beside it, so
    // the three pass into each other smoothly. There is no line at the back, and still the three
    // arcs together get one X.
    ElementList page = styled(
        {arc(50, 624, 626, 265.8445, 273.3723), arc(5, 4.6326f, 5, 180, 265.8445),
         arc(86, 13.0597f, 14, 273.3723, 360)},
        kWall);
    add(page, chain({{0, 50}, {0, 4.6326f}}));
    add(page, chain({{100, 13.0597f}, {100, 50}}));
    adorn(page);
    EXPECT_EQ(texts(), QStringList({"EP", "EP", "X"}));
}

// As drawings of others have it: half an ellipse of 240 by 60, or one that is cut by a seam
TEST_F(EdgeStyleLabelsTest, AFrontOfManyArcsHasOneNameAndOneLength)
{
    EllipseElement oval(Point(120, 0), 0.0f, 240.0f, 60.0f);
    oval.createArcElements();
    ElementList page = chain({{0, 0}, {0, 60}, {240, 60}, {240, 0}});
    // The middle of an arc tells which half it belongs to. Those above y = 0 replace the missing
    // front of the page.
    for (const ElementPtr &arc : *oval.elements())
        if (arc->mid().y < 0)
            add(page, styled({arc}, kWall));
    ASSERT_GT(page.size(), 10u);
    adorn(page);
    EXPECT_EQ(texts(), QStringList({"EP", "EP", "EP", "X"}));
    const auto names = adornments->allEdgeStyleLabels();
    const auto &name = **std::ranges::find(names, QString("X"), &EdgeStyleLabel::text);
    EXPECT_NEAR(name.start.distance({120, -30}), 0.5 + 3.5 * 1.3 / 2, 0.01);
    // Joining the arcs for labels and dimensions must leave the edges themselves as they are, one
    // for each element drawn.
    EXPECT_EQ(adornments->edges.size(), page.size()) << "commands see each arc";
    const AdornmentContext context{drawing, EdgeStyleSetEntity::builtIn(), &measure};
    EXPECT_EQ(edgeStyleLabelsOf(context, *adornments, {}).size(), 4u) << "on paper, too";

    ASSERT_EQ(adornments->dimensions.size(), 4u);
    const DimensionMeasurement &front = adornments->dimensions.back();
    EXPECT_NEAR(front.length, 240, 0.01);
    EXPECT_NEAR(front.start.y, -30, 0.01) << "outside";
    EXPECT_LT(front.outside.y, -30);

    const LineEdges measured = measuredEdgesOf(*adornments->shapes.at(0), EdgeStyleSetEntity::builtIn());
    EXPECT_EQ(measured.size(), 4u);

    // The seam goes on past the curve, which it crosses at about y = -28, and divides the front
    // into two pieces with a name each.
    page.push_back(seam({80, 60}, {80, -40}));
    adorn(page);
    EXPECT_EQ(texts().count("X"), 2) << "one on either piece";
}

TEST_F(EdgeStyleLabelsTest, AFlatHalfEllipseIsMeasuredFromEndToEnd)
{
    // On such flat ovals the arcs near the ends turn steeply towards the sides. They still belong
    // to the front, or its length would fall short of the full width.
    for (const auto &[width, height] :
         {std::pair(60.f, 6.f), {240.f, 14.f}}) { // with short arcs, and steep ones
        EllipseElement oval(Point(width / 2, 0), 0.0f, width, height);
        oval.createArcElements();
        ElementList page = chain({{0, 0}, {0, 50}, {width, 50}, {width, 0}});
        for (const ElementPtr &arc : *oval.elements())
            if (arc->mid().y < 0)
                add(page, styled({arc}, kWall));
        adorn(page);
        ASSERT_EQ(adornments->dimensions.size(), 4u);
        EXPECT_NEAR(adornments->dimensions.back().length, width, 0.01);
    }
}
