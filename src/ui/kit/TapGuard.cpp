#include "ui/kit/TapGuard.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QStyleHints>

namespace vardel {

void TapGuard::setWindow(QQuickWindow *window)
{
    _window = window;
    window->installEventFilter(this);
}

bool TapGuard::eventFilter(QObject *, QEvent *event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::TouchBegin:
        _eats = isRepeated(static_cast<QPointerEvent *>(event)->points().first().position());
        return _eats;
    case QEvent::MouseMove:
    case QEvent::TouchUpdate:
        return _eats;
    case QEvent::MouseButtonRelease:
    case QEvent::TouchEnd:
    case QEvent::TouchCancel:
        return std::exchange(_eats, false);
    default:
        return false;
    }
}

bool TapGuard::isRepeated(QPointF at)
{
    const int popups = openPopups();
    const int interval = QGuiApplication::styleHints()->mouseDoubleClickInterval();
    if (_sinceTap.isValid() && _sinceTap.elapsed() < interval && (popups != _popups || _page != _pageAtTap)
        && (at - _at).manhattanLength() < 30)
        return true;
    _sinceTap.start();
    _at = at;
    _popups = popups;
    _pageAtTap = _page;
    return false;
}

// Tool tips come and go by themselves; all others are modal.
int TapGuard::openPopups() const
{
    int count = 0;
    for (const QQuickItem *layer : _window->contentItem()->childItems())
        if (layer->inherits("QQuickOverlay"))
            for (const QQuickItem *item : layer->childItems())
                count += item->isVisible() && item->parent() && item->parent()->property("modal").toBool();
    return count;
}

} // namespace vardel
