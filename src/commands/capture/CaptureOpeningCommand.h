#pragma once

#include "commands/base/CaptureAtLineCommand.h"

namespace vardel {

enum class OpeningMode;

// Cuts a gap or notch into a countertop: tap its front edge, measure both sides, and for a notch a point
// behind it.
class CaptureOpeningCommand : public CaptureAtLineCommand
{
public:
    using CaptureAtLineCommand::CaptureAtLineCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return pointsRequired(); }
    bool isReadyToExecute() const override
    {
        return lastSelected && int(_capturePoints.size()) >= pointsRequired();
    }
    void executeCommand(bool shouldContinue) override;

protected:
    int pointsRequired() const override;
    bool accepts(Point point) override;
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;

private:
    OpeningMode mode() const;
    void reset(); // to the first step
};

} // namespace vardel
