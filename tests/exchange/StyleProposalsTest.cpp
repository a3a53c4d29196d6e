/*
 * Checks how incoming edge styles find their counterpart in a target set, on small sets built in
 * memory by two helpers. The first test offers one incoming style after another to the same
 * target, so that each result shows which clue won: name, layer, kind or number. The others leave
 * out the source set, where only numbers are left to go by, and ask whether a number means the
 * same style on both sides.
 */
#include "exchange/StyleProposals.h"

#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

EdgeStyle style(int id, const char *name, int type, const QStringList &layers = {}, bool isActive = true)
{
    EdgeStyle style;
    style.styleId = id;
    style.name = name;
    style.edgeType = type;
    style.import.dxfLayerNames = layers;
    style.isActive = isActive;
    return style;
}

EdgeStyleSetEntity setOf(std::vector<EdgeStyle> styles)
{
    EdgeStyleSetEntity set;
    set.setStyles(std::move(styles));
    return set;
}

} // namespace

TEST(StyleProposals, TakeTheNearestStyle)
{
    // The target is built with traps: blanks around a name, an inactive style, and words that
    // stand only among the layer names.
    const EdgeStyleSetEntity target = setOf(
        {style(1, "Unfinished", kUnfinished), style(2, "Retired", kFinished, {}, false),
         style(3, " bullnose ", kFinished), style(4, "Polished", kFinished, {"eased", "flat_polish"}),
         style(5, "Sink", kFinished | kCutout, {"hole"}), style(6, "Help line", kReference)});
    // "Hole" shows the order: its kind would lead to 1, but the layer hole leads to 5, so a layer
    // name outweighs the kind.
    const struct {
        EdgeStyle from;
        int proposed;
    } cases[] = {
        {style(7, "Bullnose", kFinished), 3},
        {style(7, "BULLNOSE", kReference), 3}, // whatever its kind
        {style(7, "Flat  edge", kFinished), 4}, // a word of it names a layer
        {style(7, "Hole", kUnfinished), 5}, // so does this, for an edge of another kind
        {style(7, "Retired", kFinished), 3}, // the one of this name is not in use any more
        {style(7, "Raw", kUnfinished | kSplash), 1},
        {style(7, "Basin", kFinished | kCutout), 5}, // and not the first finished one
        {style(6, "Odd", kDrillHole), 6}, // only the number is the same
        {style(7, "Odd", kDrillHole), 1},
    };
    for (const auto &[from, proposed] : cases) {
        const EdgeStyleSetEntity source = setOf({from});
        const std::vector<MappedStyle> mapped = proposeStyles(&source, target, {from.styleId});
        ASSERT_EQ(mapped.size(), 1u);
        EXPECT_EQ(mapped[0].id, from.styleId) << "the row is still the incoming style's";
        EXPECT_EQ(mapped[0].name, from.name);
        EXPECT_EQ(mapped[0].styleId, proposed) << from.name.toStdString();
    }
}

TEST(StyleProposals, KnowUnknownStylesByTheirNumber)
{
    const EdgeStyleSetEntity target
        = setOf({style(1, "Unfinished", kUnfinished), style(3, "Ogee", kFinished)});
    // 3 exists in the target and stays; 9 does not and falls back to the unfinished style 1.
    const std::vector<MappedStyle> mapped = proposeStyles(nullptr, target, {3, 9});
    ASSERT_EQ(mapped.size(), 2u);
    EXPECT_EQ(mapped[0].styleId, 3);
    EXPECT_EQ(mapped[1].styleId, 1);
    EXPECT_EQ(mapped[1].name, "Unknown style (9)");
    EXPECT_EQ(proposeStyles(nullptr, setOf({}), {9})[0].styleId, 9) << "nothing to take in its place";
}

TEST(StyleProposals, TellWhetherAnIdStandsForTheSameStyle)
{
    EdgeStyleSetEntity target = setOf({style(1, "Unfinished", kUnfinished), style(3, "Ogee", kFinished)});
    // With differing set ids the names decide, blanks and case aside: "unfinished " is Unfinished,
    // Bevel is not Ogee.
    target.id = QUuid::createUuid();
    EdgeStyleSetEntity other = setOf({style(1, "unfinished ", kUnfinished), style(3, "Bevel", kFinished)});
    EXPECT_TRUE(isKnownStyle(&other, target, 1));
    EXPECT_FALSE(isKnownStyle(&other, target, 3));
    EXPECT_FALSE(isKnownStyle(nullptr, target, 9));
    EXPECT_TRUE(isKnownStyle(nullptr, target, 3));
    other.id = target.id; // it has got another name since
    EXPECT_TRUE(isKnownStyle(&other, target, 3));
}
