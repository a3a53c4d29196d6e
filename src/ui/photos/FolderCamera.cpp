/*
 * Each tick of the timer picks the next file by name, has it read on a worker and copies the
 * result into a video frame for the sink that start() was given. The picture last shown stays in
 * _shown, which shoot() hands out. openCamera() chooses between this class and a real device by
 * the environment variable alone.
 */
#include "ui/photos/FolderCamera.h"

#include "session/Worker.h"
#include "ui/photos/DeviceCamera.h"
#include "ui/settings/Cameras.h"

#include <QDir>
#include <QPointer>
#include <QVideoFrame>
#include <QVideoSink>

namespace vardel {

using namespace std::chrono_literals;

QString FolderCamera::folder()
{
    return qEnvironmentVariable("VARDEL_SIM_CAMERA");
}

std::vector<CameraAndResolutions> FolderCamera::available(const QString &folder)
{
    if (!QDir(folder).exists())
        return {};
    std::vector<VideoEncoding> formats;
    for (const quint32 height : {1080, 720, 480}) {
        VideoEncoding format;
        format.height = height;
        // Multiplied before it is divided, in whole numbers: 1080 gives 1920 and 480 gives 853.
        format.width = height * 16 / 9;
        format.frameRateNumerator = format.frameRateDenominator = 1;
        formats.push_back(format);
    }
    return {CameraAndResolutions(folder, QStringLiteral("Simulated camera"), formats, true)};
}

FolderCamera::FolderCamera(const QString &folder)
    : _folder(folder)
{
    connect(&_timer, &QTimer::timeout, this, &FolderCamera::showNext);
}

void FolderCamera::start(const VideoEncoding &, QVideoSink &picture)
{
    _picture = &picture;
    _timer.start(1s);
    // The first timeout comes only after a second, so the first picture is asked for by hand.
    showNext();
}

static QImage readPicture(const QString &path)
{
    // On little-endian machines this format has the byte order of the frame below, so rows can be
    // copied as they are.
    return QImage(path).convertToFormat(QImage::Format_RGB32);
}

void FolderCamera::showNext()
{
    const QDir folder(_folder);
    if (!folder.exists()) {
        _timer.stop();
        emit failed(Removed, 0, QStringLiteral("The folder has gone"));
        return;
    }
    const QStringList files = folder.entryList({"*.jpg", "*.jpeg"}, QDir::Files, QDir::Name);
    // The timer runs on, so files that turn up later are still played.
    if (files.isEmpty())
        return;
    const QString path = folder.filePath(files[_next++ % files.size()]);
    vardel::start("simulated camera", [self = QPointer(this), path]() -> QCoro::Task<> {
        const QImage picture = co_await onWorker(&readPicture, path);
        // While the worker was reading, the camera may have gone or its timer been stopped.
        if (!self || picture.isNull() || !self->_timer.isActive())
            co_return;
        self->_shown = picture;
        QVideoFrame frame(QVideoFrameFormat(picture.size(), QVideoFrameFormat::Format_BGRX8888));
        if (!frame.map(QVideoFrame::WriteOnly))
            co_return;
        // Row by row, as image and frame may pad their rows differently.
        for (int y = 0; y < picture.height(); ++y)
            std::copy_n(
                picture.constScanLine(y), picture.bytesPerLine(), frame.bits(0) + y * frame.bytesPerLine(0));
        frame.unmap();
        if (self->_picture)
            self->_picture->setVideoFrame(frame);
    });
}

// With a simulated camera, `id` is the folder's path. Null if no device has this id.
std::unique_ptr<CameraSource> openCamera(const QString &id)
{
    if (!FolderCamera::folder().isEmpty())
        return std::make_unique<FolderCamera>(id);
    for (const auto &[found, device] : DeviceCamera::available())
        if (found == id)
            return std::make_unique<DeviceCamera>(device);
    return nullptr;
}

} // namespace vardel
