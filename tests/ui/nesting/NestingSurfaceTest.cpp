/*
 * Plays mouse, touch and key input on the canvas of the nesting page and checks where pieces and
 * slabs end up. The fixture sends the events, remembers the last pointer position and reads the
 * choice and the undo steps. A test places pieces, starts a command, makes its gestures and then
 * compares boxes, steps or the view. Layout positions become window points through open.at(). The
 * number of undo steps tells a gesture that changed the layout from one that only chose pieces or
 * was broken off.
 */
#include "ui/nesting/OpenNesting.h"

#include "commands/layout/MoveSlabCommand.h"
#include "commands/layout/ShapeEditCommand.h"

using namespace vardel;

namespace {

using Shape = LayoutEntity::Shape;

// Two fixed decimals keep float noise out of the comparisons: 100.15875 becomes 100.16.
std::string print(const Rect &box)
{
    return QString("(%1, %2)").arg(box.left, 0, 'f', 2).arg(box.top, 0, 'f', 2).toStdString();
}

class Nesting : public testing::Test
{
protected:
    // By mouse; the keys are held all the while.
    void drag(QPoint from, QPoint to, Qt::KeyboardModifiers keys = {})
    {
        press(from, keys);
        move(to, keys);
        QTest::mouseRelease(open.window.get(), Qt::LeftButton, keys, to);
    }
    void press(QPoint at, Qt::KeyboardModifiers keys = {})
    {
        QTest::mousePress(open.window.get(), Qt::LeftButton, keys, at);
        last = at;
    }
    void move(QPoint to, Qt::KeyboardModifiers keys = {})
    {
        // Sends a point half way and then the target, so that a drag has more than one move. The
        // events are built by hand because QTest::mouseMove() takes no modifiers.
        for (const QPoint at : {(last + to) / 2, to}) {
            QMouseEvent event(
                QEvent::MouseMove, at, open.window->mapToGlobal(at), Qt::NoButton, Qt::LeftButton, keys);
            QCoreApplication::sendEvent(open.window.get(), &event);
        }
        last = to;
    }
    QTest::QTouchEventSequence fingers()
    {
        // One device serves all tests. The returned sequence sends its events when it is
        // destroyed, so a temporary does this at the end of its statement.
        static QPointingDevice *device = QTest::createTouchDevice();
        return QTest::touchEvent(open.window.get(), device);
    }
    std::size_t chosen() const { return open.running()->shapeSelection().size(); }
    std::size_t steps() const { return open.page->undoRedo()->undoCommands().size(); }

    OpenNesting open;
    QPoint last;
};

TEST_F(Nesting, ADraggedPieceSnapsToItsNeighboursAndTheWorkArea)
{
    const Shape top = open.addPiece(0, 2, 2, 200.9144f, 60.9144f);
    const Shape piece = open.addPiece(1, 20, 20, 60.9144f, 60.9144f);
    open.start("ShapeEditCommand");
    bool isFinger = false;
    const auto dropAt = [&](float x, float y) {
        // The wanted place counts from the corner of slab 0, while both boxes are measured on the
        // canvas. Their difference is the way to drag, also when the piece starts on slab 1.
        const Rect box = open.boxOf(piece), slab = open.page->scene()->boxOf(*open.layout().slabs[0]);
        const Point by{slab.left + x - box.left, slab.top + y - box.top};
        const QPoint from = open.at(piece), to = open.at(box.center().moved(by.x, by.y));
        if (isFinger) {
            fingers().press(0, from);
            fingers().move(0, (from + to) / 2);
            fingers().move(0, to);
            fingers().release(0, to);
        } else {
            drag(from, to);
        }
        return print(piece->boundingBox());
    };
    // The top ends at 2 + 200.91 = 202.91, and the piece comes to rest about 0.35 beside it. It
    // was dropped 1.64 further right and 3 away from its final y, and the snap takes up both.
    EXPECT_EQ(dropAt(204.9f, 5), "(203.26, 2.00)");
    isFinger = true;
    EXPECT_EQ(piece->slabUuid, open.layout().slabs[0]->uuid);
    EXPECT_EQ(dropAt(5, 64.9f), "(2.01, 63.26)");
    EXPECT_EQ(steps(), 2u);
    open.settings.designerLayout.set("autoSnapShapeMode", false);
    EXPECT_NE(dropAt(204.9f, 5), "(203.26, 2.00)");

    dropAt(280, 100);
    EXPECT_TRUE(piece->slabUuid.isNull()) << "it sticks out";
    // Undoes step after step, back to the place on slab 1 where the piece began.
    while (steps() > 0)
        open.ui().key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(print(piece->boundingBox()), "(20.00, 20.00)");
    EXPECT_EQ(piece->slabUuid, open.layout().slabs[1]->uuid);
}

TEST_F(Nesting, AMouseMovesPiecesByLessThanAFingerSlips)
{
    const Shape piece = open.addPiece(0, 100, 50, 60, 60);
    open.start("ShapeEditCommand");
    const QPoint from = open.at(piece);
    drag(from, from + QPoint(8, 0));
    fingers().press(0, from).commit();
    fingers().move(0, from + QPoint(12, 0)).commit();
    fingers().release(0, from + QPoint(12, 0)).commit();
    // Neither 8 pixels by mouse nor 12 by finger count as a drag. The 12 by mouse that follow do,
    // and the piece then moves by all of them, not just by those past the limit.
    EXPECT_EQ(steps(), 0u);
    drag(from, from + QPoint(12, 0));
    EXPECT_NEAR(piece->boundingBox().left, 100 + 12 / open.canvas->zoom(), 0.1);
}

// Whatever ends a drag before the finger lifts, the pieces are where they were.
TEST_F(Nesting, ADragThatIsBrokenOffMovesNothing)
{
    const Shape piece = open.addPiece(0, 20, 20, 100, 60);
    open.start("ShapeEditCommand");
    const std::pair<const char *, std::function<void(QPoint)>> ends[] = {
        {"Escape", [&](QPoint) { open.ui().key(Qt::Key_Escape); }},
        {"second finger",
         [&](QPoint at) {
             fingers().stationary(0).press(1, at + QPoint(100, 0));
             fingers().stationary(0).release(1, at + QPoint(100, 0));
         }},
        {"another command", [&](QPoint) { open.session().commands.createCommand("AddSlabCommand", true); }},
        {"another layout",
         [&](QPoint) {
             LayoutEntity next;
             next.name = "Layout 2";
             JobLayouts &layouts = open.session().job->layouts();
             const auto first = layouts.active();
             layouts.layoutActivate(layouts.addLayout(next));
             layouts.layoutActivate(first);
         }},
    };
    for (const auto &[name, end] : ends) {
        SCOPED_TRACE(name);
        // An ending may stop or replace the command, so each round starts a new one. The canvas
        // takes the focus because Escape is a key.
        open.session().commands.createCommand("ShapeEditCommand", true);
        const QPoint from = open.at(piece), to = from + QPoint(80, 30);
        open.canvas->forceActiveFocus();
        fingers().press(0, from);
        fingers().move(0, to);
        // Lets waiting events through, so that the drag is under way when it is ended.
        QTest::qWait(0);
        end(to);
        // The finger goes on and lifts after the end, which must not take up the drag again.
        fingers().move(0, to + QPoint(20, 0));
        fingers().release(0, to + QPoint(20, 0));
        EXPECT_EQ(print(piece->boundingBox()), "(20.00, 20.00)");
        EXPECT_EQ(steps(), 0u);
    }
}

TEST_F(Nesting, PiecesAreChosenByTapsAndByAFrame)
{
    const Shape left = open.addPiece(0, 20, 20, 60, 60), right = open.addPiece(0, 100, 20, 60, 60);
    const Shape far = open.addPiece(1, 20, 20, 60, 60);
    open.start("ShapeEditCommand");
    const auto click = [&](QPoint at, Qt::KeyboardModifiers keys = {}) {
        QTest::mouseClick(open.window.get(), Qt::LeftButton, keys, at);
        return chosen();
    };
    EXPECT_EQ(click(open.at(left)), 1u);
    EXPECT_EQ(click(open.at(right)), 1u);
    EXPECT_EQ(click(open.at(left), Qt::ShiftModifier), 2u);
    EXPECT_EQ(click(open.at(left), Qt::ShiftModifier), 1u);
    const Rect slab = open.page->scene()->boxOf(*open.layout().slabs[0]);
    // Begins on bare stone at (5, 5), so the drag draws a frame and moves no piece. It ends in the
    // middle of the right piece, which is covered only in part.
    const QPoint corner = open.at(slab.topLeft().moved(5, 5));
    drag(corner, open.at(open.boxOf(right).center()));
    EXPECT_EQ(chosen(), 2u) << "touching is enough";
    EXPECT_EQ(steps(), 0u);

    drag(open.at(right), open.at(right) + QPoint(0, -30));
    // The pieces were dragged up on the screen, and that is a larger value, as the y axis of the
    // layout points upwards.
    EXPECT_GT(left->boundingBox().top, 20) << "what is chosen moves together";
    EXPECT_NEAR(right->boundingBox().top, left->boundingBox().top, 0.001);
    EXPECT_EQ(far->boundingBox().top, 20);
    EXPECT_EQ(steps(), 1u);
    EXPECT_EQ(click(corner), 0u);
}

TEST_F(Nesting, KeysNudgeTurnAndReachWhatLiesBelow)
{
    const Shape piece = open.addPiece(0, 100, 50, 60, 20);
    open.start("ShapeEditCommand");
    QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, open.at(piece));
    const auto after = [&](Qt::Key key, Qt::KeyboardModifiers keys = {}) {
        open.ui().key(key, keys);
        return print(piece->boundingBox());
    };
    // Positions are in centimetres. With inches set, a nudge is 1/16 inch or 0.16, and with Shift
    // 1/4 inch or 0.635. Once centimetres are set, the Shift step is 0.5, which leads from 50.635
    // to 50.135.
    EXPECT_EQ(after(Qt::Key_Right), "(100.16, 50.00)");
    EXPECT_EQ(after(Qt::Key_Up, Qt::ShiftModifier), "(100.16, 50.63)");
    open.settings.general.set("uomMode", int(UnitType::Centimeters));
    EXPECT_EQ(after(Qt::Key_Down, Qt::ShiftModifier), "(100.16, 50.13)");
    EXPECT_EQ(steps(), 3u);
    after(Qt::Key_Left, Qt::ControlModifier | Qt::ShiftModifier);
    after(Qt::Key_Left, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_NEAR(piece->boundingBox().height(), 60, 0.01) << "upright";

    // Reaches from 20 to 120 in height and so lies under the turned piece. A click still takes the
    // other one, and Page Down goes on to this.
    const Shape below = open.addPiece(0, 100, 20, 60, 100);
    open.page->layout()->save(LayoutChange::SlabMove);
    QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, open.at(piece));
    EXPECT_EQ(open.running()->lastSelection(), piece);
    after(Qt::Key_PageDown);
    EXPECT_EQ(open.running()->lastSelection(), below);

    EXPECT_TRUE(open.settings.designerLayout.get<bool>("autoSnapShapeMode"));
    after(Qt::Key_S);
    EXPECT_FALSE(open.settings.designerLayout.get<bool>("autoSnapShapeMode"));
}

TEST_F(Nesting, ControlTurnsAndShiftSquares)
{
    const Shape piece = open.addPiece(0, 100, 50, 100, 20);
    open.start("ShapeEditCommand");
    // Chooses the piece, presses 90 pixels to the right of its middle and goes round it in steps
    // of 5 degrees. The sine is negated because y grows downwards in the window.
    const auto turn = [&](double degrees, Qt::KeyboardModifiers keys) {
        QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, open.at(piece));
        const QPoint middle = open.at(piece);
        const auto around = [&](double angle) {
            return middle + QPointF(90 * std::cos(angle), -90 * std::sin(angle)).toPoint();
        };
        press(around(0), keys);
        for (double at = 0; at <= degrees; at += 5)
            move(around(at * M_PI / 180), keys);
        QTest::mouseRelease(open.window.get(), Qt::LeftButton, keys, last);
        const ShapeEdge &edge = piece->unfinishedEdges()[1];
        // Brings the direction of the edge into 0 to 180, whichever way it runs: -145 + 720 = 575,
        // which leaves 35.
        return std::fmod(edge.angleRadians() * 180 / M_PI + 720, 180);
    };
    // Five degrees at 90 pixels are about 7.9 pixels, less than a mouse drag needs, so about 35 of
    // the 40 degrees remain.
    EXPECT_NEAR(turn(40, Qt::ControlModifier), 35, 3) << "from where it is no tap any more";
    EXPECT_NEAR(turn(80, Qt::ControlModifier | Qt::ShiftModifier), 90, 0.01) << "squared, then one step";
    EXPECT_EQ(steps(), 2u);
}

// The keypad tells each digit.
TEST_F(Nesting, TheAngleOfTheCommandBarCountsFromWhereThePieceLay)
{
    const Shape first = open.addPiece(0, 20, 20, 100, 20), second = open.addPiece(0, 20, 80, 100, 20);
    open.start("ShapeEditCommand");
    const auto turnTo = [&](const Shape &piece, std::initializer_list<double> degrees) {
        QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, open.at(piece));
        const auto angle = open.page->command()->inputs().value(0);
        for (const double typed : degrees)
            QMetaObject::invokeMethod(angle, "change", Q_ARG(QVariant, typed));
        return piece->boundingBox().height();
    };
    // A piece of 100 x 20 turned by 45 degrees is (100 + 20) x 0.7071 = 84.85 high.
    const float slanted = 120 * float(M_SQRT1_2);
    EXPECT_NEAR(turnTo(first, {4, 45}), slanted, 0.01);
    EXPECT_EQ(steps(), 1u);
    EXPECT_NEAR(turnTo(second, {45}), slanted, 0.01);
    // Typing 0 brings the piece back to where it lay before the 45 and belongs to the same step,
    // so two pieces make two steps.
    EXPECT_NEAR(turnTo(second, {0}), 20, 0.01);
    EXPECT_EQ(steps(), 2u);
    open.ui().key(Qt::Key_Z, Qt::ControlModifier);
    open.ui().key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_NEAR(first->boundingBox().height(), 20, 0.01);
    EXPECT_NEAR(turnTo(first, {90}), 100, 0.01);
}

TEST_F(Nesting, SlabsChangePlacesAndPiecesTurnToEdges)
{
    const Shape lower = open.addPiece(0, 5, 5, 200, 20), upright = open.addPiece(0, 250, 20, 20, 100);
    open.start("MoveSlabCommand");
    for (QObject *tile : open.page->actions("groups"))
        EXPECT_FALSE(static_cast<PageAction *>(tile)->isChecked()) << "no tool moves slabs";
    const QTransform fitted = open.canvas->viewport().transform();
    // The view is changed first, to show that moving a slab fits it again. It is zoomed once more
    // below, so that the undo of a turned piece can be seen to leave it alone.
    open.canvas->zoomBy(0.8);
    const auto first = open.layout().slabs[0];
    const auto slabAt
        = [&](int place) { return open.at(open.page->scene()->boxOf(*open.layout().slabs[place]).center()); };
    drag(slabAt(0) + QPoint(0, -20), slabAt(1) + QPoint(40, 0));
    EXPECT_EQ(open.layout().slabs[1], first);
    EXPECT_EQ(open.canvas->viewport().transform(), fitted);
    open.canvas->zoomBy(0.8);
    const QTransform zoomed = open.canvas->viewport().transform();

    open.session().commands.createCommand("RotateShapeToEdgesCommand", true);
    // The taps lie 1 inside an edge: the upper one of lower at y = 19 of 20, the left one of
    // upright at x = 1.
    const auto edge = [&](const Shape &piece, float x, float y) { // from its corner
        return open.at(open.boxOf(piece).topLeft().moved(x, y));
    };
    open.ui().tap(edge(lower, 100, 19));
    open.ui().tap(edge(upright, 1, 50));
    EXPECT_TRUE(lower->slabUuid.isNull()) << "200 do not fit upright";
    EXPECT_NEAR(lower->boundingBox().height(), 200, 0.01);
    EXPECT_EQ(open.running()->type(), "ShapeEditCommand");
    open.ui().key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(lower->slabUuid, first->uuid);
    EXPECT_EQ(open.canvas->viewport().transform(), zoomed) << "only slabs have it fitted";

    open.session().commands.createCommand("RemoveSlabCommand", true);
    // After the move, first is in place 1 and still holds the pieces, so it is kept and a warning
    // appears. The slab in place 0 is empty and gets marked as deleted, but it stays in the list.
    open.ui().tap(slabAt(1));
    EXPECT_FALSE(first->isDeleted) << "pieces lie on it";
    open.ui().tap(slabAt(0));
    EXPECT_TRUE(open.layout().slabs[0]->isDeleted);
    EXPECT_EQ(open.page->toasts()->rowCount(), 0) << "the warning about the other one has gone";
}

TEST_F(Nesting, TheLastSlabLeavesAnEmptyLayout)
{
    // A deleted slab stays in the list, so the index still finds the second one.
    for (int slab = 0; slab < 2; ++slab) {
        open.start("RemoveSlabCommand");
        const auto last = open.layout().slabs[slab];
        const QPoint middle = open.at(open.page->scene()->boxOf(*last).center());
        open.ui().tap(middle + QPoint(60 * slab, 0)); // no double tap
        EXPECT_TRUE(last->isDeleted);
    }
    EXPECT_FALSE(open.running()) << "there is nothing to edit";
    EXPECT_TRUE(open.ui().item("emptyLayout"));
    JobLayouts &layouts = open.session().job->layouts();
    const auto emptied = layouts.active();
    // Goes to another layout and back, after which undo can still bring back a slab of the first.
    layouts.layoutActivate(layouts.addLayout({}));
    layouts.layoutActivate(emptied);
    open.ui().key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_TRUE(open.ui().waitGone("emptyLayout"));
}

// Without a command there is nothing to do with the pieces.
TEST_F(Nesting, OneFingerMovesTheViewWhenNoCommandRuns)
{
    const Shape piece = open.addPiece(0, 20, 20, 100, 60);
    open.start("ShapeEditCommand");
    const QTransform fitted = open.canvas->viewport().transform();
    drag(open.at(piece), open.at(piece) + QPoint(60, 20));
    EXPECT_EQ(open.canvas->viewport().transform(), fitted);
    open.ui().key(Qt::Key_Escape);
    EXPECT_FALSE(open.page->running());
    const auto shown = [&] { return open.window->grabWindow().pixelColor(open.at(piece)); };
    // The colour is read where the piece lies, and white means that the mark of the choice has
    // gone.
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.canvas->isSettled() && shown() == Qt::white; }))
        << "what was chosen is still there";
    // The same drag now moves the view. The one undo step is that of the first drag, which moved
    // the piece.
    drag(open.at(piece), open.at(piece) + QPoint(60, 20));
    EXPECT_NE(open.canvas->viewport().transform(), fitted);
    EXPECT_EQ(steps(), 1u);
}

} // namespace
