/*
 * Makes a circle from one, two or three measured points, as the mode asks. circleOf() is the one
 * place where points become a circle, or null when they make none. accepts() tries it with the new
 * point before that is taken, and executeCommand() builds the circle for the drawing with it. The
 * mode is read from the settings at each use, so the number of points required follows it at once.
 */
#include "commands/capture/CaptureCircleCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/EllipseElement.h"
#include "model/entities/DrawingEntity.h"

#include <numbers>

namespace vardel {

static const auto kMode = QStringLiteral("circleMode"), kRadius = QStringLiteral("radius");

std::span<const SettingRow> CaptureCircleCommand::settingRows()
{
    static const SettingRow rows[] = {{"radius", 2.f}, {"circleMode", int(CircleMode::ThreePoint)}};
    return rows;
}

// The last number is a mask of modes: 1 << 0 is 1, which ties the radius to the one-point mode.
static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Choice, "circleMode", 3},
       {CommandInputRow::Length, "radius", 0, "", "circleMode", 1 << int(CircleMode::OnePoint)},
       {CommandInputRow::NewElement, "newCircle", 0, "laser"}};

const CommandRow CaptureCircleCommand::kRow = commandRow<CaptureCircleCommand>(
    "CaptureCircleCommand", CommandGroup::Capture, "captureCircle", kInputs);

CircleMode CaptureCircleCommand::mode() const
{
    return getSetting<CircleMode>(kMode);
}

std::shared_ptr<EllipseElement> CaptureCircleCommand::circleOf(const Points &points) const
{
    // The first point is the centre for one or two points; with three, the circle found replaces
    // this one whole.
    geometry::Circle circle{points[0], 0};
    if (points.size() == 1)
        circle.radius = getSetting<float>(kRadius);
    else if (points.size() == 2)
        circle.radius = float(geometry::distance(points[0], points[1]));
    else
        circle = geometry::findCircle(points[0], points[1], points[2]);
    // The greatest length of a round, divided by 2 pi, is its greatest radius: a length of 628
    // would allow about 100. Three points nearly in a line would go far beyond it.
    if (points.size() == 3 && circle.radius > kLongestRound / (2 * std::numbers::pi_v<float>))
        return nullptr;
    const auto ellipse = std::make_shared<EllipseElement>(circle.center, circle.radius);
    return ellipse->isValid() ? ellipse : nullptr;
}

bool CaptureCircleCommand::accepts(Point point)
{
    if (!CaptureShapeCommand::accepts(point))
        return false;
    Points points = places();
    points.push_back(point);
    // Too few points cannot be judged yet and pass; the one that completes the set has to give a
    // circle.
    if (int(points.size()) < pointsRequired() || circleOf(points))
        return true;
    // With a single point the radius comes from the setting, so that is what the message is about.
    return refuse(
        textOf(points.size() == 1 ? "CaptureCircleCommand_NoRadius" : "CaptureCircleCommand_Error"));
}

void CaptureCircleCommand::executeCommand(bool shouldContinue)
{
    const auto circle = isReadyToExecute() ? circleOf(places()) : nullptr;
    // The radius may have been changed since the point was accepted, so the result is tested
    // again.
    if (!circle)
        return;
    circle->edgeStyle = edgeStyleIdentifier();
    circle->createArcElements();
    _capturedElements.push_back(circle);
    _changes.add(*drawing(), circle);
    drawingUpdate(DrawingChange::GeometryBestFit);
    CaptureShapeCommand::executeCommand(shouldContinue);
}

void CaptureCircleCommand::updateInputRequirementAndHint()
{
    if (mode() == CircleMode::ThreePoint)
        notifyHint(textOf("CaptureCircleCommand_Hint3"), 1);
    else if (_capturePoints.empty())
        notifyHint(description(), 1);
    else
        notifyHint(textOf("CaptureCircleCommand_Hint2"), maxSteps());
}

void CaptureCircleCommand::onSettingSet(const QString &key)
{
    // Another mode needs another number of points, so those measured are dropped.
    if (key == kMode)
        startOver();
    else
        updateInputRequirementAndHint(); // the points measured so far stay
}

} // namespace vardel
