#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Makes a reference note of the set; one that is chosen alone is taken apart.
class MultiConvertToReferenceNoteCommand final : public SetWorkCommand
{
public:
    using SetWorkCommand::SetWorkCommand;
    static const CommandRow kRow;

protected:
    ElementList work(const ElementList &set) override;
};

} // namespace vardel
