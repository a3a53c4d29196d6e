/*
 * Checks the built-in set of edge styles, and how a set is stored, read back and updated. The
 * first test asks the built-in set for styles by role, id and name. The second copies that set
 * through its attributes text into a new one, which updateWith then changes. Lookups that return a
 * pointer answer null when nothing matches.
 */
#include "model/entities/EdgeStyleSetEntity.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(EdgeStyleSetEntity, AnswersByKind)
{
    const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();
    EXPECT_EQ(styles.styles().size(), 18u);
    EXPECT_EQ(styles.getReferenceEdgeStyle().styleId, 0);
    EXPECT_EQ(styles.getTextEdgeStyle().styleId, 12);
    EXPECT_EQ(styles.getSeamEdgeStyle().styleId, 13);
    EXPECT_EQ(styles.getDrillHoleStyle().styleId, 16);
    EXPECT_EQ(styles.getFinishedStyle().name, "Appliance");
    EXPECT_EQ(styles.getUnfinishedStyle().styleId, 1);
    EXPECT_FALSE(styles.isEdgeStyleActive(14));
    EXPECT_FALSE(styles.is(99, kSeam));
    EXPECT_EQ(styles.getEdgeStyle(16)->displayShortName(), "");

    EXPECT_EQ(styles.findByName("Bevel"), styles.getEdgeStyle(5));
    EXPECT_EQ(styles.findByShortName("BEV"), styles.getEdgeStyle(5));
    EXPECT_EQ(styles.findByShortName("bev"), nullptr);

    // Style 3 is stored without a short name, so a plain comparison with an empty search text
    // would match it. The search has to answer null instead.
    EdgeStyleSetEntity empty;
    EXPECT_TRUE(empty.setAttributes(R"({"styles":[{"styleId":3}]})"));
    EXPECT_EQ(empty.findByShortName(""), nullptr) << "a style without a short name";
    EXPECT_EQ(empty.getMiteredStyle(), nullptr);
    // Even with an empty list the seam getter answers style 13, whereas the mitered getter above
    // answers null when its style is absent.
    EXPECT_TRUE(empty.setAttributes(R"({"styles":[]})"));
    EXPECT_EQ(empty.getSeamEdgeStyle().styleId, 13);
}

TEST(EdgeStyleSetEntity, KeepsItsStoredFormAndTakesOldStyles)
{
    const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn();
    EdgeStyleSetEntity read;
    ASSERT_TRUE(read.setAttributes(styles.attributes()));
    EXPECT_EQ(read.attributes(), styles.attributes());
    // This is a search in the raw text, so the order of the keys and the form of the numbers (1.0,
    // not 1) count too.
    EXPECT_TRUE(read.attributes().contains(
        R"({"styleId":3,"name":"Appliance","shortName":"AP","displayShortName":"AP","edgeType":262144,)"
        R"("color":"#ffffff00","rendering":{"stroke":{"style":"continuous","width":1.0,"pattern":[]},)"
        R"("showEdgeLabel":true},"slabLayout":{"gap":0.0,"kerf":0.3429,"offset":0.4572},)"
        R"("import":{"dxfLayerNames":[]},"export":{"dxfLayerName":"APPLIANCE","dxfColorIndex":50},)"
        R"("isActive":true,"internalOnly":false})"));

    EdgeStyleModel polished, custom;
    polished.styleId = 4, polished.name = "Polished", polished.shortName = "P";
    polished.colorRed = 16, polished.colorGreen = 32, polished.colorBlue = 255;
    custom.styleId = 40, custom.name = "Custom Edge", custom.shortName = "C";
    // The models carry no layer names. Style 4 still ends up with four for import, and style 40
    // gets its layers from its name, in lower case for import and upper case for export. The
    // colour 16, 32, 255 becomes 10, 20, FF in hex, behind an alpha of FF.
    read.updateWith({custom, polished});
    EXPECT_EQ(read.getEdgeStyle(4)->name, "Polished");
    EXPECT_EQ(read.getEdgeStyle(4)->color, "#FF1020FF");
    EXPECT_EQ(read.getEdgeStyle(4)->import.dxfLayerNames.size(), 4);
    EXPECT_TRUE(read.is(40, kFinished));
    EXPECT_EQ(read.getEdgeStyle(40)->import.dxfLayerNames, QStringList("custom edge"));
    EXPECT_EQ(read.getEdgeStyle(40)->export_.dxfLayerName, "CUSTOM EDGE");
}
