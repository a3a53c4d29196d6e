/*
 * Drives a templating command with pointer positions and checks what it selects. A small subclass
 * sends a hit request to onHitRequest(), and the callback that answers writes down what was hit,
 * so a test can compare plain strings. The fixture opens a job whose page holds a line from 0 to
 * 100 and a reference point at (50, 5), and starts the command by its name. Tests that change the
 * page have to report the new geometry and wait for the session's work to end before they ask for
 * crossings or pieces.
 */
#include "session/TemplatingCommand.h"

#include "OpenJob.h"
#include "model/elements/LineElement.h"

#include <QTest>

using namespace vardel;

namespace {

using Input = DesignCommandInputTypes;

// Says what was selected under the pointer.
class Pointer : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;

    // Returns what the callbacks said about one position. The answer is reset first, because a
    // request that hits nothing calls none of them and would otherwise repeat the previous answer.
    std::string point(Input input, Point at)
    {
        heard = "nothing";
        HitRequest request;
        request.pagePoint = at;
        request.elementTypes = filter::kAny;
        request.inputType = input;
        request.hitTolerance = 10;
        onHitRequest(request);
        return heard;
    }
    void onPagePointSelected(Point, const HitRequest &) override { heard = "page"; }
    void onElementSelected(const HitResult &hit, const HitRequest &) override { hear("element", hit); }
    void onElementPointSelected(const HitResult &hit, const HitRequest &) override { hear("point", hit); }
    void onSnapPointSelected(const HitResult &hit, const HitRequest &) override { hear("snap", hit); }
    void updateInputRequirementAndHint() override { ++hints; }
    bool isReadyToExecute() const override { return isReady; }

    std::string heard;
    int hints = 0;
    bool isReady = false;

private:
    // The position is added only when the hit carries a valid point. That is why a hit on a whole
    // element reads "element of Line", and one on its end "snap of Line at 100".
    void hear(const char *what, const HitResult &hit)
    {
        heard = std::string(what) + " of " + nameOf(hit.element->type());
        if (hit.point.isValid())
            heard += " at " + std::to_string(std::lround(hit.point.x));
    }
};

// The fixture hands this table to OpenJob, and through it start("Pointer") finds the class.
constexpr CommandRow kPointer[] = {commandRow<Pointer>("Pointer", CommandGroup::Draw, "")};

class TemplatingCommandTest : public testing::Test
{
protected:
    // The members are initialized before this body runs, so line and mark exist when they are
    // added to the page.
    TemplatingCommandTest()
    {
        open.job().showDrawing(open.job().createBlankDrawing());
        open.page().entity.addElement(line);
        open.page().entity.addElement(mark);
        open.page().entity.finalizeForRendering();
        pointer = std::static_pointer_cast<Pointer>(open.start("Pointer"));
    }

    OpenJob open{kPointer};
    const ElementPtr line = std::make_shared<LineElement>(Point{0, 0}, Point{100, 0});
    const ElementPtr mark = std::make_shared<ReferencePointElement>(Point{50, 5});
    std::shared_ptr<Pointer> pointer;
};

TEST_F(TemplatingCommandTest, TheInputWantedDecidesWhatIsSelected)
{
    // The tolerance is 10. (30, 40) is 40 away from the line and misses it. (25, 0) lies on the
    // line, but 25 from both its start and its middle, so no snap point is in reach. At (50, 4.5)
    // the reference point is 0.5 away, at (50, 1) the line is nearer.
    const struct {
        Input input;
        Point at;
        const char *expected;
    } cases[] = {
        {Input::Element, {30, 1}, "element of Line"},
        {Input::Element, {30, 40}, "nothing"},
        {Input::ElementOrPagePoint, {30, 1}, "element of Line"},
        {Input::ElementOrPagePoint, {30, 40}, "page"},
        {Input::PagePoint, {30, 0}, "page"}, // whatever lies there
        {Input::SnapPoint, {98, 1}, "snap of Line at 100"},
        {Input::SnapPoint, {25, 0}, "nothing"},
        {Input::PagePointOrSnapPoint, {25, 0}, "page"},
        {Input::ElementAndReferenceOnTop, {50, 4.5f}, "element of ReferencePoint"},
        {Input::ElementAndReferenceOnTop, {50, 1}, "element of Line"},
        {Input::ElementOrElementPoint, {30, 1}, "element of Line"},
    };
    for (const auto &[input, at, expected] : cases)
        EXPECT_EQ(pointer->point(input, at), expected) << int(input) << " at " << at.x << "," << at.y;

    // Once the line is selected, its points can be picked.
    pointer->selectionAddElement(line);
    pointer->lastSelected = line;
    EXPECT_EQ(pointer->point(Input::ElementOrSnapPointOnLastElement, {98, 1}), "point of Line at 100");
    EXPECT_EQ(pointer->point(Input::SnapPointOnLastElement, {2, 1}), "point of Line at 0");
}

TEST_F(TemplatingCommandTest, CrossingsAreSnapPoints)
{
    // The middle of this line is (30, -10), more than 10 away from (31, 1), and its ends are
    // farther still. A snap at 30 can therefore only be the crossing at (30, 0).
    const auto across = std::make_shared<LineElement>(Point{30, -40}, Point{30, 20});
    open.page().entity.addElement(across);
    open.page().geometryChanged();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    for (const Input input : {Input::SnapPoint, Input::PagePointOrSnapPoint})
        EXPECT_EQ(pointer->point(input, {31, 1}), "snap of Line at 30");
    EXPECT_EQ(pointer->point(Input::SnapPoint, {45, 1}), "snap of Line at 50") << "its middle is nearer";
    EXPECT_EQ(pointer->point(Input::ElementOnPointWithoutIntersections, {31, 1}), "nothing");
    // The crossing that was found still belongs to these two lines. It must not be offered once
    // they are deleted, even though geometryChanged() has not been called.
    across->isDeleted = line->isDeleted = true; // before the crossings are found anew
    EXPECT_EQ(pointer->point(Input::SnapPoint, {31, 1}), "nothing");
}

TEST_F(TemplatingCommandTest, ThePieceUnderAPointIsFound)
{
    // Four separate lines that enclose 100 x 60. The index wraps around, so that the last one
    // leads back to the first corner.
    const Points corners{{200, 0}, {200, 60}, {300, 60}, {300, 0}};
    for (size_t i = 0; i < 4; ++i) {
        const auto side = std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]);
        side->setEdgeStyle(4);
        open.page().entity.addElement(side);
    }
    open.page().geometryChanged();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    EXPECT_TRUE(pointer->findDrawingPolygonByPagePoint({250, 30}));
    EXPECT_FALSE(pointer->findDrawingPolygonByPagePoint({150, 30}));
    EXPECT_FALSE(pointer->findDrawingPolygonByPagePoint({}));
}

TEST_F(TemplatingCommandTest, HiddenAndDeletedElementsAreNotHit)
{
    // With no edge style showing, the line cannot be hit even at a position right on it.
    open.settings.designerTemplate.clearEdgeStyleShowing();
    EXPECT_EQ(pointer->point(Input::Element, {10, 0}), "nothing");
    EXPECT_EQ(pointer->point(Input::Element, {50, 4}), "element of ReferencePoint"); // has no edge style
    mark->isDeleted = true;
    EXPECT_EQ(pointer->point(Input::Element, {50, 4}), "nothing");
}

TEST_F(TemplatingCommandTest, SelectionFollowsTheInput)
{
    pointer->selectionAddElement(line);
    pointer->selectionAddElementPoint(line, ElementPointType::End, {100, 0});
    pointer->selectionAddPoint({7, 7}, false);
    pointer->selectionAddElement(mark);
    // Four additions make three updates of the hint; the bare point is the one that was added with
    // false.
    EXPECT_EQ(pointer->hints, 3);
    EXPECT_EQ(pointer->selectionElementsWithPointSelectionCount(), 3);
    EXPECT_EQ(pointer->selectionPointElementsList().size(), 2u); // not the bare page point
    EXPECT_TRUE(pointer->selectionLastEntryWasJustAnElement());

    // Entries are matched by uuid, not by address. The clone removes nothing until it gets the
    // uuid of the line, and then one entry goes, although the line is selected twice, as a whole
    // and by its end.
    const ElementPtr copy = line->clone();
    pointer->selectionRemoveElement(copy);
    EXPECT_EQ(pointer->selectedElements().size(), 4);
    copy->uuid = line->uuid;
    EXPECT_TRUE(pointer->isElementInList(copy.get()));
    pointer->selectionRemoveElement(copy);
    EXPECT_EQ(pointer->selectedElements().size(), 3);

    const int redraws = open.designer.redraws;
    // Clearing the selection of a command that is ready must not cause a redraw.
    pointer->isReady = true; // about to execute
    pointer->selectionClear(true);
    EXPECT_EQ(open.designer.redraws, redraws);
    EXPECT_FALSE(pointer->canRender());
}

TEST_F(TemplatingCommandTest, QuickActionsCarrySettings)
{
    pointer->setSetting("length", 2.5f);
    EXPECT_TRUE(pointer->hasValidInputValue("length"));
    // The action takes over the value of the moment, 2.5. Changing the setting afterwards leaves
    // the action alone, so it can bring 2.5 back.
    QuickAction action = pointer->createQuickAction();
    pointer->setAction(action, "length");
    pointer->setSetting("length", 0.0001f);
    EXPECT_FALSE(pointer->hasValidInputValue("length"));
    pointer->setSetting("length", action);
    EXPECT_EQ(pointer->getSetting<float>("length"), 2.5f);

    EXPECT_EQ(open.session->commands.createQuickAction(action)->type(), "Pointer");
    // An unknown id in a quick action leaves the running command in place, while start() with an
    // unknown name ends it.
    action.commandId = "GoneCommand";
    const auto running = open.session->commands.current();
    EXPECT_EQ(open.session->commands.createQuickAction(action), nullptr);
    EXPECT_EQ(open.session->commands.current(), running);
    EXPECT_EQ(open.start("GoneCommand"), nullptr);
    EXPECT_EQ(open.session->commands.current(), nullptr);
}

} // namespace
