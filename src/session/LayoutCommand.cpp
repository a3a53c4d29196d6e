/*
 * Gives layout commands their selection, their commit and their undo. A command notes the state in
 * _changes, changes the layout and calls layoutUpdate(), which has the result numbered, checked,
 * saved and drawn; executeCommand() then puts the command on the undo stack of the layout. undo()
 * and redo() are the same exchange of the noted state with the present one. A command that ends
 * without being executed takes its changes back in abandon().
 */
#include "session/LayoutCommand.h"

#include "render/LayoutScene.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/LayoutSequence.h"
#include "session/SessionContext.h"

namespace vardel {

LayoutContext *LayoutCommand::layoutContext() const
{
    return jobContext() ? jobContext()->layouts().active().get() : nullptr;
}

LayoutEntity *LayoutCommand::layout() const
{
    LayoutContext *context = layoutContext();
    return context ? &context->entity : nullptr;
}

// Only another layout command has a selection to hand on. It is copied without a call of
// onShapeSelection().
void LayoutCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    if (const auto *command = dynamic_cast<const LayoutCommand *>(previous))
        _shapeSelection = command->_shapeSelection;
}

void LayoutCommand::executeCommand(bool shouldContinue)
{
    const auto self = shared_from_this(); // the next command replaces this one
    // From now on abandon() leaves the changes in place: they belong to the undo stack.
    _isExecuted = true;
    if (LayoutContext *context = layoutContext())
        context->undoRedo.addUndo(self);
    emit session().events.commandCompleted(this);
    emit session().events.layoutUndoRedoHistoryChanged(layoutContext());
    journal("Layout.Commmand", buildJournalParams());
    if (shouldContinue)
        session().commands.createCommand(type());
}

LayoutEntity::Slab LayoutCommand::slabAt(Point point) const
{
    static constexpr ElementType kSlab[] = {ElementType::Slab};
    HitRequest request;
    request.pagePoint = point;
    request.elementTypes = kSlab;
    request.inputType = DesignCommandInputTypes::Element;
    const std::vector<HitResult> hits = designer().hit(request);
    return hits.empty() ? nullptr : std::dynamic_pointer_cast<SlabElement>(hits.front().element);
}

void LayoutCommand::editShapes()
{
    if (jobContext())
        jobContext()->layouts().editPieces();
}

void LayoutCommand::undo()
{
    exchange();
    emit session().events.commandUndone(this);
    emit session().events.layoutUndoRedoHistoryChanged(layoutContext());
    journal("Layout.Undo", {});
}

void LayoutCommand::redo()
{
    exchange();
    emit session().events.commandRedone(this);
    emit session().events.layoutUndoRedoHistoryChanged(layoutContext());
    journal("Layout.Redo", {});
}

// Swaps the noted state with the present one, which must be the state this command left. A running
// command may have changed the layout without committing, so it has to give that up first.
void LayoutCommand::exchange()
{
    if (const auto running = session().commands.current()) {
        running->abandon(); // or this would not find what it left
        if (running->canUndoLastStep())
            running->undoLastStep(); // what was picked will lie elsewhere
    }
    if (!layout())
        return;
    _changes.exchange(*layout());
    const bool isMove = _layoutChange == LayoutChange::ShapeMove;
    publish(isMove ? LayoutChange::ShapeMoveUndoRedo : _layoutChange);
    // The two sides are equal in just two cases: an empty layout with a command running, which
    // editShapes() cancels, and a layout with pieces but no command, for which it starts one.
    if (layout()->isEmpty() == bool(session().commands.current())) // all pieces have gone, or are back
        editShapes();
}

void LayoutCommand::abandon()
{
    if (_isExecuted || _changes.isEmpty() || !layout())
        return;
    _changes.exchange(*layout());
    // Emptied, so that a second call does not bring the abandoned changes back and the next
    // modify() notes a fresh state.
    _changes = {};
    layoutContext()->updateValidation();
    emit session().events.layoutChanged(layoutContext(), LayoutChange::ShapeMoveUndoRedo);
}

void LayoutCommand::undoLastStep()
{
    journal("Layout.UndoLastStep", {});
}

void LayoutCommand::layoutUpdate(LayoutChange change, bool shouldBestFit)
{
    if (!layout())
        return;
    _layoutChange = change;
    _shouldBestFit = shouldBestFit;
    if (change != LayoutChange::ShapeMove) {
        // arrangeUnassigned() moves these pieces, so their places are noted first. When nothing
        // was noted before, it is too late to begin: the layout has changed already, and the wrong
        // state would be kept as the former one.
        if (!_changes.isEmpty())
            _changes.modify(*layout(), layout()->unassignedSlabShapes);
        LayoutScene(*layout()).arrangeUnassigned(); // clear of the slabs
    }
    publish(change);
}

void LayoutCommand::publish(LayoutChange change)
{
    LayoutContext *context = layoutContext();
    context->entity.processProduct(change);
    // Pieces are numbered before the layout is saved and painted, so that both get the new
    // numbers.
    updatePartSequence(
        context->entity, [this](QUuid id) { return jobContext()->findDrawing(id) != nullptr; });
    context->updateValidation();
    context->save(change);
    context->updateThumbnail();
    notifyUxBestFit(_shouldBestFit);
}

LayoutCommand::Shapes LayoutCommand::shapeSelection() const
{
    Shapes shapes;
    if (!layout())
        return shapes;
    // Ids that the layout no longer has are passed over but stay in the list, so a piece that
    // returns by undo is selected again. With A, B and C chosen and C gone, the result is A and B,
    // and lastSelection() gives B.
    for (const QUuid id : _shapeSelection)
        if (Shape shape = layout()->findShape(id))
            shapes.push_back(std::move(shape));
    return shapes;
}

LayoutCommand::Shape LayoutCommand::lastSelection() const
{
    const Shapes shapes = shapeSelection();
    return shapes.empty() ? nullptr : shapes.back();
}

void LayoutCommand::select(const QList<QUuid> &shapes)
{
    // The order counts as well. Removing a piece that is not selected ends here, without a call of
    // onShapeSelection().
    if (shapes == _shapeSelection)
        return;
    _shapeSelection = shapes;
    onShapeSelection();
}

void LayoutCommand::shapeSelectionAdd(const Shape &shape)
{
    if (!_shapeSelection.contains(shape->uuid))
        select(_shapeSelection + QList{shape->uuid});
}

void LayoutCommand::shapeSelectionRemove(const Shape &shape)
{
    QList<QUuid> rest = _shapeSelection;
    rest.removeOne(shape->uuid);
    select(rest);
}

// Keeps a selection of several when one of them is meant: with A and B selected, B changes
// nothing, while C leaves only C.
void LayoutCommand::shapeSelectionAs(const Shape &shape)
{
    if (!_shapeSelection.contains(shape->uuid))
        select({shape->uuid});
}

void LayoutCommand::shapeSelectionToggle(const Shape &shape)
{
    _shapeSelection.contains(shape->uuid) ? shapeSelectionRemove(shape) : shapeSelectionAdd(shape);
}

} // namespace vardel
