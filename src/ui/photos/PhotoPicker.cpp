#include "ui/photos/PhotoPicker.h"

#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"

namespace vardel {

PhotoPicker::PhotoPicker(const JobContext &job)
    : _photos(job.photos.all())
{
    std::ranges::stable_sort(_photos, [](const auto &a, const auto &b) {
        return QString::localeAwareCompare(a->entity.name, b->entity.name) < 0;
    });
    connect(&job.session.events, &SessionEvents::photoThumbnail, this, [this](const PhotoContext *photo) {
        _isMissing[photo] = photo->thumbnail.isNull(); // though it was asked for
        updateRow(_photos, photo);
    });
    for (const auto &photo : _photos)
        if (photo->thumbnail.isNull())
            photo->updateThumbnail();
}

JobPhotos::List PhotoPicker::picked() const
{
    JobPhotos::List picked;
    for (const int row : pickedRows())
        picked.push_back(_photos[row]);
    return picked;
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
        return photo.thumbnail;
    case Marks:
        return _isMissing.value(&photo) ? QStringList("cloud_download") : QStringList();
    case Group:
        return photo.entity.assignedDrawingName.isEmpty() ? textOf("AssignToDrawing_General")
                                                          : photo.entity.assignedDrawingName;
    default:
        return {};
    }
}

} // namespace vardel
