#pragma once

#include "render/LayoutScene.h"
#include "ui/designer/DesignerPageModel.h"

#include <optional>

namespace vardel {

class LayoutContext;
enum class LayoutChange : int;

// The page on which a job's pieces are laid on slabs.
class NestingPageModel : public DesignerPageModel
{
    Q_OBJECT
    QML_ELEMENT
public:
    explicit NestingPageModel(QObject *parent = nullptr);

    LayoutContext *layout() const; // the one shown, or null
    LayoutScene *scene() { return _scene ? &*_scene : nullptr; } // of that layout
    CommandUndoRedo *undoRedo() const override;

signals:
    void layoutOpened(); // another one is shown
    void sceneChanged(); // after every change of the layout

private:
    void onSession(bool isTakenOver) override;
    std::vector<HitResult> hit(const HitRequest &request) override; // slabs
    void openLayout();
    void followLayout(LayoutContext *layout, LayoutChange change);

    std::optional<LayoutScene> _scene;
};

} // namespace vardel
