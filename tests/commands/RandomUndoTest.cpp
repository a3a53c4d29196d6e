/*
 * Lets a seeded random hand start, tap, drag, undo and redo commands on a drawn page, and compares
 * the page after each step with what it was when the same command was last on the undo stack. The
 * hand's act changes the page, and its check records a state on the first visit and compares on
 * later ones. The test makes a new hand for each seed and gathers which commands were executed and
 * undone, until time is up.
 */
#include "session/OpenJob.h"
#include "support/Option.h"

#include "commands/base/SeamCourse.h"
#include "commands/page/CombinePagesCommand.h"
#include "core/JsonText.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "model/elements/TextElement.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTest>
#include <random>
#include <set>

using namespace vardel;

namespace {

// Commands that a random hand cannot bring to an end, and why.
const std::set<std::string> kOutOfReach
    = {"DropInAddCommand", // needs a stored drop-in
       "CaptureProjectionCommand", // the page is calibrated
       "CaptureRepositionLaserCommand", // three points would have to be measured twice
       "MultiSelectCommand", // only chooses what the next one works on
       "MeasureSingleLineCommand", // these three change nothing
       "MeasurePointToPointCommand",
       "MeasureParallelLinesCommand"};

// Does on a page whatever comes to its mind, and looks whether undo and redo bring back what was there.
class RandomHand
{
public:
    explicit RandomHand(unsigned seed)
        : _random(seed)
    {
        open.job().edgeStyleSet = std::make_shared<EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
        open.job().showDrawing(open.job().createSelfLeveledDrawing());
        open.designer.edgeStyleChoice = EdgeStyleChoice({{2, 4}, {4, 2}}, true);
        drawSomething();
        _other->entity.addElement(std::make_shared<LineElement>(Point{5, 5}, Point{55, 25}));
    }

    // Checks after each single act and stops at the first failure, so that later acts don't pile
    // further differences on it.
    void run(int steps)
    {
        for (int i = 0; i < steps && !testing::Test::HasFailure(); ++i) {
            act();
            check();
        }
    }

    // The test reads both after a run. It also fills undone beforehand, and start() then prefers
    // commands that are not in it.
    std::set<std::string> executed, undone;

private:
    // Gives 0 to count - 1. The count must not be 0, so callers look for empty lists first.
    int pick(int count) { return int(_random() % unsigned(count)); }
    bool oneIn(int count) { return pick(count) == 0; }

    // Puts the elements straight into the page, not through commands, so they are the ground that
    // undoing everything leads back to.
    void drawSomething()
    {
        DrawingEntity &page = open.page().entity;
        const auto addBox = [](auto add, float left, float bottom, float width, float height, int style) {
            const Point corners[]
                = {{left, bottom},
                   {left + width, bottom},
                   {left + width, bottom + height},
                   {left, bottom + height}};
            // The modulo closes the box: the fourth line runs from corner 3 back to corner 0.
            for (int i = 0; i < 4; ++i) {
                const auto line = std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]);
                line->edgeStyle = style;
                line->finalizeGeometry();
                add(line);
            }
        };
        const auto toPage = [&](const ElementPtr &element) { page.addElement(element); };
        addBox(toPage, 0, 0, 200, 60, 2);
        addBox(toPage, 0, 100, 100, 60, 2);
        const auto sink = std::make_shared<DropInElement>();
        // These four lines go into the drop-in's own list instead of the page, and must be there
        // before its creation is finalized.
        addBox([&](const ElementPtr &line) { sink->elements()->push_back(line); }, 130, 15, 50, 30, 2);
        sink->finalizeDropInCreation();
        toPage(sink);
        const auto circle = std::make_shared<EllipseElement>(Point{40, 30}, 10);
        circle->createArcElements();
        toPage(circle);
        // Runs through the middle of the second box, from its lower edge at y = 100 to its upper
        // edge at 160.
        toPage(makeStraightSeam({50, 100}, {50, 160}, open.job().edgeStyleSet->getSeamEdgeStyle().styleId));
        const auto text = std::make_shared<TextElement>();
        text->text = "Kitchen";
        text->setStart({20, 50});
        toPage(text);
        page.finalizeForRendering();
        open.page().save();
        open.page().geometryChanged();
    }

    // At, beside or far from what is drawn.
    Point somewhere()
    {
        const ElementList live = liveElements();
        // The free points lie at x from -30 to 229 and y from -20 to 179, so some miss the
        // drawing, which spans 0 to 200 and 0 to 160.
        if (live.empty() || oneIn(6))
            return {float(pick(260) - 30), float(pick(200) - 20)};
        const ElementPtr element = live[std::size_t(pick(int(live.size())))];
        Points points = element->snapPoints();
        // Adds the points of the children, so that lines inside a drop-in are hit as well.
        if (const ElementList *children = element->elements())
            for (const ElementPtr &child : *children)
                points.insert(points.end(), child->snapPoints().begin(), child->snapPoints().end());
        if (points.empty())
            return element->boundingBox().center();
        const Point point = points[std::size_t(pick(int(points.size())))];
        // Half of the points are exact, the others off by up to 4 in each direction.
        return oneIn(2) ? point : point.moved(float(pick(9) - 4), float(pick(9) - 4));
    }

    ElementList liveElements() const
    {
        ElementList live;
        for (const ElementPtr &element : open.page().entity.elements)
            if (!element->isDeleted)
                live.push_back(element);
        return live;
    }

    void act()
    {
        const auto command = open.session->commands.current();
        CommandUndoRedo &history = open.page().undoRedo;
        // Of 24 equally likely numbers, 7 to 23 reach the default case. There a capture command is
        // given a measured point for 7 to 17 and a tap for 18 to 23, while another command is
        // hovered for 7 to 11 and tapped for 12 to 23.
        switch (const int action = pick(24)) {
        case 0:
        case 1:
            start();
            break;
        case 2:
            history.undo();
            break;
        case 3:
            history.redo();
            break;
        case 4:
            if (command)
                oneIn(2) && command->canUndoLastStep() ? command->undoLastStep() : changeSetting(*command);
            break;
        case 5:
            if (command)
                command->enableDoneButton() ? command->done() : command->cancel();
            break;
        case 6:
            if (command && command->isPointerInteractionEnabled())
                drag(*command);
            break;
        default:
            if (!command)
                start();
            else if (command->asCapture() && action < 18)
                open.measure(somewhere());
            else if (action < 12)
                hover(*command);
            else
                tap(*command);
        }
        // Lets queued events run, some of which may queue more, before waiting for the session.
        // The state must not be read while work is still going on.
        for (int i = 0; i < 3; ++i)
            QCoreApplication::processEvents();
        EXPECT_TRUE(QTest::qWaitFor([this] { return !open.session->isBusy(); }, 60000));
        // In the other cases the next act may come before the page is adorned, as with a quick
        // user.
        if (oneIn(4)) { // a user who waits until the edges are there
            EXPECT_TRUE(QTest::qWaitFor([this] { return open.page().isAdorned(); }, 6000));
        }
    }

    void start()
    {
        const auto running = open.session->commands.current();
        const bool hasSet = running && running->row().group == CommandGroup::Multi
            && !running->selectedElements().isEmpty();
        if (!hasSet && oneIn(4))
            return void(open.start("MultiSelectCommand")); // many commands need a set first
        // A chosen set is mostly used for a command of the Multi group, but one time in four any
        // command of the groups before Slab may follow. The comparison relies on the order of the
        // CommandGroup values.
        const bool worksOnSet = hasSet && !oneIn(4);
        std::vector<const CommandRow *> built;
        for (const CommandRow &row : commandTable())
            if (worksOnSet ? row.group == CommandGroup::Multi : row.group < CommandGroup::Slab)
                built.push_back(&row);
        const auto had = [this](const CommandRow *row) { return undone.contains(row->type); };
        // When all have been undone already the list stays whole, since erasing would leave
        // nothing to pick from.
        if (oneIn(2) && !std::ranges::all_of(built, had)) // those whose turn is still to come
            std::erase_if(built, had);
        const QString type = built[std::size_t(pick(int(built.size())))]->type;
        // Combining is called directly because it needs a second page to take in, and the wait
        // holds the hand until it has finished.
        if (type == CombinePagesCommand::kRow.type)
            QCoro::waitFor(CombinePagesCommand::combine(open.job().drawing(), {_other}, false, true));
        else
            open.start(type.toLatin1());
    }

    void changeSetting(DesignCommand &command)
    {
        const auto rows = command.row().settings();
        if (rows.empty())
            return;
        const SettingRow &row = rows[std::size_t(pick(int(rows.size())))];
        static constexpr float kLengths[] = {0, 0.5f, 2.54f, 5, 10, 30};
        // The type of the default value decides what is tried: a bool is flipped, an int becomes
        // 0, 1 or 2, and a number with decimals gets one of the lengths, 0 among them. Other types
        // keep their value.
        switch (row.byDefault.typeId()) {
        case QMetaType::Bool:
            return command.setSetting(row.key, !command.getSetting<bool>(row.key));
        case QMetaType::Int:
            return command.setSetting(row.key, pick(3));
        case QMetaType::Float:
        case QMetaType::Double:
            return command.setSetting(row.key, kLengths[pick(std::size(kLengths))]);
        default:
            return;
        }
    }

    void hover(DesignCommand &command)
    {
        // Moving the pointer may change a preview but not the elements, so the state before and
        // after must be equal.
        const auto before = state();
        command.onPointerMove(somewhere(), {});
        EXPECT_EQ(state(), before) << "a hover changed the page of " << command.type().toStdString();
    }

    void tap(DesignCommand &command)
    {
        // Holds the command until the call returns, as a tap may end it and others may let go of
        // it meanwhile.
        const auto self = command.shared_from_this();
        command.onPagePointClicked(somewhere());
    }

    void drag(DesignCommand &command)
    {
        const auto self = command.shared_from_this();
        command.onPointerDown(somewhere(), nullptr);
        // The times grow with each event: moves at 200, 400 and 600 ms, release at 800.
        for (int i = 0; i < 3; ++i)
            command.onPointerMove(somewhere(), std::chrono::milliseconds(200 * (i + 1)));
        command.onPointerUp(somewhere(), std::chrono::milliseconds(800));
    }

    // The page as it would be read again.
    std::vector<QByteArray> state() const
    {
        // Works on a copy, so the page keeps its deleted elements for undo. Once purged, an
        // element marked as deleted and one that was never added compare as equal.
        DrawingEntity copy = open.page().entity;
        copy.purgeDeletedOrBadElements();
        std::vector<QByteArray> texts = backup(copy.elements);
        // The backup covers the elements only, so the rotation is added as one more text.
        texts.push_back(QByteArray::number(copy.rotation));
        return texts;
    }

    void check()
    {
        // The last command done stands for the state. After A and B, undoing B puts A on top
        // again, and the page must match what was recorded for A; redoing B must bring back what
        // was recorded for B.
        const auto &done = open.page().undoRedo.undoCommands();
        for (const auto &command : open.page().undoRedo.redoCommands())
            if (!command->isPartial())
                undone.insert(command->type().toStdString());
        // A partial command is still under way, so its page is neither recorded nor compared.
        if (!done.empty() && done.back()->isPartial())
            return;
        // Null stands for an empty history and has its own entry in the states.
        const DesignCommand *top = done.empty() ? nullptr : done.back().get();
        const auto known = _states.find(top);
        if (known == _states.end()) {
            if (top)
                executed.insert(top->type().toStdString());
            _states.emplace(top, std::pair(state(), done.empty() ? nullptr : done.back()));
            return;
        }
        const auto now = state();
        if (now == known->second.first)
            return;
        ADD_FAILURE() << "not what was there after " << (top ? top->type().toStdString() : "nothing");
        // Goes to the end of the longer list and shows "-" where the other has no element.
        for (std::size_t i = 0; i < std::max(now.size(), known->second.first.size()); ++i) {
            const auto at = [i](const auto &list) { return i < list.size() ? list[i].toStdString() : "-"; };
            if (at(now) != at(known->second.first))
                std::cerr << "was " << at(known->second.first) << "\nis  " << at(now) << "\n";
        }
    }

    // Must stay before _other, which is made from it during construction.
    OpenJob open;
    const std::shared_ptr<DrawingContext> _other = open.job().createBlankDrawing();
    std::mt19937 _random;
    // Of the page when the command was the last one done. Kept alive, so that no other takes its address.
    std::map<const DesignCommand *, std::pair<std::vector<QByteArray>, std::shared_ptr<DesignCommand>>>
        _states;
};

} // namespace

// For a longer run: test_commands --gtest_filter='RandomUndo*' --seconds 600 [--seed 1]
TEST(RandomUndoTest, UndoAndRedoBringBackWhatWasThere)
{
    QElapsedTimer timer;
    timer.start();
    const unsigned seconds = option("--seconds", 2);
    std::set<std::string> executed, undone;
    // A command counts as missing until it was both executed and undone, even in the runs of
    // different seeds.
    const auto findMissing = [&] {
        std::string missing;
        for (const CommandRow &row : commandTable())
            if (row.group < CommandGroup::Slab && !kOutOfReach.contains(row.type)
                && !(executed.contains(row.type) && undone.contains(row.type)))
                missing += std::string(" ") + row.type;
        return missing;
    };
    // Goes on for a while when some command did not get its turn.
    const auto isTimeLeft = [&](qint64 span) { return timer.elapsed() < 1000 * span; };
    // With the default of 2 seconds, new hands start for 2 seconds, and up to 302 while a command
    // is missing. The time is looked at between hands only, so the last one finishes its steps.
    for (unsigned seed = option("--seed", 1);
         isTimeLeft(seconds) || (isTimeLeft(seconds + 300) && !findMissing().empty()); ++seed) {
        RandomHand hand(seed);
        // Passes on what earlier hands have undone, so the course of a hand depends on this set as
        // well as on its seed.
        hand.undone = undone;
        hand.run(400);
        ASSERT_FALSE(HasFailure()) << "seed " << seed;
        executed.merge(hand.executed);
        undone.merge(hand.undone);
    }
    EXPECT_EQ(findMissing(), "") << "never executed, or never undone";
}
