/*
 * Erases the tapped element at once, or asks first when it belongs to a container. Either way the
 * choice ends up in _target, and executeCommand() tests whether that is still live before it
 * erases. The question runs as a coroutine, so the command may have been replaced when the answer
 * comes.
 */
#include "commands/erase/EraseElementCommand.h"

#include "commands/base/PagePieces.h"
#include "core/TextOf.h"

namespace vardel {

const CommandRow EraseElementCommand::kRow
    = commandRow<EraseElementCommand>("EraseElementCommand", CommandGroup::Erase, "eraser");

EraseElementCommand::EraseElementCommand(SessionContext &session, const CommandRow &row)
    : TemplatingCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::ElementAndReferenceOnTop;
}

void EraseElementCommand::look(Point point, bool isMouseMove)
{
    // While the question is open, moves and taps are ignored, so no second question can start.
    if (!_isAsking)
        requestHit(filter::kAny, point, isMouseMove);
}

void EraseElementCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    clearRolloverElements();
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    if (hit.container)
        return askWhatToErase(hit);
    _target = {hit.element, {}};
    executeCommand(true);
}

void EraseElementCommand::askWhatToErase(const HitResult &hit)
{
    _isAsking = true;
    await([this, hit]() -> QCoro::Task<> {
        const PromptText question(
            textOf("EraseElementCommand_DropinTitle"), textOf("EraseElementCommand_DropinMessage"),
            textOf("EraseElementCommand_Element"), textOf("EraseElementCommand_Dropin"));
        const PopupResult answer = co_await designer().prompt(question);
        // Reset before the checks, so that no way out leaves the command ignoring input.
        _isAsking = false;
        if (!isCurrent() || answer == PopupResult::None)
            co_return;
        // Primary erases the hit element within its container. Secondary makes the container
        // itself the target, with no container around it.
        _target = {hit.element, hit.container};
        if (answer == PopupResult::Secondary)
            _target = {hit.container, {}};
        executeCommand(true);
    });
}

bool EraseElementCommand::isReadyToExecute() const
{
    return isLive(_target);
}

void EraseElementCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    // Decides which bounds are updated: those of the annotations for a label, those of the
    // geometry for the rest.
    const ElementType type = _target.element->type();
    const bool isLabel = type == ElementType::Text || type == ElementType::AnnotationLineMeasurement
        || type == ElementType::AnnotationAngleMeasurement;
    erase(_changes, _target);
    drawingUpdate(isLabel ? DrawingChange::AnnotationBounds : DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

LogProperties EraseElementCommand::parameters() const
{
    // The target may still be empty when this is called.
    return {{"targetElement", _target.element ? _target.element->toShortString() : QString()}};
}

} // namespace vardel
