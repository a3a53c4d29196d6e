/*
 * Captures a shape from one tapped line and measured points, whichever come first. Moves and taps
 * look for the line through hitLine, and the hits arrive in onHitResult and onElementSelected: a
 * move only rolls over the line, a tap keeps it in lastSelected. From then on taps go to the base
 * class and moves are ignored. _isTap tells undo and redo whether the last step was such a tap.
 */
#include "commands/base/CaptureAtLineCommand.h"

#include "core/TextOf.h"
#include "model/elements/LineElement.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"

namespace vardel {

using Input = DesignCommandInputTypes;

CaptureAtLineCommand::CaptureAtLineCommand(SessionContext &session, const CommandRow &row)
    : CaptureShapeCommand(session, row)
{
    _requiredCommandInput = Input::Element;
}

std::shared_ptr<LineElement> CaptureAtLineCommand::line() const
{
    // The cast relies on hitLine asking for kLine alone. The result is null until a line is
    // chosen, and again after commit.
    return std::static_pointer_cast<LineElement>(lastSelected);
}

void CaptureAtLineCommand::hitLine(Point point, bool isMouseMove)
{
    HitRequest request;
    request.pagePoint = point;
    request.elementTypes = filter::kLine;
    request.inputType = Input::Element;
    request.isMouseMove = isMouseMove;
    onHitRequest(request);
}

void CaptureAtLineCommand::onPointerMove(Point point, std::chrono::milliseconds)
{
    if (!lastSelected)
        hitLine(point, true);
}

void CaptureAtLineCommand::onPagePointClicked(Point point)
{
    if (lastSelected)
        return CaptureShapeCommand::onPagePointClicked(point);
    const auto self = shared_from_this(); // the next command may replace this one
    hitLine(point, false);
    // The tap may have executed the command, and commit then empties lastSelected; the captured
    // elements tell that case from a tap on nothing.
    if (!lastSelected && _capturedElements.empty())
        notifyInformation(textOf(type() + "_NoLine"));
}

// The sides of sinks and seams are no edges of a countertop or wall.
void CaptureAtLineCommand::onHitResult(const HitRequest &request, std::vector<HitResult> results)
{
    std::erase_if(results, [](const HitResult &hit) { return hit.container; });
    results.empty() ? clearRolloverElements() : CaptureShapeCommand::onHitResult(request, std::move(results));
}

void CaptureAtLineCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    _rollOverElements.clear();
    lastSelected = hit.element;
    selectionAddElement(hit.element);
    finishTap();
}

void CaptureAtLineCommand::finishTap()
{
    _isTap = true;
    if (isReadyToExecute())
        return executeCommand(true);
    executePartialCommand();
}

void CaptureAtLineCommand::onPointMeasurement(Point point)
{
    _isTap = false;
    CaptureShapeCommand::onPointMeasurement(point);
}

// More than it needs would never be used.
bool CaptureAtLineCommand::accepts(Point point)
{
    // With two points required, a third is refused and the hint shown instead.
    return int(_capturePoints.size()) < pointsRequired() ? CaptureShapeCommand::accepts(point)
                                                         : refuse(hintText());
}

void CaptureAtLineCommand::joinSteps()
{
    session().commands.removePartials();
    _isTap = false;
}

void CaptureAtLineCommand::commit(const ElementList &added, bool shouldContinue)
{
    for (const ElementPtr &element : added)
        _changes.add(*drawing(), element);
    // lastSelected is emptied below so that the next tap looks for a line again.
    _capturedElements = added;
    lastSelected.reset();
    selectionClear(false);
    drawingUpdate(DrawingChange::GeometryBestFit);
    CaptureShapeCommand::executeCommand(shouldContinue);
}

void CaptureAtLineCommand::copyStateFrom(const CaptureCommand &source)
{
    CaptureShapeCommand::copyStateFrom(source);
    // The source must be of this class too, as the cast is unchecked.
    _isTap = static_cast<const CaptureAtLineCommand &>(source)._isTap;
}

// A tap brought no mark onto the page: those of the points measured before it stay.
template <class F> void CaptureAtLineCommand::keepMarks(F change)
{
    // The marks are copied before change() can alter them, while _isTap is read after it. If there
    // were three marks and an undone tap left two, all three are put back and saved.
    DrawingContext &page = *drawingContext();
    const auto marks = page.entity.capturedPoints;
    change();
    if (!_isTap || page.entity.capturedPoints.size() == marks.size())
        return;
    page.entity.capturedPoints = marks;
    page.save();
}

void CaptureAtLineCommand::undo()
{
    keepMarks([this] { CaptureShapeCommand::undo(); });
}

void CaptureAtLineCommand::redo()
{
    keepMarks([this] { CaptureShapeCommand::redo(); });
}

} // namespace vardel
