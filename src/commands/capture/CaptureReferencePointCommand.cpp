/*
 * Adds a reference point to the drawing for the single captured point, then leaves the rest of the
 * step to the base class.
 */
#include "commands/capture/CaptureReferencePointCommand.h"

#include "model/elements/CapturedPointElement.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

const CommandRow CaptureReferencePointCommand::kRow = commandRow<CaptureReferencePointCommand>(
    "CaptureReferencePointCommand", CommandGroup::Capture, "gps_fixed");

void CaptureReferencePointCommand::executeCommand(bool shouldContinue)
{
    if (!isReadyToExecute())
        return;
    const auto point = std::make_shared<ReferencePointElement>(_capturePoints[0]->origin());
    _capturedElements.push_back(point);
    // Added before the update below, which has to take in the new point.
    _changes.add(*drawing(), point);
    drawingUpdate(DrawingChange::GeometryBestFit);
    CaptureCommand::executeCommand(shouldContinue);
}

} // namespace vardel
