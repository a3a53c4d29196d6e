/*
 * A photo that is handed over becomes an entity that is named and stored in the background, while
 * the coroutine waits for the result. Success adds it to the job's photos and completes the
 * command; failure notifies the job and cancels. The outcome stays in stored either way.
 */
#include "commands/photos/CapturePhotoCommand.h"

#include "model/entities/PhotoEntity.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "storage/Photos.h"

namespace vardel {

const CommandRow CapturePhotoCommand::kRow
    = commandRow<CapturePhotoCommand>("CapturePhotoCommand", CommandGroup::PhotoCapture, "photo_camera");

void CapturePhotoCommand::onCapturePhotoFeedToStreamsCompleted(
    const QByteArray &original, const QByteArray &thumbnail, QUuid assignedPageId)
{
    await([this, original, thumbnail, assignedPageId]() -> QCoro::Task<> {
        const auto photo = std::make_shared<PhotoEntity>();
        photo->assignedDrawing = assignedPageId;
        const QFuture<Response<>> storing = storeInTurn(
            [photo, original, thumbnail, store = session().store, jobId = jobContext()->entity.id] {
                // The number comes from the photos stored so far: with 4 in the job it is "Photo
                // 5".
                photo->name = QStringLiteral("Photo %1").arg(photos::queryCount(store, jobId).value + 1);
                return photos::create(store, jobId, *photo, original, thumbnail);
            });
        co_await storing;
        stored = storing.result();
        designer().play(stored ? UxDesignerAudioType::PhotoTaken : UxDesignerAudioType::InvalidCapture);
        if (stored) {
            // Moving out has to wait until now, as the background work writes to this same object.
            jobContext()->photos.addPhoto(std::move(*photo));
            emit session().events.commandCompleted(this);
        } else {
            jobContext()->notifyNotSaved(photo->name, stored);
            emit session().events.commandCancelled();
        }
    });
}

} // namespace vardel
