/*
 * Checks that the main window keeps a sensible place when its screen changes, and that QML pages
 * still load after a file they use indirectly was rewritten. The first test reports made-up screen
 * geometries to Qt and compares the window's rectangle after each. Its cases share one window, so
 * each starts by restoring screen and window; the real geometry is put back at the end, since the
 * screen belongs to the whole process.
 */
#include "ui/PageWindow.h"
#include "ui/start/StartPage.h"

#include <QScreen>
#include <qpa/qwindowsysteminterface.h>

using namespace vardel;

TEST(MainWindow, StaysInSightAndAsLargeAsItWas)
{
    // Declared before the window's owner, so that it outlives the window that is given its
    // pointer.
    StartPage start("1.0");
    PageWindow page;
    prepareEngine(page.engine);
    QScreen *screen = QGuiApplication::primaryScreen();
    const QRect own = screen->geometry(), laptop(0, 0, 1920, 1080), before(160, 40, 1600, 1000);
    const auto become = [&](QRect place, QRect room) {
        QWindowSystemInterface::handleScreenGeometryChange(screen, place, room);
        QCoreApplication::processEvents();
    };
    become(laptop, laptop);
    QQmlComponent component(&page.engine, QUrl("qrc:/qml/Vardel/Ui/Main.qml"));
    page.window.reset(qobject_cast<QQuickWindow *>(
        component.createWithInitialProperties({{"start", QVariant::fromValue(&start)}})));
    ASSERT_TRUE(page.window) << component.errorString().toStdString();

    // A window that still fits moves with its screen: 40 + 1080 = 1120 down, 160 - 1920 = -1760 to
    // the left. A side that is too long becomes nine tenths of the screen's and is centred: 1280
    // gives 1152, at (1280 - 1152) / 2 = 64. Upright, only the width shrinks, to 972 at 54; the
    // height of 1000 fits and stays.
    const struct {
        const char *what;
        QRect screen, room, after;
    } cases[] = {
        {"a keyboard docks", laptop, {0, 0, 1920, 680}, before},
        {"its screen moves down", {0, 1080, 1920, 1080}, {0, 1080, 1920, 1080}, {160, 1120, 1600, 1000}},
        {"its screen is unplugged", {-1920, 0, 1920, 1080}, {-1920, 0, 1920, 1080}, {-1760, 40, 1600, 1000}},
        {"its screen becomes smaller", {0, 0, 1280, 800}, {0, 0, 1280, 800}, {64, 40, 1152, 720}},
        {"its screen is turned upright", {0, 0, 1080, 1920}, {0, 0, 1080, 1920}, {54, 40, 972, 1000}},
    };
    for (const auto &each : cases) {
        become(laptop, laptop);
        page.window->setGeometry(before);
        become(each.screen, {}); // as X11 tells it for a moment
        become(each.screen, each.room);
        // In the first case the window is right from the start, so polling alone would pass before
        // a late move could show.
        QTest::qWait(400); // it may stay where it is
        EXPECT_TRUE(QTest::qWaitFor([&] { return page.window->geometry() == each.after; })) << each.what;
    }

    become(laptop, laptop);
    QTest::qWait(400);
    // It now spans 1360 to 2960 on a screen 1920 wide; minimizing and restoring must not pull it
    // back.
    const QRect aside = before.translated(1200, 0); // the user has put it there
    page.window->setGeometry(aside);
    page.window->showMinimized();
    QTest::qWait(50);
    page.window->showNormal();
    QTest::qWait(400);
    EXPECT_EQ(page.window->geometry(), aside);

    const QRect upper(0, -1080, 1920, 1080);
    page.window->showMaximized();
    become(upper, upper); // Wayland still names the window's place on the screen before
    EXPECT_EQ(page.window->property("clearHeight").toInt(), page.window->height()) << "dialogs lack room";
    const QSize least = page.window->minimumSize();
    const QRect upright(0, 0, 540, 960);
    become(upright, upright);
    EXPECT_LE(least.width(), upright.width()) << "the window would be wider than its screen";
    EXPECT_EQ(page.window->minimumSize(), least) << "GNOME would get the maximized window's size wrong";
    become(own, own);
}

// As an update brings it: Qt notices a change in what a page names itself, but none in the parts of that.
TEST(MainWindow, PagesOpenAfterAPartOfThemHasChanged)
{
    QTemporaryDir folder;
    const auto write = [&folder](const QString &name, const QByteArray &text) {
        QFile file(folder.filePath(name));
        EXPECT_TRUE(file.open(QFile::WriteOnly) && file.write("import QtQuick\n" + text) > 0);
    };
    write("Page.qml", "Frame { middle: Item {} }");
    write("Frame.qml", "Item { property alias middle: bar.middle; Bar { id: bar } }");
    // The second round changes Bar.qml alone, which Page.qml reaches only through Frame.qml. The
    // added property alters what Bar consists of, while Frame's alias into it must still resolve.
    for (const QByteArray added : {"", "property int added;"}) {
        write("Bar.qml", "Item { " + added + "property alias middle: place.data; Item { id: place } }");
        QQmlEngine engine;
        QQmlComponent component(&engine, QUrl::fromLocalFile(folder.filePath("Page.qml")));
        const std::unique_ptr<QObject> page(component.create());
        EXPECT_TRUE(page) << component.errorString().toStdString();
    }
}
