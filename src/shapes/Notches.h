#pragma once

#include "shapes/Faces.h"
#include "shapes/SeamGeometry.h"
#include "shapes/WorkShape.h"

namespace vardel {

// What an opening that runs over the edge of a piece takes away from it.
class Notch
{
public:
    Notch(const WorkShapePtr &piece, const WorkShape &opening);

    const WorkShapePtr &piece() const { return _piece; }
    double area() const { return _area; } // 0 when the opening lies inside or beside the piece
    bool hasRest() const; // false when what is left beside the opening has no outline
    // The piece as it is then, or the parts into which it falls, with all that lies on them
    WorkShapes rest() const;

private:
    WorkShapePtr _piece;
    const WorkShape &_opening;
    ElementList _elements; // of both outlines, which meet at corners
    std::vector<Face> _rest;
    double _area = 0;
};

// Copies of the seam's parts, which end where it crosses the outline.
SeamLines cutSeamAt(const ElementList &outline, const SeamLineElement &seam);

} // namespace vardel
