/*
 * Wraps the chosen elements in a new reference note, or puts the content of a single chosen note
 * in its place.
 */
#include "commands/multi/MultiConvertToReferenceNoteCommand.h"

#include "model/elements/Lists.h"
#include "model/elements/ReferenceNoteElement.h"

namespace vardel {

const CommandRow MultiConvertToReferenceNoteCommand::kRow = commandRow<MultiConvertToReferenceNoteCommand>(
    "MultiConvertToReferenceNoteCommand", CommandGroup::Multi, "sticky_note_2");

ElementList MultiConvertToReferenceNoteCommand::work(const ElementList &set)
{
    if (set.size() == 1 && set.front()->type() == ElementType::ReferenceNote) {
        // Copies of the note's content take its place, not the elements the note itself holds.
        replace(set, cloneTree(*set.front()->elements()));
        return {};
    }
    const auto note = std::make_shared<ReferenceNoteElement>();
    *note->elements() = cloneTree(set);
    // Needs the content in place, so it follows the filling of the note.
    note->finalizeGeometry();
    replace(set, {note});
    return {};
}

} // namespace vardel
