#include "ui/kit/WindowPlace.h"

#include <QScreen>

namespace vardel {

QRect WindowPlace::room(QQuickWindow *window)
{
    return window->screen()->availableGeometry();
}

void WindowPlace::minimize(QQuickWindow *window)
{
    window->setWindowStates(window->windowStates() | Qt::WindowMinimized);
}

} // namespace vardel
