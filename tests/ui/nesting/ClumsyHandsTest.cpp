/*
 * Plays random mouse, touch, key and command input on an open nesting page and checks after each
 * step that the layout is still whole. Now and then it also compares the picture on screen with
 * one drawn anew. The areas noted at the start are the measure for the pieces, and the states
 * noted along the way are the measure for undo and redo. At the end the stored layout must match
 * the one shown.
 */
#include "storage/Layouts.h"
#include "support/Option.h"
#include "ui/nesting/OpenNesting.h"

#include <random>

using namespace vardel;

namespace {

using Shape = LayoutEntity::Shape;

// Sums the cross products of neighbouring corners, the last one paired with the first. The result
// is twice the area, which does no harm as it is only compared with its like: a 60 by 40 rectangle
// gives 4800 or -4800, depending on which way round its corners run.
double signedArea(const Shape &shape) // of a mirrored piece it has the other sign
{
    const Points points = shape->unfinishedPolygon().points();
    double area = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Point a = points[i], b = points[(i + 1) % points.size()];
        area += double(a.x) * b.y - double(b.x) * a.y;
    }
    return area;
}

// Mouse, fingers and keys that do not know what they want
class ClumsyHands : public testing::Test
{
protected:
    // Gives 0 to count - 1, so count must be above zero. Used as a condition, pick(3) holds two
    // times out of three.
    int pick(int count) { return int(random() % unsigned(count)); }
    template <class T, std::size_t size> T any(const T (&values)[size]) { return values[pick(int(size))]; }
    QPoint anywhere()
    {
        const QRect free(140, 200, 900, 580); // of bars
        const auto &shapes = open.page->scene()->shapes();
        // Mostly aims at a piece, since blind points would often hit nothing. A piece outside the
        // free area gives way to a random point inside it.
        if (const QPoint at = open.at(shapes[pick(int(shapes.size()))]); pick(3) && free.contains(at))
            return at;
        return {free.x() + pick(free.width()), free.y() + pick(free.height())};
    }
    Qt::KeyboardModifiers anyKeys()
    {
        // No key is listed twice and so comes up in two of five picks. The type is spelled out
        // because the list mixes single keys with a combination.
        return any<Qt::KeyboardModifiers>(
            {Qt::NoModifier, Qt::NoModifier, Qt::ShiftModifier, Qt::ControlModifier,
             Qt::ShiftModifier | Qt::ControlModifier});
    }

    void useMouse()
    {
        const Qt::KeyboardModifiers keys = anyKeys();
        QPoint at = anywhere();
        // Takes the position by reference, so each event goes to where the pointer is by then. The
        // held buttons are those after the event, hence none on release.
        const auto send = [&](QEvent::Type type, Qt::MouseButton button, Qt::MouseButtons held) {
            QMouseEvent event(type, at, open.window->mapToGlobal(at), button, held, keys);
            QCoreApplication::sendEvent(open.window.get(), &event);
        };
        send(QEvent::MouseButtonPress, Qt::LeftButton, Qt::LeftButton);
        for (int i = pick(6); i > 0; --i) {
            at = anywhere();
            send(QEvent::MouseMove, Qt::NoButton, Qt::LeftButton);
            // Strikes while the button is still down, so undo or a new command can come in the
            // middle of a drag.
            if (pick(12) == 0)
                interrupt();
        }
        send(QEvent::MouseButtonRelease, Qt::LeftButton, Qt::NoButton);
    }
    void useFingers()
    {
        Ui ui = open.ui();
        ui.press(anywhere());
        // Three times out of four there is no second finger. Otherwise it lands after the move of
        // that number, if the gesture gets that far.
        const int moves = pick(6), second = pick(4) ? -1 : pick(6);
        for (int i = 0; i < moves; ++i) {
            ui.move(anywhere());
            if (i == second)
                ui.press(anywhere(), 1);
            if (pick(12) == 0)
                interrupt();
        }
        // Lifts the second finger only if it came down: with 3 moves and second at 4 it never did.
        if (second >= 0 && second < moves)
            ui.lift(1);
        ui.lift();
    }
    void interrupt()
    {
        Ui ui = open.ui();
        switch (pick(6)) {
        case 0:
            return ui.key(Qt::Key_Escape);
        case 1:
            return ui.key(Qt::Key_Z, Qt::ControlModifier);
        case 2:
            return ui.key(Qt::Key_Y, Qt::ControlModifier);
        case 3:
            return ui.key(
                any({Qt::Key_Left, Qt::Key_Up, Qt::Key_Right, Qt::Key_PageUp, Qt::Key_PageDown, Qt::Key_S}),
                anyKeys());
        // Covers two of the six picks, so a new command is as likely as undo and redo together.
        default:
            open.session().commands.createCommand(
                any(
                    {"ShapeEditCommand", "MoveSlabCommand", "RotateShapeToEdgesCommand",
                     "RemoveSlabCommand"}),
                true);
        }
    }

    // No piece is lost, mirrored or on two slabs, and the layout is the same whenever the same step is the
    // last.
    void checkPieces()
    {
        std::map<QUuid, double> now;
        const auto see = [&](const std::vector<Shape> &shapes, QUuid slab) {
            for (const Shape &shape : shapes) {
                EXPECT_EQ(shape->slabUuid, slab);
                // A piece met before is not added again, which shows one that lies in two places.
                EXPECT_TRUE(now.emplace(shape->uuid, signedArea(shape)).second) << "twice";
                // A mirrored piece changes sign and misses by far more than the 10 allowed for
                // rounding.
                EXPECT_NEAR(now[shape->uuid], areas[shape->uuid], 10);
            }
        };
        // Pieces still listed under a deleted slab must carry a null id, just like unassigned
        // ones.
        for (const auto &slab : open.layout().slabs)
            see(slab->shapes, slab->isDeleted ? QUuid() : slab->uuid);
        see(open.layout().unassignedSlabShapes, {});
        EXPECT_EQ(now.size(), areas.size());

        const auto &steps = open.page->undoRedo()->undoCommands();
        const QByteArray state = open.layout().attributes();
        const auto latest = steps.empty() ? nullptr : steps.back();
        // The first visit to a step stores the state, and later ones compare with it. Undo and
        // redo must therefore restore it exactly, and input that adds no step must leave the
        // layout as it was. The null key stands for the layout before the first step.
        EXPECT_TRUE(states.emplace(latest, state).first->second == state) << "undo";
    }
    // Nothing that shows is left from before.
    void checkPicture()
    {
        const auto picture = [&] {
            open.page->toasts()->clear();
            QImage last;
            int same = 0;
            (void)QTest::qWaitFor([&] {
                const QImage now = open.window->grabWindow().copy(140, 320, 900, 470);
                // Counts grabs equal to the one before, so a picture is taken only after three
                // repeats with the canvas settled. If that never comes, the wait runs out and the
                // last grab is used.
                same = now == std::exchange(last, now) && open.canvas->isSettled() ? same + 1 : 0;
                return same > 2;
            });
            return last;
        };
        const QImage before = picture();
        emit open.page->sceneChanged(); // draws all anew
        EXPECT_EQ(before, picture());
    }

    OpenNesting open{3};
    std::mt19937 random;
    std::map<QUuid, double> areas;
    // Holding the steps keeps them alive, so a new step cannot get the address of a dropped one
    // and be taken for it.
    std::map<std::shared_ptr<DesignCommand>, QByteArray> states; // of the layout, by its last step
};

} // namespace

// For a longer hunt: test_ui --gtest_filter='ClumsyHands*' --seconds 600 [--seed 1]
TEST_F(ClumsyHands, SpoilNothing)
{
    for (int i = 0; i < 9; ++i) {
        // Puts four pieces on each of the first two slabs and one on the third. Piece 5 goes to
        // slab 1 at x = 75, with a height of 90.
        const Shape piece = open.addPiece(i / 4, float(i % 4) * 70 + 5, 5, 60, float(40 + 10 * i));
        areas[piece->uuid] = signedArea(piece);
    }
    open.layout().slabs[2]->height = 70; // so that rows change their height with the order of slabs
    open.start("ShapeEditCommand");
    const unsigned seed = option("--seed", 1);
    random.seed(seed);
    QElapsedTimer timer;
    timer.start();
    for (int step = 0; timer.elapsed() < 1000 * qint64(option("--seconds", 1)); ++step) {
        const int choice = pick(10);
        // Four in ten steps use the mouse, two the fingers and four a key or command alone.
        choice < 4 ? useMouse() : choice < 6 ? useFingers() : interrupt();
        if (!open.running() && pick(2))
            open.session().commands.createCommand("ShapeEditCommand", true);
        if (pick(20) == 0)
            open.canvas->bestFit();
        checkPieces();
        if (pick(20) == 0)
            checkPicture();
        // Stops at the first bad step, before later input blurs its cause, and names the seed to
        // start from again.
        ASSERT_FALSE(HasFailure()) << "seed " << seed << ", step " << step;
    }
    // Pages are stored in the background, so reading before this could find an older layout.
    waitForStoredPages();
    const auto stored = layouts::get(open.company.store, open.layout().id);
    ASSERT_TRUE(stored);
    LayoutEntity shown = open.layout();
    shown.finalizeSlabLoading();
    // The time of storing is taken over so that it alone makes no difference.
    shown.updatedAt = stored->updatedAt;
    EXPECT_TRUE(stored->attributes() == shown.attributes()) << "it shows what is not stored";
}
