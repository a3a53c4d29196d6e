#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Turns the set about its middle, by an angle from how it lay at first. However often the angle changes, it
// is one step for undo.
class MultiRotateCommand final : public SetCommand
{
public:
    MultiRotateCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void initializeWithPreviousCommand(DesignCommand *previous) override;
    void executeCommand(bool) override { } // each new angle shows at once
    void abandon() override;
    bool isPartial() const override { return _isTurning; }
    void undo() override;
    void preview(DisplayList &list) const override;

protected:
    void onSettingSet(const QString &key) override;
    bool canShowVisualAids() const override { return !set().empty(); }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override;

private:
    Point findPivot() const;
    void turnTo(double radians);

    Point _pivot; // stays while the set is turned
    double _radians = 0;
    bool _isTurning = false;
};

} // namespace vardel
