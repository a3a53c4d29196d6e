/*
 * Turns a row of picks into elements. A move or a tap goes through look, which requests a hit; the
 * selection handlers build a pick from the answer and hand it to show for a move or to take for a
 * tap. Both test the held picks plus the new one with refusal, so preview and tap judge by the
 * same rules. take then stores the pick and calls executeCommand, which does nothing until the
 * picks are complete.
 */
#include "commands/base/DrawCommand.h"

#include "commands/base/Preview.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/ArcElement.h"
#include "model/elements/LineElement.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

namespace vardel {

void DrawCommand::begin()
{
    // These are virtual calls: from the constructor of a derived class they reach its overrides,
    // which the constructor of this base could not.
    _requiredCommandInput = nextInput();
    _hintText = nextHint();
}

QString DrawCommand::description() const
{
    return textOf(type() + (isSnapping() ? "_Hint" : "_Hint_NoSnap"));
}

void DrawCommand::onPointerMove(Point point, std::chrono::milliseconds)
{
    look(point, true);
}

// For a moment after a change the crossings known are those from before it. A tap waits for the new ones, and
// then goes to whichever command of this kind is running.
void DrawCommand::onPagePointClicked(Point point)
{
    // Input that does not snap needs no crossings and is looked up at once.
    DrawingContext *page = drawingContext();
    if (!page || page->isAdorned() || !isSnapSelection(requiredCommandInput()))
        return look(point, false);
    // The command may have been replaced by then, so the running one is asked for. The address of
    // its row tells the kind; if kind or page differ, the tap is dropped.
    page->whenAdorned([page, kind = &row(), point] {
        const auto running = page->job.session.commands.current();
        if (running && &running->row() == kind && running->drawingContext() == page)
            running->onPagePointClicked(point);
    });
}

void DrawCommand::look(Point point, bool isMouseMove)
{
    // The preview for the former place must not stay if the new request finds nothing.
    _preview.clear();
    if (drawing())
        dropLostPicks();
    requestHit(elementTypes(), point, isMouseMove);
}

void DrawCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    preferLines(hits);
    TemplatingCommand::onHitResult(request, std::move(hits));
}

// The pick lies on the element itself, however far off the finger was.
void DrawCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    Point point = request.pagePoint;
    if (const auto *line = as<LineElement>(hit.element))
        point = line->getClosestPoint(point, true);
    else if (const auto *arc = as<ArcElement>(hit.element))
        point = arc->getClosestPoint(point, true);
    const DesignElementWrapper pick{.element = hit.element, .point = point};
    request.isMouseMove ? show(pick) : take(pick);
}

void DrawCommand::onSnapPointSelected(const HitResult &hit, const HitRequest &request)
{
    const DesignElementWrapper pick{.element = hit.element, .point = hit.point, .pointType = hit.pointType};
    request.isMouseMove ? show(pick) : take(pick);
}

void DrawCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    const DesignElementWrapper pick{.point = point, .pointType = ElementPointType::Page};
    request.isMouseMove ? show(pick) : take(pick);
}

void DrawCommand::show(const DesignElementWrapper &pick)
{
    const DesignElementList picks = _selectedElements + DesignElementList{pick};
    // A first point that lies on nothing gets no preview unless showsFreePoint allows it.
    const bool isHeld = pick.element || !_selectedElements.isEmpty() || showsFreePoint();
    if (isHeld && isComplete(picks) && refusal(picks).isEmpty())
        _preview = make(picks);
    if (!pick.element)
        clearRolloverElements();
    else if (pick.pointType == ElementPointType::None)
        selectionRollOverElement(pick.element, pick.pointType, {});
    else
        selectionRollOverElement(pick.element, pick.pointType, pick.point);
}

void DrawCommand::take(const DesignElementWrapper &pick)
{
    // Tested before anything changes, so a refused tap leaves the earlier picks as they were.
    const QString reason = refusal(_selectedElements + DesignElementList{pick});
    if (!reason.isEmpty())
        return notifyInformation(textOf(reason));
    _rollOverElements.clear();
    selectionAddElementPoint(pick.element, pick.pointType, pick.point);
    executeCommand(true);
}

QString DrawCommand::refusal(const DesignElementList &picks) const
{
    // Only the first and last picks are compared: A, B, A is refused here, while A, B, B passes
    // this test.
    if (picks.size() > 1 && picks.last().point.equals(picks.first().point))
        return "Command_Error_SamePoint";
    return isComplete(picks) && make(picks).empty() ? "Command_Error_Nothing" : "";
}

void DrawCommand::executeCommand(bool)
{
    if (!isReadyToExecute() || !drawing())
        return;
    const ElementList made = make(_selectedElements);
    if (made.empty())
        return;
    // The last pick is given back, so that another can be chosen without starting over.
    if (isOnPage(made)) {
        selectedRemoveLastElement();
        return notifyInformation(textOf("Command_Error_Repeated"));
    }
    for (const ElementPtr &element : made)
        _changes.add(*drawing(), element);
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

void DrawCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    _preview.clear();
    selectedRemoveLastElement();
}

void DrawCommand::preview(DisplayList &list) const
{
    addPreview(list, _preview, session().units());
}

void DrawCommand::updateInputRequirementAndHint()
{
    if (isReadyToExecute())
        return;
    _requiredCommandInput = nextInput();
    // With one pick held, the hint is that of step 2.
    notifyHint(nextHint(), int(_selectedElements.size()) + 1);
}

void DrawCommand::onSettingSet(const QString &)
{
    // The preview may have been made with the former setting.
    _preview.clear();
    _rollOverElements.clear();
    selectionChanged(true);
}

void DrawCommand::markWaysFromFirst(DesignCommandVisualAidType type, ElementPointType pointType)
{
    markWays(type, _selectedElements.first().element, _selectedElements.first().point, pointType);
}

} // namespace vardel
