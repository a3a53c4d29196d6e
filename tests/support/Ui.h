#pragma once

#include "support/Patience.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QPointingDevice>
#include <QQuickItem>
#include <QQuickWindow>
#include <QStyleHints>
#include <QtTest>
#include <map>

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
    QQuickItem *item(const QString &name, int ms = kPatience)
    {
        QQuickItem *found = nullptr;
        if (!QTest::qWaitFor([&] { return (found = find(name)) && found->isEnabled(); }, ms))
            qWarning("no item %s", qPrintable(name));
        return found;
    }
    bool has(const QString &name) { return find(name) != nullptr; }
    // A text, or an icon by its name, in the item of that name
    bool shows(const QString &name, const QString &text) { return showsText(find(name), text); }
    bool waitGone(const QString &name, int ms = kPatience)
    {
        return QTest::qWaitFor([&] { return !has(name); }, ms);
    }

    void click(const QString &name)
    {
        if (item(name))
            click(settled(name));
    }
    // What lies in something that covers others of that name, such as the pictures of a dialog
    void clickIn(const QString &container, const QString &name)
    {
        const QQuickItem *around = item(container);
        if (around && QTest::qWaitFor([&] { return around->isAncestorOf(find(name)); }))
            click(name);
        else
            qWarning("no item %s in %s", qPrintable(name), qPrintable(container));
    }
    void click(QPoint at)
    {
        waitLonger(at);
        if (isByFinger())
            return tapAgain(at);
        QTest::mouseClick(_window, Qt::LeftButton, {}, at);
        remember(at);
    }
    void tap(const QString &name)
    {
        if (item(name))
            tap(settled(name));
    }
    void tap(QPoint at)
    {
        waitLonger(at);
        tapAgain(at);
    }
    void tapAgain(QPoint at) // so soon that it may be the second half of a double tap
    {
        press(at);
        move(at + kTremble);
        lift();
    }
    void endDoubleTap(QPoint at) // which it is, however late a busy computer comes with it
    {
        QGuiApplication::styleHints()->setMouseDoubleClickInterval(kPatience);
        tapAgain(at);
        QGuiApplication::styleHints()->setMouseDoubleClickInterval(kDoubleTap);
    }

    // Fingers one by one: several may be down at once, and none lies still.
    void press(QPoint at, int finger = 0)
    {
        touch([&](auto &fingers) { fingers.press(finger, _fingers[finger] = at, _window); }, finger);
    }
    void press(const QString &name, int finger = 0)
    {
        if (!item(name))
            return;
        const QPoint at = settled(name);
        waitLonger(at);
        press(at, finger);
    }
    void move(QPoint to, int finger = 0)
    {
        touch([&](auto &fingers) { fingers.move(finger, _fingers[finger] = to, _window); }, finger);
    }
    void lift(int finger = 0)
    {
        const QPoint at = _fingers[finger] + QPoint(2, 1); // it rolls off
        touch([&](auto &fingers) { fingers.release(finger, at, _window); }, finger);
        _fingers.erase(finger);
        remember(at);
    }
    void drag(QPoint to, int finger = 0) // at the speed of a hand
    {
        constexpr int kSteps = 6, kFrame = 16; // milliseconds
        const QPoint from = _fingers[finger];
        for (int step = 1; step <= kSteps; ++step) {
            QTest::qWait(kFrame);
            move(from + (to - from) * step / kSteps, finger);
            nextFrame(); // or a busy computer takes all moves as one, which has no speed
        }
    }
    void flick(QPoint from, QPoint by)
    {
        press(from);
        drag(from + by);
        lift();
    }
    // Until the list around that item glides: on a busy computer a flick may be too slow for it.
    bool glide(const QString &name, QPoint by)
    {
        const QQuickItem *list = item(name);
        while (list && !list->inherits("QQuickFlickable"))
            list = list->parentItem();
        if (!list)
            return false;
        const QPoint at = settled(name);
        return QTest::qWaitFor([&] { return flick(at, by), list->property("moving").toBool(); }, kPatience);
    }
    void hold(QPoint at, int ms, QPoint slip = kTremble)
    {
        press(at);
        move(at + slip);
        rest(ms);
        lift();
    }
    static void rest(int ms) // a busy computer may wake up with timers still due
    {
        QTest::qWait(ms);
        QCoreApplication::processEvents();
    }
    void pinch(QPoint center, int from, int to) // how far the fingers are from there
    {
        press(center - QPoint(from, 0), 0);
        press(center + QPoint(from, 0), 1);
        for (const int out : {(from + to) / 2, to}) {
            move(center - QPoint(out, 0), 0);
            move(center + QPoint(out, 0), 1);
        }
        lift(0);
        lift(1);
    }
    void takeTouchBack() // as the system does when it sees a palm or a gesture of its own
    {
        QTouchEvent event(QEvent::TouchCancel, touchScreen());
        QCoreApplication::sendEvent(_window, &event);
        _fingers.clear();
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

    // Until the window is drawn again, however long that takes: places, pictures and moves of a finger come
    // with a frame.
    void nextFrame()
    {
        QSignalSpy drawn(_window, &QQuickWindow::frameSwapped);
        _window->update();
        if (_window->isVisible())
            (void)drawn.wait(kPatience);
    }

    // Where it stays from frame to frame: the entries of a menu get their places a frame after it opened.
    // Looked up each time, since a page gives way to another one.
    QPoint settled(const QString &name)
    {
        constexpr int kTick = 17; // milliseconds, in which animations move on
        const QDeadlineTimer patience(kPatience);
        QPointF before;
        while (!patience.hasExpired()) {
            nextFrame();
            const QQuickItem *found = find(name);
            const QPointF at = found ? found->mapToScene(found->boundingRect().center()) : QPointF();
            if (found && at == std::exchange(before, at))
                break;
            QTest::qWait(kTick);
        }
        return before.toPoint();
    }

private:
    static constexpr int kDoubleTap = 60; // milliseconds
    static constexpr QPoint kTremble{4, -3};

    static bool isByFinger() // each test, to find what only a mouse reaches
    {
        static const bool isSet = qEnvironmentVariableIsSet("VARDEL_FINGERS");
        return isSet;
    }
    static QPointingDevice *touchScreen()
    {
        static QPointingDevice *device = QTest::createTouchDevice();
        return device;
    }
    template <class F> void touch(F change, int finger)
    {
        auto fingers = QTest::touchEvent(_window, touchScreen());
        for (const auto &[other, at] : _fingers)
            if (other != finger)
                fingers.stationary(other);
        change(fingers);
    }

    // Two taps that are meant as such
    static void waitLonger(QPoint at)
    {
        std::erase_if(_taps, [](const Tap &tap) { return tap.since.elapsed() > kDoubleTap + 5; });
        for (const Tap &tap : _taps) // buttons that move with their dialog count the time alone
            if ((at - tap.at).manhattanLength() < 40 || isByFinger())
                return QTest::qWait(kDoubleTap + 5);
    }
    static void remember(QPoint at)
    {
        _taps.push_back({at, {}});
        _taps.back().since.start();
    }

    static bool showsText(const QQuickItem *item, const QString &text)
    {
        return item && item->isVisible()
            && (item->property("text") == text || std::ranges::any_of(item->childItems(), [&](auto *child) {
                    return showsText(child, text);
                }));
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
    inline static std::map<int, QPoint> _fingers; // that are down
    struct Tap {
        QPoint at;
        QElapsedTimer since;
    };
    inline static std::vector<Tap> _taps; // the last ones
};

} // namespace vardel
