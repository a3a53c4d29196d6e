#pragma once

#include <QAccessible>
#include <QtGui/private/qguiapplication_p.h>
#include <QtGui/qpa/qplatformaccessibility.h>
#include <QtGui/qpa/qplatformintegration.h>

namespace vardel {

// Asks about all that it is told of, as screen readers and some on-screen keyboards do.
class ScreenReader
{
public:
    ScreenReader() { platform().setActive(true); }
    ~ScreenReader()
    {
        QAccessible::installUpdateHandler(_before);
        platform().setActive(false);
    }

    static inline QAccessible::Role focused = QAccessible::NoRole; // of what has the keyboard

private:
    static QPlatformAccessibility &platform()
    {
        return *QGuiApplicationPrivate::platformIntegration()->accessibility();
    }
    static void ask(QAccessibleEvent *event)
    {
        const QAccessibleInterface *told = event->accessibleInterface();
        const QAccessible::Role role = told ? told->role() : QAccessible::NoRole;
        if (event->type() == QAccessible::Focus)
            focused = role;
    }

    QAccessible::UpdateHandler _before = QAccessible::installUpdateHandler(&ask);
};

} // namespace vardel
