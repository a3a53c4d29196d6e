#pragma once

#include "commands/base/CaptureShapeCommand.h"

namespace vardel {

// An arc through three measured points. In continuous mode the next one starts where this one ends.
class CaptureArcCommand : public CaptureShapeCommand
{
public:
    CaptureArcCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 3; }
    bool isAutoRun() const override { return _isContinuous; }
    bool isReadyToExecute() const override { return _capturePoints.size() == 3; }
    void initializeWithPreviousCommand(DesignCommand *previous) override;
    void executeCommand(bool shouldContinue) override;

    Succession successionTo(const DesignCommand &previous) const override;

protected:
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override;

private:
    bool _isContinuous;
    Point _endPoint; // of the arc created, as it was measured
};

} // namespace vardel
