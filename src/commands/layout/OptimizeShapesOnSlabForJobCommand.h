#pragma once

#include "commands/base/PlacingCommand.h"

namespace vardel {

// Lays all pieces of the layout out anew on the same kinds of slabs, and takes empty slabs away.
class OptimizeShapesOnSlabForJobCommand : public PlacingCommand
{
public:
    using PlacingCommand::PlacingCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void executeCommand(bool shouldContinue) override;

private:
    static void optimizeShapesAcrossSlabs(std::shared_ptr<Work> work);
};

} // namespace vardel
