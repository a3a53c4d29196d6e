#pragma once

#include "adornments/Adornments.h"
#include "adornments/ElementIndex.h"

namespace vardel {

// Points in reading order. The first one stays in front only when it lies neither right of nor above the
// other.
Segment reorderPointsByLeftTopMost(Point p1, Point p2);

// Where an edge is measured, and over which elements.
struct MeasuredEdge {
    Point start, end;
    ElementList elements; // empty for one that is on no edge
};

// The edge that a scribe line stands for, lengthened by its notches.
struct OriginalEdge : MeasuredEdge {
    float notchLength = 0; // 0 when there is one at either end
};

struct ExtendedEdge {
    LineEdge edge; // invalid when there is none
    LineEdges connected; // in a row
};

// The edges of a page as one measures along them: straight on over neighbours, and along the original edge
// where a scribe line stands off it with short notches. Page and edges must outlive it.
class DrawnEdges
{
public:
    DrawnEdges(const ElementList &page, const LineEdges &edges, const EdgeStyleSetEntity &styles);

    // The reference point chooses among edges that lie on each other.
    MeasuredEdge getStartEndOfEdgeForMeasurement(const ElementPtr &element, Point referencePoint = {}) const;
    MeasuredEdge getStartEndOfEdgeOrSegment(const ElementPtr &element) const; // without scribe lines
    LineEdgePtr findEdgeByLine(const ElementPtr &line) const; // as it is measured; null when it is on none
    ElementList findEdgeElements(const ElementPtr &element) const; // of the extended edge, or itself alone
    ExtendedEdge findExtendedEdges(
        const LineEdgePtr &edge, bool includeScribeElements, float angleTolerance) const;
    MeasuredEdge findPossibleEdgeFromScribeline(const LineEdge &edge) const;
    std::optional<OriginalEdge> findOriginalEdgeFromScribeline(const LineEdge &edge) const;

    struct Notch {
        Point far, projected; // ends of the original edge; missing when it does not go on
        ElementList elements;
        ElementPtr leg;
    };
    Notch findExtendedScribeLineNotch(const LineEdge &edge, Point end) const;

private:
    struct ScribeLine {
        MeasuredEdge original;
        ElementPtr startLeg, endLeg; // its notches
    };
    ScribeLine followScribeLine(const LineEdge &edge) const;
    std::optional<OriginalEdge> findOriginalEdgeFromNormalScribeline(const LineEdge &edge) const;
    LineEdgePtr findNeighbour(const LineEdge &edge, Point end) const;

    struct End {
        Point point, measurement;
    };
    End extend(
        LineEdges &connected, const LineElement &line, End from, bool isFromStart,
        float angleTolerance) const;
    bool areOfOneKind(const LineEdge &edge, const LineEdge &other) const;

    ElementIndex _unfinished; // lines of the original edges
    const LineEdges &_edges;
    const EdgeStyleSetEntity &_styles;
    BoxIndex _places; // of the edges
    QHash<QUuid, LineEdgePtr> _edgeOf; // by the elements on them
};

} // namespace vardel
