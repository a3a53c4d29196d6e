#include "commands/layout/ShapeEditCommand.h"

namespace vardel {

using Mode = ShapeEditCommandMode;

const CommandRow ShapeEditCommand::kRow
    = commandRow<ShapeEditCommand>("ShapeEditCommand", CommandGroup::EditShape, "open_with");

std::span<const SettingRow> ShapeEditCommand::settingRows()
{
    static const SettingRow rows[] = {{"angle"}}; // radians
    return rows;
}

void ShapeEditCommand::modifySelection()
{
    if (layout())
        _changes.modify(*layout(), shapeSelection());
}

void ShapeEditCommand::offset(float deltaX, float deltaY)
{
    add(Mode::Offset);
    _offsetDelta = {deltaX, deltaY};
}

void ShapeEditCommand::offsetStart(Point point)
{
    add(Mode::OffsetPoint);
    _offsetStart = point;
}

void ShapeEditCommand::offsetEnd(Point point)
{
    add(Mode::OffsetPoint);
    if (_offsetStart.isValid())
        _offsetDelta = {_offsetStart.x - point.x, _offsetStart.y - point.y};
}

void ShapeEditCommand::rotate(float radians)
{
    add(Mode::Rotate);
    _radiansDelta += radians;
}

void ShapeEditCommand::rotateUi(float radians)
{
    add(Mode::DesignerSettingsRotate);
    _radiansDelta = radians;
}

bool ShapeEditCommand::isReadyToExecute() const
{
    return _mode && !_changes.isEmpty() && !shapeSelection().empty();
}

void ShapeEditCommand::executeCommand(bool shouldContinue)
{
    if (!isReadyToExecute())
        return;
    layoutUpdate(LayoutChange::ShapeMove, false);
    LayoutCommand::executeCommand(shouldContinue);
}

LogProperties ShapeEditCommand::parameters() const
{
    const Shapes shapes = shapeSelection();
    return buildParameterList("shape", ElementList(shapes.begin(), shapes.end()))
        + LogProperties{
            {"mode", QString::number(_mode)},
            {"offset", _offsetDelta.toString()},
            {"radians", QString::number(_radiansDelta)}};
}

} // namespace vardel
