#pragma once

#include "core/Point.h"
#include "core/Rect.h"

#include <QPointF>
#include <QTransform>

namespace vardel {

// The fixed zoom steps; the value is the multiple of the best fit.
enum class ZoomLevelType { BestFit = 0, ZoomLevel1 = 4, ZoomLevel2 = 8, ZoomLevel3 = 14, ZoomLevel4 = 20 };

// Maps page centimetres (y grows upwards) to pixels of a canvas and back, and keeps zoom and pan.
class CanvasViewport
{
public:
    static constexpr float kMinZoom = 0.0001f, kMaxZoom = 200, kMaxBestFit = 100;
    static constexpr float kDefaultGutter = 45;

    void setSource(const Rect &page); // the part of the page to show; a gutter is added
    void setTarget(const Rect &canvas, bool bestFit); // the canvas in pixels
    void setGutter(float gutter) { _gutter = gutter; }

    void applyBestFit();
    void setZoom(float zoom); // around the middle of the source
    void centerZoomOnPoint(float zoom, QPointF canvasPoint);
    void centerWheelZoomOnCursor(double wheelDelta, QPointF canvasPoint); // a negative delta zooms in
    float setZoomLevel(QPointF canvasPoint, ZoomLevelType level); // answers the zoom before
    void pan(double dx, double dy); // page centimetres

    void panStart(QPointF canvasPoint);
    void panMove(QPointF canvasPoint);
    void panEnd() { _panning = false; }
    bool isPanning() const { return _panning; }

    float zoom() const { return _zoom; }
    bool isFitted() const { return _zoom == _bestFitZoom && _offset == _bestFitOffset; }
    float bestFitZoom() const { return _bestFitZoom; }
    bool hidesDetails() const { return _zoom < _bestFitZoom * 0.001f; }
    float labelPointSize() const { return _labelSize; } // page centimetres
    const Rect &target() const { return _target; }

    QPointF toCanvas(Point page) const;
    Point toPage(QPointF canvas) const;
    QTransform transform() const; // page to canvas
    Rect visibleRect() const; // in page centimetres
    bool isVisible(const Rect &page) const;

private:
    void fit();

    Rect _source, _target;
    QPointF _offset, _bestFitOffset; // added to a page point before scaling
    QPointF _center; // where the source begins on the canvas when it is centred
    QPointF _panAt;
    float _zoom = 1, _bestFitZoom = 1, _gutter = kDefaultGutter, _labelSize = 2.2f;
    bool _panning = false;
};

} // namespace vardel
