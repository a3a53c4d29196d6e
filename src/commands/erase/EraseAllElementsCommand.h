#pragma once

#include "model/entities/DrawingEntity.h"
#include "session/TemplatingCommand.h"

namespace vardel {

// Empties the page at once, with its measured points. After that single elements can be erased.
class EraseAllElementsCommand final : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;
    static const CommandRow kRow;

    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return true; } // an empty page is left alone
    void executeCommand(bool shouldContinue) override;
    void undo() override;
    void redo() override;

private:
    void removeCapturedPoints();

    DrawingEntity::CapturedPoints _capturedPoints;
};

} // namespace vardel
