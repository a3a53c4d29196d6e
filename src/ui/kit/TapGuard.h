#pragma once

#include <QElapsedTimer>
#include <QPointF>
#include <QPointer>
#include <QQuickWindow>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// When a tap opened or closed something, another one at once on the same spot is the rest of a double tap: it
// would hit whatever lies there now, so it does nothing.
class TapGuard : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickWindow *window READ window WRITE setWindow)
    Q_PROPERTY(QString page MEMBER _page) // that fills the window
public:
    using QObject::QObject;

    QQuickWindow *window() const { return _window; }
    void setWindow(QQuickWindow *window);

private:
    bool eventFilter(QObject *window, QEvent *event) override;
    bool isRepeated(QPointF at);
    int openPopups() const;

    QPointer<QQuickWindow> _window;
    QElapsedTimer _sinceTap;
    QPointF _at;
    int _popups = 0; // open when the last tap began
    QString _page, _pageAtTap;
    bool _eats = false; // until the finger is lifted
};

} // namespace vardel
