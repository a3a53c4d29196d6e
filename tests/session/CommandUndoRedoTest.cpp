#include "session/CommandUndoRedo.h"

#include "OpenJob.h"

using namespace vardel;

namespace {

// A command whose type says how it behaves: "a" goes on from the element before, "j" joins it, "r" restarts,
// "x" does not work in steps. A label ending in "." is one step of it, "*" begins a new element.
class Step : public CaptureCommand
{
public:
    using CaptureCommand::CaptureCommand;

    bool isPartial() const override { return label.endsWith('.'); }
    bool canUndo() const override { return !label.endsWith('!'); }
    bool isStepable() const override { return type() != "x"; }
    void undo() override { label.prepend('-'); }
    void redo() override { label.remove(0, 1); }
    void updateUi() override { }
    void copyStateFrom(const CaptureCommand &source) override
    {
        label = static_cast<const Step &>(source).label;
    }
    Succession successionTo(const DesignCommand &previous) const override
    {
        if (previous.type() != type() || type() == "a")
            return Succession::Continue;
        return type() == "j" ? Succession::Join : Succession::Restart;
    }
    void goOn() { _previousPoint = {0, 0}; }

    QString label = "new";
};

constexpr CommandRow kKinds[]
    = {commandRow<Step>("a", CommandGroup::Capture, ""), commandRow<Step>("b", CommandGroup::Capture, ""),
       commandRow<Step>("j", CommandGroup::Capture, ""), commandRow<Step>("r", CommandGroup::Capture, ""),
       commandRow<Step>("x", CommandGroup::Draw, "")};

std::string labels(const CommandUndoRedo::Stack &stack)
{
    QStringList labels;
    for (const auto &command : stack)
        labels << static_cast<const Step &>(*command).label;
    return labels.join(' ').toStdString();
}

struct Case {
    const char *before;
    const char *undo, *redo; // the stacks after one undo; "-" marks what was taken back
    const char *running;
    const char *redone; // the undo stack after one redo
};

class UndoTest : public testing::TestWithParam<Case>
{
};

TEST_P(UndoTest, TakesBackAndResumes)
{
    const Case expected = GetParam();
    OpenJob open(kKinds);
    CommandUndoRedo stacks;
    for (const QString &label : QString(expected.before).split(' ')) {
        const auto command = std::static_pointer_cast<Step>(open.start(qPrintable(label.left(1))));
        command->label = label;
        if (!label.contains('*'))
            command->goOn();
        stacks.addUndo(command);
    }
    open.session->commands.cancelCommand();

    const bool isUndone = stacks.undo();
    EXPECT_EQ(isUndone, *expected.redo != 0);
    EXPECT_EQ(labels(stacks.undoCommands()), expected.undo);
    EXPECT_EQ(labels(stacks.redoCommands()), expected.redo);
    const auto running = std::static_pointer_cast<Step>(open.session->commands.current());
    EXPECT_EQ(running ? running->type() + ":" + running->label : "", expected.running);
    if (isUndone) {
        stacks.redo();
        EXPECT_EQ(labels(stacks.undoCommands()), expected.redone);
    }
}

INSTANTIATE_TEST_SUITE_P(
    Stacks, UndoTest,
    testing::Values(
        // The first point of the next element goes with the element, whose first step runs on; redo brings
        // both back.
        Case{"a1. a1 a2.", "a1.", "-a2. -a1", "a:a1.", "a1. a1 a2."},
        Case{"a1. a2.", "a1.", "-a2.", "a:a1.", "a1. a2."}, //
        Case{"a1", "", "-a1", "a:new", "a1"}, //
        Case{"b1. b1 a1.", "b1. b1", "-a1.", "a:new", "b1. b1 a1."}, // another kind below
        Case{"a1. a1 a2*.", "a1. a1", "-a2*.", "a:new", "a1. a1 a2*."}, // a boundary
        Case{"j1. j1 j2", "j1. j1", "-j2", "j:new", "j1. j1 j2"}, //
        Case{"r1. r1 r2", "r1. r1", "-r2", "r:new", "r1. r1 r2"}, //
        Case{"a1 x1", "a1", "-x1", "", "a1 x1"}, // starts nothing
        Case{"a1 x1!", "a1 x1!", "", "", ""}));

TEST(CommandUndoRedoTest, WhatIsNewEndsRedoAndUnfinishedStepsGo)
{
    OpenJob open(kKinds);
    CommandUndoRedo stacks;
    const auto push = [&](const char *label) {
        const auto command = std::static_pointer_cast<Step>(open.start(std::string(label, 1).c_str()));
        command->label = label;
        stacks.addUndo(command);
    };
    push("x1"), push("x2");
    stacks.undo();
    EXPECT_TRUE(stacks.canRedo());
    push("a1."), push("a1"), push("a2."), push("a3.");
    EXPECT_FALSE(stacks.canRedo());
    EXPECT_TRUE(stacks.canUndoStep());
    stacks.removePartials();
    EXPECT_EQ(labels(stacks.undoCommands()), "x1 a1. a1");
    EXPECT_FALSE(stacks.canUndoStep());
}

} // namespace
