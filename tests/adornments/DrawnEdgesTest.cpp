/*
 * Builds small pages from wall lines, lets adorn() find their edges, and checks how DrawnEdges
 * leads from a drawn line back to the edge it belongs to. The page and the edges found on it go
 * into DrawnEdges together, so the lookups must use elements of that same page. One test compares
 * the measured edge with the original edge behind a scribe line; the other covers sides made of
 * several lines and a line the page does not hold.
 */
#include "adornments/DrawnEdges.h"

#include "adornments/Adorned.h"

#include <gmock/gmock.h>

using namespace vardel;
using namespace testing;

namespace {

std::string ends(Point start, Point end)
{
    // Rounding before the comparison absorbs float noise, and comparing text makes a failed check
    // print both ends.
    return (start.rounded(2).toString() + " to " + end.rounded(2).toString()).toStdString();
}

struct ScribedPage {
    const char *name;
    ElementList page; // with the scribe line in front
    Segment measured;
    std::optional<std::pair<Segment, float>> original; // with the length of its notch
};

TEST(DrawnEdges, BehindAScribeLineLiesTheOriginalEdge)
{
    const auto walls = [](std::initializer_list<Points> lines) {
        ElementList page;
        for (const Points &points : lines)
            add(page, chain(points, kWall));
        return page;
    };
    // A notch of 2 on one side lengthens the original edge by 2 at the other end: 100 becomes 102.
    // Notches at both ends leading outward add nothing, while two neighbours leading inward add 2
    // at either end, hence 4. A step of 2.6 no longer counts as a notch.
    const ScribedPage pages[] = {
        {"notch at one end",
         walls({{{0, 0}, {100, 0}}, {{0, 0}, {0, 2}}, {{0, 2}, {-50, 2}}}),
         {{-50, 2}, {100, 2}},
         {{{{-50, 2}, {102, 2}}, 2}}},
        {"notch at either end",
         walls({{{0, 0}, {100, 0}}, {{0, 0}, {0, 2}, {-50, 2}}, {{100, 0}, {100, 2}, {150, 2}}}),
         {{-50, 2}, {150, 2}},
         {{{{-50, 2}, {150, 2}}, 0}}},
        {"the notch leads back",
         walls({{{0, 0}, {100, 0}}, {{0, 0}, {0, 2}, {50, 2}}}),
         {{0, 0}, {100, 0}},
         {{{{0, 0}, {102, 0}}, 2}}},
        {"too long for a notch",
         walls({{{0, 0}, {100, 0}}, {{0, 0}, {0, 2.6f}, {-50, 2.6f}}}),
         {{0, 0}, {100, 0}},
         {}},
        {"between two scribe lines",
         walls({{{0, 0}, {100, 0}}, {{0, 0}, {0, 50}, {2, 50}}, {{100, 0}, {100, 50}, {98, 50}}}),
         {{0, 0}, {100, 0}},
         {{{{-2, 0}, {102, 0}}, 4}}},
        {"finished", rectangle(0, 0, 100, 60), {{0, 0}, {0, 60}}, {}},
    };
    for (const ScribedPage &each : pages) {
        const AdornmentsPtr found = adorn(each.page);
        const DrawnEdges drawn(each.page, found->edges, EdgeStyleSetEntity::builtIn());
        const LineEdgePtr edge = drawn.findEdgeByLine(each.page.front());
        ASSERT_TRUE(edge) << each.name;
        EXPECT_EQ(ends(edge->start, edge->end), ends(each.measured.a, each.measured.b)) << each.name;

        const auto original
            = drawn.findOriginalEdgeFromScribeline(*found->findEdgeContaining(*each.page.front()));
        // Fatal, because the block below reads both optionals after testing just one of them.
        ASSERT_EQ(original.has_value(), each.original.has_value()) << each.name;
        if (original) {
            EXPECT_EQ(
                ends(original->start, original->end), ends(each.original->first.a, each.original->first.b))
                << each.name;
            EXPECT_FLOAT_EQ(original->notchLength, each.original->second) << each.name;
        }
    }
}

TEST(DrawnEdges, ALineBelongsToItsWholeSide)
{
    // Three lines of 100 lie in one row, so asking for the middle one must give the side of 300.
    const ElementList page = closed({{0, 0}, {0, 60}, {100, 60}, {200, 60}, {300, 60}, {300, 0}});
    const ElementPtr middle = page[2], loose = line(50, 100, 90, 100); // drawn since
    const AdornmentsPtr found = adorn(page);
    const DrawnEdges drawn(page, found->edges, EdgeStyleSetEntity::builtIn());

    const MeasuredEdge side = drawn.getStartEndOfEdgeOrSegment(middle);
    EXPECT_FLOAT_EQ(float(side.start.distance(side.end)), 300);
    EXPECT_EQ(side.elements.size(), 3u);
    EXPECT_EQ(drawn.findEdgeElements(middle).size(), 3u);

    // A line without an edge stands for itself in these two lookups, but findEdgeByLine returns
    // nothing.
    EXPECT_EQ(drawn.getStartEndOfEdgeOrSegment(loose).elements, ElementList{loose});
    EXPECT_EQ(drawn.findEdgeElements(loose), ElementList{loose});
    EXPECT_FALSE(drawn.findEdgeByLine(loose));
}

} // namespace
