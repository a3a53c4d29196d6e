#pragma once

#include "core/Polygon.h"
#include "model/edges/LineEdge.h"
#include "model/elements/LineElement.h"
#include "model/elements/TextElement.h"

#include <QSet>
#include <stop_token>

namespace vardel {

class DrawingEntity;
class SlabShapeElement;
struct EdgeStyleLabel;

using PolygonPtr = std::shared_ptr<const Polygon>; // one is told from another by its address
using LineEdgePtr = std::shared_ptr<LineEdge>;
using LineEdges = std::vector<LineEdgePtr>;
using PolygonEdges = std::vector<std::pair<PolygonPtr, LineEdges>>;

// An open end.
struct ElementPoint {
    ElementPtr element;
    Point point;
};

// Where an element meets others. Crossing grids have millions of such places.
struct ElementCrossings {
    ElementPtr element;
    Points points; // sorted along its longer dimension

    Point findNearest(Point point) const; // missing when it crosses nothing
};

// An edge as whoever reads the page sees it: a bowed front may consist of many arcs or short lines, and has
// one length and one name.
struct ToldEdge : LineEdge {
    enum Kind { Straight, Bowed, Rounding }; // the last, such as a corner, is told by its radius
    Kind kind = Straight;
};
using ToldEdges = std::vector<std::shared_ptr<ToldEdge>>;

// The length of one straight side.
struct DimensionMeasurement {
    DimensionMeasurement(Point start, Point end, int edgeStyleId, Point outside = {})
        : start(start)
        , end(end)
        , outside(outside)
        , length(float(start.distance(end)))
        , edgeStyleId(edgeStyleId)
    {
    }
    Point start, end;
    Point outside; // beside the middle, away from the shape; may be missing
    float length;
    int edgeStyleId;
};

// What belongs to one closed shape, or to all edges that close none.
struct ShapeAdornments {
    PolygonPtr polygon; // null for loose edges
    ElementList outline = {}; // of stone: its sides know the lines of the page that they were drawn as
    LineEdges lineEdges = {}; // each arc by itself, for commands
    ToldEdges toldEdges = {}; // what the user reads of them; none for an ellipse, which has a size
    std::vector<LineAngle> lineAngles = {};
    std::vector<std::shared_ptr<const EdgeStyleLabel>> edgeStyleLabels = {};
    QSet<QUuid> elements = {}; // that the shape was made of; its edges may hold others that lie on them
    bool isBacksplashShape = false;
    QString top = {}; // the same for all pieces that seams have made of one
};

// All that a page derives from its elements, as one result that nobody changes any more. Its elements are
// those of the copy that it was computed from; they have the identities of the page's.
struct Adornments {
    LineEdges edges; // of the shapes, then those that belong to none
    PolygonEdges polygons; // of the shapes
    PolygonEdges openOutlines; // of what hangs together apart from them, with its told edges
    std::vector<std::shared_ptr<SlabShapeElement>> shapes;
    std::vector<std::shared_ptr<ShapeAdornments>> shapeAdornments; // a result with fewer shares them
    std::vector<DimensionMeasurement> dimensions;
    std::vector<ElementPoint> contiguousBreaks; // open ends
    std::vector<ElementCrossings> intersections; // each crossing once for either element

    std::vector<LineAngle> allLineAngles() const;
    std::vector<std::shared_ptr<const EdgeStyleLabel>> allEdgeStyleLabels() const;
    PolygonPtr findPolygonContaining(const Element &element) const; // null when it is on no shape's edge
    LineEdgePtr findEdgeContaining(const Element &element) const;
};
using AdornmentsPtr = std::shared_ptr<const Adornments>;

struct AdornmentContext {
    const DrawingEntity &drawing; // for the worker alone
    const EdgeStyleSetEntity &styles;
    MeasureText measureText = {}; // without it edges get no labels
    std::function<bool(int)> isEdgeStyleShowing = {}; // none: all are
    std::stop_token stop = {};
    bool onlyEdges = false; // and shapes, with labels if they are measured: all that files need
};

// Null when it was stopped or has failed, which is logged: the result before stays good.
AdornmentsPtr calculateAdornments(const AdornmentContext &context);

// The shapes without those that are drawn for reference only, such as cabinets
std::vector<std::shared_ptr<SlabShapeElement>> stoneOf(
    const Adornments &adornments, const EdgeStyleSetEntity &styles);

// Both pieces beside a seam have it as an edge. It is measured once, to the corner that may have been rounded
// in one of them.
LineEdges withoutRepeated(const LineEdges &edges);

// The labels and angles of shapes whose elements were changed are wrong until the next run. Answers the same
// object when no shape has any of them.
AdornmentsPtr withoutShapesOf(const AdornmentsPtr &adornments, const ElementList &modified);

// The elements of a page one by one: those of containers behind all others, of a seam line its longest line.
ElementList flattenElements(const ElementList &page);
ElementList findAllTextElements(const ElementList &page);

} // namespace vardel
