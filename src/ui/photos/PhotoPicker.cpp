/*
 * Turns a list of photos into the rows of a picking dialog, first in the order of their names. A
 * thumbnail is requested when a view first reads it, and the photoThumbnail event then records the
 * outcome and refreshes that row. The photosLoaded event drops these records, so that rows read
 * afterwards ask again. A new list is applied with a small model change where one row makes the
 * difference, and the picks are carried over as photos, because row numbers shift.
 */
#include "ui/photos/PhotoPicker.h"

#include "core/NameOrder.h"
#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"

namespace vardel {

PhotoPicker::PhotoPicker(const JobContext &job)
    : _photos(job.photos.all())
{
    std::ranges::stable_sort(_photos, [](const auto &a, const auto &b) {
        return compareNames(a->entity.name, b->entity.name) < 0;
    });
    connect(&job.session.events, &SessionEvents::photoThumbnail, this, [this](const PhotoContext *photo) {
        _isMissing[photo->entity.id] = photo->thumbnail.isNull(); // though it was asked for
        updateRow(_photos, photo);
    });
    connect(&job.session.events, &SessionEvents::photosLoaded, this, [this] {
        _isMissing.clear(); // the cloud may have sent some, or brought back one that was deleted
        // Without rows there is no last index. The signal makes views read the thumbnails again,
        // which starts new requests in valueOf().
        if (count())
            emit dataChanged(index(0), index(count() - 1), {Thumbnail, Marks});
    });
}

void PhotoPicker::setPhotos(JobPhotos::List photos)
{
    if (photos == _photos)
        return;
    const JobPhotos::List before = picked();
    // With one more or one less, the others stay as they are on the screen.
    const auto at = std::ranges::mismatch(photos, _photos).in1 - photos.begin();
    // For old A, B, D and new A, B, C, D the first difference is at 2; what follows C equals the
    // old list from 2 on, so one row is inserted there.
    const auto isSameAfter = [at](const JobPhotos::List &more, const JobPhotos::List &less) {
        return more.size() == less.size() + 1
            && std::equal(more.begin() + at + 1, more.end(), less.begin() + at);
    };
    if (isSameAfter(photos, _photos)) {
        beginInsertRows({}, int(at), int(at));
        _photos = std::move(photos);
        endInsertRows();
    } else if (isSameAfter(_photos, photos)) {
        beginRemoveRows({}, int(at), int(at));
        _photos = std::move(photos);
        endRemoveRows();
    } else {
        beginResetModel();
        _photos = std::move(photos);
        endResetModel();
    }
    pick(before);
}

JobPhotos::List PhotoPicker::picked() const
{
    JobPhotos::List picked;
    for (const int row : pickedRows())
        picked.push_back(_photos[row]);
    return picked;
}

void PhotoPicker::pick(const JobPhotos::List &photos)
{
    std::vector<int> rows;
    for (const auto &photo : photos)
        if (const auto found = std::ranges::find(_photos, photo); found != _photos.end())
            rows.push_back(int(found - _photos.begin()));
    pickRows(std::move(rows));
}

QString PhotoPicker::groupOf(const PhotoContext &photo)
{
    const QString &page = photo.entity.assignedDrawingName;
    return page.isEmpty() ? textOf("AssignToDrawing_General") : page;
}

QVariant PhotoPicker::valueOf(int row, int role) const
{
    const PhotoContext &photo = *_photos.at(row);
    switch (role) {
    case ItemId:
        return photo.entity.id.toString();
    case Name:
        return photo.entity.name;
    case Thumbnail:
        if (photo.thumbnail.isNull() && !_isMissing.contains(photo.entity.id)) {
            // Noted before the request, so that further reads meanwhile don't repeat it and an
            // answer during the call isn't overwritten.
            _isMissing[photo.entity.id] = false;
            _photos[row]->updateThumbnail(TaskQueue::Turn::Next);
        }
        return photo.thumbnail;
    case MarkUps:
        return QVariant::fromValue(std::make_shared<const std::vector<MarkUp>>(photo.entity.markUps));
    case Marks:
        // A photo still awaited holds false, so the cloud mark shows only after a null answer.
        return _isMissing.value(photo.entity.id) ? QStringList("cloud_download") : QStringList();
    case Group:
        return groupOf(photo);
    default:
        return {};
    }
}

} // namespace vardel
