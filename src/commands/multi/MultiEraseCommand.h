/*
 * Declares a command whose only work is to remove the chosen elements.
 */
#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Erases the set.
class MultiEraseCommand final : public SetWorkCommand
{
public:
    using SetWorkCommand::SetWorkCommand;
    static const CommandRow kRow;

protected:
    ElementList work(const ElementList &set) override;
};

} // namespace vardel
