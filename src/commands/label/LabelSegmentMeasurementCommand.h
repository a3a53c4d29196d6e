#pragma once

#include "commands/label/LabelEdgeMeasurementCommand.h"

namespace vardel {

// Pins the length of a single line to the page.
class LabelSegmentMeasurementCommand final : public LabelEdgeMeasurementCommand
{
public:
    using LabelEdgeMeasurementCommand::LabelEdgeMeasurementCommand;
    static const CommandRow kRow;

protected:
    ElementTypes pickedTypes() const override { return filter::kLine; }
    MeasuredEdge measure(const ElementPtr &element, Point at) const override;
};

} // namespace vardel
