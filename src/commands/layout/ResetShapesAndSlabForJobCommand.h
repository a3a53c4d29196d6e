/*
 * Declares a command that waits for no choice by the user: it reports itself as ready from the
 * start and as running by itself.
 */
#pragma once

#include "session/LayoutCommand.h"

namespace vardel {

// Empties the layout.
class ResetShapesAndSlabForJobCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    static const CommandRow kRow;

    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return true; }
    void executeCommand(bool shouldContinue) override;
};

} // namespace vardel
