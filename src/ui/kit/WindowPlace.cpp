#include "ui/kit/WindowPlace.h"

#include <QScreen>

namespace vardel {

QSize WindowPlace::room(QQuickWindow *window)
{
    return window->screen()->availableSize();
}

void WindowPlace::minimize(QQuickWindow *window)
{
    window->setWindowStates(window->windowStates() | Qt::WindowMinimized);
}

} // namespace vardel
