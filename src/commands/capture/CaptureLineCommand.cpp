/*
 * Draws a line between two measured points and ties it to the one before, as the mode asks. In
 * continuous mode a new command begins at the _endPoint of its predecessor. In AutoFillet mode it
 * takes over the predecessor through joinTo(), and joinPreviousLine() moves an end of both lines
 * to their corner. That happens before the new line is added and before _endPoint is read from it.
 */
#include "commands/capture/CaptureLineCommand.h"

#include "core/TextOf.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

static const auto kMode = QStringLiteral("captureLineMode");

std::span<const SettingRow> CaptureLineCommand::settingRows()
{
    static const SettingRow rows[] = {{"captureLineMode", int(CaptureLineMode::Continuous)}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Choice, "captureLineMode", 3}, {CommandInputRow::NewElement, "newLine", 0, "laser"}};

const CommandRow CaptureLineCommand::kRow
    = commandRow<CaptureLineCommand>("CaptureLineCommand", CommandGroup::Capture, "captureLine", kInputs);

CaptureLineCommand::CaptureLineCommand(SessionContext &session, const CommandRow &row)
    : CaptureShapeCommand(session, row)
    , _mode(getSetting<CaptureLineMode>(kMode))
{
}

static const CaptureLineCommand *asCaptureLine(const DesignCommand *command, const CommandRow &row)
{
    // The same row object means the same class, which makes the cast valid; a null command gives
    // null.
    return command && &command->row() == &row ? static_cast<const CaptureLineCommand *>(command) : nullptr;
}

void CaptureLineCommand::initializeWithPreviousCommand(DesignCommand *command)
{
    const CaptureLineCommand *previous = asCaptureLine(command, row());
    if (!previous)
        return;
    // In two-point mode neither branch applies and the line takes nothing from its predecessor.
    if (_mode == CaptureLineMode::Continuous && previous->_endPoint.isValid())
        beginAt(previous->_endPoint);
    else if (_mode == CaptureLineMode::AutoFillet)
        joinTo(*previous);
}

void CaptureLineCommand::executeCommand(bool shouldContinue)
{
    if (!isReadyToExecute())
        return;
    const auto line = std::make_shared<LineElement>(_capturePoints[0]->origin(), _capturePoints[1]->origin());
    line->finalizeGeometry();
    line->edgeStyle = edgeStyleIdentifier();
    joinPreviousLine(*line);
    _capturedElements.push_back(line);
    // Read after the join: where the corner took the place of the measured end, the corner is the
    // end kept.
    _endPoint = line->end();
    _changes.add(*drawing(), line);
    drawingUpdate(DrawingChange::GeometryBestFit);
    CaptureShapeCommand::executeCommand(shouldContinue);
}

// Whether the corner lies at the other end: a wall may be measured toward it or away from it.
static bool isAtOther(Point corner, Point end, Point other)
{
    // Measures how far along the line the corner lies. From end (0, 0) to other (100, 0), a corner
    // at (110, 5) gives 11000, more than 7500, and belongs to the other end; one at (50, 0) gives
    // 5000 and does not.
    const Point way = other - end, toCorner = corner - end;
    return way.x * toCorner.x + way.y * toCorner.y > 0.75f * (way.x * way.x + way.y * way.y);
}

// Both lines are lengthened or cut to where they cross.
void CaptureLineCommand::joinPreviousLine(LineElement &line)
{
    if (_previousElements.empty() || !line.canFilletTo(*_previousElements.front()))
        return;
    Element &previous = *_previousElements.front();
    const Point corner = previous.findPointOfIntersectionWith(line, {}, false);
    // The previous line is entered as modified before its end moves. The new line needs no entry
    // here, as executeCommand() adds it afterwards.
    _changes.modify(_previousElements.front());
    // In doubt the end of the previous line meets the start of the new one, the usual order of
    // measuring.
    isAtOther(corner, previous.end(), previous.start()) ? previous.setStart(corner) : previous.setEnd(corner);
    isAtOther(corner, line.start(), line.end()) ? line.setEnd(corner) : line.setStart(corner);
}

bool CaptureLineCommand::restartsAfterUndo() const
{
    return _mode == CaptureLineMode::TwoPoint && _internalCapturePoints.size() == 1;
}

bool CaptureLineCommand::restartsAfterRedo() const
{
    return _mode == CaptureLineMode::TwoPoint && !_capturedElements.empty();
}

CaptureCommand::Succession CaptureLineCommand::successionTo(const DesignCommand &command) const
{
    const CaptureLineCommand *previous = asCaptureLine(&command, row());
    // A change of mode joins as AutoFillet does; two lines in the same other mode, or no line
    // before, give Continue.
    const bool joins = previous && (_mode != previous->_mode || _mode == CaptureLineMode::AutoFillet);
    return joins ? Succession::Join : Succession::Continue;
}

void CaptureLineCommand::updateInputRequirementAndHint()
{
    if (_capturePoints.empty())
        notifyHint(description(), 1);
    else if (_capturePoints.size() == 1)
        notifyHint(textOf("CaptureLineCommand_Hint2"), 2);
    designer().uxUpdate(UxDesignerUpdateType::Selection);
}

void CaptureLineCommand::onSettingSet(const QString &)
{
    // _mode is a copy of the setting and has to be read again before the command starts over.
    _mode = getSetting<CaptureLineMode>(kMode);
    _previousElements.clear(); // the next line stands by itself
    startOver();
}

} // namespace vardel
