#pragma once

#include "session/JobPhotos.h"
#include "ui/designer/Picker.h"

namespace vardel {

// The photos of the open job by their names, of which the user picks some in a dialog.
class PhotoPicker : public Picker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
public:
    explicit PhotoPicker(const JobContext &job);

    JobPhotos::List picked() const { return pickedOf(_photos); }
    QVariant data(const QModelIndex &index, int role) const override;

private:
    JobPhotos::List _photos;
};

} // namespace vardel
