/*
 * Takes the dragged slab out of the layout's list, puts it back next to the target and renumbers
 * the slabs.
 */
#include "commands/layout/MoveSlabCommand.h"

#include "session/LayoutSequence.h"

namespace vardel {

const CommandRow MoveSlabCommand::kRow
    = commandRow<MoveSlabCommand>("MoveSlabCommand", CommandGroup::SlabAdd, "open_with");

void MoveSlabCommand::executeCommand(bool)
{
    if (!layout() || !isReadyToExecute())
        return;
    auto &slabs = layout()->slabs;
    const auto from = std::find(slabs.begin(), slabs.end(), source);
    if (from == slabs.end() || std::find(slabs.begin(), slabs.end(), target) == slabs.end())
        return; // taken back while the user dragged
    _changes.modify(*layout());
    slabs.erase(from);
    // Looked up after the erase, which shifts what lies behind. With A, B, C and A dropped on the
    // right half of C, C is now at 1 and A goes in at 2, which gives B, C, A.
    const auto at = std::find(slabs.begin(), slabs.end(), target);
    slabs.insert(isPagePointLeftHalf ? at : at + 1, source);
    resequenceSlabs(*layout());
    layoutUpdate(LayoutChange::SlabMove, true);
    LayoutCommand::executeCommand(true);
}

LogProperties MoveSlabCommand::parameters() const
{
    return {{"source", source->toShortString()}, {"target", target->toShortString()}};
}

} // namespace vardel
