/*
 * Checks how pieces are laid out on a slab and how its rows are found again from where the pieces
 * lie. The helper piece() makes a finished rectangle and slab() a stone with a border, so a slab
 * of 304 by 104 offers 300 by 100. Countertops fill rows from the top and backsplashes from the
 * bottom, and placeShape moves the pieces it accepts. Where pieces are assigned or moved by hand,
 * buildRowUsage has to run before the rows are read.
 */
#include "model/elements/SlabElement.h"
#include "core/ExpectPoint.h"
#include "model/elements/Make.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/SlabProduct.h"

#include <gtest/gtest.h>
#include <numbers>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

std::shared_ptr<SlabShapeElement> piece(float width, float height, bool isBacksplash = false)
{
    auto piece = std::make_shared<SlabShapeElement>();
    // The sides run head to tail back to (0, 0), and both the outline and the backsplash flag are
    // set before completeShapeSetup works on them.
    piece->unfinishedOutline
        = {line(0, 0, 0, height), line(0, height, width, height), line(width, height, width, 0),
           line(width, 0, 0, 0)};
    piece->isBacksplashShape = isBacksplash;
    piece->completeShapeSetup(styles);
    return piece;
}

std::shared_ptr<SlabElement> slab(float width, float height) // with a border of 2 cm
{
    SlabProduct product;
    product.productUuid = "granite";
    product.width = width, product.height = height;
    product.workMargin = Rect(2, 2, 2, 2);
    return SlabElement::createSlabForProduct(product);
}

constexpr float kGap = 0.1875f; // without a style

} // namespace

TEST(SlabElement, FillsRowsFromBothEnds)
{
    const auto stone = slab(304, 104);
    const auto large = piece(180, 50), next = piece(60, 40), second = piece(290, 45),
               splash = piece(200, 2, true);
    EXPECT_TRUE(stone->placeShape(large, styles, false));
    // A trial says whether the piece fits but neither moves it nor adds it to the slab.
    EXPECT_TRUE(stone->placeShape(next, styles, true)) << "on trial";
    EXPECT_EQ(stone->shapes.size(), 1u);
    EXPECT_TRUE(samePoint(next->boundingBox().topLeft(), {0, 0}));
    // The trial still takes up width in the row: 180 + 60 and a gap after each piece give 240.375.
    EXPECT_NEAR(stone->countertopRows()[0].xOffset, 240 + 2 * kGap, 1e-3);
    EXPECT_TRUE(stone->placeShape(splash, styles, false));
    EXPECT_TRUE(stone->placeShape(second, styles, false));
    // Heights of 50, 45 and 2 with three gaps use 97.5625 of the 100, so no further 45 fits.
    EXPECT_FALSE(stone->placeShape(piece(290, 45), styles, false)) << "it is full";

    EXPECT_TRUE(samePoint(large->boundingBox().topLeft(), {2, 2}));
    EXPECT_TRUE(samePoint(second->boundingBox().topLeft(), {2, 52 + kGap}));
    // Counted from the lower border at 102: minus the height of 2 and one gap.
    EXPECT_TRUE(samePoint(splash->boundingBox().topLeft(), {2, 100 - kGap}, 1e-3f));
    EXPECT_NEAR(stone->remainingHeight, 100 - 97 - 3 * kGap, 1e-3);

    // Of 24.1 the border leaves 20.1, enough for the piece but not for its gap of 0.1875. Counting
    // up from 22.1 would give 1.9125, so the top has to be held at 2.
    const auto low = slab(304, 24.1f);
    const auto high = piece(200, 20, true);
    EXPECT_TRUE(low->placeShape(high, styles, false));
    EXPECT_TRUE(samePoint(high->boundingBox().topLeft(), {2, 2}, 1e-3f)) << "inside the border";

    const auto upright = slab(304, 104);
    const auto first = piece(100, 60);
    first->finishedOutline = {line(0, 0, 0, 60)}; // its style has no saw cut
    upright->placeShape(first, styles, false);
    const auto turned = piece(50, 20);
    EXPECT_TRUE(upright->placeShape(turned, styles, false));
    // The piece was 50 wide and 20 high; it is stood on end beside the first one, whose row is 60
    // high.
    EXPECT_NEAR(turned->boundingBox().height(), 50, 1e-3);
    EXPECT_TRUE(samePoint(turned->boundingBox().topLeft(), {102 + kGap, 2}, 1e-3f));

    const EdgeStyle &splashStyle = styles.getSplashStyle();
    for (const float left :
         {2.f, 102 + splashStyle.slabLayout.kerf}) { // else the saw shortens the second one
        const auto strip = piece(100, 10, true);
        // The style is set after piece() has completed the shape, and placing must still heed it:
        // the second strip starts one kerf of this style after the first.
        strip->unfinishedOutline.front()->edgeStyle = splashStyle.styleId;
        EXPECT_TRUE(upright->placeShape(strip, styles, false));
        EXPECT_NEAR(strip->boundingBox().left, left, 1e-3);
    }
}

TEST(SlabElement, FindsItsRowsAgain)
{
    const auto stone = slab(304, 104);
    const auto large = piece(180, 50), next = piece(60, 40), splash = piece(200, 2, true);
    for (const auto &shape : {large, next, splash}) {
        ASSERT_TRUE(stone->placeShape(shape, styles, false));
        shape->splitSeamedShapeUuid = "one";
    }
    SlabElement stored;
    stored.restore(stone->backup());
    // Compared before completeShapeSetup, so the stored form must not depend on the rows, which
    // are built afterwards.
    EXPECT_EQ(stored.backup().toStdString(), stone->backup().toStdString());
    stored.completeShapeSetup(styles);
    ASSERT_EQ(stored.countertopRows().size(), 1u);
    ASSERT_EQ(stored.backsplashRows().size(), 1u);
    const SlabRow &row = stored.countertopRows()[0];
    EXPECT_EQ(row.shapesInRow.size(), 2u);
    // Rect takes top, left, bottom, right: the row is as high as its tallest piece, 50, and spans
    // the width inside the border.
    EXPECT_TRUE(row.rowRectangle.equals({2, 2, 52, 302}));
    // What remains starts right at the last piece, 2 + 180 + 60 and the one gap between them; no
    // gap is added after it.
    EXPECT_NEAR(row.remainingRectangle.left, 242 + kGap, 1e-3);
    EXPECT_FALSE(row.isRowOverloaded);
    EXPECT_EQ(stored.shapes[0]->slabUuid, stored.uuid);

    const auto copy = std::static_pointer_cast<SlabElement>(stored.clone());
    EXPECT_TRUE(copy->isEquivalentTo(stored));
    // The rows of a copy must point at the copy's own shapes, or moving one would leave its row
    // behind.
    EXPECT_EQ(copy->countertopRows()[0].shapesInRow[1], copy->shapes[1]);
    copy->shapes[2]->offset(0, -60); // the splash onto the countertops
    // Moving a shape does not update the rows. The splash went from about 99.8 up to 39.8, into
    // the row that spans 2 to 52.
    copy->buildRowUsage();
    EXPECT_TRUE(copy->countertopRows()[0].isRowOverloaded);
    EXPECT_TRUE(stored.cloneSansShapes()->shapes.empty());

    const auto taken = copy->shapes[0];
    copy->unassignShapeFromSlab(taken);
    EXPECT_TRUE(taken->slabUuid.isNull());
    EXPECT_TRUE(copy->canUseAutomaticLayout());
    // Assigning by hand turns automatic layout off, and cloneSansShapes hands that on although it
    // takes no shapes along.
    copy->assignShapeToSlab(taken);
    EXPECT_EQ(taken->slabUuid, copy->uuid);
    EXPECT_FALSE(copy->canUseAutomaticLayout());
    EXPECT_FALSE(copy->cloneSansShapes()->canUseAutomaticLayout());
}

TEST(SlabElement, OnlyASplashThatLiesAlongTheSlabMakesAStrip)
{
    constexpr float kUpright = std::numbers::pi_v<float> / 2;
    for (const auto &[turn, isStrip] :
         {std::pair(0.f, true), std::pair(0.001f, true), std::pair(0.3f, false), std::pair(kUpright, false),
          std::pair(2 * kUpright, true)}) {
        const auto stone = slab(304, 154);
        const auto splash = piece(100, 10, true);
        splash->rotate(turn);
        // Turning shifts the bounding box, so the piece is brought back to zero before it goes
        // inside the border.
        splash->setTopLeftToZeroOrigin();
        splash->offset(2, 2);
        stone->assignShapeToSlab(splash);
        stone->buildRowUsage();
        ASSERT_EQ(stone->backsplashRows().size(), 1u) << turn;
        // With a single piece in the row, the flag can come from its direction alone: 0.001
        // radians pass as level, 0.3 do not, and half a turn is level again.
        EXPECT_EQ(stone->backsplashRows()[0].isRowOverloaded, !isStrip) << turn;
    }
}

// Saws cut such a row out as one strip, and its pieces not one by one.
TEST(SlabElement, ASplashLaidAcrossARowLeavesItNoStrip)
{
    // The value down shifts the second piece's top against the first one's. A shift of 0.2 is
    // tolerated but 1 is not, even where a piece 8 high still fits into the row of 10. At -20 it
    // ends 12 above the row and leaves it alone.
    const struct {
        const char *name;
        float height, turn, down;
        bool isStrip;
    } cases[]
        = {{"beside the first", 10, 0, 0, true},   {"hardly lower", 10, 0, 0.2f, true},
           {"half in the row", 10, 0, -4, false},  {"upright", 10, std::numbers::pi_v<float> / 2, 0, false},
           {"lower than the row", 8, 0, 1, false}, {"above the row", 8, 0, -20, true}};
    for (const auto &[name, height, turn, down, isStrip] : cases) {
        const auto stone = slab(304, 104);
        const auto first = piece(100, 10, true), second = piece(60, height, true);
        ASSERT_TRUE(stone->placeShape(first, styles, false));
        second->offset(150, first->boundingBox().top + down);
        second->rotate(turn);
        stone->assignShapeToSlab(second);
        stone->buildRowUsage();
        ASSERT_EQ(stone->backsplashRows().size(), 1u) << name;
        EXPECT_EQ(stone->backsplashRows()[0].isRowOverloaded, !isStrip) << name;
    }
}
