/*
 * Turns mouse and touch events into gestures that either move the view or reach a derived class as
 * pressed(), moved(), released() and cancelled(). Both kinds of event go through press(), move()
 * and release(), with _pointers holding what is down and _gesture what it is doing. begin()
 * switches between gestures and cancels a press that was at work. The wheel bypasses all this and
 * zooms directly.
 */
#include "ui/designer/DrawingCanvas.h"

#include <numeric>

namespace vardel {

// The mouse's key in _pointers, next to the ids of the fingers.
static constexpr int kMouse = -1;

CanvasPointer DrawingCanvas::pointer(QPointF at, Qt::KeyboardModifiers keys) const
{
    const bool isDown = _gesture == Gesture::Work;
    const std::chrono::milliseconds time(isDown ? _sincePress.elapsed() : 0);
    return {_viewport.toPage(at), isDown, isDown && _isTap, time, keys};
}

void DrawingCanvas::begin(Gesture gesture)
{
    // The new gesture is set before the call, so that an override which asks isPressed() or calls
    // cancelPress() does not cancel a second time.
    if (std::exchange(_gesture, gesture) == Gesture::Work)
        cancelled();
}

void DrawingCanvas::beginFingers()
{
    begin(Gesture::Fingers);
    const QList<QPointF> fingers = _pointers.values();
    // Needs at least two pointers. It runs again whenever their number changes and two or more
    // remain, so that the view does not jump. Fingers at 100, 100 and 300, 100 give the center
    // 200, 100 and the distance 200.
    _pinchCenter = std::accumulate(fingers.begin(), fingers.end(), QPointF()) / fingers.size();
    _pinchDistance = QLineF(fingers[0], fingers[1]).length();
}

void DrawingCanvas::endGesture()
{
    // Once forgotten here, these pointers can still move or be released, but move() and release()
    // ignore them.
    _pointers.clear();
    begin(Gesture::None);
}

void DrawingCanvas::press(int id, QPointF at, Qt::KeyboardModifiers keys, bool movesView)
{
    _pointers[id] = _pointerAt = at;
    if (_pointers.size() > 1)
        return beginFingers();
    _pressedAt = at;
    _isTap = true;
    _sincePress.start();
    // Set before pressed(), because pointer() reads the gesture to tell whether the pointer is
    // down.
    _gesture = movesView || oneFinger() == OneFinger::MovesView ? Gesture::MoveView : Gesture::Work;
    if (_gesture == Gesture::Work)
        pressed(pointer(at, keys));
}

void DrawingCanvas::move(int id, QPointF at, Qt::KeyboardModifiers keys)
{
    if (!_pointers.contains(id))
        return;
    _pointerAt = at;
    // In page units: 10 pixels at zoom 2 are a step of 5. The place is noted for every gesture, so
    // that a later one does not start with a leap.
    const QPointF step = (at - std::exchange(_pointers[id], at)) / _viewport.zoom();
    if (_gesture == Gesture::Work) {
        // Once lost, a tap does not come back, even if the pointer returns to where it was
        // pressed.
        _isTap = _isTap && QLineF(_pressedAt, at).length() <= (id == kMouse ? mouseSlip() : kSlip);
        const OneFinger finger = oneFinger();
        if (finger == OneFinger::Works || (finger == OneFinger::TapsOrMovesView && _isTap))
            return moved(pointer(at, keys));
        // Cancels the press and goes on below, so that this very step moves the view already.
        begin(Gesture::MoveView);
    }
    if (_gesture == Gesture::MoveView) {
        _viewport.pan(step.x(), -step.y());
    } else if (_gesture == Gesture::Fingers && _pointers.size() == 2) {
        const QList<QPointF> both = _pointers.values();
        const double distance = QLineF(both[0], both[1]).length();
        // The ratio is that of one step, as the distance is noted anew each time: from 200 to 300
        // pixels, zoom 2 becomes 3. A distance of 0 gives no ratio and is passed over.
        if (_pinchDistance > 0 && distance > 0)
            _viewport.centerZoomOnPoint(float(_viewport.zoom() * distance / _pinchDistance), _pinchCenter);
        _pinchDistance = distance;
    } else if (_gesture == Gesture::Fingers) {
        // Each finger reports its own step, so each counts for its share: three that all move by
        // 30 pixels move the view by 30, not 90.
        _viewport.pan(step.x() / _pointers.size(), -step.y() / _pointers.size());
    } else {
        return;
    }
    viewMovedByHand();
}

void DrawingCanvas::release(int id, QPointF at, Qt::KeyboardModifiers keys)
{
    if (!_pointers.remove(id))
        return;
    if (_pointers.size() > 1)
        return beginFingers();
    if (!_pointers.isEmpty())
        return begin(Gesture::Over); // what the last finger does after the others is no tap
    // Made before the gesture is reset, since pointer() gives the time and the tap only while it
    // is Work.
    const CanvasPointer last = pointer(at, keys);
    if (std::exchange(_gesture, Gesture::None) != Gesture::Work)
        return;
    if (_isTap)
        _releasedAt = at;
    released(last);
}

void DrawingCanvas::mousePressEvent(QMouseEvent *event)
{
    // A second button pressed during a gesture does not start another one.
    if (!_pointers.contains(kMouse))
        press(kMouse, event->position(), event->modifiers(), event->button() == Qt::MiddleButton);
}

void DrawingCanvas::mouseMoveEvent(QMouseEvent *event)
{
    move(kMouse, event->position(), event->modifiers());
}

void DrawingCanvas::mouseReleaseEvent(QMouseEvent *event)
{
    if (event->buttons() & acceptedMouseButtons())
        return; // another one is still down
    release(kMouse, event->position(), event->modifiers());
}

void DrawingCanvas::mouseUngrabEvent()
{
    endGesture();
}

void DrawingCanvas::hoverMoveEvent(QHoverEvent *event)
{
    _pointerAt = event->position();
    // After a tap at 100, 100 a hover at 103, 100 is held back, one at 105, 100 is not. kNowhere
    // is so far off that other hovers pass.
    if (QLineF(_releasedAt, _pointerAt).length() <= kRest)
        return; // what a tap has drawn stands alone until the mouse moves on
    _releasedAt = kNowhere;
    if (_pointers.isEmpty())
        moved(pointer(_pointerAt, event->modifiers()));
}

void DrawingCanvas::wheelEvent(QWheelEvent *event)
{
    constexpr double kTouchPad = 0.2; // two fingers turn it much further than a hand turns a wheel
    const bool isByFingers = event->phase() != Qt::NoScrollPhase && !event->pixelDelta().isNull();
    // A usual notch of 120 gives -120, with Shift -600; the same turn by fingers gives -24.
    const double delta = -event->angleDelta().y() * (event->modifiers() & Qt::ShiftModifier ? 5 : 1)
        * (isByFingers ? kTouchPad : 1);
    if (delta == 0) // turned sideways
        return;
    _viewport.centerWheelZoomOnCursor(delta, event->position());
    viewMovedByHand();
}

void DrawingCanvas::touchEvent(QTouchEvent *event)
{
    if (event->type() == QEvent::TouchCancel) // its places are not to be trusted
        return endGesture();
    // One event may bring several points, each with its own state. Those that rest are passed
    // over.
    for (const QEventPoint &point : event->points()) {
        if (point.state() == QEventPoint::Pressed)
            press(point.id(), point.position(), event->modifiers());
        else if (point.state() == QEventPoint::Updated)
            move(point.id(), point.position(), event->modifiers());
        else if (point.state() == QEventPoint::Released)
            release(point.id(), point.position(), event->modifiers());
    }
    event->accept();
}

void DrawingCanvas::touchUngrabEvent()
{
    endGesture();
}

} // namespace vardel
