#pragma once

#include <QImage>
#include <memory>

namespace vardel {

struct DisplayList;
class EdgeStyleSetEntity;
class SlabElement;
struct Rect;

// A small picture of this part of a page, on a transparent ground. It is as wide or as high as tiles on fine
// screens need it, and no larger than its content. Callable from any thread.
QImage paintThumbnail(
    std::shared_ptr<const DisplayList> page, const Rect &box,
    std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark);

QImage paintSlabThumbnail(
    std::shared_ptr<const SlabElement> slab, std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark);
QImage paintUnassignedShapesThumbnail(int count, bool isDark); // how many pieces lie on no slab

} // namespace vardel
