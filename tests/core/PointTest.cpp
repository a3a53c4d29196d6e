#include "core/Point.h"

#include <gtest/gtest.h>
#include <numbers>

using namespace vardel;

TEST(Point, MissingPointsAreEqualOnlyToEachOther)
{
    EXPECT_TRUE(pointsAreEqual({}, {}));
    EXPECT_FALSE(pointsAreEqual({}, {0, 0}));
    EXPECT_FALSE(Point{}.equals(Point{}));
    EXPECT_FALSE(Point{}.closeTo({0, 0}, 1e9));
}

TEST(Point, TurnsCounterClockwiseAboutAnyPoint)
{
    EXPECT_TRUE(Point(3, 1).rotated({1, 1}, std::numbers::pi / 2).equals({1, 3}));
}
