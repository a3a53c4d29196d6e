#pragma once

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QPointer>
#include <QPointingDevice>
#include <QQuickItem>
#include <QQuickWindow>
#include <QStyleHints>
#include <QtTest>
#include <optional>

namespace vardel {

// Uses a window as a person would: finds things by objectName, clicks, taps and types.
class Ui
{
public:
    explicit Ui(QQuickWindow *window)
        : _window(window)
    {
        QGuiApplication::styleHints()->setMouseDoubleClickInterval(kDoubleTap);
    }

    // Waits until the item is there, visible and enabled; null and a warning if that does not happen.
    QQuickItem *item(const QString &name, int ms = 3000)
    {
        QQuickItem *found = nullptr;
        if (!QTest::qWaitFor([&] { return (found = find(name)) && found->isEnabled(); }, ms))
            qWarning("no item %s", qPrintable(name));
        return found;
    }
    bool has(const QString &name) { return find(name) != nullptr; }
    bool waitGone(const QString &name, int ms = 3000)
    {
        return QTest::qWaitFor([&] { return !has(name); }, ms);
    }

    void click(const QString &name)
    {
        if (const auto at = placeOf(name))
            click(*at);
    }
    void click(QPoint at)
    {
        waitLonger(at);
        QTest::mouseClick(_window, Qt::LeftButton, {}, at);
    }
    void tap(const QString &name)
    {
        if (const auto at = placeOf(name))
            tap(*at);
    }
    void tap(QPoint at)
    {
        waitLonger(at);
        tapAgain(at);
    }
    void tapAgain(QPoint at) // so soon that it may be the second half of a double tap
    {
        static QPointingDevice *touch = QTest::createTouchDevice();
        QTest::touchEvent(_window, touch).press(0, at, _window);
        QTest::touchEvent(_window, touch).release(0, at, _window);
    }
    void type(const QString &text)
    {
        for (const QChar letter : text)
            QTest::sendKeyEvent(QTest::Click, _window, Qt::Key_unknown, letter, Qt::NoModifier);
    }
    void key(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) { QTest::keyClick(_window, key, modifiers); }

    static QPoint centre(const QQuickItem *item)
    {
        return item->mapToScene(QPointF(item->width() / 2, item->height() / 2)).toPoint();
    }

    // Where it stays: the entries of a menu get their places a frame after it opened.
    static QPoint settled(const QQuickItem *item)
    {
        const QPointer kept(item);
        QPoint at;
        int looks = 0;
        (void)QTest::qWaitFor([&] {
            looks = kept && std::exchange(at, centre(item)) == at ? looks + 1 : 0;
            return looks == 2 || !kept;
        });
        return at;
    }

private:
    // A page that goes may take the item along while one looks; the next page has its own.
    std::optional<QPoint> placeOf(const QString &name)
    {
        while (const QPointer found = item(name)) {
            const QPoint at = settled(found);
            if (found)
                return at;
        }
        return {};
    }

    static constexpr int kDoubleTap = 60; // milliseconds

    // Two taps that are meant as such
    static void waitLonger(QPoint at)
    {
        static QPoint last;
        static QElapsedTimer since;
        if (since.isValid() && (at - last).manhattanLength() < 30)
            QTest::qWait(std::max<int>(0, kDoubleTap + 5 - int(since.elapsed())));
        last = at;
        since.start();
    }

    QQuickItem *find(const QString &name) { return find(_window->contentItem(), name); }

    // Front first, contents of open pop-ups included; findChild misses rows and finds closed pop-ups.
    static QQuickItem *find(QQuickItem *root, const QString &name)
    {
        enum { Loading = 2 };
        const bool isHalfMade = root->inherits("QQuickLoader") && root->property("status").toInt() == Loading;
        if (!root->isVisible() || isHalfMade)
            return nullptr;
        if (root->objectName() == name)
            return root;
        const auto children = root->childItems();
        for (auto it = children.crbegin(); it != children.crend(); ++it)
            if (auto *found = find(*it, name))
                return found;
        return nullptr;
    }

    QQuickWindow *_window;
};

} // namespace vardel
