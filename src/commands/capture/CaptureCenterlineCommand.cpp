/*
 * Places a mark from a template square to a wall, in three steps: the wall, a tap that tells the
 * side, and a measured point. The base class deals with the wall and the point; the tap between
 * them is caught here and kept in _direction. wantsDirection() steers the taps, the hints and the
 * visual aids alike, so the three stay in step.
 */
#include "commands/capture/CaptureCenterlineCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/DropinEntity.h"

namespace vardel {

using Input = DesignCommandInputTypes;

const CommandRow CaptureCenterlineCommand::kRow = commandRow<CaptureCenterlineCommand>(
    "CaptureCenterlineCommand", CommandGroup::Capture, "captureCenterline");

void CaptureCenterlineCommand::onPagePointClicked(Point point)
{
    if (!wantsDirection())
        return CaptureAtLineCommand::onPagePointClicked(point);
    if (!point.isValid())
        return;
    const auto self = shared_from_this(); // the next command may replace this one
    _direction = point;
    refreshVisualAid();
    updateInputRequirementAndHint();
    finishTap();
}

static const Element &longestLine(const DropInElement &mark)
{
    const Element *longest = nullptr;
    // The comparison is strict, so of two equally long lines the first is the axis.
    for (const ElementPtr &element : *mark.elements())
        if (element->type() == ElementType::Line && (!longest || element->length() > longest->length()))
            longest = element.get();
    // executeCommand() catches this and shows an error in place of a mark.
    if (!longest)
        throw std::runtime_error("the mark of a centre line has no line");
    return *longest;
}

// The longest line of the mark is its axis: square to the wall, with its end on the side of the place tapped.
static std::shared_ptr<DropInElement> markAt(Point place, const LineElement &wall, Point direction)
{
    const auto mark = loadDropin("centerline.json");
    mark->centerDropOriginOnPoint(place);
    mark->initialOriginSnapPoint = place;
    const Element &axis = longestLine(*mark);
    // Turns the mark by what is missing to a right angle: an axis at 30 degrees to the wall is
    // turned by 60.
    mark->rotate(place, geometry::kPiOver2 - wall.angleBetween(axis));
    // The sign of the dot product tells whether the axis points to the tapped side. With the wall
    // on y = 0, an axis of (0, 10) and a tap at (5, -3), the foot is (5, 0) and the product -30,
    // so the mark makes half a turn.
    const Point foot = wall.project(direction);
    const double agreement = (axis.end().x - axis.start().x) * (direction.x - foot.x)
        + (axis.end().y - axis.start().y) * (direction.y - foot.y);
    if (agreement < 0)
        mark->rotate(place, geometry::kPi);
    mark->finalizeGeometry();
    return mark;
}

void CaptureCenterlineCommand::executeCommand(bool shouldContinue)
{
    if (!isReadyToExecute())
        return;
    const Point place = _capturePoints[0]->origin();
    ElementList added;
    try {
        // Both elements are made before the commit, so a damaged template leaves the drawing as it
        // was.
        added = {markAt(place, *line(), _direction), std::make_shared<ReferencePointElement>(place)};
    } catch (const std::exception &e) { // the file of the mark is damaged
        logError("Template.Command", e.what());
        return notifyError(textOf("CaptureCenterlineCommand_Error"));
    }
    joinSteps();
    commit(added, shouldContinue);
}

void CaptureCenterlineCommand::copyStateFrom(const CaptureCommand &source)
{
    CaptureAtLineCommand::copyStateFrom(source);
    // The cast needs a source of this same class. Without the direction the copy would ask for the
    // side again.
    _direction = static_cast<const CaptureCenterlineCommand &>(source)._direction;
}

void CaptureCenterlineCommand::updateInputRequirementAndHint()
{
    _requiredCommandInput = lastSelected ? Input::PagePoint : Input::Element;
    if (!lastSelected)
        notifyHint(description(), 1);
    else if (wantsDirection())
        notifyHint(textOf("CaptureCenterlineCommand_Hint2"), 2);
    else
        notifyHint(textOf("CaptureCenterlineCommand_Hint3"), 3);
}

void CaptureCenterlineCommand::updateVisualAidInfo()
{
    if (!wantsDirection())
        return CaptureAtLineCommand::updateVisualAidInfo();
    markSides(lastSelected);
}

} // namespace vardel
