#pragma once

#include "commands/base/CaptureShapeCommand.h"

namespace vardel {

class EllipseElement;

enum class CircleMode { OnePoint, TwoPoint, ThreePoint };

// A circle around a measured centre, with a set radius or through a second point, or through three points.
class CaptureCircleCommand : public CaptureShapeCommand
{
public:
    using CaptureShapeCommand::CaptureShapeCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void initializeWithPreviousCommand(DesignCommand *) override { updateInputRequirementAndHint(); }
    int maxSteps() const override { return mode() == CircleMode::TwoPoint ? 2 : 1; }
    bool isReadyToExecute() const override { return int(_capturePoints.size()) == pointsRequired(); }
    void executeCommand(bool shouldContinue) override;
    Succession successionTo(const DesignCommand &) const override { return Succession::Restart; }

protected:
    bool accepts(Point point) override;
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;

private:
    CircleMode mode() const;
    int pointsRequired() const { return int(mode()) + 1; }
    std::shared_ptr<EllipseElement> circleOf(const Points &points) const; // null: they make none
};

} // namespace vardel
