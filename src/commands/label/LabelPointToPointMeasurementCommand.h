/*
 * Declares a length label command that is fed by snap points instead of whole elements.
 */
#pragma once

#include "commands/base/LengthLabelCommand.h"

namespace vardel {

// Pins the distance of two points to the page.
class LabelPointToPointMeasurementCommand final : public LengthLabelCommand
{
public:
    LabelPointToPointMeasurementCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 3; }

protected:
    ElementTypes pickedTypes() const override { return filter::kSnapPointsAndSeams; }
    Segment measured() const override;
    // The two points take steps 1 and 2, so the side comes third. This has to agree with maxSteps.
    int sideStep() const override { return 3; }
    Segment placed(Segment length, Point side) const override;
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
};

} // namespace vardel
