#pragma once

#include "core/Point3D.h"
#include "session/CaptureCommand.h"

namespace vardel {

enum class RepositionPhase { FirstPhase, MovingLaser, SecondPhase };

// Moves the laser in the middle of a page: three fixed points, measured before and after the move, tell where
// it stands now.
class CaptureRepositionLaserCommand : public CaptureCommand
{
public:
    using CaptureCommand::CaptureCommand;
    static const CommandRow kRow;
    static constexpr int kPointsOfPhase = 3;

    RepositionPhase phase() const;
    const std::vector<Point3D> &points() const { return _points; } // first those from before the move

    int maxSteps() const override { return 2; }
    bool isStepable() const override { return false; }
    bool isReadyToExecute() const override { return _points.size() == 2 * kPointsOfPhase; }
    void onRawMeasurement(
        Measurement measurement, const ConfigurationSession &session,
        const DeviceInformation &information) override;
    void onPointMeasurement(Point point) override;

    void executeCommand(bool shouldContinue) override;
    bool canUndo() const override { return false; }
    bool canUndoLastStep() const override;
    void undoLastStep() override;
    void cancel() override; // asks when the laser has been moved

protected:
    bool accepts(Point point) override;
    void updateInputRequirementAndHint() override;

private:
    void removeLastPoints(int count);
    QCoro::Task<> askToCancel();

    Point3D _reading; // the latest one, as measured from where the page was calibrated
    std::vector<Point3D> _points;
    bool _hasMoved = false;
};

} // namespace vardel
