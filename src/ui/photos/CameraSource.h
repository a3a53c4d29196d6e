#pragma once

#include <QImage>
#include <QObject>
#include <memory>

class QVideoSink;

namespace vardel {

struct VideoEncoding;

// One camera that shows its picture until it is destroyed.
class CameraSource : public QObject
{
    Q_OBJECT
public:
    enum Failure { Removed, Busy, OutOfMemory, Unknown };

    virtual void start(const VideoEncoding &format, QVideoSink &picture) = 0;
    virtual void shoot() = 0; // answers with taken() or notTaken()

signals:
    void failed(
        vardel::CameraSource::Failure failure, int code, const QString &message); // it shows nothing more
    void taken(const QImage &shot);
    void notTaken(const QString &message);
};

std::unique_ptr<CameraSource> openCamera(const QString &id); // of one that is available

} // namespace vardel
