#include "ui/home/conflicts/ConflictPreview.h"

#include "model/entities/EdgeStyleSetEntity.h"

#include <numeric>

namespace vardel {

ConflictPreview::ConflictPreview(QQuickItem *parent)
    : DrawingCanvas(parent)
{
    setAcceptedMouseButtons(Qt::LeftButton | Qt::MiddleButton);
    setAcceptTouchEvents(true);
}

void ConflictPreview::setPicture(const ConflictPicture &picture)
{
    _picture = picture;
    updateLook();
    viewport().setSource(picture.area);
    viewport().applyBestFit();
    _isFitted = true;
    show(Diagram, picture.list);
    viewMoved();
    emit pictureChanged();
}

void ConflictPreview::setPartner(ConflictPreview *partner)
{
    if (partner == _partner)
        return;
    _partner = partner;
    emit partnerChanged();
}

void ConflictPreview::setDark(bool isDark)
{
    if (isDark == _isDark)
        return;
    _isDark = isDark;
    updateLook();
    emit darkChanged();
}

void ConflictPreview::updateLook()
{
    if (_picture.styles)
        setLook(std::make_shared<DrawingLook>(*_picture.styles, _isDark));
}

void ConflictPreview::geometryChange(const QRectF &now, const QRectF &before)
{
    DrawingCanvas::geometryChange(now, before);
    if (now.size() == before.size() || now.isEmpty())
        return;
    constexpr float kBeside = 24; // room for what is written beside a drawing
    viewport().setTarget(Rect(0, kBeside, float(now.height()), float(now.width()) - kBeside), true);
    _isFitted = true;
    viewMoved();
}

void ConflictPreview::bestFit()
{
    viewport().applyBestFit();
    moved();
}

void ConflictPreview::moved()
{
    for (ConflictPreview *preview : {this, _partner.data()}) {
        if (!preview)
            continue;
        preview->viewport() = viewport();
        preview->_isFitted = viewport().isFitted();
        preview->viewMoved();
    }
}

void ConflictPreview::follow(const QList<QPointF> &before, const QList<QPointF> &now)
{
    const auto centerOf = [](const QList<QPointF> &points) {
        return std::accumulate(points.begin(), points.end(), QPointF()) / points.size();
    };
    const auto spread = [](const QList<QPointF> &points, QPointF center) {
        double sum = 0;
        for (const QPointF point : points)
            sum += QLineF(center, point).length();
        return sum;
    };
    const QPointF from = centerOf(before), to = centerOf(now);
    const QPointF moved = (to - from) / viewport().zoom();
    viewport().pan(moved.x(), -moved.y());
    const double spreadBefore = spread(before, from), spreadNow = spread(now, to);
    if (spreadBefore > 0 && spreadNow > 0)
        viewport().centerZoomOnPoint(float(viewport().zoom() * spreadNow / spreadBefore), to);
    this->moved();
}

void ConflictPreview::mousePressEvent(QMouseEvent *event)
{
    _mouse = event->position();
}

void ConflictPreview::mouseMoveEvent(QMouseEvent *event)
{
    const QPointF before = std::exchange(_mouse, event->position());
    follow({before}, {_mouse});
}

void ConflictPreview::mouseDoubleClickEvent(QMouseEvent *)
{
    bestFit();
}

void ConflictPreview::wheelEvent(QWheelEvent *event)
{
    const double delta = -event->angleDelta().y() * (event->modifiers() & Qt::ShiftModifier ? 5 : 1);
    viewport().centerWheelZoomOnCursor(delta, event->position());
    moved();
}

void ConflictPreview::touchEvent(QTouchEvent *event)
{
    QList<QPointF> before, now;
    for (const QEventPoint &finger : event->points()) {
        if (finger.state() == QEventPoint::Released) {
            _fingers.remove(finger.id());
            continue;
        }
        if (_fingers.contains(finger.id())) {
            before << _fingers[finger.id()];
            now << finger.position();
        }
        _fingers[finger.id()] = finger.position();
    }
    if (!now.isEmpty())
        follow(before, now);
}

} // namespace vardel
