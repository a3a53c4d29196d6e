/*
 * Merges copies of other pages into the current one and centres the result on the origin. The
 * static entry shows the target, creates the command and hands it the sources; combinePages then
 * runs it and, if asked, deletes the sources after saving. Copied elements are recorded as changes
 * for undo, while captured points and the shift are kept by this class itself.
 */
#include "commands/page/CombinePagesCommand.h"

#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

namespace vardel {

static constexpr float kGap = 25.4f;

const CommandRow CombinePagesCommand::kRow
    = commandRow<CombinePagesCommand>("CombinePagesCommand", CommandGroup::Unknown, "merge");

QCoro::Task<bool> CombinePagesCommand::combine(
    std::shared_ptr<DrawingContext> target, DrawingList sources, bool deletesSources,
    bool includesCapturedPoints)
{
    target->job.showDrawing(target);
    const auto command = std::dynamic_pointer_cast<CombinePagesCommand>(
        target->job.session.commands.createCommand(kRow.type, true));
    if (!command)
        co_return false;
    // The target may be among the sources; left in, it would be merged into itself and could then
    // be deleted.
    std::erase(sources, target);
    command->sources = sources;
    command->deletesSources = deletesSources;
    command->includesCapturedPoints = includesCapturedPoints;
    co_return co_await command->combinePages();
}

QCoro::Task<bool> CombinePagesCommand::combinePages()
{
    const auto self = shared_from_this();
    const auto open = session().shared_from_this();
    // Asked before the run, because executeCommand ends the command.
    const bool isReady = isReadyToExecute();
    const auto target = isReady ? drawingContext()->shared_from_this() : nullptr;
    _isFinal = deletesSources; // also while the page is being stored
    executeCommand(false);
    if (!isReady || !deletesSources)
        co_return isReady;

    co_await SessionContext::whenSaved(open);
    bool areDeleted = false;
    // The sources go only if the target still exists and is stored, else the merged content could
    // be lost with them.
    if (!target->entity.isDeleted() && !target->saver.isUnsaved())
        areDeleted = co_await open->job->deleteDrawings(sources);
    if (!areDeleted)
        notifyError(textOf("Page_NotDeleted"));
    // Set from what really happened: it stays true if even one source is gone.
    _isFinal = std::ranges::any_of(sources, [](const auto &page) { return page->entity.isDeleted(); });
    emit open->events.drawingUndoRedoHistoryChanged(target.get());
    co_return areDeleted;
}

void CombinePagesCommand::executeCommand(bool)
{
    const auto self = shared_from_this(); // it ends itself
    if (isReadyToExecute()) {
        addCopies();
        _place = PagePlace(*drawing());
        // Moving by the negated centre puts it on the origin: a centre at (30, 20) gives the shift
        // (-30, -20).
        const Point center = drawing()->boundingBox().center();
        _shift = {-center.x, -center.y};
        drawing()->zeroZeroAlignElements(_shift.x, _shift.y);
        drawingUpdate(DrawingChange::GeometryBestFit);
        TemplatingCommand::executeCommand(false);
    }
    session().commands.cancelCommand();
}

void CombinePagesCommand::addCopies()
{
    DrawingEntity &page = *drawing();
    // The old counts mark where the additions begin. If 10 elements become 14, the last 4 are
    // taken off and added again through _changes, which records them.
    const auto elementCount = std::ptrdiff_t(page.elements.size());
    const auto pointCount = std::ptrdiff_t(page.capturedPoints.size());
    for (const auto &source : sources) {
        JobContext::combineDrawings(source->entity, page, kGap, includesCapturedPoints);
        page.finalizeForRendering();
    }
    const ElementList copies(page.elements.begin() + elementCount, page.elements.end());
    page.elements.erase(page.elements.begin() + elementCount, page.elements.end());
    for (const ElementPtr &copy : copies)
        _changes.add(page, copy);
    _addedPoints.assign(page.capturedPoints.begin() + pointCount, page.capturedPoints.end());
}

// Sums are rounded, so each element then goes to exactly where it was.
void CombinePagesCommand::shift(Point by)
{
    // The place before the move is kept for the opposite step, so undo and redo hand it back and
    // forth.
    PagePlace now(*drawing());
    drawing()->zeroZeroAlignElements(by.x, by.y);
    _place.swap();
    _place = std::move(now);
}

void CombinePagesCommand::undo()
{
    // The move back comes first, so the added points are compared while the page stands where it
    // did when addCopies noted them.
    shift({-_shift.x, -_shift.y});
    std::erase_if(drawing()->capturedPoints, [this](const auto &point) {
        return std::ranges::find(_addedPoints, point) != _addedPoints.end();
    });
    TemplatingCommand::undo();
}

void CombinePagesCommand::redo()
{
    auto &points = drawing()->capturedPoints;
    // Put back before the shift, in the reverse order of undo.
    points.insert(points.end(), _addedPoints.begin(), _addedPoints.end());
    shift(_shift);
    TemplatingCommand::redo();
}

} // namespace vardel
