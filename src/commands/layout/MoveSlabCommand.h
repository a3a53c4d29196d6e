#pragma once

#include "session/LayoutCommand.h"

namespace vardel {

// Moves a slab to another place in the order. The page sets the three members while the user drags it.
class MoveSlabCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    static const CommandRow kRow;

    LayoutEntity::Slab source, target; // the one moved, and the one on which it is dropped
    bool isPagePointLeftHalf = false; // of the target: it then goes before it

    int maxSteps() const override { return 1; }
    void initializeWithPreviousCommand(DesignCommand *) override { }
    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return source && target && source != target; }
    void executeCommand(bool shouldContinue) override;

protected:
    LogProperties parameters() const override;
};

} // namespace vardel
