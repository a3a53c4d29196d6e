/*
 * Hands a copy of the layout to work that runs apart from it, and puts the outcome back. begin()
 * notes the context and its change count beside the copy, and finish() compares both before it
 * replaces anything. Undo is offered from begin() until finish() clears _isWorking, whether or not
 * the outcome is taken.
 */
#include "commands/base/PlacingCommand.h"

#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"

namespace vardel {

void PlacingCommand::undoLastStep()
{
    LayoutCommand::undoLastStep();
    editShapes();
}

void PlacingCommand::begin(Work &work)
{
    work.layout = *layout();
    work.context = layoutContext()->weak_from_this();
    work.layoutChanges = layoutContext()->changes;
    work.styles = jobContext()->edgeStyleSet;
    work.configuration = SlabLayoutConfiguration::fromChoices(
        getSetting<bool>("layoutTemplateMode"), getSetting<bool>("layoutClusterMode"),
        getSetting<bool>("reserveSplashMode"));
    for (const auto &drawing : jobContext()->drawings())
        work.pages.emplace_back().id = drawing->entity.id;
    _isWorking = true;
    emit session().events.layoutUndoRedoHistoryChanged(layoutContext()); // there is something to undo
}

bool PlacingCommand::finish(Work &work)
{
    _isWorking = false;
    LayoutContext *context = layoutContext();
    // A context that has died locks to null and so differs from the open one.
    if (!context || context != work.context.lock().get() || context->changes != work.layoutChanges) {
        notifyWarning(textOf("PlacingCommand_Dropped"));
        return false;
    }
    // The three lists are moved out of work, which no longer holds them afterwards.
    LayoutEntity &open = context->entity;
    _changes.modify(open);
    open.slabs = std::move(work.layout.slabs);
    open.unassignedSlabShapes = std::move(work.layout.unassignedSlabShapes);
    open.slabProducts = std::move(work.layout.slabProducts);
    context->processLayoutChange(LayoutChange::CreateLayout);
    layoutUpdate(LayoutChange::CreateLayout, true);
    return true;
}

} // namespace vardel
