/*
 * Clones the set and adds the clones to the page shown or to one the user chooses. A tap and a
 * direct execute both end in executeCommand, which either pastes at once or opens the page choice
 * first. Both ways meet in paste, which places the copies, adds them and passes them to
 * MultiMoveCommand as its set.
 */
#include "commands/multi/MultiPasteToPageCommand.h"

#include "core/TextOf.h"
#include "model/elements/Lists.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"

namespace vardel {

std::span<const SettingRow> MultiPasteToPageCommand::settingRows()
{
    static const SettingRow rows[] = {{"pasteHereMode", true}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "pasteHereMode"},
       {CommandInputRow::Execute, "selectDrawing", 0, "", "pasteHereMode", 1 << 0}};

const CommandRow MultiPasteToPageCommand::kRow = commandRow<MultiPasteToPageCommand>(
    "MultiPasteToPageCommand", CommandGroup::Multi, "content_paste_go", kInputs);

MultiPasteToPageCommand::MultiPasteToPageCommand(SessionContext &session, const CommandRow &row)
    : SetCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::PagePointWithElementOverlay;
    if (!isHere())
        _hintText = textOf("MultiPasteToPageCommand_SelectHint");
}

void MultiPasteToPageCommand::updateInputRequirementAndHint()
{
    notifyHint(isHere() ? description() : textOf("MultiPasteToPageCommand_SelectHint"), 1);
}

void MultiPasteToPageCommand::onPagePointClicked(Point point)
{
    _clicked = point;
    executeCommand(true);
}

void MultiPasteToPageCommand::executeCommand(bool)
{
    // While the choice of a page is open, further taps start nothing, so there is one question at
    // a time.
    if (set().empty() || _isAsking)
        return;
    if (isHere())
        paste(drawingContext());
    else
        askForPage();
}

void MultiPasteToPageCommand::askForPage()
{
    const DrawingSelectArgs args(
        DrawingSelectMode::Single, textOf("MultiPasteToPageCommand_SelectTitle"),
        textOf("MultiPasteToPageCommand_SelectHint"));
    _isAsking = true;
    // The source page is held by a shared pointer, as it must outlive the wait and is compared
    // with the page shown afterwards.
    await([this, args, source = drawingContext()->shared_from_this()]() -> QCoro::Task<> {
        const DrawingList chosen = co_await designer().selectDrawings(args);
        // Cleared before the early return, so that a cancelled choice can be followed by a new
        // try.
        _isAsking = false;
        // Whoever let the user choose may show the page already, and has ended this command with it.
        if (chosen.empty() || !(isCurrent() || drawingContext() == chosen.front().get()))
            co_return;
        jobContext()->showDrawing(chosen.front());
        // Pasting works on the page shown, so it waits for proof that the chosen one really is.
        if (drawingContext() == chosen.front().get())
            paste(source.get());
    });
}

void MultiPasteToPageCommand::paste(const DrawingContext *source)
{
    const ElementList originals = set(), copies = cloneTree(originals);
    const bool isOnOwnPage = source == drawingContext();
    // Must come before the originals are flagged as deleted: place looks for elements at an axis
    // and skips deleted ones.
    place(copies, isOnOwnPage);
    // A page takes no second text that equals another one, but the copy is about to be moved away from it.
    for (const ElementPtr &element : originals)
        element->isDeleted = true;
    for (const ElementPtr &copy : copies)
        _changes.add(*drawing(), copy);
    // The flag is only borrowed for the time of adding; the originals stay on their page.
    for (const ElementPtr &element : originals)
        element->isDeleted = false;

    drawingUpdate(isOnOwnPage ? DrawingChange::GeometryBounds : DrawingChange::GeometryBestFit);
    SetCommand::executeCommand(false);
    continueWith("MultiMoveCommand", _changes.added());
}

// On the tapped place, or from the origin. A page that is drawn from its axes keeps them: there the copies
// lie on the originals until they are moved.
void MultiPasteToPageCommand::place(const ElementList &copies, bool isOnOwnPage) const
{
    const auto isAtAxis = [](const ElementPtr &element) {
        return !element->isDeleted && (element->origin().hasZeroZero() || element->start().hasZeroZero());
    };
    if (isOnOwnPage && std::ranges::any_of(drawing()->elements, isAtAxis))
        return;
    const Rect box = boundingBoxOf(copies);
    // With a tap at (10, 8) and a box centred on (4, 3) the copies move by (6, 5). Without one, a
    // box with left 2 and top 1 moves by (-2, -1), so that its corner lies on the origin.
    const Point by = _clicked.isValid() ? _clicked - box.center() : Point{-box.left, -box.top};
    for (const ElementPtr &copy : copies)
        copy->offset(by.x, by.y);
}

LogProperties MultiPasteToPageCommand::parameters() const
{
    const DrawingEntity *page = drawing();
    if (!page)
        return SetCommand::parameters();
    return SetCommand::parameters()
        + LogProperties{
            {"drawingId", page->id.toString(QUuid::WithoutBraces)}, {"drawingName", page->displayName()}};
}

} // namespace vardel
