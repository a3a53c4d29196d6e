#include "shapes/Page.h"

#include <QRegularExpression>
#include <gmock/gmock.h>

// Pages whose pieces were worked out by hand. Each is also built in other orders and directions of drawing.

using namespace vardel;

namespace {

using Lengths = std::vector<double>;

struct Piece {
    double finished = 0, unfinished = 0; // square centimetres
    Lengths unfinishedEdges = {}; // along them, from the leftmost corner on; not compared when empty
    bool isBacksplash = false;
};

struct KnownPage {
    const char *name;
    ElementList page;
    std::vector<Piece> pieces;
};

void PrintTo(const KnownPage &page, std::ostream *out)
{
    *out << page.name;
}

Lengths lengthsOf(const ElementList &outline)
{
    Lengths lengths;
    auto edges = buildEdgesFromOutlineElements(outline, EdgeStyleSetEntity::builtIn());
    for (const ShapeEdge &edge : edges) {
        lengths.push_back(0);
        for (const ElementPtr &element : edge.elements)
            lengths.back() += element->linearLength();
    }
    const bool isLast = !edges.empty() && edges.back().elements.back() == outline.front();
    std::rotate(lengths.begin(), lengths.end() - isLast, lengths.end());
    return lengths;
}

std::vector<KnownPage> knownPages()
{
    ElementList strip = rectangle(0, 0, 300, 10, kWall);
    strip[0]->edgeStyle = kSplashEdge;
    ElementList barEnd = chain({{200, 0}, {0, 0}, {0, 60}, {200, 60}});
    add(barEnd, styled({arc(200, 30, 30, -90, 90)}, kEased));
    ElementList softCorner = chain({{65, 70}, {65, 240}, {0, 240}, {0, 0}, {200, 0}, {200, 65}, {70, 65}});
    add(softCorner, styled({arc(70, 70, 5, 180, 270)}, kEased));
    return {
        {"rectangle", rectangle(0, 0, 300, 60), {{18000, 18330.02, {60.9144, 300.9144, 60.9144, 300.9144}}}},
        {"L-shape", lShape(), {{24375, 24778.17, {240.9144, 65.9144, 175, 135, 65.9144, 200.9144}}}},
        {"splash piece", strip, {{3000, 3000, {10, 300, 10, 300}, true}}},
        {"strip without a wall", rectangle(0, 0, 300, 10), {{3000, 3284.30}}},
        {"round end", barEnd, {{13412.26, 13666.37, {60.9144, 200.4572, 95.6841, 200.4572}}}},
        {"round inner corner",
         softCorner,
         {{24380.39, 24782.62, {240.9144, 65.9144, 170.4572, 7.1358, 130.4572, 65.9144, 200.9144}}}},
        {"round table",
         styled(
             {arc(0, 0, 60, 0, 90), arc(0, 0, 60, 90, 180), arc(0, 0, 60, 180, 270), arc(0, 0, 60, 270, 360)},
             kEased),
         {{11298.11, 11470.95}}},
        {"curved bar",
         styled(
             {arc(0, 0, 200, 0, 90), arc(0, 170, 30, 90, 270), arc(0, 0, 140, 0, 90),
              arc(170, 0, 30, 180, 360)},
             kEased),
         {{18830.18, 19160.86}}}};
}

class KnownPages : public testing::TestWithParam<KnownPage>
{
};

} // namespace

TEST_P(KnownPages, BecomeTheSamePiecesInEveryOrder)
{
    const auto &[name, page, pieces] = GetParam();
    for (unsigned seed = 0; seed < 30; ++seed) {
        SCOPED_TRACE(seed);
        const BuildResult built = build(seed ? redrawn(page, seed) : page);
        ASSERT_THAT(built.errors, testing::IsEmpty());
        ASSERT_EQ(built.shapes.size(), pieces.size());
        auto found = built.shapes;
        std::stable_sort(found.begin(), found.end(), [](const auto &a, const auto &b) {
            return materialArea(*a) > materialArea(*b);
        });
        for (size_t i = 0; i < pieces.size(); ++i) {
            EXPECT_NEAR(materialArea(*found[i]), pieces[i].finished, 0.05);
            EXPECT_NEAR(found[i]->unfinishedPolygon().area(), pieces[i].unfinished, 0.05);
            EXPECT_EQ(found[i]->isBacksplashShape, pieces[i].isBacksplash);
            if (!pieces[i].unfinishedEdges.empty()) {
                EXPECT_THAT(
                    lengthsOf(found[i]->unfinishedOutline),
                    testing::Pointwise(testing::DoubleNear(0.001), pieces[i].unfinishedEdges));
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, KnownPages, testing::ValuesIn(knownPages()), [](const auto &info) {
    QString name = info.param.name;
    return name.replace(QRegularExpression("[^A-Za-z]"), "_").toStdString();
});
