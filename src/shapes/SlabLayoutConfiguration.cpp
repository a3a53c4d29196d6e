/*
 * Translates the user's choices into a layout mode with a kind of slab, and logs the result.
 */
#include "shapes/SlabLayoutConfiguration.h"

#include "core/Logger.h"

namespace vardel {

SlabLayoutConfiguration SlabLayoutConfiguration::fromChoices(
    bool isTemplate, bool isClustered, bool reservesSplashRow)
{
    if (isTemplate)
        return {LayoutMode::Template, SlabConfiguration::TemplateSlab};
    return {
        isClustered ? LayoutMode::Clustered : LayoutMode::Simple,
        reservesSplashRow ? SlabConfiguration::ReserveSplashRow : SlabConfiguration::None};
}

void SlabLayoutConfiguration::log() const
{
    // LayoutMode begins at 1, so the entry at 0 is a filler. The assertion fails when a mode is
    // added at the end without a name here.
    static constexpr const char *kModes[] = {"", "Simple", "Template", "Clustered"};
    static_assert(std::size(kModes) == int(LayoutMode::Clustered) + 1);
    // Tests the bit, so other flags set beside it don't matter.
    const bool reservesBacksplash = int(slabConfiguration) & int(SlabConfiguration::ReserveSplashRow);
    logDebug(
        "Service.Layout", "SlabLayout Details",
        {{"reserveBacksplash", reservesBacksplash ? "True" : "False"},
         {"layoutMode", kModes[int(layoutMode)]}});
}

} // namespace vardel
