/*
 * Erases the chosen elements by replacing them with an empty list.
 */
#include "commands/multi/MultiEraseCommand.h"

namespace vardel {

const CommandRow MultiEraseCommand::kRow
    = commandRow<MultiEraseCommand>("MultiEraseCommand", CommandGroup::Multi, "eraser");

ElementList MultiEraseCommand::work(const ElementList &set)
{
    replace(set, {});
    return {};
}

} // namespace vardel
