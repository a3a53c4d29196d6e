/*
 * Offers snap a square piece at various distances from the edges of a work area and from a
 * neighbour, and checks the shift it answers with and the number of guides.
 */
#include "render/Snap.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

// Rect itself takes bottom and left before top and right.
Rect box(float left, float bottom, float right, float top)
{
    return {bottom, left, top, right};
}

} // namespace

TEST(Snap, PiecesLineUpWithWhatIsNear)
{
    const Rect workArea = box(2, 2, 298, 148), neighbour = box(2, 2, 202.9144f, 62.9144f);
    const struct {
        const char *name;
        // Centring goes with a snap to the edge and adds no guide: (2 + 148) / 2 - 60.9144 / 2 =
        // 44.5428. In the last case the edge is 10.17 away, so y stays at 40 too.
        Point from, to;
        std::vector<Rect> others;
        std::size_t guides;
    } cases[] = {
        {"beside a piece, level with it", {204.9144f, 5}, {203.2573f, 2}, {neighbour}, 2},
        {"above it, at the edge of the slab", {5, 64.9144f}, {2.01f, 63.2573f}, {neighbour}, 2},
        {"pushed out of it", {201, 5}, {203.2573f, 2}, {neighbour}, 2},
        {"only sideways: centred on that edge", {7, 40}, {2, 44.5428f}, {}, 1},
        {"only sideways, far from the middle of that edge", {7, 20}, {2, 20}, {}, 1},
        {"in the far corner", {235, 90}, {237.0756f, 87.0856f}, {}, 2},
        {"just too far", {2 + 10.17f, 40}, {2 + 10.17f, 40}, {}, 0},
    };
    for (const auto &c : cases) {
        const Snap found = snap(Rect(c.from, 60.9144f, 60.9144f), workArea, c.others);
        EXPECT_NEAR(c.from.x + found.by.x, c.to.x, 1e-3) << c.name;
        EXPECT_NEAR(c.from.y + found.by.y, c.to.y, 1e-3) << c.name;
        EXPECT_EQ(found.guides.size(), c.guides) << c.name;
    }
}
