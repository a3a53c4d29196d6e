/*
 * Defines the command row under which the vertical flip joins the offset group.
 */
#include "commands/offset/OffsetFlipVerticalCommand.h"

namespace vardel {

const CommandRow OffsetFlipVerticalCommand::kRow = commandRow<OffsetFlipVerticalCommand>(
    "OffsetFlipVerticalCommand", CommandGroup::Offset, "flipVertical");

} // namespace vardel
