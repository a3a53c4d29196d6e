#pragma once

#include "model/entities/LayoutEntity.h"

namespace vardel {

// What a command changes in a layout: undo and redo bring back exactly what was there.
class LayoutChanges
{
public:
    using Shapes = std::vector<LayoutEntity::Shape>;

    // Before the first change: the slabs with their order and numbers, and which piece lies where. Pieces
    // that are about to move or turn are noted with all their lines.
    void modify(const LayoutEntity &layout, const Shapes &aboutToMove = {});
    bool isEmpty() const { return !_former; }
    void exchange(LayoutEntity &layout); // what is there now with what was noted

private:
    struct SlabState {
        LayoutEntity::Slab slab;
        bool isDeleted, hasManuallyPlacedShapes;
        int slabSequence;
        float remainingHeight;
        Shapes shapes;
    };
    struct ShapeState {
        LayoutEntity::Shape shape;
        QUuid slabUuid;
        ShapePlacementType placementType;
        int partSequence, totalParts, seamedSplitSequence;
        bool isSeparatedSeamShape;
    };
    struct Arrangement {
        explicit Arrangement(const LayoutEntity &layout);
        void restore(LayoutEntity &layout) const;
        void add(const Shapes &shapes);

        std::vector<SlabState> slabs;
        Shapes unassigned;
        std::vector<ShapeState> shapes;
        std::vector<SlabProduct> products;
    };

    std::optional<Arrangement> _former;
    std::vector<std::pair<LayoutEntity::Shape, LayoutEntity::Shape>>
        _moved; // with what holds the other state
};

} // namespace vardel
