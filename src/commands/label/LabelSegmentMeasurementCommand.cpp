/*
 * Measures just the tapped line from end to end, with the steps and settings of the edge command.
 */
#include "commands/label/LabelSegmentMeasurementCommand.h"

#include "adornments/DrawnEdges.h"
#include "core/Geometry.h"

namespace vardel {

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "edgeMode"},
       {CommandInputRow::Toggle, "placementMode"},
       {CommandInputRow::PlainLength, "offset", 0, "", "placementMode", 0b10}};

const CommandRow LabelSegmentMeasurementCommand::kRow = commandRow<LabelSegmentMeasurementCommand>(
    "LabelSegmentMeasurementCommand", CommandGroup::Label, "dimension", kInputs,
    "offset placementMode edgeMode");

MeasuredEdge LabelSegmentMeasurementCommand::measure(const ElementPtr &element, Point) const
{
    // Ordered from the left, so the direction of drawing does not matter. The empty list below
    // makes the caller select the line itself.
    const Segment line = geometry::reorderPointsByLeftMost(element->start(), element->end());
    return {line.a, line.b, {}};
}

} // namespace vardel
