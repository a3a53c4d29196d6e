#include "ui/photos/DeviceCamera.h"

#include "model/entities/VideoEncoding.h"

namespace vardel {

DeviceCamera::DeviceCamera(const QCameraDevice &device)
    : _camera(device)
{
    _session.setCamera(&_camera);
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
    for (const QCameraFormat &offered : _camera.cameraDevice().videoFormats()) {
        if (offered.resolution() != QSize(int(format.width), int(format.height)))
            continue;
        _camera.setCameraFormat(offered);
        if (QVideoFrameFormat::pixelFormatToString(offered.pixelFormat()) == format.subType)
            break;
    }
    _session.setVideoSink(&picture);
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
