#pragma once

#include "core/Point.h"

#include <memory>
#include <vector>

namespace vardel {

class EdgeStyleSetEntity;
class Element;
class LineElement;
using ElementList = std::vector<std::shared_ptr<Element>>;

enum class OpeningMode {
    Width, // a gap through the whole countertop
    WidthDepth, // a notch
    WidthDepthWithAutoSeam // a notch with a seam from each of its corners to the back
};

// A gap or notch in a countertop, half way between two measured places. It lies square to the front edge.
struct MeasuredOpening {
    OpeningMode mode = OpeningMode::Width;
    std::shared_ptr<LineElement> front; // edge that it is cut into
    Point left, right; // measured at its sides
    Point back; // measured behind a notch
    Point inside; // of the piece that the front edge belongs to; missing when it is on none
    float width = 0, depth = 0;
    int edgeStyle = 0; // of its own sides

    // What changes on a page with these elements. Answers null, or which problem there is: nothing changes.
    const char *cut(const ElementList &elements, const EdgeStyleSetEntity &styles);
    ElementList added, removed;
};

} // namespace vardel
