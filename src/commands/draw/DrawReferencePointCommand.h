#pragma once

#include "commands/base/DrawCommand.h"

namespace vardel {

// A marked point on another one, or a given way off it: along its element or square to that.
class DrawReferencePointCommand final : public DrawCommand
{
public:
    DrawReferencePointCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return isOffset() ? 2 : 1; }
    QString quickActionDescription() const override;
    void preview(DisplayList &list) const override;

protected:
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    Input nextInput() const override;
    QString nextHint() const override;
    bool isComplete(const DesignElementList &picks) const override;
    ElementList make(const DesignElementList &picks) const override;
    bool canShowVisualAids() const override { return _selectedElements.size() == 1 && isOffset(); }
    void updateVisualAidInfo() override;

private:
    bool isOffset() const { return hasValidInputValue("offset"); }
    double skewOf(const ElementPtr &element) const;
    // Of the four ways along the side and square to it, the nearest
    double wayAt(const ElementPtr &side, Point place, double toward) const;
    // By the side that was hit, unless another one there clearly fits better: corners need not be square.
    double wayToward(Point point, const DesignElementWrapper &anchor) const;
};

} // namespace vardel
