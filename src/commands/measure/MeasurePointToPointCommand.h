/*
 * Declares a measurement of two steps that takes snap points as input and shows its result in the
 * preview.
 */
#pragma once

#include "commands/base/EdgeWorkCommand.h"

namespace vardel {

// Tells how far two points are apart.
class MeasurePointToPointCommand final : public EdgeWorkCommand
{
public:
    MeasurePointToPointCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;

    int maxSteps() const override { return 2; }
    // Left empty because measuring changes nothing in the model; the length appears through
    // preview() alone.
    void executeCommand(bool) override { }
    void preview(DisplayList &list) const override;

protected:
    ElementTypes pickedTypes() const override { return filter::kSnapPointsAndSeams; }
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
};

} // namespace vardel
