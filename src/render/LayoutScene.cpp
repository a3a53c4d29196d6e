/*
 * Gives the slabs of a layout places in rows on the canvas and translates between these places and
 * the coordinates of the pieces. The constructor fixes the origins of the slabs and the stacking
 * order; the questions about boxes, outlines and hits go through find() and originOf() to add or
 * take off a slab's origin. stepsIntoRows() works out where pieces without a slab would go, and
 * arrangeUnassigned() carries that out. settle() changes the layout itself: it hands pieces from
 * slab to slab while they keep their place on the canvas.
 */
#include "render/LayoutScene.h"

#include "core/Geometry.h"

#include <numeric>

namespace vardel {

// With y growing upwards, top is the smaller y of the box and bottom the larger one.
static Rect boxAt(const SlabElement &slab, Point origin)
{
    return {origin, origin.moved(slab.width, slab.height)};
}

// Some slabs are made just as large as their pieces, which rounding may have let grow by a hair.
static bool holds(const Rect &slab, const Rect &box)
{
    constexpr float kHair = geometry::kReasonableEqualityTolerance;
    return box.containedBy({slab.top - kHair, slab.left - kHair, slab.bottom + kHair, slab.right + kHair});
}

static Rect moved(Rect box, Point by)
{
    box.offsetByPoint(by);
    return box;
}

// Keeps a reference to the layout, which must outlive the scene. Deleted slabs get no place, and
// their pieces are not among the shapes.
LayoutScene::LayoutScene(LayoutEntity &layout)
    : _layout(layout)
{
    constexpr float kGap = 40;
    // About as many columns as rows, but at least two: 10 slabs give 3 columns. Deleted slabs
    // count here too.
    const int columns = std::max(2, int(std::lround(std::sqrt(layout.slabs.size()))));
    for (const Slab &slab : layout.slabs)
        if (!slab->isDeleted)
            _slabs.push_back({slab, {}});
    // Has to come before the loop, which gives out places and gathers the pieces in this order.
    std::ranges::stable_sort(_slabs, {}, [](const PlacedSlab &placed) { return placed.slab->slabSequence; });
    float x = 0, y = 0, rowHeight = 0;
    int column = 0;
    for (auto &[slab, origin] : _slabs) { // the slabs of a row hang from one line
        // The upper edges of a row share the height y. Slabs 150 and 160 high in the first row
        // start at -150 and -160, and the next row hangs from -200.
        origin = {x, y - slab->height};
        x += slab->width + kGap;
        rowHeight = std::max(rowHeight, slab->height);
        if (++column == columns)
            y -= rowHeight + kGap, x = rowHeight = 0, column = 0;
        _shapes.insert(_shapes.end(), slab->shapes.begin(), slab->shapes.end());
    }
    _shapes.insert(_shapes.end(), layout.unassignedSlabShapes.begin(), layout.unassignedSlabShapes.end());
}

static constexpr float kShapeGap = 20;

// A strip 20 high whose top is its upper edge, 40 below the lowest slab. Without slabs it is as
// wide as a box of 1000 and begins at -40.
Rect LayoutScene::unassignedArea() const
{
    constexpr float kBelow = 40;
    Rect slabs(0, 0, 1000, 1000);
    if (!_slabs.empty())
        slabs.setMinMax();
    for (const auto &[slab, origin] : _slabs)
        slabs.adjustRectangle(boxAt(*slab, origin));
    return {slabs.top - kBelow, slabs.left, slabs.top - kBelow - kShapeGap, slabs.right};
}

// The pieces of a page begin a row, the highest one first.
std::vector<Point> LayoutScene::stepsIntoRows() const
{
    const Shapes &shapes = unassigned();
    std::vector<std::size_t> order(shapes.size());
    std::iota(order.begin(), order.end(), 0);
    // Maps a page to the index of its first piece, so that pages keep the order in which they
    // first occur.
    QHash<QUuid, std::size_t> pages;
    for (std::size_t i = 0; i < shapes.size(); ++i)
        if (!pages.contains(shapes[i]->jobDrawingUuid))
            pages[shapes[i]->jobDrawingUuid] = i;
    std::ranges::stable_sort(order, {}, [&](std::size_t i) {
        return std::pair(pages[shapes[i]->jobDrawingUuid], -shapes[i]->boundingBox().height());
    });

    const Rect area = unassignedArea();
    std::vector<Point> steps(shapes.size());
    float x = area.left, y = area.top, rowHeight = 0;
    QUuid page = order.empty() ? QUuid() : shapes[order.front()]->jobDrawingUuid;
    for (const std::size_t i : order) {
        const Rect &box = shapes[i]->boundingBox();
        // In an area 1000 wide, a piece of 600 takes x to 620. One of 400 would then need 1020 and
        // its gap, so it begins the next row.
        if (x + box.width() + kShapeGap > area.right || shapes[i]->jobDrawingUuid != page)
            x = rowHeight = 0;
        page = shapes[i]->jobDrawingUuid;
        // Zero stands for a row just begun. Its first piece is the highest, due to the sorting, so
        // its height does for the whole row.
        if (rowHeight == 0) {
            rowHeight = box.height();
            y -= rowHeight + kShapeGap;
        }
        // The smaller edge is the lower left one, whichever way round the box has them.
        steps[i] = {x - std::min(box.left, box.right), y - std::min(box.top, box.bottom)};
        x += box.width() + kShapeGap;
    }
    return steps;
}

void LayoutScene::arrangeUnassigned()
{
    const std::vector<Point> steps = stepsIntoRows();
    for (std::size_t i = 0; i < steps.size(); ++i)
        if (steps[i].x != 0 || steps[i].y != 0)
            unassigned()[i]->offset(steps[i].x, steps[i].y);
}

// Goes all the way to the top: of A B C D, C makes C A B D. The others keep their order, and a
// piece that is not in the scene changes nothing.
void LayoutScene::bringForward(const Shape &shape)
{
    if (const auto at = std::ranges::find(_shapes, shape); at != _shapes.end())
        std::rotate(_shapes.begin(), at, at + 1);
}

// All the way to the bottom: of A B C D, B makes A C D B.
void LayoutScene::sendBackward(const Shape &shape)
{
    if (const auto at = std::ranges::find(_shapes, shape); at != _shapes.end())
        std::rotate(at, at + 1, _shapes.end());
}

// A null id finds nothing, so pieces that belong to no slab never match one.
const LayoutScene::PlacedSlab *LayoutScene::find(QUuid slab) const
{
    const auto found = std::ranges::find_if(
        _slabs, [slab](const PlacedSlab &placed) { return placed.slab->uuid == slab; });
    return slab.isNull() || found == _slabs.end() ? nullptr : &*found;
}

Rect LayoutScene::box() const
{
    Rect box;
    if (_slabs.empty() && unassigned().empty())
        return box;
    box.setMinMax();
    for (const auto &[slab, origin] : _slabs)
        box.adjustRectangle(boxAt(*slab, origin));
    for (const Shape &shape : unassigned())
        box.adjustRectangle(shape->boundingBox());
    return box;
}

Rect LayoutScene::boxOf(const SlabElement &slab) const
{
    const PlacedSlab *placed = find(slab.uuid);
    return placed ? boxAt(slab, placed->origin) : Rect();
}

Rect LayoutScene::workAreaOf(const SlabElement &slab) const
{
    const PlacedSlab *placed = find(slab.uuid);
    return placed ? moved(slab.workAreaRectangle, placed->origin) : Rect();
}

// Zero for a piece without a placed slab: its points then count as places on the canvas.
Point LayoutScene::originOf(const SlabShapeElement &shape) const
{
    const PlacedSlab *placed = find(shape.slabUuid);
    return placed ? placed->origin : Point(0, 0);
}

Rect LayoutScene::boxOf(const SlabShapeElement &shape) const
{
    return moved(shape.boundingBox(), originOf(shape));
}

Polygon LayoutScene::outlineOf(const SlabShapeElement &shape) const
{
    Polygon outline = shape.unfinishedPolygon();
    const Point origin = originOf(shape);
    if (!outline.points().empty())
        outline.offset(origin.x, origin.y);
    return outline;
}

LayoutScene::Slab LayoutScene::slabAt(Point point) const
{
    for (const auto &[slab, origin] : _slabs)
        if (boxAt(*slab, origin).containsPoint(point))
            return slab;
    return {};
}

LayoutScene::Slab LayoutScene::slabAround(const Rect &box) const
{
    for (const auto &[slab, origin] : _slabs)
        if (holds(boxAt(*slab, origin), box))
            return slab;
    return {};
}

LayoutScene::Slab LayoutScene::slabOf(const SlabShapeElement &shape) const
{
    const PlacedSlab *placed = find(shape.slabUuid);
    return placed ? placed->slab : nullptr;
}

// Belonging to a slab is not enough: a piece that hangs over the edge by more than a hair is not
// on it.
bool LayoutScene::isOnSlab(const SlabShapeElement &shape) const
{
    const PlacedSlab *placed = find(shape.slabUuid);
    return placed && holds(boxAt(*placed->slab, placed->origin), boxOf(shape));
}

LayoutScene::Shape LayoutScene::shapeAt(Point point) const
{
    // The upmost come first, so the first hit is the piece that is seen there. The point is taken
    // back to the piece's own coordinates, and the box spares most outlines the closer test.
    for (const Shape &shape : _shapes) {
        const Point origin = originOf(*shape), inner = point.moved(-origin.x, -origin.y);
        if (shape->boundingBox().containsPoint(inner) && shape->unfinishedPolygon().containsPoint(inner))
            return shape;
    }
    return {};
}

LayoutScene::Shapes LayoutScene::shapesIn(const Rect &frame) const
{
    Shapes found;
    // By boxes alone: a frame in the empty corner of an L finds the piece too.
    std::ranges::copy_if(_shapes, std::back_inserter(found), [&](const Shape &shape) {
        return boxOf(*shape).intersectRect(frame);
    });
    return found;
}

void LayoutScene::settle(const Shapes &shapes)
{
    for (const Shape &shape : shapes) {
        const Slab from = slabOf(*shape), to = slabAround(boxOf(*shape));
        // Marked even if the piece stays on the same slab, since it may have been moved there.
        if (from)
            from->hasManuallyPlacedShapes = true;
        if (from == to)
            continue;
        // Has to be asked before the piece changes hands, because originOf() goes by the slab it
        // belongs to.
        const Point before = originOf(*shape);
        if (from)
            from->unassignShapeFromSlab(shape);
        else
            std::erase(_layout.unassignedSlabShapes, shape);
        if (to)
            to->assignShapeToSlab(shape);
        else
            _layout.unassignedSlabShapes.push_back(shape);
        const Point after = originOf(*shape);
        // Makes up for the new origin, so the piece stays where it is on the canvas. From a slab
        // at x 0 to one at x 340 it moves by -340, and its x of 350 becomes 10.
        shape->offset(before.x - after.x, before.y - after.y);
    }
    // After all pieces have been handed over, so the rows are worked out once for the final state.
    for (const auto &[slab, origin] : _slabs)
        slab->buildRowUsage();
}

} // namespace vardel
