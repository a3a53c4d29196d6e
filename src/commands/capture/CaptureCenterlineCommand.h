#pragma once

#include "commands/base/CaptureAtLineCommand.h"

namespace vardel {

// Marks the centre line of a sink or appliance at a measured point, square to a wall.
class CaptureCenterlineCommand : public CaptureAtLineCommand
{
public:
    using CaptureAtLineCommand::CaptureAtLineCommand;
    static const CommandRow kRow;

    int maxSteps() const override { return 3; }
    bool isReadyToExecute() const override
    {
        return lastSelected && _direction.isValid() && !_capturePoints.empty();
    }
    void onPagePointClicked(Point point) override;
    void executeCommand(bool shouldContinue) override;
    void copyStateFrom(const CaptureCommand &source) override;

protected:
    int pointsRequired() const override { return 1; }
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return lastSelected != nullptr; }
    void updateVisualAidInfo() override;

private:
    bool wantsDirection() const { return lastSelected && !_direction.isValid(); }

    Point _direction; // tapped on the side of the wall to which the mark points
};

} // namespace vardel
