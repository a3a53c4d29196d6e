#pragma once

#include <QObject>
#include <QQuickItem>
#include <QQuickWindow>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// What QML itself cannot ask of a window.
class WindowPlace : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QRect room(QQuickWindow *window); // the part of its screen that no panel takes
    Q_INVOKABLE static bool isLost(QQuickWindow *window); // mostly off the screens, or too large
    Q_INVOKABLE static void minimize(QQuickWindow *window); // it comes back as it was, maximised or not
    // The system moves the window, or these edges of it, for as long as the mouse holds the handle.
    Q_INVOKABLE static void drag(QQuickItem *handle, int edges = 0);
};

} // namespace vardel
