#pragma once

#include "model/entities/DrawingEntity.h"
#include "model/entities/PagePlace.h"
#include "session/TemplatingCommand.h"

namespace vardel {

// Flips the whole page at once and ends.
class FlipCommand : public TemplatingCommand
{
public:
    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return drawing(); }
    void executeCommand(bool shouldContinue) override;
    void undo() override;
    void redo() override;

protected:
    using Flip = void (DrawingEntity::*)();

    FlipCommand(SessionContext &session, const CommandRow &row, Flip flip);
    LogProperties parameters() const override;

private:
    void flipBack();

    const Flip _flip;
    PagePlace _place; // before it, and while it is undone after it
};

} // namespace vardel
