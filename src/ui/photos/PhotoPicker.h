#pragma once

#include "session/JobPhotos.h"
#include "ui/designer/PicturePicker.h"

namespace vardel {

// The photos of the open job by their names, of which the user picks some in a dialog.
class PhotoPicker : public PicturePicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
public:
    explicit PhotoPicker(const JobContext &job);

    JobPhotos::List picked() const;
    void pick(const JobPhotos::List &photos); // those of them that are listed
    void setPhotos(JobPhotos::List photos); // what is picked stays so
    int rowCount(const QModelIndex & = {}) const override { return int(_photos.size()); }

protected:
    QVariant valueOf(int row, int role) const override;
    static QString groupOf(const PhotoContext &photo); // the page that it belongs to, or the job in general

private:
    JobPhotos::List _photos;
    // By their ids; asked for when they come into sight. True: its files are not on this device.
    mutable QHash<QUuid, bool> _isMissing;
};

} // namespace vardel
