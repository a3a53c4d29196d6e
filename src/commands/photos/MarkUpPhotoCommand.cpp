/*
 * A mark arrives in addSerializableMarkUp(), is appended to the photo's entity and saved, and the
 * command goes on the undo stack of the open page, if there is one. The tools are held in
 * settings, and kTools maps the mode among them to name, icon and hint. A following command of
 * this kind takes over the photo and the tool; one that starts afresh takes the first selected
 * photo, if any, and resets the mode.
 */
#include "commands/photos/MarkUpPhotoCommand.h"

#include "commands/photos/DeletePhotosCommand.h"
#include "commands/photos/PhotosCommand.h"
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"

namespace vardel {

static constexpr const char *kMode = "markupMode", *kBlack = "#ff000000";

std::span<const SettingRow> MarkUpPhotoCommand::settingRows()
{
    static const SettingRow rows[] = {{"markupHighlightColor", kBlack}, {"markupHighlightSize", 12},
                                      {"markupPenColor", kBlack},       {"markupPenSize", 4},
                                      {"markupTextColor", kBlack},      {"markupTextSize", 12},
                                      {"markupSinglePhotoView", true},  {"markupShapeDetection", true},
                                      {"markupArrowSize", 4},           {"markupArrowColor", kBlack},
                                      {"markupStencilWidth", 500},      {"markupStencilHeight", 500},
                                      {"markupStencilName", ""},        {kMode, int(PhotoMarkUpMode::Pen)}};
    return rows;
}

const CommandRow MarkUpPhotoCommand::kRow = commandRow<MarkUpPhotoCommand>(
    "MarkUpPhotoCommand", CommandGroup::PhotoView, "draw", {}, nullptr, CommandEnd::Done);

// The rows are indexed by the mode, so they follow the order of PhotoMarkUpMode: Stencil is 6 and
// reads the seventh row.
static constexpr struct {
    const char *text, *icon;
} kTools[]
    = {{"MarkUpPhotoCommand", "draw"},
       {"PhotoMarkUpMode_Pen", "edit"},
       {"PhotoMarkUpMode_Highlight", "border_color"},
       {"PhotoMarkUpMode_Erase", "eraser"},
       {"PhotoMarkUpMode_Text", "title"},
       {"PhotoMarkUpMode_Arrow", "north_east"},
       {"PhotoMarkUpMode_Stencil", "category"}};
static_assert(std::size(kTools) == int(PhotoMarkUpMode::Stencil) + 1);

QString MarkUpPhotoCommand::name() const
{
    return textOf(kTools[getSetting<int>(kMode)].text);
}

QString MarkUpPhotoCommand::icon() const
{
    return kTools[getSetting<int>(kMode)].icon;
}

void MarkUpPhotoCommand::onSettingSet(const QString &key)
{
    if (key == kMode)
        notifyHint(textOf(kTools[getSetting<int>(kMode)].text + QStringLiteral("_Hint")), 1);
}

void MarkUpPhotoCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    if (const auto *same = dynamic_cast<MarkUpPhotoCommand *>(previous)) {
        _photo = same->_photo; // the next mark, with the same tool
        // No setting has changed, so the hint of the tool is asked for by hand.
        return onSettingSet(kMode);
    }
    if (const auto *deletion = dynamic_cast<DeletePhotosCommand *>(previous)) { // it goes on as it was
        const PhotoList &all = jobContext()->photos.all();
        _photo = deletion->photoBefore();
        // If that photo was deleted, the first one left takes its place, or none.
        if (!_photo)
            _photo = all.empty() ? nullptr : all.front();
        return onSettingSet(kMode);
    }
    if (const auto *browsing = dynamic_cast<PhotosCommand *>(previous);
        browsing && !browsing->selectedPhotos.empty())
        _photo = browsing->selectedPhotos.front();
    setSetting(kMode, PhotoMarkUpMode::None, None);
    setSetting("markupArrowSize", 4, None);
    setSetting("markupArrowColor", QString(kBlack), None);
    setSetting("markupStencilWidth", 500, None);
    setSetting("markupStencilHeight", 500, None);
}

void MarkUpPhotoCommand::addSerializableMarkUp(const MarkUp &markUp)
{
    _markUp = markUp;
    executeCommand(true);
}

void MarkUpPhotoCommand::executeCommand(bool shouldContinue)
{
    if (!isReadyToExecute())
        return;
    // Doing it the first time is the same as doing it again: _isErased is still false, so the mark
    // is appended.
    redo();
    if (DrawingContext *page = drawingContext())
        page->undoRedo.addUndo(shared_from_this());
    PhotoCommand::executeCommand(shouldContinue);
}

void MarkUpPhotoCommand::undo()
{
    auto &markUps = _photo->entity.markUps;
    // Searching from the back takes the latest of equal marks: of A, B, B the last B goes. A
    // reverse iterator's base() lies one past its element, hence the std::next() below.
    const auto found = std::find(markUps.rbegin(), markUps.rend(), *_markUp);
    _isErased = found == markUps.rend();
    if (!_isErased) {
        markUps.erase(std::next(found).base());
        _photo->save(true);
    }
    emit session().events.drawingUndoRedoHistoryChanged(drawingContext());
}

void MarkUpPhotoCommand::redo()
{
    // A mark that undo() did not find had been erased already, and redo does not bring it back.
    if (!_isErased) {
        _photo->entity.markUps.push_back(*_markUp);
        _photo->save(true);
    }
    emit session().events.drawingUndoRedoHistoryChanged(drawingContext());
}

} // namespace vardel
