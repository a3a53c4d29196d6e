#pragma once

#include "session/DesignCommand.h"

namespace vardel {

class PhotoContext;
using PhotoList = std::vector<std::shared_ptr<PhotoContext>>;

// What the photos of a job are worked on with. Only those that can be undone join a history.
class PhotoCommand : public DesignCommand
{
public:
    using DesignCommand::DesignCommand;

    bool isReadyToExecute() const override { return true; }
    void executeCommand(bool shouldContinue) override;
    void undo() override { }
    void redo() override { }
    void undoLastStep() override;

protected:
    // Lets the user do something in a dialog of the page, then goes on with browsing.
    void executeAndBrowse(PhotoAction action);
};

} // namespace vardel
