/*
 * Numbers slabs by their present order, or by their place in the list when one has no number, then
 * the pieces of each page along them. updatePartSequence() takes the slab list as it stands, so
 * updateSlabSequence() has to run first if pieces are to follow the shown order. Deleted slabs
 * stay listed but take no new number.
 */
#include "session/LayoutSequence.h"

#include "model/entities/LayoutEntity.h"
#include "shapes/SlabBuilder.h"

namespace vardel {

using Slab = LayoutEntity::Slab;

static void sortSlabsBySequence(LayoutEntity &layout)
{
    std::stable_sort(layout.slabs.begin(), layout.slabs.end(), [](const Slab &a, const Slab &b) {
        return a->slabSequence < b->slabSequence;
    });
}

static bool isSlabSequenceConsecutive(const LayoutEntity &layout)
{
    int next = 1;
    return std::all_of(layout.slabs.begin(), layout.slabs.end(), [&](const Slab &slab) {
        return slab->isDeleted || slab->slabSequence == next++;
    });
}

void resequenceSlabs(LayoutEntity &layout)
{
    int next = 1;
    for (const Slab &slab : layout.slabs)
        if (!slab->isDeleted)
            slab->slabSequence = next++;
}

// Numbers 1, 2, 4 become 1, 2, 3; of two equal ones the earlier listed goes first.
void updateSlabSequence(LayoutEntity &layout)
{
    const bool isNumbered = std::none_of(layout.slabs.begin(), layout.slabs.end(), [](const Slab &slab) {
        return slab->slabSequence == SlabElement::kInvalidSlabSequence;
    });
    if (isNumbered)
        sortSlabsBySequence(layout);
    if (isNumbered && isSlabSequenceConsecutive(layout))
        return;
    resequenceSlabs(layout);
    // Deleted slabs have kept their old numbers, so the list may be out of order again.
    sortSlabsBySequence(layout);
}

void updatePartSequence(LayoutEntity &layout, const std::function<bool(QUuid)> &isPageOfJob)
{
    SlabShapes shapes;
    for (const Slab &slab : layout.slabs)
        if (!slab->isDeleted)
            shapes.insert(shapes.end(), slab->shapes.begin(), slab->shapes.end());
    for (const ShapesOfDrawing &group : groupByDrawing(shapes, isPageOfJob)) {
        // Two pieces of a page on one slab and a third on the next become 1, 2 and 3 of 3.
        int next = 1;
        for (const auto &shape : group.shapes) {
            shape->partSequence = next++;
            shape->totalParts = int(group.shapes.size());
        }
    }
}

} // namespace vardel
