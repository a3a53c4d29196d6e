/*
 * Takes a tapped slab out of the layout if no pieces lie on it; a slab with pieces is refused with
 * an error. The tap stores the slab and executes at once.
 */
#include "commands/layout/RemoveSlabCommand.h"

#include "core/TextOf.h"
#include "session/LayoutSequence.h"

namespace vardel {

const CommandRow RemoveSlabCommand::kRow
    = commandRow<RemoveSlabCommand>("RemoveSlabCommand", CommandGroup::SlabRemove, "deleteSlab");

void RemoveSlabCommand::onPagePointClicked(Point point)
{
    const LayoutEntity::Slab slab = slabAt(point);
    if (!slab)
        return;
    if (!slab->shapes.empty())
        return notifyError(textOf("SlabRemoveCommand_Error_NotEmpty"));
    _slab = slab;
    executeCommand(true);
}

void RemoveSlabCommand::executeCommand(bool)
{
    if (!layout() || !isReadyToExecute())
        return;
    _changes.modify(*layout());
    // The slab is only marked here, and before updateSlabSequence(), so that the sequence is
    // worked out with the mark in place.
    _slab->isDeleted = true;
    updateSlabSequence(*layout());
    layoutUpdate(LayoutChange::SlabDelete, true);
    LayoutCommand::executeCommand(false);
    editShapes();
}

} // namespace vardel
