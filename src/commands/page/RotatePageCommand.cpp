/*
 * New angles go through turnTo(), whether they come from the setting or from a tapped line. The
 * angle counts from how the page lay at first, so an earlier turn is taken back before the page is
 * turned again. The first turn puts the command on the undo stack and sets _isTurning, which
 * abandon() and undo() clear. A pointer position goes out as a hit request through look(), and the
 * answer comes back in onElementSelected() or onPagePointSelected().
 */
#include "commands/page/RotatePageCommand.h"

#include "core/Geometry.h"
#include "model/entities/DrawingEntity.h"
#include "session/SessionContext.h"

namespace vardel {

static const auto kAngle = QStringLiteral("rotatePage");

std::span<const SettingRow> RotatePageCommand::settingRows()
{
    static const SettingRow rows[] = {{"rotatePage", 0.f}};
    return rows;
}

const CommandRow RotatePageCommand::kRow
    = commandRow<RotatePageCommand>("RotatePageCommand", CommandGroup::Rotate, "rotate_90_degrees_ccw");

RotatePageCommand::RotatePageCommand(SessionContext &session, const CommandRow &row)
    : TemplatingCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::ElementOrPagePoint;
    setSetting(kAngle, 0.f, None); // each one starts anew
}

void RotatePageCommand::onSettingSet(const QString &key)
{
    if (key == kAngle)
        turnTo(geometry::degreesToRadians(getSetting<float>(kAngle)));
}

void RotatePageCommand::turnTo(double radians)
{
    DrawingEntity *page = drawing();
    if (!page || radians == _radians)
        return;
    // With 10 degrees shown and 11 asked for, the 10 are undone and the page is turned by 11, not
    // by 1 more.
    if (_isTurning) {
        _changes.undo(); // many small turns would add up their rounding
        _changes = {};
    } else {
        pushUndo(shared_from_this());
        _isTurning = true;
    }
    _radians = radians;
    _changes.modifyPage(*page);
    page->rotateElements(radians);
    drawingUpdate(DrawingChange::GeometryBestFit);
}

void RotatePageCommand::look(Point point, bool isMouseMove)
{
    onHitRequest(
        {.pagePoint = point,
         .elementTypes = isMouseMove ? ElementTypes(filter::kSansLabel) : ElementTypes(filter::kSnapPoints),
         .inputType = _requiredCommandInput,
         .hitTolerance = HitRequest::kSmallTolerance,
         .isMouseMove = isMouseMove});
}

void RotatePageCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove) {
        clearRolloverElements();
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    }
    if (hit.element->type() != ElementType::Line)
        return;
    // The line is measured as it lies now, while turnTo() counts from the start, so the rest is
    // added: at 10 degrees with 3 left, the page goes to 13.
    const double rest
        = geometry::findAngleDeltaBetweenPointsToNearest90(hit.element->start(), hit.element->end());
    if (std::abs(rest) <= geometry::kDoubleEqualityTolerance)
        return cancel(); // it lies as it should
    turnTo(_radians + rest);
    executeCommand(false);
}

void RotatePageCommand::onPagePointSelected(Point, const HitRequest &request)
{
    if (!request.isMouseMove)
        executeCommand(false);
}

void RotatePageCommand::executeCommand(bool shouldContinue)
{
    if (shouldContinue)
        session().commands.createCommand(type(), true);
    else
        session().commands.cancelCommand();
}

// However it ends, a turn that was seen stays.
void RotatePageCommand::abandon()
{
    // Clearing the flag here makes a second call do nothing, so one turn is reported and logged
    // once.
    if (!std::exchange(_isTurning, false))
        return;
    emit session().events.commandCompleted(this);
    journal("Template.Command", buildJournalParams());
}

void RotatePageCommand::undo()
{
    // A turn that was taken back must not be reported by a later abandon().
    _isTurning = false;
    TemplatingCommand::undo();
    if (isCurrent()) // what is turned next is a step of its own
        session().commands.createCommand(type());
}

LogProperties RotatePageCommand::parameters() const
{
    return {
        {"rotation", QString::number(_radians)},
        {"degrees", QString::number(geometry::radiansToDegrees(_radians))}};
}

} // namespace vardel
