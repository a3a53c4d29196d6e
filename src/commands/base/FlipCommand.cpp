#include "commands/base/FlipCommand.h"

#include "session/SessionContext.h"

namespace vardel {

FlipCommand::FlipCommand(SessionContext &session, const CommandRow &row, Flip flip)
    : TemplatingCommand(session, row)
    , _flip(flip)
{
}

void FlipCommand::executeCommand(bool)
{
    const auto self = shared_from_this(); // it ends itself
    DrawingEntity *page = drawing();
    const auto isLive = [](const ElementPtr &element) { return !element->isDeleted; };
    if (page && std::ranges::any_of(page->elements, isLive)) {
        _place = PagePlace(*page);
        (page->*_flip)();
        drawingUpdate(DrawingChange::GeometryBestFit);
        TemplatingCommand::executeCommand(false);
    }
    session().commands.cancelCommand();
}

// What is measured from now on goes along. Sums are rounded, so each element then goes to exactly where it
// was.
void FlipCommand::flipBack()
{
    PagePlace now(*drawing());
    (drawing()->*_flip)();
    _place.swap();
    _place = std::move(now);
}

void FlipCommand::undo()
{
    flipBack();
    TemplatingCommand::undo();
}

void FlipCommand::redo()
{
    flipBack();
    TemplatingCommand::redo();
}

LogProperties FlipCommand::parameters() const
{
    const DrawingEntity *page = drawing();
    if (!page)
        return {};
    return {{"drawingId", page->id.toString(QUuid::WithoutBraces)}, {"name", page->displayName()}};
}

} // namespace vardel
