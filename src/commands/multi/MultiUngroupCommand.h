#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Takes the drop-ins, seams, ellipses and notes of the set apart.
class MultiUngroupCommand final : public SetWorkCommand
{
public:
    using SetWorkCommand::SetWorkCommand;
    static const CommandRow kRow;

protected:
    ElementList work(const ElementList &set) override;
};

} // namespace vardel
