/*
 * Shows the length of one line at a time. A hit on a line makes it the whole selection, and
 * preview() draws its length from there.
 */
#include "commands/measure/MeasureSingleLineCommand.h"

#include "commands/base/Measured.h"
#include "commands/base/Preview.h"
#include "session/SessionContext.h"

namespace vardel {

const CommandRow MeasureSingleLineCommand::kRow
    = commandRow<MeasureSingleLineCommand>("MeasureSingleLineCommand", CommandGroup::Measure, "dimension");

MeasureSingleLineCommand::MeasureSingleLineCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::Element;
}

void MeasureSingleLineCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    const ElementPtr line = measuredLine(hit, request.pagePoint);
    // Hovering and clicking are treated alike. A hit that yields no line keeps the last one on
    // show, and the same line is not selected again.
    if (line && (_selectedElements.isEmpty() || _selectedElements.first().element != line))
        selectionClearAndAddElement(line);
}

void MeasureSingleLineCommand::preview(DisplayList &list) const
{
    // With nothing selected the loop draws nothing, and a line deleted meanwhile is skipped.
    for (const DesignElementWrapper &measured : _selectedElements)
        if (const Element &line = *measured.element; !line.isDeleted)
            addPreview(list, {pinnedLength(line.start(), line.end())}, session().units());
}

} // namespace vardel
