/*
 * Builds the command table once, at the first call, so returned spans stay valid.
 */
#include "commands/CommandTable.h"

namespace vardel {

std::span<const CommandRow> commandTable()
{
    static const std::vector<CommandRow> table = builtCommands();
    return table;
}

} // namespace vardel
