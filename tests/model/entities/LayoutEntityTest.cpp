/*
 * Checks how a layout keeps its slabs, the shapes on them, the shapes on no slab and the list of
 * slab products consistent. The helpers build slabs and shapes in memory. The tests then store,
 * copy or edit a layout and look at what remains. Shapes are tied to a job drawing by its uuid,
 * and slabs to a product by the product's uuid.
 */
#include "model/entities/LayoutEntity.h"

#include "model/entities/ProductModel.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

// Created anew on each run, so the tests may compare these ids but not rely on their values or
// order.
const QUuid kKitchen = QUuid::createUuid(), kBath = QUuid::createUuid();

LayoutEntity::Shape shapeOf(QUuid drawing)
{
    const auto shape = std::make_shared<SlabShapeElement>();
    shape->jobDrawingUuid = drawing;
    return shape;
}

LayoutEntity::Slab slabOf(const QString &product, std::vector<LayoutEntity::Shape> shapes)
{
    const auto slab = std::make_shared<SlabElement>();
    slab->productUuid = product;
    slab->shapes = std::move(shapes);
    return slab;
}

SlabProduct product(const QString &uuid, const QString &name)
{
    SlabProduct product;
    product.productUuid = uuid;
    product.name = name;
    return product;
}

TEST(LayoutEntityTest, DeletedSlabsAndShapesAreNotReadAgain)
{
    LayoutEntity layout;
    layout.slabs
        = {slabOf("granite", {shapeOf(kKitchen), shapeOf(kBath)}), slabOf("quartz", {shapeOf(kBath)})};
    layout.unassignedSlabShapes = {shapeOf(kKitchen), shapeOf(kBath)};
    // Marks one shape on the first slab, the whole second slab and one unassigned shape. After a
    // round trip that leaves the granite slab with its kitchen shape, and the bath shape among the
    // unassigned ones. "quartz" disappears from the product ids along with its slab.
    layout.slabs[0]->shapes[1]->isDeleted = true;
    layout.slabs[1]->isDeleted = true;
    layout.unassignedSlabShapes[0]->isDeleted = true;

    LayoutEntity stored;
    ASSERT_TRUE(stored.setAttributes(layout.attributes()));
    ASSERT_EQ(stored.slabs.size(), 1u);
    ASSERT_EQ(stored.slabs[0]->shapes.size(), 1u);
    EXPECT_EQ(stored.slabs[0]->shapes[0]->jobDrawingUuid, kKitchen);
    EXPECT_EQ(stored.unassignedSlabShapes.size(), 1u);
    EXPECT_EQ(stored.uniqueProductUuids(), QStringList("granite"));
}

TEST(LayoutEntityTest, IsKeptAsItIsWhenASlabHasNoPossibleSize)
{
    // A null width is no number and 1e52 is beyond the range of a float. 1e30 would fit in a
    // float, so the reader must also have a limit on size. The width of 300 below is accepted.
    for (const char *width : {"null", "1e52", "1e30"}) {
        LayoutEntity layout;
        EXPECT_FALSE(layout.setAttributes(QByteArray(R"({"slabs":[{"type":"Slab","width":)") + width + "}]}"))
            << width;
    }
    LayoutEntity layout;
    EXPECT_TRUE(layout.setAttributes(R"({"slabs":[{"type":"Slab","width":300}]})"));
}

TEST(LayoutEntityTest, ShapesLeaveWithTheirDrawingAndEmptySlabsWithThem)
{
    LayoutEntity layout;
    layout.slabs
        = {slabOf("granite", {shapeOf(kKitchen)}), slabOf("granite", {shapeOf(kKitchen), shapeOf(kBath)})};
    layout.unassignedSlabShapes = {shapeOf(kKitchen)};
    layout.slabs[0]->name = "Slab 1";
    layout.slabs[0]->shapes[0]->splitSeamedShapeUuid = "seamed";
    const LayoutEntity copy = layout;
    EXPECT_EQ(copy.attributes(), layout.attributes());
    // The reference stays valid after the removal because the bath shape itself survives on its
    // slab.
    const SlabShapeElement &bath = *layout.slabs[1]->shapes[1];
    // The first slab holds only a kitchen shape and goes with it. The second keeps its bath shape
    // and moves up to index 0.
    layout.removeAllShapesForJobDrawing(kKitchen);
    ASSERT_EQ(layout.slabs.size(), 1u);
    EXPECT_TRUE(layout.unassignedSlabShapes.empty());
    EXPECT_FALSE(layout.isJobDrawingReferencedBySlabShape(kKitchen));
    EXPECT_EQ(layout.findSlabForShape(bath), layout.slabs[0]);

    // A copy has shapes of its own, which are found by the originals.
    ASSERT_EQ(copy.slabs.size(), 2u);
    EXPECT_EQ(copy.findSlabForShape(bath), copy.slabs[1]);
    EXPECT_TRUE(copy.isJobDrawingReferencedBySlabShape(kKitchen));
}

TEST(LayoutEntityTest, ProductsAreKnownByTheirIds)
{
    LayoutEntity layout;
    layout.slabs = {slabOf("a", {}), slabOf("a", {})};
    // Only the uuid decides: "a" is refused a second time under another name, and "c" is removed
    // although the name differs. Removing it again answers false.
    EXPECT_TRUE(layout.addSlabProduct(product("a", "Granite")));
    EXPECT_FALSE(layout.addSlabProduct(product("a", "Another")));
    EXPECT_TRUE(layout.addSlabProduct(product("b", "Quartz")));
    EXPECT_TRUE(layout.addSlabProduct(product("c", "Marble")));
    EXPECT_TRUE(layout.removeSlabProduct(product("c", "Renamed")));
    EXPECT_FALSE(layout.removeSlabProduct(product("c", "Marble")));

    // "a" was on the slabs before the reset and "b" on none, so the first purge drops "b" and
    // keeps "a". After processProduct with SlabDelete the next purge drops "a" too, so the kind of
    // change passed in decides whether the earlier products are still held.
    layout.resetSlabLayouts();
    layout.processProduct(LayoutChange::ShapeMove);
    layout.purgeUnusedSlabProducts(); // the new layout will use the same
    ASSERT_EQ(layout.slabProducts.size(), 1u);
    EXPECT_EQ(layout.slabProducts[0].name, "Granite");
    layout.processProduct(LayoutChange::SlabDelete);
    layout.purgeUnusedSlabProducts();
    EXPECT_TRUE(layout.slabProducts.empty());
}

TEST(LayoutEntityTest, AProductTakesItsSizeFromTheCatalogue)
{
    ProductModel model;
    model.uuid = "a";
    model.meta = R"({"material":"Quartz","width":330.2,"height":165,"workMargin":[1,2,3,4],"custom":true})";
    SlabProduct product = model.createSlabProduct();
    EXPECT_EQ(product.width, 330.2f);
    EXPECT_EQ(product.workMargin.right, 4);
    EXPECT_TRUE(product.isCustom);
    EXPECT_EQ(product.color, "");
    // A margin needs all four numbers. With three, none of them is taken and the margin stays
    // empty.
    model.meta = R"({"workMargin":[1,2,3]})";
    EXPECT_TRUE(model.createSlabProduct().workMargin.isEmpty());
    // Text that cannot be parsed costs only the catalogue details. The product is still created
    // with its uuid.
    model.meta = "{";
    EXPECT_EQ(model.createSlabProduct().productUuid, "a");
}

} // namespace
