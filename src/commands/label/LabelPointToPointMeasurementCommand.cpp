/*
 * Labels the distance between two tapped snap points, with a further tap for the side. The points
 * live in the selection, and measured derives the segment from them at each call, so no second
 * copy has to be kept in step. With an offset above zero the base class places the label toward
 * the side.
 */
#include "commands/label/LabelPointToPointMeasurementCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"

namespace vardel {

std::span<const SettingRow> LabelPointToPointMeasurementCommand::settingRows()
{
    static const SettingRow rows[] = {{"offset", 5.08f}, {"offsetMode", false}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {
    {CommandInputRow::Toggle, "offsetMode"}, {CommandInputRow::Length, "offset", 0, "", "offsetMode", 0b10}};

const CommandRow LabelPointToPointMeasurementCommand::kRow = commandRow<LabelPointToPointMeasurementCommand>(
    "LabelPointToPointMeasurementCommand", CommandGroup::Label, "points", kInputs);

LabelPointToPointMeasurementCommand::LabelPointToPointMeasurementCommand(
    SessionContext &session, const CommandRow &row)
    : LengthLabelCommand(session, row, DesignCommandInputTypes::SnapPoint, "offsetMode")
{
}

Segment LabelPointToPointMeasurementCommand::measured() const
{
    // With fewer than two points there is no length yet, which an empty segment tells.
    if (_selectedElements.size() < 2)
        return {};
    // Ordered from the left, so it does not matter which point was tapped first.
    return geometry::reorderPointsByLeftMost(_selectedElements[0].point, _selectedElements[1].point);
}

// Without an offset it lies on its points, wherever the last tap was.
Segment LabelPointToPointMeasurementCommand::placed(Segment length, Point side) const
{
    return getSetting<float>("offset") > 0 ? LengthLabelCommand::placed(length, side) : length;
}

void LabelPointToPointMeasurementCommand::onSnapPointSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    if (!hit.point.isValid() || hit.pointType == ElementPointType::None)
        return;
    // The same point twice would give a length of zero, so the tap is refused and the first pick
    // stays.
    if (!_selectedElements.isEmpty() && _selectedElements.first().point.equals(hit.point))
        return notifyInformation(textOf("LabelPointToPointMeasurementCommand_Error"));
    clearRolloverElements();
    selectionAddElementPoint(hit.element, hit.pointType, hit.point);
}

} // namespace vardel
