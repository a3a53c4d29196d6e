/*
 * Brings the picture of a camera to a sink and recovers from failures. Setting the sink runs the
 * choice of camera and format and then opens a source, whose first valid frame turns Loading into
 * Previewing. A failed source and a picture that does not come both lead to onFailed(), which
 * drops the source and then runs again with the next format, opens the same camera once more after
 * a wait, or settles on a final status. A choice that differs from the settings is written back,
 * so the next run starts from it.
 */
#include "ui/photos/CameraFeed.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/FieldArchive.h"
#include "session/settings/AppSettings.h"

#include <QVideoFrame>
#include <nlohmann/json.hpp>

namespace vardel {

CameraFeed::CameraFeed(PhotoSettings &settings, CameraAccess access)
    : _settings(settings)
    , _access(std::move(access))
    , _cameras(_access.list())
{
    // A picture that does not come in time counts as a failure of unknown kind with code 0, so it
    // ends as Disconnected.
    _patience.setSingleShot(true);
    _patience.setInterval(_access.patience);
    connect(&_patience, &QTimer::timeout, this, [this] {
        onFailed(CameraSource::Unknown, 0, QStringLiteral("The camera shows no picture"));
    });
    _release.setSingleShot(true);
    _release.setInterval(_access.releaseTime);
    // Nothing is chosen again: _camera and _format still hold what the busy attempt wanted.
    connect(&_release, &QTimer::timeout, this, &CameraFeed::open);
}

void CameraFeed::setPicture(QVideoSink *picture)
{
    if (picture == _picture)
        return;
    _picture = picture;
    connect(picture, &QVideoSink::videoFrameChanged, this, [this](const QVideoFrame &frame) {
        // Frames after the first are passed over, so started() comes once for each successful
        // loading.
        if (_status != Loading || !frame.isValid())
            return;
        _patience.stop();
        end(Previewing);
        emit started(_camera->id);
    });
    run();
}

void CameraFeed::end(Status status)
{
    _status = status;
    emit changed();
}

void CameraFeed::run(bool isSmaller)
{
    // Not signalled yet: changed() follows when camera and format are set, so that listeners read
    // all three together.
    _status = Loading;
    if (!chooseCamera() || !chooseFormat(isSmaller))
        return end(NoCameraFound);
    emit changed();
    open();
}

void CameraFeed::open()
{
    // The sink can be gone by now, as this also runs after the wait for a busy camera. The status
    // is None then.
    _source = _access.open(_camera->id);
    if (!_source || !_picture)
        return end(_source ? None : Disconnected);
    // Later: the one that tells is gone then.
    connect(_source.get(), &CameraSource::failed, this, &CameraFeed::onFailed, Qt::QueuedConnection);
    connect(_source.get(), &CameraSource::taken, this, &CameraFeed::taken);
    connect(_source.get(), &CameraSource::notTaken, this, &CameraFeed::notTaken);
    // Before start(), so that a frame arriving during that call can already stop the timer.
    _patience.start();
    _source->start(_format, *_picture);
}

bool CameraFeed::chooseCamera()
{
    if (_cameras.empty())
        return false;
    const auto wanted = _settings.get<QString>("DefaultCameraId");
    auto found = std::ranges::find(_cameras, wanted, &CameraAndResolutions::id);
    // Only an empty setting asks for the back camera. A stored id that is not in the list gives
    // the first camera, whose id then replaces it.
    if (found == _cameras.end()) {
        if (wanted.isEmpty())
            found = std::ranges::find(_cameras, true, &CameraAndResolutions::isBack);
        if (found == _cameras.end())
            found = _cameras.begin();
        _settings.set("DefaultCameraId", found->id);
    }
    _camera = *found;
    return true;
}

bool CameraFeed::chooseFormat(bool isSmaller)
{
    const std::vector<VideoEncoding> &formats = _camera->availableFriendlyResolutions;
    if (formats.empty())
        return false;
    VideoEncoding wanted;
    readFields(wanted, jsonOf(_settings.get<QVariantMap>("DefaultVideoEncoding")));
    auto found = std::ranges::find(formats, wanted);
    if (found != formats.end() && !isSmaller) {
        _format = *found;
        return true;
    }
    // A stored format that this camera lacks gives 1280 by 720, else the first one, even when a
    // smaller one was asked for. With a match, the next entry counts as the smaller one, which
    // relies on the list going from large to small.
    if (found == formats.end()) {
        found = std::ranges::find_if(formats, [](const VideoEncoding &format) {
            return format.width == 1280 && format.height == 720;
        });
        if (found == formats.end())
            found = formats.begin();
    } else if (++found == formats.end()) {
        logError(
            "PhotoDialog",
            QStringLiteral(
                "Camera resolution could not be reduced further from %1p. User needs to free up memory "
                "before camera feed can be ran.")
                .arg(wanted.height));
        // The run ends as NoCameraFound here too; this flag tells the two cases apart.
        _lacksMemory = true;
        return false;
    } else {
        logInfo(
            "PhotoDialog",
            QStringLiteral("Camera resolution was reduced from %1p to %2p due to memory constraints.")
                .arg(wanted.height)
                .arg(found->height));
    }
    // Stored so that another memory failure goes on from here: if 1080, 720 and 480 lines are
    // offered, two failures lead from 1080 to 480 and a third finds nothing smaller.
    _format = *found;
    Json stored = Json::object();
    writeFields(_format, stored);
    _settings.set("DefaultVideoEncoding", variantOf(stored).toMap());
    return true;
}

void CameraFeed::onFailed(CameraSource::Failure failure, int code, const QString &message)
{
    logError("PhotoDialog", QStringLiteral("Code: %1 Message: %2").arg(code).arg(message));
    emit failed(code, message);
    _patience.stop();
    _source.reset();
    if (failure == CameraSource::OutOfMemory) {
        logError("PhotoDialog", "MediaCapture failed with insufficient memory to run the camera feed.");
        end(ReducingResolution);
        run(true);
    } else if (failure == CameraSource::Busy && !std::exchange(_hasWaited, true)) {
        // The flag is exchanged only for a busy camera, so other failures do not use up the one
        // wait. It is not reset: the next Busy ends as InUse.
        logError("PhotoDialog", "MediaCapture failed with camera likely not disposed of quick enough.");
        logError("PhotoDialog", "Let's delay camera initialization once to allow disposal.");
        end(Loading);
        _release.start();
    } else {
        logError(
            "PhotoDialog",
            failure == CameraSource::Busy ? "MediaCapture failed with camera being in use."
                : failure == CameraSource::Removed
                ? "MediaCapture failed as the camera was turned off or disconnected."
                : "Unknown issue has caused the camera to stop operating.");
        end(failure == CameraSource::Busy ? InUse : Disconnected);
    }
}

} // namespace vardel
