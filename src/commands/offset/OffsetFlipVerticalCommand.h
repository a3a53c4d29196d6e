/*
 * Turns elements upside down by handing DrawingEntity::flipVerticalElements to FlipCommand, and
 * adds no behaviour beyond that choice.
 */
#pragma once

#include "commands/base/FlipCommand.h"

namespace vardel {

// Top becomes bottom.
class OffsetFlipVerticalCommand final : public FlipCommand
{
public:
    OffsetFlipVerticalCommand(SessionContext &session, const CommandRow &row)
        : FlipCommand(session, row, &DrawingEntity::flipVerticalElements)
    {
    }
    static const CommandRow kRow;
};

} // namespace vardel
