/*
 * Turns readings of the measuring head into points of a drawing command and keeps them in step
 * with undo. A reading is checked, asked about if the head may stand elsewhere, moved into the
 * page's coordinates and stored; then onPointMeasurement() adds its point. If the command is ready
 * it executes, otherwise a clone of it goes on the undo stack. Command and page hold point
 * elements of their own, so undo and redo have to change both.
 */
#include "session/CaptureCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "hardware/Measurement.h"
#include "model/elements/CapturedPointElement.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/MeasurementLog.h"
#include "session/SessionContext.h"

namespace vardel {

void CaptureCommand::onPagePointClicked(Point)
{
    designer().play(UxDesignerAudioType::StartCapture);
    designer().takeMeasurement();
}

void CaptureCommand::onRawMeasurement(
    Measurement measurement, const ConfigurationSession &session, const DeviceInformation &information)
{
    DrawingEntity *page = drawing();
    if (!page || !page->hasProjector())
        return;
    // An invalid reading is still logged, but does not reach the page.
    if (!measurement.isValid()) {
        designer().play(UxDesignerAudioType::InvalidCapture);
        return logMeasurement(measurement, information);
    }
    // Has to come before the points below are changed: once the user agrees, the same reading runs
    // through this method again and would otherwise be repositioned twice.
    if (isFromOtherPlace(measurement, session, information))
        return;
    measurement.calibrating = false;
    // Reads point3D as it was measured, so it stays ahead of the next line.
    measurement.point2D = page->transformPoint(measurement.point3D, true);
    measurement.point3D = page->reposition(measurement.point3D); // a later move starts from there
    // A page drawn by hand has no place for it; a command may refuse it and says why.
    if (!measurement.point2D.isValid() || !accepts(measurement.point2D))
        return designer().play(UxDesignerAudioType::InvalidCapture);
    logMeasurement(measurement, information);
    page->addRawMeasurement(measurement);
    page->upsertConfigurationSession(session);

    const std::optional<float> level = page->meanAltitude();
    // Altitudes of 100 and 260 lie on both sides of 180 and 160 degrees apart, which counts as
    // flipped; 170 and 190 are 20 apart and pass.
    const bool isFlipped = level && information.hardwareType == HardwareType::Pelmar
        && (*level > 180) != (measurement.altitude > 180) // beyond it, a head looks over its own top
        && geometry::degreesBetweenAngles(*level, measurement.altitude) > 90;
    if (isFlipped) {
        designer().play(UxDesignerAudioType::InvalidCapture);
        return notifyError(textOf("HardwareLaserMeasurementFlippedIssue"));
    }
    designer().play(UxDesignerAudioType::CompleteCapture);
    onPointMeasurement(measurement.point2D);
}

// Only the page on which the head was moved knows its new place.
bool CaptureCommand::wasMovedElsewhere(const ConfigurationSession &session) const
{
    // The last reading of this page is the mark: a later move counts if the page that holds it
    // knows this head. Without readings there is nothing to compare.
    const auto &readings = drawing()->rawMeasurements;
    return !readings.empty() && std::ranges::any_of(jobContext()->drawings(), [&](const auto &page) {
        return page->entity.headMovedAt() > readings.back().measuredAt && page->entity.knowsHead(session);
    });
}

bool CaptureCommand::isFromOtherPlace(
    const Measurement &measurement, const ConfigurationSession &session, const DeviceInformation &information)
{
    // A reading that the user has accepted is known by its time. Without this test, a head moved
    // elsewhere would bring up the same question again.
    if (measurement.measuredAt == _acceptedAt
        || (drawing()->knowsHead(session) && !wasMovedElsewhere(session)))
        return false;
    designer().play(UxDesignerAudioType::InvalidCapture);
    await([this, measurement, session, information] {
        return askAboutPlace(measurement, session, information);
    });
    return true;
}

// Takes copies, because the caller's references may be gone when the answer comes.
QCoro::Task<> CaptureCommand::askAboutPlace(
    Measurement measurement, ConfigurationSession session, DeviceInformation information)
{
    const bool wasMoved = drawing()->knowsHead(session);
    PromptText question(
        textOf(wasMoved ? "Capture_MovedLaserTitle" : "Capture_OtherLaserTitle"),
        textOf(wasMoved ? "Capture_MovedLaserMessage" : "Capture_OtherLaserMessage"),
        textOf("Capture_OtherLaserUse"));
    question.canBeCancelled = question.isDangerous = true;
    const PopupResult answer = co_await designer().prompt(question);
    // The command may have been replaced while the question was open.
    if (!isCurrent() || answer != PopupResult::Primary)
        co_return;
    drawing()->upsertConfigurationSession(session);
    _acceptedAt = measurement.measuredAt;
    onRawMeasurement(measurement, session, information);
}

void CaptureCommand::onPointMeasurement(Point point)
{
    const auto self = shared_from_this(); // the next command replaces this one
    _capturePoints.push_back(std::make_shared<CapturedPointElement>(point));
    drawing()->capturedPoints.push_back(std::make_shared<CapturedPointElement>(point));
    refreshVisualAid();
    updateInputRequirementAndHint();
    if (isReadyToExecute())
        return executeCommand(true);
    designer().uxUpdate(UxDesignerUpdateType::Selection);
    // The clone has to hold the new point, since undo() takes the last one off the page.
    executePartialCommand();
    updateInputRequirementAndHint();
    designer().uxUpdate(UxDesignerUpdateType::BestFit);
}

void CaptureCommand::executePartialCommand()
{
    pushUndo(session().commands.createCommandClone(*this));
    drawingUpdate(DrawingChange::GeometryBestFit);
    journal("Template.Command", buildJournalParams());
}

bool CaptureCommand::isPartial() const
{
    return _capturedElements.empty() || lastSelected;
}

void CaptureCommand::undo()
{
    // Just the newest mark leaves the page, though a partial step sets its whole list of points
    // aside: the earlier marks belong to the steps before. The mark goes first, while the list
    // still has it.
    if (!_capturePoints.empty())
        _undonePoint = drawing()->removeCapturedPoint(*_capturePoints.back());
    if (isPartial()) {
        _internalCapturePoints.insert(
            _internalCapturePoints.end(), _capturePoints.begin(), _capturePoints.end());
        _capturePoints.clear();
    }
    TemplatingCommand::undo();
}

void CaptureCommand::redo()
{
    // The points come back first, as the last of them tells which mark to restore.
    if (isPartial()) {
        _capturePoints.insert(
            _capturePoints.end(), _internalCapturePoints.begin(), _internalCapturePoints.end());
        _internalCapturePoints.clear();
    }
    if (!_capturePoints.empty())
        drawing()->capturedPoints.push_back(
            _undonePoint ? _undonePoint
                         : std::make_shared<CapturedPointElement>(_capturePoints.back()->origin()));
    TemplatingCommand::redo();
}

void CaptureCommand::cancel()
{
    // Keeps the readings that it removes, for goOnFrom().
    removeFromRawMeasurements();
    drawingUpdate(DrawingChange::None);
    TemplatingCommand::cancel();
}

// The copy shares the point elements but has lists of its own. The undone mark, the cancelled
// readings and the accepted time stay with the source.
void CaptureCommand::copyStateFrom(const CaptureCommand &source)
{
    _currentStep = source._currentStep;
    _capturedElements = source._capturedElements;
    _previousElements = source._previousElements;
    _previousPoint = source._previousPoint;
    _capturePoints = source._capturePoints;
    _internalCapturePoints = source._internalCapturePoints;
    _selectedElements = source._selectedElements;
    lastSelected = source.lastSelected;
}

void CaptureCommand::beginAt(Point end)
{
    // Set first, so that startsNewElement() is already false when the point is added.
    _previousPoint = end;
    onPointMeasurement(end);
}

void CaptureCommand::goOnFrom(const CaptureCommand &brokenOff)
{
    if (brokenOff.lastSelected) // the user has to look at the page for it anyway
        return;
    // Readings are put back here, since the points below do not pass through onRawMeasurement().
    for (const RawMeasurement &reading : brokenOff._cancelledReadings)
        drawing()->addRawMeasurement(reading);
    _previousElements = brokenOff._previousElements;
    _previousPoint = brokenOff._previousPoint;
    for (const auto &point : brokenOff._capturePoints)
        onPointMeasurement(point->origin());
}

void CaptureCommand::clearCapturedPoints()
{
    // The page needs the list before it is emptied.
    if (drawing())
        drawing()->removeCapturedPoints(_capturePoints);
    _capturePoints.clear();
    _internalCapturePoints.clear();
    _previousPoint = {};
}

void CaptureCommand::startOver()
{
    session().commands.removePartials();
    clearCapturedPoints();
    clearHighlightedElements();
    clearRolloverElements();
    updateInputRequirementAndHint();
    drawingUpdate(DrawingChange::Bounds);
}

void CaptureCommand::removeFromRawMeasurements()
{
    // A point taken over has no reading to remove: three points with one taken over remove two
    // readings, without it three.
    if (drawing())
        _cancelledReadings
            = drawing()->rawMeasurementsRemoveRange(int(_capturePoints.size()) - _previousPoint.isValid());
}

LogProperties CaptureCommand::parameters() const
{
    return buildParameterList("capturePoint", _capturePoints);
}

} // namespace vardel
