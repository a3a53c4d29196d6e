/*
 * Draws pages, builds shapes from them and checks the areas, outlines, styles, labels and errors
 * that come back. Most tests go through build and compare rounded areas from areasOf; those on
 * whole drawings, cancelling and reference drawings call the drawing functions directly. Where the
 * result must not depend on the order or direction of drawing, the page is redrawn with ten seeds.
 * The last two tests turn a WorkShape and listen for published fixes without building a page.
 */
#include "model/elements/Lists.h"
#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"
#include "shapes/Gaps.h"
#include "shapes/OutlineOrder.h"
#include "shapes/Page.h"

#include <gmock/gmock.h>

#include <thread>

using namespace vardel;

namespace {

// Elements of this style are left out of the build by default; removeElementsWithDefaultEdgeStyle
// = false keeps them.
constexpr int kReferenceEdge = 0;
const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

ElementPtr text(float x, float y)
{
    auto text = std::make_shared<TextElement>();
    text->text = "Sink";
    text->width = 10, text->height = 5;
    text->setStart({x, y});
    text->finalizeGeometry();
    return text;
}

std::vector<float> areasOf(const BuildResult &built)
{
    std::vector<float> areas;
    for (const auto &shape : built.shapes)
        areas.push_back(std::round(materialArea(*shape)));
    // Rounding to whole numbers lets the tests compare exactly, in spite of float error and tiny
    // corner radii.
    return areas;
}

} // namespace

TEST(ShapeBuilder, LeavesThePageAloneAndTellsWhereEachPieceComesFrom)
{
    ElementList page = rectangle(0, 0, 300, 60);
    // The state of one side before the build; an equal backup afterwards shows that the builder
    // didn't change the element it was given.
    const QByteArray before = page[1]->backup();
    add(page, rectangle(0, 100, 300, 160));
    const BuildResult built = build(page);
    EXPECT_EQ(page[1]->backup(), before);
    ASSERT_EQ(built.shapes.size(), 2u);
    ASSERT_EQ(built.sources.size(), 2u);
    for (size_t i = 0; i < 4; ++i) {
        EXPECT_TRUE(containsElement(built.sources[0], *page[i]));
        // Elements 0 to 3 are the lower rectangle and 4 to 7 the upper one, so shapes and sources
        // are expected in the order drawn, with matching indexes.
        EXPECT_TRUE(containsElement(built.shapes[1]->finishedOutline, *page[4 + i]));
    }
}

TEST(ShapeBuilder, TextsBelongToTheirPiece)
{
    ElementList page = rectangle(0, 0, 300, 60);
    add(page, rectangle(200, 10, 280, 50)); // cut out, and its text with it
    add(page, {text(30, 30), text(220, 30), text(30, 200)});
    const BuildResult built = build(page);
    ASSERT_EQ(built.shapes.size(), 1u);
    ASSERT_EQ(built.shapes[0]->labels.size(), 1u);
    // Eight sides come before the texts, so page[8] is the one at 30, 30. The text at 220, 30 lies
    // in the cutout, and the one at 30, 200 lies above the piece.
    EXPECT_EQ(built.shapes[0]->labels[0]->uuid, page[8]->uuid);
}

TEST(ShapeBuilder, LinesForReferenceFormPiecesOnlyWhenAsked)
{
    ElementList page = rectangle(0, 0, 300, 60);
    add(page, rectangle(0, 100, 100, 200, kReferenceEdge));
    EXPECT_THAT(areasOf(build(page)), testing::ElementsAre(18000));
    // With reference lines kept, the upper square counts as a piece as well: 300 x 60 = 18000 and
    // 100 x 100 = 10000.
    EXPECT_THAT(
        areasOf(build(page, {.removeElementsWithDefaultEdgeStyle = false})),
        testing::ElementsAre(18000, 10000));
}

TEST(ShapeBuilder, ACooktopInTheCornerOfAnEdgeAndASeamDrawnAsALineIsCutOut)
{
    ElementList page = lShape();
    add(page, chain({{65, 0}, {65, 65}}, kSeamEdge));
    // The left side of the cutout lies on the seam at x = 65 and its top on the edge at y = 65, so
    // the lines overlap on two sides.
    add(page, roundedRectangle(65, 10, 120, 65, 0.5f));
    // The seam splits the L into 65 x 240 = 15600 and 135 x 65 = 8775. The cooktop takes 55 x 55 =
    // 3025 from the second, which leaves 5750; the round corners change that by about 0.2.
    for (unsigned seed = 0; seed < 10; ++seed)
        EXPECT_THAT(areasOf(build(redrawn(page, seed))), testing::UnorderedElementsAre(15600, 5750)) << seed;
}

TEST(ShapeBuilder, AGroupIsStoneOrForReferenceAsWhatItHolds)
{
    const auto range = std::make_shared<DropInElement>();
    *range->elements() = rectangle(179, -3, 200, 60);
    add(*range->elements(), styled({line(-10, 0, 330, 0)}, kReferenceEdge)); // the front of the cabinets
    range->finalizeDropInCreation();
    ElementList page = rectangle(0, 0, 200, 60);
    add(page, rectangle(200, 0, 320, 60));
    page.push_back(range);
    // The result is the same either way. The range covers x from 179 to 200 over the full depth,
    // so 12000 - 21 x 60 = 10740 remains of the left piece, and the right one keeps 120 x 60 =
    // 7200.
    for (const bool removesReferences : {true, false})
        EXPECT_THAT(
            areasOf(
                build(page, {.ignoreErrors = true, .removeElementsWithDefaultEdgeStyle = removesReferences})),
            testing::UnorderedElementsAre(10740, 7200));
}

TEST(ShapeBuilder, ATopThatALineForReferenceClosesCountsWholeBesideTheOldWall)
{
    ElementList top = rectangle(0, 0, 300, 60);
    // Element 0 is the left side, so without reference lines the top would be open there.
    top[0]->edgeStyle = kReferenceEdge;
    for (const float wall : {58.f, 62.f}) // before or behind the back that was scribed along it
        for (unsigned seed = 0; seed < 10; ++seed) {
            // This copy shares its elements with top. That does no harm, since redrawn clones them
            // before changing any.
            ElementList page = top;
            add(page, chain({{0, 60}, {130, wall}, {300, 60}}, kReferenceEdge));
            // The wall bends 2 inward or outward at x = 130, yet the area must stay 300 x 60 =
            // 18000 with no sliver as a second piece.
            EXPECT_THAT(
                areasOf(build(
                    redrawn(page, seed),
                    {.ignoreErrors = true, .removeElementsWithDefaultEdgeStyle = false})),
                testing::ElementsAre(18000))
                << wall << ' ' << seed;
        }
}

TEST(ShapeBuilder, OfTwoLinesInOnePlaceTheLaterGivesTheStyle)
{
    // The wall runs from right to left over the back of the top, against the direction in which
    // that side was drawn.
    const ElementList top = rectangle(0, 0, 300, 60), wall = chain({{300, 60}, {0, 60}}, kWall);
    ElementList before = wall, after = top;
    add(before, top);
    add(after, wall);
    const auto styleOfBackSide = [](const ElementList &page) {
        const BuildResult built = build(page);
        for (const ElementPtr &element : built.shapes.at(0)->finishedOutline)
            if (element->mid().equals({150, 60}))
                return element->edgeStyle;
        // Stands for a back side that was split or lost, as no side then has its middle at 150,
        // 60.
        return -1;
    };
    EXPECT_EQ(styleOfBackSide(before), kEased);
    EXPECT_EQ(styleOfBackSide(after), kWall);
}

TEST(ShapeBuilder, StylesEndWhereTheyWereDrawnThoughSidesJustMissEachOther)
{
    // The ends miss each other by up to 0.2: the left side stops at 59.8 below a back that begins
    // at 60, and the two styles of the back meet at x = 140 with a step of 0.01.
    ElementList wall = chain({{0, 59.8f}, {0, 0}, {300, 0}, {300, 60}});
    add(wall, chain({{300, 60}, {140, 60.21f}}, kWall));
    add(wall, chain({{140, 60.2f}, {0, 59.8f}}));
    ElementList rounded = roundedRectangle(0, 0, 300, 60, 15, kWall);
    for (const ElementPtr &side : rounded)
        if (side->type() == ElementType::Line) {
            // Moves the straight sides towards the middle by 0.02 on both axes, so they no longer
            // touch the corner arcs, which keep the wall style.
            side->offset(side->mid().x < 150 ? 0.02f : -0.02f, side->mid().y < 30 ? 0.02f : -0.02f);
            side->setEdgeStyle(kEased);
            side->finalizeGeometry();
        }
    const auto longestWallOf = [](const ElementList &outline) {
        float longest = 0;
        for (const ElementPtr &side : outline)
            if (side->edgeStyle == kWall)
                longest = std::max(longest, side->linearLength());
        return longest;
    };
    for (const ElementList &page : {wall, rounded})
        for (unsigned seed = 0; seed < 10; ++seed) {
            const BuildResult built = build(redrawn(page, seed));
            ASSERT_EQ(built.shapes.size(), 1u);
            // If a style ran on past the point where it was drawn, or was cut short, the longest
            // wall side would change by more than 0.5.
            EXPECT_NEAR(longestWallOf(built.shapes[0]->finishedOutline), longestWallOf(page), 0.5);
        }
}

TEST(ShapeBuilder, TemplatesAreLaidOutAsDrawn)
{
    const BuildResult built = build(rectangle(0, 0, 300, 60), {.isTemplateLayout = true});
    ASSERT_EQ(built.shapes.size(), 1u);
    EXPECT_FLOAT_EQ(built.shapes[0]->unfinishedPolygon().area(), 18000);
    // A template has just the unfinished outline, with the area as drawn and nothing added for the
    // edges.
    EXPECT_THAT(built.shapes[0]->finishedOutline, testing::IsEmpty());
}

TEST(ShapeBuilder, AdornmentsGetWhatCanBeBuilt)
{
    DrawingEntity drawing;
    drawing.isReferenceOnly = true;
    drawing.elements = rectangle(0, 0, 300, 60);
    // A stray line that closes nothing. It is an error in a normal build, while the adornments
    // still get the top beside it.
    add(drawing.elements, chain({{400, 0}, {400, 50}}));
    EXPECT_THAT(buildShapesFromDrawing(drawing, styles).shapes, testing::IsEmpty());
    EXPECT_THAT(areasOf(buildShapesForDrawingAdornments(drawing, styles)), testing::ElementsAre(18000));
    drawing.isReferenceOnly = false;
    EXPECT_EQ(buildShapesFromDrawing(drawing, styles).errors.size(), 1u);
}

TEST(ShapeBuilder, SawnOutlinesMeetExactly) // other programs take what does not for open lines
{
    // Both ends on the right are 0.004 away from the half circle that joins them.
    ElementList top = chain({{200, 0.004f}, {0, 0}, {0, 60}, {200, 59.996f}});
    add(top, styled({arc(200, 30, 30, -90, 90)}, kEased));
    // A bar of radius 140 to 200 over 60 degrees. Its round ends are centred on the middle radius
    // of 170: the second at 170 cos 60 = 85 and 170 sin 60 = 147.224, drawn 0.004 higher.
    const ElementList curvedBar = styled(
        {arc(0, 0.004f, 200, 0, 60), arc(0, 0, 140, 0, 60), arc(170, 0, 30, 180, 360),
         arc(85, 147.228f, 30, 60, 240)},
        kEased);
    for (const ElementList &page : {top, curvedBar}) {
        const BuildResult built = build(page);
        ASSERT_EQ(built.shapes.size(), 1u);
        const ElementList &outline = built.shapes[0]->unfinishedOutline;
        ASSERT_EQ(outline.size(), 4u);
        for (size_t i = 0; i < outline.size(); ++i) {
            // The modulo pairs the last side with the first, so the closing joint is checked too.
            const Joint joint(*outline[i], *outline[(i + 1) % outline.size()]);
            EXPECT_NEAR(joint.exit.distance(joint.entry), 0, 1e-4) << i;
        }
    }
}

TEST(ShapeBuilder, StopsWhenAsked)
{
    DrawingEntity drawing;
    drawing.elements = rectangle(0, 0, 300, 60);
    std::stop_source stop;
    // The stop is requested before the build begins. Building from a drawing throws, while
    // building for adornments catches the stop and returns no shapes.
    stop.request_stop();
    EXPECT_THROW(buildShapesFromDrawing(drawing, styles, {}, stop.get_token()), BuildCancelled);
    EXPECT_THAT(
        buildShapesForDrawingAdornments(drawing, styles, true, stop.get_token()).shapes, testing::IsEmpty());
}

TEST(ShapeBuilder, RefusesMoreThan5000Elements)
{
    ElementList page;
    // 1250 squares of four lines make exactly 5000 elements, which still build. They stand 20
    // apart and are 10 wide, so none touches another. The single line added below is the 5001st.
    for (int i = 0; i < 1250; ++i)
        add(page,
            rectangle(
                float(i % 50) * 20, float(i / 50) * 20, float(i % 50) * 20 + 10, float(i / 50) * 20 + 10));
    EXPECT_EQ(build(page).shapes.size(), 1250u);
    page.push_back(line(-50, 0, -50, 50));
    page.back()->setEdgeStyle(kEased);
    ASSERT_EQ(build(page).errors.size(), 1u);
    EXPECT_EQ(build(page).errors[0].error, "ShapeBuilder_TooManyDrawingElements");
}

TEST(ShapeBuilder, OpenEndsAreReported)
{
    const BuildResult built = build(chain({{0, 0}, {0, 60}, {300, 60}, {300, 0}}));
    EXPECT_THAT(built.errors, testing::IsEmpty());
    EXPECT_THAT(built.shapes, testing::IsEmpty());
    ASSERT_EQ(built.errorsToDisplay.size(), 1u);
    // One entry holds both open ends, at 0, 0 and 300, 0.
    EXPECT_EQ(built.errorsToDisplay[0].points.size(), 2u);
    EXPECT_THAT(build(rectangle(0, 0, 300, 60)).errorsToDisplay, testing::IsEmpty());

    ElementList page = rectangle(0, 0, 300, 60);
    // Beside a closed piece, the stray line is an error as well as something to display, unlike
    // the open page above.
    add(page, chain({{400, 0}, {400, 50}}));
    const BuildResult failed = build(page);
    EXPECT_EQ(failed.errors.size(), 1u);
    EXPECT_EQ(failed.errorsToDisplay.size(), 1u);
}

TEST(ShapeBuilder, LinesToAndFroAreNoOutline)
{
    // The two lines overlap along y = 0 from 60 to 300 and enclose nothing.
    ElementList page = chain({{300, 0}, {0, 0}});
    add(page, chain({{301, 0}, {60, 0}}));
    // This group goes up and down the same line at x = 0 and ends with a line of no length.
    const auto dropIn = std::make_shared<DropInElement>();
    *dropIn->elements() = chain({{0, 30}, {0, 0.15f}, {0, 30}, {0, 30}});
    dropIn->finalizeDropInCreation();
    page.push_back(dropIn);
    const BuildResult built = build(page);
    EXPECT_THAT(built.errors, testing::IsEmpty());
    EXPECT_THAT(built.shapes, testing::IsEmpty());
}

// As they come from other programs: too many parts to be dissolved into the page
TEST(ShapeBuilder, LargeCutoutsAreFoundAmongStrayParts)
{
    // Draws a circle as 120 straight lines, one for every 3 degrees, with corner 0 at x + radius,
    // 30.
    const auto bowl = [](float x, float radius) {
        Points corners;
        for (int i = 0; i < 120; ++i)
            corners.emplace_back(
                x + radius * float(std::cos(i * 3 * kDegree)),
                30 + radius * float(std::sin(i * 3 * kDegree)));
        return closed(corners);
    };
    const auto without = [](ElementList parts, size_t place) {
        parts.erase(parts.begin() + long(place));
        return parts;
    };
    const auto with = [](ElementList parts, const ElementList &more) {
        add(parts, more);
        return parts;
    };
    const ElementList whole = bowl(100, 20);
    const struct {
        const char *name;
        ElementList parts, beside;
        // The second line starts at 120, 30, which is corner 0 of the bowl, so three lines meet
        // there. The drain lies inside the bowl and adds no cutout of its own. In the last case
        // side 50 is missing from the group and lies on the page instead, so the cutout closes
        // only across both.
        size_t cutouts;
    } cases[] = {
        {"a line inside", with(whole, {line(95, 30, 105, 30)}), {}, 1},
        {"a line at a corner", with(whole, {line(120, 30, 125, 30)}), {}, 1},
        {"two bowls", with(whole, bowl(200, 20)), {}, 2},
        {"a drain", with(whole, bowl(100, 5)), {}, 1},
        {"a side beside it", without(whole, 50), {whole[50]}, 1},
    };
    for (const auto &[name, parts, beside, cutouts] : cases) {
        SCOPED_TRACE(name);
        const auto dropIn = std::make_shared<DropInElement>();
        *dropIn->elements() = styled(parts, kEased);
        dropIn->finalizeDropInCreation();
        ElementList page = rectangle(0, 0, 300, 60);
        add(page, {dropIn});
        add(page, beside);
        const BuildResult built = build(page);
        ASSERT_THAT(built.errors, testing::IsEmpty());
        ASSERT_EQ(built.shapes.size(), 1u);
        EXPECT_EQ(built.shapes[0]->finishedCutouts.size(), cutouts);
    }
}

TEST(WorkShape, TurnsWithAllThatItHolds)
{
    const BuildContext context{styles};
    WorkShape shape(context);
    shape.addElements(rectangle(0, 0, 100, 60));
    buildFinishedOutline(shape);
    shape.nonOutlineElements = {text(30, 30)};
    shape.rotate(90 * kDegree);
    EXPECT_NEAR(shape.boundary().width(), 60, 1e-3);
    // The shape turns about the middle of its box, 50, 30, so x now runs from 20 to 80 and y from
    // -20 to 80. The point 50, 75 tested below was outside before the turn.
    EXPECT_NEAR(shape.boundary().left, 20, 1e-3);
    EXPECT_TRUE(shape.boundingPolygon.containsPoint({50, 75}));
    EXPECT_TRUE(shape.boundingPolygon.containsPoint(shape.nonOutlineElements[0]->boundingBox().center()));
    EXPECT_TRUE(shape.vertices.hasNear(Vertex({20, 80})));
    shape.removeElement(*shape.elements[0]);
    EXPECT_EQ(shape.vertices.size(), 4u); // its neighbours still end there
    // Element 0 is another side by now. The corner between the two removed sides has no side left,
    // so its vertex goes too.
    shape.removeElement(*shape.elements[0]);
    EXPECT_EQ(shape.vertices.size(), 3u);
}

TEST(FixListener, HearsOfTheRepairsOfItsOwnBuildOnly)
{
    QStringList heard;
    {
        const FixListener listener([&](const Fix &fix) { heard << fix.title; });
        publishFix({.title = "One", .description = ""});
        // Joined while the listener is still alive, so its silence comes from the other thread and
        // not from timing.
        std::thread([] { publishFix({.title = "Of another build", .description = ""}); }).join();
    }
    publishFix({.title = "Too late", .description = ""});
    EXPECT_EQ(heard, QStringList("One"));
}
