/*
 * Turns one piece so that a chosen edge of it becomes parallel to a second edge. The first
 * accepted edge selects the piece and fixes the slab; the second sets the target and has the angle
 * worked out at once. Execution then only applies that stored angle, settles the piece and reports
 * the move. Undoing the last step drops the choice, so that it begins again with the first edge.
 */
#include "commands/layout/RotateShapeToEdgesCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "render/LayoutScene.h"

namespace vardel {

using namespace geometry;

const CommandRow RotateShapeToEdgesCommand::kRow = commandRow<RotateShapeToEdgesCommand>(
    "RotateShapeToEdgesCommand", CommandGroup::EditShape, "rotateToEdge");

void RotateShapeToEdgesCommand::shapeSelectionAdd(
    const LayoutEntity::Slab &slab, const Shape &shape, const Segment &edge)
{
    const Shapes selection = shapeSelection();
    if (!slab || !allValid(edge.a, edge.b) || selection.size() > 1)
        return;
    if (selection.empty()) {
        // The first edge must belong to a piece, since that piece is what gets turned. The second
        // may come without one: a null shape differs from the selected piece and so passes the
        // check further down.
        if (!shape)
            return;
        _slab = slab->uuid;
        LayoutCommand::shapeSelectionAdd(shape);
        _source = edge;
        updateInputRequirementAndHint();
    } else if (slab->uuid != _slab) {
        notifyInformation(textOf("RotateShapeToEdgesCommand_Error1"));
    } else if (shape == selection.front()) {
        notifyInformation(textOf("RotateShapeToEdgesCommand_Error2"));
    } else {
        _target = edge;
        calculateRotationAngle();
    }
}

// From the left end to the right one; of a vertical edge from the upper one.
static Segment leftMostFirst(const Segment &edge)
{
    // Gives both edges the same sense, whichever end was drawn first. A vertical edge from (5, 0)
    // to (5, 10) has order 0 and 0 < 10, so it is swapped and runs from y 10 to y 0.
    const int order = compareFloatNumbers(edge.a.x, edge.b.x);
    const bool isSwapped = order > 0 || (order == 0 && edge.a.y < edge.b.y);
    return isSwapped ? Segment{edge.b, edge.a} : edge;
}

// Of the two turns that make the edges parallel, the one that brings them nearer to each other.
void RotateShapeToEdgesCommand::calculateRotationAngle()
{
    const Segment source = leftMostFirst(_source), target = leftMostFirst(_target);
    const Point origin = shapeSelection().front()->origin();
    // The angle from the source's direction to the wanted one. Calling it with the target's ends
    // swapped gives the other parallel position, half a turn away.
    const auto turn = [&](Point from, Point to) {
        return angleBetweenPoints(from, to) - angleBetweenPoints(source.a, source.b);
    };
    // Turns only the middle of the source edge about the piece's origin, which is enough to
    // compare the two results without touching the piece.
    const auto distanceAfter = [&](float radians) {
        return midPoint(source.a, source.b).rotated(origin, radians).distance(midPoint(target.a, target.b));
    };
    const float along = turn(target.a, target.b), against = turn(target.b, target.a);
    // If both turns end equally far away, the comparison is false and the second one is taken.
    _radiansDelta = distanceAfter(along) < distanceAfter(against) ? along : against;
}

bool RotateShapeToEdgesCommand::isReadyToExecute() const
{
    // Checking one end of each edge is enough, because shapeSelectionAdd() stores an edge only if
    // both its ends are valid.
    return _source.a.isValid() && _target.a.isValid() && shapeSelection().size() == 1;
}

void RotateShapeToEdgesCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    const Shapes selection = shapeSelection();
    _changes.modify(*layout(), selection);
    selection.front()->rotate(_radiansDelta);
    LayoutScene(*layout()).settle(selection);
    layoutUpdate(LayoutChange::ShapeMove, false);
    LayoutCommand::executeCommand(false);
    editShapes();
}

void RotateShapeToEdgesCommand::undoLastStep()
{
    LayoutCommand::undoLastStep();
    if (shapeSelection().empty())
        return;
    // Whatever the base class leaves selected goes together with the edges and the slab, as these
    // only have meaning for that piece. The old angle may stay: the next target edge overwrites
    // it.
    shapeSelectionClear();
    _source = _target = {};
    _slab = {};
    updateInputRequirementAndHint();
    designer().uxUpdate(UxDesignerUpdateType::Redraw);
}

void RotateShapeToEdgesCommand::updateInputRequirementAndHint()
{
    if (shapeSelection().empty())
        notifyHint(description(), 1);
    else
        notifyHint(textOf("RotateShapeToEdgesCommand_Hint1"), 2);
    if (!isReadyToExecute())
        designer().uxUpdate(UxDesignerUpdateType::Selection);
}

LogProperties RotateShapeToEdgesCommand::parameters() const
{
    const Shape shape = lastSelection();
    return {
        {"shape", shape ? shape->toShortString() : QString()},
        {"sourceEdge", _source.toString()},
        {"targetEdge", _target.toString()}};
}

} // namespace vardel
