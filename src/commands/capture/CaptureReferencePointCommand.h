/*
 * Declares a capture command that works on one point at a time and answers Restart whichever
 * command it is asked about.
 */
#pragma once

#include "session/CaptureCommand.h"

namespace vardel {

// Keeps each measured point as a reference.
class CaptureReferencePointCommand : public CaptureCommand
{
public:
    using CaptureCommand::CaptureCommand;
    static const CommandRow kRow;

    // Exactly one, as executeCommand reads only the first.
    bool isReadyToExecute() const override { return _capturePoints.size() == 1; }
    void executeCommand(bool shouldContinue) override;
    Succession successionTo(const DesignCommand &) const override { return Succession::Restart; }
};

} // namespace vardel
