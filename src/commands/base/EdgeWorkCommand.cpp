/*
 * Turns taps and pointer moves into hit requests for lines and gives the commands built on it
 * their shared checks, lookups and changes. A tap waits for the adornments and is dropped if
 * another page is shown by then. Changes are gathered in _changes with the container that the
 * drawing context finds for the line, so that what lies within a container stays there.
 */
#include "commands/base/EdgeWorkCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/Preview.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/edges/EdgeAdornments.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"

namespace vardel {

void EdgeWorkCommand::initializeWithAction(const QuickAction &action)
{
    TemplatingCommand::initializeWithAction(action);
    updateInputRequirementAndHint();
}

void EdgeWorkCommand::onPagePointClicked(Point point)
{
    const DrawingContext *tapped = drawingContext();
    whenAdorned([this, point, tapped] {
        const DrawingContext *page = drawingContext();
        if (page != tapped)
            return;
        // Stale picks have to go before the hit is requested, or the new line would join picks
        // made on another page or state.
        const std::pair now(page->entity.id, page->changes);
        if (std::exchange(_pickedOn, now) != now)
            forgetPicks();
        requestHit(pickedTypes(), point, false);
    });
}

void EdgeWorkCommand::onPointerMove(Point point, std::chrono::milliseconds)
{
    _highlightedElements.clear(); // the preview for the place before
    requestHit(pickedTypes(), point, true);
}

void EdgeWorkCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    selectedRemoveLastElement();
}

void EdgeWorkCommand::preview(DisplayList &list) const
{
    addLengths(list, highlightedElements(), session().units());
}

bool EdgeWorkCommand::refuse(const char *text) const
{
    notifyInformation(textOf(text));
    return false;
}

bool EdgeWorkCommand::requireLength(const char *setting, const char *error) const
{
    return hasValidInputValue(setting) || refuse(error);
}

bool EdgeWorkCommand::isSeam(const Element &line) const
{
    return edgeStyleSet()->is(line.edgeStyle, kSeam);
}

std::shared_ptr<LineEdge> EdgeWorkCommand::edgeOf(const Element &line) const
{
    const auto &adornments = drawingContext()->adornments;
    return adornments ? adornments->findEdgeContaining(line) : nullptr;
}

// The middle of the line's copy, offset by kBeside into its piece. A missing point means that
// there are no adornments yet, that the line is on no piece or that the piece is too thin.
Point EdgeWorkCommand::insideOf(const Element &line, Point start, Point end) const
{
    const auto &adornments = drawingContext()->adornments;
    const PolygonPtr piece = adornments ? adornments->findPolygonContaining(line) : nullptr;
    if (!piece)
        return {};
    // A strip 300 long and 0.5 wide has an area of 150, less than its diagonal of about 300, and
    // is passed over; at a width of 2 it has 600 and counts.
    const Rect &box = piece->boundingBox();
    if (piece->area() < box.topLeft().distance(box.bottomRight())) // less than 1 cm wide
        return {}; // it lies between an uneven wall and a straight line drawn over it
    const Segment inside = findInsideOffsetLine(start, end, *piece, kBeside);
    return geometry::midPoint(inside.a, inside.b);
}

void EdgeWorkCommand::addBeside(const Element &neighbour, const ElementPtr &added)
{
    added->finalizeGeometry();
    if (const ElementPtr container = drawingContext()->find(neighbour.uuid).container)
        _changes.addBeside(neighbour, *container, added);
    else
        _changes.add(*drawing(), added);
}

void EdgeWorkCommand::modify(const ElementPtr &line)
{
    _changes.modify(line, drawingContext()->find(line->uuid).container);
}

void EdgeWorkCommand::remove(const ElementPtr &line)
{
    _changes.remove(line, drawingContext()->find(line->uuid).container);
}

void EdgeWorkCommand::addLabel(const ElementPtr &label)
{
    if (!label || !label->isValid())
        return forgetPicks();
    if (!_changes.add(*drawing(), label)) {
        forgetPicks();
        return notifyInformation(textOf("LabelMeasurement_DuplicateError"));
    }
    drawingUpdate(DrawingChange::AnnotationBounds);
    // The base is named outright, since a derived executeCommand may be what called addLabel, and
    // a virtual call would run that again.
    TemplatingCommand::executeCommand(true);
}

} // namespace vardel
