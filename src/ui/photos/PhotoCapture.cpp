/*
 * Takes photos with the camera and hands them to the running capture command. A shot goes from
 * shoot() to the camera, comes back to store(), is made into a file on a worker and then goes to
 * the command, whose end is reported by the session. _isShooting spans that whole path and blocks
 * a second shot; the ways out, by success, failure or timeout, have to clear it. Photos that the
 * session adds meanwhile are collected for display.
 */
#include "ui/photos/PhotoCapture.h"

#include "commands/photos/CapturePhotoCommand.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/PhotoFile.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Events.h"
#include "ui/Shell.h"

#include <QPointer>
#include <QTimer>
#include <nlohmann/json.hpp>

namespace vardel {

PhotoCapture::PhotoCapture(const std::shared_ptr<SessionContext> &session, Shell &shell, CameraAccess access)
    : _session(session)
    , _shell(shell)
    , _camera(shell.services.settings.photo, std::move(access))
{
    _page.setSession(session);
    connect(&_page, &PhotoPageChoice::chosen, this, [this](QUuid page) { _pageId = page; });
    const Store store = session->store;
    // Holds the store itself and not this object, so an entry can still be written after the
    // dialog has closed.
    const auto tell = [store](EventType type, Json detail) {
        start("camera event", [store, type, detail]() -> QCoro::Task<> {
            co_await onWorker(&events::log, store, type, detail);
        });
    };
    connect(&_camera, &CameraFeed::changed, this, [this] {
        // The screen is asked to stay on just while there is a live picture; the destructor
        // withdraws the request in case the dialog closes during the preview.
        emit _shell.screenNeeded(_camera.status() == CameraFeed::Previewing);
        emit changed();
    });
    connect(&_camera, &CameraFeed::started, this, [tell](const QString &id) {
        tell(EventType::ClientHardwareCameraConnect, {{"cameraId", id.toStdString()}});
    });
    // After a failure neither a picture nor a refusal comes for a pending shot. Without clearing
    // the flag here, canShoot() would stay false.
    connect(&_camera, &CameraFeed::failed, this, [this, tell](int code, const QString &message) {
        tell(
            EventType::ClientHardwareCameraFailure,
            {{"errorCode", code}, {"errorMessage", message.toStdString()}});
        _isShooting = false; // it answers no more
    });
    connect(&_camera, &CameraFeed::taken, this, &PhotoCapture::store);
    connect(&_camera, &CameraFeed::notTaken, this, &PhotoCapture::endShot);
    connect(&session->events, &SessionEvents::photoAdded, this, [this](PhotoContext *photo) {
        // Holding a shared pointer keeps the photo alive for the list, even if the job drops it.
        _taken.push_back(photo->shared_from_this());
        photo->updateThumbnail(TaskQueue::Turn::Next);
        emit changed();
    });
    connect(&session->events, &SessionEvents::photoThumbnail, this, &PhotoCapture::changed);
    connect(&session->events, &SessionEvents::commandCompleted, this, [this] { endShot({}); });
    // The reason is taken from the capture command while it is the current one. With no such
    // command the text is empty, and the shot ends without a failure being shown.
    connect(&session->events, &SessionEvents::commandCancelled, this, [this] {
        const auto command = std::dynamic_pointer_cast<CapturePhotoCommand>(_session->commands.current());
        endShot(command ? command->stored.message : QString());
    });
}

PhotoCapture::~PhotoCapture()
{
    emit _shell.screenNeeded(false);
}

QVariantList PhotoCapture::photos() const
{
    QVariantList pictures;
    for (const auto &photo : _taken)
        pictures << photo->thumbnail;
    return pictures;
}

// Empty during the preview, when the picture itself takes this place. States not named here count
// as loading.
QString PhotoCapture::title() const
{
    switch (_camera.status()) {
    case CameraFeed::Previewing:
        return {};
    case CameraFeed::Disconnected:
        return textOf("Camera_Disconnected");
    case CameraFeed::ReducingResolution:
        return textOf("Camera_Reducing");
    case CameraFeed::NoCameraFound:
        return textOf(_camera.lacksMemory() ? "Camera_NoMemory" : "Camera_None");
    case CameraFeed::InUse:
        return textOf("Camera_InUse");
    default:
        return textOf("Camera_Loading");
    }
}

QString PhotoCapture::hint() const
{
    switch (_camera.status()) {
    // With a live picture there is nothing to explain about the camera, so the place is used for
    // the failure of the latest shot.
    case CameraFeed::Previewing:
        return _failure;
    case CameraFeed::Disconnected:
        return textOf("Camera_DisconnectedHint");
    case CameraFeed::NoCameraFound:
        return textOf(_camera.lacksMemory() ? "Camera_NoMemoryHint" : "Camera_NoneHint");
    case CameraFeed::InUse:
        return textOf("Camera_InUseHint");
    default:
        return {};
    }
}

bool PhotoCapture::isBusy() const
{
    // Relies on the order of the states in CameraFeed: those declared before Loading count as busy
    // too.
    return _camera.status() <= CameraFeed::Loading || _camera.status() == CameraFeed::ReducingResolution;
}

void PhotoCapture::shoot()
{
    if (!canShoot())
        return;
    // Set before the camera is asked, because store() drops a picture that arrives while this is
    // false.
    _isShooting = true;
    _failure.clear();
    emit changed();
    _camera.source()->shoot();
}

QCoro::Task<> PhotoCapture::whenStored()
{
    // If no answer comes within 5 seconds, endShot() clears the flag and emits changed, which
    // wakes the loop below.
    QTimer::singleShot(std::chrono::seconds(5), this, [this] { endShot({}); });
    // changed is also emitted for thumbnails and camera states, so the flag is tested again after
    // each one.
    while (_isShooting) {
        const QFuture<void> change = QtFuture::connect(this, &PhotoCapture::changed);
        co_await change;
    }
}

// An empty text means that the shot ended without a failure, and it wipes the message of the one
// before.
void PhotoCapture::endShot(const QString &failure)
{
    _isShooting = false;
    _failure = failure.isEmpty() ? QString() : textOf("Camera_NotTaken") + ". " + failure;
    if (!failure.isEmpty())
        logError("PhotoDialog", failure);
    emit changed();
}

void PhotoCapture::store(const QImage &picture)
{
    const auto command = std::dynamic_pointer_cast<CapturePhotoCommand>(_session->commands.current());
    // A picture that comes after the shot was given up, or when the capture command is gone, is
    // dropped.
    if (!_isShooting || !command)
        return;
    emit shot();
    // The page is taken now, so choosing another while the file is made affects the next photo and
    // not this one. The dialog may be closed meanwhile, hence the guarded pointer that is tested
    // after the wait.
    start("store a shot", [self = QPointer(this), command, picture, page = _pageId]() -> QCoro::Task<> {
        const PhotoFile file = co_await onWorker(&PhotoFile::of, picture);
        if (!self)
            co_return;
        if (file.original.isEmpty() || file.thumbnail.isEmpty())
            co_return self->endShot(textOf("Import_TooLarge"));
        // The shot isn't over yet: the flag stays set until the session reports that the command
        // completed or was cancelled.
        command->onCapturePhotoFeedToStreamsCompleted(file.original, file.thumbnail, page);
    });
}

} // namespace vardel
