#include "session/OpenJob.h"

#include "commands/capture/CaptureRepositionLaserCommand.h"
#include "core/Geometry.h"
#include "core/TextOf.h"

#include <QQuaternion>
#include <QVector3D>

using namespace vardel;

namespace {

// Answers questions as it is told.
class AskedDesigner final : public Designer
{
public:
    QCoro::Task<PopupResult> prompt(PromptText text) override
    {
        questions << text.title;
        // Nothing is awaited, so the answer is there as soon as the question is asked and a test
        // can check the outcome right after measuring.
        co_return answer;
    }
    void popup(UxDesignerPopupType type, const QString &, const QString &, const QString &) override
    {
        popups << type;
    }
    PopupResult answer = PopupResult::Primary;
    QStringList questions;
    QList<UxDesignerPopupType> popups;
};

// A head that stands somewhere in the room and measures points of it.
class LaserPlaceTest : public testing::Test
{
protected:
    LaserPlaceTest() { open.session->attach(&designer); }

    // The offset from the head is turned back by the head's own rotation. From the place 60,-40,3
    // without a turn, the room point 0,0,0 lies at -60,40,-3 and is read as 60,40,-3.
    void measure(QVector3D point)
    {
        const QVector3D ahead = turn.inverted().rotatedVector(point - place);
        const Point3D seen{-ahead.x(), ahead.y(), ahead.z()}; // x runs to the left
        // Looked up for each point, because the point before may have finished one command and
        // started another.
        command()->asCapture()->onRawMeasurement(Measurement(0, 0, 1, seen), head, {});
    }
    void measure(std::initializer_list<QVector3D> points)
    {
        for (const QVector3D &point : points)
            measure(point);
    }
    void move(QVector3D to, float degrees)
    {
        // Place and turn are set anew and not added to the former ones, so 35 followed by 215 is
        // half a turn.
        place = to;
        turn = QQuaternion::fromEulerAngles(0, 0, degrees);
    }
    DrawingEntity &page() { return open.page().entity; }
    std::shared_ptr<DesignCommand> command() { return open.session->commands.current(); }
    std::string running() { return command() ? command()->type().toStdString() : "none"; }
    // The cast is not checked, so this may be used only while the reposition command runs.
    auto reposition() { return std::static_pointer_cast<CaptureRepositionLaserCommand>(command()); }

    OpenJob open;
    AskedDesigner designer;
    QVector3D place;
    QQuaternion turn;
    ConfigurationSession head;
};

class CalibrationTest : public LaserPlaceTest
{
protected:
    CalibrationTest() { begin(); }
    // Makes another page each time, so a test can calibrate repeatedly; page() then means the new
    // one.
    void begin()
    {
        open.job().showDrawing(open.job().createCalibratedDrawing());
        open.start("CaptureProjectionCommand");
    }
};

} // namespace

TEST_F(CalibrationTest, ThreeGoodPointsMakeThePlane)
{
    command()->asCapture()->onRawMeasurement(Measurement::invalidMeasurement("E255"), {}, {});
    measure({{0, 0, 90}, {80, 0, 90}});
    // The invalid reading took no step: two points were measured and the third is awaited.
    EXPECT_EQ(command()->currentStep(), 3);
    command()->undoLastStep();
    EXPECT_EQ(command()->currentStep(), 2);
    EXPECT_FALSE(page().hasProjector());
    measure({{80, 0, 90}, {0, 60, 90}});
    EXPECT_EQ(designer.questions.size(), 0);
    EXPECT_EQ(running(), "CaptureLineCommand");
    // The first calibration point is the origin of the page and the second gives the direction of
    // x, so the room's 80,0,90 and 80,60,90 come out as 80,0 and 80,60.
    measure({{80, 0, 90}, {80, 60, 90}});
    ASSERT_EQ(page().elements.size(), 1);
    EXPECT_TRUE(page().elements[0]->start().closeTo({80, 0}, 0.01));
    EXPECT_TRUE(page().elements[0]->end().closeTo({80, 60}, 0.01));
    open.reopen();
    EXPECT_EQ(open.job().drawings().back()->entity.calibrationPoints.count(), 3);
}

TEST_F(CalibrationTest, ATopIsSeenFromAboveInWhateverOrderItIsMeasured)
{
    const QVector3D corners[] = {{0, 0, 90}, {180, 0, 90}, {0, 65, 90}};
    // The head stands 40 above the top, in front of its lower edge.
    place = {75, -40, 130};
    turn = QQuaternion::fromEulerAngles(3, -2, 130); // the tripod isn't level
    // The order must start sorted, or the loop would end before it has seen all six.
    int order[] = {0, 1, 2};
    do {
        SCOPED_TRACE(testing::PrintToString(order));
        begin();
        measure({corners[1], corners[0], {180, 1, 90}}); // on a line, so that they are measured again
        for (const int corner : order)
            measure(corners[corner]);
        measure({{0, 0, 90}, {180, 0, 90}, {180, 65, 90}});
        ASSERT_EQ(page().elements.size(), 2);
        const Element &front = *page().elements[0], &side = *page().elements[1];
        // This is twice the area of the triangle, 180 * 65 = 11700. A mirrored page would give the
        // same size with a minus sign.
        EXPECT_NEAR(geometry::isLeft(side.end(), front.start(), front.end()), 180 * 65, 5);
        // Started again so that the next point does not continue the last line.
        open.start("CaptureLineCommand");
        // The mean of the three corners is about 60,22, so this line runs toward the head and must
        // go down the page in every order.
        measure({{60, 22, 90}, {75, -40, 90}}); // from the middle of the corners to the head
        const Element &nearer = *page().elements.back();
        EXPECT_LT(nearer.end().y, nearer.start().y) << "it lies upside down";
    } while (std::ranges::next_permutation(order).found);
}

TEST_F(CalibrationTest, WeakPointsAreExplained)
{
    const struct {
        const char *title;
        std::array<QVector3D, 3> points;
        bool canBeKept = true;
    } rows[]
        = {{"InsufficientPlaneDistanceTitle", {{{0, 0, 0}, {30, 0, 0}, {0, 40, 0}}}},
           {"InsufficientPlaneAngleTitle", {{{0, 0, 0}, {100, 0, 0}, {50, 8, 0}}}},
           {"InsufficientPlaneTitle", {{{0, 0, 0}, {40, 0, 0}, {20, 1, 0}}}},
           {"InsufficientPlaneTitle", {{{0, 0, 0}, {50, 0, 0}, {100, 0, 0}}}, false},
           {"InsufficientPlaneTitle", {{{0, 0, 0}, {50, 0, 0}, {50, 0, 0}}}, false}};
    for (const auto &[title, points, canBeKept] : rows) {
        SCOPED_TRACE(title);
        designer.questions.clear();
        designer.answer = PopupResult::Primary; // measure again
        for (const QVector3D &point : points)
            measure(point);
        EXPECT_EQ(
            designer.questions, QStringList(textOf(QLatin1String("CaptureProjectionCommand_") + title)));
        EXPECT_EQ(page().calibrationPoints.count(), 0);
        EXPECT_FALSE(page().hasProjector());
        // Measuring again starts from the first point; none of the three is retained.
        EXPECT_EQ(command()->currentStep(), 1);

        designer.answer = PopupResult::Secondary;
        for (const QVector3D &point : points)
            measure(point);
        EXPECT_EQ(page().hasProjector(), canBeKept);
        EXPECT_EQ(running(), canBeKept ? "CaptureLineCommand" : "CaptureProjectionCommand");
        // A kept plane has ended the calibration, so the next row needs a page that still waits
        // for its points.
        begin();
    }
}

// While the job is open, one goes on where one was; when it is opened again, the head may stand elsewhere.
TEST_F(CalibrationTest, ABegunOneEndsWithTheJob)
{
    measure({{0, 0, 0}, {150, 0, 0}});
    open.job().showDrawing(open.job().createBlankDrawing());
    open.job().showDrawing(open.job().drawings().front());
    // Going to another page and back within the open job loses nothing.
    EXPECT_EQ(page().calibrationPoints.count(), 2);
    open.reopen();
    const DrawingEntity &again = open.job().drawings().front()->entity;
    EXPECT_EQ(again.calibrationPoints.count(), 0);
    EXPECT_FALSE(again.isNonCalibratedDrawing) << "it still waits for its points";
}

TEST_F(CalibrationTest, CancelledItLeavesAPageDrawnByHand)
{
    measure({0, 0, 0});
    command()->cancel();
    EXPECT_EQ(running(), "none");
    EXPECT_TRUE(page().isNonCalibratedDrawing);
    EXPECT_EQ(page().calibrationPoints.count(), 0);

    open.start("CaptureProjectionCommand"); // begun again after all
    // This reading raises the question and is not taken as a point itself. If it were, the next
    // two would complete a set with 0,0,0 in it twice, which makes no plane.
    measure({0, 0, 0});
    EXPECT_EQ(designer.questions.size(), 1);
    EXPECT_FALSE(page().isNonCalibratedDrawing);
    measure({{0, 0, 0}, {100, 0, 0}, {0, 100, 0}});
    EXPECT_EQ(running(), "CaptureLineCommand");
}

TEST_F(LaserPlaceTest, TheDrawingGoesOnAfterSeveralMoves)
{
    // The fixed points differ in height and in all their sides, so their order is beyond doubt.
    const std::initializer_list<QVector3D> fixed = {{0, 0, 90}, {120, 10, 95}, {20, 90, 80}};
    const QVector3D spot{200, 60, 90};
    open.job().showDrawing(open.job().createCalibratedDrawing());
    open.start("CaptureProjectionCommand");
    measure({{0, 0, 90}, {150, 0, 90}, {0, 90, 90}});
    open.start("CaptureReferencePointCommand");
    measure(spot);
    const struct {
        QVector3D place;
        float degrees;
    } places[] = {{{60, -40, 3}, 35}, {{-90, 120, -4}, 215}}; // at last exactly half a turn
    for (const auto &[to, degrees] : places) {
        open.start("CaptureRepositionLaserCommand");
        measure(fixed);
        EXPECT_EQ(reposition()->phase(), RepositionPhase::MovingLaser);
        move(to, degrees);
        measure(fixed);
        EXPECT_EQ(running(), "CaptureLineCommand");
        // One reference point is one element with one mark, so any mark left by the fixed points
        // would upset the count.
        EXPECT_EQ(page().capturedPoints.size(), page().elements.size()) << "the fixed points leave no marks";
        open.start("CaptureReferencePointCommand");
        measure(spot);
        // The same spot of the room has to come out where it was before the first move, so errors
        // of both moves together must stay below 0.02.
        EXPECT_LT(page().elements.back()->origin().distance(page().elements.front()->origin()), 0.02);
    }
    EXPECT_EQ(page().elements.size(), 3);
    EXPECT_TRUE(open.page().undoRedo.undo()) << "also what was measured before a move";
    EXPECT_TRUE(open.page().undoRedo.undo());
}

// Its readings would land in a wrong place without a word.
TEST_F(CalibrationTest, AnotherHeadIsAskedAbout)
{
    // The readings pass the head along, so a new id takes effect with the next measurement.
    const auto plug = [&](const char *id) { head.deviceId = id; };
    plug("Meter 7, ttyUSB0");
    measure({0, 0, 90});
    designer.answer = PopupResult::None;
    plug("Meter 8, ttyUSB0");
    measure({50, 50, 90});
    // Without consent the reading of the other meter is not taken.
    EXPECT_EQ(page().calibrationPoints.count(), 1);
    plug("Meter 7, ttyUSB1"); // the cable was pulled
    // The same meter at another port raises no question. Two of these points finish the plane and
    // the third begins a line.
    measure({{150, 0, 90}, {0, 90, 90}, {10, 0, 90}});
    EXPECT_EQ(designer.questions.size(), 1);
    ASSERT_EQ(page().capturedPoints.size(), 1);

    plug("Meter 8, ttyUSB0");
    measure({10, 50, 90});
    EXPECT_EQ(page().capturedPoints.size(), 1);
    designer.answer = PopupResult::Primary;
    measure({{10, 50, 90}, {60, 50, 90}});
    // The first of the two readings asks and is taken after the consent; the second no longer
    // asks. Together with the two refusals that makes three.
    EXPECT_EQ(designer.questions.size(), 3) << "once it is used, it is known";
    ASSERT_EQ(page().elements.size(), 2);
    EXPECT_TRUE(page().elements[0]->end().closeTo({10, 50}, 0.01));

    const std::initializer_list<QVector3D> fixed = {{0, 0, 90}, {120, 10, 95}, {20, 90, 80}};
    open.start("CaptureRepositionLaserCommand");
    measure(fixed);
    // The other meter comes in after the first set, where the laser is expected to move anyway.
    plug("Meter 9, ttyUSB0");
    measure(fixed);
    measure({0, 0, 90});
    EXPECT_EQ(designer.questions.size(), 3) << "it took over the new place";
}

// Only the page on which the laser was moved knows its new place.
TEST_F(LaserPlaceTest, OtherPagesAskOnceTheLaserHasMoved)
{
    auto first = open.job().createSelfLeveledDrawing(), second = open.job().createSelfLeveledDrawing();
    const std::initializer_list<QVector3D> fixed = {{0, 0, 0}, {120, 10, 5}, {20, 90, -10}};
    open.job().showDrawing(first);
    open.start("CaptureLineCommand");
    measure({{0, 0, 0}, {50, 0, 0}});
    QTest::qWait(5); // as anybody needs longer
    open.job().showDrawing(second);
    open.start("CaptureRepositionLaserCommand");
    measure(fixed);
    move({60, -40, 3}, 35);
    measure(fixed);
    measure({{0, 0, 0}, {50, 0, 0}});
    EXPECT_EQ(designer.questions.size(), 0);

    // Reopening makes new page objects, so the page has to be found again by its id. The pointers
    // are let go before that.
    const QUuid id = first->entity.id;
    first = second = nullptr;
    open.reopen();
    // The reopened job has to be given the designer again, or its questions would not be recorded
    // here.
    open.session->attach(&designer);
    const auto &pages = open.job().drawings();
    open.job().showDrawing(*std::ranges::find(pages, id, [](const auto &page) { return page->entity.id; }));
    open.start("CaptureLineCommand");
    designer.answer = PopupResult::None;
    measure({{50, 60, 0}, {0, 60, 0}});
    EXPECT_EQ(page().elements.size(), 1);
    designer.answer = PopupResult::Primary; // it was put back
    move({}, 0);
    measure({{50, 60, 0}, {0, 60, 0}});
    EXPECT_EQ(page().elements.size(), 2);
    // With no consent both readings ask and are lost. Then the first of the next two asks and is
    // taken, and the second follows without a question.
    EXPECT_EQ(designer.questions.size(), 3) << "once for each reading refused, and once more";
}

// Its sides cannot tell; all that is measured next would be mirrored.
TEST_F(LaserPlaceTest, ExchangedPointsOfAnEvenTriangleAreRefused)
{
    // The sides from c to a and to b are both about 94.3, so a and b can be exchanged without
    // changing any length. Only their heights, 0 and 0.3, tell them apart.
    const QVector3D a{0, 0, 0}, b{100, 0, 0.3f}, c{50, 80, 0};
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    open.start("CaptureRepositionLaserCommand");
    measure({a, b, c});
    move({60, -40, 3}, 35);
    measure({b, a, c});
    EXPECT_EQ(designer.popups, QList{UxDesignerPopupType::Error});
    // Only the second set is dropped, so the right order can be measured without starting over.
    EXPECT_EQ(reposition()->points().size(), 3);
    measure({a, b, c});
    EXPECT_EQ(running(), "CaptureLineCommand");
}

// In another order they would place the laser behind the wall, or elsewhere round the triangle.
TEST_F(LaserPlaceTest, PointsWhoseOrderCannotBeCheckedAreNotTakenAtFirst)
{
    const struct {
        const char *name;
        QVector3D third;
        int taken;
    } rows[]
        = {{"upright", {50, 0, 80}, 2},
           {"upright, two sides of hardly another length", {51, 0, 80}, 2},
           {"half a square", {100, 0, 100}, 3},
           {"upright, uneven", {30, 0, 80}, 3},
           {"level, all sides the same", {50, 86.6f, 0}, 2}};
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    for (const auto &[name, third, taken] : rows) {
        SCOPED_TRACE(name);
        open.start("CaptureRepositionLaserCommand");
        measure({{0, 0, 0}, {100, 0, 0}, third});
        EXPECT_EQ(reposition()->points().size(), taken);
        command()->cancel();
    }
}

// Errors of a millimetre would move the far end of the room by centimetres.
TEST_F(LaserPlaceTest, PointsThatTellTheNewPlaceBadlyAreNotTaken)
{
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    open.start("CaptureRepositionLaserCommand");
    // The second point is 28.3 from the first; 35 is accepted in a later test.
    measure({{0, 0, 0}, {20, 20, 0}});
    EXPECT_EQ(reposition()->points().size(), 1) << "close to the first";
    // After 130,0,0 the other two lie 28.3 and 28 off the line through the first two points.
    measure({{130, 0, 0}, {60, 20, 20}, {250, 28, 0}});
    EXPECT_EQ(reposition()->points().size(), 2) << "nearly in a line";
    // This one lies 35 off that line, although the second point is just 29.5 from the line between
    // first and third.
    measure({150, 35, 0});
    EXPECT_EQ(reposition()->points().size(), 3)
        << "that the second lies near the line of the others does no harm";
}

TEST_F(LaserPlaceTest, AShortFirstSideDoesNotTurnTheRoom)
{
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    open.start("CaptureLineCommand");
    measure({{0, 0, 0}, {300, 200, 0}});
    open.start("CaptureRepositionLaserCommand");
    measure({{0, 0, 0}, {35, 0, 0}, {100, 250, 0}});
    move({80, 60, 0}, 100);
    // An error of 0.1 over 35 is a turn of 0.0029. If the short side alone gave the direction, the
    // point 300,200, some 360 away, would be off by about 1, far above the 0.2 allowed below.
    measure({{0, 0, 0}, {35, 0.1f, 0}, {100, 250, 0}}); // a millimetre off
    ASSERT_EQ(running(), "CaptureLineCommand");
    measure({{0, 50, 0}, {300, 200, 0}});
    const auto &lines = page().elements;
    EXPECT_LT(lines.front()->end().distance(lines.back()->end()), 0.2);
}

// A second shot at the third one would count as the first one after the move.
TEST_F(LaserPlaceTest, OnlyAMovedLaserMeasuresTheFixedPointsAgain)
{
    const std::initializer_list<QVector3D> fixed = {{0, 0, 0}, {120, 10, 5}, {20, 90, -10}};
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    open.start("CaptureRepositionLaserCommand");
    measure(fixed);
    // About 0.22 from the third point as seen from the same place, so it is taken for a repeated
    // shot and the command goes on waiting.
    measure({20.2f, 90.1f, -10});
    EXPECT_EQ(reposition()->phase(), RepositionPhase::MovingLaser);
    EXPECT_EQ(command()->hintText(), textOf("CaptureRepositionLaserCommand_Hint2"));
    // A move of 0.3 is small, but the next reading is of the first point, some 92 away from the
    // third, and starts the second set.
    move({0.3f, 0, 0}, 0); // hardly, but it was moved
    measure(fixed);
    EXPECT_EQ(running(), "CaptureLineCommand");
}

TEST_F(LaserPlaceTest, OnlyTheSecondThreePointsAreMeasuredAgain)
{
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    open.start("CaptureLineCommand");
    measure({{0, 0, 0}, {50, 0, 0}, {50, 50, 0}});
    open.start("CaptureRepositionLaserCommand");
    // Counted after the start, when the unfinished point of the line command is gone, to compare
    // with the counts after cancelling.
    const auto readings = page().rawMeasurements.size(), marks = page().capturedPoints.size();
    // The point at 200,0.5 is refused, so the fourth reading completes the first set.
    measure({{0, 0, 0}, {100, 0, 0}, {200, 0.5, 0}, {0, 100, 0}}); // the third one lies on their line
    EXPECT_EQ(reposition()->phase(), RepositionPhase::MovingLaser);
    command()->undoLastStep();
    EXPECT_EQ(reposition()->phase(), RepositionPhase::FirstPhase);
    // The first point restores the set that undo had opened. The other three are the second set,
    // in which the side of 100 has become 100.8.
    measure({{0, 100, 0}, {0, 0, 0}, {100.8f, 0, 0}, {0, 100, 0}});
    EXPECT_EQ(designer.popups, QList{UxDesignerPopupType::Error});
    EXPECT_EQ(reposition()->phase(), RepositionPhase::SecondPhase);
    EXPECT_EQ(reposition()->points().size(), 3);
    // The laser has moved by now, so the first set can no longer be changed by undo.
    EXPECT_FALSE(command()->canUndoLastStep());

    measure({0, 0, 0});
    // Cancelling asks first, and this answer keeps the command with its three fixed points and the
    // new one.
    designer.answer = PopupResult::Secondary;
    command()->cancel();
    EXPECT_EQ(reposition()->points().size(), 4) << "it goes on";
    designer.answer = PopupResult::Primary;
    command()->cancel();
    EXPECT_EQ(running(), "none");
    // Cancelling takes away all readings of this command, those of the refused set included, and
    // leaves the ones of the lines.
    EXPECT_EQ(page().rawMeasurements.size(), readings);
    EXPECT_EQ(page().capturedPoints.size(), marks);
}
