#pragma once

#include "commands/base/EdgeWorkCommand.h"

namespace vardel {

struct LineAngle;

// Pins the angle between two lines to the page: the inner or the outer one, on the side of the last tap.
class LabelAngleCommand final : public EdgeWorkCommand
{
public:
    LabelAngleCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 3; }
    bool isReadyToExecute() const override { return _side.isValid(); }
    void executeCommand(bool) override;
    void onPointerCancel() override;
    void preview(DisplayList &list) const override;

protected:
    ElementTypes pickedTypes() const override { return filter::kLineAndSeam; }
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void forgetPicks() override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return _selectedElements.size() == 2; }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override;

private:
    std::optional<LineAngle> cornerOf(
        const DesignElementWrapper &first, const DesignElementWrapper &second) const;
    ElementPtr angleToward(Point side) const; // null when there is none

    Point _pointer, _side;
};

} // namespace vardel
