/*
 * Saves a photo's record and fetches its pictures. Records go through the saver to the page
 * writer; pictures are queued as tasks of the session, read on a worker and handed to install(),
 * which keeps them and emits the event for views. A task holds the photo's id and a weak session
 * instead of this object, and looks the photo up anew before and after reading.
 */
#include "session/PhotoContext.h"

#include "core/JsonText.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/PhotoPicture.h"
#include "session/SessionContext.h"
#include "session/Worker.h"

namespace vardel {

PhotoContext::PhotoContext(JobContext &job, PhotoEntity photo)
    : job(job)
    , entity(std::move(photo))
    , saver(job, entity, [this](auto isSuperseded) {
        // Runs inside each save that goes ahead. The entity is passed by value, so later changes
        // do not reach a write that is still queued.
        this->job.photos.noteChange();
        return storePhoto(this->job.session.store, entity, isSuperseded);
    })
{
}

void PhotoContext::save(bool notify, bool areMarksNew)
{
    entity.updatedAt = ticksNow(); // by which photos may be sorted
    // Called for a deleted photo too, as the saver then remembers that a save is owed.
    saver.save();
    if (job.isMemoryOnly || job.entity.isDeleted() || entity.isDeleted())
        return;
    if (notify)
        emit job.session.events.photoUpdated(this);
    if (!areMarksNew)
        return;
    // New marks need no new reading when the picture is there: the event is enough. Otherwise the
    // picture is fetched and install() emits it later.
    if (thumbnail.isNull())
        updateThumbnail();
    else
        emit job.session.events.photoThumbnail(this);
    if (originalImage.isNull())
        updateOriginalImage();
    else
        emit job.session.events.photoOriginalImage(this);
}

void PhotoContext::updateThumbnail(TaskQueue::Turn turn)
{
    updatePicture(false, turn);
}

void PhotoContext::updateOriginalImage()
{
    job.photos.inView = this;
    updatePicture(true, TaskQueue::Turn::Next);
}

// Each kind falls back on the other. The limit goes with the request, not with the file: an
// original read for want of a thumbnail is still brought down to fit 352 by 240.
static PhotoPicture readPicture(const Store &store, QUuid photo, bool isOriginal)
{
    constexpr QSize kThumbnail(352, 240), kScreen(3840, 3840);
    return isOriginal
        ? readPhoto(store, photo, {EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail}, kScreen)
        : readPhoto(store, photo, {EntityType::AssetJpgThumbnail, EntityType::AssetJpgOriginal}, kThumbnail);
}

void PhotoContext::updatePicture(bool isOriginal, TaskQueue::Turn turn)
{
    if (job.session.isHeadless())
        return;
    // Once it was deleted and brought back meanwhile, another context shows the photo.
    const auto task = [id = entity.id, session = job.session.weak_from_this(),
                       isOriginal](std::stop_token) -> QCoro::Task<> {
        const auto find = [&] { return session.expired() ? nullptr : session.lock()->job->photos.find(id); };
        const PhotoContext *photo = find().get();
        if (!photo || (isOriginal && photo->job.photos.inView != photo))
            co_return; // another one was asked for meanwhile
        // Copied before the wait, since the photo may be gone after it.
        const Store store = photo->job.session.store;
        const PhotoPicture picture = co_await onWorker(&readPicture, store, id, isOriginal);
        if (const auto found = find()) // the job may be closed while the worker reads
            found->install(picture, isOriginal);
    };
    job.session.work.add((isOriginal ? "photo:" : "photo thumbnail:") + entity.id.toString(), task, turn);
}

void PhotoContext::install(const PhotoPicture &picture, bool isOriginal)
{
    if (!isOriginal) {
        thumbnail = picture.image;
        emit job.session.events.photoThumbnail(this);
        return;
    }
    // Clears the large picture of every photo of the job first, so that one at most is held.
    for (const auto &other : job.photos.all())
        other->originalImage = {};
    originalImage = picture.image;
    originalImageSize = picture.isOriginal ? picture.fileSize : QSize();
    emit job.session.events.photoOriginalImage(this);
}

} // namespace vardel
