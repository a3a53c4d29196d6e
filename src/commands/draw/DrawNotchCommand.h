#pragma once

#include "commands/base/EdgeWorkCommand.h"

namespace vardel {

// A rectangle cut out of the corner of two lines, or added to it.
class DrawNotchCommand final : public EdgeWorkCommand
{
public:
    DrawNotchCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 3; }
    bool isReadyToExecute() const override { return _selectedElements.size() == 3; }
    void executeCommand(bool shouldContinue) override;
    QString quickActionDescription() const override;

protected:
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return _selectedElements.size() == 2; }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override;

private:
    bool areLengthsValid() const;
    ElementList notchToward(Point side) const; // nothing when it does not fit
};

} // namespace vardel
