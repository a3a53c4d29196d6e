#pragma once

#include <QPointingDevice>
#include <QQuickWindow>
#include <QtGui/qpa/qwindowsysteminterface_p.h>

namespace vardel {

// A pen as desktops have it: Qt tells of it first, then of a mouse that it makes of it.
class Pen
{
public:
    explicit Pen(QQuickWindow *window, QPointingDevice::PointerType end = QPointingDevice::PointerType::Pen)
        : _window(window)
        , _device(
              "pen", 7, QInputDevice::DeviceType::Stylus, end,
              QInputDevice::Capability::Position | QInputDevice::Capability::Pressure, 1, 3)
    {
        QWindowSystemInterfacePrivate::TabletEvent::setPlatformSynthesizesMouse(false);
    }

    void press(QPointF at, double pressure = 0.5, Qt::MouseButton button = Qt::LeftButton)
    {
        move(at, 0); // no pen appears out of nowhere
        _buttons = button;
        move(at, pressure);
    }
    void move(QPointF to, double pressure = 0.5)
    {
        _at = to;
        QWindowSystemInterface::handleTabletEvent(
            _window, ++_time, &_device, to, _window->mapToGlobal(to), _buttons, pressure, 0, 0, 0, 0, 0);
        QWindowSystemInterface::flushWindowSystemEvents();
    }
    void lift()
    {
        _buttons = {};
        move(_at, 0);
    }
    void tap(QPointF at)
    {
        _time += 10000; // no double one
        press(at);
        lift();
    }

private:
    QQuickWindow *_window;
    QPointingDevice _device;
    QPointF _at;
    Qt::MouseButtons _buttons;
    inline static ulong _time = 0;
};

} // namespace vardel
