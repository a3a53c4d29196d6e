/*
 * Shifts the page so that the picked point lands on 0,0, and can take that back and repeat it. The
 * shift and a record of the places are kept from executeCommand() on, because undo() and redo()
 * both work from them.
 */
#include "commands/draw/LayoutSetZeroZeroOriginCommand.h"

#include "model/elements/ReferencePointElement.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

const CommandRow LayoutSetZeroZeroOriginCommand::kRow = commandRow<LayoutSetZeroZeroOriginCommand>(
    "LayoutSetZeroZeroOriginCommand", CommandGroup::DropIn, "origin", {}, "");

LayoutSetZeroZeroOriginCommand::LayoutSetZeroZeroOriginCommand(SessionContext &session, const CommandRow &row)
    : DrawCommand(session, row)
{
    begin();
}

ElementList LayoutSetZeroZeroOriginCommand::make(const DesignElementList &picks) const
{
    return {std::make_shared<ReferencePointElement>(picks.first().point)};
}

void LayoutSetZeroZeroOriginCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    // A point at (3, 4) gives a shift of (-3, -4). The places must be recorded before the elements
    // move, or undo() would have nothing to return to.
    _shift = Point{0, 0} - _selectedElements.first().point;
    _place = PagePlace(*drawing());
    drawing()->zeroZeroAlignElements(_shift.x, _shift.y);
    drawingUpdate(DrawingChange::GeometryBestFit);
    TemplatingCommand::executeCommand(true);
}

// What is measured from now on moves along. The sums are rounded, so each element then goes to exactly where
// it was.
void LayoutSetZeroZeroOriginCommand::moveBack(Point shift)
{
    // Taken before the shift, this record becomes _place at the end, ready for the opposite step.
    PagePlace now(*drawing());
    drawing()->zeroZeroAlignElements(shift.x, shift.y);
    _place.swap();
    _place = std::move(now);
}

void LayoutSetZeroZeroOriginCommand::undo()
{
    moveBack(Point{0, 0} - _shift);
    DrawCommand::undo();
}

void LayoutSetZeroZeroOriginCommand::redo()
{
    moveBack(_shift);
    DrawCommand::redo();
}

} // namespace vardel
