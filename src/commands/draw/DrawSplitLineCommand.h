#pragma once

#include "commands/base/DrawCommand.h"

namespace vardel {

// Cuts a line in two, a given way from one of its ends, or from a point between them toward a side.
class DrawSplitLineCommand final : public DrawCommand
{
public:
    DrawSplitLineCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 2; }
    QString quickActionDescription() const override;
    void executeCommand(bool) override;

protected:
    ElementTypes elementTypes() const override { return filter::kLine; }
    Input nextInput() const override;
    QString nextHint() const override;
    bool isComplete(const DesignElementList &picks) const override;
    ElementList make(const DesignElementList &picks) const override; // both parts
    QString refusal(const DesignElementList &picks) const override;
    bool canShowVisualAids() const override { return _selectedElements.size() == 1 && !isReadyToExecute(); }
    void updateVisualAidInfo() override;
};

} // namespace vardel
