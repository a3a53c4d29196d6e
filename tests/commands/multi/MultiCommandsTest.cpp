/*
 * Tests the commands that work on a set of chosen elements: selecting, grouping, turning into
 * notes, erasing, moving, rotating, offsetting and pasting. A set is chosen by a band or by taps,
 * and the next command started takes it over from the selecting one. Taps and drags go straight to
 * the current command, and the page and the set are read back as text with rounded coordinates.
 * After a change, expectOneStep checks that a single undo and redo cover it.
 */
#include "core/ExpectPoint.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/SeamLineElement.h"
#include "model/elements/TextElement.h"
#include "render/DisplayList.h"
#include "session/OpenJob.h"

#include <QTest>

using namespace vardel;

namespace {

// Rounds to two decimals, so 4.9249 gives "4.92". Adding 0.0 turns a negative zero into a plain
// one; otherwise -0.001 would read "-0" and fail to match "0".
QString text(Point point)
{
    const auto number = [](double value) { return QString::number(std::round(value * 100) / 100 + 0.0); };
    return number(point.x) + "," + number(point.y);
}

// Writes elements in list order, two spaces apart, and leaves out deleted ones. Drop-ins stand in
// square brackets and other elements with members in braces, and their members are written the
// same way, so nesting shows.
QString text(const ElementList &elements)
{
    QStringList texts;
    for (const ElementPtr &element : elements) {
        if (element->isDeleted)
            continue;
        if (const ElementList *members = element->elements())
            texts << (element->type() == ElementType::DropIn ? "[" : "{") + text(*members)
                    + (element->type() == ElementType::DropIn ? "]" : "}");
        else if (const auto *label = as<TextElement>(element))
            texts << label->text + " " + text(element->start());
        else
            texts << text(element->start()) + "-" + text(element->end());
    }
    return texts.join("  ");
}

ElementPtr line(Point start, Point end)
{
    return std::make_shared<LineElement>(start, end);
}

// Takes width and height, not the opposite corner. The sides run bottom, right, top, left, each
// starting where the last one ended, so index 2 is the top.
ElementList rectangle(float left, float bottom, float width, float height)
{
    const Point a{left, bottom}, b{left + width, bottom}, c{left + width, bottom + height},
        d{left, bottom + height};
    return {line(a, b), line(b, c), line(c, d), line(d, a)};
}

// Answers a page and, as the real page does, shows it.
class ChoosingDesigner final : public Designer
{
public:
    explicit ChoosingDesigner(OpenJob &open)
        : _open(open)
    {
    }
    // Answers without waiting. A null answer gives an empty list, as when the user chooses no
    // page.
    QCoro::Task<DrawingList> selectDrawings(DrawingSelectArgs) override
    {
        if (answer)
            _open.job().showDrawing(answer);
        co_return answer ? DrawingList{answer} : DrawingList();
    }
    std::shared_ptr<DrawingContext> answer;

private:
    OpenJob &_open;
};

class MultiCommandsTest : public testing::Test
{
protected:
    // The tests act on the page that is shown, so a blank one is made and shown before they start.
    MultiCommandsTest() { open.job().showDrawing(open.job().createBlankDrawing()); }

    // Puts elements on the page without a command, so undo doesn't reach them. The page is told
    // once, after the last one is in.
    void add(const ElementList &elements)
    {
        for (const ElementPtr &element : elements)
            open.page().entity.addElement(element);
        open.page().entity.finalizeForRendering();
        open.page().geometryChanged();
    }
    DesignCommand &command() const { return *open.session->commands.current(); }
    // The page has to be adorned before a tap can find an element or corner, so this waits for it.
    // The assertion ends only the helper, not the test.
    void tap(Point point)
    {
        ASSERT_TRUE(QTest::qWaitFor([this] { return open.page().isAdorned(); }));
        command().onPagePointClicked(point);
    }
    void drag(Point from, Point to)
    {
        // Keeps the command alive and sends all events to the same one, even if the drag makes
        // another command current.
        const auto self = command().shared_from_this();
        self->onPointerDown(from, nullptr);
        self->onPointerMove({(from.x + to.x) / 2, (from.y + to.y) / 2}, {});
        self->onPointerMove(to, {});
        self->onPointerUp(to, {});
    }
    // Starts a new selection, which replaces what was chosen before.
    void select(Point from, Point to)
    {
        open.start("MultiSelectCommand");
        drag(from, to);
    }
    QString shown() const { return text(open.page().entity.elements); }
    QString chosen() const
    {
        ElementList elements;
        for (const DesignElementWrapper &entry : command().selectedElements())
            elements.push_back(entry.element);
        return text(elements);
    }
    // That one undo brings back what was there, and redo what was done.
    void expectOneStep(const QString &before)
    {
        // Ends with the change redone, so a test can carry on from it.
        const QString after = shown();
        open.page().undoRedo.undo();
        EXPECT_EQ(shown(), before);
        open.page().undoRedo.redo();
        EXPECT_EQ(shown(), after);
    }

    OpenJob open;
};

} // namespace

// Covers how a set is built: a band replaces it, a tap adds an element or takes it out again, and
// a cancelled band gives back the earlier set.
TEST_F(MultiCommandsTest, TapsAndBandsChooseElements)
{
    const ElementList lines{line({0, 0}, {10, 0}), line({0, 10}, {10, 10}), line({0, 20}, {30, 20})};
    add(lines);
    const QString first = "0,0-10,0", second = "0,10-10,10", third = "0,20-30,20";

    select({10, 10}, {0, 0}); // lines on its border count, in either direction
    EXPECT_EQ(chosen(), first + "  " + second);
    // The second line is chosen, so the tap removes it; the next tap adds the third.
    tap({5, 10});
    tap({20, 20});
    EXPECT_EQ(chosen(), first + "  " + third);

    command().onPointerDown({-5, -5}, nullptr);
    command().onPointerMove({40, 40}, {});
    EXPECT_EQ(command().selectedElements().size(), 3);
    DisplayList list;
    command().preview(list);
    // One filled area, the band itself.
    EXPECT_EQ(list.fills.size(), 1u);
    command().onPointerMove({20, 15}, {});
    EXPECT_EQ(chosen(), first + "  " + second) << "the band has become smaller";
    command().onPointerCancel();
    EXPECT_EQ(chosen(), first + "  " + third) << "a second finger takes the drag back";

    // One line is erased and another has an edge style that is switched off, so a band around
    // everything finds only the third.
    lines[0]->isDeleted = true;
    lines[1]->edgeStyle = 3;
    open.settings.designerTemplate.toggleEdgeStyleShowing(3);
    drag({-5, -5}, {40, 40});
    EXPECT_EQ(chosen(), third) << "what cannot be seen is not chosen";

    command().setSetting("singleSelectMode", true);
    EXPECT_FALSE(command().isPointerInteractionEnabled());
    EXPECT_EQ(open.designer.hintText, textOf("MultiSelectCommand_Hint2"));
}

// Started with nothing chosen, these commands give way to the selecting one.
TEST_F(MultiCommandsTest, WithoutASetTheUserChoosesOne)
{
    for (const char *type : {"MultiMoveCommand", "MultiEraseCommand"}) {
        open.start(type);
        EXPECT_EQ(command().type(), "MultiSelectCommand") << type;
        open.session->commands.cancelCommand();
    }
}

TEST_F(MultiCommandsTest, GroupsAreTakenApartWithoutWhatWasErased)
{
    add(rectangle(0, 0, 100, 60));
    const QString sides = shown();
    select({-5, -5}, {105, 65});
    open.start("MultiGroupCommand");
    EXPECT_EQ(shown(), "[" + sides + "]");
    EXPECT_EQ(command().type(), "MultiSelectCommand");
    EXPECT_EQ(chosen(), shown());
    // Held on its own, because the test changes a member of the group later, when the selection
    // may be another.
    const ElementPtr group = command().selectedElements().first().element;
    EXPECT_TRUE(samePoint(group->origin(), {50, 30}));
    expectOneStep(sides);
    // The group is already the chosen set, and grouping it again must not wrap it in a second one.
    open.start("MultiGroupCommand"); // a double tap
    EXPECT_EQ(shown(), "[" + sides + "]");
    EXPECT_EQ(chosen(), shown());

    // Erases the top side inside the group, so ungrouping has to yield three sides.
    group->elements()->at(2)->isDeleted = true;
    const QString three = "0,0-100,0  100,0-100,60  0,60-0,0";
    open.start("MultiUngroupCommand");
    EXPECT_EQ(shown(), three);
    EXPECT_EQ(chosen(), three);
    expectOneStep("[" + three + "]");

    open.page().undoRedo.undo();
    open.page().undoRedo.undo();
    // All four sides are back, including the one erased inside the group: undoing the grouping
    // returns to the page before it.
    EXPECT_EQ(shown(), sides);
    open.start("MultiMoveCommand"); // what was chosen is gone
    EXPECT_EQ(command().type(), "MultiSelectCommand");
}

// The same command works both ways: loose lines become a note, a note chosen alone is taken apart,
// and a note chosen along with other lines becomes part of a new one.
TEST_F(MultiCommandsTest, NotesAreMadeTakenApartAndErased)
{
    add({line({10, 10}, {20, 10}), line({10, 20}, {20, 20})});
    const QString lines = shown();
    select({0, 0}, {30, 30});
    open.start("MultiConvertToReferenceNoteCommand");
    EXPECT_EQ(shown(), "{" + lines + "}");
    EXPECT_EQ(chosen(), "");
    expectOneStep(lines);
    tap({15, 10});
    EXPECT_EQ(chosen(), "") << "a note is not chosen by a tap";

    add({line({100, 10}, {120, 10})});
    // A band does choose a note, unlike the tap above.
    select({0, 0}, {130, 30});
    open.start("MultiConvertToReferenceNoteCommand");
    EXPECT_EQ(shown(), "{{" + lines + "}  100,10-120,10}");
    open.page().undoRedo.undo();

    select({0, 0}, {30, 30});
    open.start("MultiConvertToReferenceNoteCommand");
    // The freed lines come at the end of the page, behind the line that was there before.
    EXPECT_EQ(shown(), "100,10-120,10  " + lines);
    expectOneStep("{" + lines + "}  100,10-120,10");

    select({0, 0}, {30, 30});
    open.start("MultiEraseCommand");
    EXPECT_EQ(shown(), "100,10-120,10");
    expectOneStep("100,10-120,10  " + lines);
}

TEST_F(MultiCommandsTest, ASetIsMovedByADragWhenItEnds)
{
    add({line({10, 10}, {20, 10}), line({10, 30}, {20, 30})});
    const QString before = shown();
    select({0, 0}, {30, 20});
    open.start("MultiMoveCommand");
    command().onPointerDown({50, 50}, nullptr);
    command().onPointerMove({55, 53}, {});
    // During the drag only the preview moves; the page changes when the pointer is lifted.
    EXPECT_EQ(shown(), before);
    DisplayList list;
    command().preview(list);
    ASSERT_EQ(list.lines.size(), 1u);
    // The line started at 10,10 and the drag has gone 5 to the right and 3 up: 15,13.
    EXPECT_TRUE(samePoint(list.lines[0].start, {15, 13}));
    command().onPointerCancel();
    command().onPointerMove({80, 80}, {}); // the mouse goes on
    command().onPointerUp({80, 80}, {});
    EXPECT_EQ(shown(), before);
    EXPECT_FALSE(open.page().undoRedo.canUndo());

    drag({50, 50}, {55, 53});
    drag({0, 0}, {1, 0}); // the set stays chosen
    // The two drags add up: 5 + 1 across and 3 + 0 up take 10,10 to 16,13. Each is an undo step of
    // its own, so one is undone before the other is checked.
    EXPECT_EQ(shown(), "16,13-26,13  10,30-20,30");
    open.page().undoRedo.undo();
    expectOneStep(before);
}

// The first tap takes a corner of the set and the second a corner outside it; the set moves by the
// difference. Taps need only be near a corner.
TEST_F(MultiCommandsTest, ASetIsMovedPointToPoint)
{
    add(rectangle(0, 0, 100, 60));
    const auto sink = std::make_shared<DropInElement>();
    *sink->elements() = rectangle(30, 20, 40, 20);
    // Follows once the sides are in, since the drop-in is completed from its members.
    sink->finalizeDropInCreation();
    add({sink});
    const QString before = shown();

    open.start("MultiSelectCommand");
    tap({31, 30});
    EXPECT_EQ(chosen(), text({sink}));
    open.start("MultiMoveCommand");
    command().setSetting("multiMoveMode", true);
    // Nearest is a corner of the rectangle, which isn't in the set, so the first tap is refused.
    tap({1, 1});
    EXPECT_EQ(open.designer.popups.takeLast(), "Move: " + textOf("MultiMoveCommand_Error"));
    tap({31, 21});
    // Nearest is the sink's own corner at 70,40, which can't be the target. The corner taken first
    // is kept, so the next tap completes the move.
    tap({69, 39});
    EXPECT_EQ(open.designer.popups.takeLast(), "Move: " + textOf("MultiMoveCommand_Error1"));
    EXPECT_TRUE(command().canUndoLastStep());
    tap({1, -1});
    // From 30,20 to 0,0, so the whole sink shifts by -30,-20.
    EXPECT_EQ(text({sink}), "[0,0-40,0  40,0-40,20  40,20-0,20  0,20-0,0]");

    // Where corners meet, each tap means the one that is asked for.
    tap({0, 0});
    // Near the rectangle's corner at 0,60. The tap before took the sink's corner, though one of
    // the rectangle lies on the same spot, so the sink goes up by 60.
    tap({0, 59});
    EXPECT_EQ(text({sink}), "[0,60-40,60  40,60-40,80  40,80-0,80  0,80-0,60]");
    open.page().undoRedo.undo();
    command().setSetting("multiMoveMode", false);
    open.page().undoRedo.undo();
    EXPECT_EQ(shown(), before);
}

// Each angle typed is measured from how the set lay when the command began and not added to the
// last one. All angles of one command make one undo step.
TEST_F(MultiCommandsTest, AnAngleTurnsTheSetFromHowItLay)
{
    add({std::make_shared<ArcElement>(Point{0, 0}, 50, 0, float(geometry::kPiOver2))});
    add(rectangle(100, 0, 100, 60));
    const QString before = shown();
    const auto turn
        = [this](double degrees) { command().setSetting("angle", float(degrees * geometry::kToRadians)); };
    select({-1, -1}, {51, 51});
    open.start("MultiRotateCommand");
    turn(4);
    // Gives 45 degrees and not 49, and 0 returns to the start.
    turn(45);
    EXPECT_NE(shown(), before);
    turn(0);
    EXPECT_EQ(shown(), before);
    turn(90);
    expectOneStep(before); // all that was typed
    const QString turned = shown();

    select({99, -1}, {201, 61});
    open.start("MultiRotateCommand");
    turn(90); // the same angle as before
    open.start("DrawLineCommand"); // what was seen stays
    // The rectangle turns about its middle, 150,30: the corner 100,0 lies -50,-30 from it, which a
    // quarter turn makes 30,-50, so it lands at 180,-20.
    EXPECT_TRUE(shown().endsWith("180,-20-180,80  180,80-120,80  120,80-120,-20  120,-20-180,-20"))
        << shown().toStdString();
    expectOneStep(turned);
}

// The lines lean by about 1.1 degrees to opposite sides. Making them parallel takes a turn of
// about 2.3 degrees, or nearly half a turn the other way, and the short one is expected.
TEST_F(MultiCommandsTest, ASetTurnsTheShortWayToAnEdge)
{
    add({line({0, 0}, {2, 100}), line({52, 0}, {50, 100})});
    const QString before = shown();
    select({-1, -1}, {10, 101});
    open.start("MultiRotateToEdgeCommand");
    // Not an edge of the set, so it is refused as the first pick; the second tap at 1,50 is
    // refused because the target must lie outside the set.
    tap({51, 50});
    EXPECT_EQ(open.designer.popups.takeLast(), "Rotate to edge: " + textOf("MultiRotateToEdgeCommand_Error"));
    tap({1, 50});
    tap({1, 50});
    EXPECT_EQ(
        open.designer.popups.takeLast(), "Rotate to edge: " + textOf("MultiRotateToEdgeCommand_Error1"));
    tap({51, 50});
    EXPECT_EQ(shown(), "2,0-0,100  52,0-50,100");
    EXPECT_EQ(command().type(), "MultiSelectCommand");
    EXPECT_EQ(chosen(), "2,0-0,100");
    expectOneStep(before);
}

// A level side can be made upright by a quarter turn either way, but only one brings it next to
// the target. The lean makes now one and now the other turn slightly shorter, which must not
// decide.
TEST_F(MultiCommandsTest, OfBothQuarterTurnsOneBringsTheEdgesTogether)
{
    const ElementList set = rectangle(90, 40, 20, 20);
    // Refers to the top side in the local list. The command turns this very element, so its
    // position can be read from here afterwards.
    const ElementPtr &back = set[2];
    add(set);
    for (const float left : {0.f, 180.f})
        for (const float lean : {-2.f, 2.f, -1.f, 1.f}) {
            const ElementPtr edge = line({left + 10 - lean, 0}, {left + 10 + lean, 100});
            const auto seam = std::make_shared<SeamLineElement>();
            seam->elements()->push_back(edge);
            // Half of the cases use a seam line as the target, whose edge is a member and not the
            // element itself.
            add({std::abs(lean) == 1 ? seam : edge});
            select({85, 35}, {115, 65});
            open.start("MultiRotateToEdgeCommand");
            tap({100, 60});
            tap({left + 10, 50});
            // The square is centred on 100,50 with half a side of 10, so the picked side ends at
            // 90 beside the left target and at 110 beside the right one.
            EXPECT_NEAR(back->mid().x, left < 90 ? 90 : 110, 0.1) << lean;
            open.page().undoRedo.undo();
            // Takes away this round's target, so the next round has only its own.
            open.page().entity.elements.back()->isDeleted = true;
        }
}

// The tap is compared with the middle of the set, and the larger distance decides the direction.
// The cases build on one another and go left, down, right and up, back to the start.
TEST_F(MultiCommandsTest, ASetIsOffsetTowardTheTappedSide)
{
    add({line({0, 0}, {10, 0}), line({0, 10}, {10, 10})});
    select({-1, -1}, {11, 11});
    open.start("MultiOffsetCommand");
    EXPECT_TRUE(samePoint(command().visualAidInfo()->point, {5, 5}));
    const struct {
        Point tap;
        const char *first;
    } cases[]
        = {{{-9, 6}, "-5.08,0-4.92,0"},
           {{0, -90}, "-5.08,-5.08-4.92,-5.08"},
           {{90, 0}, "0,-5.08-10,-5.08"},
           {{5, 90}, "0,0-10,0"}};
    for (const auto &[point, first] : cases) {
        tap(point);
        EXPECT_EQ(shown().section("  ", 0, 0), first);
    }
    // Changing the offset must not touch moves already made: undo takes back the last one by 5.08
    // and not by 0.
    command().setSetting("offset", 0.f);
    open.page().undoRedo.undo();
    EXPECT_EQ(shown(), "0,-5.08-10,-5.08  0,4.92-10,4.92") << "by the offset as it was";
    // An offset of zero is refused with a message and the set stays.
    tap({5, 90});
    EXPECT_EQ(open.designer.popups.takeLast(), "Offset: " + textOf("Command_Error_InvalidOffset"));
    EXPECT_EQ(shown(), "0,-5.08-10,-5.08  0,4.92-10,4.92");
}

TEST_F(MultiCommandsTest, CopiesArePastedOnThePageAndMoved)
{
    add({line({10, 10}, {20, 10}), line({10, 20}, {20, 20})});
    const QString lines = shown();
    select({0, 0}, {50, 50});
    open.start("MultiPasteToPageCommand");
    tap({115, 115});
    EXPECT_EQ(command().type(), "MultiMoveCommand");
    // The middle of the set, 15,15, lands on the tapped point, so the copies lie 100 further in
    // both directions.
    EXPECT_EQ(chosen(), "110,110-120,110  110,120-120,120");
    EXPECT_EQ(shown(), lines + "  " + chosen());
    expectOneStep(lines);
    open.page().undoRedo.undo();

    const auto label = std::make_shared<TextElement>();
    label->text = "A";
    label->setStart({15, 15});
    label->setWidthHeight(5, 5);
    add({label, line({0, 90}, {50, 90})}); // the line was drawn from an axis
    select({1, 1}, {80, 80});
    open.start("MultiPasteToPageCommand");
    tap({115, 115});
    // The same tap leaves the copies at the coordinates of the originals this time, with the label
    // among them and without the line at 90, which the band did not reach.
    EXPECT_EQ(chosen(), lines + "  A 15,15") << "all of them, on the originals";
}

// Pasting to a different page asks the designer for it and shows it, so afterwards the current
// page is the second one and the first has to be unchanged.
TEST_F(MultiCommandsTest, CopiesArePastedOnAnotherPage)
{
    add({line({10, 10}, {20, 10}), line({10, 20}, {20, 20})});
    const QString lines = shown();
    const auto first = open.job().drawing(), second = open.job().createBlankDrawing();
    ChoosingDesigner designer(open);
    open.session->attach(&designer);
    select({0, 0}, {50, 50});
    open.start("MultiPasteToPageCommand");
    command().setSetting("pasteHereMode", false);

    command().executeCommand(true); // no page is chosen
    // Lets the unanswered choice run its course; the paste command must still be there for another
    // try.
    QCoreApplication::processEvents();
    EXPECT_EQ(command().type(), "MultiPasteToPageCommand");

    designer.answer = second;
    command().executeCommand(true);
    ASSERT_TRUE(QTest::qWaitFor([&] { return command().type() == "MultiMoveCommand"; }));
    EXPECT_EQ(open.job().drawing(), second);
    // The set's lower left corner, 10,10, goes to 0,0.
    EXPECT_EQ(shown(), "0,0-10,0  0,10-10,10") << "from the origin";
    EXPECT_EQ(chosen(), shown());
    expectOneStep("");
    EXPECT_EQ(text(first->entity.elements), lines);
    // The paste belongs to the history of the page that received it.
    EXPECT_FALSE(first->undoRedo.canUndo());
    // The local designer is destroyed before the fixture's session, so the session gets its own
    // one back first.
    open.session->attach(&open.designer);
}
