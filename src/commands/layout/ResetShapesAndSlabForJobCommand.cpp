/*
 * Resets the slab layouts in one go and then cancels the current command, so it does not stay
 * active.
 */
#include "commands/layout/ResetShapesAndSlabForJobCommand.h"

#include "session/LayoutContext.h"
#include "session/SessionContext.h"

namespace vardel {

const CommandRow ResetShapesAndSlabForJobCommand::kRow = commandRow<ResetShapesAndSlabForJobCommand>(
    "ResetShapesAndSlabForJobCommand", CommandGroup::Slab, "restart_alt");

void ResetShapesAndSlabForJobCommand::executeCommand(bool)
{
    if (LayoutContext *context = layoutContext()) {
        // Recorded before the reset, while the pieces are still there. Without a layout context
        // both steps are skipped, but the update and the cancelling still follow.
        _changes.modify(context->entity);
        context->resetSlabLayouts();
    }
    layoutUpdate(LayoutChange::CreateLayout, true);
    LayoutCommand::executeCommand(false);
    session().commands.cancelCommand();
}

} // namespace vardel
