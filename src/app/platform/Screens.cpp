#include "app/platform/Screens.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QGuiApplication>
#include <QLibraryInfo>
#include <QScreen>
#include <QTimer>
#include <QWindow>
#include <qpa/qplatformscreen.h>
#include <qpa/qplatformwindow.h>
#include <qpa/qwindowsysteminterface.h>

namespace vardel {

static const bool isOldQt = QLibraryInfo::version() < QVersionNumber(6, 5);

static bool isToldPixels()
{
    if (QGuiApplication::platformName() != "wayland" || !isOldQt)
        return false;
    const QString service = QStringLiteral("org.gnome.Mutter.DisplayConfig");
    const QDBusMessage question = QDBusMessage::createMethodCall(
        service, QStringLiteral("/org/gnome/Mutter/DisplayConfig"), service,
        QStringLiteral("GetCurrentState"));
    constexpr int kPatienceMs = 3000; // the program opens after that
    const QVariantList answer
        = QDBusConnection::sessionBus().call(question, QDBus::Block, kPatienceMs).arguments();
    // Else the connection, which is used here first, hears no signals after another start of Qt.
    QCoreApplication::sendPostedEvents();
    return answer.size() > 3 && qdbus_cast<QVariantMap>(answer[3])["layout-mode"].toInt() == 2;
}

static void correct(QScreen *screen)
{
    const QPlatformScreen &told = *screen->handle();
    const QRect place(told.geometry().topLeft(), told.geometry().size() / told.devicePixelRatio());
    QWindowSystemInterface::handleScreenGeometryChange(screen, place, place);
}

static void keepCorrect(QScreen *screen)
{
    QObject::connect(screen, &QScreen::geometryChanged, screen, [screen] { correct(screen); });
    correct(screen);
}

// GNOME moves a window off a screen that has gone once Qt has drawn it in its new size, and Qt draws it once
// GNOME has shown its last frame: what filled the screen would stay out of sight, or come back twice as wide.
// Newer versions of Qt don't wait for that, but draw nothing while the window is minimized.
static void leave(QScreen *screen)
{
    for (QWindow *window : QGuiApplication::topLevelWindows()) {
        if (window->screen() != screen || window->visibility() == QWindow::Windowed
            || (!isOldQt && window->isExposed()))
            continue;
        QTimer::singleShot(1000, window, [window] { // by then Qt knows its new screen
            const QWindow::Visibility shown = window->visibility();
            window->hide();
            window->destroy(); // else it would begin with the scale of the old screen
            window->setVisibility(shown);
        });
    }
}

// Who enlarges the desktop's text under X11 enlarges the program, too, but Qt leaves its windows as many
// points wide and high as before: a part of what they show would lie outside.
static void keepWindowsFitting(QScreen *screen)
{
    QObject::connect(screen, &QScreen::geometryChanged, screen, [screen] {
        for (QWindow *window : QGuiApplication::topLevelWindows())
            if (window->screen() == screen && window->handle())
                QWindowSystemInterface::handleGeometryChange(window, window->handle()->geometry());
    });
}

void correctScreens()
{
    if (QGuiApplication::platformName() == "xcb") {
        std::ranges::for_each(QGuiApplication::screens(), &keepWindowsFitting);
        QObject::connect(qGuiApp, &QGuiApplication::screenAdded, &keepWindowsFitting);
    }
    if (QGuiApplication::platformName() == "wayland" && qgetenv("XDG_CURRENT_DESKTOP").contains("GNOME"))
        QObject::connect(qGuiApp, &QGuiApplication::screenRemoved, &leave);
    static const bool isNeeded = isToldPixels();
    if (!isNeeded)
        return;
    std::ranges::for_each(QGuiApplication::screens(), &keepCorrect);
    QObject::connect(qGuiApp, &QGuiApplication::screenAdded, &keepCorrect);
    // Qt doesn't tell of a new scale: the user has chosen it in another program.
    QObject::connect(qGuiApp, &QGuiApplication::applicationStateChanged, [] {
        std::ranges::for_each(QGuiApplication::screens(), &correct);
    });
    QWindowSystemInterface::flushWindowSystemEvents(); // the sizes count from here on
}

double scaleThatFits(QSize screen, QSize panels, double shown)
{
    if (screen.height() > screen.width())
        screen.transpose();
    const QSize pixels = (QSizeF(screen - panels) * shown).toSize(); // Qt has rounded what it divided
    const double fitting = std::min(pixels.width() / 1024., pixels.height() / 640.);
    return std::clamp(fitting / shown, 1 / std::max(1., shown), 1.);
}

} // namespace vardel
