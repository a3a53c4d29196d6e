#pragma once

#include "commands/base/PhotoCommand.h"

namespace vardel {

// Adds photos from files that the user picks.
class ImportPhotosCommand : public PhotoCommand
{
public:
    using PhotoCommand::PhotoCommand;
    static const CommandRow kRow;

    bool isAutoRun() const override { return true; }
    void executeCommand(bool) override { executeAndBrowse(PhotoAction::Import); }
};

} // namespace vardel
