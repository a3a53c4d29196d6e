#pragma once

#include "adornments/EdgeStyleLabels.h"
#include "adornments/ElementChains.h"
#include "adornments/ElementIndex.h"
#include "adornments/PlacedLabels.h"
#include "core/Segment.h"

namespace vardel {

// What the labels of one page or shape depend on.
struct LabelInput {
    const EdgeStyleSetEntity &styles;
    MeasureText measureText;
    std::function<bool(int)> isEdgeStyleShowing;
    std::stop_token stop;
    LabelLook look;
    ElementList page; // of the drawing; empty for a shape by itself
    ElementList elements; // one by one
    ElementList texts;
    Rect box;
    bool twoLabelsForSeam = true;
    QHash<QUuid, QUuid> ellipses = {}; // of arcs whose ellipse gets one label for each of its styles
};

// Places labels one after the other; each gives way to those before it, or moves them aside.
class EdgeLabeller
{
public:
    EdgeLabeller(
        const LabelInput &input, const std::vector<std::shared_ptr<ShapeAdornments>> &shapes,
        const PolygonEdges &polygons, const PolygonEdges &sharpOutlines);

    EdgeStyleLabels labelsOfShape(const ShapeAdornments &shape);
    EdgeStyleLabels labelsOfLooseEdge(const ToldEdge &edge, const PolygonPtr &polygon);

private:
    void remember(const LineEdge &edge);
    std::vector<LineEdge> partsWithNames(const LineEdge &edge) const;
    EdgeStyleLabels labelsOf(const LineEdge &edge, float minLength, bool isBowed = false);
    EdgeStyleLabels labelsOfSeam(
        const LineEdge &edge, const Segment &chord, const QString &text, float minLength);
    EdgeStyleLabels labelsBesideSeam(const Segment &chord, const QString &text, bool isSide);
    EdgeStyleLabelPtr place(
        const Segment &piece, const QString &text, float minLength, Point refPoint,
        const PolygonPtr &polygon);
    EdgeStyleLabelPtr makeLabel(
        const Segment &piece, const Segment &textLine, const QString &text, float angle) const;
    LineEdge sideOfEllipse(const LineEdges &edges, bool largest, bool horizontal) const;

    bool isRoundedCorner(const LineEdge &edge) const;
    bool isNamedByText(const Segment &chord, const QString &text) const;
    std::vector<Segment> cutAtSeams(const Segment &chord, const ElementList &elements) const;
    std::vector<Segment> cutAtNotches(const Segment &chord, const ElementList &elements) const;
    PolygonPtr polygonBeside(const Segment &piece, Point outside) const;
    Point insideOfRounding(const LineEdge &edge) const;
    Segment textLine(const Segment &piece, float offset, Point refPoint, const PolygonPtr &polygon) const;
    int sideOfNearEdge(Point center, const Segment &piece, float height) const;
    bool isSeamAlone(const LineEdge &edge) const;
    std::vector<LineEdge> splitAtSeamStyle(const LineEdge &edge) const;
    float offsetFor(float textHeight) const
    {
        return (_in.look.gap < 0 ? LabelLook().gap : _in.look.gap)
            + (_in.look.scale == 0 ? 0 : textHeight / 2 / _in.look.scale);
    }
    Rect measured(const QString &text) const { return _in.measureText(text, _in.look.fontSize, {}); }

    const LabelInput &_in;
    const PolygonEdges _polygons;
    const BoxIndex _places; // of the polygons
    const PolygonEdges &_sharpOutlines; // on paper: with the corners that arcs have rounded
    const ElementIndex _seams;
    const ElementChains _chains;
    const ElementIndex _all, _texts;
    QSet<PolygonPtr> _forReference; // no stone
    QSet<QUuid> _seamChildren;
    QHash<QUuid, ElementList> _sidesOf; // of stone, by the lines that they were drawn as
    PolygonPtr _polygon; // of the edges at hand
    PlacedLabels _placed;
    std::vector<LineEdge> _processed; // those with a seam among their elements
};

} // namespace vardel
