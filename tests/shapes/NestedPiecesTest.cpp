/*
 * Checks whether a nested kitchen still matches its drawing, and which slabs carry overlapping
 * pieces. The fixture draws a page, and nest() turns it into shapes, lays them on slabs, moves
 * them and passes the layout through its saved attributes. The first test then edits the page, not
 * the layout, and compares the two; the second clears the slabs and places pieces itself.
 */
#include "shapes/NestedPieces.h"
#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/LayoutEntity.h"
#include "shapes/Page.h"
#include "shapes/SlabBuilder.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

// Angles are in degrees and the back runs 60 inside the front: radius 1200 gives a back of 1140.
// Joining start to start and end to end closes the outline.
ElementList curvedBar(float radius, float from, float to)
{
    const auto front = arc(0, 0, radius, from, to), back = arc(0, 0, radius - 60, from, to);
    return styled(
        {front, back, std::make_shared<LineElement>(front->start(), back->start()),
         std::make_shared<LineElement>(front->end(), back->end())},
        kEased);
}

// A kitchen with a sink, an island, a round table, a splash and a bar, nested and then turned by hand
struct NestedKitchen : testing::Test {
    NestedKitchen()
    {
        page.id = QUuid::createUuid();
        add(page.elements, lShape());
        const auto sink = std::make_shared<DropInElement>();
        *sink->elements() = roundedRectangle(90, 12, 150, 52, 15);
        sink->finalizeDropInCreation();
        // The sink is a single element at index 6, right after the L, and the island's edges are 7
        // to 10. The cases below use these indices, so new pieces belong further down.
        page.elements.push_back(sink);
        add(page.elements, rectangle(300, 0, 400, 80));
        // The halves end at x 550 and 549.96 on the right, 450 and 449.9 on the left, so joining
        // them takes a tolerance of about 0.1.
        add(page.elements, // measured in two halves, whose ends miss each other
            styled({arc(500, 100, 50, 0, 180), arc(499.93f, 100, 50.03f, 180, 360)}, kEased));
        add(page.elements, rectangle(0, 300, 200, 310, kSplashEdge));
        add(page.elements, curvedBar(1200, -4, 8));
        page.finalizeForRendering();
    }

    void nest(bool isTemplate)
    {
        SlabProduct stone;
        stone.productUuid = "stone";
        stone.width = 300, stone.height = 260;
        layout.resetSlabLayouts();
        const auto built = buildShapesFromDrawing(page, styles, {.isTemplateLayout = isTemplate});
        // Five, because the sink is an opening in the L and no shape of its own. A failure here
        // leaves only nest(), and the calling test goes on.
        ASSERT_EQ(built.shapes.size(), 5u);
        std::vector<DrawingEntity> pages{page};
        (void)layoutShapesOnSlab(
            layout, stone, built.shapes, {pages, styles},
            {isTemplate ? LayoutMode::Template : LayoutMode::Simple});
        // Many small steps let rounding errors pile up, on top of a total shift of 1310 by -770.
        for (const auto &slab : layout.slabs)
            for (const auto &shape : slab->shapes)
                for (int i = 0; i < 100; ++i)
                    shape->rotate(0.7), shape->offset(13.1f, -7.7f);
        LayoutEntity read;
        read.setAttributes(layout.attributes()); // as after the next start
        for (const auto &slab : read.slabs)
            slab->completeShapeSetup(styles);
        for (const auto &shape : read.unassignedSlabShapes)
            shape->completeShapeSetup(styles);
        layout = read;
    }
    bool isAsDrawn() const { return areNestedAsDrawn(layout, page, styles); }

    const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();
    DrawingEntity page;
    LayoutEntity layout;
};

} // namespace

TEST_F(NestedKitchen, OnlyWhatIsSawnDifferentlyCountsAsChanged)
{
    const auto move = [](Element &element, float x, float y) {
        element.offset(x, y);
        element.finalizeGeometry();
    };
    const struct {
        const char *name;
        std::function<void(ElementList &)> change;
        bool isAsDrawn;
    } cases[] = {
        {"nothing", [](ElementList &) {}, true},
        {"drawn in another order", [](ElementList &page) { page = redrawn(page, 7); }, true},
        {"moved and turned as a whole",
         [](ElementList &page) {
             for (const ElementPtr &element : page)
                 element->rotate({50, 70}, 1), element->offset(30, 40), element->finalizeGeometry();
         },
         true},
        {"moved to the other end of a large plan",
         [&](ElementList &page) {
             for (const ElementPtr &element : page)
                 move(*element, 8000, 3000);
         },
         true},
        {"a note", [](ElementList &page) { page.push_back(std::make_shared<TextElement>()); }, true},
        {"the sink, two millimetres aside", [&](ElementList &page) { move(*page[6], 0.2f, 0); }, false},
        {"a lost piece",
         [](ElementList &page) {
             for (int i = 7; i < 11; ++i)
                 page[i]->isDeleted = true;
         },
         false},
        {"one more piece", [](ElementList &page) { add(page, rectangle(600, 0, 650, 20)); }, false},
        {"another edge", [](ElementList &page) { page[7]->setEdgeStyle(kWall); }, false},
        {"mirrored",
         [](ElementList &page) {
             for (const ElementPtr &element : page)
                 element->mirror(), element->finalizeGeometry();
         },
         false},
    };
    for (const bool isTemplate : {false, true}) {
        nest(isTemplate);
        // The binding is called isSame because isAsDrawn would hide the fixture's method, which is
        // called below.
        for (const auto &[name, change, isSame] : cases) {
            // Many changes alter elements in place, so restoring the page relies on this copy
            // having elements of its own.
            const DrawingEntity before = page;
            change(page.elements);
            page.finalizeForRendering();
            EXPECT_EQ(isAsDrawn(), isSame) << name << (isTemplate ? ", laid as drawn" : "");
            page = before;
        }
    }
}

TEST_F(NestedKitchen, PiecesOverlapWhereverTheirStoneDoes)
{
    nest(false);
    layout.slabs.clear();
    const auto slab = std::make_shared<SlabElement>();
    // Differs from the slab's index 0, so the expected list {2} shows that sequences are reported.
    slab->slabSequence = 2;
    layout.slabs.push_back(slab);
    const auto lay = [&](const ElementList &elements, float x, float y) {
        const auto piece = buildShapes(elements, {}, {styles}).shapes.at(0);
        // Makes x and y the place on the slab, wherever the piece was drawn; the bar below lies
        // some 1700 from its origin.
        piece->setTopLeftToZeroOrigin();
        piece->offset(x, y);
        slab->shapes.push_back(piece);
    };
    lay(page.elements, 0, 0); // the L with its sink
    const ElementList small = rectangle(0, 0, 30, 20), large = rectangle(0, 0, 400, 400);
    // The sink spans x 90 to 150 and y 12 to 52 with corners of radius 15. At 91, 13 the small
    // piece lies within that box, yet its corner is 19.8 from the rounding's centre at 105, 27 and
    // so rests on stone.
    const struct {
        const char *name;
        const ElementList &other;
        float x, y;
        bool isOverlapping;
    } cases[]
        = {{"beside it", small, 400, 0, false},
           {"in the open corner of the L", small, 100, 100, false},
           {"in its sink", small, 105, 22, false},
           {"half in its sink", small, 80, 22, true},
           {"over a round corner of it", small, 91, 13, true},
           {"in the midst of its stone", small, 10, 100, true},
           {"under all of it", large, -50, -50, true}};
    for (const auto &[name, other, x, y, isOverlapping] : cases) {
        lay(other, x, y);
        EXPECT_EQ(slabsWithOverlaps(layout), isOverlapping ? QList<int>{2} : QList<int>()) << name;
        slab->shapes.pop_back();
    }

    slab->shapes.clear();
    lay(curvedBar(1800, 85, 95), 0, 0);
    const float front = slab->shapes[0]->boundingBox().bottom;
    for (const float gap : {-0.2f, 0.1f}) {
        // The bar's lowest point is 1800 * sin 5°, about 157, from its left end, and 142 centres
        // the 30 wide piece there. The curve rises only 0.06 over 15 to either side, so -0.2
        // overlaps and 0.1 stays clear.
        lay(small, 142, front + gap);
        EXPECT_EQ(slabsWithOverlaps(layout).isEmpty(), gap > 0) << gap;
        slab->shapes.pop_back();
    }
}
