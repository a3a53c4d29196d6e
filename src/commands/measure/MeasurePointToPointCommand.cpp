/*
 * Measures the straight distance between two snap points. Hovering highlights a point and a click
 * selects it; the selection itself holds the state, and preview() draws the length as soon as it
 * has two entries.
 */
#include "commands/measure/MeasurePointToPointCommand.h"

#include "commands/base/Measured.h"
#include "commands/base/Preview.h"
#include "core/TextOf.h"
#include "session/SessionContext.h"

namespace vardel {

const CommandRow MeasurePointToPointCommand::kRow
    = commandRow<MeasurePointToPointCommand>("MeasurePointToPointCommand", CommandGroup::Measure, "points");

MeasurePointToPointCommand::MeasurePointToPointCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::SnapPoint;
}

void MeasurePointToPointCommand::onSnapPointSelected(const HitResult &hit, const HitRequest &request)
{
    // Checked before the hover case too, so a hit without a usable point neither highlights nor
    // selects.
    if (!hit.point.isValid())
        return;
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    // A third point clears the finished pair and becomes the first of a new one.
    if (_selectedElements.size() >= 2)
        selectionClear(true);
    clearRolloverElements();
    // Compares positions, not elements: the shared corner of two lines is refused as the second
    // point even if it was hit through the other line.
    if (!_selectedElements.isEmpty() && _selectedElements.first().point.equals(hit.point))
        return notifyInformation(textOf("MeasurePointToPointCommand_Error"));
    selectionAddElementPoint(hit.element, hit.pointType, hit.point);
}

void MeasurePointToPointCommand::updateInputRequirementAndHint()
{
    const bool isSecond = _selectedElements.size() == 1;
    notifyHint(isSecond ? textOf("MeasurePointToPointCommand_Hint1") : description(), isSecond ? 2 : 1);
}

void MeasurePointToPointCommand::preview(DisplayList &list) const
{
    if (_selectedElements.size() == 2)
        addPreview(
            list, {pinnedLength(_selectedElements[0].point, _selectedElements[1].point)}, session().units());
}

} // namespace vardel
