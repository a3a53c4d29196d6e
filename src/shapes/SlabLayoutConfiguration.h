#pragma once

#include "model/elements/SlabElement.h"

namespace vardel {

enum class LayoutMode {
    Simple = 1, // each shape on the first slab with room for it
    Template = 2, // a slab for each page, with the shapes as they were drawn
    Clustered = 3 // the shapes of a page stay together
};

// How shapes are laid out, and on which kind of slab.
struct SlabLayoutConfiguration {
    LayoutMode layoutMode = LayoutMode::Simple;
    SlabConfiguration slabConfiguration = SlabConfiguration::None;

    // From the user's choices; a template layout leaves no room for the others.
    static SlabLayoutConfiguration fromChoices(bool isTemplate, bool isClustered, bool reservesSplashRow);

    bool isTemplateLayout() const { return layoutMode == LayoutMode::Template; }
    void log() const;
};

} // namespace vardel
