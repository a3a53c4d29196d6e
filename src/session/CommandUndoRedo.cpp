/*
 * Moves commands between an undo and a redo stack and, when the moved one is a capture that works
 * in steps, puts the user back where the work stood. The command's own undo or redo runs after the
 * move; the resumption then looks at the stack tops to choose between a fresh command, one joined
 * to earlier work, and a clone of a partial step.
 */
#include "session/CommandUndoRedo.h"

#include "session/CaptureCommand.h"
#include "session/CommandFactory.h"
#include "session/SessionContext.h"

namespace vardel {

using CommandPtr = std::shared_ptr<DesignCommand>;

namespace {

bool isPartial(const CommandUndoRedo::Stack &stack)
{
    return !stack.empty() && stack.back()->isPartial();
}

// The source must not be empty. The returned copy keeps the command alive whatever then happens to
// the stacks.
CommandPtr moveTop(CommandUndoRedo::Stack &from, CommandUndoRedo::Stack &to)
{
    to.push_back(std::move(from.back()));
    from.pop_back();
    return to.back();
}

// Not as new work, so the partial steps on the stack stay undoable.
CommandPtr restart(const DesignCommand &command)
{
    return command.session().commands.createCommand(command.type());
}

void restartAndJoin(const DesignCommand &command, DesignCommand &previous)
{
    if (const CommandPtr next = restart(command))
        next->asCapture()->joinTo(*previous.asCapture());
}

// The user goes on where this step had ended.
void resume(DesignCommand &step)
{
    CommandFactory &commands = step.session().commands;
    commands.createCommandAndActivate(commands.createCommandClone(step));
}

void refresh(DesignCommand &moved)
{
    const CommandPtr current = moved.session().commands.current();
    for (DesignCommand *command : {current.get(), &moved}) {
        if (command && command->asCapture() && command->asCapture()->isStepable())
            return command->updateUi();
    }
}

} // namespace

void CommandUndoRedo::addUndo(std::shared_ptr<DesignCommand> command)
{
    _undo.push_back(std::move(command));
    _redo.clear();
}

bool CommandUndoRedo::canUndo() const
{
    return !_undo.empty() && _undo.back()->canUndo();
}

bool CommandUndoRedo::canUndoStep() const
{
    return canUndo() && isPartial(_undo);
}

bool CommandUndoRedo::canRedoStep() const
{
    return isPartial(_redo);
}

void CommandUndoRedo::resetAll()
{
    _undo.clear();
    _redo.clear();
}

bool CommandUndoRedo::removePartials()
{
    const auto size = _undo.size();
    // Stops at the first complete command: of complete, partial, partial only the first stays, and
    // partial steps below a complete one remain.
    while (isPartial(_undo))
        _undo.pop_back();
    return _undo.size() < size;
}

bool CommandUndoRedo::undo()
{
    if (!canUndo())
        return false;
    // Moved first, so that the top of _undo is the step before the undone one when resumeAfterUndo
    // looks.
    const CommandPtr command = moveTop(_undo, _redo);
    command->undo();
    resumeAfterUndo(*command);
    refresh(*command);
    return true;
}

void CommandUndoRedo::resumeAfterUndo(DesignCommand &undone)
{
    const CaptureCommand *capture = undone.asCapture();
    if (!capture || !capture->isStepable())
        return;
    // The test for empty also guards the uses of _undo.back() below.
    if (capture->restartsAfterUndo() || _undo.empty()) {
        restart(undone);
        return;
    }
    if (isPartial(_undo))
        return resume(*_undo.back());

    const auto succession = capture->successionTo(*_undo.back());
    if (succession == CaptureCommand::Succession::Join)
        return restartAndJoin(undone, *_undo.back());
    // The undone point was the end of the element before it: that element goes, too, and is captured anew.
    DesignCommand *second = _undo.size() > 1 ? _undo[_undo.size() - 2].get() : nullptr;
    // Going back into the element before needs a partial step of the same type under its end. With
    // P, C and X on the stack, P partial and C complete, undoing X also undoes C and resumes from
    // P; _redo then ends in C, so redo meets C before X.
    if (succession == CaptureCommand::Succession::Restart || !second || !second->isPartial()
        || &second->row() != &undone.row() || capture->startsNewElement()) {
        restart(undone);
        return;
    }
    moveTop(_undo, _redo)->undo();
    resume(*second);
}

bool CommandUndoRedo::redo()
{
    if (!canRedo())
        return false;
    const CommandPtr command = moveTop(_redo, _undo);
    command->redo();
    resumeAfterRedo(*command);
    refresh(*command);
    return true;
}

void CommandUndoRedo::resumeAfterRedo(DesignCommand &redone)
{
    const CaptureCommand *capture = redone.asCapture();
    if (!capture || !capture->isStepable())
        return;
    if (capture->restartsAfterRedo()) {
        restart(redone);
        return;
    }
    if (redone.isPartial())
        return resume(redone);

    const auto succession = capture->successionTo(redone);
    if (succession == CaptureCommand::Succession::Join)
        return restartAndJoin(redone, redone);
    // The mirror of the undo above: a complete element and the step that goes on from its end come
    // back together.
    const bool continues = succession == CaptureCommand::Succession::Continue && isPartial(_redo)
        && &_redo.back()->row() == &redone.row()
        && capture->successionTo(*_redo.back()) == CaptureCommand::Succession::Continue
        && !_redo.back()->asCapture()->startsNewElement();
    if (!continues) {
        restart(redone);
        return;
    }
    const CommandPtr next = moveTop(_redo, _undo);
    next->redo();
    resume(*next);
}

} // namespace vardel
