/*
 * Groups the pieces of each seamed top and marks those groups whose pieces carry different slab
 * ids. The groups are built first and kept; the analysis then works on them and can run again
 * after pieces have moved, writing marks and numbers into the shared pieces themselves. A piece
 * added since the last build is not seen.
 */
#include "session/LayoutIssues.h"

namespace vardel {

void LayoutIssues::buildMapOfShapesToSlabsForSeamedShapes(const LayoutEntity &layout)
{
    _seamedShapes.clear();
    const auto add = [this](const LayoutEntity::Shape &shape) {
        shape->seamedSplitSequence = 0;
        for (Shapes &shapes : _seamedShapes)
            if (shapes.front()->splitSeamedShapeUuid == shape->splitSeamedShapeUuid)
                return shapes.push_back(shape);
        _seamedShapes.push_back({shape});
    };
    for (const LayoutEntity::Slab &slab : layout.slabs)
        for (const LayoutEntity::Shape &shape : slab->shapes)
            if (shape->isSplitSeamedShape())
                add(shape);
    // Off the slabs, a piece joins only if it already bears the mark.
    for (const LayoutEntity::Shape &shape : layout.unassignedSlabShapes)
        if (shape->isSeparatedSeamShape)
            add(shape);
}

int LayoutIssues::seamShapeHighestSequenceNumber() const
{
    int highest = 0;
    for (const Shapes &shapes : _seamedShapes)
        highest = std::max(highest, shapes.front()->seamedSplitSequence);
    return highest;
}

void LayoutIssues::analyzeSlabsForSeamShapeIssues()
{
    _seamedShapesWithIssues.clear();
    // Begins above the numbers in use, so that no two tops share one. If three separated tops have
    // 1, 0 and 2, next starts at 3, is 4 after the first, and the second gets 4: gaps may arise.
    int next = seamShapeHighestSequenceNumber() + 1;
    for (const Shapes &shapes : _seamedShapes) {
        const bool isSeparated = std::any_of(shapes.begin(), shapes.end(), [&](const auto &shape) {
            return shape->slabUuid != shapes.front()->slabUuid;
        });
        for (const LayoutEntity::Shape &shape : shapes) {
            shape->isSeparatedSeamShape = isSeparated;
            if (!isSeparated)
                shape->seamedSplitSequence = 0;
            else if (shape->seamedSplitSequence == 0)
                shape->seamedSplitSequence = next;
        }
        if (isSeparated) {
            ++next;
            _seamedShapesWithIssues.insert(_seamedShapesWithIssues.end(), shapes.begin(), shapes.end());
        }
    }
}

} // namespace vardel
