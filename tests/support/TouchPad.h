#pragma once

#include "support/Ui.h"

namespace vardel {

// A mouse as GNOME's desktop has it: Qt takes it for a finger on a touchpad. It is pressed, moved and
// released.
inline void useTouchPad(
    QQuickWindow *window, const std::vector<QPoint> &way, Qt::MouseButton button = Qt::LeftButton)
{
    static const QPointingDevice device(
        "touchpad", 0, QInputDevice::DeviceType::TouchPad, QPointingDevice::PointerType::Finger,
        QInputDevice::Capability::Position, 1, 3);
    static QElapsedTimer clock = [] {
        QElapsedTimer clock;
        clock.start();
        return clock;
    }();
    const auto send = [&](QEvent::Type type, QPoint at, Qt::MouseButton changed, Qt::MouseButtons down) {
        QMouseEvent event(type, at, window->mapToGlobal(at), changed, down, Qt::NoModifier, &device);
        event.setTimestamp(quint64(clock.elapsed()));
        QCoreApplication::sendEvent(window, &event);
        if (!down) // as Qt does it before the next event of a desktop
            event.setExclusiveGrabber(event.points().first(), nullptr);
    };
    send(QEvent::MouseButtonPress, way.front(), button, button);
    for (const QPoint at : way)
        send(QEvent::MouseMove, at, Qt::NoButton, button);
    send(QEvent::MouseButtonRelease, way.back(), button, Qt::NoButton);
}

} // namespace vardel
