#pragma once

#include "model/elements/Element.h"
#include "render/DisplayList.h"

#include <functional>

namespace vardel {

class DrawingEntity;
class Units;

// Turns elements into what a painter shows. Deleted and invalid ones show nothing. Pinned measures have
// their figures when units are given. Hidden edges are left away, also those in a drop-in.
void addElement(
    DisplayList &list, const Element &element, DrawingStyle style, const Units *units = nullptr,
    const std::function<bool(int)> &isEdgeStyleShowing = {});
// What differs from another version lies over all else where they meet.
void addElements(DisplayList &list, const ElementList &elements, const Units *units = nullptr);
void addSnapPoint(DisplayList &list, Point point, DrawingStyle style);

// The length of a line, an arc or a pinned distance, on its middle.
void addLength(DisplayList &list, const Element &element, const Units &units, DisplayList::Tag tag);

struct DrawingAids { // what the user has switched on
    bool measuredPoints = false, origins = false, calibrationPoints = false;
};
void addAids(DisplayList &list, const DrawingEntity &drawing, const DrawingAids &aids);

} // namespace vardel
