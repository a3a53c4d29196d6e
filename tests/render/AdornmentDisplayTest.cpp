/*
 * Builds small drawings in memory and checks which radius labels, overall extents and corner
 * angles they add to a DisplayList. Nothing is painted here: the tests count entries and compare
 * their texts. A drawing has to be finalized after its elements change and before its sizes or
 * adornments are taken, and the options passed along choose the kinds of sizes under test.
 */
#include "render/AdornmentDisplay.h"

#include "adornments/Adornments.h"
#include "core/Units.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <ctime>
#include <gtest/gtest.h>

using namespace vardel;

TEST(AdornmentDisplay, RadiiOfShapesWithManyArcsAreLeftOut)
{
    // Puts the arcs into one drop-in and a further arc of radius 0.5 on the page itself. That last
    // one must keep its label, which shows that the limits on number and size apply to the
    // drop-in's arcs and not to the whole page.
    const auto radiiOf = [](int arcs, float radius) {
        const auto sink = std::make_shared<DropInElement>();
        for (int i = 0; i < arcs; ++i)
            sink->elements()->push_back(
                std::make_shared<ArcElement>(Point{10.f * float(i), 0}, radius, 0, 1));
        sink->finalizeDropInCreation();
        DrawingEntity drawing;
        drawing.elements = {sink, std::make_shared<ArcElement>(Point{0, 50}, 0.5f, 0, 1)};
        drawing.finalizeForRendering();
        DisplayList list;
        addSizes(list, drawing, Units(UnitType::Centimeters, 1), {.radius = true});
        EXPECT_EQ(list.labels.back().text, "R 0.5 cm");
        return list.labels.size() - 1; // without the arc of the page itself
    };
    // The limit lies between 16 and 17 arcs, and beyond it all of their labels go, not just the
    // surplus. The radius limit lies between 1.2 and 1.27.
    EXPECT_EQ(radiiOf(16, 1.27f), 16u);
    EXPECT_EQ(radiiOf(17, 1.27f), 0u);
    EXPECT_EQ(radiiOf(4, 1.2f), 0u) << "too small to matter";
    const std::clock_t before = std::clock();
    // Comparing each arc with all others would take some 10 billion steps for 100,000 arcs, so
    // this fails if the work grows with the square of their number.
    EXPECT_EQ(radiiOf(100'000, 5), 0u);
    EXPECT_LT(std::clock() - before, 10 * CLOCKS_PER_SEC) << "an imported plan keeps the canvas waiting";
}

TEST(AdornmentDisplay, ABowedFrontHasNoRadiusForEachOfItsArcs)
{
    const EllipseElement oval({0, 0}, 0, 240, 60);
    DrawingEntity drawing;
    // The three passes are the lower half as loose arcs, the same half inside a drop-in, and the
    // whole oval as loose arcs. Just the first pair names its type, the others follow from it.
    for (const auto &[inDropIn, isWhole] : {std::pair(false, false), {true, false}, {false, true}}) {
        EllipseElement whole = oval;
        whole.createArcElements();
        ElementList arcs;
        for (const ElementPtr &arc : *whole.elements())
            if (isWhole || arc->mid().y < 0)
                arcs.push_back(arc);
        ASSERT_GT(arcs.size(), 10u);
        // This separate arc is the one whose radius may be told, so exactly one label is expected
        // however many arcs the oval has.
        arcs.push_back(std::make_shared<ArcElement>(Point{0, 50}, 5, 0, 1));
        drawing.elements = arcs;
        if (inDropIn) {
            const auto sink = std::make_shared<DropInElement>();
            *sink->elements() = arcs;
            sink->finalizeDropInCreation();
            drawing.elements = {sink};
        }
        drawing.finalizeForRendering();
        DisplayList list;
        addSizes(list, drawing, Units(UnitType::Centimeters, 1), {.dimensions = false, .radius = true});
        ASSERT_EQ(list.labels.size(), 1u);
        EXPECT_EQ(list.labels[0].text, "R 5.0 cm");
    }
}

TEST(AdornmentDisplay, OverallSizesAreThoseOfWhatIsDrawn)
{
    DrawingEntity drawing;
    const auto extents = [&] {
        drawing.finalizeForRendering();
        DisplayList list;
        addSizes(list, drawing, Units(UnitType::Centimeters, 1), {.maxDimensions = true});
        return list.extents.size();
    };
    EXPECT_EQ(extents(), 0u);
    // A level line has a width of 100 but no height, and a size of zero gets no extent. The
    // upright line of 4 then adds the second one.
    drawing.elements.push_back(std::make_shared<LineElement>(Point{0, 0}, Point{100, 0}));
    EXPECT_EQ(extents(), 1u);
    drawing.elements.push_back(std::make_shared<LineElement>(Point{0, 0}, Point{0, 4}));
    EXPECT_EQ(extents(), 2u);
}

TEST(AdornmentDisplay, CornersOfMeasuredLinesHaveAnglesThoughTheyDoNotQuiteMeet)
{
    const Point corners[] = {{0, 0}, {200, 0}, {200, 60}, {0, 60}};
    for (const float gap : {0.f, 0.01f, 0.1f}) {
        DrawingEntity drawing;
        for (int i = 0; i < 4; ++i) {
            const Point start = corners[i], end = corners[(i + 1) % 4];
            const auto side = std::make_shared<LineElement>(start, end);
            // A negative distance shortens the side, so its end misses the start of the next by up
            // to 0.1 cm. All four corners must still get their angle.
            side->extendAtEndByDistance(-gap);
            drawing.elements.push_back(side);
        }
        drawing.finalizeForRendering();
        const AdornmentsPtr adornments = calculateAdornments({drawing, EdgeStyleSetEntity::builtIn()});
        DisplayList list;
        addAdornments(list, *adornments, Units(UnitType::Centimeters, 1), {.angles = true});
        EXPECT_EQ(list.corners.size(), 4u) << gap;
    }
}
