/*
 * Turns the set so that one of its edges becomes parallel to an edge outside it. The first
 * accepted tap fills _source, the second fills _target and executes at once; pointer moves only
 * highlight what the next tap would accept. After the turn the same elements go on to
 * MultiSelectCommand as its set.
 */
#include "commands/multi/MultiRotateToEdgeCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/Lists.h"

namespace vardel {

const CommandRow MultiRotateToEdgeCommand::kRow
    = commandRow<MultiRotateToEdgeCommand>("MultiRotateToEdgeCommand", CommandGroup::Multi, "rotateToEdge");

MultiRotateToEdgeCommand::MultiRotateToEdgeCommand(SessionContext &session, const CommandRow &row)
    : SetCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::Element;
}

void MultiRotateToEdgeCommand::updateInputRequirementAndHint()
{
    if (!_source)
        notifyHint(description(), 1);
    else if (!_target)
        notifyHint(textOf("MultiRotateToEdgeCommand_Hint1"), 2);
}

void MultiRotateToEdgeCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    preferHits(hits, !_source);
    SetCommand::onHitResult(request, std::move(hits));
}

void MultiRotateToEdgeCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    const bool isEdge
        = std::ranges::find(filter::kLineEdge, hit.element->type()) != std::end(filter::kLineEdge);
    // What is wanted flips with _source: an edge of the set while it is null, an edge outside the
    // set from then on.
    const bool isMeant = isInSet(*hit.element) == !_source;
    if (request.isMouseMove)
        return isEdge && isMeant ? selectionRollOverElement(hit.element, hit.pointType, hit.point)
                                 : clearRolloverElements();
    if (!isEdge)
        return;
    if (!isMeant)
        return notifyInformation(
            textOf(_source ? "MultiRotateToEdgeCommand_Error1" : "MultiRotateToEdgeCommand_Error"));
    _rollOverElements.clear();
    if (_source) {
        _target = hit.element;
        return executeCommand(true);
    }
    // Has to be set before the hint is updated, which reads it to tell the steps apart.
    _source = hit.element;
    updateInputRequirementAndHint();
    selectionHighlightedElement(hit.element, hit.pointType, hit.point);
}

static double directionOf(const Element &edge)
{
    // Ordering the ends makes the angle independent of which way the edge was drawn.
    const auto [left, right] = geometry::reorderPointsByLeftMost(edge.start(), edge.end());
    return left.radiansTo(right);
}

static double distanceTo(const Element &edge, Point point)
{
    return edge.type() == ElementType::SeamLine
        ? geometry::shortestDistanceToPoint(edge.start(), edge.end(), point)
        : edge.shortestDistanceToPoint(point);
}

// The remainder by pi lies between minus and plus a quarter turn. Directions of 80 degrees for the
// source and -80 for the target differ by -160, which becomes a turn of 20.
void MultiRotateToEdgeCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    const ElementList turned = set();
    const Point centre = boundingBoxOf(turned).center();
    // An edge has no direction: the shorter way and, of both quarter turns, the one that brings them
    // together.
    double radians = std::remainder(directionOf(*_target) - directionOf(*_source), geometry::kPi);
    // Where the middle of the source edge will lie after the turn; half a turn further is its
    // other possible place.
    const Point edge = geometry::midPoint(_source->start(), _source->end()).rotated(centre, radians);
    // Near a quarter turn both ways are about equally long, so nearness to the target decides: 90
    // degrees may become -90, which leaves the edge just as parallel.
    if (std::abs(radians) > geometry::kPiOver2 - geometry::kPerpendicularToleranceRadians
        && distanceTo(*_target, edge.rotated(centre, geometry::kPi)) < distanceTo(*_target, edge))
        radians -= std::copysign(geometry::kPi, radians);
    changeSet([&](Element &element) { element.rotate(centre, radians); });
    SetCommand::executeCommand(false);
    continueWith("MultiSelectCommand", turned);
}

void MultiRotateToEdgeCommand::undoLastStep()
{
    SetCommand::undoLastStep();
    // Both edges are dropped together, so picking starts again with an edge of the set.
    _source = _target = nullptr;
    clearHighlightedElements();
    updateInputRequirementAndHint();
}

LogProperties MultiRotateToEdgeCommand::parameters() const
{
    LogProperties properties = SetCommand::parameters();
    if (_source && _target)
        properties += {{"source", _source->toShortString()}, {"target", _target->toShortString()}};
    return properties;
}

} // namespace vardel
