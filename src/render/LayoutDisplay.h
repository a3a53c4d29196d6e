#pragma once

#include "core/Rect.h"
#include "render/DisplayList.h"

#include <QUuid>
#include <functional>

namespace vardel {

class LayoutEntity;
class SlabElement;

// The slabs in rows with their pieces, and below them the pieces that lie on none. The function names the
// page of a piece; without it pieces have no names. Both answer the box around all, which is empty without
// any.
Rect addLayout(
    DisplayList &list, const LayoutEntity &layout, const std::function<QString(QUuid)> &nameOf = {});
Rect addSlab(DisplayList &list, const SlabElement &slab);

} // namespace vardel
