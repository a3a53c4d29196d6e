#pragma once

#include "session/CommandRow.h"

#include <span>
#include <vector>

namespace vardel {

std::vector<CommandRow> builtCommands(); // made from the files of the commands

std::span<const CommandRow> commandTable();

} // namespace vardel
