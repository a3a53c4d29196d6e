#include "render/LayoutDisplay.h"

#include "model/entities/LayoutEntity.h"

namespace vardel {

Rect addLayout(DisplayList &list, const LayoutEntity &layout)
{
    constexpr float kGap = 20;
    Rect box;
    for (const LayoutEntity::Slab &slab : layout.slabs) {
        if (slab->isDeleted)
            continue;
        const float x = box.right > 0 ? box.right + kGap : 0;
        const auto add = [&](DisplayList::Fill::Kind kind, Points outline) {
            for (Point &point : outline)
                point = point.moved(x, 0);
            list.fills.push_back({kind, std::move(outline)});
        };
        add(DisplayList::Fill::Slab,
            {{0, 0}, {slab->width, 0}, {slab->width, slab->height}, {0, slab->height}});
        for (const LayoutEntity::Shape &shape : slab->shapes)
            add(DisplayList::Fill::Stone, shape->unfinishedPolygon().points());
        box.right = x + slab->width;
        box.bottom = std::max(box.bottom, slab->height);
    }
    return box;
}

} // namespace vardel
