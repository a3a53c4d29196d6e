/*
 * Declares a command in two steps, in which taps and pointer moves both ask for line edges at the
 * point and differ only in the last flag of the request. The answers are sorted by whether _source
 * is already there.
 */
#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Turns the set until one of its edges runs parallel to an edge beside it.
class MultiRotateToEdgeCommand final : public SetCommand
{
public:
    MultiRotateToEdgeCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;

    int maxSteps() const override { return 2; }
    void onPagePointClicked(Point point) override { requestHit(filter::kLineEdge, point, false); }
    void onPointerMove(Point point, std::chrono::milliseconds) override
    {
        requestHit(filter::kLineEdge, point, true);
    }
    bool isReadyToExecute() const override { return _source && _target && !set().empty(); }
    void executeCommand(bool) override;
    bool canUndoLastStep() const override { return _source != nullptr; }
    void undoLastStep() override;

protected:
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    LogProperties parameters() const override;

private:
    // _source belongs to the set and is picked first; _target lies outside it and is only filled
    // once _source is.
    ElementPtr _source, _target;
};

} // namespace vardel
