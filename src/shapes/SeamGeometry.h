#pragma once

#include "model/elements/SeamLineElement.h"
#include "shapes/Tolerances.h"

namespace vardel {

using SeamLinePtr = std::shared_ptr<SeamLineElement>;
using SeamLines = std::vector<SeamLinePtr>;

SeamLines buildSeamList(const ElementList &elements);

// Straight pieces; a seam line counts as the line between its ends.
bool linesIntersectNearMidPoint(const Element &a, const Element &b, float tolerance);

// The lines that the seam just misses, touches or crosses, in the order in which it is first met.
ElementList matchLinesToSeam(const SeamLineElement &seam, const ElementList &lines);

// Whether the line or arc has a loose end that just misses its corner at this point. The walk around the
// outline will bring it there.
bool justMisses(const Element &element, Point corner, const ElementList &elements);

// The box in which others can lie that are so near to the element
Rect boxAround(const Element &element, float reach);

// Keeps the part from the start to the point and answers the other. Null as near as this to an end.
ElementPtr splitElementAtPoint(Element &element, Point point, float nearest = kMeets);
// A line or arc that leads past the point gets a corner there. Beside a corner a sliver would leave the
// outline open.
void splitElementsAtPoint(ElementList &elements, Point point, float tolerance);
// The same as the first for a seam line of any course.
SeamLinePtr splitSeamAtPoint(SeamLineElement &seam, Point point);

} // namespace vardel
