#pragma once

#include "model/entities/PhotoEntity.h"
#include "session/RecordSaver.h"
#include "session/TaskQueue.h"

#include <QFuture>
#include <QImage>
#include <memory>
#include <stop_token>

namespace vardel {

class JobContext;
struct PhotoPicture;

// A photo of the open job with its pictures. They are null until they were asked for and made, and when the
// files are not on this device.
class PhotoContext : public std::enable_shared_from_this<PhotoContext>
{
public:
    PhotoContext(JobContext &job, PhotoEntity entity);

    JobContext &job;
    PhotoEntity entity;
    RecordSaver saver;
    QImage thumbnail, originalImage; // without what was drawn on them
    // Of the file, in pixels; the picture is no larger than screens need it. Empty: it is the thumbnail's.
    QSize originalImageSize;

    void save(bool notify, bool areMarksNew = true); // after every change; returns at once
    void updateThumbnail(TaskQueue::Turn turn = TaskQueue::Turn::Last);
    void updateOriginalImage(); // only the photo last asked keeps such a large picture

private:
    void updatePicture(bool isOriginal, TaskQueue::Turn turn);
    void install(const PhotoPicture &picture, bool isOriginal);
};

} // namespace vardel
