/*
 * Checks the outline of a single piece: its edges and polygon, its overlap with others, its copies
 * and its stored form. The helper shapeOf gives the sides a style and completes the shape, and
 * top() builds a rectangle that way. The derived edges, polygon and box have to follow whenever
 * the shape is moved or turned. Copies and restored shapes are compared with the original through
 * isEquivalentTo and the backup text.
 */
#include "model/elements/SlabShapeElement.h"
#include "core/ExpectPoint.h"
#include "core/JsonText.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Make.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();

std::shared_ptr<SlabShapeElement> shapeOf(ElementList outline, int style = 4)
{
    auto shape = std::make_shared<SlabShapeElement>();
    // The list is a copy but its elements are shared with the caller, so the style changes there
    // too. It must be set before completeShapeSetup runs.
    for (const ElementPtr &element : outline)
        element->edgeStyle = style;
    shape->unfinishedOutline = std::move(outline);
    shape->completeShapeSetup(styles);
    return shape;
}

std::shared_ptr<SlabShapeElement> top(float left, float bottom, float width, float height)
{
    const float right = left + width, top = bottom + height;
    // The order matters to callers: edge 1 is the side at the larger y, and it starts at the left.
    return shapeOf(
        {line(left, bottom, left, top), line(left, top, right, top), line(right, top, right, bottom),
         line(right, bottom, left, bottom)});
}

} // namespace

TEST(SlabShapeElement, EdgesAndPolygonMoveWithIt)
{
    const auto shape = top(10, 20, 200, 60);
    EXPECT_EQ(shape->unfinishedEdges().size(), 4u);
    EXPECT_NEAR(shape->unfinishedPolygon().area(), 12000, 0.5);
    // The origin is the middle of the box: 10 + 100 and 20 + 30.
    EXPECT_TRUE(samePoint(shape->origin(), {110, 50}, 1e-3f));
    shape->setTopLeftToZeroOrigin();
    EXPECT_TRUE(shape->boundingBox().equals({0, 0, 60, 200}));
    EXPECT_TRUE(samePoint(shape->unfinishedEdges()[1].start(), {0, 60}));
    EXPECT_TRUE(samePoint(shape->unfinishedPolygon().centroid(), {100, 30}, 1e-3f));

    shape->rotate(30 * kDegree);
    // Besides laying the long side level again, this brings the box back to zero, which the next
    // check relies on.
    shape->rotateByLongestFinishedEdge(styles);
    EXPECT_TRUE(shape->boundingBox().equals({0, 0, 60, 200}))
        << shape->boundingBox().toString().toStdString();
    // Both pairs slope by 0.01, within the tolerance, but they run in opposite directions. Just
    // the one towards negative x counts, so the order of the points matters.
    EXPECT_TRUE(SlabShapeElement::isCloseToHorizontal({0, 0}, {-100, 1}, 0.02));
    EXPECT_FALSE(SlabShapeElement::isCloseToHorizontal({0, 0}, {100, -1}, 0.02));

    const auto table = shapeOf({arc(0, 0, 60, 0, 180), arc(0, 0, 60, 180, 360)});
    // The polygon has straight sides within the circle, so its area is about 11298 instead of
    // 11310; the margin of 5 would refuse the true circle.
    EXPECT_NEAR(table->unfinishedPolygon().area(), 3.138364 * 3600, 5);
    EXPECT_TRUE(table->boundingBox().equals({-60, -60, 60, 60}));

    EllipseElement ellipse;
    ellipse.setOrigin({50, 20});
    ellipse.setWidth(200);
    ellipse.setHeight(100);
    // The arcs are made from origin, width and height, so these must be set first.
    ellipse.createArcElements();
    const auto oval = shapeOf(*ellipse.elements());
    // The second turn starts from the oval as the first round left it, lying level.
    for (const double turn : {0.0, 120 * kDegree}) {
        oval->rotate(turn);
        oval->rotateByLongestFinishedEdge(styles);
        EXPECT_NEAR(oval->boundingBox().width(), 200, 0.5) << "along its long axis, not one of its arcs";
        EXPECT_NEAR(oval->boundingBox().height(), 100, 0.5);
    }
}

TEST(SlabShapeElement, OverlapsOthersUnlessOneLiesInTheOther)
{
    const auto shape = top(0, 0, 200, 60);
    EXPECT_TRUE(shape->isIntersectedOrContained(*top(150, 30, 100, 60)));
    // Despite the method's name, a shape lying wholly inside the other does not count.
    EXPECT_FALSE(shape->isIntersectedOrContained(*top(20, 20, 30, 10)));
    EXPECT_FALSE(shape->isIntersectedOrContained(*top(0, 70, 200, 60)));
    EXPECT_FALSE(shape->isIntersectedOrContained(SlabShapeElement()));
    EXPECT_TRUE(shape->doesRectIntersect({20, 20, 30, 30}));
    EXPECT_TRUE(shape->isInsideRectangle({20, 20, 30, 30}));
    // A rectangle without area hits nothing, even in the middle of the shape; a width of 0.00001
    // counts as none.
    for (const Rect &line : {Rect(20, 20, 20, 20), Rect(20, 20, 20, 30), Rect(20, 20, 30, 20.00001f)}) {
        EXPECT_FALSE(shape->doesRectIntersect(line));
        EXPECT_FALSE(shape->isInsideRectangle(line));
    }
}

TEST(SlabShapeElement, SurvivesCopyingAndStoring)
{
    const auto shape = top(0, 0, 200, 60);
    shape->jobDrawingUuid = QUuid::createUuid();
    shape->splitSeamedShapeUuid = "";
    shape->slabUuid = QUuid::createUuid();
    shape->finishedCutouts = {std::make_shared<EllipseElement>(Point(50, 30), 15)};
    shape->completeShapeSetup(styles);
    EXPECT_EQ(shape->finishedCutouts[0]->elements()->size(), 4u);

    const auto copy = std::static_pointer_cast<SlabShapeElement>(shape->clone());
    EXPECT_TRUE(copy->isEquivalentTo(*shape));
    EXPECT_FALSE(copy->isSplitSeamedShape());
    // A clone belongs to no slab and to no split shape, yet it counts as equivalent, so
    // isEquivalentTo leaves both fields out.
    EXPECT_TRUE(copy->slabUuid.isNull());
    // Moving the copy must not move the original: the outline elements are cloned and not shared.
    copy->offset(500, 0);
    EXPECT_TRUE(samePoint(copy->unfinishedEdges()[0].start(), {500, 0}));
    EXPECT_TRUE(samePoint(shape->unfinishedEdges()[0].start(), {0, 0}));

    SlabShapeElement stored;
    stored.restore(shape->backup());
    stored.completeShapeSetup(styles);
    EXPECT_TRUE(stored.isEquivalentTo(*shape));
    EXPECT_TRUE(stored.isSplitSeamedShape()) << "an empty name is a name";
    EXPECT_EQ(stored.backup(), shape->backup());
    EXPECT_EQ(stored.unfinishedEdges().size(), 4u);
}

TEST(SlabShapeElement, ARoundMeasuredInTwoArcsIsClosed) // also where it was stored open
{
    const auto measured = [](float radius) -> ElementList {
        // The centres lie about 0.058 apart, so the arcs do not quite meet. The short one comes
        // first.
        return {arc(0.05f, 0.03f, radius, 280, 360), arc(0, 0, radius, 0, 280)};
    };
    SlabShapeElement table, read;
    table.unfinishedOutline = measured(60);
    const auto hole = std::make_shared<DropInElement>();
    *hole->elements() = measured(20);
    table.unfinishedCutouts = {hole};
    // The table is stored without completeShapeSetup, so its text still has the gaps; closing them
    // is up to the shape that reads it.
    read.read(parseJson(table.backup()));
    read.completeShapeSetup(styles);
    for (const ElementList &sides : {read.unfinishedOutline, *read.unfinishedCutouts[0]->elements()}) {
        EXPECT_EQ(sides[0]->start().distance(sides[1]->end()), 0);
        EXPECT_EQ(sides[0]->end().distance(sides[1]->start()), 0);
        EXPECT_TRUE(as<ArcElement>(sides[1])->isCircular()) << "the longer one keeps its ends";
    }
}
