#pragma once

namespace vardel {

class DesignerPageModel;

// Whether the user may go on to something else. "Move laser" asks first once its three points are measured:
// they can't be had again, and without them all that is measured next lands in a wrong place.
bool canEndCommand(const DesignerPageModel &page);

} // namespace vardel
