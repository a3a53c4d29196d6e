#pragma once

#include "session/LayoutCommand.h"

namespace vardel {

// Removes an empty slab that the user taps. Those behind it move up, also by their numbers.
class RemoveSlabCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    static const CommandRow kRow;

    int maxSteps() const override { return 1; }
    void onPagePointClicked(Point point) override;
    bool isReadyToExecute() const override { return _slab != nullptr; }
    void executeCommand(bool shouldContinue) override;

protected:
    LogProperties parameters() const override { return {{"slab", _slab->toShortString()}}; }

private:
    LayoutEntity::Slab _slab;
};

} // namespace vardel
