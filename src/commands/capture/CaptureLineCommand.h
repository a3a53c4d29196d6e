/*
 * Declares the command for a line between two points. Besides what the base class gathers it holds
 * a mode and the end of its line, and the next command of the same kind reads both to decide how
 * to follow on.
 */
#pragma once

#include "commands/base/CaptureShapeCommand.h"

namespace vardel {

class LineElement;

enum class CaptureLineMode { TwoPoint, Continuous, AutoFillet };

// A line between two measured points. By default the next one starts where this one ends.
class CaptureLineCommand : public CaptureShapeCommand
{
public:
    CaptureLineCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    CaptureLineMode captureLineMode() const { return _mode; }
    // Invalid until a line was created, which a continuous successor checks before it begins
    // there.
    Point endPoint() const { return _endPoint; } // of the line created
    bool joinsPrevious() const { return !_previousElements.empty(); }

    int maxSteps() const override { return 2; }
    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return _capturePoints.size() == 2; }
    void initializeWithPreviousCommand(DesignCommand *previous) override;
    void executeCommand(bool shouldContinue) override;

    bool restartsAfterUndo() const override;
    bool restartsAfterRedo() const override;
    Succession successionTo(const DesignCommand &previous) const override;

protected:
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;

private:
    void joinPreviousLine(LineElement &line);

    // Copied from the setting in the constructor and on a change, so two commands in succession
    // can differ in it.
    CaptureLineMode _mode;
    Point _endPoint;
};

} // namespace vardel
