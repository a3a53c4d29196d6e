/*
 * Answers where a window stands against the screens, and hands its moves and resizes over to the
 * window system.
 */
#include "ui/kit/WindowPlace.h"

#include <QGuiApplication>
#include <QScreen>

namespace vardel {

QRect WindowPlace::room(QQuickWindow *window)
{
    return window->screen()->availableGeometry();
}

bool WindowPlace::isLost(QQuickWindow *window)
{
    QRegion screens;
    for (const QScreen *screen : QGuiApplication::screens())
        screens += screen->geometry();
    const QRect place = window->geometry();
    // The screens are joined first, so a window reaching over two adjoining ones is still whole.
    // On a single screen 1920 wide, a window 800 wide at x 1600 has its centre near 2000 and is
    // lost; at x 1400 the centre is near 1800 and it is not, unless it is larger than the screen.
    const bool isWhole = (QRegion(place) - screens).isEmpty();
    const bool isLarger = place.size().boundedTo(window->screen()->size()) != place.size();
    return !screens.isEmpty() && !isWhole && (isLarger || !screens.contains(place.center()));
}

void WindowPlace::minimize(QQuickWindow *window)
{
    // The flag is added to the present states, since setting it alone would drop the maximised
    // one.
    window->setWindowStates(window->windowStates() | Qt::WindowMinimized);
}

// The system keeps the release to itself: the handle would stay pressed, and move the window once more.
void WindowPlace::drag(QQuickItem *handle, int edges)
{
    edges ? handle->window()->startSystemResize(Qt::Edges(edges)) : handle->window()->startSystemMove();
    QMouseEvent release(QEvent::MouseButtonRelease, {}, {}, Qt::LeftButton, Qt::NoButton, {});
    QCoreApplication::sendEvent(handle, &release);
    handle->ungrabMouse();
}

} // namespace vardel
