/*
 * Checks the index against a plain search through all boxes, and checks that slanted lines are
 * found by their course and not just by their bounds.
 */
#include "core/BoxIndex.h"

#include <gtest/gtest.h>
#include <random>

using namespace vardel;

TEST(BoxIndex, FindsWhatASearchThroughAllBoxesFinds)
{
    // A fixed seed, so that a failure can be repeated.
    std::mt19937 random(7);
    const auto number = [&random](float most) { return std::uniform_real_distribution(0.f, most)(random); };
    const auto box
        = [&](float size) { return Rect(Point(number(100), number(100)), number(size), number(size)); };
    // An empty box that must never be found, and two equal ones that must both be found.
    std::vector<Rect> boxes{Rect(Point(), Point()), Rect(50, 50, 50, 50), Rect(50, 50, 50, 50)};
    // Every tenth box may be up to 80 wide and high, the others up to 5.
    while (boxes.size() < 500)
        boxes.push_back(box(boxes.size() % 10 ? 5 : 80));
    const BoxIndex index(boxes);
    for (int round = 0; round < 200; ++round) {
        const Rect place = box(20);
        std::vector<size_t> expected;
        for (size_t i = 1; i < boxes.size(); ++i) // the first lies nowhere
            if (boxes[i].intersectRect(place))
                expected.push_back(i);
        // The order counts too: the indexes have to come back ascending.
        EXPECT_EQ(index.find(place), expected);
    }
    EXPECT_TRUE(BoxIndex(std::vector<Rect>()).find(boxes[5]).empty());
}

TEST(BoxIndex, FindsASlantedLineWhereItRuns)
{
    std::vector<BoxIndex::Thing> things;
    for (float x = 0; x < 100; ++x)
        things.push_back({Rect(Point(x, 0), Point(x + 100, 100)), {x, 0}, {x + 100, 100}});
    // Has no line, so its whole box counts and it is found at each of the points.
    things.push_back({Rect(Point(0, 0), Point(200, 100))});
    const BoxIndex index(things);
    const auto at = [&index](Point point) { return index.find(Rect(point, point)); };
    for (float y = 0; y <= 100; y += 12.5f) {
        const std::vector<size_t> found = at({50 + y, y});
        EXPECT_TRUE(std::ranges::find(found, 50u) != found.end()) << y;
        EXPECT_EQ(found.back(), 100u);
        EXPECT_LT(found.size(), 40u) << y;
    }
    const std::vector<size_t> beside = index.findAlong({50.5f, 0}, {150.5f, 100}, 1);
    EXPECT_TRUE(std::ranges::find(beside, 50u) != beside.end());
    EXPECT_TRUE(std::ranges::find(beside, 51u) != beside.end());
    EXPECT_LT(beside.size(), 50u);
}
