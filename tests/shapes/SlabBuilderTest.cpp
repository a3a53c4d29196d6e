/*
 * Lays rectangular pieces and measured tables on slabs and compares the result with a short text
 * of what lies where. A test lists its pieces, make turns them into named shapes, a layout
 * function places them in the fixture's layout, and print reads the slabs back by name. The layout
 * keeps its slabs between calls, which some tests build on and others clear with resetSlabLayouts.
 * Besides positions, the tests check which slabs may be filled further, template layouts, and that
 * a failed layout changes nothing.
 */
#include "shapes/SlabBuilder.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/LayoutEntity.h"
#include "shapes/Page.h"
#include "shapes/SlabHelpers.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

// A rectangle to lay out. Pieces with the same seamedShape are parts of one shape that was cut at
// a seam.
struct Piece {
    char name;
    float width, height;
    int drawing = 0; // 2 is none of the job's
    const char *seamedShape = nullptr;
};

// Slabs with a work area of 300 x 160 that begins at 2, 2, and a job with two pages.
struct SlabLayout : testing::Test {
    SlabLayout()
    {
        product.productUuid = "granite";
        product.width = 304, product.height = 164;
        product.workMargin = Rect(2, 2, 2, 2);
        for (DrawingEntity &drawing : drawings)
            drawing.id = QUuid::createUuid();
    }

    SlabShapes make(const std::vector<Piece> &pieces)
    {
        SlabShapes shapes;
        for (const auto &[name, width, height, drawing, seamedShape] : pieces) {
            const auto shape = std::make_shared<SlabShapeElement>();
            shape->unfinishedOutline = rectangle(0, 0, width, height);
            shape->completeShapeSetup(job.styles);
            shape->jobDrawingUuid = drawing < 2 ? drawings[drawing].id : QUuid::createUuid();
            shape->splitSeamedShapeUuid = seamedShape;
            // Keyed by address, so print can name just the shapes made here; at() throws for
            // others. An address used again by a later shape gets the new name.
            names[shape.get()] = name;
            shapes.push_back(shape);
        }
        return shapes;
    }

    // What lies where, in whole centimetres: "a 2,2 b 102,2 | c 2,2 | - d" are two slabs, d lies on none.
    std::string print(const Slabs &slabs, const SlabShapes &unassigned = {}) const
    {
        std::string text;
        for (const auto &slab : slabs) {
            for (const auto &shape : slab->shapes) {
                const Rect &box = shape->boundingBox();
                text += names.at(shape.get());
                text += " " + std::to_string(std::lround(box.left)) + ","
                    + std::to_string(std::lround(box.top)) + " ";
            }
            text += "| ";
        }
        text += "-";
        for (const auto &shape : unassigned)
            text += std::string(" ") + names.at(shape.get());
        return text;
    }
    std::string print() const { return print(layout.slabs, layout.unassignedSlabShapes); }

    SlabProduct product;
    LayoutEntity layout;
    // Must be declared before job, which is initialised from it.
    std::vector<DrawingEntity> drawings = std::vector<DrawingEntity>(2);
    const SlabJob job{drawings, EdgeStyleSetEntity::builtIn()};
    std::map<const SlabShapeElement *, char> names;
};

constexpr SlabLayoutConfiguration kClustered{LayoutMode::Clustered};

} // namespace

TEST_F(SlabLayout, PlacesShapesByMode)
{
    const struct {
        const char *name;
        SlabLayoutConfiguration configuration;
        std::vector<Piece> pieces;
        std::string layout;
    } cases[] = {
        {"the largest first, later ones fill the gaps",
         {},
         {{'a', 80, 50}, {'b', 90, 250}, {'c', 200, 60}, {'d', 250, 90}},
         "b 2,2 c 2,92 a 202,92 | d 2,2 | -"},
        {"a piece in whose way the saw would go", {}, {{'a', 200, 60}, {'b', 90, 60.1f}}, "a 2,2 b 2,62 | -"},
        {"what no slab can take",
         {},
         {{'a', 300.1f, 50}, {'b', 100, 50}, {'c', 170, 170}, {'d', 299, 50}},
         "b 2,2 | - a c d"},
        {"pieces of a seamed shape come first and together",
         {},
         {{'a', 290, 90},
          {'b', 100, 60, 0, "L"},
          {'c', 200, 60, 1, "U"},
          {'d', 150, 60, 0, "L"},
          {'e', 90, 60}},
         "d 2,2 b 152,2 c 2,62 e 202,62 | a 2,2 | -"},
        {"a page that fits is not spread",
         kClustered,
         {{'a', 280, 90, 0}, {'b', 200, 60, 1}, {'c', 90, 60, 0}, {'d', 190, 60, 1}, {'e', 50, 20, 2}},
         "a 2,2 c 2,92 e 92,92 | b 2,2 d 2,62 | -"},
        {"a page that is too large for a slab",
         kClustered,
         {{'a', 250, 90}, {'b', 240, 90}, {'c', 230, 60}, {'d', 299, 60}},
         "a 2,62 c 2,2 | b 2,2 | - d"},
    };
    for (const auto &[name, configuration, pieces, expected] : cases) {
        layout.resetSlabLayouts();
        const SlabShapes shapes = make(pieces);
        // The loops below check that this old reference is replaced when the shape is placed and
        // cleared when it is not.
        shapes.front()->slabUuid = QUuid::createUuid(); // from a slab that is gone
        const SlabShapes unplaced = layoutShapesOnSlab(layout, product, shapes, job, configuration);
        EXPECT_EQ(print(), expected) << name;
        EXPECT_EQ(unplaced, layout.unassignedSlabShapes) << name;
        for (const auto &slab : layout.slabs)
            for (const auto &shape : slab->shapes)
                EXPECT_EQ(shape->slabUuid, slab->uuid);
        for (const auto &shape : unplaced)
            EXPECT_TRUE(shape->slabUuid.isNull());
    }
    // Six layouts of the same product have added it once.
    EXPECT_EQ(layout.slabProducts.size(), 1u);
}

TEST_F(SlabLayout, LaysPiecesLevelThatWereMeasuredALittleAskew)
{
    const SlabShapes shapes = make({{'a', 297, 79}, {'b', 297, 79}});
    // Turned by 1.5 degrees, a piece takes up about 299 x 86.7, and two of them would need 173 of
    // the 160. Laid level they need 158.
    for (const auto &shape : shapes)
        shape->rotate(1.5 * kDegree);
    layoutShapesOnSlab(layout, product, shapes, job);
    EXPECT_EQ(print(), "a 2,2 b 2,81 | -");
}

TEST_F(SlabLayout, LaysTablesLevelThatWereMeasuredInSingleArcs) // 200 x 100, the sides bowed by 10
{
    // The corners lie at 100, 50 and its mirror points, and the arcs reach 110 and 60 from the
    // middle, so the table measures 220 x 120 over all. The eased edge adds 0.91 to both sizes.
    const ElementList bowed = styled(
        {arc(0, -445, 505, 78.5788, 101.4212), arc(20, 0, 130, 157.3801, 202.6199),
         arc(0, 445, 505, 258.5788, 281.4212), arc(-20, 0, 130, 337.3801, 22.6199)},
        kEased);
    const ElementList withRoundCorners = styled(
        {arc(0, -445, 505, 79.2076, 100.7924), arc(-92.6894f, 41.2445f, 10, 100.7924, 159.8973),
         arc(20, 0, 130, 159.8973, 200.1027), arc(-92.6894f, -41.2445f, 10, 200.1027, 259.2076),
         arc(0, 445, 505, 259.2076, 280.7924), arc(92.6894f, -41.2445f, 10, 280.7924, 339.8973),
         arc(-20, 0, 130, 339.8973, 20.1027), arc(92.6894f, 41.2445f, 10, 20.1027, 79.2076)},
        kEased);
    const ElementList bowedAtTheFront = styled(
        {arc(0, -445, 505, 79.5243, 100.4757), arc(-90, 41.7494f, 10, 100.4757, 180),
         line(-100, 41.7494f, -100, -40), arc(-90, -40, 10, 180, 270), line(-90, -50, 90, -50),
         arc(90, -40, 10, 270, 360), line(100, -40, 100, 41.7494f), arc(90, 41.7494f, 10, 0, 79.5243)},
        kEased);
    // Cloned so that the change of style doesn't reach the first case, whose elements would
    // otherwise be shared. The style on that one side adds 0.82 to the height alone.
    const ElementList inTwoStyles = cloneTree(bowed);
    inTwoStyles[0]->setEdgeStyle(10); // chiseled
    const struct {
        ElementList page;
        float width, height; // as sawn
    } cases[]
        = {{bowed, 220.91f, 120.91f},
           {withRoundCorners, 220.91f, 120.91f},
           {bowedAtTheFront, 200.91f, 110.91f},
           {inTwoStyles, 220.91f, 121.73f},
           {circle({0, 0}, 60), 120.91f, 120.91f}};
    // Seeded by default, so the unevenness is the same on each run.
    std::mt19937 random;
    std::uniform_real_distribution<float> uneven(-0.1f, 0.1f);
    for (const auto &[page, width, height] : cases)
        for (unsigned seed = 0; seed < 50; ++seed) {
            const ElementList drawn = redrawn(page, seed);
            for (const ElementPtr &side : drawn) {
                side->rotate({0, 0}, 0.5);
                // After the common turn each side is moved by itself, so neighbouring ends no
                // longer meet exactly.
                side->offset(uneven(random), uneven(random));
            }
            const SlabShapes shapes = build(drawn).shapes;
            ASSERT_EQ(shapes.size(), 1u) << seed;
            layout.resetSlabLayouts();
            layoutShapesOnSlab(layout, product, shapes, job);
            // Two opposite sides can move apart or together by 0.2 in all, which the tolerance has
            // to cover.
            EXPECT_NEAR(shapes[0]->boundingBox().width(), width, 0.3) << seed;
            EXPECT_NEAR(shapes[0]->boundingBox().height(), height, 0.3) << seed;
        }
}

TEST_F(SlabLayout, FillsOnlySlabsOfItsKindWithoutManualPlacements)
{
    layoutShapesOnSlab(layout, product, make({{'a', 200, 60}}), job);
    // b would fit below a, but its configuration differs, so it gets a slab of its own. Piece c
    // has the configuration of a and goes below it: 60 + 90 = 150.
    layoutShapesOnSlab(
        layout, product, make({{'b', 200, 60}}), job,
        {LayoutMode::Simple, SlabConfiguration::ReserveSplashRow});
    layout.slabs[0]->buildRowUsage(); // to show it
    layoutShapesOnSlab(layout, product, make({{'c', 290, 90}}), job);
    // There is room for d beside a, 200 + 90 = 290, but from here on this slab is left as it is
    // and a third one is opened.
    layout.slabs[0]->hasManuallyPlacedShapes = true;
    layoutShapesOnSlab(layout, product, make({{'d', 90, 60}}), job);
    EXPECT_EQ(print(), "a 2,2 c 2,62 | b 2,2 | d 2,2 | -");

    // The trial layout starts from an empty slab, leaves out what doesn't fit, and must not touch
    // the real layout, which is printed again below.
    EXPECT_EQ(
        print(mockSlabLayout(layout, product, make({{'e', 90, 60}, {'f', 299, 60}}), job)), "e 2,2 | -");
    EXPECT_EQ(print(), "a 2,2 c 2,62 | b 2,2 | d 2,2 | -");
}

TEST_F(SlabLayout, ShowsPagesAsDrawnInATemplateLayout)
{
    drawings[0].elements = rectangle(-50, 10, 350, 400);
    drawings[1].elements = rectangle(0, 0, 100, 50);
    const SlabShapes shapes = make({{'a', 60, 200}, {'b', 100, 50, 1}, {'c', 90, 60}, {'d', 90, 60, 2}});
    shapes[0]->offset(-50, 10);
    shapes[2]->offset(200, 300);
    layoutShapesOnSlab(layout, product, shapes, job, SlabLayoutConfiguration::fromChoices(true, true, true));
    // Both pieces of page 0 move by the same 53, -7, so they keep their places to each other: -50,
    // 10 becomes 3, 3 and 200, 300 becomes 253, 293. Piece d is on no page of the job and stays
    // unplaced.
    EXPECT_EQ(print(), "a 3,3 c 253,293 | b 3,3 | - d");
    EXPECT_TRUE(layout.slabs[0]->isTemplateSlabConfigured());
    EXPECT_FALSE(layout.slabs[0]->canUseAutomaticLayout());

    // Other choices in a later layout do not turn template slabs into ordinary ones.
    relayoutShapesOnSlabsForSlabProduct(
        layout, product, job, SlabLayoutConfiguration::fromChoices(true, false, false));
    EXPECT_EQ(print(), "a 3,3 c 253,293 | b 3,3 | - d");
}

TEST_F(SlabLayout, LaysShapesOutAgainOrLeavesAllAsItWas)
{
    // A label that cannot be moved
    struct Stuck final : Element {
        ElementType type() const override { return ElementType::Line; }
        ElementPtr clone() const override { return std::make_shared<Stuck>(); }
        void offset(float, float) override { throw std::runtime_error("stuck"); }
        void updateBoundingBox() override { }
    };
    // Laid out one by one, so that the order of arrival decides the places and a later relayout
    // has something to change.
    for (const Piece &piece : {Piece{'a', 80, 50}, {'b', 200, 120}, {'c', 250, 90}, {'d', 80, 60}})
        layoutShapesOnSlab(layout, product, make({piece}), job);
    SlabProduct other = product;
    other.productUuid = "marble";
    layoutShapesOnSlab(layout, other, make({{'e', 80, 50}, {'f', 310, 50}}), job);
    const std::string before = "a 2,2 c 2,52 | b 2,2 d 202,2 | e 2,2 | - f";
    ASSERT_EQ(print(), before);
    // Copies the list of pointers, to check after the failure that the same slab objects are in
    // place and not just equal ones.
    const Slabs slabs = layout.slabs;
    const auto last = slabs[0]->shapes[0];
    const QByteArray placed = slabs[1]->shapes[0]->backup();

    last->labels.push_back(std::make_shared<Stuck>());
    EXPECT_THROW(relayoutShapesOnSlabsForSlabProduct(layout, product, job, {}), std::runtime_error);
    EXPECT_EQ(print(), before);
    EXPECT_EQ(layout.slabs, slabs);
    EXPECT_EQ(slabs[1]->shapes[0]->backup(), placed);
    EXPECT_EQ(last->slabUuid, slabs[0]->uuid);

    // The last of the three shapes fails, so g must be put back as it was drawn.
    const SlabShapes more = make({{'g', 60, 50}, {'h', 320, 10}, {'i', 50, 50}});
    more[2]->labels.push_back(std::make_shared<Stuck>());
    const QByteArray drawn = more[0]->backup();
    EXPECT_THROW(layoutShapesOnSlab(layout, product, more, job), std::runtime_error);
    EXPECT_EQ(print(), before);
    EXPECT_EQ(more[0]->backup(), drawn);

    last->labels.clear();
    relayoutShapesOnSlabsForSlabProduct(layout, product, job, {});
    // Now all granite pieces are sorted together: d and a share a row below c, and b gets its own
    // slab. The marble slab is kept and comes first, and f stays unassigned.
    EXPECT_EQ(print(), "e 2,2 | c 2,2 d 2,92 a 82,92 | b 2,2 | - f");
}

TEST_F(SlabLayout, SortsAndTurnsShapes)
{
    SlabShapes shapes = make({{'a', 100, 90}, {'b', 100.9f, 20}, {'c', 100.2f, 30}, {'d', 170, 80}});
    sortShapesByHorizontalSize(shapes);
    // c comes before b although it is 0.7 narrower: so small a difference doesn't decide, and the
    // higher piece goes first.
    EXPECT_EQ(print({}, shapes), "- d c b a");
    sortShapesByVerticalSize(shapes);
    EXPECT_EQ(print({}, shapes), "- a d c b");
    rotateShapesBy90Degrees(shapes, product);
    for (const auto &shape : shapes)
        EXPECT_EQ(shape->boundingBox().height() > shape->boundingBox().width(), names[shape.get()] != 'd');

    const auto isCircle
        = [](const ElementList &page) { return slabShapeIsACircle(*build(page).shapes.at(0), 0.005f); };
    EXPECT_TRUE(isCircle(circle({0, 0}, 60)));
    EXPECT_FALSE(isCircle(roundedRectangle(0, 0, 60, 60, 20)));
}

TEST_F(SlabLayout, OnASlabHigherThanWideLongPiecesStandUpright)
{
    std::swap(product.width, product.height); // its work area is 160 x 300 now
    (void)layoutShapesOnSlab(
        layout, product, make({{'a', 250, 60}, {'b', 250, 60}, {'c', 310, 60}, {'d', 100, 40}}), job);
    // a and b stand side by side, each 60 wide and 250 high, and d fits below them as 250 + 40 =
    // 290. No turn makes the 310 of c fit into 300.
    EXPECT_EQ(print(), "a 2,2 b 62,2 d 2,252 | - c");
}
