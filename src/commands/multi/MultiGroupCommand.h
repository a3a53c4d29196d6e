#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Makes one drop-in of the set.
class MultiGroupCommand final : public SetWorkCommand
{
public:
    using SetWorkCommand::SetWorkCommand;
    static const CommandRow kRow;

protected:
    ElementList work(const ElementList &set) override;
};

} // namespace vardel
