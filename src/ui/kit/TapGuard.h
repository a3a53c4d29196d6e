#pragma once

#include <QElapsedTimer>
#include <QPointF>
#include <QPointer>
#include <QQuickWindow>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// When a tap opened or closed something, another one at once on the same spot is the rest of a double tap: it
// would hit whatever lies there now, so it does nothing. And a press elsewhere ends the word that is being
// composed in a field, since buttons leave the keyboard where it is. A click that misses what is open closes
// it and does no more.
//
// Qt tells of a pen first, and then of a mouse that it makes of it: the mouse alone counts.
class TapGuard : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickWindow *window READ window WRITE setWindow)
    Q_PROPERTY(QString page READ page WRITE setPage) // that fills the window
    Q_PROPERTY(bool hasMouse MEMBER _hasMouse NOTIFY hasMouseChanged) // else fingers are in use
public:
    using QObject::QObject;

    QQuickWindow *window() const { return _window; }
    void setWindow(QQuickWindow *window);
    const QString &page() const { return _page; }
    void setPage(const QString &page);
    Q_INVOKABLE void comeFirst(); // before the filter that closes popups, which comes with the first of them

signals:
    void hasMouseChanged();

private:
    bool eventFilter(QObject *window, QEvent *event) override;
    bool isRepeated(QPointF at);
    bool isLateDouble(const QPointerEvent &event);
    bool closesPopups(QPointF at) const;
    void letGo(const QPointerEvent &event);
    int openPopups() const;
    void setHasMouse(bool hasMouse);

    QPointer<QQuickWindow> _window;
    QElapsedTimer _sinceTap;
    QPointF _at;
    quint64 _pressedAt = 0, _betweenPresses = 0; // milliseconds
    int _popups = 0; // open when the last tap began
    QString _page, _pageAtTap;
    bool _hasMouse = true;
    bool _eats = false; // until the finger is lifted
};

} // namespace vardel
