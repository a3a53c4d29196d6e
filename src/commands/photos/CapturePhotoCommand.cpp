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
        const QFuture<Response<>> stored = storeInTurn(
            [photo, original, thumbnail, store = session().store, jobId = jobContext()->entity.id] {
                photo->name = QStringLiteral("Photo %1").arg(photos::queryCount(store, jobId).value + 1);
                return photos::create(store, jobId, *photo, original, thumbnail);
            });
        co_await stored;
        const Response<> response = stored.result();
        designer().play(response ? UxDesignerAudioType::PhotoTaken : UxDesignerAudioType::InvalidCapture);
        if (response) {
            jobContext()->photos.addPhoto(std::move(*photo));
            emit session().events.commandCompleted(this);
        } else {
            jobContext()->notifyNotSaved(photo->name, response);
            emit session().events.commandCancelled();
        }
    });
}

} // namespace vardel
