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
    int rowCount(const QModelIndex & = {}) const override { return int(_photos.size()); }

protected:
    QVariant valueOf(int row, int role) const override;

private:
    JobPhotos::List _photos;
    QHash<const PhotoContext *, bool> _isMissing; // its files are not on this device
};

} // namespace vardel
