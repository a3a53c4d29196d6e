#include "ui/nesting/NestingPageModel.h"

#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"
#include "ui/nesting/NestingMenus.h"

namespace vardel {

NestingPageModel::NestingPageModel(QObject *parent)
    : DesignerPageModel(Nesting, nestingMenus(), parent)
{
}

void NestingPageModel::onSession(bool)
{
    const SessionEvents &events = session()->events;
    connect(&events, &SessionEvents::layoutActivated, this, &NestingPageModel::openLayout);
    connect(&events, &SessionEvents::layoutChanged, this, &NestingPageModel::followLayout);
    connect(&events, &SessionEvents::layoutUndoRedoHistoryChanged, this, &NestingPageModel::updateActions);
    openLayout();
}

// What was done to it before may count on other places of the pieces that lie on no slab.
void NestingPageModel::openLayout()
{
    _scene.reset();
    if (layout()) {
        _scene.emplace(layout()->entity);
        _scene->arrangeUnassigned();
        layout()->undoRedo.resetAll();
    }
    updateActions();
    emit layoutOpened();
}

void NestingPageModel::followLayout(LayoutContext *changed, LayoutChange change)
{
    if (changed != layout())
        return;
    const bool isMove = change == LayoutChange::ShapeMove || change == LayoutChange::Properties;
    if (!isMove)
        _scene.emplace(changed->entity);
    if (change == LayoutChange::CreateLayout || change == LayoutChange::SlabAdd
        || change == LayoutChange::SlabDelete)
        _scene->arrangeUnassigned();
    emit sceneChanged();
}

std::vector<HitResult> NestingPageModel::hit(const HitRequest &request)
{
    const auto slab = _scene ? _scene->slabAt(request.pagePoint) : nullptr;
    if (!slab)
        return {};
    return {{slab, 0, ElementPointType::Center, {}, {}, 0}};
}

LayoutContext *NestingPageModel::layout() const
{
    return session() ? session()->job->layouts().active().get() : nullptr;
}

CommandUndoRedo *NestingPageModel::undoRedo() const
{
    return layout() ? &layout()->undoRedo : nullptr;
}

} // namespace vardel
