/*
 * Checks Polygon: its measures, its handling of repeated and missing vertices, equality, the place
 * of points, overlaps and the smallest box around it. The constructor merges close vertices and
 * throws if fewer than three remain. A polygon can also be built point by point and finalized
 * later, which one test uses to compare a large polygon with a plain one.
 */
#include "core/Polygon.h"

#include "core/ExpectPoint.h"

#include <numbers>

using namespace vardel;

static Polygon square(float left, float top, float size)
{
    return Polygon(Rect(Point{left, top}, size, size));
}

TEST(Polygon, KnowsItsMeasures)
{
    const Polygon box(Rect(10, 5));
    EXPECT_TRUE(box.equals(Polygon(Points{{0, 5}, {10, 5}, {10, 0}, {0, 0}})));
    EXPECT_EQ(box.area(), 50);
    EXPECT_TRUE(samePoint(box.centroid(), {5, 2.5f}));
    EXPECT_TRUE(box.boundingBox().equals(Rect(10, 5)));

    // The missing point at the end is dropped. The shape is an L of two boxes, 65 by 240 and 135
    // by 65, together 15600 + 8775.
    Polygon corner(Points{{0, 0}, {0, 240}, {65, 240}, {65, 65}, {200, 65}, {200, 0}, {}});
    EXPECT_EQ(corner.area(), 24375);
    // (15600 * (32.5, 120) + 8775 * (132.5, 32.5)) / 24375
    EXPECT_TRUE(samePoint(corner.centroid(), {68.5f, 88.5f}, 0.001f));
    // The measures were read before, so this also shows that they follow a move. The turn takes
    // (68.5, 88.5) to (-88.5, 68.5) and the offset adds 5; the left edge goes from -240 to -235.
    corner.rotate({0, 0}, std::numbers::pi / 2);
    corner.offset(5, 0);
    EXPECT_TRUE(samePoint(corner.centroid(), {-83.5f, 68.5f}, 0.001f));
    EXPECT_NEAR(corner.boundingBox().left, -235, 0.001);
}

TEST(Polygon, DropsRepeatedVertices)
{
    // The third vertex merges with the second, and the last repeats the first, which leaves three.
    const Polygon merged(Points{{0, 0}, {10, 0}, {10, 0.00005f}, {10, 10}, {0, 0}});
    ASSERT_EQ(merged.points().size(), 3);
    EXPECT_EQ(merged.points()[1].y, 0.00005f); // the later one stays
    EXPECT_THROW(Polygon(Points{{0, 0}, {10, 0}, {10, 0}}), std::invalid_argument);

    Polygon unique;
    // The third point is close to the first, not to its neighbour, and is still refused, as is the
    // missing one.
    for (const Point point : {Point{0, 0}, Point{4, 0}, Point{0.00005f, 0}, Point{}, Point{4, 4}})
        unique.addUniquePoint(point);
    EXPECT_EQ(unique.points().size(), 3);
    unique.clear();
    EXPECT_THROW(unique.finalizeGeometry(), std::invalid_argument);
}

TEST(Polygon, KeepsItsPlaceWithoutArea)
{
    // Without area the usual formula would divide by zero. The middle of the extent is taken, x =
    // 5, not the mean of the vertices, 4.67.
    Polygon flat(Points{{0, 0}, {10, 0}, {4, 0}});
    EXPECT_TRUE(samePoint(flat.centroid(), {5, 0}));
    // Without a centre given, the turn is about the centroid: (-5, 0) from it becomes (0, -5).
    flat.rotate(std::numbers::pi / 2);
    EXPECT_TRUE(samePoint(flat.points().front(), {5, -5}));
}

TEST(Polygon, EqualsFromAnyFirstVertexInTheSameDirection)
{
    const Polygon polygon(Points{{0, 0}, {4, 0}, {4, 4}, {0, 4}});
    EXPECT_TRUE(polygon.equals(Polygon(Points{{4, 4}, {0, 4}, {0, 0}, {4, 0}})));
    // The same corners the other way round are not equal.
    EXPECT_FALSE(polygon.equals(Polygon(Points{{0, 4}, {4, 4}, {4, 0}, {0, 0}})));
    EXPECT_FALSE(polygon.equals(Polygon(Points{{0, 0}, {4, 0}, {4, 4}, {0, 5}})));
    EXPECT_TRUE(Polygon().equals(Polygon()));
}

TEST(Polygon, TellsWhereAPointLies)
{
    const Polygon corner(Points{{0, 0}, {0, 240}, {65, 240}, {65, 65}, {200, 65}, {200, 0}});
    // inside leaves the outline out, and close means within 1 of it on either side. (100, 100)
    // lies in the bounding box but in the notch of the L, so a test of the box alone would fail.
    struct {
        Point point;
        bool inside, onOutline, close;
    } cases[] = {
        {{30, 200}, true, false, false},  {{100, 100}, false, false, false},
        {{65, 100}, false, true, true},   {{65.5f, 100}, false, false, true},
        {{-0.1f, 0}, false, false, true}, {{0, 120}, false, true, true}, // closing edge
        {{}, false, false, false},
    };
    for (const auto &[point, inside, onOutline, close] : cases) {
        SCOPED_TRACE(testing::PrintToString(point));
        EXPECT_EQ(corner.pointOnOutlineOrContained(point), inside || onOutline);
        EXPECT_EQ(corner.pointOnOutline(point), onOutline);
        EXPECT_EQ(corner.pointCloseToOutline(point, 1), close);
    }
    // A node is found 0.05 away but no longer at 0.1.
    EXPECT_TRUE(corner.includesNode({65.05f, 240}));
    EXPECT_FALSE(corner.includesNode({65.1f, 240}));
    const auto [start, end, distance] = corner.findClosestPolygonEdgeAtPoint({150, 80});
    EXPECT_TRUE(samePoint(start, {65, 65}) && samePoint(end, {200, 65}));
    EXPECT_EQ(distance, 15);
    // A missing point has no closest edge, and the start that comes back is missing too.
    EXPECT_FALSE(corner.findClosestPolygonEdgeAtPoint({}).start.isValid());
}

TEST(Polygon, ALargeOneTellsTheSame)
{
    Polygon plain; // not finalized: it looks at every edge
    constexpr int kCorners = 300;
    for (int i = 0; i < kCorners; ++i) {
        // Every third corner is drawn in to 60, so a row across the shape crosses many edges.
        const float angle = float(i) * 6.2831853f / kCorners, radius = i % 3 ? 100 : 60;
        // The heights are rounded so that the scan below, in steps of 0.5, runs exactly through
        // corners, where a crossing is easily counted twice or not at all.
        plain.addNode({radius * std::cos(angle), std::round(radius * std::sin(angle))});
    }
    // The constructor finalizes this one, so its answers can be held against those of the plain
    // one.
    const Polygon large(plain.points());
    int inside = 0;
    for (float x = -105; x <= 105; x += 1.5f)
        for (float y = -105; y <= 105; y += 0.5f) {
            ASSERT_EQ(large.containsPoint({x, y}), plain.containsPoint({x, y})) << x << ' ' << y;
            inside += large.containsPoint({x, y});
        }
    // Guards against both agreeing only because they find nothing inside.
    EXPECT_GT(inside, 10'000);
    for (const Point corner : large.points())
        EXPECT_TRUE(large.pointOnOutline(corner));
    EXPECT_FALSE(large.pointOnOutline({0, 0}));
}

TEST(Polygon, Overlaps)
{
    const Polygon big = square(0, 0, 10);
    const Polygon cross(Points{{-5, 4}, {15, 4}, {15, 6}, {-5, 6}}); // no vertex of either inside the other
    // Without the outline flag, a polygon wholly inside the other overlaps it, whichever is the
    // larger. With the flag the outlines themselves have to meet.
    struct {
        Polygon other;
        bool overlaps, overlapsOutlines;
    } cases[] = {
        {square(2, 2, 3), true, false},   {square(-5, -5, 30), true, false},
        {square(8, 8, 5), true, true},    {cross, true, true},
        {square(11, 0, 5), false, false}, {Polygon(), false, false},
    };
    for (const auto &[other, overlaps, overlapsOutlines] : cases) {
        EXPECT_EQ(big.intersectsWith(other, false), overlaps) << other.toString().toStdString();
        EXPECT_EQ(big.intersectsWith(other, true), overlapsOutlines) << other.toString().toStdString();
    }
}

TEST(Polygon, FindsTheSmallestBoxInAnyDirection)
{
    Polygon turned(Points{{0, 0}, {20, 0}, {20, 10}, {15, 5}, {10, 10}, {0, 10}});
    // The vertex at (15, 5) is a notch and does not belong to the hull.
    EXPECT_EQ(turned.monotoneChainConvexHull().size(), 4);
    turned.rotate({0, 0}, std::numbers::pi / 6);
    Polygon box(turned.minimumBoundingBoxCorners());
    EXPECT_NEAR(box.area(), 200, 0.001);
    EXPECT_TRUE(box.includesNode(Point(20, 10).rotated(std::numbers::pi / 6)));
    // Along the axes the turned 20 by 10 box needs about 22.3 by 18.7, more than twice its area.
    EXPECT_GT(turned.boundingBox().area(), 400);

    const Polygon triangle(Points{{0, 0}, {9, 3}, {3, 9}}); // the box of a triangle lies along the axes
    // This box has the area 81, while one along the side to (9, 3) would have 72, so a triangle
    // does not go through the search for the smallest.
    EXPECT_TRUE(samePoint(triangle.minimumBoundingBoxCorners()[2], {9, 9}));
    // An empty polygon still gives corners that can be read, at the origin.
    EXPECT_TRUE(samePoint(Polygon().minimumBoundingBoxCorners()[0], {0, 0}));

    const Segment longest = Polygon(Rect(30, 10)).longestEdgeFromMinimumPoints();
    EXPECT_EQ(longest.length(), 30);
}
