#pragma once

#include "commands/base/EdgeWorkCommand.h"

namespace vardel {

// Tells how far two roughly parallel lines are apart, at both ends and in the middle of the first.
class MeasureParallelLinesCommand final : public EdgeWorkCommand
{
public:
    MeasureParallelLinesCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;

    int maxSteps() const override { return 2; }
    void executeCommand(bool) override { }
    void undoLastStep() override;
    void preview(DisplayList &list) const override;

protected:
    ElementTypes pickedTypes() const override { return filter::kLineAndSeam; }
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
};

} // namespace vardel
