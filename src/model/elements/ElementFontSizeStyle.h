#pragma once

#include <array>
#include <utility>

namespace vardel {

enum class ElementFontSizeStyle { Custom, ExtraSmall, Small, Medium, Large, ExtraLarge, Huge };

struct FontSizeRow {
    const char *name; // as stored
    float size, minimum, maximum; // points; the style of all sizes above the minimum, up to the maximum
};
inline constexpr std::array<FontSizeRow, 7> kFontSizes
    = {{{"Custom", 0, 0, 0},
        {"ExtraSmall", 3.5f, 2.5f, 4},
        {"Small", 5, 4, 6},
        {"Medium", 7.5f, 6, 8.5f},
        {"Large", 10, 8.5f, 11},
        {"ExtraLarge", 12.5f, 11, 13.5f},
        {"Huge", 15, 13.5f, 16}}};
static_assert(kFontSizes.size() == int(ElementFontSizeStyle::Huge) + 1);

constexpr float getFontSizeValue(ElementFontSizeStyle style)
{
    return kFontSizes[std::size_t(style)].size;
}

// The size of the style in whose range the given one lies; that one itself as Custom when there is none.
constexpr std::pair<float, ElementFontSizeStyle> findMatchedFontStyle(float size)
{
    for (std::size_t i = 1; i < kFontSizes.size(); ++i)
        if (kFontSizes[i].minimum < size && size <= kFontSizes[i].maximum)
            return {kFontSizes[i].size, ElementFontSizeStyle(i)};
    return {size, ElementFontSizeStyle::Custom};
}

} // namespace vardel
