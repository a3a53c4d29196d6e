/*
 * Lays the pieces of one tapped slab out again. The tap picks the slab and turns away a template
 * slab with a warning; any other goes straight on to execution. That records the old state,
 * empties the slab and puts its pieces back one at a time.
 */
#include "commands/layout/OptimizeSlabCommand.h"

#include "core/TextOf.h"
#include "session/LayoutContext.h"
#include "shapes/SlabBuilder.h"

namespace vardel {

const CommandRow OptimizeSlabCommand::kRow
    = commandRow<OptimizeSlabCommand>("OptimizeSlabCommand", CommandGroup::SlabRelayout, "nest");

void OptimizeSlabCommand::onPagePointClicked(Point point)
{
    const LayoutEntity::Slab slab = slabAt(point);
    if (!slab)
        return;
    if (slab->isTemplateSlabConfigured())
        return notifyWarning(textOf("OptimizeSlabCommand_Error_VirtualSlab"));
    _slab = slab;
    executeCommand(true);
}

bool OptimizeSlabCommand::optimizeShapesOnSlab() const
{
    // Works on a copy, so sorting and looping do not depend on the slab's own list while that is
    // reset and refilled.
    Shapes shapes = _slab->shapes;
    sortShapesByHorizontalSize(shapes);
    _slab->resetSlabPlacement(false);
    bool isEachPlaced = true;
    for (const Shape &shape : shapes)
        isEachPlaced &= _slab->placeShape(shape, *edgeStyleSet(), false);
    return isEachPlaced;
}

void OptimizeSlabCommand::executeCommand(bool)
{
    if (!layout() || !isReadyToExecute())
        return;
    // Must come before the new placement, or the record would hold the new positions instead of
    // the old.
    _changes.modify(*layout(), _slab->shapes);
    if (!optimizeShapesOnSlab())
        notifyWarning(textOf("OptimizeSlabCommand_Error_TooManyShapes"));
    layoutContext()->processLayoutChange(LayoutChange::CreateLayout);
    layoutUpdate(LayoutChange::CreateLayout, true);
    LayoutCommand::executeCommand(false);
    editShapes();
}

} // namespace vardel
