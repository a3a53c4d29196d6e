/*
 * Hands placeLengths the lengths of some sides and a PaperRoom in which edges, cutouts, rules or
 * texts already take their space, then checks where the texts end up. Here y grows downwards, and
 * the second value of a length is the direction in which its text goes first. A length that finds
 * no place is missing from the result, so the number of results counts too.
 */
#include "render/PaperLengths.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

const PaperText kFont{8.5};

PaperBox box(const QRectF &area)
{
    return {area.center(), area.size()};
}

} // namespace

TEST(PaperLengths, StandOutsideOrInsideTheirPieceButInNoCutoutOfIt)
{
    const PaperLength side{{{50, 100}, {250, 100}}, {0, -1}, "1800 mm"};
    const QRectF cutout(60, 106, 180, 60);
    // The direction points to smaller y. A neighbor at y 95 leaves 5 units there, too few for the
    // font of 8.5, so the text moves inside. A cutout from y 106 leaves just 6 on that side; with
    // both, the text may be missing.
    for (const bool hasNeighbor : {false, true})
        for (const bool hasCutout : {false, true}) {
            PaperRoom room({0, 0, 300, 200});
            room.take(side.side, PaperRoom::Edge);
            if (hasNeighbor)
                room.take(side.side.translated(0, -5), PaperRoom::Edge);
            if (hasCutout)
                room.take(box(cutout).corners, PaperRoom::Cutout);
            const std::vector<PlacedLength> placed = placeLengths({side}, kFont, room);
            if (hasNeighbor && hasCutout) {
                for (const PlacedLength &length : placed)
                    EXPECT_FALSE(cutout.contains(length.center));
                continue;
            }
            ASSERT_EQ(placed.size(), 1u);
            EXPECT_EQ(placed[0].center.y() > 100, hasNeighbor) << "never in the neighbor";
            EXPECT_NEAR(placed[0].center.y(), 100, 15);
        }
}

TEST(PaperLengths, ANotchWithoutRoomTellsBothItsSizesOnce)
{
    // The notch is 36 wide and 32 deep, with a neighbor 4 below its mouth. Left and right bear the
    // same text, and one of the two is enough.
    const QLineF back(100, 50, 136, 50), left(100, 50, 100, 82), right(136, 50, 136, 82);
    const QLineF neighbor(20, 86, 220, 86);
    PaperRoom room({0, 0, 300, 200});
    for (const QLineF &edge : {back, left, right, neighbor})
        room.take(edge, PaperRoom::Edge);
    const std::vector<PlacedLength> placed = placeLengths(
        {{left, {1, 0}, "400 mm"}, {right, {-1, 0}, "400 mm"}, {back, {0, 1}, "440 mm"}}, kFont, room);
    QStringList texts;
    for (const PlacedLength &length : placed)
        texts << length.text;
    texts.sort();
    EXPECT_EQ(texts, QStringList({"400 mm", "440 mm"}));
}

TEST(PaperLengths, CoverALineBeforeAnEdgeAndNeverAText)
{
    const PaperLength side{{{50, 100}, {250, 100}}, {0, -1}, "1800 mm"};
    for (const auto kind : {PaperRoom::Rule, PaperRoom::Edge, PaperRoom::Text}) {
        PaperRoom room({0, 0, 300, 200});
        for (int x = 0; x < 300; x += 10)
            room.take(QLineF(x, 0, x, 200), kind);
        EXPECT_EQ(placeLengths({side}, kFont, room).size(), kind == PaperRoom::Text ? 0u : 1u) << kind;
    }
}

TEST(PaperLengths, OnlyTheUserWantsToKnowTheWidthOfAGap)
{
    // The edges are 1.1 apart, so a text between them would hide both. If asked for, it stands off
    // to one side.
    const QLineF top(20, 100, 280, 100), wall(20, 98.9, 280, 98.9);
    for (const bool isAskedFor : {false, true}) {
        PaperRoom room({0, 0, 300, 200});
        for (const QLineF &edge : {top, wall})
            room.take(edge, PaperRoom::Edge);
        const std::vector<PlacedLength> placed
            = placeLengths({{{{150, 100}, {150, 98.9}}, {}, "8 mm", 0.5, isAskedFor}}, kFont, room);
        ASSERT_EQ(placed.size(), isAskedFor ? 1u : 0u);
        for (const PlacedLength &length : placed)
            EXPECT_GT(std::abs(length.center.y() - 100), 3) << "both edges stay to be seen";
    }
}
