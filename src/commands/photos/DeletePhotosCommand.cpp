/*
 * The command remembers which one ran before it and, after marking up, on which photo. The dialog
 * for deleting is awaited; then control goes back to the earlier command, or to browsing if there
 * was none or no photos are left. photoBefore() lets the marking up find its photo again.
 */
#include "commands/photos/DeletePhotosCommand.h"

#include "commands/photos/MarkUpPhotoCommand.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

namespace vardel {

const CommandRow DeletePhotosCommand::kRow
    = commandRow<DeletePhotosCommand>("DeletePhotosCommand", CommandGroup::PhotoCapture, "delete");

void DeletePhotosCommand::selectPhotos(const PhotoList &photos)
{
    if (!photos.empty())
        _selectedPhotos = photos;
}

std::shared_ptr<PhotoContext> DeletePhotosCommand::photoBefore() const
{
    return std::ranges::count(jobContext()->photos.all(), _photoBefore) ? _photoBefore : nullptr;
}

void DeletePhotosCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    if (previous)
        _previousCommandId = previous->type();
    if (const auto *markingUp = dynamic_cast<MarkUpPhotoCommand *>(previous))
        _photoBefore = markingUp->photoContext();
}

void DeletePhotosCommand::executeCommand(bool)
{
    await([this]() -> QCoro::Task<> {
        co_await designer().photos(PhotoAction::Delete);
        // Another command may have taken over while the dialog was open; it must not be replaced.
        if (!isCurrent())
            co_return;
        PhotoCommand::executeCommand(false);
        const bool goesOn = !_previousCommandId.isEmpty() && !jobContext()->photos.all().empty();
        session().commands.createCommand(goesOn ? _previousCommandId : "PhotosCommand", true);
    });
}

} // namespace vardel
