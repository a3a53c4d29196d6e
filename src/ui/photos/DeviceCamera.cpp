#include "ui/photos/DeviceCamera.h"

#include "model/entities/VideoEncoding.h"

namespace vardel {

// The ids of Qt 6.4 are numbers, which it gives anew at each start and to what is plugged in again. Cameras
// that are there when Qt is first asked for anything to do with them come a second time a moment later, with
// the numbers that follow, and stay in its list when they are pulled out.
std::vector<std::pair<QString, QCameraDevice>> DeviceCamera::available()
{
    static const qsizetype atFirst = QMediaDevices::videoInputs().size();
    std::vector<std::pair<QString, QCameraDevice>> cameras;
    for (const QCameraDevice &camera : QMediaDevices::videoInputs()) {
        QString id = QString::fromUtf8(camera.id());
        bool isNumber = false;
        const int number = id.toInt(&isNumber);
        if (isNumber) {
            if (number >= atFirst && number < 2 * atFirst)
                continue;
            int width = 0;
            for (const QSize &size : camera.photoResolutions())
                width = std::max(width, size.width());
            id = QStringLiteral("%1 %2").arg(camera.description()).arg(width);
            while (std::ranges::count(cameras, id, &std::pair<QString, QCameraDevice>::first))
                id += '+'; // two equal ones
        }
        cameras.emplace_back(id, camera);
    }
    return cameras;
}

DeviceCamera::DeviceCamera(const QCameraDevice &device)
    : _camera(device)
{
    _session.setImageCapture(&_shots);
    connect(&_camera, &QCamera::errorOccurred, this, [this](QCamera::Error error, const QString &message) {
        if (error != QCamera::NoError)
            fail(int(error), message);
    });
    connect(&_devices, &QMediaDevices::videoInputsChanged, this, [this] {
        if (!isThere())
            fail(0, {});
    });
    connect(
        &_shots, &QImageCapture::imageCaptured, this, [this](int, const QImage &shot) { emit taken(shot); });
    connect(
        &_shots, &QImageCapture::errorOccurred, this,
        [this](int, QImageCapture::Error, const QString &message) { emit notTaken(message); });
}

void DeviceCamera::start(const VideoEncoding &format, QVideoSink &picture)
{
    QCameraFormat chosen;
    for (const QCameraFormat &offered : _camera.cameraDevice().videoFormats()) {
        if (offered.resolution() != QSize(int(format.width), int(format.height)))
            continue;
        chosen = offered;
        if (QVideoFrameFormat::pixelFormatToString(offered.pixelFormat()) == format.subType)
            break;
    }
    _camera.setCameraFormat(chosen);
    _session.setVideoSink(&picture);
    _session.setCamera(&_camera); // runs it: if its format changed after this, Qt 6.4 would lose pictures
    _camera.start();
}

bool DeviceCamera::isThere() const
{
    return QMediaDevices::videoInputs().contains(_camera.cameraDevice());
}

// The platform tells the reason in words only; whether the camera is still there it knows for sure.
void DeviceCamera::fail(int code, const QString &message)
{
    if (std::exchange(_hasFailed, true))
        return;
    const auto says = [&message](const char *words) { return message.contains(words, Qt::CaseInsensitive); };
    emit failed(
        !isThere()                                                   ? Removed
            : says("busy") || says("in use")                         ? Busy
            : says("memory") || says("no space") || says("allocate") ? OutOfMemory
                                                                     : Unknown,
        code, message);
}

} // namespace vardel
