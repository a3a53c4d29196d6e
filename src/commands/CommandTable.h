#pragma once

#include "session/CommandRow.h"

#include <span>

namespace vardel {

std::span<const CommandRow> commandTable();

} // namespace vardel
