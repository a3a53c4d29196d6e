/*
 * Keeps the photos of a job in memory in step with the store. Reading and deleting wait for the
 * store without blocking and look afterwards whether the session still lives, while takeOver()
 * stores and shows a foreign change in one go. They share a counter of changes: each change to the
 * list raises it, and a load that sees it differ after reading reads again. Contexts are kept by
 * photo id, so those who hold one go on seeing the same photo.
 */
#include "session/JobPhotos.h"

#include "cloud/AssetTransfer.h"
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/Photos.h"

namespace vardel {

JobPhotos::JobPhotos(JobContext &job)
    : _job(job)
{
}

JobPhotos::~JobPhotos() = default;

std::shared_ptr<PhotoContext> JobPhotos::find(QUuid id) const
{
    const auto found = std::ranges::find(_photos, id, [](const auto &each) { return each->entity.id; });
    return found == _photos.end() ? nullptr : *found;
}

// Runs on a worker, so that the wait for pages still being stored does not hold up the caller.
static Response<std::vector<PhotoEntity>> readPhotos(const Store &store, QUuid jobId)
{
    waitForStoredPages();
    return photos::query(store, jobId);
}

QCoro::Task<Response<>> JobPhotos::loadPhotos()
{
    const auto session = _job.session.weak_from_this();
    const Store store = _job.session.store;
    const QUuid jobId = _job.entity.id;
    Response<std::vector<PhotoEntity>> read = std::vector<PhotoEntity>();
    quint64 changes;
    // A photo added or deleted meanwhile may be missing from the result or wrongly in it. With
    // _changes at 4 before the read and 5 after it, the result is dropped and read again.
    do {
        changes = _changes;
        read = co_await onWorker(&readPhotos, store, jobId);
        if (session.expired())
            co_return RequestResult::Canceled;
    } while (changes != _changes);
    if (!read) {
        _job.session.designer().popup(
            UxDesignerPopupType::Error, _job.entity.name, textOf("Job_PhotosNotLoaded"), read.message);
        co_return read;
    }

    // From here on nothing waits, so the list is exchanged as a whole. Each photo read takes its
    // context out of `known`; what is left there at the end was not among the photos read.
    QHash<QUuid, std::shared_ptr<PhotoContext>> known;
    for (const auto &photo : _photos)
        known.insert(photo->entity.id, photo);
    const auto unreadable
        = std::erase_if(*read, [](const PhotoEntity &photo) { return !photo.isReadable(); });
    List photos;
    for (PhotoEntity &photo : *read) {
        auto context = known.take(photo.id);
        if (!context)
            context = std::make_shared<PhotoContext>(_job, std::move(photo));
        else if (context->saver.result()) // else it has what waits for room on the disk
            context->entity = std::move(photo);
        setAssignedPageName(context->entity);
        photos.push_back(context);
    }
    // Their contexts may still be held elsewhere; the status tells the holders that the photo has
    // gone.
    for (const auto &photo : std::as_const(known))
        photo->entity.status = EntityStatus::Deleted;
    _photos = std::move(photos);
    if (unreadable)
        _job.session.designer().popup(
            UxDesignerPopupType::Warning, _job.entity.name, textOf("Job_PhotosNotRead").arg(unreadable));
    emit _job.session.events.photosLoaded();
    co_return RequestResult::Ok;
}

std::shared_ptr<PhotoContext> JobPhotos::addPhoto(PhotoEntity photo)
{
    if (const auto known = find(photo.id)) // it was read meanwhile
        return known;
    if (photo.assignedDrawingName.isEmpty())
        setAssignedPageName(photo);
    auto context = std::make_shared<PhotoContext>(_job, std::move(photo));
    _photos.push_back(context);
    noteChange();
    emit _job.session.events.photoAdded(context.get());
    _job.saveAgain(); // there is room on the disk
    return context;
}

QCoro::Task<bool> JobPhotos::deletePhoto(std::shared_ptr<PhotoContext> photo)
{
    const auto session = _job.session.weak_from_this();
    photo->entity.status = EntityStatus::Deleted; // nothing more of it is stored
    // Raised before the removal is queued, so that a load under way does not bring the photo back.
    noteChange();
    const QFuture<Response<>> removed = storeInTurn(
        [store = _job.session.store, id = photo->entity.id] { return photos::remove(store, id); });
    co_await removed;
    if (session.expired())
        co_return false;
    const Response<> response = removed.result();
    if (!response) {
        // The photo never left the list; with its status active again its saver can go on.
        photo->entity.status = EntityStatus::Active;
        _job.session.designer().popup(
            UxDesignerPopupType::Error, textOf("Job_NotDeleted").arg(photo->entity.name), response.message);
        photo->saver.resume();
        co_return false;
    }
    std::erase(_photos, photo);
    _job.save();
    emit _job.session.events.photoRemoved(photo.get());
    co_return true;
}

void JobPhotos::takeOver(ChangedPhoto &changed)
{
    const auto photo = find(changed.id);
    // A deletion that still waits for the store counts as a change of our own too.
    const bool isOurs
        = photo && (photo->entity.isDeleted() || photo->saver.isBusy() || photo->saver.isUnsaved());
    if (isOurs || _job.session.designer().isInUse(changed.id))
        return;
    const Store &store = _job.session.store;
    // The store comes first: when it refuses, the photo in memory stays as it was and still
    // matches it.
    if (!storeAtOnce(store, [&] { return photos::takeOver(store, changed.rows); }))
        return;
    // Also for a photo that is not in the list: the rows have changed, and a load under way may
    // have read the old ones.
    noteChange();
    if (!photo || !changed.photo)
        return;
    // The context stays and only its content changes; the former content goes to the caller in
    // `changed`.
    std::swap(photo->entity, *changed.photo);
    setAssignedPageName(photo->entity);
    if (photo->entity.isDeleted()) {
        std::erase(_photos, photo);
        emit _job.session.events.photoRemoved(photo.get());
        return;
    }
    emit _job.session.events.photoTakenOver(photo.get());
    // Pictures are renewed only where there is one to go out of date: a thumbnail already made,
    // and the large picture of the photo in view.
    if (!photo->thumbnail.isNull())
        photo->updateThumbnail();
    if (inView == photo.get())
        photo->updateOriginalImage();
}

void JobPhotos::setAssignedPageName(PhotoEntity &photo) const
{
    // Without an assigned page the name is left as it is. With one that the job does not have, it
    // becomes empty.
    if (photo.assignedDrawing.isNull())
        return;
    const auto page = _job.findDrawing(photo.assignedDrawing);
    photo.assignedDrawingName = page ? page->entity.displayName() : QString();
}

} // namespace vardel
