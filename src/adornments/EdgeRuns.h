#pragma once

#include "adornments/Adornments.h"
#include "adornments/ElementIndex.h"

namespace vardel {

class ArcElement;

inline constexpr float kMaxCornerRadius = 254; // of an arc that rounds a corner; larger ones are sides

// Turns elements into edges, each element into one at most. An edge is an arc alone, or a line with all that
// continues it in a straight line, whichever of them was drawn first.
class EdgeRuns
{
public:
    // Corners are looked for among the others, too: a sink that sticks out of its top is only half of its
    // shape.
    EdgeRuns(
        const ElementIndex &candidates, const EdgeStyleSetEntity &styles,
        float largestCorner = kMaxCornerRadius, const ElementIndex *others = nullptr);

    LineEdges edgesOf(ElementList elements); // none for those that are short or have an edge already
    // Of one side of a piece, in its order: neighbours may miss each other by as much as measuring leaves.
    LineEdges edgesOfSide(const ElementList &side);

private:
    struct Run;
    LineEdgePtr edgeOf(const ElementPtr &element);
    LineEdge edgeOfLine(const ElementPtr &line) const;
    bool canJoin(const Run &run, const Element &element) const;
    void extend(Run &run) const;
    bool absorb(Run &run) const;
    Point sharpCornerAt(const LineElement &line, const Run &run) const;

    const ElementIndex &_candidates, &_corners;
    const EdgeStyleSetEntity &_styles;
    const float _largestCorner; // the radius up to which an arc rounds a corner
    QSet<QUuid> _taken; // elements that have an edge
    ElementList _side; // whose edges are looked for, in its order
};

// Where a line would meet the straight line beyond an arc that rounds their corner; missing when the arc is
// no such. The reference point is the arc's end away from the line.
Point findPossibleSharpCornerPointWithArc(
    const LineElement &line, Point refPoint, const ArcElement &arc, const EdgeStyleSetEntity &styles,
    const ElementList &excluded, const ElementIndex &candidates);

// Straight edges are measured to the sharp corners that rounding arcs of the same shape have cut off.
void findMeasurementPoints(
    const LineEdges &edges, const ElementIndex &candidates, const EdgeStyleSetEntity &styles,
    float largestCorner = kMaxCornerRadius);

// Parallel, and one end of either on the other line or no more than 1/32 inch away.
bool areLineElementsOnSameEdge(const Element &line1, const Element &line2);

} // namespace vardel
