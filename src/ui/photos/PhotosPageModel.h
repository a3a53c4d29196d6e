#pragma once

#include "ui/designer/DesignerPageModel.h"

namespace vardel {

// The page of the photos that were taken at the site.
class PhotosPageModel : public DesignerPageModel
{
    Q_OBJECT
    QML_ELEMENT
public:
    explicit PhotosPageModel(QObject *parent = nullptr);

    CommandUndoRedo *undoRedo() const override { return nullptr; } // nothing is undone here

private:
    void onSession(bool isTakenOver) override;
};

} // namespace vardel
