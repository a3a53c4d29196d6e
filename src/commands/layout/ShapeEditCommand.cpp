/*
 * Records moves and turns of the selected pieces as steps that can be undone. For a move the
 * caller first has the old state recorded, then notes the kind of change and executes. A change of
 * the angle setting takes another path: a second command of the same type, kept in _turn, does the
 * turning, and each later value reworks that step instead of adding one.
 */
#include "commands/layout/ShapeEditCommand.h"

#include "render/LayoutScene.h"

namespace vardel {

using Mode = ShapeEditCommandMode;

static const auto kAngle = QStringLiteral("angle");
static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Angle, "angle"}};

const CommandRow ShapeEditCommand::kRow
    = commandRow<ShapeEditCommand>("ShapeEditCommand", CommandGroup::EditShape, "open_with", kInputs);

std::span<const SettingRow> ShapeEditCommand::settingRows()
{
    static const SettingRow rows[] = {{"angle", 0.f}}; // radians
    return rows;
}

void ShapeEditCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    LayoutCommand::initializeWithPreviousCommand(previous);
    const auto *edit = dynamic_cast<const ShapeEditCommand *>(previous);
    // After a step that goes on with the same pieces, the angle setting keeps its value and
    // becomes the new zero. If it stands at 0.5 and is then set to 0.7, the pieces turn by 0.2.
    if (edit && edit->_isFollowed)
        _angleBefore = getSetting<float>(kAngle);
    else
        setSetting(kAngle, 0.f, None);
}

void ShapeEditCommand::onShapeSelection()
{
    // The turn and the base angle are cleared before the setting. Should the notification lead
    // back to onSettingSet(), it finds no turn and a difference of 0, and does nothing.
    _turn.reset();
    _angleBefore = 0;
    setSetting(kAngle, 0.f, Notify);
}

void ShapeEditCommand::onSettingSet(const QString &key)
{
    const float radians = getSetting<float>(kAngle) - _angleBefore;
    // A difference of 0 is ignored only while there is no turn yet. Afterwards it must go through,
    // as it brings the pieces back to where they started.
    if (key != kAngle || (!_turn && radians == 0) || shapeSelection().empty())
        return;
    if (!_turn) {
        _turn = std::make_shared<ShapeEditCommand>(session(), row());
        // Calls the base version on purpose: the override here could set the angle back to 0 while
        // the user is still changing it.
        _turn->LayoutCommand::initializeWithPreviousCommand(this);
    }
    _turn->turnTo(radians);
}

void ShapeEditCommand::turnTo(float radians)
{
    const bool isFirst = _changes.isEmpty();
    if (!isFirst) {
        // Brings back the state before the turn, so the full angle is applied to it. Going from
        // 0.1 to 0.3 restores the pieces and turns them by 0.3, not by another 0.2.
        _changes.exchange(*layout()); // many small turns would add up their rounding
        _changes = {};
    }
    modifySelection();
    const Shapes shapes = shapeSelection();
    for (const Shape &shape : shapes)
        shape->rotate(radians);
    LayoutScene(*layout()).settle(shapes);
    rotateUi(radians);
    // Only the first value executes and makes a step. Later ones find _changes filled, replace its
    // content and just report the move.
    if (isFirst)
        executeCommand(false);
    else
        layoutUpdate(LayoutChange::ShapeMove, false);
}

// What was turned stays.
void ShapeEditCommand::abandon()
{
    _turn.reset();
    LayoutCommand::abandon();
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
    // The value 12 includes the 4 of Rotate, so a test for that flag also holds for an entered
    // angle.
    add(Mode::DesignerSettingsRotate);
    _radiansDelta = radians;
}

bool ShapeEditCommand::isReadyToExecute() const
{
    // Without an earlier modifySelection() there is no record of the old state, and execution does
    // nothing.
    return _mode && !_changes.isEmpty() && !shapeSelection().empty();
}

void ShapeEditCommand::executeCommand(bool shouldContinue)
{
    if (!isReadyToExecute())
        return;
    layoutUpdate(LayoutChange::ShapeMove, false);
    // Set before the base class runs, because the next command reads it in
    // initializeWithPreviousCommand().
    _isFollowed = shouldContinue;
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
