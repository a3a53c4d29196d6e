/*
 * Builds slab outlines from lines and arcs and checks which sides measuredEdgesOf reports, how
 * long they are and where their measurement is drawn. A piece gets its unfinishedOutline first,
 * then completeShapeSetup with the built-in edge styles, and only then is asked for its edges. The
 * first test covers sides in several parts, rounded corners and outlines of arcs alone, the second
 * a bowed front at several rotations.
 */
#include "adornments/ShapeEdgeLines.h"

#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <gmock/gmock.h>
#include <numbers>

using namespace vardel;
using namespace testing;

TEST(MeasuredEdges, RunFromCornerToCorner)
{
    constexpr float kQuarter = float(std::numbers::pi / 2), kGap = 0.0396875f; // 1/64 inch
    const auto line = [](Point start, Point end) { return std::make_shared<LineElement>(start, end); };
    const auto lengthsOf = [&](float radius) { // of a top of 200 by 150 with one rounded corner
        SlabShapeElement piece;
        // The side at y = 150 comes in three lines, the last of them kGap after the second, and
        // has to be reported as one.
        piece.unfinishedOutline
            = {line({0, 0}, {0, 150}),
               line({0, 150}, {30, 150}),
               line({30, 150}, {60, 150}),
               line({60 + kGap, 150}, {200 - radius, 150}),
               std::make_shared<ArcElement>(Point{200 - radius, 150 - radius}, radius, 0, kQuarter),
               line({200, 150 - radius}, {200, 0}),
               line({200, 0}, {0, 0})};
        for (const ElementPtr &element : piece.unfinishedOutline)
            element->finalizeGeometry();
        piece.completeShapeSetup(EdgeStyleSetEntity::builtIn());
        std::vector<float> lengths;
        for (const LineEdgePtr &edge : measuredEdgesOf(piece, EdgeStyleSetEntity::builtIn()))
            lengths.push_back(edge->edgeLength());
        return lengths;
    };
    // The tolerance is wider than kGap, so it does not matter whether the gap counts towards the
    // length.
    const auto about = [](float length) { return FloatNear(length, 0.05f); };
    // A small radius is measured as if the corner were sharp: the line at x = 200 is only 147.46
    // long, yet 150 is expected.
    EXPECT_THAT(lengthsOf(2.54f), UnorderedElementsAre(about(150), about(200), about(150), about(200)));
    // The arc counts with its chord, 100 times the root of 2, and its neighbours end where it
    // begins: 200 - 100 = 100 and 150 - 100 = 50.
    EXPECT_THAT(
        lengthsOf(100), UnorderedElementsAre(about(150), about(100), about(141.42f), about(50), about(200)))
        << "a large arc is a side of its own";

    SlabShapeElement table; // of which no arc is a side, however large it is
    EllipseElement oval;
    oval.setOrigin({0, 0});
    oval.setWidth(240);
    oval.setHeight(130);
    oval.createArcElements();
    table.unfinishedOutline = *oval.elements();
    table.completeShapeSetup(EdgeStyleSetEntity::builtIn());
    EXPECT_TRUE(measuredEdgesOf(table, EdgeStyleSetEntity::builtIn()).empty());

    SlabShapeElement lens; // has corners
    const auto bow = [](Point center, float middle) {
        // Half the chord is 125 * sin(0.9273) = 100 and the centre is 75 from it, so both arcs
        // meet at (-100, 0) and (100, 0).
        return std::make_shared<ArcElement>(center, 125, middle - 0.9273f, middle + 0.9273f);
    };
    lens.unfinishedOutline = {bow({0, -75}, kQuarter), bow({0, 75}, 3 * kQuarter)};
    lens.completeShapeSetup(EdgeStyleSetEntity::builtIn());
    EXPECT_EQ(measuredEdgesOf(lens, EdgeStyleSetEntity::builtIn()).size(), 2u);
}

TEST(MeasuredEdges, ABowedFrontIsMeasuredOutsideHoweverItsPieceIsTurned)
{
    // Radius of an arc from its half chord and its height: (14400 + 64) / 16 = 904.
    constexpr float kHalf = 120, kBow = 8, kRadius = (kHalf * kHalf + kBow * kBow) / (2 * kBow);
    const float angle = std::asin(kHalf / kRadius), quarter = float(std::numbers::pi / 2);
    const auto line = [](Point start, Point end) { return std::make_shared<LineElement>(start, end); };
    for (const bool bowsInward : {false, true})
        for (const float turn : {0.f, 0.4f, 1.5f, 3.1415927f, 4.f}) {
            // Both centres put the arc's ends at y = 0; its middle is at 8, inside the piece, or
            // at -8, outside it.
            const float center = bowsInward ? -kRadius + kBow : kRadius - kBow;
            const float middle = bowsInward ? quarter : 3 * quarter;
            SlabShapeElement piece;
            piece.unfinishedOutline
                = {line({-kHalf, 0}, {-kHalf, 60}), line({-kHalf, 60}, {kHalf, 60}),
                   line({kHalf, 60}, {kHalf, 0}),
                   std::make_shared<ArcElement>(Point(0, center), kRadius, middle - angle, middle + angle)};
            piece.completeShapeSetup(EdgeStyleSetEntity::builtIn());
            piece.rotate({0, 0}, turn);
            for (const LineEdgePtr &edge : measuredEdgesOf(piece, EdgeStyleSetEntity::builtIn()))
                if (edge->isEdgeAnArcElement()) {
                    // Turning the points back lets one expectation serve for each angle.
                    const Point start = edge->measurementStart.rotated({0, 0}, -turn),
                                beside = edge->refDrawPoint.rotated({0, 0}, -turn);
                    // An inward bow is measured along the line between its corners, an outward one
                    // at its outermost point.
                    EXPECT_NEAR(start.y, bowsInward ? 0 : -kBow, 0.05) << turn;
                    EXPECT_LT(beside.y, start.y) << turn;
                }
        }
}
