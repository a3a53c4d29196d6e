#pragma once

#include "model/elements/Element.h"

namespace vardel {

// One element on the way round a face, from its start to its end or back.
struct FaceSide {
    size_t element;
    bool isForward;
};
using Face = std::vector<FaceSide>;

// For each element the corner where it starts and that where it ends. Long elements may miss each other by
// more than short ones, which would vanish in such a corner.
std::vector<size_t> cornersOf(const ElementList &elements);

// The faces into which lines and arcs divide the plane, each clockwise. They may meet at their ends only.
// What leads nowhere bounds no face, and the world outside is none.
std::vector<Face> facesOf(const ElementList &elements);
double areaOf(const Face &face, const ElementList &elements); // above 0 when it is clockwise

} // namespace vardel
