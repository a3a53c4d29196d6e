/*
 * Notes the state of a layout before a command changes it and swaps it with the present state on
 * demand. modify() takes the arrangement once, at its first call, and adds the geometry of pieces
 * about to move; exchange() then trades both. As each exchange keeps what it replaces, the same
 * call serves undo and redo in turn. The slabs and pieces are shared with the layout, so values
 * are put back into the same objects.
 */
#include "session/LayoutChanges.h"

namespace vardel {

LayoutChanges::Arrangement::Arrangement(const LayoutEntity &layout)
    : unassigned(layout.unassignedSlabShapes)
    , products(layout.slabProducts)
{
    for (const LayoutEntity::Slab &slab : layout.slabs) {
        slabs.push_back(
            {slab, slab->isDeleted, slab->hasManuallyPlacedShapes, slab->slabSequence, slab->remainingHeight,
             slab->shapes});
        add(slab->shapes);
    }
    add(unassigned);
}

void LayoutChanges::Arrangement::add(const Shapes &list)
{
    // The shared pointers also keep a piece alive that the layout has dropped, so that it can come
    // back.
    for (const LayoutEntity::Shape &shape : list)
        shapes.push_back(
            {shape, shape->slabUuid, shape->placementType, shape->partSequence, shape->totalParts,
             shape->seamedSplitSequence, shape->isSeparatedSeamShape});
}

void LayoutChanges::Arrangement::restore(LayoutEntity &layout) const
{
    // The list is built anew from what was noted: slabs added since drop out, removed ones return,
    // and the order is the former one.
    layout.slabs.clear();
    for (const SlabState &state : slabs) {
        SlabElement &slab = *state.slab;
        slab.isDeleted = state.isDeleted;
        slab.hasManuallyPlacedShapes = state.hasManuallyPlacedShapes;
        slab.slabSequence = state.slabSequence;
        slab.remainingHeight = state.remainingHeight;
        slab.shapes = state.shapes;
        layout.slabs.push_back(state.slab);
    }
    for (const SlabProduct &product : products) // what no slab is made of may have been deleted since
        if (std::ranges::any_of(
                slabs, [&](const auto &state) { return state.slab->productUuid == product.productUuid; }))
            layout.addSlabProduct(product);
    layout.unassignedSlabShapes = unassigned;
    for (const ShapeState &state : shapes) {
        SlabShapeElement &shape = *state.shape;
        shape.slabUuid = state.slabUuid;
        shape.placementType = state.placementType;
        shape.partSequence = state.partSequence;
        shape.totalParts = state.totalParts;
        shape.seamedSplitSequence = state.seamedSplitSequence;
        shape.isSeparatedSeamShape = state.isSeparatedSeamShape;
    }
}

void LayoutChanges::modify(const LayoutEntity &layout, const Shapes &aboutToMove)
{
    if (!_former)
        _former.emplace(layout);
    // Only the first state of a piece counts. If it lies at 0 and is moved to 10 and then to 20,
    // the second call skips it, and exchange() brings it back to 0, not to 10.
    for (const LayoutEntity::Shape &shape : aboutToMove) {
        if (std::any_of(
                _moved.begin(), _moved.end(), [&](const auto &moved) { return moved.first == shape; }))
            continue;
        const auto copy = std::make_shared<SlabShapeElement>(*shape);
        shape->completeCopy(*copy);
        shape->exchangeGeometry(*copy); // the copy moves on: what is noted stays untouched
        _moved.emplace_back(shape, copy);
    }
}

void LayoutChanges::exchange(LayoutEntity &layout)
{
    if (!_former)
        return;
    // Taken before restore() writes into the same objects, or the present state would be lost.
    Arrangement now(layout);
    _former->restore(layout);
    _former = std::move(now);
    for (const auto &[shape, other] : _moved)
        shape->exchangeGeometry(*other);
    // Last, when slabs, pieces and geometry are all back in place, as these are built from them.
    for (const LayoutEntity::Slab &slab : layout.slabs)
        slab->buildRowUsage();
    layout.buildProductUuids();
}

} // namespace vardel
