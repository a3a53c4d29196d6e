#include "ui/photos/PhotoPicker.h"

#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"

namespace vardel {

PhotoPicker::PhotoPicker(const JobContext &job)
    : Picker(int(job.photos.all().size()), false)
    , _photos(job.photos.all())
{
    std::ranges::stable_sort(_photos, [](const auto &a, const auto &b) {
        return QString::localeAwareCompare(a->entity.name, b->entity.name) < 0;
    });
    connect(&job.session.events, &SessionEvents::photoThumbnail, this, [this](const PhotoContext *photo) {
        for (int row = 0; row < count(); ++row)
            if (_photos[row].get() == photo)
                emit dataChanged(index(row), index(row), {Thumbnail});
    });
    for (const auto &photo : _photos)
        if (photo->thumbnail.isNull())
            photo->updateThumbnail();
}

QVariant PhotoPicker::data(const QModelIndex &index, int role) const
{
    const PhotoContext &photo = *_photos.at(index.row());
    switch (role) {
    case Id:
        return photo.entity.id.toString();
    case Name:
        return photo.entity.name;
    case Thumbnail:
        return photo.thumbnail;
    case Picked:
        return isPicked(index.row());
    default:
        return {};
    }
}

} // namespace vardel
