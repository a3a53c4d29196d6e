#pragma once

#include "model/entities/LayoutEntity.h"

namespace vardel {

// The pieces that seams have made of one top belong on one slab. Where they lie apart they are marked, and
// each such top gets a number by which the user finds its pieces.
class LayoutIssues
{
public:
    using Shapes = std::vector<LayoutEntity::Shape>;

    void buildMapOfShapesToSlabsForSeamedShapes(const LayoutEntity &layout); // all numbers begin anew
    void analyzeSlabsForSeamShapeIssues(); // numbers that are in use stay

    const Shapes &seamedShapesWithIssues() const { return _seamedShapesWithIssues; } // top by top

private:
    int seamShapeHighestSequenceNumber() const;

    std::vector<Shapes> _seamedShapes; // of each top, in the order of the slabs
    Shapes _seamedShapesWithIssues;
};

} // namespace vardel
