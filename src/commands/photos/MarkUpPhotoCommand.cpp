#include "commands/photos/MarkUpPhotoCommand.h"

#include "commands/photos/PhotosCommand.h"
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

void MarkUpPhotoCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    if (const auto *same = dynamic_cast<MarkUpPhotoCommand *>(previous)) {
        _photo = same->_photo; // the next mark, with the same tool
        return;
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
    redo();
    PhotoCommand::executeCommand(shouldContinue);
}

void MarkUpPhotoCommand::undo()
{
    auto &markUps = _photo->entity.markUps;
    const auto found = std::find(markUps.rbegin(), markUps.rend(), *_markUp);
    _isErased = found == markUps.rend();
    if (_isErased)
        return;
    markUps.erase(std::next(found).base());
    _photo->save(true);
}

void MarkUpPhotoCommand::redo()
{
    if (_isErased)
        return;
    _photo->entity.markUps.push_back(*_markUp);
    _photo->save(true);
}

} // namespace vardel
