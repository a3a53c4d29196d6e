/*
 * Defines the command row under which the horizontal flip joins the offset group.
 */
#include "commands/offset/OffsetFlipHorizontalCommand.h"

namespace vardel {

const CommandRow OffsetFlipHorizontalCommand::kRow
    = commandRow<OffsetFlipHorizontalCommand>("OffsetFlipHorizontalCommand", CommandGroup::Offset, "flip");

} // namespace vardel
