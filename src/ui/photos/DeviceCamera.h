#pragma once

#include "ui/photos/CameraSource.h"

#include <QCamera>
#include <QImageCapture>
#include <QMediaCaptureSession>
#include <QMediaDevices>

namespace vardel {

// A camera of this computer.
class DeviceCamera : public CameraSource
{
public:
    static std::vector<std::pair<QString, QCameraDevice>> available(); // by ids that stay the same

    explicit DeviceCamera(const QCameraDevice &device);

    void start(const VideoEncoding &format, QVideoSink &picture) override;
    void shoot() override { _shots.capture(); }

private:
    void fail(int code, const QString &message);
    bool isThere() const;

    QMediaDevices _devices; // tells when one is pulled out
    QMediaCaptureSession _session;
    QCamera _camera;
    QImageCapture _shots;
    bool _hasFailed = false;
};

} // namespace vardel
