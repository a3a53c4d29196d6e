/*
 * Checks how slabs and pieces are laid out on a shared canvas, how moved pieces change their slab,
 * and what is drawn for them. Pieces on a slab keep coordinates relative to it, while the scene
 * adds the slab's origin to give their place on the canvas; unassigned pieces use canvas
 * coordinates directly. Tests first fill the layout and then build a scene from it, which is used
 * for searching, moving and display. Canvas y grows upwards, and the rows of slabs run down from
 * zero.
 */
#include "render/LayoutDisplay.h"
#include "shapes/Page.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

using Shape = LayoutEntity::Shape;
using Slab = LayoutEntity::Slab;

const EdgeStyleSetEntity styles = EdgeStyleSetEntity::builtIn();

Shape piece(float x, float y, float width, float height, QUuid page = {})
{
    auto shape = std::make_shared<SlabShapeElement>();
    shape->jobDrawingUuid = page;
    shape->finishedOutline = rectangle(x, y, x + width, y + height);
    shape->unfinishedOutline = rectangle(x, y, x + width, y + height);
    // Has to follow the outlines, and a test that changes them afterwards must call it again.
    shape->completeShapeSetup(styles);
    return shape;
}

class LayoutSceneTest : public testing::Test
{
protected:
    Slab addSlab(float width = 320, float height = 160)
    {
        SlabProduct stone;
        stone.productUuid = "grey";
        stone.description = "Grey", stone.material = "Quartz", stone.thickness = "3 cm";
        stone.width = width, stone.height = height;
        stone.workMargin = {2, 2, 2, 2};
        layout.addSlabProduct(stone);
        const Slab slab = SlabElement::createSlabForProduct(stone);
        // Counts from 1 and is taken before the slab joins the layout, so the first slab gets 1.
        slab->slabSequence = int(layout.slabs.size()) + 1;
        layout.addSlab(slab);
        return slab;
    }
    Shape place(const Slab &slab, const Shape &shape)
    {
        if (slab)
            slab->assignShapeToSlab(shape);
        else
            layout.unassignedSlabShapes.push_back(shape);
        return shape;
    }
    static int count(const DisplayList &list, DisplayList::Fill::Kind kind)
    {
        return int(std::ranges::count(list.fills, kind, &DisplayList::Fill::kind));
    }

    LayoutEntity layout;
};

void expectPoint(Point point, float x, float y)
{
    EXPECT_NEAR(point.x, x, 0.01);
    EXPECT_NEAR(point.y, y, 0.01);
}

} // namespace

TEST_F(LayoutSceneTest, SlabsStandInRowsAboveWhatLiesOnNone)
{
    for (int i = 0; i < 3; ++i)
        addSlab();
    const QUuid kitchen = QUuid::createUuid(), bath = QUuid::createUuid();
    const Shape low = place({}, piece(0, 0, 100, 40, kitchen)), vanity = place({}, piece(9, 9, 50, 30, bath)),
                high = place({}, piece(5, 7, 100, 50, kitchen));
    LayoutScene scene(layout);
    // Slabs of 320 by 160 stand 40 apart, so the second starts at 360 and the second row at -160 -
    // 200 = -360.
    expectPoint(scene.slabs()[0].origin, 0, -160);
    expectPoint(scene.slabs()[1].origin, 360, -160);
    expectPoint(scene.slabs()[2].origin, 0, -360);
    // Building the scene leaves unassigned pieces where they were; arrangeUnassigned is what moves
    // them.
    expectPoint(high->boundingBox().topLeft(), 5, 7);
    scene.arrangeUnassigned();
    // Pieces of one page share a row, the taller first. The row starts at -470, so its top is at
    // -420, 60 below the slabs. The next piece follows at 100 + 20 = 120, and the other page lies
    // lower, its top 20 below this row.
    expectPoint(high->boundingBox().topLeft(), 0, -470);
    expectPoint(low->boundingBox().topLeft(), 120, -470);
    expectPoint(vanity->boundingBox().topLeft(), 0, -520);
    EXPECT_NEAR(scene.box().top, -520, 0.01);

    EXPECT_EQ(scene.slabAt({361, -1}), layout.slabs[1]);
    EXPECT_FALSE(scene.slabAt({340, -1}));
    EXPECT_EQ(scene.shapeAt({130, -460}), low);
    // The rectangle gives top, left, bottom and right. From x 90 to 130 it reaches the end of the
    // first piece at 100 and the start of the second at 120, and touching them is enough.
    EXPECT_EQ(scene.shapesIn({-480, 90, -450, 130}).size(), 2u);
}

TEST_F(LayoutSceneTest, MovedPiecesLieOnTheSlabThatHoldsAllOfThem)
{
    const Slab first = addSlab(), second = addSlab();
    const Shape shape = place(first, piece(10, 20, 100, 50));
    LayoutScene scene(layout);
    // Shifting by the difference works whether the piece is on a slab or on none, as the two
    // systems differ by an offset alone. After settle the piece must still be at the same place on
    // the canvas, even if its own coordinates were converted.
    const auto moveTo = [&](float x, float y) { // on the canvas
        const Rect box = scene.boxOf(*shape);
        shape->offset(x - box.left, y - box.top);
        scene.settle({shape});
        expectPoint(scene.boxOf(*shape).topLeft(), x, y);
    };
    moveTo(380, -150);
    EXPECT_TRUE(first->shapes.empty());
    EXPECT_EQ(second->shapes, std::vector{shape});
    // Relative to the origin (360, -160) of the second slab, canvas point (380, -150) is (20, 10).
    expectPoint(shape->boundingBox().topLeft(), 20, 10);
    // From 300 the piece reaches to 400, across the gap and onto the second slab, so neither holds
    // all of it.
    moveTo(300, -150); // over the edge
    EXPECT_TRUE(second->shapes.empty());
    EXPECT_EQ(layout.unassignedSlabShapes, std::vector{shape});
    EXPECT_TRUE(shape->slabUuid.isNull());
    // Lying flush with the slab's edges counts as being on it, in spite of the work margin of 2.
    moveTo(0, -160); // into the corner
    EXPECT_EQ(first->shapes, std::vector{shape});
    EXPECT_TRUE(layout.unassignedSlabShapes.empty());
}

TEST_F(LayoutSceneTest, ASlabJustAsLargeAsItsPieceHoldsIt)
{
    for (int i = 0; i < 20; ++i) {
        // Sizes such as 60.3 have no exact float, so the shifted bounds can exceed the slab by a
        // rounding error. Without some tolerance in settle, pieces would fall off a slab made to
        // their measure.
        const float size = 60.3f + 7.7f * float(i);
        const Shape shape = piece(-size, size / 3, size, size / 2);
        const Slab slab = SlabElement::createSlabForProduct({}, shape->boundingBox());
        const Point from = shape->boundingBox().topLeft(), to = slab->workAreaOrigin;
        shape->offset(to.x - from.x, to.y - from.y);
        layout.addSlab(slab);
        place(slab, shape);
    }
    LayoutScene scene(layout);
    scene.settle(LayoutScene::Shapes(scene.shapes()));
    EXPECT_EQ(layout.unassignedSlabShapes.size(), 0u);
}

TEST_F(LayoutSceneTest, PiecesShowHowTheyLie)
{
    using Fill = DisplayList::Fill;
    const Slab slab = addSlab();
    const Shape one = place(slab, piece(10, 10, 100, 50)), two = place(slab, piece(10, 70, 100, 50)),
                none = place({}, piece(0, -400, 40, 40)), above = place({}, piece(200, -150, 40, 40));
    LayoutScene scene(layout);
    LayoutDisplay display;
    DisplayList rest, content;
    display.addContent(rest, scene, {});
    EXPECT_EQ(count(rest, Fill::Overlapping), 0);
    EXPECT_EQ(count(rest, Fill::OffSlab), 2) << "also what only shows above a slab";
    ASSERT_EQ(rest.captions.size(), 2u);
    EXPECT_EQ(rest.captions[0].text, "Slab 1 - Grey - (Quartz, 3 cm)");

    display.addContent(content, scene, {one});
    EXPECT_EQ(count(content, Fill::Stone), 3) << "the chosen one lies above";
    // Shift, turn and the expected numbers of overlapping and off-slab fills. Moved up by 20, the
    // piece covers heights 30 to 80 and meets the other at 70, and both are marked. Moved left by
    // 20, it starts at -10, outside the slab.
    const struct {
        Point by;
        double radians;
        int overlapping, offSlab;
    } moves[] = {
        {{0, 0}, 0, 0, 0},
        {{5, 20}, 0, 2, 0}, // both of them
        {{-20, 0}, 0, 0, 1},
        {{0, 30}, M_PI / 2, 2, 0},
    };
    for (const auto &move : moves) {
        DisplayList list;
        display.addChosen(list, scene, {one}, move.by, move.radians);
        EXPECT_EQ(count(list, Fill::Overlapping), move.overlapping) << move.by.toString().toStdString();
        EXPECT_EQ(count(list, Fill::OffSlab), move.offSlab) << move.by.toString().toStdString();
    }
    // Showing the chosen piece at its new place must not move the piece itself.
    expectPoint(one->boundingBox().topLeft(), 10, 10);
}

TEST_F(LayoutSceneTest, NamesStandOnFreeStone)
{
    const Shape top = place({}, piece(0, 0, 10, 10)); // an L around a sink
    // Just the unfinished outline becomes the L, while the finished one remains a square of 10, so
    // the name has to follow the unfinished stone.
    top->unfinishedOutline = closed({{0, 0}, {0, 250}, {310, 250}, {310, 185}, {65, 185}, {65, 0}});
    const auto sink = std::make_shared<DropInElement>();
    *sink->elements() = rectangle(150, 195, 230, 240);
    top->unfinishedCutouts = {sink};
    top->completeShapeSetup(styles);
    LayoutDisplay display;
    display.nameOf = [](QUuid) { return QString("Kitchen"); };
    const DisplayList::Caption name = display.nameOver(LayoutScene(layout), *top);
    EXPECT_EQ(name.text, "Kitchen");
    // In the order top, left, bottom, right this is the corner left of the sink, 150 wide and 65
    // high. The upright arm has the same width of 65 but would not give the text the length
    // required below.
    EXPECT_TRUE(name.box.containedBy({185, 0, 250, 150})) << name.box.center().toString().toStdString();
    EXPECT_GT(name.box.width(), 140);
    EXPECT_GT(name.box.height(), 40);

    top->isSeparatedSeamShape = true; // which its number tells
    DisplayList list;
    display.addContent(list, LayoutScene(layout), {});
    const auto number = std::ranges::find(list.labels, DisplayList::Tag::Watermark, &DisplayList::Label::tag);
    ASSERT_NE(number, list.labels.end());
    // The number must stand on the same free stone as the name, clear of the sink.
    EXPECT_TRUE(name.box.containsPoint(number->at)) << number->at.toString().toStdString();
}

TEST_F(LayoutSceneTest, PicturesShowBacksplashes)
{
    const Shape splash = place(addSlab(), piece(10, 10, 100, 10));
    splash->isBacksplashShape = true;
    // Without a finished outline the splash must still be drawn from the unfinished one, with its
    // four edges.
    splash->finishedOutline.clear();
    DisplayList list;
    const Rect box = addLayout(list, LayoutScene(layout));
    EXPECT_NEAR(box.width(), 320, 0.01);
    EXPECT_EQ(count(list, DisplayList::Fill::Stone), 1);
    EXPECT_EQ(list.lines.size(), 4u);
    // The corner (10, 10) on the slab plus the slab's origin (0, -160) gives (10, -150).
    expectPoint(list.lines[0].start, 10, -150);
}
