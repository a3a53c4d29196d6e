/*
 * Maps between page and canvas by a zoom, an offset in page units and a centring shift in canvas
 * units. fit() derives them from the source and target rectangles, so both must be set for a
 * useful fit; zooming and panning then adjust them. Page y runs up and canvas y down, which is why
 * the conversions subtract y from the source height.
 */
#include "render/CanvasViewport.h"

#include <algorithm>
#include <cmath>

namespace vardel {

void CanvasViewport::setSource(const Rect &page)
{
    const float half = _gutter / 2;
    _source
        = {std::min(page.top, page.bottom) - half, std::min(page.left, page.right) - half,
           std::max(page.top, page.bottom) + half, std::max(page.left, page.right) + half};
    fit();
}

void CanvasViewport::setTarget(const Rect &canvas, bool bestFit)
{
    _target = canvas;
    if (bestFit)
        fit();
}

void CanvasViewport::fit()
{
    _offset = {-_source.left, -_source.top};
    const float width = _source.width(), height = _source.height();
    if (width > 0 && height > 0) {
        // The tighter side decides: a source of 400 by 200 on a canvas of 800 by 600 gives 2, not
        // 3, before clamping. An empty canvas gives 0, which becomes 1.
        const float ratio = std::min(_target.width() / width, _target.height() / height);
        _bestFitZoom = ratio == 0 ? 1 : std::clamp(ratio, kMinZoom, kMaxBestFit);
        setZoom(_bestFitZoom);
    }
    _bestFitOffset = _offset;
    _labelSize = 2.2f * (1 + 2.2f / _bestFitZoom);
}

void CanvasViewport::setZoom(float zoom)
{
    _zoom = std::clamp(zoom, kMinZoom, kMaxZoom);
    // Centres the source at the clamped zoom, so it must be worked out anew whenever the zoom
    // changes.
    _center
        = {_target.left + (_target.width() - _source.width() * _zoom) / 2,
           _target.top + (_target.height() - _source.height() * _zoom) / 2};
}

void CanvasViewport::applyBestFit()
{
    setZoom(_bestFitZoom);
    _offset = _bestFitOffset;
}

void CanvasViewport::centerZoomOnPoint(float zoom, QPointF canvasPoint)
{
    const Point before = toPage(canvasPoint);
    setZoom(zoom);
    const Point after = toPage(canvasPoint);
    // Shifts by the difference, so the page point under canvasPoint stays where it was.
    _offset += QPointF(after.x - before.x, after.y - before.y);
}

void CanvasViewport::centerWheelZoomOnCursor(double wheelDelta, QPointF canvasPoint)
{
    // Far out, equal steps would jump: zoom by a ratio there. A touchpad turns the wheel in many small parts.
    constexpr float kFarOut = 0.4f, kNotch = 120;
    const float part = std::min(float(std::abs(wheelDelta)) / kNotch, 1.f);
    // One notch of 120 takes a zoom of 1 to 0.7, and 0.4 to 0.36. From 0.5 the step stops at 0.4,
    // where the ratio takes over. A negative delta zooms in.
    const float zoom = _zoom <= kFarOut ? _zoom * std::pow(wheelDelta < 0 ? 1.1f : 0.9f, part)
                                        : std::max(float(_zoom - wheelDelta / 400), kFarOut);
    centerZoomOnPoint(zoom, canvasPoint);
}

float CanvasViewport::setZoomLevel(QPointF canvasPoint, ZoomLevelType level)
{
    const float before = _zoom;
    if (level == ZoomLevelType::BestFit)
        applyBestFit();
    else
        centerZoomOnPoint(float(level) * _bestFitZoom, canvasPoint);
    return before;
}

void CanvasViewport::pan(double dx, double dy)
{
    _offset += QPointF(dx, dy);
}

void CanvasViewport::panStart(QPointF canvasPoint)
{
    _panAt = canvasPoint;
    _panning = true;
}

void CanvasViewport::panMove(QPointF canvasPoint)
{
    if (!_panning)
        return;
    const QPointF moved = (canvasPoint - _panAt) / _zoom;
    // At zoom 2 a drag by 10 right and 10 down changes the offset by 5 and -5.
    pan(moved.x(), -moved.y());
    _panAt = canvasPoint;
}

QPointF CanvasViewport::toCanvas(Point page) const
{
    return {
        (page.x + _offset.x()) * _zoom + _center.x(),
        (_source.height() - page.y - _offset.y()) * _zoom + _center.y()};
}

// Undoes toCanvas() step by step; these two and transform() must be changed together.
Point CanvasViewport::toPage(QPointF canvas) const
{
    return {
        float((canvas.x() - _center.x()) / _zoom - _offset.x()),
        float(_source.height() - (canvas.y() - _center.y()) / _zoom - _offset.y())};
}

QTransform CanvasViewport::transform() const
{
    return {
        _zoom,
        0,
        0,
        -_zoom,
        _offset.x() * _zoom + _center.x(),
        (_source.height() - _offset.y()) * _zoom + _center.y()};
}

Rect CanvasViewport::visibleRect() const
{
    const Point a = toPage({_target.left, _target.top}), b = toPage({_target.right, _target.bottom});
    // The canvas top has the greater page y, so the corners are sorted.
    return {std::min(a.y, b.y), std::min(a.x, b.x), std::max(a.y, b.y), std::max(a.x, b.x)};
}

bool CanvasViewport::isVisible(const Rect &page) const
{
    return visibleRect().intersectRect(page);
}

} // namespace vardel
