#pragma once

#include "commands/base/CaptureShapeCommand.h"

namespace vardel {

// Base of the captures that begin with a tap on a line of the page. Points may be measured before it:
// whatever comes last executes the command.
class CaptureAtLineCommand : public CaptureShapeCommand
{
public:
    CaptureAtLineCommand(SessionContext &session, const CommandRow &row);

    void onPagePointClicked(Point point) override;
    void onPointerMove(Point point, std::chrono::milliseconds time) override;
    void onPointMeasurement(Point point) override;
    void undo() override;
    void redo() override;

    void copyStateFrom(const CaptureCommand &source) override;
    Succession successionTo(const DesignCommand &) const override { return Succession::Restart; }

protected:
    virtual int pointsRequired() const = 0;
    bool accepts(Point point) override;
    void onHitResult(const HitRequest &request, std::vector<HitResult> results) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void finishTap(); // executes, or notes the step
    void joinSteps(); // undo takes back all of them at once
    void commit(const ElementList &added, bool shouldContinue); // ends the execution

    std::shared_ptr<LineElement> line() const; // the one chosen

private:
    void hitLine(Point point, bool isMouseMove);
    template <class F> void keepMarks(F change);

    bool _isTap = false; // the last step was none that measured
};

} // namespace vardel
