#pragma once

#include "model/elements/Element.h"
#include "render/DisplayList.h"

#include <functional>

namespace vardel {

class ArcElement;
class DrawingEntity;
class EdgeStyleSetEntity;
class SlabShapeElement;
class Units;
struct Adornments;
struct EdgeStyleLabel;

struct AdornmentAids { // what the user has switched on
    bool dimensions = true, angles = true, contiguousBreaks = true;
    bool edgeStyleLabels = true, edgeStyleSplashLabels = true;
    bool radius = false, maxDimensions = false;
    std::function<bool(int)> isEdgeStyleShowing = [](int) { return true; };
};

// Through them one sees what lies under a piece of stone.
void addCutouts(DisplayList &list, const SlabShapeElement &shape, DisplayList::Fill::Kind below);

// The closed pieces as stone with their cutouts; it goes under the elements.
void addPieces(DisplayList &list, const Adornments &adornments, const EdgeStyleSetEntity &styles);

void addEdgeName(DisplayList &list, const EdgeStyleLabel &label);

// What is written beside the elements; it goes over them.
void addAdornments(
    DisplayList &list, const Adornments &adornments, const Units &units, const AdornmentAids &aids);

// The arcs whose radii are told, element by element; in containers one for all that lie on the same circle
struct ToldArc {
    const ArcElement *arc;
    float sweep; // of all of them
    bool isCircle() const;
};
std::vector<std::vector<ToldArc>> arcsWithRadius(const ElementList &page);

// The radii of arcs, both sizes of ellipses and the overall size of the page.
void addSizes(DisplayList &list, const DrawingEntity &drawing, const Units &units, const AdornmentAids &aids);

} // namespace vardel
