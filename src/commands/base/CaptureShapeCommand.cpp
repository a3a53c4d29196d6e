/*
 * Guards the places that a capture collects: a point that coincides with one already taken is
 * turned down with a hint, and those taken are listed as the visual aid.
 */
#include "commands/base/CaptureShapeCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/CapturedPointElement.h"

namespace vardel {

// The head has not moved on yet.
bool CaptureShapeCommand::accepts(Point point)
{
    // Compares with all earlier places, not just the last, so a return to the first is refused
    // too.
    for (const Point place : places())
        if (point.closeTo(place, geometry::kPointDistanceEqualityTolerance))
            return refuse(textOf("Capture_SamePoint"));
    return true;
}

bool CaptureShapeCommand::refuse(const QString &hint)
{
    notifyHint(hint, currentStep());
    return false;
}

Points CaptureShapeCommand::places() const
{
    Points places;
    for (const auto &point : _capturePoints)
        places.push_back(point->origin());
    return places;
}

void CaptureShapeCommand::updateVisualAidInfo()
{
    DesignCommandVisualAidInfo &aid = _visualAidInfo.emplace();
    aid.type = DesignCommandVisualAidType::ListOfCapturePoints;
    aid.selectedPoints = places();
}

} // namespace vardel
