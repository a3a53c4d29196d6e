/*
 * Turns three measured points into an arc: the first and third are its ends, the second a point on
 * the way between them. The places go through findCircle() into an ArcElement, which is either
 * turned down with a notice or recorded and added to the drawing. In continuous mode the third
 * point stays in _endPoint, from which the next command of the same row begins.
 */
#include "commands/capture/CaptureArcCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/ArcElement.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

static const auto kContinuous = QStringLiteral("continuousArcsMode");

std::span<const SettingRow> CaptureArcCommand::settingRows()
{
    static const SettingRow rows[] = {{"continuousArcsMode", false}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "continuousArcsMode"}, {CommandInputRow::NewElement, "newArc", 0, "laser"}};

const CommandRow CaptureArcCommand::kRow
    = commandRow<CaptureArcCommand>("CaptureArcCommand", CommandGroup::Capture, "captureArc", kInputs);

CaptureArcCommand::CaptureArcCommand(SessionContext &session, const CommandRow &row)
    : CaptureShapeCommand(session, row)
    , _isContinuous(getSetting<bool>(kContinuous))
{
}

static const CaptureArcCommand *asCaptureArc(const DesignCommand *command, const CommandRow &row)
{
    // Rows are compared by address, so the cast is reached for a command made from this same row;
    // null or another kind gives null.
    return command && &command->row() == &row ? static_cast<const CaptureArcCommand *>(command) : nullptr;
}

void CaptureArcCommand::initializeWithPreviousCommand(DesignCommand *command)
{
    const CaptureArcCommand *previous = asCaptureArc(command, row());
    if (_isContinuous && previous && previous->_endPoint.isValid())
        beginAt(previous->_endPoint);
}

void CaptureArcCommand::executeCommand(bool shouldContinue)
{
    if (!isReadyToExecute())
        return;
    constexpr float kLargestRadius = 200000; // beyond it the bow is smaller than the error of a head
    const Points points = places();
    const geometry::Circle circle = geometry::findCircle(points[0], points[1], points[2]);
    const auto arc = std::make_shared<ArcElement>();
    arc->setStart(points[0]);
    arc->setEnd(points[2]);
    if (circle.center.isValid())
        arc->finalizeInitialArcGeometry(circle.center, circle.radius, points[1]);
    // The centre is tested first: without one the arc was not finalized above, and must not be
    // asked for its validity or length.
    if (!circle.center.isValid() || !arc->isValid() || circle.radius > kLargestRadius
        || arc->linearLength() > kLongestRound) {
        startOver();
        return notifyInformation(textOf("CaptureArcCommand_Error"));
    }
    arc->edgeStyle = edgeStyleIdentifier();
    // Outside continuous mode _endPoint stays invalid, and a later command finds nothing to begin
    // at.
    if (_isContinuous)
        _endPoint = points[2];
    _capturedElements.push_back(arc);
    _changes.add(*drawing(), arc);
    drawingUpdate(DrawingChange::GeometryBestFit);
    CaptureShapeCommand::executeCommand(shouldContinue);
}

CaptureCommand::Succession CaptureArcCommand::successionTo(const DesignCommand &command) const
{
    const CaptureArcCommand *previous = asCaptureArc(&command, row());
    // Both commands have to be continuous: a single arc followed by a continuous one restarts.
    return previous && previous->_isContinuous && _isContinuous ? Succession::Continue : Succession::Restart;
}

void CaptureArcCommand::updateInputRequirementAndHint()
{
    // With one point taken the step is 2 and Hint2 shows; with three it is 4, past the last step,
    // and no hint is sent.
    const int step = int(_capturePoints.size()) + 1;
    if (step <= maxSteps())
        notifyHint(step == 1 ? description() : textOf(QString("CaptureArcCommand_Hint%1").arg(step)), step);
}

void CaptureArcCommand::onSettingSet(const QString &)
{
    _isContinuous = getSetting<bool>(kContinuous);
    startOver();
}

LogProperties CaptureArcCommand::parameters() const
{
    return CaptureShapeCommand::parameters()
        << std::pair(QString("edgeStyle"), QString::number(edgeStyleIdentifier()));
}

} // namespace vardel
