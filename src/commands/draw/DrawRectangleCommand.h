#pragma once

#include "commands/base/DrawCommand.h"

namespace vardel {

// Four lines of a given width and height: below and right of a point on the empty page, or from a corner
// along its line toward a second point.
class DrawRectangleCommand final : public DrawCommand
{
public:
    DrawRectangleCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return isSnapping() ? 2 : 1; }
    QString quickActionDescription() const override;

protected:
    bool isSnapping() const override { return getSetting<bool>("snappingMode"); }
    Input nextInput() const override;
    QString nextHint() const override;
    bool isComplete(const DesignElementList &picks) const override;
    ElementList make(const DesignElementList &picks) const override;
    QString refusal(const DesignElementList &picks) const override;
    bool canShowVisualAids() const override { return _selectedElements.size() == 1; }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override;

private:
    double directionAt(const DesignElementWrapper &corner) const; // of its width
};

} // namespace vardel
