#pragma once

#include "session/LayoutCommand.h"

namespace vardel {

// Lays the pieces of a slab that the user taps closer together.
class OptimizeSlabCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    static const CommandRow kRow;

    void onPagePointClicked(Point point) override;
    bool isReadyToExecute() const override { return _slab != nullptr; }
    void executeCommand(bool shouldContinue) override;

protected:
    LogProperties parameters() const override { return {{"slab", _slab->toShortString()}}; }

private:
    bool optimizeShapesOnSlab() const; // false: not all of them found a place

    LayoutEntity::Slab _slab;
};

} // namespace vardel
