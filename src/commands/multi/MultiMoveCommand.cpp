/*
 * Moves the chosen elements in one of two ways, picked by a setting. When dragging, pointer down
 * makes copies, pointer moves shift these, and pointer up applies the whole distance to the real
 * elements. By points, the first click takes a snap point of the set and the second a snap point
 * outside it. Both ways meet in moveTo(), which needs _from to be set and changes the set only
 * once.
 */
#include "commands/multi/MultiMoveCommand.h"

#include "core/TextOf.h"
#include "model/elements/Lists.h"
#include "render/DrawingDisplay.h"
#include "session/SessionContext.h"

namespace vardel {

using Input = DesignCommandInputTypes;

std::span<const SettingRow> MultiMoveCommand::settingRows()
{
    static const SettingRow rows[] = {{"multiMoveMode", false}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Toggle, "multiMoveMode"}};

const CommandRow MultiMoveCommand::kRow
    = commandRow<MultiMoveCommand>("MultiMoveCommand", CommandGroup::Multi, "open_with", kInputs);

MultiMoveCommand::MultiMoveCommand(SessionContext &session, const CommandRow &row)
    : SetCommand(session, row)
{
    _requiredCommandInput
        = isByPoints() ? Input::SnapPointWithElementOverlay : Input::MousePositionWithElementOverlay;
    if (isByPoints())
        _hintText = textOf("MultiMoveCommand_Hint1");
}

bool MultiMoveCommand::isByPoints() const
{
    return getSetting<bool>("multiMoveMode");
}

void MultiMoveCommand::updateInputRequirementAndHint()
{
    // Worked out anew here, since the setting can change after the constructor has chosen the
    // input.
    _requiredCommandInput
        = isByPoints() ? Input::SnapPointWithElementOverlay : Input::MousePositionWithElementOverlay;
    if (!isByPoints())
        notifyHint(description(), 1);
    else if (!_from.isValid())
        notifyHint(textOf("MultiMoveCommand_Hint1"), 1);
    else
        notifyHint(textOf("MultiMoveCommand_Hint2"), 2);
}

void MultiMoveCommand::onSettingSet(const QString &)
{
    // A half-finished move of one kind makes no sense in the other, so the start point and the
    // copies are dropped.
    startOver();
}

void MultiMoveCommand::startOver()
{
    _from = {};
    _dragged.clear();
    _rollOverElements.clear();
    selectionChanged(true);
}

void MultiMoveCommand::onPointerCancel()
{
    if (!isByPoints()) // a point that was tapped stays
        startOver();
}

void MultiMoveCommand::undoLastStep()
{
    SetCommand::undoLastStep();
    // The start point belonged to the step that was taken back, so the next move has to choose its
    // own.
    startOver();
}

void MultiMoveCommand::onPointerDown(Point point, const HitResult *)
{
    if (isByPoints() || !point.isValid())
        return;
    _from = _to = point;
    // Only copies follow the pointer; the set itself stays untouched until the release, so a
    // cancelled drag has nothing to put back.
    _dragged = cloneTree(set());
}

void MultiMoveCommand::onPointerMove(Point point, std::chrono::milliseconds)
{
    if (isByPoints())
        return look(point, true);
    if (_dragged.empty() || !point.isValid())
        return;
    for (const ElementPtr &copy : _dragged) {
        // Shifts by the way since the last event, as the copies have already moved. Pressed at (0,
        // 0) and moved to (3, 0) and then (5, 0), they go by 3 and then by 2.
        copy->offset(point.x - _to.x, point.y - _to.y);
        copy->finalizeGeometry();
    }
    _to = point;
    designer().uxUpdate(UxDesignerUpdateType::Selection);
}

void MultiMoveCommand::onPointerUp(Point point, std::chrono::milliseconds)
{
    if (isByPoints() || _dragged.empty())
        return;
    _dragged.clear();
    // A release without a valid point ends the move at the last valid position of the drag.
    moveTo(point.isValid() ? point : _to);
}

void MultiMoveCommand::onPagePointClicked(Point point)
{
    if (isByPoints()) // the crossings known may be those from before the last move
        whenAdorned([this, point] { look(point, false); });
}

void MultiMoveCommand::look(Point point, bool isMouseMove)
{
    onHitRequest(
        {.pagePoint = point,
         .elementTypes = filter::kSnapPoints,
         .inputType = Input::SnapPointWithElementOverlay,
         .operatesOn = DesignCommandOperatesOn::All,
         .isMouseMove = isMouseMove});
}

void MultiMoveCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    preferHits(hits, !_from.isValid());
    SetCommand::onHitResult(request, std::move(hits));
}

void MultiMoveCommand::onSnapPointSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    // The first point must lie on the set and the second must not. With no start yet, an element
    // outside the set gives false == false and is refused; with a start, one inside gives true ==
    // true.
    if (isInSet(*hit.element) == _from.isValid())
        return notifyInformation(
            textOf(_from.isValid() ? "MultiMoveCommand_Error1" : "MultiMoveCommand_Error"));
    _rollOverElements.clear();
    if (_from.isValid())
        return moveTo(hit.point);
    // The first click changes no element; it only stores where the move begins and refreshes the
    // display.
    _from = hit.point;
    selectionChanged(true);
}

void MultiMoveCommand::moveTo(Point point)
{
    // With nothing to move, the start point and the copies are cleared and no step is made.
    if (set().empty())
        return startOver();
    _to = point;
    // Every element gets the same full distance from start to end. From (2, 2) to (5, 2) that is
    // (3, 0), however many pointer events lay between.
    changeSet([by = _to - _from](Element &element) { element.offset(by.x, by.y); });
    executeCommand(true);
}

void MultiMoveCommand::preview(DisplayList &list) const
{
    const Units units = session().units();
    // While dragging, the copies are drawn in the running style at their shifted place. The list
    // is empty otherwise.
    for (const ElementPtr &copy : _dragged)
        addElement(list, *copy, DrawingStyle::Running, &units);
    if (isByPoints())
        addSnapPoint(list, _from, DrawingStyle::Selected);
}

LogProperties MultiMoveCommand::parameters() const
{
    return SetCommand::parameters()
        + LogProperties{{"fromPoint", _from.toString()}, {"toPoint", _to.toString()}};
}

} // namespace vardel
