/*
 * Pins a measured length to the page as a label in two stages. While measured() is missing, taps
 * pick what to measure and the preview shows _hovered; after that the pointer moves the preview
 * and a tap on the page fixes the side. placed() serves both the preview and the final label, so
 * the label lands where it was shown.
 */
#include "commands/base/LengthLabelCommand.h"

#include "commands/base/Measured.h"
#include "commands/base/Preview.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/Element.h"
#include "session/SessionContext.h"

namespace vardel {

LengthLabelCommand::LengthLabelCommand(
    SessionContext &session, const CommandRow &row, DesignCommandInputTypes pickInput, const char *apartMode)
    : EdgeWorkCommand(session, row)
    , _pickInput(pickInput)
    , _apartMode(apartMode)
{
    _requiredCommandInput = pickInput;
}

Segment LengthLabelCommand::placed(Segment length, Point side) const
{
    if (!side.isValid())
        return length;
    // For a length from (0, 0) to (100, 0) and a tap at (50, 30), the label moves 30 away. Set
    // apart with an offset of 12, it moves 12, and the tap decides only the side.
    const double distance = isSetApart() ? getSetting<float>("offset")
                                         : geometry::shortestDistanceToPoint(length.a, length.b, side);
    const auto moved = geometry::getOffsetLineByReferencePoint(length.a, length.b, float(distance), side);
    return {moved.start, moved.end};
}

void LengthLabelCommand::onPointerMove(Point point, std::chrono::milliseconds time)
{
    _hovered = {};
    EdgeWorkCommand::onPointerMove(point, time);
}

void LengthLabelCommand::onPointerCancel()
{
    EdgeWorkCommand::onPointerCancel();
    _hovered = {};
    _pointer = {};
}

void LengthLabelCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    if (!request.isMouseMove)
        return placeToward(point);
    // A move only feeds the preview; _side stays unset, so that isReadyToExecute waits for a tap.
    _pointer = point;
    selectionChanged(false);
}

void LengthLabelCommand::placeToward(Point side)
{
    _side = side;
    executeCommand(true);
}

void LengthLabelCommand::executeCommand(bool)
{
    if (!isReadyToExecute() || !drawing())
        return;
    const Segment place = placed(measured(), _side);
    addLabel(pinnedLength(place.a, place.b));
}

void LengthLabelCommand::forgetPicks()
{
    // Without a side the command is no longer ready, and the next label cannot take over the old
    // one.
    _side = _pointer = {};
    EdgeWorkCommand::forgetPicks();
}

void LengthLabelCommand::updateInputRequirementAndHint()
{
    const bool wantsSide = measured().a.isValid();
    const int step = wantsSide ? sideStep() : int(_selectedElements.size()) + 1;
    // Once there is a length, the next tap has to be a place and not another pick. Step 1 shows
    // the description and step 2 the text ending in _Hint1.
    _requiredCommandInput = wantsSide ? DesignCommandInputTypes::PagePoint : _pickInput;
    notifyHint(step == 1 ? description() : textOf(QString("%1_Hint%2").arg(type()).arg(step - 1)), step);
}

void LengthLabelCommand::updateVisualAidInfo()
{
    const Segment length = measured();
    markSides(pinnedLength(length.a, length.b));
}

void LengthLabelCommand::preview(DisplayList &list) const
{
    const Segment length = measured();
    const Segment shown = length.a.isValid() ? placed(length, _pointer) : _hovered;
    if (allValid(shown.a, shown.b))
        addPreview(list, {pinnedLength(shown.a, shown.b)}, session().units());
}

} // namespace vardel
