#pragma once

#include "session/DesignCommand.h"
#include "session/LayoutChanges.h"

namespace vardel {

class LayoutContext;

// Base of the commands that change the layout shown. They commit to its undo stack, and have all noted in
// _changes before they change it: then they need no undo() or redo() of their own.
class LayoutCommand : public DesignCommand
{
public:
    using Shape = LayoutEntity::Shape;
    using Shapes = LayoutChanges::Shapes;
    using DesignCommand::DesignCommand;

    void initializeWithPreviousCommand(DesignCommand *previous) override; // takes its selection over
    int maxSteps() const override { return 0; }
    bool isReadyToExecute() const override { return false; }
    void executeCommand(bool shouldContinue) override;
    void undo() override;
    void redo() override;
    void undoLastStep() override;
    void abandon() override;

    // The pieces chosen, in this order. They are known by their ids: laying out makes them anew.
    Shapes shapeSelection() const;
    Shape lastSelection() const; // null: none
    void shapeSelectionAdd(const Shape &shape);
    void shapeSelectionRemove(const Shape &shape);
    void shapeSelectionClear() { select({}); }
    void shapeSelectionAs(const Shape &shape); // only this one, unless it is selected already
    void shapeSelectionToggle(const Shape &shape);

protected:
    LayoutContext *layoutContext() const; // of the layout shown, or null
    LayoutEntity *layout() const;
    virtual void onShapeSelection() { } // when other pieces are chosen
    void layoutUpdate(LayoutChange change, bool shouldBestFit); // after every change
    LayoutEntity::Slab slabAt(Point point) const; // null: none
    void editShapes(); // ends with the command that rests on the page, if any

    LayoutChanges _changes;

private:
    void exchange();
    void publish(LayoutChange change);
    void select(const QList<QUuid> &shapes);

    QList<QUuid> _shapeSelection;
    LayoutChange _layoutChange = LayoutChange::Properties; // of the last update, for undo and redo
    bool _shouldBestFit = false, _isExecuted = false;
};

} // namespace vardel
