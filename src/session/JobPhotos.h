#pragma once

#include "storage/Response.h"

#include <QCoroTask>
#include <QStringList>
#include <memory>
#include <vector>

namespace vardel {

struct ChangedPhoto;
class JobContext;
class PhotoContext;
class PhotoEntity;

// The photos of the open job. They are read when the photos page asks for them.
class JobPhotos
{
public:
    using List = std::vector<std::shared_ptr<PhotoContext>>;

    explicit JobPhotos(JobContext &job);
    ~JobPhotos();

    const List &all() const { return _photos; }
    std::shared_ptr<PhotoContext> find(QUuid id) const;

    // Reads them all, also again: photos that were there keep their context. When that fails, all is as it
    // was, and the user is told.
    QCoro::Task<Response<>> loadPhotos();
    std::shared_ptr<PhotoContext> addPhoto(PhotoEntity photo); // one that is stored already
    QCoro::Task<bool> deletePhoto(std::shared_ptr<PhotoContext> photo);
    // What others changed, stored and shown in one step: what the user does next goes on from there. Nothing
    // happens while the photo is in use or a change of our own is not stored yet: the next synchronisation
    // asks again. What the photo was before is left in `changed`.
    void takeOver(ChangedPhoto &changed);
    void noteChange() { ++_changes; }
    struct {
        int running = 0; // the job stays open until they have ended
        QStringList errors; // of the latest photos that did not come in, or not whole
    } imports;
    const PhotoContext *inView = nullptr; // whose large picture was asked for last; only to compare with

private:
    void setAssignedPageName(PhotoEntity &photo) const;

    JobContext &_job;
    List _photos;
    quint64 _changes = 0; // since then, what is being read may be out of date
};

} // namespace vardel
