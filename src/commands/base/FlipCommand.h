#pragma once

#include "model/entities/DrawingEntity.h"
#include "session/TemplatingCommand.h"

namespace vardel {

// Flips the whole page at once and ends.
class FlipCommand : public TemplatingCommand
{
public:
    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return drawing(); }
    void executeCommand(bool shouldContinue) override;

protected:
    using Flip = void (DrawingEntity::*)();

    FlipCommand(SessionContext &session, const CommandRow &row, Flip flip);
    LogProperties parameters() const override;

private:
    const Flip _flip;
};

} // namespace vardel
