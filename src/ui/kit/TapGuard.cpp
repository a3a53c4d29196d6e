#include "ui/kit/TapGuard.h"

#include "ui/kit/Composition.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QStyleHints>

namespace vardel {

void TapGuard::setWindow(QQuickWindow *window)
{
    _window = window;
    comeFirst();
}

void TapGuard::comeFirst()
{
    _window->installEventFilter(this);
}

void TapGuard::setHasMouse(bool hasMouse)
{
    if (std::exchange(_hasMouse, hasMouse) != hasMouse)
        emit hasMouseChanged();
}

void TapGuard::setPage(const QString &page)
{
    finishWord(); // while the one before is there
    _page = page;
}

static bool endsWord(const QEvent &event)
{
    switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::TouchBegin:
    case QEvent::Close:
        return true;
    case QEvent::KeyPress: {
        const int key = static_cast<const QKeyEvent &>(event).key();
        return key == Qt::Key_Return || key == Qt::Key_Enter;
    }
    default:
        return false;
    }
}

// The release of another button than the left one never reaches a list, which would move for ever.
static void stopLists(QQuickItem &item, QPointF at)
{
    if (!item.isVisible())
        return;
    if (item.inherits("QQuickFlickable") && item.property("moving").toBool()
        && item.contains(item.mapFromScene(at)))
        for (const char *end : {"cancelFlick", "returnToBounds"})
            QMetaObject::invokeMethod(&item, end);
    for (QQuickItem *child : item.childItems())
        stopLists(*child, at);
}

// Qt 6.4 makes a double click of every second tap of a pen on the same place.
bool TapGuard::isLateDouble(const QPointerEvent &event)
{
    if (event.type() == QEvent::MouseButtonPress)
        _betweenPresses = event.timestamp() - std::exchange(_pressedAt, event.timestamp());
    return event.type() == QEvent::MouseButtonDblClick
        && _betweenPresses >= quint64(QGuiApplication::styleHints()->mouseDoubleClickInterval());
}

bool TapGuard::eventFilter(QObject *, QEvent *event)
{
    if (endsWord(*event))
        finishWord();
    if (event->type() == QEvent::TouchBegin)
        setHasMouse(false);
    else if (event->type() == QEvent::MouseMove)
        setHasMouse(_hasMouse || static_cast<QMouseEvent *>(event)->source() == Qt::MouseEventNotSynthesized);
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::TouchBegin: {
        if (isLateDouble(*static_cast<QPointerEvent *>(event)))
            return true;
        const QPointF at = static_cast<QPointerEvent *>(event)->points().first().position();
        const bool isMouse = event->type() != QEvent::TouchBegin;
        _eats = isRepeated(at) || (isMouse && closesPopups(at));
        if (!_eats && isMouse && static_cast<QMouseEvent *>(event)->button() != Qt::LeftButton)
            stopLists(*_window->contentItem(), at);
        return _eats;
    }
    case QEvent::TouchUpdate:
        letGo(*static_cast<QPointerEvent *>(event));
        return _eats;
    case QEvent::MouseMove:
        return _eats;
    case QEvent::TabletPress:
    case QEvent::TabletMove:
    case QEvent::TabletRelease:
        return true;
    case QEvent::MouseButtonRelease:
    case QEvent::TouchEnd:
        letGo(*static_cast<QPointerEvent *>(event));
        return std::exchange(_eats, false);
    case QEvent::TouchCancel:
        return std::exchange(_eats, false);
    default:
        return false;
    }
}

static bool glides(const QQuickItem &item)
{
    return item.inherits("QQuickFlickable") && item.property("moving").toBool()
        && (item.property("horizontalVelocity").toDouble() != 0
            || item.property("verticalVelocity").toDouble() != 0);
}

static QQuickItem *glidingList(QQuickItem *item)
{
    while (item && !glides(*item))
        item = item->parentItem();
    return item;
}

// The tap that stops a list does no more: had the finger moved the list, this would have taken the touch
// over. And a slider stays as it was dragged, although the finger rolls off when it is lifted.
void TapGuard::letGo(const QPointerEvent &event)
{
    for (const QEventPoint &point : event.points()) {
        auto *pressed = qobject_cast<QQuickItem *>(event.exclusiveGrabber(point));
        if (point.state() != QEventPoint::Released || !pressed)
            continue;
        if (pressed->inherits("QQuickSlider") && pressed->keepTouchGrab())
            pressed->ungrabTouchPoints();
        if (QQuickItem *list = glidingList(pressed->parentItem())) {
            pressed->ungrabMouse();
            pressed->ungrabTouchPoints();
            for (const bool isInteractive : {false, true}) // else it waits for the end of the touch
                list->setProperty("interactive", isInteractive);
        }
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

static const QQuickItem *uppermost(const QQuickItem &parent, QPointF at)
{
    const QQuickItem *found = nullptr;
    for (const QQuickItem *item : parent.childItems())
        if (item->isVisible() && item->contains(item->mapFromScene(at))
            && (!found || item->z() >= found->z()))
            found = item;
    return found;
}

// A press on the shade of what is open closes it, and whatever else it misses down to a dialog. Qt would do
// so, too, but newer versions then hand a click of the mouse on to what lies below.
bool TapGuard::closesPopups(QPointF at) const
{
    const QQuickItem *overlay = uppermost(*_window->contentItem(), at); // or the rim of the window
    const QQuickItem *shade
        = overlay && overlay->inherits("QQuickOverlay") ? uppermost(*overlay, at) : nullptr;
    if (!shade || shade->parent()) // a popup has one
        return false;
    bool closes = false;
    const QList<QQuickItem *> layers = overlay->childItems();
    for (auto layer = layers.crbegin(); layer != layers.crend(); ++layer) {
        QObject *popup = (*layer)->parent(); // a shade has none
        if (popup
            && (popup->property("closePolicy").toInt() == 0
                || (*layer)->contains((*layer)->mapFromScene(at))))
            break;
        closes |= popup && QMetaObject::invokeMethod(popup, "close");
    }
    return closes;
}

// Tool tips come and go by themselves; all others dim the page.
int TapGuard::openPopups() const
{
    int count = 0;
    for (const QQuickItem *layer : _window->contentItem()->childItems())
        if (layer->inherits("QQuickOverlay"))
            for (const QQuickItem *item : layer->childItems())
                count += item->isVisible() && item->parent() && item->parent()->property("dim").toBool();
    return count;
}

} // namespace vardel
