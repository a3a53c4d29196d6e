#include "render/LayoutDisplay.h"

#include "model/entities/LayoutEntity.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"

namespace vardel {

namespace {

using Slab = LayoutEntity::Slab;
using NameOf = std::function<QString(QUuid)>;

DrawingStyle styleOf(const Element &element)
{
    return element.state == ElementState::Conflicting ? DrawingStyle::Differing : DrawingStyle::Normal;
}

// Lies elsewhere in the picture than in the layout.
void addShape(DisplayList &list, const SlabShapeElement &shape, Point by, const NameOf &nameOf)
{
    DisplayList piece;
    addPiece(piece, shape, DisplayList::Fill::Slab);
    addElements(piece, shape.finishedOutline);
    addElements(piece, shape.finishedCutouts);
    const Rect &box = shape.boundingBox();
    if (nameOf)
        piece.labels.push_back(
            {.at = box.center(),
             .text = nameOf(shape.jobDrawingUuid),
             .tag = DisplayList::Tag::Note,
             .span = box.width(),
             .style = styleOf(shape)});
    const auto moved = [by](Point point) { return point.moved(by.x, by.y); };
    for (DisplayList::Fill &fill : piece.fills) {
        std::ranges::transform(fill.outline, fill.outline.begin(), moved);
        list.fills.push_back(std::move(fill));
    }
    for (DisplayList::Line &line : piece.lines)
        list.lines.push_back({moved(line.start), moved(line.end), line.edgeStyle, line.style});
    for (DisplayList::Arc &arc : piece.arcs) {
        arc.center = moved(arc.center);
        list.arcs.push_back(arc);
    }
    for (DisplayList::Label &label : piece.labels) {
        label.at = moved(label.at);
        list.labels.push_back(std::move(label));
    }
}

void addSlab(DisplayList &list, const SlabElement &slab, Point origin, const NameOf &nameOf)
{
    const auto corners = Rect(origin, origin.moved(slab.width, slab.height)).points();
    list.fills.push_back({DisplayList::Fill::Slab, {corners.begin(), corners.end()}});
    for (std::size_t i = 0; i < corners.size() && styleOf(slab) != DrawingStyle::Normal; ++i)
        list.lines.push_back({corners[i], corners[(i + 1) % 4], 0, styleOf(slab)});
    for (const auto &shape : slab.shapes)
        addShape(list, *shape, origin, nameOf);
}

Rect boxOf(const DisplayList &list)
{
    Rect box;
    if (list.fills.empty())
        return box;
    box.setMinMax();
    for (const DisplayList::Fill &fill : list.fills)
        box.adjustRectangle(fill.outline);
    return box;
}

} // namespace

Rect addSlab(DisplayList &list, const SlabElement &slab)
{
    addSlab(list, slab, {0, 0}, {});
    return boxOf(list);
}

Rect addLayout(DisplayList &list, const LayoutEntity &layout, const NameOf &nameOf)
{
    constexpr float kGap = 40, kShapeGap = 20;
    const int columns = std::max(2, int(std::lround(std::sqrt(layout.slabs.size()))));
    std::vector<Slab> slabs;
    std::ranges::copy_if(
        layout.slabs, std::back_inserter(slabs), [](const Slab &slab) { return !slab->isDeleted; });
    std::ranges::stable_sort(slabs, {}, [](const Slab &slab) { return slab->slabSequence; });
    float x = 0, y = 0, rowHeight = 0, right = 0;
    for (std::size_t i = 0; i < slabs.size(); ++i) {
        const SlabElement &slab = *slabs[i];
        addSlab(list, slab, {x, y - slab.height}, nameOf);
        rowHeight = std::max(rowHeight, slab.height);
        right = std::max(right, x + slab.width);
        x += slab.width + kGap;
        if ((int(i) + 1) % columns == 0 || i + 1 == slabs.size())
            y -= rowHeight + kGap, x = 0, rowHeight = 0;
    }
    for (const auto &shape : layout.unassignedSlabShapes) {
        const Rect &box = shape->boundingBox();
        if (x > 0 && x + box.width() > std::max(right, 1000.f))
            y -= rowHeight + kShapeGap, x = 0, rowHeight = 0;
        addShape(list, *shape, {x - box.left, y - std::max(box.top, box.bottom)}, nameOf);
        rowHeight = std::max(rowHeight, box.height());
        x += box.width() + kShapeGap;
    }
    return boxOf(list);
}

} // namespace vardel
