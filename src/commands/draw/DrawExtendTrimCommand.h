#pragma once

#include "commands/base/DrawCommand.h"

namespace vardel {

// Lengthens or cuts a line or arc so that it ends on another element.
class DrawExtendTrimCommand final : public DrawCommand
{
public:
    DrawExtendTrimCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;

    int maxSteps() const override { return 2; }
    QString quickActionDescription() const override;
    void executeCommand(bool) override;

protected:
    ElementTypes elementTypes() const override { return filter::kAny; }
    Input nextInput() const override { return Input::Element; }
    QString nextHint() const override;
    bool isComplete(const DesignElementList &picks) const override { return picks.size() == 2; }
    ElementList make(const DesignElementList &picks) const override;
    QString refusal(const DesignElementList &picks) const override;
    bool wantsStone() const override { return _selectedElements.isEmpty(); } // which may end at anything
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;

private:
    bool bringToBoundary(Element &target, const DesignElementList &picks) const; // itself or a copy of it
};

} // namespace vardel
