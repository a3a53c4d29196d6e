#pragma once

#include "adornments/EdgeStyleLabels.h"
#include "core/Units.h"
#include "render/DrawingLook.h"
#include "render/PaperLengths.h"

#include <QTransform>

namespace vardel {

class AnnotationAngleMeasurementElement;
class ArcElement;
class DrawingEntity;
class EllipseElement;
class SlabShapeElement;
class TextElement;
struct AdornmentAids;
struct Adornments;
struct EdgeStyleLabel;
struct ToldArc;

// Sizes are those of the paper: points in documents, 1/96 inch in pictures and on labels.
struct PaperLook {
    double edgeWidth = 1, ruleWidth = 0.6;
    PaperText length{8.5, QFont::Normal, "#333333"}; // and measured angles
    PaperText note{9, QFont::Normal, "#6B6B6B"}; // radii and names of edge styles
    QColor rule = "#8A8A8A"; // beside lengths
    double smallestText = 0.2, largestText = 1e6; // of what is written on the page
};

// The box in the middle of the area, as large as the share of its tighter side allows
QTransform fitOnPaper(
    const Rect &box, const QRectF &area, double share = 0.8, double smallestZoom = 0.01,
    double largestZoom = 80);

// Draws pages, slabs and pieces for paper. Callable from any thread.
class PaperPainter
{
public:
    PaperPainter(
        QPainter &painter, const EdgeStyleSetEntity &styles, const Units &units, const PaperLook &look,
        const QTransform &pageToPaper, const QRectF &area); // no text stands outside of the area

    void drawPage(const DrawingEntity &drawing, const Adornments &adornments, const AdornmentAids &aids);
    void draw(const ElementList &elements);
    void draw(const EdgeStyleLabel &label); // at the nearest free spot beside its edge

    struct Length {
        Point start, end;
        Point aside = {}; // toward which it stands beside its side; missing: on the line
        double position = 0.5; // of its number between the ends, as wanted
        bool isAskedFor = false; // by the user: told however short it is
    };
    void drawLengths(const std::vector<Length> &lengths); // see placeLengths()
    void keepFree(const QRectF &box)
    {
        _room.take(PaperBox(box.center(), box.size()).corners, PaperRoom::Text);
    }
    void keepOthersOut(const SlabShapeElement &piece); // of the cut-outs
    // In the middle of the box or nearest to it where it is clear of lines; no longer than the box, and
    // upright in one that is too narrow
    void drawName(const Rect &box, const QString &text);

    QPen penOf(int edgeStyle) const;
    QPointF map(Point point) const { return _map.map(QPointF(point.x, point.y)); }
    double zoom() const { return _zoom; } // of paper to page centimetres
    const EdgeStyleSetEntity &styles() const { return _styles; }
    LabelLook labelLook() const; // for names of edge styles

private:
    void draw(const Element &element);
    void shadeForReference(const Rect &box);
    void drawForReference(const Rect &box, const std::function<void()> &content);
    void drawAdornments(
        const DrawingEntity &drawing, const Adornments &adornments, const AdornmentAids &aids);
    void drawText(const TextElement &text);
    PaperText fontOf(const TextElement &text) const;
    PaperBox boxOf(const TextElement &text) const;
    void drawReferencePoint(Point point);
    void drawAngle(const Element &measurement);
    void drawAnglesAsText();
    void drawRadii(const ElementList &round, const Adornments &adornments);
    bool drawRadius(const ArcElement &arc, const PolygonPtr &piece, bool coversOthers);
    void addSizes(std::vector<Length> &lengths, const EllipseElement &ellipse);
    void drawCentered(const PaperText &font, QPointF center, const QString &text, double angle = 0);

    QPainter &_painter;
    const EdgeStyleSetEntity &_styles;
    const Units _units;
    const PaperLook _look;
    const DrawingLook _edges;
    const QTransform _map;
    const double _zoom;
    std::function<bool(int)> _isEdgeStyleShowing;
    mutable QHash<int, QPen> _pens;
    PaperRoom _room;
    std::vector<std::pair<const AnnotationAngleMeasurementElement *, double>> _angles; // with their opacity
};

} // namespace vardel
