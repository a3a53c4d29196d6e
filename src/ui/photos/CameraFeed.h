#pragma once

#include "model/entities/VideoEncoding.h"
#include "ui/photos/CameraSource.h"
#include "ui/settings/Cameras.h"

#include <QPointer>
#include <QTimer>
#include <QVideoSink>
#include <QtQml/qqmlregistration.h>
#include <chrono>
#include <functional>

namespace vardel {

class PhotoSettings;

// What the two ways to the cameras are, so that tests can put their own in place.
struct CameraAccess {
    std::function<std::vector<CameraAndResolutions>()> list = &getAvailableCamerasAndResolutions;
    std::function<std::unique_ptr<CameraSource>(const QString &id)> open = &openCamera;
    std::chrono::milliseconds releaseTime{5000}; // that another use may need to let go of a camera
    std::chrono::milliseconds patience{10000}; // for the first picture
};

// The live picture of a camera: chooses camera and size as the user did before, else the one that looks away
// from him, takes a smaller picture when memory runs out, and tries a busy camera once more.
class CameraFeed : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(Status status READ status NOTIFY changed)
    Q_PROPERTY(QString cameraName READ cameraName NOTIFY changed)
    Q_PROPERTY(QString resolution READ resolution NOTIFY changed)
    Q_PROPERTY(QVideoSink *picture READ picture WRITE setPicture NOTIFY changed) // starts with it
public:
    enum Status { None, Loading, Previewing, Disconnected, ReducingResolution, NoCameraFound, InUse };
    Q_ENUM(Status)

    explicit CameraFeed(PhotoSettings &settings, CameraAccess access = {});

    Status status() const { return _status; }
    bool lacksMemory() const { return _lacksMemory; } // even for the smallest picture
    QString cameraName() const { return _camera ? _camera->name : QString(); }
    QString resolution() const { return _format.width ? _format.name() : QString(); }
    QVideoSink *picture() const { return _picture; }
    void setPicture(QVideoSink *picture);
    CameraSource *source() const { return _status == Previewing ? _source.get() : nullptr; }

signals:
    void changed();
    void started(const QString &cameraId);
    void failed(int code, const QString &message);
    void taken(const QImage &shot);
    void notTaken(const QString &message);

private:
    void run(bool isSmaller = false);
    void open();
    bool chooseCamera();
    bool chooseFormat(bool isSmaller);
    void onFailed(CameraSource::Failure failure, int code, const QString &message);
    void end(Status status);

    PhotoSettings &_settings;
    const CameraAccess _access;
    const std::vector<CameraAndResolutions> _cameras; // before any picture: see DeviceCamera::available()
    QPointer<QVideoSink> _picture;
    QTimer _patience, _release;
    std::optional<CameraAndResolutions> _camera;
    VideoEncoding _format;
    std::unique_ptr<CameraSource> _source;
    Status _status = None;
    bool _lacksMemory = false;
    bool _hasWaited = false; // for another use to let go
};

} // namespace vardel
