/*
 * Mirrors elements by handing DrawingEntity::mirrorElements to FlipCommand, and adds no behaviour
 * of its own beyond that choice.
 */
#pragma once

#include "commands/base/FlipCommand.h"

namespace vardel {

// Left becomes right.
class OffsetFlipHorizontalCommand final : public FlipCommand
{
public:
    OffsetFlipHorizontalCommand(SessionContext &session, const CommandRow &row)
        : FlipCommand(session, row, &DrawingEntity::mirrorElements)
    {
    }
    static const CommandRow kRow;
};

} // namespace vardel
