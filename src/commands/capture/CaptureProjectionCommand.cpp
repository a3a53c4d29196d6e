/*
 * Gives a page its plane from measured points and then moves on to drawing lines. The points are
 * kept and saved on the page, not in the command, so an unfinished page can be taken up again.
 * Once the page has a projector, askAboutPlane() judges the points: good ones lead to accept(),
 * others to a question whose answer leads there or to measureAgain(). While it is open, _isAsking
 * holds back undo and cancel. Cancelling before there is a plane makes the page one drawn by hand.
 */
#include "commands/capture/CaptureProjectionCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "hardware/Measurement.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/MeasurementLog.h"
#include "session/SessionContext.h"

#include <QVector3D>

namespace vardel {

const CommandRow CaptureProjectionCommand::kRow
    = commandRow<CaptureProjectionCommand>("CaptureProjectionCommand", CommandGroup::Capture, "laser");

void CaptureProjectionCommand::initializeWithPreviousCommand(DesignCommand *)
{
    if (drawing())
        updateInputRequirementAndHint(); // the page may have some of its points
}

// A page has its third point above the line through the others: measured clockwise, a top would be mirrored.
// In a head's frame x runs to the left. From which side one sees a wall cannot be told.
static void addPoint(DrawingEntity &page, const Point3D &point)
{
    // The normal can be told when two points are there and the third comes in. For (0, 0, 0), (1,
    // 0, 0) and (0, 1, 0) it is (0, 0, 1), so up is 1: a top measured clockwise, whose first two
    // points change places. The normal of a wall is nearly level and up is near 0, which leaves
    // the order alone.
    std::vector<Point3D> &points = page.calibrationPoints.points;
    const float up = points.size() == 2
        ? QVector3D::normal(points[0].vector(), points[1].vector(), point.vector()).z()
        : 0;
    const bool isTop = std::abs(up) > 0.7f; // no wall
    const bool isClockwise = up > 0;
    if (isTop && isClockwise)
        std::swap(points[0], points[1]);
    page.addCalibrationPoint(point);
    // The head stands in front of a top, so below the middle of the three points.
    const bool isUpsideDown
        = isTop && page.transformPoint({0, 0, 0}, false).y > page.transformPoint(point, false).y / 3;
    // The first two points lie at y = 0 on the page, so the middle of the three is at a third of
    // the last one's y. With that one at 90 the middle is at 30, and a head at 40 turns the page
    // by half.
    page.rotation = isUpsideDown ? geometry::kPi : 0;
}

void CaptureProjectionCommand::onRawMeasurement(
    Measurement measurement, const ConfigurationSession &session, const DeviceInformation &information)
{
    DrawingEntity *page = drawing();
    if (!page)
        return;
    // An invalid measurement is logged here, a valid one further down once it is accepted; a valid
    // one on a finished page is not logged.
    if (!measurement.isValid())
        logMeasurement(measurement, information);
    // A page that has its plane keeps it: what is drawn there lies on it.
    if (!measurement.isValid() || page->canCreateProjector())
        return designer().play(UxDesignerAudioType::InvalidCapture);
    // Points are given in the frame of the head, so the later ones have to be measured from the
    // same place as the first.
    if (page->calibrationPoints.count() > 0 && isFromOtherPlace(measurement, session, information))
        return;
    designer().play(UxDesignerAudioType::CompleteCapture);
    logMeasurement(measurement, information);
    // Marked before it is stored, so that the copy on the page carries the mark.
    measurement.calibrating = true;
    page->addRawMeasurement(measurement);
    page->upsertConfigurationSession(session);
    addPoint(*page, measurement.point3D);
    drawingContext()->save();
    updateCalibrationSteps();
    // Does nothing until the page has a projector, so it can be called after each point.
    executeCommand(true);
}

void CaptureProjectionCommand::updateCalibrationSteps()
{
    emit session().events.drawingCalibrationPoint(drawingContext());
    updateInputRequirementAndHint();
}

void CaptureProjectionCommand::updateInputRequirementAndHint()
{
    const int step = drawing()->calibrationPoints.count() + 1;
    if (step <= maxSteps())
        notifyHint(
            step == 1 ? description() : textOf(QString("CaptureProjectionCommand_Hint%1").arg(step)), step);
}

void CaptureProjectionCommand::executeCommand(bool)
{
    if (drawing()->hasProjector())
        await([this] { return askAboutPlane(); });
}

QCoro::Task<> CaptureProjectionCommand::askAboutPlane()
{
    const DrawingEntity &page = *drawing();
    const bool isPlane = page.calibration2DPoints.size() >= 3 && !page.checkCalibrationIsCollinear()
        && !page.checkCalibrationPointsAreOverlapping();
    const bool areFarApart = page.checkCalibrationDistanceGood();
    const bool areAnglesGood = page.checkCalibrationAnglesGood();
    // Three good answers need no question.
    if (isPlane && areFarApart && areAnglesGood) {
        accept();
        co_return;
    }
    const auto text
        = [](const char *key) { return textOf(QLatin1String("CaptureProjectionCommand_") + key); };
    // Names the one test that failed: points far apart with poor angles give "Angle". If both
    // failed it stays empty and the general text is used.
    const QString problem = areFarApart == areAnglesGood ? "" : areFarApart ? "Angle" : "Distance";
    const PromptText question = isPlane
        ? PromptText(
              textOf("CaptureProjectionCommand_InsufficientPlane" + problem + "Title"),
              textOf("CaptureProjectionCommand_InsufficientPlane" + problem + "Description"), text("Reshoot"),
              text("KeepPlane"))
        : PromptText(text("InsufficientPlaneTitle"), text("CollinearPlaneDescription"), text("Reshoot"));
    // Without a plane there is no second button, as there is nothing to keep.
    _isAsking = true;
    const PopupResult answer = co_await designer().prompt(question);
    _isAsking = false;
    // Another command may have taken over during the wait; then the answer must not change the
    // page.
    if (!isCurrent())
        co_return;
    // Any answer but the first button keeps a plane that is usable, though poor.
    if (isPlane && answer != PopupResult::Primary) {
        logError("Template.Command", "Accepted insufficient calibration points!");
        accept();
        co_return;
    }
    logInfo(
        "Template.Command",
        isPlane ? "Reshooting calibration points." : "Calibration points are collinear, reshooting.");
    measureAgain();
}

void CaptureProjectionCommand::measureAgain()
{
    drawing()->clearProjector();
    drawingContext()->save();
    updateCalibrationSteps();
}

void CaptureProjectionCommand::accept()
{
    // The page is announced as defined before the line command is created. That comes last, as it
    // may replace this command.
    drawingUpdate(DrawingChange::GeometryBounds);
    emit session().events.drawingProjectionDefined(drawingContext());
    CaptureCommand::executeCommand(false);
    session().commands.createCommand("CaptureLineCommand", true);
}

bool CaptureProjectionCommand::canUndoLastStep() const
{
    // Once the page has its plane, its points can no longer be taken back one by one.
    return !_isAsking && drawing() && !drawing()->canCreateProjector()
        && drawing()->calibrationPoints.count() > 0;
}

void CaptureProjectionCommand::undoLastStep()
{
    if (!canUndoLastStep())
        return;
    CaptureCommand::undoLastStep();
    drawing()->removeCalibrationPoint();
    drawingUpdate(DrawingChange::GeometryBounds);
    updateCalibrationSteps();
}

bool CaptureProjectionCommand::drawByHand(DrawingContext &page)
{
    // A page with a plane is left unchanged, and false tells cancel() that there is nothing to
    // announce.
    if (page.entity.canCreateProjector())
        return false;
    page.entity.isNonCalibratedDrawing = true;
    page.entity.removeCalibrationPoint();
    page.save();
    page.job.session.designer().popup(
        UxDesignerPopupType::Information, textOf("CaptureProjectionCommand_ByHand"),
        textOf("CaptureProjectionCommand_DrawnByHand"));
    return true;
}

void CaptureProjectionCommand::cancel()
{
    if (_isAsking)
        return; // the answer decides
    // Keeps the command alive to the end, as its members are still used after the base class has
    // cancelled it.
    const auto self = shared_from_this();
    const bool isUnfinished = drawing() && drawByHand(*drawingContext());
    DesignCommand::cancel();
    if (isUnfinished)
        emit session().events.drawingActivated(drawingContext());
}

} // namespace vardel
