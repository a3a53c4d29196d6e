/*
 * Checks Point's tolerant comparison, turning, rounding and sorting. A point with a NaN coordinate
 * counts as missing, which the comparisons treat apart from any place.
 */
#include "core/ExpectPoint.h"

#include <numbers>

using namespace vardel;

TEST(Point, EqualWithinATenthOfAMicronPerAxisAndOnlyWhenThere)
{
    EXPECT_TRUE(Point(1.00005f, 2).equals({1, 2}));
    EXPECT_FALSE(Point(1.0002f, 2).equals({1, 2}));
    // One NaN coordinate is enough to be missing, and two missing points are equal here, unlike in
    // the member functions below.
    EXPECT_TRUE(pointsAreEqual({}, {kNaN, 3}));
    EXPECT_FALSE(pointsAreEqual({}, {0, 0}));
    EXPECT_FALSE(pointsAreEqual({0, 0}, {}));
    EXPECT_FALSE(Point{}.equals(Point{}));
    EXPECT_FALSE(Point{}.closeTo({0, 0}, 1e9));
}

TEST(Point, TurnsCounterClockwiseAboutAnyPoint)
{
    // Seen from (1, 1) the point is at (2, 0), which turns to (0, 2).
    EXPECT_TRUE(samePoint(Point(3, 1).rotated({1, 1}, std::numbers::pi / 2), {1, 3}));
    EXPECT_TRUE(samePoint(Point(1, 0).rotated(-std::numbers::pi / 6), {0.866025f, -0.5f}));
}

TEST(Point, LiesNearAnAxisWhenOneCoordinateIsSmall)
{
    EXPECT_TRUE(Point(0.3f, 50).hasZeroZero());
    EXPECT_TRUE(Point(50, -0.5f).hasZeroZero());
    EXPECT_FALSE(Point(0.6f, 0.6f).hasZeroZero());
    EXPECT_FALSE(Point(0, kNaN).hasZeroZero());
}

TEST(Point, RoundsHalvesToTheEvenNeighbour)
{
    // Both numbers are exact in binary, so they are true halves.
    EXPECT_TRUE(samePoint(Point(0.125f, 0.375f).rounded(2), {0.12f, 0.38f}, 0));
    EXPECT_TRUE(samePoint(Point(1.005f, 2.675f).rounded(2), {1, 2.67f}, 0)); // stored just below the half
}

TEST(Point, SortsByXThenYAndSurvivesChainsOfClosePoints)
{
    // The x values count as equal, so y decides.
    EXPECT_EQ(comparePoints({1.00005f, 9}, {1, 3}), 1);
    EXPECT_EQ(comparePoints({1.00005f, 3}, {1, 3}), 0);
    EXPECT_EQ(comparePoints({0.9f, 9}, {1, 3}), -1);

    Points points{{5, 1}, {2, 7}, {2.00005f, 4}, {-1, 0}};
    sortPoints(points);
    EXPECT_TRUE(
        samePoint(points[0], {-1, 0}) && samePoint(points[1], {2, 4}) && samePoint(points[2], {2, 7}));

    Points chain; // each is as far as its neighbour, but not as far as the next but one
    // 7919 shares no factor with 1000, so each step from 0 to 999 comes up once, in mixed order.
    // Neighbours are 0.00006 apart and count as equal, the next but one at 0.00012 do not.
    // std::sort must not be given such a comparison directly.
    for (int i = 0; i < 1000; ++i)
        chain.push_back({(i * 7919 % 1000) * 0.00006f, float(i * 31 % 17)});
    sortPoints(chain);
    EXPECT_EQ(chain.size(), 1000);
}
