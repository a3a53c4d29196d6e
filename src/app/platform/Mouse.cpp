/*
 * Registers a mouse with three buttons as an input device of Qt under Wayland, and does nothing
 * elsewhere.
 */
#include "app/platform/Mouse.h"

#include <QGuiApplication>
#include <QPointingDevice>
#include <qpa/qwindowsysteminterface.h>

namespace vardel {

void nameMouse()
{
    if (QGuiApplication::platformName() != "wayland")
        return;
    constexpr int kPoints = 1, kButtons = 3;
    // The application becomes its parent and must exist before this call.
    QWindowSystemInterface::registerInputDevice(new QPointingDevice(
        "mouse", 1, QInputDevice::DeviceType::Mouse, QPointingDevice::PointerType::Generic,
        QInputDevice::Capability::Position, kPoints, kButtons, {}, {}, qGuiApp));
}

} // namespace vardel
