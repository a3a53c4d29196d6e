/*
 * Ends photo commands by announcing their completion; where a dialog is needed, that waits until
 * the dialog is done, and browsing follows.
 */
#include "commands/base/PhotoCommand.h"

#include "session/SessionContext.h"

namespace vardel {

void PhotoCommand::executeCommand(bool shouldContinue)
{
    const auto self = shared_from_this(); // the next command replaces this one
    emit session().events.commandCompleted(this);
    if (shouldContinue)
        session().commands.createCommand(type());
}

void PhotoCommand::executeAndBrowse(PhotoAction action)
{
    await([this, action]() -> QCoro::Task<> {
        co_await designer().photos(action);
        // Another command may have become current while the dialog was open; then this one must
        // neither complete nor replace it.
        if (!isCurrent())
            co_return;
        PhotoCommand::executeCommand(false);
        session().commands.createCommand("PhotosCommand", true);
    });
}

void PhotoCommand::undoLastStep()
{
    journal("Photo.UndoLastStep", {});
}

} // namespace vardel
