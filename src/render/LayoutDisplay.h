#pragma once

#include "core/Rect.h"
#include "render/DisplayList.h"

namespace vardel {

class LayoutEntity;

// The slabs side by side with their pieces; answers the box around them, which is empty without slabs.
Rect addLayout(DisplayList &list, const LayoutEntity &layout);

} // namespace vardel
