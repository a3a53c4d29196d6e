#include "commands/capture/CaptureRepositionLaserCommand.h"

#include "core/Projector.h"
#include "core/TextOf.h"
#include "hardware/Measurement.h"
#include "model/elements/CapturedPointElement.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"

#include <QVector3D>

namespace vardel {

const CommandRow CaptureRepositionLaserCommand::kRow = commandRow<CaptureRepositionLaserCommand>(
    "CaptureRepositionLaserCommand", CommandGroup::Capture, "reposition");

static constexpr double kTolerance = 0.75; // by which the sides of both triangles may differ
static constexpr double kFarApart = 30; // the second point from the first, the third from their line

RepositionPhase CaptureRepositionLaserCommand::phase() const
{
    if (_points.size() < kPointsOfPhase)
        return RepositionPhase::FirstPhase;
    return _hasMoved ? RepositionPhase::SecondPhase : RepositionPhase::MovingLaser;
}

void CaptureRepositionLaserCommand::onRawMeasurement(
    Measurement measurement, const ConfigurationSession &session, const DeviceInformation &information)
{
    if (drawing())
        _reading = drawing()->reposition(measurement.point3D);
    if (drawing() && measurement.isValid() && phase() != RepositionPhase::FirstPhase)
        drawing()->upsertConfigurationSession(session); // another head may take over the new place
    CaptureCommand::onRawMeasurement(measurement, session, information);
}

static bool hasSameSides(const Point3DSet &before, const Point3DSet &after, double tolerance)
{
    for (int i = 0; i < 3; ++i) {
        const int next = (i + 1) % 3;
        const double was = before.points[i].distanceTo(before.points[next]);
        const double is = after.points[i].distanceTo(after.points[next]);
        if (!(std::abs(was - is) < tolerance))
            return false;
    }
    return true;
}

// No head stands upside down or lies on its side, as it would with two points of a level even triangle
// exchanged.
static bool canHaveMoved(const Point3DSet &before, const Point3DSet &after, double tolerance = kTolerance)
{
    if (!hasSameSides(before, after, tolerance))
        return false;
    const Transformation move(before, after);
    return move.transform({0, 0, 1}).z - move.transform({0, 0, 0}).z > 0.5;
}

// Whether these points, measured in another order, would give another place without anybody noticing, such as
// one behind the wall on which they lie. They will be measured again, with errors of their own.
static bool isOrderHidden(const Point3DSet &fixed)
{
    for (const auto &[a, b, c] : {std::array{0, 2, 1}, {1, 0, 2}, {2, 1, 0}, {1, 2, 0}, {2, 0, 1}})
        if (canHaveMoved(fixed, {{fixed.points[a], fixed.points[b], fixed.points[c]}}, 2 * kTolerance))
            return true;
    return false;
}

// Small errors of readings that lie close together, or nearly on a line, would turn the whole room.
bool CaptureRepositionLaserCommand::accepts(Point)
{
    const auto isNearLine = [this] {
        const QVector3D along = _points[1].vector() - _points[0].vector();
        return _reading.vector().distanceToLine(_points[0].vector(), along.normalized()) < kFarApart;
    };
    const std::size_t first = _points.size() < kPointsOfPhase ? 0 : kPointsOfPhase;
    const char *problem = nullptr;
    for (std::size_t i = first; i < _points.size(); ++i)
        if (_points[i].distanceTo(_reading) < kTolerance)
            problem = "Capture_SamePoint";
    if (!problem && _points.size() == 1 && _points[0].distanceTo(_reading) < kFarApart)
        problem = "CaptureRepositionLaserCommand_Close";
    if (!problem && _points.size() == 2 && isNearLine())
        problem = "CaptureRepositionLaserCommand_OnLine";
    if (!problem && _points.size() == 2 && isOrderHidden({{_points[0], _points[1], _reading}}))
        problem = "CaptureRepositionLaserCommand_Even";
    if (_points.size() == kPointsOfPhase && _points[2].distanceTo(_reading) < kTolerance)
        problem = "CaptureRepositionLaserCommand_Hint2"; // the third point once more, from the old place
    if (problem)
        notifyHint(textOf(problem), currentStep());
    return !problem;
}

void CaptureRepositionLaserCommand::onPointMeasurement(Point point)
{
    const auto self = shared_from_this(); // the next command replaces this one
    const std::size_t count = _points.size();
    if (count >= kPointsOfPhase) {
        _hasMoved = true;
        point = _capturePoints[count - kPointsOfPhase]->origin(); // the same place, seen from elsewhere
    }
    _points.push_back(_reading);
    CaptureCommand::onPointMeasurement(point);
    designer().uxUpdate(UxDesignerUpdateType::VisualAid);
}

void CaptureRepositionLaserCommand::updateInputRequirementAndHint()
{
    if (phase() == RepositionPhase::FirstPhase)
        notifyHint(description(), 1);
    else
        notifyHint(textOf("CaptureRepositionLaserCommand_Hint2"), 2);
}

// How the laser was turned is told by the first side: the longer it is, the less do errors of readings count.
static void beginWithLongestSide(Point3DSet &before, Point3DSet &after)
{
    const auto &p = before.points;
    const double sides[] = {p[0].distanceTo(p[1]), p[1].distanceTo(p[2]), p[2].distanceTo(p[0])};
    const auto longest = std::ranges::max_element(sides) - sides;
    for (Point3DSet *each : {&before, &after})
        std::rotate(each->points.begin(), each->points.begin() + longest, each->points.end());
}

void CaptureRepositionLaserCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    const auto moved = _points.begin() + kPointsOfPhase;
    Point3DSet before{std::vector(_points.begin(), moved)}, after{std::vector(moved, _points.end())};
    if (!canHaveMoved(before, after)) {
        removeLastPoints(kPointsOfPhase);
        return notifyError(textOf("CaptureRepositionLaserCommand_Error"));
    }
    beginWithLongestSide(before, after);
    drawing()->addReposition(before, after);
    drawingUpdate(DrawingChange::Bounds);
    CaptureCommand::executeCommand(false);
    notifySuccess(textOf("CaptureRepositionLaserCommand_Success"));
    session().commands.createCommand("CaptureLineCommand", true);
}

void CaptureRepositionLaserCommand::removeLastPoints(int count)
{
    drawing()->rawMeasurementsRemoveRange(count);
    for (int i = 0; i < count; ++i) {
        drawing()->removeCapturedPoint(*_capturePoints.back());
        _capturePoints.pop_back();
        _points.pop_back();
    }
    drawingUpdate(DrawingChange::Bounds);
    updateInputRequirementAndHint();
    designer().uxUpdate(UxDesignerUpdateType::VisualAid);
}

bool CaptureRepositionLaserCommand::canUndoLastStep() const
{
    return phase() == RepositionPhase::SecondPhase ? _points.size() > kPointsOfPhase : !_points.empty();
}

void CaptureRepositionLaserCommand::undoLastStep()
{
    if (!canUndoLastStep())
        return;
    CaptureCommand::undoLastStep();
    removeLastPoints(1);
}

void CaptureRepositionLaserCommand::cancel()
{
    if (phase() == RepositionPhase::FirstPhase)
        return CaptureCommand::cancel();
    await([this] { return askToCancel(); });
}

QCoro::Task<> CaptureRepositionLaserCommand::askToCancel()
{
    const PromptText question = PromptText::yesNo(
        textOf("CaptureRepositionLaserCommand_CancelTitle"),
        textOf("CaptureRepositionLaserCommand_CancelMessage"));
    const PopupResult answer = co_await designer().prompt(question);
    if (isCurrent() && answer == PopupResult::Primary)
        CaptureCommand::cancel();
}

} // namespace vardel
