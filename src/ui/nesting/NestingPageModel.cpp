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
    connect(&events, &SessionEvents::layoutActivated, this, &NestingPageModel::updateActions);
    connect(&events, &SessionEvents::layoutUndoRedoHistoryChanged, this, &NestingPageModel::updateActions);
    updateActions();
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
