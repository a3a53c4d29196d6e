/*
 * Declares a measurement that follows the pointer from line to line and leaves the model as it is.
 */
#pragma once

#include "commands/base/EdgeWorkCommand.h"

namespace vardel {

// Tells the length of the line under the pointer.
class MeasureSingleLineCommand final : public EdgeWorkCommand
{
public:
    MeasureSingleLineCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;

    void executeCommand(bool) override { }
    // Each new line replaces the one before, so there is no earlier step to go back to.
    bool canUndoLastStep() const override { return false; }
    void preview(DisplayList &list) const override;

protected:
    ElementTypes pickedTypes() const override { return filter::kLineAndSeam; }
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
};

} // namespace vardel
