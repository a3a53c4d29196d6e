/*
 * Feeds measured points to the running line command and compares the page and the command
 * afterwards with an expected string. The page keeps the finished lines and the marks, the command
 * keeps the points it still needs, and undo and redo have to move both together. The fixture shows
 * a self-levelled drawing before it starts the command, so a test begins with an empty page and
 * nothing measured.
 */
#include "commands/capture/CaptureLineCommand.h"

#include "session/OpenJob.h"

using namespace vardel;

namespace {

constexpr Point A{0, 0}, B{100, 0}, C{100, 80}, D{0, 80};

class CaptureLineTest : public testing::Test
{
protected:
    CaptureLineTest()
    {
        open.job().showDrawing(open.job().createSelfLeveledDrawing());
        open.start("CaptureLineCommand");
    }
    void useMode(CaptureLineMode mode) { command()->setSetting("captureLineMode", mode); }
    // Looked up anew on each call, since starting a command or showing another page can replace
    // the running one.
    std::shared_ptr<DesignCommand> command() { return open.session->commands.current(); }
    CommandUndoRedo &undoRedo() { return open.page().undoRedo; }

    // Rounding to whole units keeps small float errors out of the comparison. The result is an
    // integer, so -0.2 is written as 0 and not as -0.
    static std::string text(Point point)
    {
        return std::to_string(std::lround(point.x)) + "," + std::to_string(std::lround(point.y));
    }
    // The lines to be seen, then the marks of the page, then what the running command holds.
    std::string shown()
    {
        // With nothing drawn, marked or held this gives "| |", so the two bars tell a missing mark
        // from a missing held point.
        std::string result;
        for (const ElementPtr &line : open.page().entity.elements) {
            // A line that was taken back may stay in the list with its flag set, so the length of
            // the list says nothing about what is seen.
            if (!line->isDeleted)
                result += text(line->start()) + "-" + text(line->end()) + " ";
        }
        result += "|";
        for (const auto &mark : open.page().entity.capturedPoints)
            result += " " + text(mark->origin());
        result += " |";
        if (command())
            for (const auto &point : command()->asCapture()->capturePoints())
                result += " " + text(point->origin());
        return result;
    }

    OpenJob open;
};

TEST_F(CaptureLineTest, TwoPointsMakeALineAndTheNextOneStartsAtItsEnd)
{
    open.measure(A);
    EXPECT_EQ(shown(), "| 0,0 | 0,0");
    open.measure(B);
    // B is marked twice, as the end of this line and as the start of the next one, which the
    // command now holds.
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 100,0 | 100,0");
    open.measure(C);
    EXPECT_EQ(shown(), "0,0-100,0 100,0-100,80 | 0,0 100,0 100,0 100,80 100,80 | 100,80");
}

TEST_F(CaptureLineTest, UndoTakesBackALineWithTheFirstPointOfTheNext)
{
    open.measure(A);
    open.measure(B);
    open.measure(C);
    ASSERT_TRUE(undoRedo().undo());
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 100,0 | 100,0");
    ASSERT_TRUE(undoRedo().undo());
    EXPECT_EQ(shown(), "| 0,0 | 0,0");
    ASSERT_TRUE(undoRedo().undo());
    EXPECT_EQ(shown(), "| |");
    // Three measurements made three steps, so a fourth undo finds nothing.
    EXPECT_FALSE(undoRedo().undo());

    ASSERT_TRUE(undoRedo().redo());
    EXPECT_EQ(shown(), "| 0,0 | 0,0");
    ASSERT_TRUE(undoRedo().redo());
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 100,0 | 100,0");
    open.measure(D); // goes on from where redo left it
    EXPECT_EQ(shown(), "0,0-100,0 100,0-0,80 | 0,0 100,0 100,0 0,80 0,80 | 0,80");
    // The line to C was undone and not redone; measuring D drops it from the history.
    EXPECT_FALSE(undoRedo().canRedo());
}

TEST_F(CaptureLineTest, MarksTurnWithThePageAlsoWhenAllIsRedone)
{
    open.measure(A);
    open.measure(B);
    open.start("RotatePageCommand");
    command()->setSetting("rotatePage", 90.f);
    command()->executeCommand(false);
    const std::string turned = shown();
    EXPECT_EQ(turned.find("100,0"), std::string::npos) << turned;
    // Each loop runs until its call returns false, so the whole history goes back to the empty
    // page and forward again, the turn included.
    while (undoRedo().undo()) { }
    while (undoRedo().redo()) { }
    open.session->commands.cancelCommand();
    EXPECT_EQ(shown(), turned);
}

TEST_F(CaptureLineTest, InTwoPointModeNothingIsCarriedOver)
{
    useMode(CaptureLineMode::TwoPoint);
    for (Point point : {A, B, C})
        open.measure(point);
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 100,80 | 100,80");
    open.measure(D);
    // The second line is complete and holds nothing over, so undo has to give C back to the
    // command while its mark stays.
    EXPECT_EQ(shown(), "0,0-100,0 100,80-0,80 | 0,0 100,0 100,80 0,80 |");
    undoRedo().undo();
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 100,80 | 100,80");
}

TEST_F(CaptureLineTest, AutoFilletJoinsTheLineToThePreviousOne)
{
    useMode(CaptureLineMode::AutoFillet);
    for (Point point : {A, B, Point{120, 20}, Point{120, 80}})
        open.measure(point);
    // The first line lies on y = 0 and the second on x = 120, so they meet at 120,0: one end moves
    // from 100 to 120, the other from 20 to 0. The marks stay where they were measured.
    const std::string joined = "0,0-120,0 120,0-120,80 | 0,0 100,0 120,20 120,80 |";
    EXPECT_EQ(shown(), joined);
    undoRedo().undo();
    // Undoing the second line also gives the first one its measured end back.
    EXPECT_EQ(shown().substr(0, 10), "0,0-100,0 ");
    undoRedo().redo();
    EXPECT_EQ(shown().substr(0, 24), joined.substr(0, 24));
}

TEST_F(CaptureLineTest, AWallMayBeMeasuredTowardTheCornerOrAwayFromIt)
{
    useMode(CaptureLineMode::AutoFillet);
    // The end nearer to the corner is the one that moves. On the wall x = -10, the end at 5 goes
    // to 0 for the first corner, and the start at 80 goes to 85 for the next.
    for (Point point : {B, A, Point{-10, 80}, Point{-10, 5}, Point{90, 85}, Point{0, 85}})
        open.measure(point);
    EXPECT_EQ(shown().substr(0, 37), "100,0--10,0 -10,85--10,0 90,85--10,85");
}

TEST_F(CaptureLineTest, ParallelLinesAreNotJoined)
{
    useMode(CaptureLineMode::AutoFillet);
    // The second line rises by 1 over 100, so the two would meet only at x = -5000.
    for (Point point : {A, B, Point{0, 50}, Point{100, 51}})
        open.measure(point);
    EXPECT_EQ(shown().substr(0, 20), "0,0-100,0 0,50-100,5");
}

TEST_F(CaptureLineTest, AnotherModeStartsFromNothing)
{
    open.measure(A);
    open.measure(B);
    useMode(CaptureLineMode::TwoPoint);
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 |");

    // Every line command remembers the mode.
    open.userSettings.setContent(open.userSettings.content());
    open.start("CaptureLineCommand");
    EXPECT_EQ(
        std::static_pointer_cast<CaptureLineCommand>(command())->captureLineMode(),
        CaptureLineMode::TwoPoint);
}

TEST_F(CaptureLineTest, ANewElementStartsApart)
{
    open.measure(A);
    open.measure(B);
    open.start("CaptureLineCommand");
    // Starting the command again drops the carried point together with its second mark at 100,0.
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 |");
    open.measure(C);
    undoRedo().undo(); // only the point: the line before was finished
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 |");
    undoRedo().undo();
    undoRedo().redo(); // nor does it come back with that line
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 |");
}

TEST_F(CaptureLineTest, AQuickActionTakesTheUnfinishedPointAway)
{
    open.measure(A);
    open.measure(B);
    const QuickAction action = command()->createQuickAction();
    open.session->commands.createQuickAction(action);
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 |");
}

TEST_F(CaptureLineTest, ReadingsThatAreNoPoints)
{
    open.measure(A);
    // Kept to show later that a refused reading leaves the held point alone, not replaced by an
    // equal one.
    const QUuid marked = command()->asCapture()->capturePoints()[0]->uuid;
    command()->asCapture()->onRawMeasurement(Measurement::invalidMeasurement("E255"), {}, {});
    EXPECT_EQ(open.designer.sounds.last(), UxDesignerAudioType::InvalidCapture);
    EXPECT_EQ(open.page().entity.rawMeasurements.size(), 1u);

    RawMeasurement calibrating;
    calibrating.calibrating = true;
    calibrating.altitude = 40; // of a low bench
    open.page().entity.addRawMeasurement(calibrating);
    open.measure(B, 190, HardwareType::Pelmar); // turned over since then
    EXPECT_EQ(open.designer.popups.size(), 1);
    // The refused reading is still stored beside A and the calibrating one, whereas the invalid
    // one before it was not.
    EXPECT_EQ(open.page().entity.rawMeasurements.size(), 3u);
    EXPECT_EQ(command()->asCapture()->capturePoints()[0]->uuid, marked);
    open.measure(B, 140, HardwareType::Pelmar); // high on the wall
    EXPECT_EQ(shown().substr(0, 9), "0,0-100,0");

    open.job().showDrawing(open.job().createBlankDrawing()); // drawn by hand
    open.measure(A);
    EXPECT_EQ(shown(), "| |");
}

TEST_F(CaptureLineTest, ReopenedWithItsTwoPointsAndNoMore)
{
    open.measure(A);
    open.measure(B);
    open.reopen();
    ASSERT_EQ(open.job().drawings().size(), 1u);
    open.job().showDrawing(open.job().drawings().front());
    EXPECT_EQ(shown(), "0,0-100,0 | 0,0 100,0 |");
    // Two readings were taken although three marks were seen, as the carried point is no reading
    // of its own.
    EXPECT_EQ(open.page().entity.rawMeasurements.size(), 2u);
}

TEST_F(CaptureLineTest, AnotherPageGetsTheToolAndTheOldOneLosesTheUnfinishedPoint)
{
    open.measure(A);
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    EXPECT_EQ(command()->type(), "CaptureLineCommand");
    // The tool goes along to the new page, but the point measured on the old one does not.
    EXPECT_EQ(shown(), "| |");
    open.reopen();
    EXPECT_TRUE(open.job().drawings().front()->entity.capturedPoints.empty());
}

} // namespace
