#pragma once

#include "session/CaptureCommand.h"

namespace vardel {

// Calibrates a page: three measured points give the plane onto which everything after them is projected. They
// belong to the page, so that it can be gone on with later.
class CaptureProjectionCommand : public CaptureCommand
{
public:
    using CaptureCommand::CaptureCommand;
    static const CommandRow kRow;

    int maxSteps() const override { return 3; }
    bool isStepable() const override { return false; }
    void initializeWithPreviousCommand(DesignCommand *previous) override;
    void onRawMeasurement(
        Measurement measurement, const ConfigurationSession &session,
        const DeviceInformation &information) override;

    void executeCommand(bool shouldContinue) override;
    bool canUndo() const override { return false; }
    bool canUndoLastStep() const override;
    void undoLastStep() override;
    void cancel() override; // the page counts as drawn by hand from then on
    static bool drawByHand(DrawingContext &page); // false: it has its plane

protected:
    void updateInputRequirementAndHint() override;

private:
    void updateCalibrationSteps();
    QCoro::Task<> askAboutPlane();
    void measureAgain();
    void accept();

    bool _isAsking = false;
};

} // namespace vardel
