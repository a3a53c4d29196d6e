/*
 * Checks that a slab product is parsed from JSON and described with its height before its width,
 * in the chosen unit.
 */
#include "model/entities/SlabProductText.h"

#include "model/entities/SlabProduct.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(SlabProductText, NamesTheHeightFirst)
{
    auto product = parseSlabProduct(R"({"name":"Grey quartz","height":160.02,"width":320.04})");
    ASSERT_TRUE(product);
    // Sizes are stored in centimeters: 160.02 / 2.54 = 63 inches and 320.04 / 2.54 = 126. In
    // centimeters the fraction is dropped from the text.
    const Units inches, centimeters(UnitType::Centimeters);
    EXPECT_EQ(descriptionOf(&*product, inches).toStdString(), "Grey quartz (63\" x 126\")");
    EXPECT_EQ(dimensionsOf(&*product, centimeters).toStdString(), "160 cm x 320 cm");
    updateDimensions(*product, inches);
    EXPECT_EQ(product->dimensions.toStdString(), "63\"x126\"");
    EXPECT_EQ(descriptionOf(nullptr, inches), "");
    // Empty text, text that is not JSON, an array and a height that is no number all give no
    // product.
    for (const char *text : {"", "grey", "[]", R"({"height":"high"})"})
        EXPECT_FALSE(parseSlabProduct(text)) << text;
}
