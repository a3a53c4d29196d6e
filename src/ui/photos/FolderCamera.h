#pragma once

#include "ui/photos/CameraSource.h"

#include <QPointer>
#include <QTimer>
#include <QVideoSink>
#include <vector>

namespace vardel {

struct CameraAndResolutions;

// Plays the JPEG files of a folder, one a second, by name: for tests and for trying things by hand. When the
// folder goes, the camera was pulled out.
class FolderCamera : public CameraSource
{
public:
    static QString folder(); // that the environment names; empty: real cameras are meant
    static std::vector<CameraAndResolutions> available(const QString &folder);

    explicit FolderCamera(const QString &folder);

    void start(const VideoEncoding &format, QVideoSink &picture) override;
    void shoot() override { emit taken(_shown); }

private:
    void showNext();

    const QString _folder;
    QPointer<QVideoSink> _picture; // goes with the dialog, while a last shot is still being stored
    QTimer _timer;
    int _next = 0;
    QImage _shown;
};

} // namespace vardel
