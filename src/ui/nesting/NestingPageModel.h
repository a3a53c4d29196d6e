#pragma once

#include "ui/designer/DesignerPageModel.h"

namespace vardel {

class LayoutContext;

// The page on which a job's pieces are laid on slabs.
class NestingPageModel : public DesignerPageModel
{
    Q_OBJECT
    QML_ELEMENT
public:
    explicit NestingPageModel(QObject *parent = nullptr);

    LayoutContext *layout() const; // the one shown, or null
    CommandUndoRedo *undoRedo() const override;

private:
    void onSession(bool isTakenOver) override;
};

} // namespace vardel
