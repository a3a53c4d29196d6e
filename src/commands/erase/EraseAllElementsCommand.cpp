/*
 * Takes the elements and captured points off the page in one run, then starts the command that
 * erases single elements. The elements go through _changes, while the captured points are
 * remembered in this class, which has to remove and restore them itself in undo() and redo().
 */
#include "commands/erase/EraseAllElementsCommand.h"

#include "core/TextOf.h"
#include "model/elements/CapturedPointElement.h"
#include "session/SessionContext.h"

namespace vardel {

const CommandRow EraseAllElementsCommand::kRow
    = commandRow<EraseAllElementsCommand>("EraseAllElementsCommand", CommandGroup::Erase, "delete_sweep");

void EraseAllElementsCommand::executeCommand(bool)
{
    const auto self = shared_from_this(); // the next command replaces this one
    if (DrawingEntity *page = drawing()) {
        for (const ElementPtr &element : page->elements)
            _changes.remove(element);
        // Taken before the removal, since undo() and redo() know the points only from here.
        _capturedPoints = page->capturedPoints;
        if (!_changes.isEmpty() || !_capturedPoints.empty()) {
            removeCapturedPoints();
            drawingUpdate(DrawingChange::GeometryBounds);
            TemplatingCommand::executeCommand(false);
            notifyInformation(textOf("EraseAllElementsCommand_Done"));
        }
    }
    session().commands.createCommand("EraseElementCommand", true);
}

void EraseAllElementsCommand::removeCapturedPoints()
{
    // Only the remembered points go, so on a redo others on the page stay.
    std::erase_if(drawing()->capturedPoints, [this](const auto &point) {
        return std::ranges::find(_capturedPoints, point) != _capturedPoints.end();
    });
}

void EraseAllElementsCommand::undo()
{
    auto &points = drawing()->capturedPoints;
    // They return to the front, ahead of points now on the page.
    points.insert(points.begin(), _capturedPoints.begin(), _capturedPoints.end());
    TemplatingCommand::undo();
}

void EraseAllElementsCommand::redo()
{
    removeCapturedPoints();
    TemplatingCommand::redo();
}

} // namespace vardel
