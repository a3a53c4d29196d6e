/*
 * Measures between two lines picked one after the other. Moving the pointer only highlights; a
 * click adds a line, once it has been compared with the first. When two are selected, preview()
 * draws up to three lengths from the first line square across to the second. Nothing in the
 * drawing is changed, as the result exists only in the preview.
 */
#include "commands/measure/MeasureParallelLinesCommand.h"

#include "commands/base/Measured.h"
#include "commands/base/Preview.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/elements/Element.h"
#include "session/SessionContext.h"

namespace vardel {

const CommandRow MeasureParallelLinesCommand::kRow = commandRow<MeasureParallelLinesCommand>(
    "MeasureParallelLinesCommand", CommandGroup::Measure, "parallel");

MeasureParallelLinesCommand::MeasureParallelLinesCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::Element;
}

void MeasureParallelLinesCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    // Lines at 0 and 8 degrees still count as parallel, lines at 0 and 15 degrees do not.
    constexpr double kSpreadDegrees = 10;
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, hit.pointType, hit.point);
    const ElementPtr line = measuredLine(hit, request.pagePoint);
    if (!line)
        return notifyInformation(textOf("MeasureParallelLinesCommand_Error2"));
    // With a full pair selected, the next line starts a new measurement.
    if (_selectedElements.size() >= 2)
        selectionClear(true);
    if (!_selectedElements.isEmpty()) {
        // The first line is compared by address, so choosing it twice is refused with the same
        // message as a line that is not parallel.
        const Element &first = *_selectedElements.first().element;
        if (&first == line.get()
            || !geometry::areLinesParallel(
                first.start(), first.end(), line->start(), line->end(), kSpreadDegrees))
            return notifyInformation(textOf("MeasureParallelLinesCommand_Error"));
    }
    lastSelected = line;
    selectionAddElement(line);
}

void MeasureParallelLinesCommand::undoLastStep()
{
    EdgeWorkCommand::undoLastStep();
    // Keeps lastSelected in step with the selection after the base class has taken something out
    // of it.
    lastSelected = _selectedElements.isEmpty() ? nullptr : _selectedElements.first().element;
}

void MeasureParallelLinesCommand::updateInputRequirementAndHint()
{
    const bool isSecond = _selectedElements.size() == 1;
    notifyHint(isSecond ? textOf("MeasureParallelLinesCommand_Hint2") : description(), isSecond ? 2 : 1);
}

void MeasureParallelLinesCommand::preview(DisplayList &list) const
{
    if (_selectedElements.size() != 2)
        return;
    const Element &from = *_selectedElements[0].element, &to = *_selectedElements[1].element;
    // A selected line may have been deleted since it was picked; its length is no longer shown
    // then.
    if (from.isDeleted || to.isDeleted)
        return;
    for (const Point point : {from.start(), from.mid(), from.end()}) {
        // This point, 1 away from the line, only gives the direction of the perpendicular. With a
        // first line from (0, 0) to (10, 0) and a second from (0, 5) to (10, 6), the crossings are
        // (0, 5), (5, 5.5) and (10, 6), so the lengths are 5, 5.5 and 6.
        const Point beside = geometry::getPerpendicularOffsetPoint(from.start(), from.end(), 1, point);
        const Point across = geometry::findLineIntersection(point, beside, to.start(), to.end());
        // Where no valid crossing is found, that one length is left out and the others still
        // appear.
        if (across.isValid())
            addPreview(list, {pinnedLength(point, across)}, session().units());
    }
}

} // namespace vardel
